/*
 * Carries out what scripts do to objects: placing, showing, turning and removing them. A change
 * goes to the loaded object, if there is one, and to object_overrides, where it outlasts a reload;
 * for an object of another map only the override is written. Negative indexes never reach the
 * overrides: PLAYER acts on the player when the map is the current one, and others do nothing.
 * Functions that return bool tell whether an object was meant, so they say false for the player
 * even when he was changed.
 */
#include "game/world/overworld/people/script_objects.h"

#include <algorithm>
#include <utility>

#include "game/data/records/gen2_world_map.h"
#include "game/world/overworld/events/script_effects.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/followers.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/trainer_approach.h"

namespace tavrel {

namespace {

constexpr int PLAYER = Gen2WorldObject::PLAYER_INDEX;

int held(int facing) {
    return std::clamp(facing, FACING_DOWN, FACING_RIGHT);
}

/// Turns a loaded object that can look elsewhere.
bool turn_loaded(Overworld& world, int index, int facing) {
    Gen2WorldObject& object = world.objects[index];
    // An object that takes no facing keeps its own and gets no override, yet the answer is still
    // true.
    if (object.takes_facing()) {
        object.facing = facing;
        world.object_overrides.facings[{world.map->id(), index}] = facing;
    }
    return true;
}

bool is_player_here(const Overworld& world, MapId map, int index) {
    return index == PLAYER && map == world.map->id();
}

bool is_loaded(const Overworld& world, MapId map, int index) {
    // The sign is tested first, so PLAYER never becomes an index into world.objects.
    return index >= 0 && names_loaded_object(world, map, index);
}

} // namespace

bool place_object(Overworld& world, MapId map, int index, Cell cell) {
    if (index < 0) {
        if (is_player_here(world, map, index)) {
            world.player.cell = cell;
        }
        return false;
    }
    world.object_overrides.cells[{map, index}] = cell;
    if (is_loaded(world, map, index)) {
        world.objects[index].cell = cell;
    }
    return true;
}

bool show_object(Overworld& world, MapId map, int index, bool shown) {
    if (!shown && map == world.map->id()) {
        // A hidden object can neither lead nor follow, so the tie is cut before it goes.
        stop_following(world, index);
    }
    if (index < 0) {
        if (is_player_here(world, map, index)) {
            world.player_object->deleted = !shown;
        }
        return false;
    }
    world.object_overrides.shown[{map, index}] = shown;
    if (is_loaded(world, map, index)) {
        // Showing clears deleted, hiding leaves it as it was. The active flag does not change
        // here; set_object_time works it out from the override.
        world.objects[index].deleted &= !shown;
    }
    return true;
}

bool turn_object(Overworld& world, MapId map, int index, int facing) {
    if (index < 0) {
        if (is_player_here(world, map, index)) {
            world.player.facing = held(facing);
        }
        return false;
    }
    if (is_loaded(world, map, index)) {
        return turn_loaded(world, index, held(facing));
    }
    // The object is not loaded, so whether it takes a facing cannot be asked; the clamped value
    // waits for load_objects.
    world.object_overrides.facings[{map, index}] = held(facing);
    return true;
}

bool turn_object_to_player(Overworld& world, MapId map, int index) {
    return is_loaded(world, map, index) &&
           turn_loaded(world, index, facing_toward(world.objects[index].cell, world.player.cell));
}

bool turn_object_to_object(Overworld& world, MapId map, int index, int target) {
    // The target has to be a loaded object; to face the player there is turn_object_to_player.
    if (!is_loaded(world, map, target)) {
        return false;
    }
    const Cell cell = world.objects[target].cell;
    if (is_player_here(world, map, index)) {
        world.player.facing = facing_toward(world.player.cell, cell);
        return false;
    }
    return is_loaded(world, map, index) &&
           turn_loaded(world, index, facing_toward(world.objects[index].cell, cell));
}

void delete_object(Overworld& world, int index) {
    // Nothing checks the index: it must be PLAYER or that of a loaded object.
    Gen2WorldObject& object = index == PLAYER ? *world.player_object : world.objects[index];
    object.deleted = true;
    object.active = false;
    stop_following(world, index);
}

void remove_object(Overworld& world, int index) {
    delete_object(world, index);
    if (index != PLAYER) {
        // The deleted mark goes with the object when the list is built anew, so this override is
        // what keeps it away after a reload. delete_object alone leaves no such trace.
        world.object_overrides.shown[{world.map->id(), index}] = false;
    }
}

void remember_step_change(Overworld& world, Gen2WorldObject& object) {
    // Taking the change out resets it, so it is acted on once and not again in the next pass.
    const StepChange change = std::exchange(object.changed, StepChange::NONE);
    if (change == StepChange::REMOVE) {
        remove_object(world, object.index);
    } else if (change != StepChange::NONE) {
        // Keeps what the step made of active, or the next set_object_time would go back to hour
        // and flag.
        world.object_overrides.shown[{world.map->id(), object.index}] = object.active;
    }
}

} // namespace tavrel
