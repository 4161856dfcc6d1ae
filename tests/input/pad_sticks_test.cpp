/*
 * Feeds stick positions to PadSticks and spells the resulting presses and releases as a string.
 * Each case gets fresh sticks, because they remember which way they are pushed.
 */
#include "game/input/pad_sticks.h"

#include <gtest/gtest.h>

#include <cmath>

namespace tavrel {
namespace {

TEST(PadSticks, PressOneWayAtATimeAndOnlyOnce) {
    using enum PadAxis;
    struct Case {
        const char* what;
        std::vector<std::pair<PadAxis, double>> pushes;
        std::string presses; ///< one letter for each; small ones are releases
    };
    // When askew, X is let go once Y leads clearly, 0.8 against 0.55; a lead of 0.02 changes
    // nothing. A press at 0.5 survives 0.45 and ends by 0.3.
    const Case cases[] = {
        {"straight up", {{LEFT_Y, -0.6}, {LEFT_Y, -1}, {LEFT_Y, 0}}, "Yy"},
        {"askew", {{LEFT_X, 0.55}, {LEFT_Y, 0.8}, {LEFT_X, 0.7}}, "XxY"},
        {"trembling", {{LEFT_Y, 0.5}, {LEFT_Y, 0.45}, {LEFT_Y, 0.52}, {LEFT_Y, 0.3}}, "Yy"},
        {"trembling about the middle",
         {{LEFT_X, 0.72}, {LEFT_Y, 0.7}, {LEFT_Y, 0.74}, {LEFT_X, 0.7}, {LEFT_Y, 0.71}},
         "X"},
        {"thrown over", {{LEFT_X, -1}, {LEFT_X, 1}}, "XX"},
        {"two sticks and a trigger", {{LEFT_X, 1}, {RIGHT_Y, 1}, {RIGHT_TRIGGER, 1}}, "XYR"},
    };
    for (const Case& c : cases) {
        PadSticks sticks;
        std::string presses;
        for (const auto& [axis, value] : c.pushes) {
            for (const PadSticks::Move& move : sticks.move(axis, value)) {
                // Indexed by the enum's value, so the letters must keep the order of PadAxis.
                const char name = "XYXYLR"[static_cast<int>(move.axis)];
                const auto side = [](double at) {
                    return std::abs(at) < AXIS_PRESS ? 0 : at > 0 ? 1 : -1;
                };
                // A stick thrown over goes from -1 to 1 without passing 0 and so adds a second
                // capital, with no small letter between.
                if (side(move.value) != side(move.before)) {
                    presses += side(move.value) != 0 ? name : static_cast<char>(std::tolower(name));
                }
            }
        }
        EXPECT_EQ(presses, c.presses) << c.what;
    }
}

} // namespace
} // namespace tavrel
