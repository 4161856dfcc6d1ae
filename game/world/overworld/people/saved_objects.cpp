/*
 * Turns the overrides of one map into a list for the save and back again. Saving gathers up to
 * four separate overrides of an object into one entry; restoring checks each value, writes it to
 * object_overrides and then loads the objects, which read it from there. A follow is restored by
 * itself and needs its objects to be loaded first.
 */
#include "game/world/overworld/people/saved_objects.h"

#include <map>
#include <utility>

#include "game/data/records/gen2_world_map.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/followers.h"
#include "game/world/overworld/people/object_loading.h"

namespace tavrel {

std::vector<SavedObject> saved_objects(const Overworld& world, MapId map) {
    std::map<int, SavedObject> objects;
    const auto take = [&](const auto& overrides, auto field) {
        for (const auto& [key, value] : overrides) {
            if (key.map == map) {
                // The entry is made on first use and shared afterwards: an object with only a cell
                // and a shown override gets one entry, its facing and sprite left empty.
                objects[key.index].*field = value;
            }
        }
    };
    take(world.object_overrides.cells, &SavedObject::cell);
    take(world.object_overrides.facings, &SavedObject::facing);
    take(world.object_overrides.sprites, &SavedObject::sprite);
    take(world.object_overrides.shown, &SavedObject::shown);

    std::vector<SavedObject> saved;
    for (auto& [index, object] : objects) {
        object.map = map;
        object.index = index;
        saved.push_back(std::move(object));
    }
    return saved;
}

void restore_objects(Overworld& world, const std::vector<SavedObject>& saved) {
    ObjectOverrides& overrides = world.object_overrides;
    for (const SavedObject& object : saved) {
        const ObjectKey key{object.map, object.index};
        // Entries are dropped whole if the map or the row does not fit; below, each value is
        // judged alone, so a bad facing does not cost the cell.
        if (object.map != world.map->id() || object.index < 0 ||
            object.index >= std::ssize(world.map->events.objects)) {
            continue;
        }
        if (object.cell && cell_in_bounds(world, *object.cell)) {
            overrides.cells[key] = *object.cell;
        }
        if (object.facing && *object.facing >= FACING_DOWN && *object.facing <= FACING_RIGHT) {
            overrides.facings[key] = *object.facing;
        }
        if (object.sprite && *object.sprite > 0) {
            overrides.sprites[key] = *object.sprite;
        }
        if (object.shown) {
            overrides.shown[key] = *object.shown;
        }
    }
    if (!saved.empty()) {
        // Must follow the loop, because load_objects applies the overrides as it builds. An empty
        // list changes nothing and loads nothing.
        load_objects(world);
    }
}

void restore_follow(Overworld& world, const SavedFollow& saved) {
    if (saved.map != world.map->id() || saved.follower == saved.leader) {
        return;
    }
    start_object_follow(world, saved.follower, saved.leader); // exactly, or he would be moved
    if (world.follow) {
        // Set afterwards, and only if the follow really began.
        world.follow->exact = saved.exact;
    }
}

} // namespace tavrel
