/*
 * Stacks menus, marks, a message and a note into layers, and draws two status pages that fill the
 * screen. layers() decides the order and leaves the drawing of the message to band() and of the
 * note to note(). Plain words pass through message_note(), which breaks them into placed lines,
 * while a text box draws itself. The two print pages stand apart from this and share only the font
 * and the ink.
 */
#include "game/render/page/services/service_page.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/text/text_layout.h"
#include "game/gen1/layout/script/routines.h"
#include "game/render/page/cells/panel_painter.h"
#include "game/render/picture/pic_image.h"
#include "game/render/text/text_box.h"

namespace tavrel {

namespace {

constexpr int LINE_STEP = 2;
constexpr Rect SCREEN{0, 0, CellMap::COLUMNS, CellMap::ROWS};

} // namespace

std::unique_ptr<Gen2WorldServicePage> Gen2WorldServicePage::from_data(const GameData& data,
                                                                      int frame_style) {
    auto menu = Gen2MenuPage::from_data(data, frame_style);
    // Only the menu page is required. Without the balls' sheet the page still works, but shows no
    // marks.
    return menu ? std::unique_ptr<Gen2WorldServicePage>(new Gen2WorldServicePage(
                      std::move(menu), TileStrip(data.pictures().tile_indices("battle_balls"))))
                : nullptr;
}

Gen2WorldServicePage::Gen2WorldServicePage(std::shared_ptr<const Gen2MenuPage> menu,
                                           const TileStrip& balls)
    : menu_(std::move(menu)) {
    // The first tile is coloured once and shared by all marks. If the strip is empty, `ball_`
    // stays null and layers() skips them.
    if (balls.tiles > 0) {
        PixelBuffer ball(TILE, TILE);
        balls.draw(0, ball, {0, 0});
        ball_ = share(Gen2PicImage::from_indices(ball, Gen2MenuPage::ink()));
    }
}

Gen2WorldServicePage::Note Gen2WorldServicePage::message_note(std::string_view words,
                                                              Rect band) const {
    // The frame takes two rows and two columns: a band of 20 by 6 holds two lines of 18. Only the
    // first page of the text is used, so longer words are cut off. The layout is asked for at
    // least one row, but a band without room for a line still shows none.
    const int rows = (band.height - 2) / LINE_STEP;
    const std::vector<TextPage> pages = Gen2TextLayout::lay_out_pages(
        words, band.width - 2, std::max(rows, 1), menu_->font().lettering());
    Note note{band, {}};
    for (int row = 0; row < std::min<int>(rows, static_cast<int>(pages.front().lines.size()));
         ++row) {
        note.lines.push_back(
            {pages.front().lines[static_cast<std::size_t>(row)], {1, 2 + LINE_STEP * row}});
    }
    return note;
}

Layer Gen2WorldServicePage::note(const Note& note) const {
    PanelPainter panel(menu_->font(), menu_->frame_style(), note.cells);
    for (const Note::Line& line : note.lines) {
        // Lines count from the note's corner, the painter from the screen's: line {1, 2} of a note
        // at {0, 12} goes to {1, 14}.
        panel.text({note.cells.x + line.cell.x, note.cells.y + line.cell.y}, line.text);
    }
    return panel.done().layer(ink());
}

/// As wide as the screen, whatever stands in it.
Layer Gen2WorldServicePage::band(const View& view) const {
    PagePanel band{{view.band.x, view.band.y},
                   PixelBuffer(SCREEN.width * TILE, view.band.height * TILE)};
    if (view.box) {
        // The strip already lies at the band's place, so the box is drawn from its corner, not the
        // screen's.
        view.box->compose(band.shades, {0, 0});
    } else {
        PanelPainter panel(menu_->font(), menu_->frame_style(), view.band);
        for (const Note::Line& line : message_note(view.message, view.band).lines) {
            panel.text({view.band.x + line.cell.x, view.band.y + line.cell.y}, line.text);
        }
        band.shades.blit(panel.done().shades, 0, 0);
    }
    return band.layer(ink());
}

std::vector<Layer> Gen2WorldServicePage::layers(const View& view) const {
    std::vector<Layer> layers;
    if (view.clear) {
        layers.push_back(Layer::solid(
            ink()[0], {0, 0, SCREEN.width * double{TILE}, SCREEN.height * double{TILE}}));
    }
    for (const Menu& menu : view.behind) {
        layers.push_back(menu_->layer(menu.box, menu.content, palette));
    }
    // The marks are added right after the menu so that it cannot cover them, on whichever side of
    // the band it goes. They appear even if there is no menu.
    const auto add_menu = [&] {
        if (view.menu) {
            layers.push_back(menu_->layer(view.menu->box, view.menu->content, palette));
        }
        for (const Point mark : ball_ ? view.marks : std::vector<Point>()) {
            const Point at = pixels_of_cell(mark);
            layers.push_back({ball_, static_cast<double>(at.x), static_cast<double>(at.y)});
        }
    };
    // Exactly one of the two calls to add_menu() runs. Without a menu the marks go under the band.
    const bool over_band = view.menu && view.menu->box.over_textbox;
    if (!over_band) {
        add_menu();
    }
    if (view.box || !view.message.empty()) {
        layers.push_back(band(view));
    }
    if (over_band) {
        add_menu();
    }
    // Last, so that the note lies over everything else; empty cells mean that there is none.
    if (!view.note.cells.empty()) {
        layers.push_back(note(view.note));
    }
    return layers;
}

Picture Gen2WorldServicePage::box_print(std::string_view status) const {
    const Gen2Font& font = menu_->font();
    const int style = menu_->frame_style();
    PixelBuffer page(SCREEN.width * TILE, SCREEN.height * TILE);
    const auto text = [&](Point cell, std::string_view text) {
        font.draw_text(text, page, pixels_of_cell(cell));
    };
    // The paper goes on below: its frame has no lower edge.
    font.draw_border(style, page, {0, 0}, {SCREEN.width, SCREEN.height + 1});
    text({4, 3}, "#MON LIST");
    font.draw_box(style, page, pixels_of_cell({0, 5}), {SCREEN.width, 12});
    // Lines stand in rows 7, 9, 11 and 13. A fifth would run into the text in row 15.
    for (int y = 7; const std::string& line : split_text(status, '\n')) {
        text({1, y}, line);
        y += LINE_STEP;
    }
    text({2, 15}, "Press B to Cancel");
    return Gen2PicImage::from_indices(page, ink());
}

Picture Gen2WorldServicePage::gen1_box_print(std::string_view status,
                                             std::string_view cancel) const {
    constexpr std::string_view LINE_BREAK = Gen1Layout::MENU_ROW_BREAK;
    const Gen2Font& font = menu_->font();
    PixelBuffer page(SCREEN.width * TILE, SCREEN.height * TILE);
    const auto text = [&](Point cell, std::string_view text) {
        font.draw_text(text, page, pixels_of_cell(cell));
    };
    // This page uses frame style 0, whatever style the menus have.
    font.draw_border(0, page, {0, 0}, {SCREEN.width, SCREEN.height + 1});
    text({4, 4}, "#MON LIST");
    font.draw_box(0, page, pixels_of_cell({0, 5}), {SCREEN.width, 12});
    for (int y = 7; !status.empty(); y += LINE_STEP) {
        // Without a further break, find() gives npos, which is cut to the length so that the rest
        // becomes the last line. The second minimum keeps the prefix within what is left. For "A",
        // a break and "B", the first pass removes "A" with the break, the second draws "B" and
        // empties `status`, which ends the loop. A break at the very end adds no line.
        const std::size_t end = std::min(status.find(LINE_BREAK), status.size());
        text({1, y}, status.substr(0, end));
        status.remove_prefix(std::min(end + LINE_BREAK.size(), status.size()));
    }
    text({2, 15}, cancel);
    return Gen2PicImage::from_indices(page, ink());
}

} // namespace tavrel
