/*
 * Decides which objects are there now and finds the one on a cell. load_object_masks reads the
 * flags again into flag_hidden and then runs set_object_time, which works out active from hour,
 * flag, script overrides and deletion, and ends with the neighbouring maps. object_at only reads
 * that result.
 */
#include "game/world/overworld/people/object_clock.h"

#include <algorithm>

#include "game/data/records/gen2_world_map.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/map_object.h"

namespace tavrel {
namespace {

bool is_there(const Overworld& world, const Gen2WorldObject& object) {
    return object.visible_at(world.object_hour, world.object_time_of_day) && !object.flag_hidden;
}

} // namespace

void set_object_time(Overworld& world, int hour, int time_of_day) {
    world.object_hour = std::clamp(hour, 0, 23);
    world.object_time_of_day = std::clamp(time_of_day, 0, 3);
    // A script's wish replaces hour and flag together: true brings back an object whose flag hides
    // it. Deletion is applied last, so it wins over any wish.
    const auto& shown = world.object_overrides.shown;
    for (Gen2WorldObject& object : world.objects) {
        object.active = is_there(world, object);
        if (!shown.empty()) {
            const auto wish = shown.find({world.map->id(), object.index});
            object.active = wish == shown.end() ? object.active : wish->second;
        }
        object.active = object.active && !object.deleted;
    }
    show_connected_objects(world);
}

void show_connected_objects(Overworld& world) {
    for (ConnectedObject& neighbour : world.connected.objects) {
        Gen2WorldObject& object = neighbour.object;
        // Neighbours read their flags on each call, while the current map's objects keep
        // flag_hidden as it was in set_object_time.
        object.flag_hidden = object.masked_hidden(*world.state);
        object.active = is_there(world, object);
    }
}

const Gen2WorldObject* object_at(const Overworld& world, Cell cell, bool only_active) {
    for (const Gen2WorldObject& object : world.objects) {
        if (!object.deleted && (object.active || !only_active) && object.occupies(cell)) {
            return &object;
        }
    }
    return nullptr;
}

Gen2WorldObject* object_at(Overworld& world, Cell cell, bool only_active) {
    return const_cast<Gen2WorldObject*>(
        object_at(static_cast<const Overworld&>(world), cell, only_active));
}

void load_object_masks(Overworld& world) {
    world.scripts.masks_pending = false;
    for (Gen2WorldObject& object : world.objects) {
        object.flag_hidden = object.masked_hidden(*world.state);
    }
    set_object_time(world, world.object_hour, world.object_time_of_day);
}

} // namespace tavrel
