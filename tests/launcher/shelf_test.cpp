/*
 * Drives a shelf of three cartridges with taps, steps and leaps, and notes what it asks for and
 * which sounds it plays. A cartridge's slot state, told by set_slot_state(), decides whether
 * pressing it asks to insert or to play. Leaps end through advance(), at once when there is no
 * stage, or when the shelf is rebuilt.
 */
#include "game/launcher/shelf/shelf.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace tavrel {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct ShelfTest : testing::Test {
    ShelfTest() {
        shelf.set_stage({960, 500});
        shelf.build({"belvan", "corrith", "falvik"}, "corrith");
        shelf.play_requested.listen([this](const auto& id) { asked.push_back("play " + id); });
        shelf.insert_requested.listen([this](const auto& id) { asked.push_back("insert " + id); });
        shelf.manage_requested.listen([this](const auto& id) { asked.push_back("manage " + id); });
    }

    // Both stand above the shelf because its callbacks write to them, so they are built first and
    // destroyed last.
    std::vector<std::string> asked, sounds;
    Shelf shelf{[this](const char* sound) { sounds.emplace_back(sound); }};
};

// An id that is not on the shelf falls back to the first one; an empty shelf has an empty id and
// ignores steps and presses.
TEST_F(ShelfTest, OpensOnTheLastPlayedOrTheFirst) {
    EXPECT_EQ(shelf.selected_id(), "corrith");
    shelf.build({"belvan", "corrith"}, "thessol");
    EXPECT_EQ(shelf.selected_id(), "belvan");
    shelf.build({}, "belvan");
    EXPECT_EQ(shelf.selected_id(), "");
    shelf.step(1);
    shelf.press_selected();
    EXPECT_THAT(asked, IsEmpty());
}

TEST_F(ShelfTest, SaysWhatCanBeDone) {
    using Hint = Shelf::Hint;
    struct Case {
        const char* id;
        CacheState state;
        std::vector<Hint> hints;
    };
    // Being usable is not enough for Play: falvik is usable, yet offers Options alone.
    const Case cases[] = {
        {"belvan", CacheState::MISSING, {{"accept", "Add cartridge"}}},
        {"belvan", CacheState::STALE, {{"accept", "Add cartridge"}, {"menu", "Options"}}},
        {"belvan", CacheState::USABLE, {{"accept", "Play"}, {"menu", "Options"}}},
        {"falvik", CacheState::USABLE, {{"menu", "Options"}}},
    };
    const auto same = [](const Hint& a, const Hint& b) {
        return std::string_view(a.action) == b.action && std::string_view(a.label) == b.label;
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.id);
        shelf.set_slot_state(c.id, c.state, "");
        shelf.focus_game(c.id);
        EXPECT_TRUE(std::ranges::equal(shelf.hints(), c.hints, same));
    }
    shelf.set_busy(true);
    EXPECT_TRUE(shelf.hints().empty());
}

TEST_F(ShelfTest, BringsACartridgeToTheMiddleBeforeItAsksForAnything) {
    const PointF side = shelf.cartridge("falvik")->place().area.centre();
    const auto tap = [&](PointF at) {
        shelf.grab(at);
        shelf.let_go(at);
        // Half a second lets the ring settle, so that the next tap at (480, 250), the middle of
        // the stage, meets the chosen cartridge.
        for (int i = 0; i < 10; ++i) {
            shelf.advance(0.05);
        }
    };
    tap(side);
    EXPECT_EQ(shelf.selected_id(), "falvik");
    EXPECT_THAT(asked, IsEmpty());
    EXPECT_THAT(sounds, ElementsAre("hover"));
    tap({480, 250});
    shelf.set_slot_state("falvik", CacheState::USABLE, "");
    shelf.press_selected(); // the launcher says that it cannot be played
    shelf.use("menu");
    EXPECT_THAT(asked, ElementsAre("insert falvik", "play falvik", "manage falvik"));
    EXPECT_THAT(sounds, ElementsAre("hover")) << "what is selected already makes no sound";
}

TEST_F(ShelfTest, OnlyWhatIsSeenLeaps) {
    int ended = 0;
    shelf.set_slot_state("corrith", CacheState::USABLE, "");
    shelf.play_eject("corrith", [&] { ++ended; });
    EXPECT_EQ(ended, 0);
    shelf.advance(0.25);
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(shelf.cartridge("corrith")->state(), CacheState::MISSING);

    shelf.set_stage({}); // another page is shown
    // Without a stage there is nothing to see, so the callback comes during the call and no sound
    // is added.
    shelf.play_start("corrith", [&] { ++ended; });
    EXPECT_EQ(ended, 2);
    EXPECT_THAT(sounds, ElementsAre("eject"));
}

TEST_F(ShelfTest, AnInsertedCartridgeIsNotSeenBeforeItDropsIn) {
    const double rest = shelf.cartridge("corrith")->y();
    shelf.play_insert("corrith");
    // Holds before the first advance(), so no frame shows the cartridge in its place before the
    // drop.
    EXPECT_EQ(shelf.cartridge("corrith")->picture_opacity(), 0);
    EXPECT_LT(shelf.cartridge("corrith")->y(), rest);
}

TEST_F(ShelfTest, WhoWaitsForALeapIsToldEvenIfTheShelfIsRebuilt) {
    int ended = 0;
    shelf.play_start("corrith", [&] { ++ended; });
    // corrith leaves the shelf in the middle of its leap; the callback still has to come, once, or
    // its owner would wait forever.
    shelf.build({"belvan"}, "");
    EXPECT_EQ(ended, 1);
}

} // namespace
} // namespace tavrel
