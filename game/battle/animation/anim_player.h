#pragma once

#include <memory>
#include <set>

#include "game/battle/animation/anim_objects.h"

namespace tavrel {

/// What an animation asks of whoever plays it: sounds, and pictures that only the battle knows.
struct AnimCue {
    enum class Type : std::uint8_t {
        SOUND,            ///< an effect, from one side
        CRY,              ///< of the creature that acts, longer or not
        RAISE_SUB,        ///< the doll stands in for the creature that acts
        DROP_SUB,         ///< and is gone
        MINIMIZE,         ///< its picture will be the small one ...
        UPDATE_ACTOR_PIC, ///< ... from now on
        MINIMIZE_NOW,
        // Of the first generation.
        MOVE_SOUND, ///< that of a move
        GEN1_SOUND,
        HIDE_PICTURE, ///< for the trade machine
        CLEAR_SCREEN
    };

    Type type;
    int number = 0;  ///< the effect, the cry's variant, the move
    int panning = 0; ///< a stereo mask

    bool operator==(const AnimCue&) const = default;
};

/// Numbers for which the program has no routine; none in a sound cartridge.
struct UnknownAnimIds {
    std::set<int> bg_effects, functions, gen1_effects;
    bool operator==(const UnknownAnimIds&) const = default;
};

/// Plays one battle animation, a frame with every call.
///
///     auto player = Gen2BattleAnimPlayer::create(tables, move, enemy_turn);
///     player->scene.background.map = map;     // what is on the screen
///     while (player->advance_frame()) {
///         ...                                 // player->cues(), then draw the scene and sprites()
///     }
///
/// What it leaves behind can still be read after its end.
class BattleAnimPlayer {
public:
    virtual ~BattleAnimPlayer() = default;

    AnimScene scene;

    /// False, and nothing happens, once it has ended.
    virtual bool advance_frame() = 0;
    virtual bool finished() const = 0;

    const std::vector<AnimSprite>& sprites() const { return sprites_; }
    const std::vector<AnimCue>& cues() const { return cues_; } ///< of the last frame
    virtual const std::vector<AnimTile>& tiles() const = 0;
    const UnknownAnimIds& unknown() const { return unknown_; }

protected:
    std::vector<AnimSprite> sprites_;
    std::vector<AnimCue> cues_;
    UnknownAnimIds unknown_;
};

} // namespace tavrel
