/*
 * Chooses the credits page for a cartridge's generation and draws the one with banners and
 * borders. compose() turns the view's map of codes into a page of shades and shifts the borders;
 * picture() colours that page, each cell by its slot in slots_; surroundings() takes the result
 * and continues its bands to the edges of a larger screen. What changes from moment to moment
 * comes in with the CreditsView.
 */
#include "game/render/page/films/credits_page.h"

#include <algorithm>
#include <vector>

#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/cinema_data.h"
#include "game/gen2/layout/screens/cutscenes.h"
#include "game/render/page/films/gen1_credits_page.h"
#include "game/render/page/make_if_complete.h"
#include "game/render/picture/pic_image.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

// These number the palettes both for credits_palette() and in the array in picture(), whose order
// must match.
constexpr int BANNER_SLOT = 0, BORDER_SLOT = 1, TEXT_SLOT = 2;

// The first box covers the screen and the later ones replace parts of it. With the lower border in
// row 17 the last box has no rows left; with row 13 it has rows 14 to 17.
PixelBuffer palette_slots(bool quenloe) {
    const int bottom = CreditsPage::lower_border_row(quenloe), columns = CellMap::COLUMNS;
    std::vector<Gen2PicImage::AttributeBox> boxes = {
        {{0, 0, columns, CellMap::ROWS}, quenloe ? TEXT_SLOT : BORDER_SLOT},
        {{0, 0, columns, CreditsPage::BORDER_ROW}, BANNER_SLOT},
        {{0, CreditsPage::BORDER_ROW, columns, 1}, BORDER_SLOT},
        {{0, bottom, columns, 1}, BORDER_SLOT},
        {{0, bottom + 1, columns, CellMap::ROWS - bottom - 1}, BANNER_SLOT}};
    return Gen2PicImage::attribute_boxes(boxes, {columns, CellMap::ROWS});
}

/// The second generation's credits: a row of creatures above and below, and borders that move.
class BorderedCredits : public CreditsPage {
public:
    BorderedCredits(const GameData& data, std::shared_ptr<const Gen2Font> font);
    bool complete() const;

    Picture picture(const CreditsView& view) const override;
    Picture surroundings(const CreditsView& view, Size size, Point at) const override;

private:
    PixelBuffer compose(const CreditsView& view) const;
    Palette palette(int scene, int slot) const;

    bool quenloe_;
    TileStrip banners_;
    CodeTiles tiles_;
    PixelBuffer slots_; ///< which of a scene's palettes each cell takes
};

// slots_ is made from quenloe_, which is declared before it and so is set first.
BorderedCredits::BorderedCredits(const GameData& data, std::shared_ptr<const Gen2Font> font)
    : CreditsPage(data, std::move(font)),
      quenloe_(data.is_quenloe_profile()),
      banners_(data.pictures().tile_indices("credits_mons")),
      slots_(palette_slots(quenloe_)) {
    tiles_
        .add(BORDER_BOTTOM, TileStrip(data.pictures().tile_indices("credits_border")), 0,
             Gen2Layout::CREDITS_BORDER_TILES)
        .add(THE_END, the_end_, 0, Gen2Layout::CREDITS_THE_END_TILES)
        .add(SHEET, copyright_, 0, copyright_.tiles);
}

bool BorderedCredits::complete() const {
    return the_end_.tiles > 0 && banners_.tiles > 0 &&
           !data_.pictures().tile_indices("credits_border").empty();
}

// Never comes back empty, as surroundings() reads the first colour without a check.
Palette BorderedCredits::palette(int scene, int slot) const {
    Palette colors = data_.cinema().credits_palette(scene, slot);
    if (colors.empty()) {
        return Palette(COLORS, Color{0, 0, 0, 0}); // nothing is seen of these cells
    }
    if (!quenloe_ && slot == BORDER_SLOT && colors.size() >= COLORS) {
        colors[COLORS - 1] = BLACK; // of the letters, which share the borders' colours
    }
    return colors;
}

Picture BorderedCredits::picture(const CreditsView& view) const {
    const Palette palettes[] = {palette(view.scene, BANNER_SLOT), palette(view.scene, BORDER_SLOT),
                                palette(view.scene, TEXT_SLOT)};
    return Gen2PicImage::from_attributes(compose(view), slots_, palettes);
}

// Fills the picture's own area too, but with plain paper where its words stand, in pixel rows 40
// to 103 or 40 to 135. In color, x and y count from the picture's corner, so they are negative to
// its left and above it.
Picture BorderedCredits::surroundings(const CreditsView& view, Size size, Point at) const {
    const int words = (BORDER_ROW + 1) * TILE, words_end = lower_border_row(quenloe_) * TILE;
    const Picture middle = picture(view);
    const Pixel paper = pixel_of(palette(view.scene, TEXT_SLOT)[0]);
    const auto color = [&](int x, int y) {
        const bool beyond = y < 0 || y >= HEIGHT;
        if ((y >= words && y < words_end) || (beyond && view.banner != CreditsView::NO_BANNER)) {
            return paper;
        }
        // A multiple of 160 is added to lift a negative x: on a screen 400 wide, -30 becomes 450
        // and then 130. Above and below, without a banner, the edge row's colour in column 0 goes
        // on.
        return middle.at(beyond ? 0 : (x + size.width / WIDTH * WIDTH + WIDTH) % WIDTH,
                         std::clamp(y, 0, HEIGHT - 1)); // the pattern goes round without a seam
    };
    Picture whole(size.width, size.height);
    for (int y = 0; y < size.height; ++y) {
        for (int x = 0; x < size.width; ++x) {
            whole.pixels[static_cast<std::size_t>(y) * size.width + x] = color(x - at.x, y - at.y);
        }
    }
    return whole;
}

PixelBuffer BorderedCredits::compose(const CreditsView& view) const {
    constexpr int BLANK_BANNER_SHADE = 2;
    PixelBuffer page(WIDTH, HEIGHT);
    view.map.draw([&](int code, Point at) {
        if (code >= BANNER && code < BANNER + BANNER_TILES) {
            if (view.banner == CreditsView::NO_BANNER) {
                page.fill({at.x, at.y, TILE, TILE}, BLANK_BANNER_SHADE);
            } else {
                // Banner codes start at 0, so code itself is the place within the creature's block
                // of tiles.
                banners_.draw(view.banner * BANNER_TILES + code, page, at);
            }
        } else if (code != CellMap::BLANK && !tiles_.draw(code, page, at)) {
            font_->draw_code(code, page, at);
        }
    });
    // Done after the map, because what it drew in these rows is what moves.
    for (const int row : {BORDER_ROW, lower_border_row(quenloe_)}) {
        // The row is copied first, since the two blits write over the pixels they would otherwise
        // read. A scroll of 172 gives a shift of 12, and the copies at -12 and 148 together fill
        // the row.
        PixelBuffer border(WIDTH, TILE);
        border.blit(page, {0, row * TILE, WIDTH, TILE}, 0, 0);
        const int shift = view.scroll % WIDTH; // the pattern goes round without a seam
        page.blit(border, -shift, row * TILE);
        page.blit(border, WIDTH - shift, row * TILE);
    }
    return page;
}

} // namespace

CreditsPage::CreditsPage(const GameData& data, std::shared_ptr<const Gen2Font> font)
    : data_(data),
      font_(std::move(font)),
      copyright_(data.pictures().tile_indices("copyright")),
      the_end_(data.pictures().tile_indices("credits_the_end")) {}

std::unique_ptr<CreditsPage> CreditsPage::from_data(const GameData& data) {
    auto font = Gen2Font::from_data(&data);
    if (!font) {
        return nullptr;
    }
    if (data.generation() == RomRegistry::GEN1) {
        return make_if_complete<Gen1CreditsPage>(data, std::move(font));
    }
    // Taken for whichever generation is not the first.
    return make_if_complete<BorderedCredits>(data, std::move(font));
}

} // namespace tavrel
