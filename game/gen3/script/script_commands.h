#pragma once

#include <string_view>
#include <vector>

#include "game/gen3/gen3_group.h"

/// The instructions of the third generation's event scripts: a byte that says what to do, then
/// operands of fixed widths.
namespace tavrel::Gen3Script {

struct Command {
    std::string_view name;
    std::string_view widths = {}; ///< the bytes of each operand, a digit for each
};

/// A group's commands by their opcodes. Each group has names and operands of its own for a few.
std::vector<Command> commands_of(Gen3Group group);

inline constexpr int TRAINER_BATTLE = 92; ///< the one command whose operands vary

/// Its operands in a mode, which is itself the first of them; empty for an unknown mode.
std::string_view trainer_widths(Gen3Group group, int mode);

/// Modes whose last operand is a script that goes on after the battle.
inline constexpr int CONTINUATION_MODES[] = {1, 2, 6, 8};

} // namespace tavrel::Gen3Script
