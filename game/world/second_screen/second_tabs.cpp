#include "game/world/second_screen/second_tabs.h"

#include "game/core/handheld.h"
#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/data/screens/town_map_data.h"
#include "game/gen1/layout/items.h"
#include "game/gen1/layout/palettes.h"
#include "game/render/menu/party_page.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/picture/pic_image.h"
#include "game/render/picture/player_portrait.h"
#include "game/render/world/palettes.h"
#include "game/world/menus/start/start_rows.h"
#include "game/world/overworld/overworld.h"
#include "game/world/party_summary.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

using Page = SecondTab::Page;

/// Part of a picture that lies in a sheet row by row, so many tiles wide.
struct Crop {
    const char* sheet;
    int columns;
    Point at;
    Size size;
};

PixelBuffer cropped(const PixelBuffer& picture, Point at, Size size) {
    PixelBuffer part(size.width, size.height);
    part.blit(picture, -at.x, -at.y);
    return part;
}

PixelBuffer cut(const GameData& data, const Crop& crop) {
    const TileStrip tiles(data.pictures().tile_indices(crop.sheet));
    PixelBuffer picture(crop.columns * TILE,
                        (tiles.tiles + crop.columns - 1) / crop.columns * TILE);
    for (int tile = 0; tile < tiles.tiles; ++tile) {
        tiles.draw(tile, picture, pixels_of_cell({tile % crop.columns, tile / crop.columns}));
    }
    return tiles.tiles > 0 ? cropped(picture, crop.at, crop.size) : PixelBuffer();
}

Layer icon(const PixelBuffer& shades, const Palette& colors, double scale = 1) {
    Layer layer;
    if (shades.width > 0 && colors.size() >= 4) {
        layer.picture = share(Gen2PicImage::from_indices(shades, colors));
        layer.scale = scale;
    }
    return layer;
}

Layer party_icon(const Overworld& world) {
    if (!world.party || world.party->members.empty()) {
        return {};
    }
    const PartySummary::Member& lead = world.party->members.front();
    const auto picture = Gen2PartyPage::icon(world.data, lead.species, lead.egg);
    return picture ? Layer{share(*picture)} : Layer();
}

Layer gen1_icon(const GameData& data, Page page) {
    constexpr Crop BALL{"battle_balls", 4, {}, {8, 8}}, MAP{"town_map_cursor", 2, {}, {16, 16}};
    switch (page) {
        case Page::VELLDEX:
            return icon(cut(data, BALL), {WHITE, WHITE, BLACK, BLACK}, 2);
        case Page::TOWN_MAP:
            return icon(cut(data, MAP),
                        Gen2WorldPalette::gen1_object_colors(
                            data.tilesets().world_palette(Gen1Layout::PAL_TOWNMAP)));
        case Page::PLAYER:
            return icon(cropped(player_portrait(data, false).shades, {14, 2}, {24, 18}),
                        data.tilesets().world_palette(Gen1Layout::PAL_QUIBBMON));
        default:
            return {};
    }
}

Layer gen2_icon(const GameData& data, Page page, bool female) {
    constexpr Crop BALL{"ball_icons", 4, {}, {8, 8}}, GEAR{"vellgear", 16, {0, 8}, {16, 16}};
    constexpr int PACK_COLORS = 5, GEAR_TILE = 64;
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
            return icon(cut(data, GEAR),
                        data.town_map().town_map_palette(
                            data.town_map().town_map_palette_of(GEAR_TILE), female));
        case Page::PLAYER:
            return icon(
                cut(data, {sheet("card_pic_female", "card_pic_male"), 5, {12, 1}, {24, 18}}),
                data.palettes().card_palette(female ? 1 : 0));
        default:
            return {};
    }
}

} // namespace

std::vector<SecondTab> second_tabs(const Overworld& world) {
    using Item = Gen2WorldStartMenu::Item;
    std::vector<SecondTab> tabs;
    for (Gen2WorldStartMenu::Row& row :
         Gen2WorldStartMenu::rows(Gen2WorldStartMenu::facts_of(world))) {
        switch (row.item) {
            case Item::VELLDEX:
                tabs.push_back({Page::VELLDEX, std::move(row.label)});
                break;
            case Item::MIRELK:
                tabs.push_back({Page::PARTY, std::move(row.label)});
                break;
            case Item::PACK:
                tabs.push_back({Page::PACK, std::move(row.label)});
                if (world.gen1 && world.state->item_quantity(Gen1Layout::ITEM_TOWN_MAP) > 0) {
                    tabs.push_back({Page::TOWN_MAP, "TOWN MAP"});
                }
                break;
            case Item::VELLGEAR:
                tabs.push_back({Page::VELLGEAR, std::move(row.label)});
                break;
            case Item::PLAYER:
                tabs.push_back({Page::PLAYER, std::move(row.label)});
                break;
            default:
                break;
        }
    }
    return tabs;
}

Layer second_tab_icon(const Overworld& world, Page page) {
    return page == Page::PARTY ? party_icon(world)
           : world.gen1        ? gen1_icon(world.data, page)
                               : gen2_icon(world.data, page, world.player.female);
}

} // namespace tavrel
