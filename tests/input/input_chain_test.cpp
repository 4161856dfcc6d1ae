/*
 * Checks the order in which handlers receive an event and who still receives it once someone has
 * used it. Handlers run by stage, RUNTIME before FOCUS before SCREEN, and within a stage the one
 * attached last goes first. Each handler notes its name in seen, so the list shows the path taken.
 */
#include "game/input/input_chain.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace tavrel {
namespace {

using testing::ElementsAre;

class InputChainTest : public testing::Test {
protected:
    /// A handler that notes its name and uses the event or not.
    InputChain::Handler note(std::string name, bool uses) {
        return [this, name, uses](const InputEvent&) {
            seen.push_back(name);
            return uses;
        };
    }

    InputChain chain;
    std::vector<std::string> seen;
};

TEST_F(InputChainTest, APressEndsWhereItIsUsedAndAReleaseReachesAll) {
    const Connection screen = chain.attach(InputStage::SCREEN, note("screen", true));
    const Connection runtime = chain.attach(InputStage::RUNTIME, note("runtime", false));
    const Connection qt = chain.attach(InputStage::FOCUS, note("field", true));
    const Connection navigation = chain.attach(InputStage::FOCUS, note("navigation", false));

    EXPECT_TRUE(chain.dispatch(InputEvent::key(keys::Z, true)));
    EXPECT_THAT(seen, ElementsAre("runtime", "navigation", "field"));

    seen.clear();
    // Returning from -0.9 to 0.1 lets the stick go, so it reaches the screen too, although the
    // field has used it.
    EXPECT_TRUE(chain.dispatch(InputEvent::pad_axis(PadAxis::LEFT_X, 0.1, -0.9)));
    EXPECT_THAT(seen, ElementsAre("runtime", "navigation", "field", "screen"));
}

TEST_F(InputChainTest, AStickThrownOverIsLetGoEvenIfItsPressIsUsed) {
    std::vector<std::pair<double, double>> moves;
    const Connection screen = chain.attach(InputStage::SCREEN, [&](const InputEvent& event) {
        moves.emplace_back(event.before, event.value);
        return true;
    });
    const Connection field = chain.attach(InputStage::FOCUS, note("field", true));
    EXPECT_TRUE(chain.dispatch(InputEvent::pad_axis(PadAxis::LEFT_X, 1, -0.5)));
    // The jump from -0.5 to 1 arrives as two events. The field uses both, but the screen still
    // gets the letting go, from -0.5 to 0, and not the press.
    EXPECT_THAT(moves, ElementsAre(std::pair(-0.5, 0.0)));
    EXPECT_THAT(seen, ElementsAre("field", "field"));
}

TEST_F(InputChainTest, HandlersMayGoAndDispatchInTheMiddleOfAnEvent) {
    Connection below = chain.attach(InputStage::SCREEN, note("below", true));
    const Connection above = chain.attach(InputStage::SCREEN, [&](const InputEvent& event) {
        below.end();
        // Limits the nested dispatch to the key event; without this the action would dispatch
        // itself again without end.
        if (event.kind == InputKind::KEY) {
            chain.dispatch(InputEvent::of_action("gen2_a", true));
        }
        return false;
    });
    EXPECT_FALSE(chain.dispatch(InputEvent::key(keys::Z, true)));
    // The handler below was ended while the event was on its way, so neither the outer nor the
    // nested event may reach it.
    EXPECT_TRUE(seen.empty());
}

} // namespace
} // namespace tavrel
