#pragma once

#include <algorithm>

#include "game/input/button.h"

namespace tavrel {

/// Where the cursor of a short list stands after a button. UP and DOWN move it; at the ends it
/// stops or goes round.
constexpr int stepped_row(int row, Button button, int rows, bool goes_round = false) {
    const int next = row + (button == Button::DOWN) - (button == Button::UP);
    return goes_round ? (next + rows) % rows : std::clamp(next, 0, std::max(rows - 1, 0));
}

} // namespace tavrel
