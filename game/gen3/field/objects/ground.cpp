/*
 * Tells whether the ground below an object mirrors it, and in what way. One function classifies a
 * single behaviour, asking for ice before water. The other scans the cells below both the current
 * and the previous position, nearest row first, hands each behaviour to the first function and
 * stops at the first answer that is not NONE.
 */
#include "game/gen3/field/objects/ground.h"

#include <algorithm>

#include "game/gen3/world/behaviors.h"

namespace tavrel {

Gen3Ground::Reflection Gen3Ground::reflection_type(int behavior, Gen3Group group) {
    return Gen3Behavior::is_ice_mirror(behavior, group)     ? Reflection::STILL
           : Gen3Behavior::is_water_mirror(behavior, group) ? Reflection::WATER
                                                            : Reflection::NONE;
}

Gen3Ground::Reflection Gen3Ground::nearby_reflection_type(const Gen3ObjectStage& stage,
                                                          const Gen3Object& object) {
    Size area{1, 2};
    if (is_tolquay(stage.group)) {
        const Size size = stage.graphics_of(object).size;
        area = {(size.width + 8) / CELL_PIXELS, (size.height + 8) / CELL_PIXELS};
    }
    for (int y = 1; y <= area.height; ++y) {
        // The width counts outward from the middle column: a width of 2 gives x = 0 and 1, so
        // columns 0, 1 and -1 are read. A width that divides down to 0 still leaves the middle
        // column.
        for (int x = 0; x < std::max(area.width, 1); ++x) {
            for (const Cell cell : {object.current, object.previous}) {
                for (const int side : {x, -x}) {
                    const int behavior = stage.behavior_at(cell + Cell{side, y});
                    const Reflection type = reflection_type(behavior, stage.group);
                    if (type != Reflection::NONE) {
                        return type;
                    }
                }
            }
        }
    }
    return Reflection::NONE;
}

} // namespace tavrel
