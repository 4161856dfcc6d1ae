#pragma once

#include <functional>

#include "game/battle/animation/anim_background.h"
#include "game/battle/animation/anim_tables.h"

namespace tavrel {

/// For what an animation plays and what it plays on.
struct AnimScene {
    int animation = 0; ///< a move's number, or one of the battle's own from 256 on
    bool enemy_turn = false;
    int item = 0;              ///< such as the ball that is thrown
    PerSide<bool> off_field{}; ///< flying or underground, and not seen
    Gen2BattleAnimBackground background;

    Side user() const { return enemy_turn ? Side::ENEMY : Side::PLAYER; }
};

/// A moving picture of an animation: a flame, a leaf, a thrown ball.
///
/// The fields are the cartridge's own bytes and wrap as they do there. One of 80 routines moves the
/// object in every frame, then it shows the next picture of its frameset.
struct AnimObject {
    static constexpr int MIRRORED = 1; ///< flag: on the other side of the screen on enemy turns

    std::uint8_t index = 0; ///< by which scripts call it; 0 is none
    std::uint8_t flags = 0; ///< MIRRORED, and attributes of its sprites
    std::uint8_t y_fix = 0; ///< around which line it is mirrored
    std::uint8_t frameset = 0, function = 0, palette = 0;
    std::uint8_t tile = 0; ///< where its graphics begin among those of the animation
    std::uint8_t x = 0, y = 0;
    std::uint8_t x_offset = 0, y_offset = 0; ///< signed
    std::uint8_t param = 0;
    std::uint8_t duration = 0; ///< how many frames the picture still stays
    std::uint8_t frame = 255;  ///< which one of its frameset it is; before the first
    std::uint8_t stage = 0;
    std::uint8_t var1 = 0, var2 = 0;

    bool active() const { return index != 0; }
    void retire() { index = 0; }

    /// Shows another frameset, from its beginning.
    void show(int number) {
        frameset = static_cast<std::uint8_t>(number);
        duration = 0;
        frame = 255;
    }

    /// Goes on in the frameset and hands out the sprites of this frame. It may end there.
    void place_sprites(const BattleAnimTables& tables, const AnimScene& scene,
                       std::vector<AnimSprite>& sprites);

private:
    int next_picture(const BattleAnimTables& tables);

    std::uint8_t flips_ = 0; ///< of the picture
};

/// Moves an object by its routine; false if there is none of its number.
bool move_object(AnimObject& object, AnimScene& scene, const Wave& wave);

} // namespace tavrel
