#include "game/gen3/field/objects/object_stage.h"

#include <algorithm>

#include "game/gen3/field/places.h"

namespace tavrel {

namespace {

constexpr int FIRST_VARIABLE_GRAPHICS = 240;
constexpr int KETTRIN_MAN_GRAPHICS = 69;

} // namespace

// The data and the group are read through the camera pointer before it is moved away. This works
// because they are declared before the camera in the class, and members are set up in that order.
Gen3ObjectStage::Gen3ObjectStage(std::shared_ptr<Gen3FieldCamera> where,
                                 std::shared_ptr<Gen3EventData> what,
                                 std::shared_ptr<Gen3Palette> colors)
    : data(where->data()),
      group(data.group()),
      camera(std::move(where)),
      events(std::move(what)),
      palette(colors ? std::move(colors) : std::make_shared<Gen3Palette>()) {}

Gen3Object* Gen3ObjectStage::by_identity(int local_id, MapId map) {
    const auto found = std::find_if(objects.begin(), objects.end(), [&](const Gen3Object& object) {
        return object.active && object.local_id == local_id && object.map == map;
    });
    return found == objects.end() ? nullptr : &*found;
}

Gen3Object* Gen3ObjectStage::player() {
    const auto found = std::find_if(objects.begin(), objects.end(), [](const Gen3Object& object) {
        return object.active && object.local_id == Gen3Object::PLAYER;
    });
    return found == objects.end() ? nullptr : &*found;
}

// Both the id and the variable's value are cut to their low byte. Id 242 reads the variable two
// after VAR_OBJ_GFX_ID_0. The result is not looked up again, even if it is 240 or more.
int Gen3ObjectStage::resolved_graphics(int graphics_id) const {
    const int id = Byte(graphics_id);
    return id < FIRST_VARIABLE_GRAPHICS ? id
                                        : Byte(events->var_get(Gen3EventData::VAR_OBJ_GFX_ID_0 +
                                                               id - FIRST_VARIABLE_GRAPHICS));
}

const Gen3ObjectGraphics& Gen3ObjectStage::graphics_info(int graphics_id) const {
    const int id = resolved_graphics(graphics_id);
    const bool in_second_table = group == Gen3Group::THESSOL && id == KETTRIN_MAN_GRAPHICS;
    const Gen3ObjectGraphics& graphics =
        data.object_graphics(in_second_table ? kettrin_man : id, in_second_table);
    return graphics.exists ? graphics : data.object_graphics(is_tolquay(group) ? 5 : 16);
}

Gen3MovementType Gen3ObjectStage::movement_type(int type) const {
    const std::vector<Gen3MovementType>& types = data.movement_types();
    return type >= 0 && type < static_cast<int>(types.size())
               ? types[static_cast<std::size_t>(type)]
               : Gen3MovementType();
}

bool Gen3ObjectStage::is_isle_creature(const Gen3Object& object) const {
    return group == Gen3Group::THESSOL &&
           object.graphics_id == Gen3Places::ISLE_CREATURE_GRAPHICS &&
           camera->map_id() == Gen3Places::ISLE;
}

// The middle rises with the height, so that the lower edge stays 16 pixels below the object's
// pixel position: 0 for a height of 32, -16 for 64.
Point Gen3ObjectStage::linked_sprite_position(const Gen3Object& object) const {
    const int height = graphics_of(object).size.height;
    return signed16(object.pixel_position + Point{8, 16 - height / 2} - camera->screen_origin() -
                    camera->sprite_coord_offset());
}

} // namespace tavrel
