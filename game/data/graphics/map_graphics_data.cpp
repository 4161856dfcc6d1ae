/*
 * Turns the cartridge's tileset, roof and palette sections into what a map is drawn from,
 * converting on first request and keeping the results in mutable maps. A map's tiles start as the
 * strip of its tileset; if its group has a roof, a copy with the roof tiles written in is kept and
 * shown instead. Because std::map never moves its entries, the views and references handed out
 * survive later additions.
 */
#include "game/data/graphics/map_graphics_data.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/data/cartridge_habits.h"
#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/reading.h"
#include "game/data/records/gen2_world_map.h"
#include "game/gen2/layout/world/tilesets.h"

namespace tavrel {

namespace {

constexpr int NO_ROOF = 255;
constexpr int SPECIAL_PALETTES = 8; ///< of one tileset

/// Tilesets whose maps stand under their group's roofs; the last one in the third edition only.
constexpr int ROOFED_TILESETS[] = {1, 2, 4};

} // namespace

// Builds the tilesets at the first call. A cartridge whose maps are field data gets an empty map,
// so lookups find nothing there. If two rows share a number, the later one stays.
const std::map<int, Gen2WorldTileset>& MapGraphicsData::tilesets() const {
    if (tilesets_) {
        return *tilesets_;
    }
    // The empty map is in place before the rows are read, so a lookup made while names are being
    // found sees the tilesets read so far and does not start a second build.
    auto& tilesets = tilesets_.emplace();
    if (!habits().maps_are_field_data) {
        const Value rows = tables().take(Section::TILESETS);
        for (const Value& row : as_list(rows)) {
            Gen2WorldTileset tileset = Gen2WorldTileset::from_cache(as_record(row));
            tileset.name = habits().tileset_name(data_, tileset.number);
            tilesets[tileset.number] = std::move(tileset);
        }
    }
    return tilesets;
}

int MapGraphicsData::world_tileset_count() const {
    return static_cast<int>(tilesets().size());
}

const Gen2WorldTileset* MapGraphicsData::world_tileset(int number) const {
    const auto found = tilesets().find(number);
    return found == tilesets().end() ? nullptr : &found->second;
}

const Gen2WorldTileset* MapGraphicsData::world_tileset_named(std::string_view name) const {
    // Goes by ascending number, so the lowest one wins if a name occurs twice.
    for (const auto& [number, tileset] : tilesets()) {
        if (!name.empty() && tileset.name == name) {
            return &tileset;
        }
    }
    return nullptr;
}

ByteView MapGraphicsData::world_tileset_indices(int number) const {
    return *tables().file(RomCache::world_tile, number);
}

ByteView MapGraphicsData::map_tile_indices(const Gen2WorldMap* map,
                                           const Gen2WorldTileset* tileset) const {
    if (map == nullptr || tileset == nullptr) {
        return {};
    }
    const ByteView strip = world_tileset_indices(tileset->number);
    const int roof = map_roof(map, tileset);
    if (roof < 0) {
        return strip;
    }
    // The key is the tileset's number and the roof, not the map, so groups with the same roof
    // share one copy. Only a new entry is filled.
    const auto [kept, is_new] = roofed_.try_emplace({tileset->number, roof});
    if (is_new) {
        kept->second = roofed_tile_indices(strip, roof, tileset->tile_count);
    }
    return kept->second;
}

int MapGraphicsData::map_roof(const Gen2WorldMap* map, const Gen2WorldTileset* tileset) const {
    if (map == nullptr || tileset == nullptr) {
        return -1;
    }
    // The last entry, 4, counts for one profile alone; elsewhere the search ends after 1 and 2.
    const auto* const end = std::end(ROOFED_TILESETS) - (data_.is_quenloe_profile() ? 0 : 1);
    return std::find(std::begin(ROOFED_TILESETS), end, tileset->number) == end
               ? -1
               : map_group_roof(map->group);
}

int MapGraphicsData::map_group_roof(int group) const {
    const List& groups = list_of(tables().record(Section::ROOFS), "groups");
    const int roof = as_small_int(value_at(groups, group), NO_ROOF);
    return roof == NO_ROOF ? -1 : roof;
}

Bytes MapGraphicsData::roof_tile_indices(int roof) const {
    return packed_bytes(value_at(list_of(tables().record(Section::ROOFS), "tiles"), roof));
}

Bytes MapGraphicsData::roofed_tile_indices(ByteView strip, int roof, int tile_count) const {
    Bytes roofed(strip.begin(), strip.end());
    constexpr std::size_t WIDTH = Gen2Layout::ROOF_TILES * TILE;
    constexpr std::size_t LEFT = Gen2Layout::ROOF_VRAM_TILE * TILE;
    const std::size_t strip_width = static_cast<std::size_t>(std::max(tile_count, 0)) * TILE;
    const Bytes tiles = roof < 0 ? Bytes() : roof_tile_indices(roof);
    // These checks keep the copy below within both buffers. If one fails, the strip comes back
    // unchanged.
    if (tiles.size() < WIDTH * TILE || strip.size() < strip_width * TILE ||
        LEFT + WIDTH > strip_width) {
        return roofed;
    }
    for (std::size_t y = 0; y < TILE; ++y) {
        // Both pictures are stored by pixel rows across their whole width, not tile by tile. With
        // 96 tiles of 8 pixels a strip row is 768 bytes, so row 2 of the roof goes to 1536 + LEFT.
        std::copy_n(tiles.begin() + static_cast<std::ptrdiff_t>(y * WIDTH), WIDTH,
                    roofed.begin() + static_cast<std::ptrdiff_t>(y * strip_width + LEFT));
    }
    return roofed;
}

Palette MapGraphicsData::roof_palette(int group, bool night) const {
    const List& palettes = list_of(tables().record(Section::ROOFS), "palettes");
    const Palette colors = colors_of(as_list(value_at(palettes, group)), 0, 4);
    // Day takes colours 0 and 1, night 2 and 3.
    return colors.empty() ? colors : Palette{colors[night ? 2 : 0], colors[night ? 3 : 1]};
}

const Palette& MapGraphicsData::world_palette(int number) const {
    static const Palette NONE;
    const Value& stored = value_at(tables().list(Section::PALETTES), number);
    if (!stored.is_array()) {
        return NONE;
    }
    // Missing palettes have returned above, so asking for them adds no entries.
    const auto [kept, is_new] = palettes_.try_emplace(number);
    if (is_new) {
        kept->second = colors_of(stored.get_array());
    }
    return kept->second;
}

std::vector<Palette> MapGraphicsData::special_map_palettes(int tileset, int environment) const {
    constexpr const auto& TILESETS = Gen2Layout::SPECIAL_PALETTE_TILESETS;
    const auto found = std::find(TILESETS.begin(), TILESETS.end(), tileset);
    const bool plain_ice = tileset == Gen2Layout::SPECIAL_PALETTE_ICE_PATH &&
                           (environment & 7) == Gen2Layout::SPECIAL_PALETTE_ENVIRONMENT_INDOOR;
    if (found == TILESETS.end() || plain_ice) {
        return {};
    }
    // Each listed tileset owns eight palettes in a row: the third one starts at the base + 16.
    // Either all eight exist or none is given.
    const int base = Gen2Layout::SPECIAL_PALETTE_BASE +
                     static_cast<int>(found - TILESETS.begin()) * SPECIAL_PALETTES;
    std::vector<Palette> palettes;
    if (fits(base, SPECIAL_PALETTES, tables().list(Section::PALETTES).size())) {
        for (int i = 0; i < SPECIAL_PALETTES; ++i) {
            palettes.push_back(world_palette(base + i));
        }
    }
    return palettes;
}

ByteView MapGraphicsData::world_animation_asset(std::string_view name) const {
    auto kept = animation_assets_.find(name);
    if (kept == animation_assets_.end()) {
        kept = animation_assets_
                   .emplace(name, byte_list_of(tables().record(Section::ANIMATION_ASSETS), name))
                   .first;
    }
    return kept->second;
}

} // namespace tavrel
