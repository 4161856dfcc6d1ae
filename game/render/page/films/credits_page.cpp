#include "game/render/page/films/credits_page.h"

#include <utility>
#include <vector>

#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/cinema_data.h"
#include "game/gen1/layout/palettes.h"
#include "game/gen2/layout/screens/cutscenes.h"
#include "game/render/host/screen_host.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/pic_image.h"
#include "game/render/world/palettes.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr int WIDTH = CellMap::COLUMNS * TILE, HEIGHT = CellMap::ROWS * TILE;
constexpr int BANNER_SLOT = 0, BORDER_SLOT = 1, TEXT_SLOT = 2;
constexpr int BLANK_BANNER_SHADE = 2, INK = 3;
constexpr std::size_t COLORS = 4;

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

} // namespace

CreditsPage::CreditsPage(const GameData& data, std::shared_ptr<const Gen2Font> font)
    : data_(data),
      font_(std::move(font)),
      gen1_(data.generation() == RomRegistry::GEN1),
      quenloe_(data.is_quenloe_profile()),
      banners_(data.pictures().tile_indices("credits_mons")),
      copyright_(data.pictures().tile_indices("copyright")),
      the_end_(data.pictures().tile_indices("credits_the_end")) {
    if (!gen1_) {
        tiles_
            .add(BORDER_BOTTOM, TileStrip(data.pictures().tile_indices("credits_border")), 0,
                 Gen2Layout::CREDITS_BORDER_TILES)
            .add(THE_END, the_end_, 0, Gen2Layout::CREDITS_THE_END_TILES)
            .add(SHEET, copyright_, 0, copyright_.tiles);
        slots_ = palette_slots(quenloe_);
    }
}

std::unique_ptr<CreditsPage> CreditsPage::from_data(const GameData& data) {
    auto font = Gen2Font::from_data(&data);
    if (!font) {
        return nullptr;
    }
    std::unique_ptr<CreditsPage> page(new CreditsPage(data, std::move(font)));
    const bool ready =
        page->the_end_.tiles > 0 &&
        (page->gen1_
             ? data.tilesets().world_palette(Gen1Layout::PAL_QUIBBMON).size() >= COLORS
             : page->banners_.tiles > 0 && !data.pictures().tile_indices("credits_border").empty());
    return ready ? std::move(page) : nullptr;
}

Palette CreditsPage::palette(int scene, int slot) const {
    Palette colors = data_.cinema().credits_palette(scene, slot);
    if (colors.empty()) {
        return Palette(COLORS, Color{0, 0, 0, 0}); // nothing is seen of these cells
    }
    if (!quenloe_ && slot == BORDER_SLOT && colors.size() >= COLORS) {
        colors[COLORS - 1] = BLACK; // of the letters, which share the borders' colours
    }
    return colors;
}

Picture CreditsPage::picture(const CreditsView& view) const {
    if (gen1_) {
        return Gen2PicImage::from_indices(
            compose_gen1(view),
            Gen2WorldPalette::fade_palette(data_.tilesets().world_palette(Gen1Layout::PAL_QUIBBMON),
                                           view.order));
    }
    const Palette palettes[] = {palette(view.scene, BANNER_SLOT), palette(view.scene, BORDER_SLOT),
                                palette(view.scene, TEXT_SLOT)};
    return Gen2PicImage::from_attributes(compose(view), slots_, palettes);
}

Picture CreditsPage::surroundings(const CreditsView& view, Size size, Point at) const {
    if (gen1_) {
        return gen1_surroundings(view, size, at);
    }
    const int words = (BORDER_ROW + 1) * TILE, words_end = lower_border_row(quenloe_) * TILE;
    const Picture middle = picture(view);
    const Pixel paper = pixel_of(palette(view.scene, TEXT_SLOT)[0]);
    const auto color = [&](int x, int y) {
        const bool beyond = y < 0 || y >= HEIGHT;
        if ((y >= words && y < words_end) || (beyond && view.banner != CreditsView::NO_BANNER)) {
            return paper;
        }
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

Picture CreditsPage::gen1_surroundings(const CreditsView& view, Size size, Point at) const {
    CreditsView empty = view;
    empty.scroll = 0;
    empty.map.fill(GEN1_MIDDLE, CellMap::BLANK);
    const Picture bands = picture(empty);
    Picture whole(size.width, size.height);
    for (int y = 0; y < size.height; ++y) {
        const Pixel color = bands.at(0, std::clamp(y - at.y, 0, HEIGHT - 1));
        std::fill_n(whole.pixels.begin() + std::ptrdiff_t{y} * size.width, size.width,
                    ScreenHost::shaded(color));
    }
    return whole;
}

PixelBuffer CreditsPage::compose(const CreditsView& view) const {
    PixelBuffer page(WIDTH, HEIGHT);
    view.map.draw([&](int code, Point at) {
        if (code >= BANNER && code < BANNER + BANNER_TILES) {
            if (view.banner == CreditsView::NO_BANNER) {
                page.fill({at.x, at.y, TILE, TILE}, BLANK_BANNER_SHADE);
            } else {
                banners_.draw(view.banner * BANNER_TILES + code, page, at);
            }
        } else if (code != CellMap::BLANK && !tiles_.draw(code, page, at)) {
            font_->draw_code(code, page, at);
        }
    });
    for (const int row : {BORDER_ROW, lower_border_row(quenloe_)}) {
        PixelBuffer border(WIDTH, TILE);
        border.blit(page, {0, row * TILE, WIDTH, TILE}, 0, 0);
        const int shift = view.scroll % WIDTH; // the pattern goes round without a seam
        page.blit(border, -shift, row * TILE);
        page.blit(border, WIDTH - shift, row * TILE);
    }
    return page;
}

PixelBuffer CreditsPage::creature(int species) const {
    constexpr int SIDE = Gen2PicImage::FRONTPIC_TILES * TILE;
    PixelBuffer box(SIDE, SIDE);
    if (species > 0) {
        const PixelBuffer shades =
            data_.pictures().picture_pixels(data_.pictures().species_pic(species));
        const Point at = Gen2PicImage::frontpic_origin(data_, shades);
        box.blit(shades, at.x, at.y);
    }
    return box;
}

PixelBuffer CreditsPage::compose_gen1(const CreditsView& view) const {
    constexpr int CREATURE_ROW = 2; // of the middle
    constexpr Rect MIDDLE{0, GEN1_MIDDLE.y * TILE, WIDTH, GEN1_MIDDLE.height * TILE};
    const TileStrip sheet = view.sheet == CreditsView::Sheet::COPYRIGHT ? copyright_
                            : view.sheet == CreditsView::Sheet::THE_END ? the_end_
                                                                        : TileStrip();
    PixelBuffer page(WIDTH, HEIGHT);
    view.map.draw([&](int code, Point at) {
        if (code == BLACK_CELL) {
            page.fill({at.x, at.y, TILE, TILE}, INK);
        } else if (sheet.holds(code - SHEET)) {
            sheet.draw(code - SHEET, page, at);
        } else if (code != CellMap::BLANK) {
            // Letters are a shade lighter than the bands, so that they can fade in alone.
            PixelBuffer letter(TILE, TILE);
            font_->draw_code(code, letter, {});
            for (std::uint8_t& shade : letter.pixels) {
                shade &= 2;
            }
            page.blit(letter, at.x, at.y);
        }
    });
    if (view.scroll > 0) {
        PixelBuffer middle(WIDTH, MIDDLE.height);
        middle.blit(page, MIDDLE, -view.scroll, 0);
        middle.blit(creature(view.mon), WIDTH - view.scroll, CREATURE_ROW * TILE);
        page.blit(middle, 0, MIDDLE.y);
    }
    return page;
}

} // namespace tavrel
