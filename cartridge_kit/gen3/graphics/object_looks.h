#pragma once

#include <string>
#include <vector>

#include "cartridge_kit/gen3/gen3_kit.h"
#include "cartridge_kit/gen3/graphics/sprite_parts.h"
#include "game/core/picture.h"

namespace tavrel {

/// How an object moves its pictures.
enum class ObjectHabit {
    STILL,
    WALKS,    ///< somebody who lives here
    PLAYS,    ///< the player on foot, who also runs
    RIDES,    ///< whose front wheel may leave the ground
    POSES,    ///< until the move begins
    OBSTACLE, ///< falls apart when it is told to
    GROWS     ///< one sequence for each stage of a plant
};

/// What an object looks like on the map.
struct KitObjectLook {
    std::string name, colours;
    ObjectHabit habit = ObjectHabit::STILL;
    std::vector<PixelBuffer> pictures;
    int tracks = 0; ///< 1 of feet, 2 of wheels
};

/// Everybody and everything that stands on maps.
std::vector<KitObjectLook> read_object_looks(Gen3Kit& kit);

/// The animations of a habit, by the numbers that the game calls them by.
std::vector<SpriteSequence> sequences_of(ObjectHabit habit);

} // namespace tavrel
