#pragma once

#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/result.h"

namespace tavrel {

struct MovementCommand {
    int opcode = 0;
    int offset = 0; ///< in the movement's bytes
    int width = 0;
    std::string_view kind;
    int direction = 0; ///< 0 down, 1 up, 2 left, 3 right, for steps and turns
    int length = 0;    ///< of a "step_sleep"
    int value = 0;     ///< the operand of the others
};

struct DecodedMovement : Result {
    std::vector<MovementCommand> commands; ///< without the end code
    int bytes = 0;                         ///< up to and including the end code
    int offset = 0, opcode = 0;            ///< where a failure lies
};

/// Reads the second generation's movements: the steps, turns, hops and waits that a script makes a
/// person or the player do, one after another.
namespace Gen2WorldMovement {

inline constexpr int MAX_BYTES = 128, MAX_COMMANDS = 128, STEP_END = 71;

DecodedMovement decode(ByteView bytes);

/// Counts the passes of a spin; every fourth one turns the facing.
int spin_advance(int spin);
int spin_facing(int spin);

/// The movement that shakes the screen: how strongly, and from its low bits how long.
Bytes earthquake_stream(int value);

} // namespace Gen2WorldMovement

} // namespace tavrel
