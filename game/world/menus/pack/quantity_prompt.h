#pragma once

#include "game/input/button.h"

namespace tavrel {

/// The dial on which the player says how many: 1 to all there are. Up and down wrap; left and right
/// go in tens, but not in the first generation.
class Gen2WorldQuantityPrompt {
public:
    static constexpr int PAGE_STEP = 10;

    enum class Answer { PENDING, CONFIRMED, CANCELLED };

    explicit Gen2WorldQuantityPrompt(int available, bool gen1 = false);

    Answer press(Button button);

    int maximum() const { return maximum_; }
    int value() const { return value_; }

private:
    int maximum_, value_ = 1;
    bool page_steps_;
};

} // namespace tavrel
