/*
 * Tests the pacing of ticks, the release of held inputs and the key tables without a window or a
 * real clock. For the pacer, draw() plays a display and a program in computed time: it asks
 * FramePacer when to tick and whether to draw, works out when each picture would be seen, and
 * reports that moment back. The tests then compare the recorded times with the ones expected,
 * leaving out the first ticks, in which the pacer still gets to know its display.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/frame_pacer.h"
#include "platform/held_inputs.h"
#include "platform/key_codes.h"

namespace tavrel {
namespace {

using testing::ElementsAre;

/// A display, and a program that draws in some of its ticks.
struct Drawing {
    double refresh_rate = 60; ///< as the display tells it
    double true_rate = 60;
    int queue = 2;          ///< pictures that may wait for a refresh; 0: it never holds us back
    double drawing = 0.002; ///< seconds until a picture is ready
    double jitter = 0;      ///< that some take longer
    double late = 0;        ///< how much later the program hears of every fifth
    int cap = 0;
    std::function<bool(int)> draws = [](int) { return true; }; ///< whether a tick changes anything
};

struct Drawn {
    std::vector<double> seconds; ///< told by each tick
    std::vector<double> begun;
    std::vector<double> shown; ///< when each tick's picture was seen; 0: it had none
};

// Simulates `ticks` ticks. `now` is the program's clock and moves only by what the pacer returns,
// from next_tick() after a tick without a picture and from after_picture() after one with it.
Drawn draw(const Drawing& way, int ticks) {
    FramePacer pacer;
    Drawn drawn;
    std::vector<double> seen; // of each picture
    double now = 0;
    for (int i = 0; i < ticks; ++i) {
        pacer.set_refresh_rate(way.refresh_rate);
        pacer.set_cap(way.cap);
        drawn.begun.push_back(now);
        drawn.seconds.push_back(pacer.begin_tick());
        const double next = pacer.next_tick(now);
        // A tick that changes something is drawn whatever the pacer says; a still one only where
        // the pacer wants a picture all the same.
        if (!pacer.wants_picture(way.draws(i)) && !way.draws(i)) {
            drawn.shown.push_back(0);
            now = next;
            continue;
        }
        // The jitter goes round in threes: with 0.002 for both, pictures take 0.002, 0.004 and
        // 0.006 seconds.
        double ready = now + way.drawing + i % 3 * way.jitter, at = ready;
        if (way.queue > 0) {
            // Half a refresh after the last picture, so that rounding up lands on the next refresh
            // and two pictures never share one, even with small errors in the numbers.
            const double after = seen.empty() ? 0 : seen.back() + 0.5 / way.true_rate;
            // The next refresh at or after that moment: at 60 a second, a picture ready at 0.002
            // is seen at 1/60.
            at = std::ceil(std::max(ready, after) * way.true_rate) / way.true_rate;
            const auto full = static_cast<std::size_t>(way.queue);
            // With a full queue the program waits until the picture `queue` places back has been
            // seen. With a queue of 2 and pictures seen at 1/60 and 2/60, the third is held until
            // 1/60.
            ready = seen.size() < full ? ready : std::max(ready, seen[seen.size() - full]);
        }
        seen.push_back(at);
        drawn.shown.push_back(at);
        // Only the program hears late; the moment at which the picture was seen stays as it was.
        now = pacer.after_picture(ready + (i % 5 == 0 ? way.late : 0));
    }
    return drawn;
}

TEST(FramePacer, SetsThePaceOnlyWhereTheDisplayDoesNot) {
    const auto nothing = [](int) { return false; };
    const struct {
        const char* what;
        Drawing way;
        double interval; // expected between ticks
    } CASES[] = {
        {"a display that waits for its refresh", {.true_rate = 59.9}, 1 / 59.9},
        {"one that does not wait", {.queue = 0}, 1 / 60.0},
        {"a still page", {.draws = nothing}, 1 / 60.0},
        {"a cap below the refresh rate",
         {.refresh_rate = 144, .true_rate = 144, .cap = 60},
         1 / 60.0},
        {"a cap above it", {.cap = 144}, 1 / 60.0},
        {"a still page with a cap", {.cap = 30, .draws = nothing}, 1 / 30.0},
        {"drawing that is slower than the cap", {.queue = 0, .drawing = 0.05, .cap = 30}, 0.05},
    };
    for (const auto& row : CASES) {
        SCOPED_TRACE(row.what);
        const Drawn drawn = draw(row.way, 400);
        // The length told to the program and the real distance between ticks must both agree with
        // the expected interval. A drawing of 0.05 seconds, for one, outlasts the 1/30 of its cap
        // and sets the pace itself.
        for (std::size_t i = 100; i < 400; ++i) {
            EXPECT_NEAR(drawn.seconds[i], row.interval, 5e-5) << i;
            EXPECT_NEAR(drawn.begun[i] - drawn.begun[i - 1], row.interval, 5e-5) << i;
        }
    }
}

TEST(FramePacer, KeepsTimeWhereSomeTicksDrawNothing) {
    const std::pair<const char*, std::function<bool(int)>> PATTERNS[] = {
        {"a blinking arrow", [](int tick) { return tick % 16 == 0; }},
        {"text", [](int tick) { return tick % 3 == 0; }},
        {"two of three", [](int tick) { return tick % 3 != 0; }},
        {"steps and rests", [](int tick) { return tick % 90 < 50; }},
    };
    for (const int queue : {0, 1, 3}) {
        for (const auto& [what, draws] : PATTERNS) {
            SCOPED_TRACE(std::string(what) + ", queue " + std::to_string(queue));
            constexpr int TICKS = 1800, KNOWN = 60;
            const Drawn drawn = draw({.queue = queue, .jitter = 0.002, .draws = draws}, TICKS);
            // 1739 ticks should take about 28.98 seconds; the tolerance is about five ticks over
            // the whole run, so errors may not add up.
            EXPECT_NEAR(drawn.begun.back() - drawn.begun[KNOWN], (TICKS - 1 - KNOWN) / 60.0, 0.08);
            for (int i = KNOWN; i < TICKS; ++i) {
                EXPECT_NEAR(drawn.seconds[i], 1 / 60.0, 2e-5) << i;
                // Just over two refreshes at 60 a second, which are 0.0333.
                EXPECT_LT(drawn.begun[i] - drawn.begun[i - 1], 0.034) << "the sound runs dry";
                // Only neighbouring ticks that both have a picture can be compared, since 0 stands
                // for none.
                if (drawn.shown[i] > 0 && drawn.shown[i - 1] > 0) {
                    // Where pictures wait for a refresh, the jitter must vanish. Without a queue
                    // it goes straight to the screen, up to 0.004 seconds of it.
                    EXPECT_NEAR(drawn.shown[i] - drawn.shown[i - 1], 1 / 60.0,
                                queue > 0 ? 1e-5 : 0.005)
                        << i;
                }
            }
        }
    }
}

TEST(FramePacer, TellsOfWholeTicksWhereTheyAreUneven) {
    const std::pair<const char*, Drawing> CASES[] = {
        {"a display slower than it says", {.true_rate = 58.5, .late = 0.004}},
        {"pictures slower than their display",
         {.refresh_rate = 240,
          .true_rate = 240,
          .queue = 0,
          .drawing = 0.006,
          .draws = [](int tick) { return tick % 4 == 0; }}},
    };
    for (const auto& [what, way] : CASES) {
        constexpr int TICKS = 1800, KNOWN = 300;
        const Drawn drawn = draw(way, TICKS);
        // One told length serves as the unit; remainder() then gives the distance to its nearest
        // multiple, so a tick told as two or three units passes too.
        const double tick = drawn.seconds[KNOWN];
        double told = 0;
        for (int i = KNOWN; i < TICKS; ++i) {
            told += drawn.seconds[i];
            EXPECT_NEAR(std::remainder(drawn.seconds[i], tick), 0, 0.05 * tick) << what << i;
        }
        // Each tick is told the time since the one before it, so the sum starts at the beginning
        // of tick KNOWN - 1.
        EXPECT_NEAR(told, drawn.begun.back() - drawn.begun[KNOWN - 1], tick) << what;
    }
}

// Counts the pictures drawn. On a display that sets the pace, a short rest within a movement is
// drawn through, while long stillness is not; where the display does not wait or a cap holds, only
// changes are drawn.
TEST(FramePacer, DrawsWhatMovesThroughItsMomentsOfRest) {
    const auto each = [](int count) { return [=](int tick) { return tick % count == 0; }; };
    // Still in one tick of 16. Both 80 and 960 are multiples of 16, so the count is exact: 900
    // changes in the ticks that count.
    const auto walk = [](int tick) { return tick % 16 != 0; };
    const struct {
        const char* what;
        Drawing way;
        double drawn; // of all ticks
    } CASES[] = {
        {"a walk", {.draws = walk}, 1},
        {"one that moves as on the handheld", {.draws = each(2)}, 1},
        {"the same on a faster display",
         {.refresh_rate = 120, .true_rate = 120, .draws = each(4)},
         1},
        {"a walk on a busy machine", {.late = 0.004, .draws = walk}, 1},
        {"a blinking arrow", {.draws = each(16)}, 1 / 16.0},
        {"a walk on a display that does not wait", {.queue = 0, .draws = walk}, 15 / 16.0},
        {"a walk with a cap", {.cap = 30, .draws = walk}, 15 / 16.0},
    };
    for (const auto& row : CASES) {
        constexpr int TICKS = 960, KNOWN = 80;
        const Drawn drawn = draw(row.way, KNOWN + TICKS);
        const auto pictures = std::count_if(drawn.shown.begin() + KNOWN, drawn.shown.end(),
                                            [](double seen) { return seen > 0; });
        EXPECT_EQ(pictures, std::lround(TICKS * row.drawn)) << row.what;
    }
}

TEST(HeldInputs, SendsTheMissingReleases) {
    InputChain chain;
    // It follows what passes through the chain, so it has to be there before the first press.
    HeldInputs held(chain);
    chain.dispatch(InputEvent::key(keys::Z, true));
    // Z is pressed twice but must be released once.
    chain.dispatch(InputEvent::key(keys::Z, true, true));
    chain.dispatch(InputEvent::key(keys::X, true));
    chain.dispatch(InputEvent::key(keys::X, false));
    chain.dispatch(InputEvent::of_action("gen2_a", true));
    chain.dispatch(InputEvent::pad_button(PadButton::A, true, 3));
    chain.dispatch(InputEvent::pad_axis(PadAxis::LEFT_X, -0.8, 0, 4));

    std::vector<InputEvent> seen;
    // Attached after the presses, so `seen` holds only what HeldInputs sends itself.
    const Connection screen = chain.attach(InputStage::SCREEN, [&](const InputEvent& event) {
        seen.push_back(event);
        return true;
    });
    // Only pad 4 lets go: its stick returns from -0.8 to 0, while the button on pad 3 stays held.
    held.release_pad(4);
    const auto lost = [](InputEvent event) {
        event.lost = true;
        return event;
    };
    EXPECT_THAT(seen, ElementsAre(lost(InputEvent::pad_axis(PadAxis::LEFT_X, 0, -0.8, 4))));
    seen.clear();
    held.release_all();
    // The second call finds nothing held and sends nothing. X was released before, and the action
    // gets no release either.
    held.release_all();
    EXPECT_THAT(seen, ElementsAre(lost(InputEvent::key(keys::Z, false)),
                                  lost(InputEvent::pad_button(PadButton::A, false, 3))));
}

TEST(KeyCodes, EveryNamedKeyHasOnePlaceOnTheKeyboard) {
    constexpr int LINUX_Q = 16, LINUX_KEYPAD_ENTER = 96, LINUX_RIGHT_META = 126;
    EXPECT_EQ(key_of_linux_code(LINUX_Q), keys::Q);
    EXPECT_EQ(key_of_linux_code(LINUX_KEYPAD_ENTER), keys::KEYPAD_ENTER);
    EXPECT_EQ(key_of_linux_code(LINUX_RIGHT_META), keys::RIGHT_META);
    for (int key = keys::A; key <= keys::RIGHT_META; ++key) {
        if (const int code = linux_code_of_key(key); code != 0) {
            // Going from key to code and back to the same key also proves that no two of these
            // keys share a code. Keys whose code is 0 have no place and are passed over.
            EXPECT_EQ(key_of_linux_code(code), key);
            EXPECT_NE(keys::name(key), "") << key;
        }
    }
}

} // namespace
} // namespace tavrel
