/*
 * Checks when presses reach a screen once a gate stands before it. The fixture sends key events
 * into a chain; the gate, at the RUNTIME stage, may hold them back, and the screen writes down
 * each press with its tick. Time moves only through run, in which the gate sends its repeats and
 * delayed presses back through the same chain. Expected tick numbers thus count calls to advance,
 * not real time.
 */
#include "game/input/input_gate.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/input/input_actions.h"
#include "game/input/vell_button.h"

namespace tavrel {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// A gate in its chain, and a screen that notes in which tick which press reached it.
class InputGateTest : public testing::Test {
protected:
    InputGateTest() {
        VellInputActions::install(actions, VellInputActions::defaults());
        // A listener has no result and can't use an event up, so the map keeps track of keys
        // without taking part in the stages.
        chain.arrived.listen([this](const InputEvent& event) { actions.follow(event); });
        chain
            .attach(InputStage::RUNTIME,
                    [this](const InputEvent& event) { return gate.holds_back(event); })
            .release();
        // No Connection is stored for these two handlers; releasing it leaves them attached for
        // the life of the fixture.
        chain
            .attach(InputStage::SCREEN,
                    [this](const InputEvent& event) {
                        const Button button = VellButton::pressed_in(actions, event);
                        if (button != Button::NONE) {
                            presses.emplace_back(tick, button);
                            // Asked while the press is being handled, since the answer concerns
                            // the press now under way.
                            repeats += gate.press_is_repeat();
                            if (on_press) {
                                on_press();
                            }
                        }
                        return button != Button::NONE;
                    })
            .release();
    }

    void key(int code, bool pressed) { chain.dispatch(InputEvent::key(code, pressed)); }
    void run(int ticks) {
        for (int i = 0; i < ticks; ++i) {
            // Counted before the gate advances, so a press sent from within advance carries the
            // number of that tick.
            ++tick;
            gate.advance(1.0 / 60);
        }
    }
    std::vector<int> ticks() const {
        std::vector<int> ticks;
        for (const auto& press : presses) {
            ticks.push_back(press.first);
        }
        return ticks;
    }

    InputChain chain;
    ActionMap actions;
    // Declared after the chain and the map, because members are built in this order and the gate
    // needs both.
    InputGate gate{chain, actions};
    int tick = 0;
    int repeats = 0;
    std::vector<std::pair<int, Button>> presses;
    std::function<void()> on_press;
};

// The first repeat comes after 15 ticks and the next ones 5 apart, which gives 15, 20 and 25
// within 26 ticks. The keyboard's own repeats, sent at each tick, add nothing.
TEST_F(InputGateTest, RepeatsAHeldDirectionAtTheHandheldsPace) {
    key(keys::DOWN, true);
    for (int i = 0; i < 26; ++i) {
        run(1);
        chain.dispatch(InputEvent::key(keys::DOWN, true, true)); // the keyboard has its own idea
    }
    EXPECT_THAT(ticks(), ElementsAre(0, 15, 20, 25));
    EXPECT_EQ(repeats, 3);
    key(keys::DOWN, false);
    EXPECT_FALSE(gate.held(Button::DOWN)) << "our own presses hold nothing";
    run(40);
    EXPECT_EQ(presses.size(), 4U);

    // Two real presses both count, even with no tick between them; only repeats follow the clock.
    key(keys::DOWN, true); // pressed twice within one tick
    key(keys::DOWN, false);
    key(keys::DOWN, true);
    EXPECT_EQ(presses.size(), 6U);
}

/// Whoever took an arrow off the game walks through menus of the program with it, not the map.
TEST_F(InputGateTest, RepeatsWhatIsReallyHeld) {
    // The arrow key keeps its interface action when the game's is taken away. The repeat must
    // therefore carry interface_left; the first entry is empty because the real key event has no
    // action name.
    actions.bind(VellButton::action(Button::LEFT), {});
    std::vector<std::string> repeated;
    const Connection screen = chain.attach(InputStage::SCREEN, [&](const InputEvent& event) {
        repeated.push_back(event.action);
        return true;
    });
    key(keys::LEFT, true);
    run(15);
    EXPECT_THAT(repeated, ElementsAre("", interface_actions::LEFT));
}

TEST_F(InputGateTest, AScreenSaysWhenDirectionsRepeat) {
    int asked = 0;
    // The delay is 30 ticks here. The first question, at tick 30, is refused, and the next come at
    // 35 and 40 as if nothing had happened.
    gate.set_repeat_gate(
        this, [&](Button) { return ++asked != 1; }, InputGate::GEN1_REPEAT_DELAY_FRAMES);
    key(keys::UP, true);
    run(41);
    EXPECT_THAT(ticks(), ElementsAre(0, 35, 40)) << "a refused repeat keeps the rhythm";
    int other = 0;
    // A stranger's address doesn't clear the gate. Twenty-nine ticks after the new press there is
    // still no repeat, though the usual delay would have given one at 15.
    gate.clear_repeat_gate(&other);
    key(keys::UP, false);
    key(keys::UP, true);
    run(29);
    EXPECT_EQ(presses.size(), 4U);
    gate.clear_repeat_gate(this);
    key(keys::UP, false);
    key(keys::UP, true);
    run(15);
    EXPECT_EQ(presses.size(), 6U);
}

TEST_F(InputGateTest, AStallDelaysWhatIsStillHeldAndLosesTheRest) {
    // Z is still down when the stall ends and arrives at tick 6. X went up before that, so its
    // press is dropped and not delivered late.
    gate.stall(6);
    key(keys::Z, true);
    key(keys::X, true);
    key(keys::X, false);
    run(5);
    EXPECT_THAT(presses, IsEmpty());
    run(1);
    EXPECT_THAT(presses, ElementsAre(std::pair(6, Button::A)));
    key(keys::X, true);
    EXPECT_EQ(presses.size(), 2U);

    gate.stall(6);
    key(keys::DOWN, true);
    run(3);
    // A keyboard's repeat during the stall must not slip through as the press; DOWN still arrives
    // at tick 12, six ticks after the stall began.
    chain.dispatch(InputEvent::key(keys::DOWN, true, true)); // the keyboard repeats early
    run(3);
    EXPECT_EQ(presses.back(), std::pair(12, Button::DOWN));
}

TEST_F(InputGateTest, APollingStallSlowsRepeatsDown) {
    key(keys::DOWN, true);
    on_press = [&] { gate.stall(9, 4); };
    // The first press came before on_press was set, so its stall is started by hand. Reading then
    // opens at ticks 9, 13 and 17, and the repeat due at 15 waits until 17. That press stalls
    // anew, which leads to 26 and then 35.
    on_press();
    run(40);
    // Reading opens 9 ticks after each move and then every 4: a repeat waits for such a tick.
    EXPECT_THAT(ticks(), ElementsAre(0, 17, 26, 35));
}

// Order is judged once a tick. RIGHT and UP fall into the same one, so their place in the list
// decides and not the order of the calls. LEFT comes a tick later and leads until it is let go.
TEST_F(InputGateTest, TheDirectionPressedLastLeads) {
    key(keys::RIGHT, true);
    key(keys::UP, true);
    run(1);
    EXPECT_EQ(gate.held_direction(), Button::RIGHT) << "within one tick the later in the list";
    key(keys::LEFT, true);
    run(1);
    EXPECT_EQ(gate.held_direction(), Button::LEFT);
    key(keys::LEFT, false);
    key(keys::RIGHT, false);
    run(1);
    EXPECT_EQ(gate.held_direction(), Button::UP);
}

TEST_F(InputGateTest, TheResetChordIsToldOnce) {
    int chords = 0;
    gate.reset_chord_pressed.listen([&] { ++chords; });
    for (const int code : {keys::Z, keys::X, keys::ENTER, keys::BACKSPACE}) {
        // Checked before each key goes down, so three of the four together must not be enough.
        EXPECT_EQ(chords, 0);
        key(code, true);
        run(2);
    }
    run(20);
    EXPECT_EQ(chords, 1);
    // One key let go for a tick is enough to arm the chord again; the other three stay down.
    key(keys::BACKSPACE, false);
    run(1);
    key(keys::BACKSPACE, true);
    run(2);
    EXPECT_EQ(chords, 2);
}

} // namespace
} // namespace tavrel
