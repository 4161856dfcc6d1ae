/*
 * Plays the first generation's item storage, creature storage, vending machine and prize counter,
 * all opened as screens on the PlayedMenu fixture. Presses go in, and the tests read the save, the
 * world state and the ink on the screen. Several tests set heard.lasting to hold a sound open,
 * because these machines keep their picture until the sound has ended. Cursor positions carry over
 * from one press list to the next, so the order of the lists matters.
 */
#include "game/world/menus/gen1/counters.h"
#include "game/world/menus/gen1/pc.h"

#include "game/gen1/layout/items.h"
#include "game/world/state/engine_flags.h"
#include "tests/world/menus/played_menu.h"

namespace tavrel {
namespace {

using enum Button;
using Mode = requests::Pc::Mode;

constexpr int POTION = 20, STONE = 10;

struct Gen1PcTest : PlayedMenu {
    Gen1PcTest() : PlayedMenu("tarsel") {}

    void own(int item, int quantity) { state->apply_changes({.items = {{item, quantity}}}); }
};

TEST_F(Gen1PcTest, ItemsGoOnTheShelfAndComeBack) {
    own(POTION, 5);
    own(STONE, 1);
    open(open_gen1_pc(world(), Mode::GEN1_MIRELK_CENTER));
    press({DOWN, A, A});      // the player's own; it says so
    press({DOWN, A});         // DEPOSIT
    // The dial starts at one and two UPs make it three, which leaves two of the five in the bag;
    // taking one back makes three there and two on the shelf.
    press({A, UP, UP, A, A}); // three of the first; read
    EXPECT_EQ(state->values().pc_items.of(POTION), 3);
    press({B, UP, A, A, A, A}); // WITHDRAW one; read
    EXPECT_EQ(state->item_quantity(POTION), 3);
    press({B, B, B}); // out of the list, of the shelf, and of the machine
    ASSERT_TRUE(exit);
    EXPECT_EQ(exit->script_value, 0);
}

TEST_F(Gen1PcTest, TheListStaysWhereItWas) {
    constexpr Rect FIRST_NAME{6, 4, 10, 1};
    for (const int item : {POTION, STONE, 11, 12, 13, 14}) {
        own(item, 5);
    }
    open(open_gen1_pc(world(), Mode::GEN1_PLAYERS_PC));
    // Four steps down scroll the list, and two steps up bring the cursor back to the third item,
    // which is now the top row.
    press({DOWN, A, DOWN, DOWN, DOWN, DOWN, UP, UP});
    const int third = ink_in(FIRST_NAME);
    press({A, A, A}); // one of them; read
    EXPECT_EQ(ink_in(FIRST_NAME), third);
    // One of five is gone, so four are left. DOWN from one wraps round to four, the item leaves
    // the list, and another name takes the top row.
    press({A, DOWN, A, A}); // all that are left
    EXPECT_NE(ink_in(FIRST_NAME), third);
}

TEST_F(Gen1PcTest, ThePictureStaysWhileTheMachineIsHeard) {
    own(POTION, 5);
    open(open_gen1_pc(world(), Mode::GEN1_PLAYERS_PC));
    // Tells whether a button changes the picture while its sound is still going. Afterwards the
    // sound is let go and time passes, so the next press meets a settled screen.
    const auto changes_picture = [this](Button button) {
        const Picture before = flatten(shown());
        heard.lasting = true;
        press({button});
        const bool changed = flatten(shown()) != before;
        heard.lasting = false;
        frames(READING);
        return changed;
    };
    press({DOWN, A, A}); // DEPOSIT the first; how many?
    EXPECT_FALSE(changes_picture(A));
    press({A, B}); // read; out of the list
    EXPECT_FALSE(exit);
    // Leaving waits as well: the picture stands while the sound lasts, and the exit comes only in
    // the frames after it.
    EXPECT_FALSE(changes_picture(B));
    EXPECT_TRUE(exit);
}

TEST_F(Gen1PcTest, WhatWasChosenIsSeenWhileTheMachineIsHeard) {
    open(open_gen1_pc(world(), Mode::GEN1_MIRELK_CENTER));
    press({DOWN});
    const Picture second = flatten(shown());
    press({UP});
    EXPECT_NE(flatten(shown()), second);
    heard.lasting = true;
    // No picture is drawn between the two buttons, so one kept from the last drawing would still
    // show the first row. The held picture must have the cursor on the second.
    press({DOWN, A}); // without a look in between
    EXPECT_EQ(flatten(shown()), second);
}

TEST_F(Gen1PcTest, TheProfessorSpeaksLetterByLetter) {
    constexpr Rect WORDS{1, 14, 18, 3};
    state->set_engine_flag(ENGINE_VELLDEX);
    open(open_gen1_pc(world(), Mode::GEN1_MIRELK_CENTER));
    press({DOWN, DOWN, A});
    // The button is given directly, not by press(), because only three frames may pass before the
    // ink is measured, while the text is still being written.
    screen->handle_button(A);
    frames(3);
    const int begun = ink_in(WORDS);
    frames(READING);
    EXPECT_LT(begun, ink_in(WORDS));
}

TEST_F(Gen1PcTest, CreaturesMoveInAndOutAndAreSetFree) {
    save.party.resize(2);
    const int first = save.party[0].species;
    open(open_gen1_pc(world(), Mode::GEN1_TOBRIXS_PC));
    press({DOWN, A, A, A, A}); // DEPOSIT the first; read
    ASSERT_EQ(save.boxes[0].occupied_count(), 1);
    EXPECT_EQ(save.boxes[0].mons[0].species, first);
    // With one creature left in the party a deposit is refused, and the size stays at one.
    press({A, A}); // the last one stays
    EXPECT_EQ(save.party.size(), 1U);
    press({UP, A, A, A, A}); // WITHDRAW
    EXPECT_EQ(save.party.size(), 2U);
    press({DOWN, A, A, A, A});    // in again
    press({DOWN, A, A, DOWN, A}); // RELEASE? No
    EXPECT_EQ(save.boxes[0].occupied_count(), 1);
    // The creature was kept after No. This time the question is answered with its first choice,
    // YES, and the box is empty.
    press({A, A});
    EXPECT_EQ(save.boxes[0].occupied_count(), 0);
    press({A, DOWN, A, A, DOWN, DOWN, A}); // read; CHANGE BOX to the third
    // Boxes count from zero, so the third is 2.
    EXPECT_EQ(save.current_box, 2);
    // Moving creatures in and out and setting one free wrote nothing; the change of box alone
    // accounts for the one write.
    EXPECT_EQ(writes, 1) << "the player was told that it would be saved";
    press({DOWN, A}); // SEE YA!
    EXPECT_TRUE(exit);
}

TEST_F(Gen1PcTest, ADrinkComesAfterItsTime) {
    state->apply_changes({.money = {{WorldValues::YOUR_MONEY, 500}}});
    screen = open_vending(world(), {{{POTION, 300}}});
    frames(READING);
    press({A});
    screen->handle_button(A);
    frames(119);
    screen->handle_button(A); // too early
    EXPECT_EQ(state->money(), 200);
    // The drink is paid for and in the bag by now, 500 - 300 = 200, though the screen does not
    // close yet.
    EXPECT_EQ(state->item_quantity(POTION), 1);
    frames(READING);
    // This screen was not handed to open(), so its exit has to be listened for by hand.
    listening = screen->closed.connect([this](const MenuExit& left) { exit = left; });
    EXPECT_FALSE(exit);
    press({A});
    EXPECT_TRUE(exit);
}

TEST_F(Gen1PcTest, PrizesCostCoins) {
    own(Gen1Layout::ITEM_COIN_CASE, 1);
    // Each visit sets the coins anew, opens a fresh counter, takes its first prize and returns
    // what is left.
    const auto visit = [&](int coins, const requests::Prize& counter) {
        state->apply_changes({.coins = coins});
        open(open_prizes(world(), counter));
        press({A, A, A}); // the first prize; yes
        press({A});
        return state->values().coins;
    };
    const requests::Prize creatures{.rows = {{4, 100, 7}}};
    // One coin short of the price of 100: nothing is taken.
    EXPECT_EQ(visit(99, creatures), 99);
    const std::size_t before = save.party.size();
    EXPECT_EQ(visit(100, creatures), 0);
    ASSERT_EQ(save.party.size(), before + 1);
    EXPECT_EQ(save.party.back().level, 7);
    // With tms set, the row names an item and its price, so 50 - 20 leaves 30 and the prize goes
    // into the bag, not the party.
    EXPECT_EQ(visit(50, {.tms = true, .rows = {{POTION, 20}}}), 30);
    EXPECT_EQ(state->item_quantity(POTION), 1);
}

} // namespace
} // namespace tavrel
