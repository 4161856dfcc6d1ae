#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/frame_pacer.h"
#include "platform/held_inputs.h"
#include "platform/key_codes.h"

namespace tavrel {
namespace {

using testing::ElementsAre;

TEST(FramePacer, SetsThePaceOnlyWhereTheDisplayDoesNot) {
    struct Case {
        const char* what;
        double refresh_rate, drawing; ///< seconds that a picture takes to reach the display
        int cap;
        double interval; // expected between ticks
    };
    const Case cases[] = {
        {"a display that waits for its refresh", 60, 1 / 60.0, 0, 1 / 60.0},
        {"one that does not wait", 60, 0.002, 0, 1 / 60.0},
        {"a cap below the refresh rate", 144, 1 / 144.0, 60, 1 / 60.0},
        {"a cap above it", 60, 1 / 60.0, 144, 1 / 60.0},
        {"drawing that is slower than the cap", 60, 0.05, 30, 0.05},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        FramePacer pacer;
        pacer.set_refresh_rate(c.refresh_rate);
        pacer.set_cap(c.cap);
        double tick = 0;
        for (int i = 0; i < 100; ++i) {
            const double next = pacer.next_tick(tick + c.drawing);
            if (i > 20) {
                EXPECT_NEAR(next - tick, c.interval, 1e-9);
            }
            tick = next;
        }
    }
}

TEST(HeldInputs, SendsTheMissingReleases) {
    InputChain chain;
    HeldInputs held(chain);
    chain.dispatch(InputEvent::key(keys::Z, true));
    chain.dispatch(InputEvent::key(keys::Z, true, true));
    chain.dispatch(InputEvent::key(keys::X, true));
    chain.dispatch(InputEvent::key(keys::X, false));
    chain.dispatch(InputEvent::of_action("gen2_a", true));
    chain.dispatch(InputEvent::pad_button(PadButton::A, true, 3));
    chain.dispatch(InputEvent::pad_axis(PadAxis::LEFT_X, -0.8, 0, 4));

    std::vector<InputEvent> seen;
    const Connection screen = chain.attach(InputStage::SCREEN, [&](const InputEvent& event) {
        seen.push_back(event);
        return true;
    });
    held.release_pad(4);
    EXPECT_THAT(seen, ElementsAre(InputEvent::pad_axis(PadAxis::LEFT_X, 0, -0.8, 4)));
    seen.clear();
    held.release_all();
    held.release_all();
    EXPECT_THAT(seen, ElementsAre(InputEvent::key(keys::Z, false),
                                  InputEvent::pad_button(PadButton::A, false, 3)));
}

TEST(KeyCodes, EveryNamedKeyHasOnePlaceOnTheKeyboard) {
    constexpr int LINUX_Q = 16, LINUX_KEYPAD_ENTER = 96, LINUX_RIGHT_META = 126;
    EXPECT_EQ(key_of_linux_code(LINUX_Q), keys::Q);
    EXPECT_EQ(key_of_linux_code(LINUX_KEYPAD_ENTER), keys::KEYPAD_ENTER);
    EXPECT_EQ(key_of_linux_code(LINUX_RIGHT_META), keys::RIGHT_META);
    for (int key = keys::A; key <= keys::RIGHT_META; ++key) {
        if (const int code = linux_code_of_key(key); code != 0) {
            EXPECT_EQ(key_of_linux_code(code), key);
            EXPECT_NE(keys::name(key), "") << key;
        }
    }
}

} // namespace
} // namespace tavrel
