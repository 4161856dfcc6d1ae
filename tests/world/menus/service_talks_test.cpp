/*
 * Plays conversations with people who offer a service: the day care, the move deleter, the name
 * rater, the prize counter, the professor and the bank. Most tests open an empty script talk and
 * let a function put its pages on that screen, while the PC and the bank dial open as screens of
 * their own. Buttons then lead through the pages until the screen closes and the fixture stores
 * its exit. Where a page waits for a sound, heard.lasting decides whether that sound is still
 * playing, so a test can stop the talk at that point and let it go on later.
 */
#include "game/world/menus/talks/service_talks.h"

#include "game/growth/stored_mon.h"
#include "game/save/save_store.h"
#include "game/world/menus/pc/pc_menu.h"
#include "game/world/menus/talks/choice_pages.h"
#include "game/world/menus/talks/script_talk.h"
#include "game/world/state/creature_records.h"
#include "game/world/state/engine_flags.h"
#include "tests/world/menus/played_menu.h"

namespace tavrel {
namespace {

using enum Button;

struct Talks : PlayedMenu {
    // The 400 frames of open have already passed when begin adds its pages. A test that looks at
    // the first text before pressing anything has to run frames itself.
    void talk(const std::function<void(MenuScreen&)>& begin) {
        open(open_talk(world()));
        begin(*screen);
    }
    /// Says yes to everything until the talk is over, or no with B.
    void agree(Button answer = A) {
        // The bound of 40 presses turns a talk that never ends into a failure instead of a hang.
        for (int presses = 0; presses < 40 && !exit; ++presses) {
            press({answer});
        }
        ASSERT_TRUE(exit);
    }
};

TEST_F(Talks, TheDayCareKeepsACreatureAndGivesItBack) {
    const auto visit = [](MenuScreen& menu) {
        talk_at_day_care(menu, requests::DayCare::Role::LADY);
    };
    const int first = save.party[0].species;
    talk(visit);
    agree();
    ASSERT_TRUE(day_care_mon(*state, WorldValues::SLOT_LADY));
    EXPECT_EQ(day_care_mon(*state, WorldValues::SLOT_LADY)->species, first);
    EXPECT_EQ(save.party.size(), 1u);

    talk(visit); // without money nothing comes back
    agree();
    EXPECT_EQ(save.party.size(), 1u);

    // The money goes from 150 to 50, so this visit costs 100.
    state->apply_changes({.money = {{WorldValues::YOUR_MONEY, 150}}});
    talk(visit);
    agree();
    EXPECT_EQ(save.party.size(), 2u);
    EXPECT_EQ(state->money(), 50);
    EXPECT_FALSE(day_care_mon(*state, WorldValues::SLOT_LADY));
}

// Else whoever is lost afterwards would lie there again after the window was closed.
TEST_F(Talks, WhomTheDayCareGivesBackIsNoLongerThereOnTheDisk) {
    // The visit is judged by what is loaded back from this folder, not by the save in memory,
    // which would look right even if nothing had been written.
    Gen2SaveStore store(services.folder.path() / "slots", services.clock, services.log);
    save.run_rules = std::make_shared<Gen2Rules>();
    save.run_rules->set_challenge(Gen2Rules::CHALLENGE_BRENNOCK);
    const auto written_after_a_visit = [&] {
        MenuWorld game_with_store = world();
        game_with_store.store = &store;
        open(open_talk(game_with_store));
        talk_at_day_care(*screen, requests::DayCare::Role::LADY);
        agree();
        return *store.load_result(save.slot, *game).save;
    };
    state->apply_changes({.money = {{WorldValues::YOUR_MONEY, 1000}}});
    // The order matters: the first visit hands the creature over and the second one takes it back,
    // each starting from what the visit before left in memory.
    for (const bool there : {true, false}) {
        const Gen2SaveData written = written_after_a_visit();
        EXPECT_EQ(written.party.size(), there ? 1u : 2u);
        EXPECT_EQ(day_care_mon(written.world->world_state, WorldValues::SLOT_LADY).has_value(),
                  there);
    }
}

TEST_F(Talks, TheManOutsideTellsTheScriptWhetherThereWasNoRoomForTheEgg) {
    struct Case {
        const char* what;
        Button answer;
        std::size_t party;
        int value;
        std::size_t party_after;
        int found = DAY_CARE_MAN_HAS_EGG;
    };
    const Case cases[] = {{"taken along", A, 2, 0, 3},
                          {"left with him", B, 2, 0, 2},
                          {"no egg yet", A, 2, 0, 2, 0},
                          {"no room", A, 6, 1, 6}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // Brings the party to the size of the case, whatever the case before left: the egg taken
        // along makes it three, and this cuts it back to two. For six, copies of the first member
        // fill the places.
        save.party.resize(c.party, save.party[0]);
        state->change([&](WorldValues& values) {
            values.day_care_man = c.found;
            values.day_care_egg = save.party[0];
            return true;
        });
        talk([](MenuScreen& menu) { talk_at_day_care(menu, requests::DayCare::Role::OUTSIDE); });
        agree(c.answer);
        EXPECT_EQ(exit->script_value, c.value);
        EXPECT_EQ(save.party.size(), c.party_after);
    }
}

// The number of presses until the exit stands for the number of pages, so a second creature in the
// day care must add at least one page.
TEST_F(Talks, WhoStaysWithThemTellsHowItLikesTheOther) {
    const auto pages = [this](std::optional<Gen2SaveMon> other) {
        state->change([&](WorldValues& values) {
            values.day_care_mons = {save.party[0], std::move(other)};
            return true;
        });
        talk([](MenuScreen& menu) { talk_at_day_care(menu, requests::DayCare::Role::MON1); });
        int presses = 0;
        // The sounds are zeroed after the talk has begun, so just those heard during the presses
        // count. A talk that does not end stops at ten.
        for (heard.sounds = 0; !exit && presses < 10; ++presses) {
            press({A});
        }
        EXPECT_GT(heard.sounds, 0) << "its cry";
        return presses;
    };
    const int alone = pages(std::nullopt);
    EXPECT_GT(pages(save.party[1]), alone);
}

TEST_F(Talks, WordsStandThereWhileSomethingIsHeard) {
    constexpr int TEXT_BOX = 20 * 6 * TILE * TILE, FANFARE = 120;
    state->change([&](WorldValues& values) {
        values.day_care_man = DAY_CARE_MAN_HAS_EGG;
        values.day_care_egg = save.party[0];
        return true;
    });
    talk([](MenuScreen& menu) { talk_at_day_care(menu, requests::DayCare::Role::OUTSIDE); });
    press({A, A});
    // Not sent with press, which would run 400 frames and could outlast the fanfare. Here 120
    // frames pass, and the words must still be up.
    screen->handle_button(A); // the egg is taken
    frames(FANFARE);
    EXPECT_FALSE(exit);
    EXPECT_EQ(covered(), TEXT_BOX);

    talk([](MenuScreen& menu) { talk_at_day_care(menu, requests::DayCare::Role::LADY); });
    press({A, A, A, A, A, A, A, A}); // the first one stays
    // From here on still_waiting answers true, so even the 400 frames of the next press cannot get
    // past the cry.
    heard.lasting = true;
    press({A}); // it cries
    EXPECT_FALSE(exit);
    EXPECT_EQ(covered(), TEXT_BOX);
}

TEST_F(Talks, ASignAsksForAPressOnceTheCryIsOver) {
    constexpr Rect ARROW{18, 17, 1, 1};
    state->change([this](WorldValues& values) {
        values.day_care_mons[WorldValues::SLOT_MAN] = save.party[0];
        values.day_care_man = values.day_care_man | DAY_CARE_HAS_MON;
        return true;
    });
    heard.lasting = true;
    talk([](MenuScreen& menu) { talk_at_day_care(menu, requests::DayCare::Role::MON1); });
    frames(READING);
    // The ink during the cry is the measure, so whatever else is drawn in that cell does not count
    // as the sign.
    const int crying = ink_in(ARROW);
    heard.lasting = false;
    frames(4);
    EXPECT_GT(ink_in(ARROW), crying);
}

TEST_F(Talks, TheDeleterTakesOneMoveAndTheOthersMoveUp) {
    Gen2SaveMon& mon = save.party[0];
    set_move(mon, *game, 0, 1);
    set_move(mon, *game, 1, 2);
    set_move(mon, *game, 2, 3);
    talk(talk_with_move_deleter);
    agree();
    // Slots 0 to 2 held 1, 2 and 3. With the first gone, 2 and 3 each move up a slot and the end
    // is filled with 0. The PP must move along, or the new first move would have none.
    EXPECT_EQ(mon.moves, (std::array{2, 3, 0, 0}));
    EXPECT_GT(mon.pp[0], 0);
}

TEST_F(Talks, NobodyRenamesWhatSomebodyElseCaught) {
    // An id that differs by one is enough to make it somebody else's, so the yes to each question
    // must leave the name alone.
    save.party[0].ot_id = save.player_id + 1;
    save.party[0].nickname = "OLD";
    talk(talk_with_name_rater);
    agree();
    EXPECT_EQ(save.party[0].nickname, "OLD");
}

TEST_F(Talks, TheProfessorRatesTheIndexOnHisPc) {
    state->set_engine_flag(ENGINE_VELLDEX);
    // Opens the PC anew for each answer and counts how many times B is needed to get out. A
    // refusal takes two, so a rating must take at least five.
    const auto presses_to_leave = [this](Button answer) {
        open(open_pc(world(), requests::Pc::Mode::MIRELK_CENTER));
        press({A, DOWN, DOWN, A, A, A, answer}); // his door has two pages
        int presses = 0;
        for (; presses < 20 && !exit; ++presses) {
            press({B});
        }
        return presses;
    };
    const int refused = presses_to_leave(B);
    EXPECT_EQ(refused, 2); // "closed", then the list
    EXPECT_GE(presses_to_leave(A), refused + 3);
}

TEST_F(Talks, ThePrizeCounterAsksAgainByItself) {
    constexpr Rect WORDS{1, 14, 18, 3};
    state->set(&WorldValues::miravo_card_balance, 4);
    talk(talk_at_prize_counter);
    frames(READING);
    const int asked = ink_in(WORDS);
    press({A}); // the first one
    // Set before the yes, so that the words after the purchase stay up long enough to be compared
    // with the question.
    heard.lasting = true;
    press({A}); // yes
    EXPECT_EQ(state->values().miravo_card_balance, 2);
    EXPECT_NE(ink_in(WORDS), asked) << "before the till was silent";
    heard.lasting = false;
    frames(READING);
    // Equal ink in the same cells means that the question is back, and it came without a press.
    EXPECT_EQ(ink_in(WORDS), asked);
}

TEST_F(Talks, ThePcsLastWordsStandThereUntilItIsSilent) {
    open(open_pc(world(), requests::Pc::Mode::MIRELK_CENTER));
    press({A}); // read
    heard.lasting = true;
    press({UP, A}); // TURN OFF
    // The area is exactly that of one text box, so the list must be gone although the screen is
    // still open.
    EXPECT_EQ(covered(), 20 * 6 * TILE * TILE) << "more than a text box";
    heard.lasting = false;
    frames(2);
    EXPECT_TRUE(exit);
}

TEST_F(Talks, MomHearsAnAmount) {
    const auto answer = std::make_shared<RuntimeAnswer>();
    open(open_bank_dial(world(), {.saved = 10, .held = 500}, answer));
    EXPECT_GT(covered(), 0);
    // Two UPs make 2, LEFT goes to the tens and UP adds 10, which gives 12. Leaving with B reports
    // -1 instead of an amount.
    press({UP, UP, LEFT, UP, A});
    EXPECT_EQ(answer->amount, 12);
    EXPECT_TRUE(exit);

    open(open_bank_dial(world(), {}, answer));
    press({UP, B});
    EXPECT_EQ(answer->amount, -1);
}

} // namespace
} // namespace tavrel
