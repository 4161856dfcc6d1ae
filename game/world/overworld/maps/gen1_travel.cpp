/*
 * Carries the player by flight to a town or by a fall through a hole, and tells what the warps and
 * floors of the first generation do. Both journeys keep one order: find the landing and the map,
 * refuse if either is missing, put the player on foot, and only then apply the new map. The other
 * functions change no map; they judge a warp, pad, hole or door by the map's events and the tiles
 * that are drawn.
 */
#include "game/world/overworld/maps/gen1_travel.h"

#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/gen1_special_data.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/field_rules.h"
#include "game/gen1/layout/script/memory.h"
#include "game/gen1/layout/tilesets.h"
#include "game/world/overworld/events/event_selection.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/ground/gen1_collision.h"
#include "game/world/overworld/ground/gen1_tiles.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/maps/map_entry.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/overworld/player/player_moves.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

using Kind = MoveResult::Kind;

// A tile's number means something only together with its tileset: 17 is a hole in the facility and
// plain floor in the interior.
constexpr struct {
    int tileset, tile;
    Gen1Floor floor;
} WARP_PAD_HOLE_TILES[] = {
    {Gen1Layout::TILESET_FACILITY, 32, Gen1Floor::WARP_PAD},
    {Gen1Layout::TILESET_FACILITY, 17, Gen1Floor::HOLE},
    {Gen1Layout::TILESET_CAVERN, 34, Gen1Floor::HOLE},
    {Gen1Layout::TILESET_INTERIOR, 85, Gen1Floor::WARP_PAD},
};

/// Whatever carried the player stays behind.
void leave_on_foot(Overworld& world) {
    walk_on_foot(world);
    // Some caverns keep the offset that is set when they are entered, so the dark could otherwise
    // come along.
    world.first.palette_offset = 0;
    world.state->clear_engine_flag(engine_flag(ENGINE_ALWAYS_ON_BIKE, world.quenloe));
    world.player.facing = FACING_DOWN;
}

// Does nothing without a companion. The spawn says where he is to come out again: to the right
// after a flight, on the player after a fall.
void hide_companion(Overworld& world, CompanionSpawn spawn) {
    if (world.companion) {
        world.companion->set_hidden(true);
        world.companion->set_spawn(spawn);
    }
}

} // namespace

std::array<int, Gen1Layout::NUM_CITY_MAPS> gen1_visited_towns(const Overworld& world) {
    std::array<int, Gen1Layout::NUM_CITY_MAPS> towns{};
    const int first_flag = Gen1Layout::engine_flag_base("town_visited");
    for (int town = 0; town < Gen1Layout::NUM_CITY_MAPS; ++town) {
        // The flags of the towns follow each other, so town 3 has `first_flag + 3`. A visited town
        // holds its own number; if only 0 and 3 were visited, places 1 and 2 say
        // TOWN_MAP_NOT_VISITED.
        towns[town] = world.state->is_engine_flag_active(first_flag + town)
                          ? town
                          : Gen1Layout::TOWN_MAP_NOT_VISITED;
    }
    return towns;
}

MoveResult gen1_fly_to(Overworld& world, int town, MapEntry entry) {
    const auto landing = world.data.gen1_places().gen1_fly_warp(town);
    // A town's number is also the number of its map, in group 0.
    const Gen2WorldMap* map = usable_map(world.data, {0, town});
    if (!landing || !map) {
        return MoveResult::refused(world, Kind::FLY_WARP, "missing_map");
    }
    // Made while the old map is still the current one; arrived() completes it after the change.
    MoveResult result = MoveResult::from(world, Kind::FLY_WARP);
    world.gen1_scripts->leave_safari_zone(world); // its bell would ring for him at home
    leave_on_foot(world);
    // An entry by an ordinary warp leaves the companion as he is.
    if (entry != MAP_ENTRY_WARP) {
        hide_companion(world, SPAWN_RIGHT);
    }
    apply_map(world, *map, {landing->x, landing->y}, {.entry = entry});
    return result.arrived(world);
}

// Tells whether a warp is taken by walking on in the direction the player faces. The bow of the
// ship goes by one tile ahead, maps that want a carpet by a tile that suits the direction, and the
// rest by there being no ground ahead.
bool gen1_leaves_warp(const Overworld& world, Cell cell) {
    const Cell direction = direction_of(world.player.facing), ahead = cell + direction;
    const Gen2WorldMap& map = *world.map;
    if (map.number == Gen1Layout::MAP_SS_CALEDRA_BOW) {
        return gen1_tile_drawn_at(world, ahead) == Gen1Layout::SS_CALEDRA_BOW_WARP_TILE;
    }
    if (!Gen1Layout::warp_wants_carpet(map.number, map.tileset)) {
        // A negative code stands for none.
        return collision_code_at(world, ahead) < 0;
    }
    return Gen2WorldCollision::gen1_is_warp_carpet(direction, gen1_tile_drawn_at(world, ahead));
}

std::optional<DungeonLanding> gen1_dungeon_hole_at(const Overworld& world, Cell cell) {
    const std::vector<DungeonHole>& holes = world.map->events.dungeon_holes;
    for (std::size_t row = 0; row < holes.size(); ++row) {
        if (holes[row].cell == cell) {
            // Warps are counted from 1, so the hole in the third row leads to warp 3 of its map.
            // The first hole on the cell decides; if it has no landing, no other is looked for.
            const int map = holes[row].destination, warp = static_cast<int>(row) + 1;
            const auto landing = world.data.gen1_places().gen1_dungeon_warp(map, warp);
            return landing ? std::optional(DungeonLanding{map, warp, {landing->x, landing->y}})
                           : std::nullopt;
        }
    }
    return std::nullopt;
}

MoveResult gen1_dungeon_fall(Overworld& world) {
    const auto hole = gen1_dungeon_hole_at(world, world.player.cell);
    if (!hole) {
        // Standing on no hole is the usual case and no refusal, unlike a hole whose map is
        // missing.
        return MoveResult::nothing();
    }
    const Gen2WorldMap* map = usable_map(world.data, {0, hole->map});
    if (!map) {
        return MoveResult::refused(world, Kind::DUNGEON_WARP, "missing_map");
    }
    MoveResult result = MoveResult::from(world, Kind::DUNGEON_WARP);
    leave_on_foot(world);
    hide_companion(world, SPAWN_ON_PLAYER);
    apply_map(world, *map, hole->cell, {.entry = MAP_ENTRY_FALL});
    return result.arrived(world);
}

Gen1Floor gen1_warp_pad_or_hole(Overworld& world) {
    const int tile =
        gen1_screen_tile(world, Gen1Layout::SCREEN_PLAYER_COLUMN, Gen1Layout::SCREEN_PLAYER_ROW);
    for (const auto& row : WARP_PAD_HOLE_TILES) {
        if (row.tileset == world.map->tileset && row.tile == tile) {
            return row.floor;
        }
    }
    return Gen1Floor::PLAIN;
}

// Whether the player stands on a pad that is about to carry him off. It takes both a warp on his
// cell and the look of a pad under him; warps outdoors and those back to the last map do not
// count.
bool gen1_warp_pad_pending(Overworld& world) {
    const WarpEvent* warp = warp_at(world, world.player.cell);
    return warp && world.map->tileset != Gen1Layout::TILESET_OVERWORLD &&
           world.gen1_scripts->warp_taken(world, *warp).map.number !=
               Gen1Layout::WARP_TO_LAST_MAP &&
           gen1_warp_pad_or_hole(world) == Gen1Floor::WARP_PAD;
}

bool gen1_entered_a_door(Overworld& world) {
    // Looks one row above the tile that gen1_warp_pad_or_hole() reads.
    return gen1_screen_tile(world, Gen1Layout::SCREEN_PLAYER_COLUMN,
                            Gen1Layout::SCREEN_PLAYER_ROW - 1) == Gen1Layout::OVERWORLD_DOOR_TILE;
}

} // namespace tavrel
