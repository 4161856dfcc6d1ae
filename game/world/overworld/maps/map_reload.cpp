/*
 * Builds the current map anew without leaving it, and reacts when the world's state has changed
 * under the player. A reload first throws away changed blocks, then lets the map's callbacks or
 * its own load routine put them back, and loads the people last. Clearing the changes is shared
 * with apply_map, which does it on the way to another map.
 */
#include "game/world/overworld/maps/map_reload.h"

#include "game/data/records/gen2_world_map.h"
#include "game/gen1/layout/script/memory.h"
#include "game/world/overworld/encounters/encounters.h"
#include "game/world/overworld/events/clock_and_schedule.h"
#include "game/world/overworld/events/event_habits.h"
#include "game/world/overworld/events/event_selection.h"
#include "game/world/overworld/ground/blocks.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/maps/map_entry.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/maps/travel_habits.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/overworld/people/object_loading.h"
#include "game/world/overworld/people/people_habits.h"
#include "game/world/overworld/player/bicycle.h"
#include "game/world/rules/field/field_moves.h"
#include "game/world/state/progress.h"
#include "game/world/state/steps.h"

namespace tavrel {

void reload_current_map(Overworld& world) {
    forget_map_changes(world);
    if (world.travel.maps_have_reload_flags) {
        reset_map_reload_flags(*world.state);
    }
    arm_wild_encounter_cooldown(world, true);
    clear_poison_step_count(*world.state);
    if (world.events.maps_run_themselves) {
        // Only leaves a request here; forget_marks withdraws it if the map is left first.
        world.first.map_load_pending = Gen1Layout::MAP_LOAD_BOTH; // its gates close and open again
    } else {
        run_map_callbacks_now(world, MAPCALLBACK_TILES);
    }
    // The calmed block was thrown away above, so a player standing on a whirlpool needs it
    // replaced again.
    calm_whirlpool_here(world);
    load_objects(world, true);
    if (world.people.heed_flags_at_once) {
        load_object_masks(world);
    }
}

void calm_whirlpool_here(Overworld& world) {
    const Cell cell = world.player.cell, block = block_of(cell);
    if (!Gen2WorldFieldMove::whirlpool_tile(gen2_code_at(world, cell))) {
        return;
    }
    // Without a replacement for this tileset and block the map is left as it is.
    if (const auto calm =
            Gen2WorldFieldMove::whirlpool_replacement(world.map->tileset, block_at(world, block))) {
        change_block(world, block, calm->block);
    }
}

// Only mounting is handled: if the order to ride has ended, the mode stays. The song changes only
// if the mode really did.
void on_world_state_changed(Overworld& world) {
    follow_bc_ball_errand(world.data, *world.state);
    set_object_time(world, world.object_hour, world.object_time_of_day);
    const MovementMode before = world.player.mode;
    if (before != MovementMode::BIKE && always_on_bike(world)) {
        apply_map_setup_player_state(world);
        if (world.player.mode != before) {
            apply_map_music(world);
            world.step.song_due = true;
        }
    }
}

void forget_map_changes(Overworld& world) {
    world.changes.blocks.clear();
    world.changes.screen_tiles.clear();
    // Raised even if nothing had been changed, so whoever compares revisions looks again.
    ++world.changes.revision;
    world.field_moves = {};
    world.escape.reset();
}

} // namespace tavrel
