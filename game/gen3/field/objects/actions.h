#pragma once

#include <cstdint>
#include <optional>

#include "game/gen3/gen3_group.h"
#include "game/gen3/world/directions.h"

namespace tavrel {

/// The movements of objects. The groups of editions number them differently, so the field asks for
/// them by these names:
///
///     objects.hold(object, gen3_action(group, Gen3Action::WALK, NORTH));
///
/// The first part comes in four directions. A way of so many frames leads over one cell, unless it
/// says otherwise.
enum class Gen3Action : std::uint8_t {
    FACE, ///< done in its first frame

    WALK_SLOW,    ///< 31 frames; HAWE 23
    CREEP,        ///< 31 frames in every edition
    WALK,         ///< 16 frames
    WALK_FAST,    ///< 8 frames
    RIDE_CURRENT, ///< 6 frames
    WALK_FASTER,  ///< 4 frames
    SLIDE,        ///< 2 frames
    RUN,          ///< 8 frames
    RUN_SLOW,     ///< 11 frames, HAWE
    SPIN,         ///< 8 frames, HAWE

    STEP_SLOW,   ///< on the spot, 32 frames
    STEP,        ///< 16 frames
    STEP_FAST,   ///< 8 frames
    STEP_FASTER, ///< 4 frames

    JUMP,           ///< 16 frames
    JUMP_FAR,       ///< two cells, 32 frames
    JUMP_OFF,       ///< off somebody's back, 32 frames
    JUMP_ON,        ///< onto it, the same
    JUMP_IN_PLACE,  ///< 16 frames
    JUMP_TURN_AWAY, ///< the same; turns round on the way

    // With the front wheel in the air.
    WHEELIE_FACE,
    WHEELIE_RISE, ///< until its animation ends, as is the next
    WHEELIE_LOWER,
    WHEELIE_HOP_IN_PLACE, ///< 16 frames
    WHEELIE_HOP,
    WHEELIE_HOP_FAR, ///< two cells, 32 frames
    WHEELIE_STEP,    ///< on the spot, 8 frames
    WHEELIE_RIDE_UP, ///< 8 frames, the wheel rising; not in HAWE
    WHEELIE_RIDE,
    WHEELIE_RIDE_DOWN,

    // These have no directions.
    WAIT_1,
    WAIT_2,
    WAIT_4,
    WAIT_8,
    WAIT_16,
    FACE_PLAYER,
    RESTART_ANIM, ///< plays the running animation once more, from its start: a pose
    GIVE_WAY,     ///< a tree falls, a rock breaks
    REVEAL        ///< throws off a disguise, comes out of the ash
};

/// The number of a movement in an edition; -1 if it lacks it, which no object takes.
int gen3_action(Gen3Group group, Gen3Action action, Gen3Direction direction = NOWHERE);

/// What a movement number of a script means.
struct Gen3ActionRow {
    enum class Motion : std::uint8_t {
        FACE,
        WALK,
        IN_PLACE,
        JUMP,
        DELAY,
        LOCK,
        UNLOCK,
        CONTEXT_FACE,
        SET_FLAG,
        EMOTE,
        REVEAL,
        ANIM,
        START_ANIM,
        OBSTACLE,
        AFFINE,
        FLY,
        LEVITATE,
        FIGURE_8,
        LOCK_ANIM
    };
    enum Pace { SLOW, NORMAL, FAST, CURRENT, FASTER, SLIDE, HAWE_SLOW, SLOWEST, RUN_SLOW, RUN };
    enum Jump { FAR, SPECIAL, JUMP, IN_PLACE, TURN, HOP_IN_PLACE, HOP, TRICK_FAR };
    enum Facing { PLAYER, AWAY_PLAYER, ORIGINAL };
    enum Flag { LANDING_EFFECT, INVISIBLE, FIXED_PRIORITY, INANIMATE, HIDE_REFLECTION };
    enum Levitate { LEVITATE_START, LEVITATE_STOP, LEVITATE_WAIT };
    enum Fly { FLY_UP, FLY_DOWN };
    enum Mode { PLAY, HOPS, SHAKE }; ///< how a started animation goes on
    static constexpr int RUNNING_ANIM = -1;

    Motion motion = Motion::FACE;
    Gen3Direction direction = NOWHERE;

    /// By the motion: a pace, a jump, frames, where to face, a flag, an effect, a sequence or one
    /// of the choices above.
    int parameter = 0;

    bool value = false;  ///< of a flag
    bool family = false; ///< one of four rows, one for each direction
    int step_base =
        -1;          ///< the first of the four sequences that it steps with, if not the usual one
    int anim = -1;   ///< the first of the four sequences that a walk starts
    int affine = -1; ///< the sequence that turns and scales a walk
    Mode mode = PLAY;
    bool fast = false, glide = false; ///< its animation goes on where others stop
};

/// Null for a number that the edition does not know.
const Gen3ActionRow* gen3_action_row(Gen3Group group, int action);

} // namespace tavrel
