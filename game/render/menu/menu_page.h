#pragma once

#include <memory>
#include <span>
#include <string>

#include "game/core/screen_frame.h"
#include "game/data/records/menu_box.h"
#include "game/render/text/font.h"

namespace tavrel {

class GameData;

/// What a menu shows besides its frame.
struct MenuContent {
    /// A text anywhere on the screen.
    struct Extra {
        std::string text;
        Point cell;
        int max_tiles = -1; ///< no limit
        bool operator==(const Extra&) const = default;
    };

    std::vector<std::string> items{};
    int cursor = -1;     ///< the chosen item
    bool hollow = false; ///< the cursor of a menu that waits behind another
    std::string title{};
    int title_indent = 0;
    std::vector<Extra> extras{};
    bool operator==(const MenuContent&) const = default;
};

/// Draws the cartridge's menus: a frame, items with a cursor, quantities, arrows. The menu's owner
/// keeps its state.
///
///     const Layer menu = page.layer(box, {.items = {"YES", "NO"}, .cursor = cursor});
class Gen2MenuPage {
public:
    static constexpr int CURSOR_CODE = 237, HOLLOW_CURSOR_CODE = 236, DOWN_ARROW_CODE = 238;

    /// Null without a usable font. The frame is one of the user's styles.
    static std::shared_ptr<const Gen2MenuPage> from_data(const GameData& data, int frame_style);

    /// Into a page of the whole screen. The inside of the frame is cleared first.
    void draw(PixelBuffer& into, const Gen2MenuBox& box, const MenuContent& content) const;

    /// The same as a picture of the frame alone, at its place on the screen. Fewer than four
    /// colours are replaced by white and black. A menu that stays the same keeps its picture, so
    /// that it may be asked for in every frame.
    Layer layer(const Gen2MenuBox& box, const MenuContent& content,
                const Palette& palette = {}) const;

    const Gen2Font& font() const { return *font_; }
    int frame_style() const { return frame_style_; }

    /// White for the two lighter shades, black for the others.
    static const Palette& ink();

private:
    Gen2MenuPage(std::shared_ptr<const Gen2Font> font, int frame_style, TileStrip up_arrow)
        : font_(std::move(font)), frame_style_(frame_style), up_arrow_(up_arrow) {}

    struct Drawn {
        Gen2MenuBox box;
        MenuContent content;
        Palette palette;
        Layer layer;
    };

    void draw_arrows(PixelBuffer& into, const Gen2MenuBox& box) const;
    Layer compose(const Gen2MenuBox& box, const MenuContent& content, const Palette& palette) const;

    std::shared_ptr<const Gen2Font> font_;
    int frame_style_;
    TileStrip up_arrow_;
    mutable std::vector<Drawn> drawn_; ///< the last menus
};

} // namespace tavrel
