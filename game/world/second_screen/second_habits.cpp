/*
 * Makes the tab icons and the picture of the first pocket for the second display, in the manner of
 * each generation. Two constant tables hold the functions and the map item, and SecondHabits::of
 * picks one by the generation of the data. Icons are cut from tile sheets as shades and then
 * coloured. Where graphics are missing the result is an empty layer or an empty list, never an
 * error.
 */
#include "game/world/second_screen/second_habits.h"

#include "game/core/handheld.h"
#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/palettes.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/screens/town_map_data.h"
#include "game/gen1/layout/items.h"
#include "game/gen1/layout/palettes.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/page/services/mart_page.h"
#include "game/render/page/services/pack_page.h"
#include "game/render/picture/pic_image.h"
#include "game/render/picture/player_portrait.h"
#include "game/rom/rom_registry.h"
#include "game/world/overworld/overworld.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

using namespace Gen2WorldPack;
using Page = SecondTab::Page;

/// Part of a picture that lies in a sheet row by row, so many tiles wide.
struct Crop {
    const char* sheet;
    // Counted in tiles, while at and size below are in pixels of the laid-out sheet.
    int columns;
    Point at;
    Size size;
};

PixelBuffer cropped(const PixelBuffer& picture, Point at, Size size) {
    PixelBuffer part(size.width, size.height);
    // Drawing the picture at a negative offset brings the wanted corner to 0, 0; the rest falls
    // outside the part.
    part.blit(picture, -at.x, -at.y);
    return part;
}

// Lays the strip of tiles out as a sheet first, then cuts from it, so a crop may begin in the
// middle of a tile. The rows are rounded up: 10 tiles in 4 columns need (10 + 3) / 4 = 3 rows.
PixelBuffer cut(const GameData& data, const Crop& crop) {
    const TileStrip tiles(data.pictures().tile_indices(crop.sheet));
    PixelBuffer picture(crop.columns * TILE,
                        (tiles.tiles + crop.columns - 1) / crop.columns * TILE);
    for (int tile = 0; tile < tiles.tiles; ++tile) {
        tiles.draw(tile, picture, pixels_of_cell({tile % crop.columns, tile / crop.columns}));
    }
    // A sheet without tiles gives an empty buffer, which icon turns into a layer without a
    // picture.
    return tiles.tiles > 0 ? cropped(picture, crop.at, crop.size) : PixelBuffer();
}

Layer icon(const PixelBuffer& shades, const Palette& colors, double scale = 1) {
    Layer layer;
    // An empty cut or a palette of fewer than four colours leaves the layer without a picture.
    if (shades.width > 0 && colors.size() >= 4) {
        layer.picture = share(Gen2PicImage::from_indices(shades, colors));
        layer.scale = scale;
    }
    return layer;
}

Layer first_icon(const Overworld& world, Page page) {
    const GameData& data = world.data;
    constexpr Crop BALL{"battle_balls", 4, {}, {8, 8}}, MAP{"town_map_cursor", 2, {}, {16, 16}};
    switch (page) {
        case Page::VELLDEX:
            // Twice the size, so that the 8 by 8 ball fills 16 by 16 like the map's icon.
            return icon(cut(data, BALL), {WHITE, WHITE, BLACK, BLACK}, 2);
        case Page::TOWN_MAP:
            return icon(cut(data, MAP),
                        Gen2WorldPalette::gen1_object_colors(
                            data.tilesets().world_palette(Gen1Layout::PAL_TOWNMAP)));
        case Page::PLAYER:
            return icon(cropped(player_portrait(data, false).shades, {14, 2}, {24, 18}),
                        data.tilesets().world_palette(Gen1Layout::PAL_QUIBBMON));
        // These pages have no icon in this generation and get an empty layer.
        case Page::PARTY:
        case Page::PACK:
        case Page::VELLGEAR:
            break;
    }
    return {};
}

Layer second_icon(const Overworld& world, Page page) {
    const GameData& data = world.data;
    const bool female = world.player.female;
    constexpr Crop BALL{"ball_icons", 4, {}, {8, 8}}, GEAR{"vellgear", 16, {0, 8}, {16, 16}};
    constexpr int PACK_COLORS = 5, GEAR_TILE = 64;
    // Falls back to his sheet when hers has no tiles. The colours below still go by the player,
    // whichever sheet was taken.
    const auto sheet = [&](const char* her, const char* his) {
        return female && !data.pictures().tile_indices(her).empty() ? her : his;
    };
    switch (page) {
        case Page::VELLDEX:
            return icon(cut(data, BALL), {WHITE, WHITE, BLACK, BLACK}, 2);
        case Page::PACK:
            return icon(
                cut(data, {sheet("pack_pockets_female", "pack_pockets"), 5, {4, 3}, {32, 18}}),
                data.palettes().pack_palette(PACK_COLORS, female));
        case Page::VELLGEAR:
            // The colours are those that the town map gives to this tile.
            return icon(cut(data, GEAR),
                        data.town_map().town_map_palette(
                            data.town_map().town_map_palette_of(GEAR_TILE), female));
        case Page::PLAYER:
            return icon(
                cut(data, {sheet("card_pic_female", "card_pic_male"), 5, {12, 1}, {24, 18}}),
                data.palettes().card_palette(female ? 1 : 0));
        case Page::PARTY:
        case Page::TOWN_MAP:
            break;
    }
    return {};
}

std::vector<Layer> first_pack(const Overworld& world, const PocketRows& items, int frame_style) {
    std::vector<Layer> layers;
    if (const auto page = Gen2MartPage::from_data(world.data, frame_style)) {
        Gen2MartPage::Gen1List list;
        // Starts at the top and takes no more rows than the list has room for.
        for (const auto& row :
             list_rows(world.data, items, 0, false, Gen2MartPage::GEN1_LIST_HEIGHT)) {
            auto& shown = list.rows.emplace_back();
            shown.name = row.name;
            // Left unset for items that are shown without a number.
            if (row.show_quantity) {
                shown.quantity = row.quantity;
            }
        }
        for (const PagePanel& panel : page->gen1_pack(list)) {
            layers.push_back(panel.layer());
        }
    }
    return layers;
}

std::vector<Layer> second_pack(const Overworld& world, const PocketRows& items, int frame_style) {
    const GameData& data = world.data;
    const auto page = Gen2PackPage::from_data(data, frame_style);
    // Without the page's graphics there is nothing to draw, and StillPage then shows no layers.
    if (!page) {
        return {};
    }
    std::vector<PackRow> rows;
    for (const auto& row : list_rows(data, items, 0, false)) {
        rows.push_back(
            {.name = row.name,
             .quantity = row.show_quantity ? std::optional(row.quantity) : std::nullopt});
    }
    // With no cursor to follow, the text describes the first item; an empty pocket has none.
    const std::string description =
        items.items.empty() ? "" : row_description(data, items.items.front().item);
    return {
        {page->picture(page->pocket_map(rows, -1, description, data.texts().pack_pocket_name(0)), 0,
                       world.player.female)}};
}

constexpr SecondHabits FIRST_GENERATION = {
    .town_map_item = Gen1Layout::ITEM_TOWN_MAP,
    .icon = first_icon,
    .pack = first_pack,
};

constexpr SecondHabits SECOND_GENERATION = {
    .town_map_item = 0,
    .icon = second_icon,
    .pack = second_pack,
};

} // namespace

const SecondHabits& SecondHabits::of(const GameData& data) {
    // Every generation but the first takes the second table. Both are constants, so the reference
    // stays good.
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace tavrel
