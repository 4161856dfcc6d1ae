#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/picture.h"
#include "game/data/game_topic.h"
#include "game/data/records/gen2_world_tileset.h"

namespace tavrel {

struct Gen2WorldMap;

/// What maps are drawn from: tilesets, roofs and colours. Indexes are a strip of tiles side by
/// side, 8 pixels high, one shade a pixel.
class MapGraphicsData : GameTopic {
public:
    explicit MapGraphicsData(const GameData& data) : GameTopic(data) {}

    int world_tileset_count() const;

    /// Null for a tileset that does not exist.
    const Gen2WorldTileset* world_tileset(int number) const;
    const Gen2WorldTileset* world_tileset_named(std::string_view name) const;
    ByteView world_tileset_indices(int number) const;

    /// The tiles of a tileset as this map shows them, with its group's roofs. Made once for each
    /// roof, so it can be asked for in every frame.
    ByteView map_tile_indices(const Gen2WorldMap* map, const Gen2WorldTileset* tileset) const;

    int map_roof(const Gen2WorldMap* map, const Gen2WorldTileset* tileset) const; ///< -1 for none
    int map_group_roof(int group) const;                                          ///< -1 for none
    Bytes roof_tile_indices(int roof) const;
    Bytes roofed_tile_indices(ByteView strip, int roof, int tile_count) const;

    /// The two colours of a group's roofs.
    Palette roof_palette(int group, bool night) const;

    /// A palette by its number, for every time of day; whoever draws a map chooses the number.
    const Palette& world_palette(int number) const;

    /// The eight palettes of the few tilesets that have their own, or none.
    std::vector<Palette> special_map_palettes(int tileset, int environment) const;

    /// What tile animations copy from.
    ByteView world_animation_asset(std::string_view name) const;

private:
    const std::map<int, Gen2WorldTileset>& tilesets() const;

    mutable std::optional<std::map<int, Gen2WorldTileset>> tilesets_;
    mutable std::map<int, Palette> palettes_;
    mutable std::map<std::pair<int, int>, Bytes> roofed_; ///< by tileset and roof
    mutable std::map<std::string, Bytes, std::less<>> animation_assets_;
};

} // namespace tavrel
