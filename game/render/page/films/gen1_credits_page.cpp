/*
 * Draws a page of the credits as shade indices and colours it last. compose() turns the cell map
 * into a PixelBuffer and slides the middle strip when the view scrolls; picture() applies the
 * palette faded by view.order. surroundings() goes through the same two steps with an emptied
 * middle, so that the area around the page fades together with the bands.
 */
#include "game/render/page/films/gen1_credits_page.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/palettes.h"
#include "game/data/graphics/picture_data.h"
#include "game/gen1/layout/palettes.h"
#include "game/render/host/screen_host.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

const Palette& Gen1CreditsPage::colors() const {
    return data_.tilesets().world_palette(Gen1Layout::PAL_QUIBBMON);
}

bool Gen1CreditsPage::complete() const {
    return the_end_.tiles > 0 && colors().size() >= COLORS;
}

Picture Gen1CreditsPage::picture(const CreditsView& view) const {
    return Gen2PicImage::from_indices(compose(view),
                                      Gen2WorldPalette::fade_palette(colors(), view.order));
}

// With the scroll at zero compose() skips its sliding step, and with the middle blank column 0
// holds nothing but band and background colours.
Picture Gen1CreditsPage::surroundings(const CreditsView& view, Size size, Point at) const {
    CreditsView empty = view;
    empty.scroll = 0;
    empty.map.fill(GEN1_MIDDLE, CellMap::BLANK);
    const Picture bands = picture(empty);
    Picture whole(size.width, size.height);
    for (int y = 0; y < size.height; ++y) {
        // Rows beyond the page repeat its nearest edge: with at.y = 20, row 5 gives -15 and reads
        // row 0, while rows below the page read HEIGHT - 1.
        const Pixel color = bands.at(0, std::clamp(y - at.y, 0, HEIGHT - 1));
        std::fill_n(whole.pixels.begin() + std::ptrdiff_t{y} * size.width, size.width,
                    ScreenHost::shaded(color));
    }
    return whole;
}

PixelBuffer Gen1CreditsPage::compose(const CreditsView& view) const {
    constexpr int DARKEST = 3, CREATURE_ROW = 2; // of the middle
    constexpr Rect MIDDLE{0, GEN1_MIDDLE.y * TILE, WIDTH, GEN1_MIDDLE.height * TILE};
    const TileStrip sheet = view.sheet == CreditsView::Sheet::COPYRIGHT ? copyright_
                            : view.sheet == CreditsView::Sheet::THE_END ? the_end_
                                                                        : TileStrip();
    PixelBuffer page(WIDTH, HEIGHT);
    view.map.draw([&](int code, Point at) {
        if (code == BLACK_CELL) {
            page.fill({at.x, at.y, TILE, TILE}, DARKEST);
        } else if (sheet.holds(code - SHEET)) {
            sheet.draw(code - SHEET, page, at);
        } else if (code != CellMap::BLANK) {
            // Letters are a shade lighter than the bands, so that they can fade in alone.
            PixelBuffer letter(TILE, TILE);
            font_->draw_code(code, letter, {});
            // Clearing the low bit turns shade 3 into 2 and 1 into 0.
            for (std::uint8_t& shade : letter.pixels) {
                shade &= 2;
            }
            page.blit(letter, at.x, at.y);
        }
    });
    // The strip is built in a buffer of its own, since page is both source and target. At scroll
    // 40 the words stand 40 pixels further left and the creature's box begins at WIDTH - 40.
    if (view.scroll > 0) {
        PixelBuffer middle(WIDTH, MIDDLE.height);
        middle.blit(page, MIDDLE, -view.scroll, 0);
        if (view.mon > 0) {
            const PictureData& pictures = data_.pictures();
            const PixelBuffer creature = pictures.picture_pixels(pictures.species_pic(view.mon));
            middle.blit(Gen2PicImage::frontpic_box(data_, creature), WIDTH - view.scroll,
                        CREATURE_ROW * TILE);
        }
        page.blit(middle, 0, MIDDLE.y);
    }
    return page;
}

} // namespace tavrel
