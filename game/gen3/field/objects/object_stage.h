#pragma once

#include <array>
#include <memory>
#include <set>
#include <vector>

#include "game/data/world/gen3_field_data.h"
#include "game/gen3/field/events/event_data.h"
#include "game/gen3/field/map/field_camera.h"
#include "game/gen3/field/objects/object.h"
#include "game/gen3/field/video/palette.h"

namespace tavrel {

/// What all that has to do with objects shares: the objects themselves, the map that they stand on
/// and the effects around them.
struct Gen3ObjectStage {
    static constexpr int COUNT = 16;

    Gen3ObjectStage(std::shared_ptr<Gen3FieldCamera> camera, std::shared_ptr<Gen3EventData> events,
                    std::shared_ptr<Gen3Palette> palette);
    Gen3ObjectStage(const Gen3ObjectStage&) = delete;

    const Gen3FieldData& data;
    const Gen3Group group;
    std::shared_ptr<Gen3FieldCamera> camera; ///< never null, nor are the next two
    std::shared_ptr<Gen3EventData> events;
    std::shared_ptr<Gen3Palette> palette;

    std::array<Gen3Object, COUNT> objects;     ///< by their slots
    std::vector<Gen3ObjectTemplate> templates; ///< of the camera's map; scripts change them

    Gen3EffectSprites effects; ///< in the order in which they began

    /// Effects that somebody runs step by step: they count as active while they stand here.
    std::set<int> task_effects;

    /// Slots of buried trainers who have begun to come out, for who shows it and takes them away.
    std::vector<int> buried_reveals;

    int kettrin_man = 0; ///< whom graphics 69 show in Thessol

    int slot_of(const Gen3Object& object) const {
        return static_cast<int>(&object - objects.data());
    }

    /// Null for none.
    Gen3Object* by_identity(int local_id, MapId map);
    Gen3Object* player(); ///< the first object with the player's local id

    /// Graphics from 240 on are found by a variable.
    int resolved_graphics(int graphics_id) const;

    /// How objects with these graphics look at the moment. What the edition lacks looks like
    /// somebody that it has.
    const Gen3ObjectGraphics& graphics_info(int graphics_id) const;
    const Gen3ObjectGraphics& graphics_of(const Gen3Object& object) const {
        return graphics_info(object.graphics_id);
    }

    /// The middle of the object's sprite, to be placed with the camera's sprite offset.
    Point linked_sprite_position(const Gen3Object& object) const;

    /// What the edition says of a movement type; of one that it lacks, nothing.
    Gen3MovementType movement_type(int type) const;
    Gen3Direction initial_facing(int type) const { return movement_type(type).facing; }

    bool is_isle_creature(const Gen3Object& object) const;

    int behavior_at(Cell cell) const { return camera->grid->behavior_at(cell); }
};

} // namespace tavrel
