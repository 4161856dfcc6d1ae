/*
 * Drives an OverlayStack with overlays that write down what happens to them, and compares the
 * notes after each step. Callbacks let an overlay open or close others, or itself, in the middle
 * of a frame, a press or a signal. Closing takes an overlay out of the stack at once, but it is
 * destroyed when deferred.run() is called, so references to it hold until then.
 */
#include "game/render/overlay_stack.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/options/options.h"

namespace tavrel {
namespace {

using testing::ElementsAre;

class OverlayStackTest : public testing::Test {
protected:
    /// Notes what happens to it, and does what it is told on a frame or a press.
    class Overlay : public HandheldScreen {
    public:
        Overlay(OverlayStackTest& test, std::string name)
            : HandheldScreen(test.options), test_(test), name_(std::move(name)) {}
        ~Overlay() override { note("gone"); }
        void advance_frame() override {
            note("frame");
            if (on_frame) {
                on_frame();
            }
            // Comes after on_frame, so a listener hears of a frame whose own work is done.
            done();
        }
        bool handle_button(Button) override {
            note("press");
            if (on_press) {
                on_press();
            }
            // Read after on_press, which may still change it.
            return uses_presses;
        }
        void release_button(Button) override { note("release"); }
        void show(ScreenHost&) override { note("shown"); }

        Signal<> done;
        std::function<void()> on_frame, on_press;
        bool uses_presses = true;

    private:
        void note(std::string_view what) { test_.notes.push_back(name_ + " " + std::string(what)); }

        OverlayStackTest& test_;
        std::string name_;
    };

    Overlay& open(std::string name, int place = 0) {
        // The stack takes ownership, and the reference returned lets a test script the overlay.
        return overlays.open(std::make_unique<Overlay>(*this, std::move(name)), place);
    }
    // Empties the list, so each expectation sees just what happened since the one before.
    std::vector<std::string> taken_notes() { return std::exchange(notes, {}); }

    Gen2Options options;
    DeferredCalls deferred;
    std::vector<std::string> notes;
    // Has to follow deferred, which it is constructed with.
    OverlayStack overlays{deferred};
};

TEST_F(OverlayStackTest, StepsEachOnceWhileOthersComeAndGo) {
    Overlay& first = open("first");
    Overlay& second = open("second");
    open("third");
    first.on_frame = [&] {
        overlays.close(second); // has not had its frame yet
        // Joins the pass that is running and gets its first frame in it.
        open("new");
        first.on_frame = nullptr;
    };
    overlays.advance_frame();
    EXPECT_THAT(taken_notes(), ElementsAre("first frame", "third frame", "new frame"));
    deferred.run();
    EXPECT_THAT(taken_notes(), ElementsAre("second gone"));
    overlays.advance_frame();
    EXPECT_THAT(taken_notes(), ElementsAre("first frame", "third frame", "new frame"));
}

TEST_F(OverlayStackTest, StepsByPlaceAndLetsAPassedTurnWait) {
    Overlay& late = open("late", 2);
    open("early", 1);
    late.on_frame = [&] {
        // Place 1 has had its turn when place 2 runs, so this one waits for the next frame and
        // then follows the older overlay of its place.
        open("passed", 1);
        late.on_frame = nullptr;
    };
    overlays.advance_frame();
    EXPECT_THAT(taken_notes(), ElementsAre("early frame", "late frame"));
    overlays.advance_frame();
    EXPECT_THAT(taken_notes(), ElementsAre("early frame", "passed frame", "late frame"));
}

TEST_F(OverlayStackTest, ClosesFromInsideItsOwnSignalAndIsHeardNoMore) {
    Overlay& menu = open("menu");
    int heard = 0;
    overlays.listen(menu, menu.done, [&] {
        ++heard;
        overlays.close(menu);
        overlays.close(menu); // a second time does nothing
        // Would call this listener again without end if closing had not cut it off.
        menu.done();
    });
    overlays.advance_frame();
    EXPECT_EQ(heard, 1);
    EXPECT_TRUE(overlays.empty());
    EXPECT_THAT(taken_notes(), ElementsAre("menu frame"));
    deferred.run();
    EXPECT_THAT(taken_notes(), ElementsAre("menu gone"));
}

TEST_F(OverlayStackTest, OffersPressesFromTheTopAndReleasesToWhoeverUsedThem) {
    Overlay& below = open("below");
    Overlay& above = open("above");
    above.uses_presses = false;
    EXPECT_TRUE(overlays.handle_button(Button::A));
    EXPECT_TRUE(overlays.release_button(Button::A));
    EXPECT_FALSE(overlays.release_button(Button::A)) << "one release for each press";
    EXPECT_THAT(taken_notes(), ElementsAre("above press", "below press", "below release"));

    above.on_press = [&] { overlays.close(below); };
    EXPECT_FALSE(overlays.handle_button(Button::B)) << "the one that would use it has gone";
    above.uses_presses = true;
    // The press still counts as used, but its release finds no one, since the overlay that used it
    // closed itself.
    above.on_press = [&] { overlays.close(above); };
    EXPECT_TRUE(overlays.handle_button(Button::B));
    EXPECT_FALSE(overlays.release_button(Button::B));
    EXPECT_THAT(taken_notes(), ElementsAre("above press", "above press"));
}

TEST_F(OverlayStackTest, IsShownFromTheBottomUp) {
    open("below");
    open("above");
    ScreenHost host;
    overlays.show(host);
    EXPECT_THAT(taken_notes(), ElementsAre("below shown", "above shown"));
}

} // namespace
} // namespace tavrel
