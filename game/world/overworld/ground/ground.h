#pragma once

#include "game/data/records/map_place.h"
#include "game/data/records/movement_mode.h"
#include "game/world/overworld/maps/map_changes.h"

namespace tavrel {

class GameData;
struct Gen2WorldMap;
struct Gen2WorldTileset;
struct GroundHabits;
struct Overworld;

/// What one walks on: a map with its changed blocks, and how one gets about there. The running
/// world is a ground; the catalogue and mods make one of their own, without a world.
///
/// A cell has a collision code, in the first generation the number of a tile; -1 stands for none.
/// `habits` tell what they mean.
struct Ground {
    Ground(const Overworld& world);
    Ground(const GameData& data, const Gen2WorldMap& map, const ChangedBlocks& changed = NO_CHANGES,
           MovementMode mode = MovementMode::WALK);

    const GameData& data;
    const Gen2WorldMap& map;
    const Gen2WorldTileset* tileset;
    const ChangedBlocks& changed;
    MovementMode mode;
    bool quenloe;
    const GroundHabits& habits;

    static const ChangedBlocks NO_CHANGES;
};

bool cell_in_bounds(const Ground& ground, Cell cell);

/// -1 outside the map.
int collision_code_at(const Ground& ground, Cell cell);

/// The same, but -1 in the first generation: for rules that only the second has.
int gen2_code_at(const Ground& ground, Cell cell);

/// Land, water or wall. All beyond the edge is wall.
int collision_permission_at(const Ground& ground, Cell cell);

/// Whether the edge between two cells stops the player though both can be walked on.
bool step_blocked_from(const Ground& ground, Cell from, Cell direction);

/// The same with the code of the cell ahead given, which may belong to another map.
bool edge_step_blocked(const Ground& ground, Cell from, int code_ahead, Cell direction);

/// Whether one hops off a cell, over a ledge, in a direction.
bool allows_hop_at(const Ground& ground, Cell cell, Cell direction);

/// Whether somebody with all field moves could stand there: on land, on water, in place of a tree.
bool standable_at(const Ground& ground, Cell cell);

/// What step_blocked_from() says for a walk that takes to the water by itself.
bool reach_step_blocked(const Ground& ground, Cell from, Cell direction);

// What the player looks at

Cell facing_direction(const Overworld& world);
Cell facing_cell(const Overworld& world);

/// The cell beyond, if there is a counter in front.
Cell object_facing_cell(const Overworld& world);

} // namespace tavrel
