/*
 * Holds the starting coins between 0 and MAX_COINS and clears a prompt only for the answer that
 * fits it.
 */
#include "game/world/minigames/slot_machine.h"

#include <algorithm>

namespace tavrel {

SlotMachine::SlotMachine(int coins, Random& random)
    : random_(random), coins_(std::clamp(coins, 0, MAX_COINS)) {}

bool SlotMachine::answered(Prompt prompt) {
    const bool asked = prompt_ == prompt;
    if (asked) {
        prompt_ = Prompt::NONE;
    }
    return asked;
}

} // namespace tavrel
