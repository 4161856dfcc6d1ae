#pragma once

#include <vector>

#include "game/data/records/map_place.h"
#include "game/world/overworld/maps/map_changes.h"

namespace tavrel {

class GameData;
struct Gen2WorldMap;
struct MapConnection;
struct Overworld;

/// The connections that are followed to place maps around another, and the number of maps after
/// which no further one is looked around.
inline constexpr int PLACEMENT_HOPS = 3, PLACEMENT_LIMIT = 24;

/// Blocks around a map that the handheld held in memory.
inline constexpr int BUFFER_BLOCKS = 3;

/// Where a connected map lies: its first block seen from the first block of the other.
Cell connection_origin_blocks(const Gen2WorldMap& map, const Gen2WorldMap& target,
                              const MapConnection& connection);

/// The maps around one, the nearest first; the map itself is not among them.
std::vector<MapPlacement> placements_around(const GameData& data, const Gen2WorldMap& map,
                                            int hops = PLACEMENT_HOPS);

/// The same for the current map, reckoned once.
const std::vector<MapPlacement>& map_placements(Overworld& world);

/// Whether a block lies on the map or within the margin around it.
bool in_hardware_buffer(const Gen2WorldMap& map, Cell block);

/// A block to draw, with the map whose tileset and colours it has.
struct ExpandedBlock {
    const Gen2WorldMap* map;
    int number;
};

/// Anywhere in a view that is wider than the handheld's: the map around the current one is as the
/// handheld held it, further out whole maps follow.
ExpandedBlock expanded_block_at(Overworld& world, Cell block);

/// Whether the handheld could ever have shown a block: of an indoor map only what is near enough to
/// a cell that the player can reach.
bool camera_reaches(Overworld& world, Cell block);

/// Rises whenever that may have changed. Measures anew if need be.
int camera_reach_revision(Overworld& world);

} // namespace tavrel
