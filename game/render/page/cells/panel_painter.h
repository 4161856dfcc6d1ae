/*
 * Paints boxes, text and codes into a buffer of its own, which done() copies out together with the
 * panel's corner. Callers give cells of the screen throughout, and place() turns them into pixels
 * of the buffer. The constructor draws the frame, so later calls paint over it.
 */
#pragma once

#include <string>
#include <string_view>

#include "game/render/page/cells/page_panel.h"
#include "game/render/text/font.h"

namespace tavrel {

/// Draws a panel. Everything in it is placed by cells of the screen.
class PanelPainter {
public:
    /// In the user's frame, or as plain paper.
    PanelPainter(const Gen2Font& font, int frame_style, Rect cells, bool framed = true)
        : font_(font),
          frame_style_(frame_style),
          cells_(cells),
          pixels_(cells.width * 8, cells.height * 8) {
        if (framed) {
            frame(cells);
        }
    }

    void frame(Rect cells) {
        font_.draw_box(frame_style_, pixels_, place({cells.x, cells.y}),
                       {cells.width, cells.height});
    }
    void text(Point cell, std::string_view text, int max_cells = -1) {
        font_.draw_text(text, pixels_, place(cell), Gen2Text::FONT_MAIN, max_cells);
    }
    void code(Point cell, int code, Gen2Text::Font font = Gen2Text::FONT_MAIN) {
        font_.draw_code(code, pixels_, place(cell), font);
    }
    void level(Point cell, int level) {
        // The glyph takes one cell, so the number starts one further right when it is shown.
        if (Gen2Font::level_glyph_shown(level)) {
            code(cell, Gen2Text::LEVEL_CODE, Gen2Text::FONT_BATTLE_EXTRA);
            ++cell.x;
        }
        text(cell, std::to_string(level));
    }
    void clear(Point cell) {
        const Point at = place(cell);
        pixels_.fill({at.x, at.y, 8, 8}, 0);
    }

    bool contains(Point cell) const { return cells_.contains(cell); }
    PagePanel done() const { return {{cells_.x, cells_.y}, pixels_}; }

private:
    // For a panel whose corner is cell (5, 3), screen cell (7, 4) becomes pixel (16, 8).
    Point place(Point cell) const { return pixels_of_cell({cell.x - cells_.x, cell.y - cells_.y}); }

    // Held by reference, so the font must outlive the painter.
    const Gen2Font& font_;
    int frame_style_;
    Rect cells_;
    PixelBuffer pixels_;
};

} // namespace tavrel
