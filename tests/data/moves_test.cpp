/*
 * Tests how a creature gains moves by level and how one is given up for another. The learnset
 * functions work on plain lists; the forget functions take a game, since cursor, move protection
 * and wording differ between editions. In a list of known moves 0 is a free slot.
 */
#include <gtest/gtest.h>

#include "game/data/creatures/learnset.h"
#include "game/data/creatures/move_forget.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

using Moves = std::vector<int>;

TEST(Learnset, FillsFourSlotsByLevel) {
    const std::vector<LearnsetMove> learnset = {{1, 10}, {1, 11},  {5, 12},
                                                {9, 13}, {13, 14}, {17, 15}};
    const std::vector<LearnsetMove> unsorted = {{1, 10}, {10, 11}, {5, 12}};
    struct Case {
        const char* what;
        std::vector<LearnsetMove> learnset;
        Moves known;
        int level, lower;
        Moves after;
    };
    // At level 17 six moves qualify for four slots, so 10 and 11 are pushed out again. With {33,
    // 0, 0, 0} at level 9 the moves 10 to 12 take the free slots, then 13 pushes out 33. The lower
    // level itself is excluded: from 9 to 14 only the move of level 13 is new.
    const Case cases[] = {
        {"the oldest go", learnset, {}, 17, 0, {12, 13, 14, 15}},
        {"the walk ends at the first higher level", unsorted, {}, 7, 0, {10}},
        {"zeros are free slots", learnset, {33, 0, 0, 0}, 9, 0, {10, 11, 12, 13}},
        {"a short list grows", learnset, {33}, 1, 0, {33, 10, 11}},
        {"only what lies above the lower level", learnset, {}, 14, 9, {14}},
        {"a known move changes nothing", learnset, {12, 1, 2, 3}, 5, 1, {12, 1, 2, 3}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Moves known = c.known;
        Gen2Learnset::fill_moves(c.learnset, known, c.level, c.lower);
        EXPECT_EQ(known, c.after);
    }
}

TEST(Learnset, NamesWhatALevelTeaches) {
    const std::vector<LearnsetMove> learnset = {{5, 12}, {9, 13}, {9, 14}, {9, 13}};
    // Move 13 stands twice at level 9 but is named once, at its first place. The flag in the next
    // call keeps just the first move.
    EXPECT_EQ(Gen2Learnset::moves_learned_at(learnset, 9), (Moves{13, 14}));
    EXPECT_EQ(Gen2Learnset::moves_learned_at(learnset, 9, true), (Moves{13}));
    EXPECT_TRUE(Gen2Learnset::moves_learned_at(learnset, 6).empty());
}

TEST(MoveForget, MovesTheCursorAsTheGenerationDoes) {
    struct Case {
        const char* edition;
        int cursor, step, next;
    };
    // In belvan the cursor wraps round at both ends; in tarsel it stops there. With no rows at
    // all, as in the second check below, it goes to 0.
    const Case cases[] = {{"belvan", 3, 1, 0},  {"belvan", 0, -1, 3}, {"tarsel", 3, 1, 3},
                          {"tarsel", 0, -1, 0}, {"belvan", 1, 5, 2},  {"belvan", 1, 0, 1}};
    for (const Case& c : cases) {
        const TestGame game = TestGameBuilder(c.edition).build();
        EXPECT_EQ(Gen2MoveForget::of(*game).step_cursor(c.cursor, c.step, 4), c.next);
        EXPECT_EQ(Gen2MoveForget::of(*game).step_cursor(2, 1, 0), 0);
    }
}

TEST(MoveForget, KeepsHmMoves) {
    const TestGame second =
        TestGameBuilder("belvan").move(33, {{"name", "TACKLE"}}).move(127).build();
    // The 0 ends the list, so 15 isn't offered although it follows.
    const auto options = Gen2MoveForget::options(&*second, Moves{33, 127, 0, 15});
    ASSERT_EQ(options.size(), 2u) << "a free slot ends the list";
    EXPECT_EQ(options[0].name, "TACKLE");
    EXPECT_TRUE(options[0].forgettable);
    EXPECT_FALSE(options[1].forgettable);

    const TestGame first = TestGameBuilder("tarsel").build();
    const auto old = Gen2MoveForget::options(&*first, Moves{127, 148});
    // Which moves are protected depends on the edition: 127 can't be forgotten in belvan but can
    // in tarsel.
    EXPECT_TRUE(old[0].forgettable);
    EXPECT_FALSE(old[1].forgettable);
    EXPECT_EQ(old[0].name, "MOVE") << "the cartridge has no such move";
    EXPECT_TRUE(Gen2MoveForget::options(nullptr, Moves{33}).empty());
}

TEST(MoveForget, TellsWhatHappens) {
    const TestGame tarsel = TestGameBuilder("tarsel").build(),
                   ostrin = TestGameBuilder("ostrin").build(),
                   belvan = TestGameBuilder("belvan").build();
    EXPECT_EQ(Gen2MoveForget::of(*tarsel).ask_text("PUP", "SURF"),
              "PUP is\ntrying to learn\uE001SURF!\uE000But, PUP\ncan't learn more\uE001than 4 "
              "moves!\uE000Delete an older\nmove to make room\uE001for SURF?");
    // Editions differ in their dots, control codes and closing mark, so each keeps its own
    // wording.
    EXPECT_EQ(Gen2MoveForget::of(*belvan).forgot_text("PUP", "CUT"),
              "1, 2 and…\uE007\uE006\uE120 Poof!\uE007\uE000PUP forgot\nCUT.\uE000And…");
    EXPECT_EQ(Gen2MoveForget::of(*ostrin).forgot_text("PUP", "CUT"),
              "1, 2 and...\uE007\uE004\uE1AE Poof!\uE007\uE000PUP forgot\nCUT!\uE000And...");
    // The name comes out unchanged, "@1" included: what is put in mustn't be read as part of the
    // pattern.
    EXPECT_EQ(Gen2MoveForget::of(*tarsel).learned_text("PUP", "@1 CUT"),
              "PUP learned\n@1 CUT!\uE004\uE186");
}

} // namespace
} // namespace tavrel
