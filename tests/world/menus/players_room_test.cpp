/*
 * Drives the menus around the player's PC, mailbox and decorations through the PlayedMenu fixture.
 * Each test prepares the save or the world state, opens a screen, sends it buttons and then looks
 * at what the save, the state or the exit holds. Letters live in the save while items and
 * decorations live in the world state, so a test has to check the right one of the two. The
 * numbers of DOWN presses depend on the order of the rows and on the cursor staying where the last
 * press left it.
 */
#include "game/world/menus/pc/players_room.h"

#include "game/data/records/gen2_save_mail.h"
#include "game/render/menu/menu_transition.h"
#include "game/world/menus/pc/pc_menu.h"
#include "game/world/menus/talks/script_talk.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/rules/decorations.h"
#include "game/world/script/script_result.h"
#include "tests/world/menus/played_menu.h"

namespace tavrel {
namespace {

using enum Button;

TEST_F(PlayedMenu, LettersLeaveTheMailboxOneWayOrAnother) {
    constexpr int PAPER = 158;
    Gen2SaveMail letter;
    letter.author = "KIT";
    letter.item = PAPER;
    save.mailbox = {letter, letter};
    open(open_talk(world()));
    open_mailbox(*screen);
    press({A, A, B}); // read
    EXPECT_EQ(save.mailbox.size(), 2u);

    press({A, DOWN, DOWN, A, A, A}); // to the first member, and on
    EXPECT_EQ(save.party[0].item, PAPER);
    ASSERT_TRUE(save.party[0].mail);
    EXPECT_EQ(std::string(save.party[0].mail->author), "KIT");
    EXPECT_EQ(save.mailbox.size(), 1u);
}

TEST_F(PlayedMenu, WhoeverHasNobodyYetCannotUseTheMachineOfACentre) {
    save.party.clear();
    open(open_pc(world(), requests::Pc::Mode::MIRELK_CENTER));
    EXPECT_GT(covered(), 0) << "it says so";
    press({A, A});
    EXPECT_TRUE(exit);
}

TEST_F(PlayedMenu, TheCursorStaysInALongListThatShrinks) {
    constexpr int PAPER = 158;
    for (const char* author : {"A", "B", "C", "D", "E", "F", "G"}) {
        save.mailbox.emplace_back().author = author;
        save.mailbox.back().item = PAPER;
    }
    open(open_talk(world()));
    open_mailbox(*screen);
    press({DOWN, DOWN, DOWN, DOWN});
    // Four DOWNs put the cursor on index 4, which is E. Once E is gone F has moved up to index 4,
    // so the second round removes F without moving the cursor, and A, B, C, D and G remain.
    for (int letter = 0; letter < 2; ++letter) {
        press({A, DOWN, A, A, A}); // into the pack, its words are lost, read
    }
    std::string left;
    for (const Gen2SaveMail& letter : save.mailbox) {
        left += letter.author;
    }
    EXPECT_EQ(left, "ABCDG");
    EXPECT_EQ(state->item_quantity(PAPER), 2);

    constexpr int STORED[] = {2, 3, 5, 18, 20, 43};
    for (const int item : STORED) {
        state->apply_changes({.pc_items = {{item, 9}}});
    }
    open(open_pc(world(), requests::Pc::Mode::PLAYERS_HOUSE));
    press({A, A, DOWN, DOWN, DOWN, DOWN, A, A, A, A, A}); // WITHDRAW: one, and one again
    EXPECT_EQ(state->item_quantity(STORED[4]), 2);
    press({A, SELECT}); // read; the item is picked up
    // Zeroed after SELECT, so that just the sounds of B are counted.
    heard.sounds = 0;
    press({B});
    EXPECT_EQ(heard.sounds, 1);
}

TEST_F(PlayedMenu, TheRoomShowsAtOnceWhatThePcHasSetUp) {
    api = Gen2WorldAPI::open(*game, {24, 7}, {3, 4}, state);
    ASSERT_TRUE(api);
    const auto things = [this] {
        return std::ranges::count_if(api->world().objects, &Gen2WorldObject::active);
    };
    // The short circuit calls set_owned for nothing but a console, and the loop ends at the first
    // one for which it returns true. The assertion bounds the search.
    for (int thing = 0; Gen2WorldDecoration::slot_of(*game, thing) != "console" ||
                        !Gen2WorldDecoration::set_owned(*game, *state, thing, true);) {
        ASSERT_LT(++thing, 100);
    }
    dispatch_map_entry(api->world());
    EXPECT_EQ(things(), 0);
    open(open_talk(world()));
    open_decorations(*screen);
    press({A, A, A, DOWN, A}); // the only kind, the only thing, read, EXIT
    EXPECT_TRUE(exit);
    // No second map entry is dispatched, so the object must have become active through the menu
    // itself.
    EXPECT_EQ(things(), 1);
}

} // namespace
} // namespace tavrel
