#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/input/button.h"

namespace tavrel {

/// The answers to a question, wherever one is asked. A and B answer; it takes effect a moment
/// later, and until then no button counts. Who asks shows the options when the question has been
/// printed, and makes the click.
///
///     if (choice_.press(button) == YesNo::ANSWERED) { click(); }      // a button
///     if (const auto yes = choice_.advance_frame()) { answer(*yes); } // each frame
class YesNo {
public:
    static constexpr int HOLD_FRAMES = 15;

    enum Press { NOTHING, MOVED, ANSWERED };
    enum Start { ON_YES, ON_NO }; ///< where the cursor stands at first

    explicit YesNo(Start start = ON_YES, bool goes_round = false)
        : cursor_(start), goes_round_(goes_round) {}

    Press press(Button button);
    void answer(bool yes); ///< as if the player had

    /// The answer, in the frame in which it takes effect.
    std::optional<bool> advance_frame();

    bool holding() const { return hold_ > 0; }
    int cursor() const { return cursor_; }
    static std::vector<std::string> options() { return {"YES", "NO"}; }

private:
    int cursor_;
    bool goes_round_, yes_ = false;
    int hold_ = 0; ///< in frames
};

} // namespace tavrel
