/*
 * Builds the snapshot from which a new game opens. The generation of the cartridge picks one of
 * two beginnings; both let standing_at check the place and hand out the first money, then add what
 * belongs to their generation. An empty result from standing_at is passed on to the caller
 * unchanged.
 */
#include "game/world/state/world_spawn.h"

#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/world/gen1_special_data.h"
#include "game/data/world/map_data.h"
#include "game/gen1/layout/items.h"
#include "game/rom/rom_registry.h"
#include "game/world/state/field_settings.h"

namespace tavrel {

namespace {

constexpr int BED = 2, POSTER = 16;
constexpr int DECORATION_EVENTS[] = {676, 687};

/// The player standing there with his first money; nothing if he cannot.
std::optional<Gen2WorldSnapshot> standing_at(const GameData& data, MapId place, Cell cell,
                                             int facing) {
    const Gen2WorldMap* map = data.maps().world_map(place.group, place.number);
    // The map is tested first because the later conditions read from it. Cells count from 0, so a
    // collision width of 8 allows x from 0 to 7.
    if (!map || !data.tilesets().world_tileset(map->tileset) || cell.x < 0 || cell.y < 0 ||
        cell.x >= map->collision_width || cell.y >= map->collision_height) {
        return std::nullopt;
    }
    Gen2WorldSnapshot snapshot;
    // Whatever is not set here keeps the snapshot's defaults, such as the clock at 6:00.
    snapshot.map_id = place;
    snapshot.player_cell = cell;
    snapshot.player_facing = facing;
    snapshot.world_state.apply_changes(
        {.money = {{WorldValues::YOUR_MONEY, Gen2WorldSpawn::START_MONEY}}});
    return snapshot;
}

/// Upstairs at home, with a potion in the PC.
std::optional<Gen2WorldSnapshot> gen1_beginning(const GameData& data) {
    const auto warp = data.gen1_places().gen1_new_game_warp();
    auto snapshot =
        warp ? standing_at(data, {0, warp->map}, {warp->x, warp->y}, FACING_UP) : std::nullopt;
    if (snapshot) {
        // Only an address is kept, so the habits must outlive the state that points to them.
        snapshot->world_state.habits = &StateHabits::of(data);
        snapshot->world_state.apply_changes({.pc_items = {{Gen1Layout::ITEM_POTION, 1}}});
    }
    return snapshot;
}

/// Upstairs at home, with the first furniture.
std::optional<Gen2WorldSnapshot> gen2_beginning(const GameData& data) {
    using namespace Gen2WorldSpawn;
    auto snapshot = standing_at(data, PLAYERS_HOUSE_2F, HOME_CELL, FACING_DOWN);
    if (snapshot) {
        apply_initial_decorations(snapshot->world_state);
    }
    return snapshot;
}

} // namespace

std::optional<Gen2WorldSnapshot> Gen2WorldSpawn::new_game_snapshot(const GameData& data) {
    // Every generation other than GEN1 takes the second beginning.
    return data.generation() == RomRegistry::GEN1 ? gen1_beginning(data) : gen2_beginning(data);
}

void Gen2WorldSpawn::apply_initial_decorations(Gen2WorldState& state) {
    // Changes only the state it is given, so it works on one that did not come from
    // new_game_snapshot.
    set_maptile_decoration(state, "bed", BED);
    set_maptile_decoration(state, "poster", POSTER);
    for (const int event : DECORATION_EVENTS) {
        state.set_event_flag(event);
    }
}

} // namespace tavrel
