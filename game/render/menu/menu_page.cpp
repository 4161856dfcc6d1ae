/*
 * Draws a menu box with its texts, cursor and arrows into a page of colour indices, and turns the
 * result into a layer. draw() does the drawing in screen cells; compose() runs it on a blank page,
 * cuts out the frame and applies the palette. layer() stands before compose() and hands out a kept
 * picture when box, content and palette all equal those of an earlier call. The frame style takes
 * no part in that comparison, since it is fixed when the page is made.
 */
#include "game/render/menu/menu_page.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/import/codecs/vell_palette.h"
#include "game/render/host/screen_host.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

namespace {

constexpr std::size_t KEPT = 4; ///< menus that may lie over one screen

} // namespace

std::shared_ptr<const Gen2MenuPage> Gen2MenuPage::from_data(const GameData& data, int frame_style) {
    auto font = Gen2Font::from_data(&data);
    const TileStrip up_arrow(data.pictures().tile_indices("up_arrow"));
    // The constructor is private, so std::make_shared could not reach it; hence the plain new.
    return font ? std::shared_ptr<const Gen2MenuPage>(
                      new Gen2MenuPage(std::move(font), frame_style, up_arrow))
                : nullptr;
}

const Palette& Gen2MenuPage::ink() {
    static const Color COLORS[] = {WHITE, BLACK};
    static const Palette PALETTE = VellPalette::pic_palette(COLORS);
    return PALETTE;
}

void Gen2MenuPage::draw(PixelBuffer& into, const Gen2MenuBox& box,
                        const MenuContent& content) const {
    const Point corner = box.border_position();
    const Size size = box.border_size();
    // The box comes first because it clears its inside: a text drawn before it would be wiped out.
    font_->draw_box(frame_style_, into, pixels_of_cell(corner), size);
    if (box.has_flag(Gen2MenuBox::STATICMENU_PLACE_TITLE)) {
        font_->draw_text(content.title, into,
                         pixels_of_cell(box.title_position(content.title_indent)));
    }
    // The last column inside the right border. With the corner at 0 and a width of 10 the border
    // is column 9 and this is 8, so an item starting at column 2 gets 8 - 2 + 1 = 7 tiles. The
    // limit is held at 0 because a negative one means no limit.
    const int last_column = corner.x + size.width - 2;
    for (int i = 0; const std::string& item : content.items) {
        const Point cell = box.item_position(i++);
        font_->draw_text(item, into, pixels_of_cell(cell), Gen2Text::FONT_MAIN,
                         std::max(last_column - cell.x + 1, 0));
    }
    for (int i = 0; const int quantity : box.quantities) {
        if (quantity >= 0) {
            font_->draw_text(format_text(box.quantity_format.c_str(), quantity), into,
                             pixels_of_cell(box.quantity_position(i)));
        }
        // Counted for skipped entries too: a negative quantity leaves its row blank, and those
        // after it stay beside their own items.
        ++i;
    }
    for (const MenuContent::Extra& extra : content.extras) {
        font_->draw_text(extra.text, into, pixels_of_cell(extra.cell), Gen2Text::FONT_MAIN,
                         extra.max_tiles);
    }
    // A cursor of -1, or one beyond the last item, draws nothing. The box must also ask for a
    // cursor by its flag.
    if (content.cursor >= 0 && content.cursor < static_cast<int>(content.items.size()) &&
        box.has_flag(Gen2MenuBox::STATICMENU_CURSOR)) {
        font_->draw_code(content.hollow ? HOLLOW_CURSOR_CODE : CURSOR_CODE, into,
                         pixels_of_cell(box.cursor_position(content.cursor)));
    }
    draw_arrows(into, box);
}

void Gen2MenuPage::draw_arrows(PixelBuffer& into, const Gen2MenuBox& box) const {
    if (box.scrolling_arrows && box.more_below) {
        font_->draw_code(DOWN_ARROW_CODE, into, pixels_of_cell({box.right, box.bottom}));
    }
    if (box.scrolling_arrows && box.scroll > 0) {
        up_arrow_.draw(0, into, pixels_of_cell({box.right, box.top}));
    }
    // The upper arrow is the lower one turned over: it is drawn into a tile of its own and copied
    // row by row, the last row first.
    if (box.pick_arrows) {
        font_->draw_code(DOWN_ARROW_CODE, into, pixels_of_cell({box.left + 4, box.bottom - 1}));
        PixelBuffer arrow(TILE, TILE);
        font_->draw_code(DOWN_ARROW_CODE, arrow, {0, 0});
        const Point up = pixels_of_cell({box.left + 4, box.top + 1});
        for (int row = 0; row < TILE; ++row) {
            into.blit(arrow, {0, TILE - 1 - row, TILE, 1}, up.x, up.y + row);
        }
    }
}

// Equal content is found by value, so a caller may build its MenuContent anew for every frame.
// When KEPT menus are held, the one composed first makes room, even if it was asked for most
// recently.
Layer Gen2MenuPage::layer(const Gen2MenuBox& box, const MenuContent& content,
                          const Palette& palette) const {
    const auto known = std::ranges::find_if(drawn_, [&](const Drawn& menu) {
        return menu.box == box && menu.content == content && menu.palette == palette;
    });
    if (known != drawn_.end()) {
        return known->layer;
    }
    if (drawn_.size() == KEPT) {
        drawn_.erase(drawn_.begin());
    }
    return drawn_.emplace_back(Drawn{box, content, palette, compose(box, content, palette)}).layer;
}

// The page has the size of the screen because draw() places everything by screen cells. Only the
// frame's rectangle is kept, so an extra text outside it is missing here, though draw() alone
// would show it.
Layer Gen2MenuPage::compose(const Gen2MenuBox& box, const MenuContent& content,
                            const Palette& palette) const {
    PixelBuffer page(ScreenHost::WIDTH, ScreenHost::HEIGHT);
    draw(page, box, content);
    const Point corner = pixels_of_cell(box.border_position());
    const Size size = box.border_size();
    PixelBuffer cut(size.width * TILE, size.height * TILE);
    cut.blit(page, {corner.x, corner.y, cut.width, cut.height}, 0, 0);
    return {share(Gen2PicImage::from_indices(cut, palette.size() < 4 ? ink() : palette)),
            static_cast<double>(corner.x), static_cast<double>(corner.y)};
}

} // namespace tavrel
