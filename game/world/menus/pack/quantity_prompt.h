#pragma once

#include "game/input/button.h"

namespace tavrel {

/// The dial on which the player says how many: 1 to all there are. Up and down wrap; left and right
/// may go in tens.
class Gen2WorldQuantityPrompt {
public:
    static constexpr int PAGE_STEP = 10;

    enum class Answer { PENDING, CONFIRMED, CANCELLED };

    explicit Gen2WorldQuantityPrompt(int available, bool goes_in_tens = true);

    Answer press(Button button);

    int maximum() const { return maximum_; }
    int value() const { return value_; }

private:
    int maximum_, value_ = 1;
    bool goes_in_tens_;
};

} // namespace tavrel
