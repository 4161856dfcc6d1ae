#pragma once

#include <span>

#include "cartridge_kit/script/source_lines.h"
#include "game/core/bytes.h"
#include "game/core/result.h"

namespace tavrel {

struct WrittenMovement : Result {
    Bytes bytes;
    int line = 0; ///< where a failure lies; its message says what is wrong
};

/// Writes a movement, one step a line: "step up", "step left 3", "wait 20", "hide_object".
WrittenMovement write_movement(std::span<const Statement> steps);

} // namespace tavrel
