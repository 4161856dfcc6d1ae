/*
 * Settles what happens as a map of the first generation is loaded: which script runs, whether a
 * card key door stays open, and how dark the picture is. Scripts are chosen by a mask of reasons,
 * with the map's entry script as the fallback.
 */
#include "game/world/overworld/maps/gen1_maps.h"

#include <algorithm>

#include "game/data/records/gen2_world_map.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/field_rules.h"
#include "game/gen1/layout/script/memory.h"
#include "game/gen1/layout/tilesets.h"
#include "game/world/overworld/overworld.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

using Callback = MapScripts::Callback;

const Callback* callback_for(const Overworld& world, int mask) {
    const auto& callbacks = world.map->scripts.callbacks;
    // The whole mask must match: a callback for 2 is not found with 6.
    const auto found = std::ranges::find(callbacks, mask, &Callback::mask);
    return found == callbacks.end() ? nullptr : &*found;
}

/// A door of another map waits for that map.
void unlock_card_key_door(Overworld& world) {
    const Cell opened = world.state->values().card_key_door;
    const auto& doors = world.map->events.card_key;
    const auto door = std::ranges::find(doors, opened, &CardKeyDoor::block_cell);
    // An empty cell stands for no door. It is put back once the flag is set, so a door is dealt
    // with once.
    if (opened != Cell{} && door != doors.end()) {
        world.state->set_event_flag(door->flag);
        world.state->set(&WorldValues::card_key_door, Cell{});
    }
}

} // namespace

const List& gen1_map_load_script(Overworld& world, int mask) {
    // Done before the script is chosen and returned, so that it finds the door's flag set when it
    // runs.
    if ((mask >> Gen1Layout::MAP_LOADED_1_BIT & 1) != 0) {
        unlock_card_key_door(world);
    }
    const Callback* callback = callback_for(world, mask);
    return callback ? as_list(callback->nodes) : world.map->scripts.entry;
}

bool gen1_map_load_pending(const Overworld& world) {
    // The entry script does not count here: without a callback for the mask nothing is pending.
    return world.first.map_load_pending != 0 && callback_for(world, world.first.map_load_pending);
}

void gen1_apply_palette_offset(Overworld& world, const Gen2WorldMap& target) {
    if (Gen1Layout::is_outside_tileset(target.tileset)) {
        world.state->set(&WorldValues::used_flash, false);
    }
    if (target.tileset != Gen1Layout::TILESET_CAVERN || world.state->values().used_flash) {
        // Other caverns fall through both branches and keep the offset they were entered with, so
        // the dark lasts from one floor to the next.
        world.first.palette_offset = 0;
    } else if (target.number == Gen1Layout::STONE_TUNNEL_1F) {
        world.first.palette_offset = Gen1Layout::MAP_PAL_OFFSET_DARK;
    }
}

} // namespace tavrel
