#pragma once

#include <optional>

/// Movements of the companion: programs of codes, each with up to two bytes behind it, up to the
/// end code. A code says where the companion goes and, apart from that, what it looks like.
namespace tavrel::Gen1Layout {

inline constexpr int ZUMBREL_MOVEMENT_END = 63;
inline constexpr int ZUMBREL_MOVEMENT_MAX = 32; ///< bytes of a movement

/// The way of a code. Those of one kind are numbered by direction.
enum CompanionWay {
    WAY_ANCHOR = 1, ///< starts from where it stands
    WAY_WAIT = 2,
    WAY_AHEAD = 3,
    WAY_BACK = 4,
    WAY_ASIDE = 5, ///< to 10: left, right, then the four diagonals, as it looks
    WAY_STEP = 11, ///< to 18: to the next cell; from 15 on diagonally, without turning
    WAY_FACE = 19, ///< to 22
};

/// Its look. "On" goes by where it seems to look, "ahead" by where it really looks.
enum CompanionLook {
    LOOK_STAND = 0,
    LOOK_WALK_ON = 1,
    LOOK_WALK_AHEAD = 2,
    LOOK_TURN = 3,
    LOOK_CLOCKWISE = 4,
    LOOK_COUNTERCLOCKWISE = 5,
    LOOK_STAND_ON = 6,
    LOOK_JUMP_ON = 7,
    LOOK_JUMP_AHEAD = 8,
    LOOK_FLOAT = 9,
};

/// What a code does. Parameters may stand behind it, that of the way first.
struct CompanionMove {
    static constexpr int FROM_SCRIPT = 128;

    int way, way_parameter, look, look_parameter;

    constexpr int parameters() const {
        return (way_parameter == FROM_SCRIPT) + (look_parameter == FROM_SCRIPT);
    }
};

struct CompanionMoveRun {
    int first, last; ///< codes; each goes one way further than the one before it
    CompanionMove move;
};

inline constexpr int PACE_2 = 0x27, PACE_1 = 0x0F; ///< a cell in 8 passes, or in 16

inline constexpr int FROM_SCRIPT = CompanionMove::FROM_SCRIPT;
inline constexpr CompanionMoveRun ZUMBREL_MOVES[] = {
    {0, 0, {WAY_ANCHOR, 0, LOOK_STAND, 0}},
    {1, 8, {WAY_AHEAD, FROM_SCRIPT, LOOK_WALK_ON, 0}},
    {9, 16, {WAY_AHEAD, FROM_SCRIPT, LOOK_STAND_ON, 0}},
    {17, 24, {WAY_AHEAD, FROM_SCRIPT, LOOK_TURN, FROM_SCRIPT}},
    {25, 28, {WAY_AHEAD, FROM_SCRIPT, LOOK_JUMP_ON, FROM_SCRIPT}},
    {29, 36, {WAY_STEP, PACE_2, LOOK_WALK_AHEAD, 0}},
    {37, 44, {WAY_STEP, PACE_1, LOOK_WALK_AHEAD, 0}},
    {45, 52, {WAY_STEP, PACE_1, LOOK_JUMP_AHEAD, 0x17}},
    {53, 56, {WAY_FACE, PACE_1, LOOK_STAND_ON, 0}},
    {57, 57, {WAY_WAIT, FROM_SCRIPT, LOOK_CLOCKWISE, 0}},
    {58, 58, {WAY_WAIT, FROM_SCRIPT, LOOK_COUNTERCLOCKWISE, 0}},
    {59, 59, {WAY_WAIT, FROM_SCRIPT, LOOK_TURN, FROM_SCRIPT}},
    {60, 60, {WAY_WAIT, FROM_SCRIPT, LOOK_JUMP_ON, FROM_SCRIPT}},
    {61, 61, {WAY_WAIT, FROM_SCRIPT, LOOK_FLOAT, FROM_SCRIPT}},
    {62, 62, {WAY_WAIT, FROM_SCRIPT, LOOK_STAND_ON, 0}},
};

/// Nothing for the end code, and for what is no code.
constexpr std::optional<CompanionMove> companion_move(int code) {
    for (const CompanionMoveRun& run : ZUMBREL_MOVES) {
        if (code >= run.first && code <= run.last) {
            CompanionMove move = run.move;
            move.way += code - run.first;
            return move;
        }
    }
    return {};
}

} // namespace tavrel::Gen1Layout
