/*
 * Plays the START menu and the screens reached from it, together with the party, the shop and the
 * PC, by sending buttons and checking the save, the world state, the options and the kind of exit.
 * The fixture opens a START menu before each test, so a test can choose a row at once or open
 * another screen in its place. Cursor and pocket are kept in the world and not in the screen,
 * which is why a menu that is opened again starts on the row used last. Several tests rely on this
 * and press A without moving first.
 */
#include "game/world/menus/start/start_menu.h"

#include <algorithm>

#include "game/growth/status.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/options/options.h"
#include "game/render/menu/menu_transition.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/party/party_screen.h"
#include "game/world/menus/pc/pc_menu.h"
#include "game/world/menus/shops/mart_menu.h"
#include "game/world/menus/start/save_question.h"
#include "game/world/overworld/overworld_mods.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/rules/pack/pack_rules.h"
#include "game/world/state/engine_flags.h"
#include "tests/world/menus/played_menu.h"

namespace tavrel {
namespace {

using enum Button;

struct StartMenuTest : PlayedMenu {
    StartMenuTest() { screen_with_party(); }

    // party_changed is called on an open screen, so a first menu is opened to receive it. The
    // second one is then built from the state that this leaves and replaces the first.
    void screen_with_party() {
        open(open_start_menu(world()));
        screen->party_changed();
        open(open_start_menu(world()));
    }

    void own(int item, int quantity) { state->apply_changes({.items = {{item, quantity}}}); }
};

TEST_F(StartMenuTest, LeadsToTheScreensOfTheWorldAndRemembersTheRow) {
    EXPECT_GT(covered(), 0);
    press({UP, DOWN}); // round to the last row and back
    EXPECT_EQ(api->world().menus.start_cursor, 0);
    choose("player");
    ASSERT_TRUE(exit);
    EXPECT_EQ(exit->kind, MenuExit::TRAINER_CARD);

    open(open_start_menu(world()));
    // No DOWN is needed: the new screen takes the row from the world, where choosing the player
    // left it. open has cleared the old exit, so this one is new.
    press({A});
    EXPECT_EQ(exit->kind, MenuExit::TRAINER_CARD);

    open(open_start_menu(world()));
    press({START});
    EXPECT_EQ(exit->kind, MenuExit::CLOSED);
}

TEST_F(StartMenuTest, Saves) {
    choose("save");
    press({A});    // save the game?
    press({A, A}); // overwrite? the third line comes with a press
    frames(400);
    // The count comes from the write callback that world() hands to the menu, so saving must call
    // it exactly once.
    EXPECT_EQ(writes, 1);
    ASSERT_TRUE(exit);
    EXPECT_EQ(exit->kind, MenuExit::CLOSED);
}

TEST_F(StartMenuTest, RefusingToSaveLeadsBackToTheList) {
    choose("save");
    press({DOWN, A});
    EXPECT_EQ(writes, 0);
    EXPECT_FALSE(exit);
    press({B});
    EXPECT_TRUE(exit);
}

TEST_F(StartMenuTest, ChangesSettingsAtOnce) {
    choose("option");
    press({RIGHT});
    // The fixture sets the speed to 0, and the new value is there before the page is left.
    EXPECT_EQ(services.options.text_speed, 1);
    press({B, B});
    EXPECT_TRUE(exit);
}

TEST_F(StartMenuTest, APageKeepsNothingOfTheFadeBeforeIt) {
    Gen2MenuTransition fade;
    MenuWorld fading = world();
    fading.transition = &fade;
    open(open_start_menu(fading));
    choose("option");
    ASSERT_TRUE(fade.active());
    while (fade.active()) {
        // The picture is thrown away. Drawing in each frame of the fade matters, because that is
        // when something of it could stay behind in the page.
        shown();
        fade.advance_frame();
    }
    const auto dark = [](const Pixel& pixel) { return pixel.r + pixel.g + pixel.b < 200; };
    EXPECT_GT(std::ranges::count_if(flatten(shown()).pixels, dark), 500)
        << "the options can be read";
}

TEST_F(StartMenuTest, OnlyTheLinkedRoomsTakeThePackAway) {
    const auto linked = [this] { return Gen2WorldStartMenu::facts_of(api->world()).link_room; };
    Gen2LinkSession& session = state->link_session;
    // A chosen room alone must not count as linked. That takes the link mode, which is set below.
    session.chosen_room = Gen2LinkSession::CABLECLUBROOM_TRADECENTER; // that was talked about
    EXPECT_FALSE(linked());
    session.link_mode = Gen2LinkSession::LINK_TRADECENTER;
    EXPECT_TRUE(linked());
}

TEST_F(StartMenuTest, AsksBeforeItLeavesTheGame) {
    choose("launcher");
    press({B});
    EXPECT_FALSE(exit);
    // After the refusal the cursor is still on the same row, so the first A asks again and the
    // second one agrees.
    press({A, A});
    ASSERT_TRUE(exit);
    EXPECT_EQ(exit->kind, MenuExit::LAUNCHER);
}

TEST_F(StartMenuTest, AResetIsAskedForOnce) {
    open(open_reset_question(world()));
    press({A, B}); // reads on, then NO
    ASSERT_TRUE(exit);
    EXPECT_EQ(exit->kind, MenuExit::CLOSED);
    // A NO is noted as well: the question counts as answered whatever the player chose.
    EXPECT_TRUE(services.options.soft_reset_acknowledged);
}

TEST_F(StartMenuTest, APotionHealsWhoeverIsChosen) {
    constexpr int POTION = 18;
    own(POTION, 2);
    const int full = save.party[0].hp;
    save.party[0].hp = 1;
    choose("pack");
    press({A, A, A}); // the potion, USE, the first member
    frames(200);
    // Bounds instead of a number: some HP must come back, but not more than the member had before,
    // and one of the two potions is used up.
    EXPECT_GT(save.party[0].hp, 1);
    EXPECT_LE(save.party[0].hp, full);
    EXPECT_EQ(state->item_quantity(POTION), 1);
    press({A, B, B}); // read; back to the list; out
    EXPECT_TRUE(exit);
}

TEST_F(StartMenuTest, WhoIsCuredIsSeenToBeWhenTheTextTellsOfIt) {
    constexpr int ANTIDOTE = 9;
    constexpr Rect LABEL{5, 2, 3, 1};
    own(ANTIDOTE, 1);
    save.party[0].status = Gen2Status::POISON;
    choose("pack");
    press({A, A});
    // Shows that the label is drawn in these cells at all. Without this, the empty cells after the
    // cure would prove nothing.
    EXPECT_GT(ink_in(LABEL), 0);
    press({A});
    ASSERT_EQ(save.party[0].status, 0);
    EXPECT_EQ(ink_in(LABEL), 0);
}

TEST_F(StartMenuTest, MachinesLieByNumberAndOtherItemsAsThePlayerLikes) {
    constexpr int POTION = 18, BERRY = 173, FIRST_MACHINE = 191;
    constexpr Rect FIRST_CURSOR{7, 2, 1, 1};
    for (const int item : {POTION, BERRY, FIRST_MACHINE, FIRST_MACHINE + 1}) {
        own(item, 1);
    }
    choose("pack");
    press({DOWN});
    // The potion is in the first row and the cursor now on the second, so the cell is empty. After
    // SELECT and DOWN the same cell must show a mark.
    EXPECT_EQ(ink_in(FIRST_CURSOR), 0);
    press({UP, SELECT, DOWN});
    EXPECT_GT(ink_in(FIRST_CURSOR), 0) << "the one that is moved is marked";
    press({SELECT});
    // Moving the potion onto the second row exchanges the two, which puts the berry first.
    EXPECT_EQ(state->values().items.begin()->number, BERRY);
    press({LEFT});
    heard.sounds = 0;
    press({SELECT, DOWN, SELECT});
    // Among the machines SELECT picks nothing up, and the whole sequence stays silent.
    EXPECT_EQ(heard.sounds, 0);
}

TEST_F(StartMenuTest, TossesAsManyAsItIsTold) {
    constexpr int POTION = 18;
    own(POTION, 15);
    choose("pack");
    press({A, DOWN, DOWN, A}); // USE, GIVE, TOSS
    // The amount starts at one and RIGHT adds ten, so 11 of the 15 go and 4 are left.
    press({RIGHT, A, A});      // eleven; yes
    EXPECT_EQ(state->item_quantity(POTION), 4);
}

TEST_F(StartMenuTest, APackRemembersItsPocket) {
    choose("pack");
    press({RIGHT, B, A, B});
    EXPECT_EQ(api->world().menus.pack->pocket, 1);
}

TEST_F(StartMenuTest, AShopSellsAndBuys) {
    constexpr int POTION = 18;
    own(POTION, 1);
    state->apply_changes({.money = {{WorldValues::YOUR_MONEY, 3000}}});
    auto mart = open_mart(world(), {.dialog = 0,
                                    .address = 0,
                                    .items = std::vector<int>{POTION},
                                    .prices = {{POTION, 10}}}); // in this shop alone
    ASSERT_TRUE(mart);
    open(std::move(mart));
    press({RIGHT, A, A, UP, A, A}); // BUY, the potion, two of them, yes
    EXPECT_EQ(state->item_quantity(POTION), 3);
    const int left = state->money();
    // Two potions at this shop's own price of 10 take 20 from 3000.
    EXPECT_EQ(left, 2980);
    press({A, B});             // thanks; back to the counter
    press({DOWN, A, A, A, A}); // SELL, the potion, one, yes
    EXPECT_EQ(state->item_quantity(POTION), 2);
    EXPECT_GT(state->money(), left);
    press({B, B, B, B, B, B}); // through all texts, out of the pack, and goodbye
    ASSERT_TRUE(exit);
    EXPECT_EQ(exit->script_value, 1);
}

TEST_F(StartMenuTest, ThePcStoresItemsAndGivesThemBack) {
    constexpr int POTION = 18;
    own(POTION, 5);
    open(open_pc(world(), requests::Pc::Mode::PLAYERS_HOUSE));
    press({A, DOWN, A});         // reads; DEPOSIT
    // UP, DOWN, UP takes the amount from 1 to 2, back to 1 and to 2 again, so two of the five are
    // stored.
    press({A, UP, DOWN, UP, A}); // the potion, two of them
    EXPECT_EQ(state->values().pc_items.of(POTION), 2);
    press({B, B}); // read; out of the pack
    EXPECT_EQ(state->item_quantity(POTION), 3);
    EXPECT_GT(covered(), 0);
    // Not sent with press, whose 400 frames would let the screen close. This way the moment
    // between the button and the exit can be seen.
    screen->handle_button(B);
    EXPECT_EQ(covered(), 0) << "it goes before its sound has ended";
    EXPECT_FALSE(exit);
    frames(READING);
    EXPECT_TRUE(exit);
}

TEST_F(StartMenuTest, ThePagesOfAPcTakeTheTimeOfTheirFades) {
    own(18, 5);
    state->apply_changes({.pc_items = {{18, 5}}});
    Gen2MenuTransition fade;
    MenuWorld fading = world();
    fading.transition = &fade;
    // The fixture's frames do not advance the fade, so it stands still during a press and is run
    // to its end here, counting.
    const auto frames_of_fade = [&fade] {
        int frames = 0;
        for (; fade.active(); ++frames) {
            fade.advance_frame();
        }
        return frames;
    };
    open(open_pc(fading, requests::Pc::Mode::PLAYERS_HOUSE));
    press({A, A}); // reads; WITHDRAW
    EXPECT_TRUE(fade.covered());
    EXPECT_EQ(frames_of_fade(), 12);
    press({B});
    const int back = frames_of_fade();
    // WITHDRAW was already covered when counted and had 12 frames left, whereas the way back takes
    // longer. Leaving DEPOSIT must take exactly as long, although opening it starts no fade.
    EXPECT_GT(back, 12);
    press({DOWN, A}); // DEPOSIT
    EXPECT_FALSE(fade.active());
    press({B});
    EXPECT_EQ(frames_of_fade(), back);
}

TEST_F(StartMenuTest, ATurnedPageIsHeard) {
    auto menu = std::make_unique<MenuScreen>(world());
    menu->open<MenuQuestion>("One\ntwo" + std::string(Gen2TextStream::PAGE_BREAK) + "three?",
                             [](bool) {});
    open(std::move(menu));
    heard.sounds = 0;
    press({A});
    EXPECT_EQ(heard.sounds, 1);
    // One press turns the page and does not answer, so the question is still open.
    EXPECT_FALSE(exit);
}

TEST_F(StartMenuTest, ASavedGameLingersBeforeACableIsUsed) {
    constexpr int LONGER = 30;
    const auto frames_until_closed = [this](int linger) {
        save.save_file_exists = false; // it asks nothing
        auto menu = std::make_unique<MenuScreen>(world());
        menu->open<SaveQuestion>(
                Gen2SavePrompt::Kind::LINK, [](bool) {}, [] { return Result::success(); })
            .linger(linger);
        // Set by hand because open would run 400 frames before the counting starts.
        screen = std::move(menu);
        bool open = true;
        listening = screen->closed.connect([&open](const MenuExit&) { open = false; });
        int count = 0;
        for (; open && count < READING; ++count) {
            frames(1);
        }
        return count;
    };
    // The difference removes the frames that both runs share: if n pass without lingering, n + 30
    // must pass with it.
    EXPECT_EQ(frames_until_closed(LONGER) - frames_until_closed(0), LONGER);
}

TEST_F(StartMenuTest, MovesThatAMemberHasLearnedLeaveTheRowOnTheList) {
    struct : ModHooks, OverworldMods {
        // Lets a machine in the pack lend its move, so that the list has entries although no
        // member knows the moves.
        bool allows_item_field_move(int) const override { return true; }
    } lending;
    api->world().mods = &lending;
    constexpr int FIRST_HM = 243, LAST_HM = 249;
    for (int machine = FIRST_HM; machine <= LAST_HM; ++machine) {
        own(machine, 1);
    }
    for (int badge = 0; badge < BADGE_COUNT; ++badge) {
        state->set_engine_flag(badge_flag(badge, api->world().quenloe));
    }
    const auto offers = item_field_move_offers(api->world());
    ASSERT_GE(offers.size(), 3U);
    // Spreads the offers over the party, filling one member's slots before the next: with four
    // slots, offer 5 goes to member 1, slot 1.
    const auto learn = [&](std::size_t offer) {
        save.party[offer / MOVE_SLOTS].moves[offer % MOVE_SLOTS] = offers[offer].move;
        screen->party_changed();
    };
    open(open_start_menu(world()));
    choose("field_moves");
    // The list ends at a fixed row and grows upward by two cells for each offer. Three offers give
    // a top of 10, so row 11 is the one that must be empty.
    const int top = 16 - 2 * static_cast<int>(offers.size());
    EXPECT_EQ(ink_in({7, top + 1, 12, 1}), 0) << "a list begins below its border";
    press({UP, B}); // the last of them
    learn(offers.size() - 1);
    press({A, A});
    ASSERT_TRUE(exit);
    // The remembered cursor pointed at the last offer, which is no longer listed, so it has to
    // fall back by one. With three offers, index 2 is gone and index 1 is chosen.
    EXPECT_EQ(exit->move, offers[offers.size() - 2].move);

    open(open_start_menu(world()));
    for (std::size_t offer = 0; offer < offers.size(); ++offer) {
        learn(offer);
    }
    press({A, DOWN, A}); // nothing is left to choose
    EXPECT_GT(covered(), 0);
    EXPECT_FALSE(exit);
    press({B, B});
    EXPECT_TRUE(exit);
}

TEST_F(StartMenuTest, TheCursorStaysWithTheMemberThatWasMoved) {
    const int first = save.party[0].species;
    open(open_party(world()));
    press({A, DOWN, A, DOWN, A}); // SWITCH with the second
    EXPECT_EQ(save.party[1].species, first);
    // UP leads back to the first place just because the cursor has followed the moved member to
    // the second.
    press({A, DOWN, A, UP, A}); // and back
    EXPECT_EQ(save.party[0].species, first);
}

} // namespace
} // namespace tavrel
