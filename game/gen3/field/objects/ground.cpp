#include "game/gen3/field/objects/ground.h"

#include <algorithm>

#include "game/core/numbers.h"
#include "game/gen3/world/behaviors.h"

namespace tavrel {

namespace {

constexpr int TOLQUAY_WATER[] = {16, 20, 22, 26, 43}, HAWE_WATER[] = {16, 22, 26, 27};

} // namespace

Gen3Ground::Reflection Gen3Ground::reflection_type(int behavior, Gen3Group group) {
    if (behavior == (is_tolquay(group) ? Gen3Behavior::TOLQUAY_ICE : Gen3Behavior::HAWE_ICE)) {
        return Reflection::STILL;
    }
    return (is_tolquay(group) ? is_one_of(behavior, TOLQUAY_WATER)
                              : is_one_of(behavior, HAWE_WATER))
               ? Reflection::WATER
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
