#pragma once

#include "game/battle/animation/anim_objects.h"

namespace tavrel {

/// Something that happens behind an animation's sprites: the screen flashes or shakes, a battler's
/// picture fades, melts or jumps.
///
/// Scripts start up to five at a time, with three bytes that each effect uses in its own way. Some
/// end by themselves; the others wait for the script to move their stage on.
struct AnimBgEffect {
    std::uint8_t id = 0; ///< 0 is none
    std::uint8_t stage = 0;
    std::uint8_t turn = 0; ///< at first 0 for the user's foe and 1 for the user itself
    std::uint8_t param = 0;

    bool active() const { return id != 0; }
    void end() { id = 0; }
};

/// What effects work on.
struct AnimStage {
    const BattleAnimTables& tables;
    AnimScene& scene;
    AnimTiles& tiles;
    AnimObjects& objects;
};

/// Plays one frame of an effect; false if the edition has none of its number.
bool advance_bg_effect(AnimBgEffect& effect, AnimStage& stage);

} // namespace tavrel
