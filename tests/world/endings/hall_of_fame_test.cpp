/*
 * Follows the hall of fame from the list in the save to the screens that show it.
 * enter_hall_of_fame turns the party into a team at the front of the list, fame_show and
 * team_pages make pages from it, and HallOfFameScreen shows these either at its own pace or as a
 * machine that is turned by hand. Its closed signal carries a flag, which in the machine tells
 * whether the player leaves altogether. The last test reaches the same pages through the PC menu
 * and compares pictures.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/save/new_game.h"
#include "game/world/endings/hall_of_fame_screen.h"
#include "game/world/menus/pc/pc_menu.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/progress.h"
#include "game/world/state/world_state.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"
#include "tests/world/menus/played_menu.h"

namespace tavrel {
namespace {

using Mode = HallOfFameScreen::Mode;

TEST(HallOfFame, RemembersTheTeamsOfEitherGeneration) {
    struct Case {
        const char* edition;
        std::size_t kept;
        int most_wins;
        int first_shown; ///< wins of the team with which the machine begins
    };
    // The list is full, and its newest team already has the highest count, before another team
    // enters. For quenloe 30 teams hold 200 down to 171 wins. The new one goes to the front, still
    // with 200, and the oldest drops out, so the last is 200 - 30 + 2 = 172. For ostrin 255 down
    // to 206 becomes 207 at the end.
    for (const Case& c : {Case{"quenloe", 30, 200, 200}, Case{"ostrin", 50, 255, 199}}) {
        SCOPED_TRACE(c.edition);
        const TestGame game =
            TestGameBuilder(c.edition).species(1, {{"name", "FIRST"}}).species(25).build();
        Gen2SaveData save;
        // Three members for three rules: a nickname of eleven letters is kept with ten, the egg is
        // left out, and the third makes the team two strong.
        save.party = {{.species = 1, .level = 100, .nickname = "ABCDEFGHIJK"},
                      {.species = 1, .is_egg = true},
                      {.species = 25}};
        for (int wins = c.most_wins; wins > c.most_wins - static_cast<int>(c.kept); --wins) {
            save.hall_of_fame.emplace_back().win_count = wins;
        }
        enter_hall_of_fame(save, *game);
        ASSERT_EQ(save.hall_of_fame.size(), c.kept);
        const HallOfFameTeam& team = save.hall_of_fame.front();
        EXPECT_EQ(team.win_count, c.most_wins);
        ASSERT_EQ(team.mons.size(), 2u) << "an egg wins nothing";
        EXPECT_EQ(team.mons[0].nickname, "ABCDEFGHIJ");
        EXPECT_EQ(save.hall_of_fame.back().win_count, c.most_wins - static_cast<int>(c.kept) + 2);

        const HallOfFameTeam* shown = shown_team(*game, save.hall_of_fame, 0);
        ASSERT_TRUE(shown);
        // Compares addresses, not contents: in the second generation place 0 is the newest team
        // itself, in the first it is another one of the list.
        EXPECT_EQ(shown == &team, game->generation() == 2);
        // Places count from 0, so the number of teams kept is the first place beyond the end and
        // gives null.
        EXPECT_FALSE(shown_team(*game, save.hall_of_fame, static_cast<int>(c.kept)));
        EXPECT_EQ(team_pages(*game, team).size(), 2u);
    }
}

/// Frames until the picture changes.
int frames_of_page(HallOfFameScreen& screen) {
    const Picture now = flatten(screen.frame({160, 144}));
    int frames = 0;
    // Advances before it compares, so the answer is at least 1. A picture that never changes gives
    // 1000.
    do {
        screen.advance_frame();
        ++frames;
    } while (frames < 1000 && flatten(screen.frame({160, 144})) == now);
    return frames;
}

TEST(HallOfFame, ShowsANewChampionAtItsOwnPace) {
    TestServices with;
    const TestGame game(imported_cartridge("quenloe"));
    const Gen2SaveData save = *create_development_save(*game, 0, Gen2Rules());
    const auto hall = HallOfFameScreen::open(with.services, *game,
                                             fame_show(*game, save, Gen2WorldState()), Mode::SHOW);
    ASSERT_TRUE(hall);
    int closed = 0;
    // Counts instead of setting a flag, so that closing twice would be noticed.
    hall->closed.listen([&](bool) { ++closed; });
    EXPECT_EQ(frames_of_page(*hall), 100) << "saving";
    // A is pressed at the start of a page that must still last its full 60 frames.
    hall->handle_button(Button::A);
    EXPECT_EQ(frames_of_page(*hall), 60) << "nobody hurries the creatures";
    EXPECT_EQ(frames_of_page(*hall), 60);
    // 300 frames are enough for several pages of 60 to pass by themselves before B is pressed. The
    // loop ends with the press that closes the hall, or after 20.
    for (int press = 0; press < 20 && closed == 0; ++press) {
        for (int frame = 0; frame < 300; ++frame) {
            hall->advance_frame();
        }
        EXPECT_TRUE(hall->handle_button(Button::B)) << "the professor waits for the player";
    }
    EXPECT_EQ(closed, 1);
}

/// Each creature of the first generation has a white of its own.
TEST(HallOfFame, IsOneWhitePageWhoeverStandsOnIt) {
    TestServices with;
    const TestGame game(imported_cartridge("tarsel"));
    Gen2SaveData save;
    save.party = {{.species = 1, .level = 5}, {.species = 4, .level = 5}};
    const auto hall = HallOfFameScreen::open(with.services, *game,
                                             fame_show(*game, save, Gen2WorldState()), Mode::SHOW);
    ASSERT_TRUE(hall);
    bool over = false;
    hall->closed.listen([&](bool) { over = true; });
    // No button is pressed, so the show has to end by itself within 5000 frames. The corner pixel
    // is compared in each frame up to then, also while one creature gives way to the next.
    for (int frame = 0; frame < 5000 && !over; ++frame) {
        ASSERT_EQ(flatten(hall->frame({160, 144})).pixels.front(), pixel_of(WHITE)) << frame;
        hall->advance_frame();
    }
    EXPECT_TRUE(over);
}

TEST(HallOfFame, MachineTurnsItsPagesByHand) {
    struct Case {
        Button press;
        int presses; ///< until it closes
        bool leaves;
    };
    TestServices with;
    const TestGame game(imported_cartridge("quenloe"));
    HallOfFameTeam team;
    team.win_count = 7;
    team.mons.resize(2);
    team.mons[0].species = 1;
    team.mons[1].species = 4;
    // The team has two creatures. A turns to the second and closes on the next press, START closes
    // at the first, and both report false. B closes at the first press too but reports true. LEFT
    // never closes it.
    for (const Case& c : {Case{Button::A, 2, false}, Case{Button::START, 1, false},
                          Case{Button::B, 1, true}, Case{Button::LEFT, 0, false}}) {
        const auto machine =
            HallOfFameScreen::open(with.services, *game, team_pages(*game, team), Mode::MACHINE);
        ASSERT_TRUE(machine);
        std::vector<bool> closed;
        machine->closed.listen([&](bool leaves) { closed.push_back(leaves); });
        // Stops once the machine has closed. A case with 0 presses matches none of the rounds 1 to
        // 3, so there the machine must still be open after each.
        for (int press = 1; press <= 3 && closed.empty(); ++press) {
            machine->handle_button(c.press);
            EXPECT_EQ(closed.empty(), press != c.presses);
        }
        EXPECT_EQ(closed, c.presses > 0 ? std::vector{c.leaves} : std::vector<bool>());
    }
}

using HallOfFameMachine = PlayedMenu;

TEST_F(HallOfFameMachine, ShowsAllTeamsAndReturnsToThePc) {
    state->set_engine_flag(ENGINE_VELLDEX);
    set_hall_of_fame(*state);
    // Entered twice, so there is a newer and an older team to turn between.
    enter_hall_of_fame(save, *game);
    enter_hall_of_fame(save, *game);
    open(open_pc(world(), requests::Pc::Mode::MIRELK_CENTER));
    press({Button::A});
    // Each look draws into a new host, so nothing of an earlier picture can remain in it.
    const auto look = [this] {
        ScreenHost host;
        host.begin({160, 144}, false);
        screen->show(host);
        return flatten(host.frame());
    };
    const Picture list = look();
    // Two steps up from where the list opens lie the teams. START then goes from the newest to the
    // older one, and a second START, with no team left, goes back to the list.
    press({Button::UP, Button::UP, Button::A});
    const Picture newest = look();
    EXPECT_NE(newest, list);
    press({Button::A});
    EXPECT_NE(look(), newest) << "the second creature";
    press({Button::START});
    EXPECT_NE(look(), newest) << "the older team";
    press({Button::START});
    EXPECT_EQ(look(), list);
    // With two teams START needs two presses to get back, B one, and the PC itself stays open.
    press({Button::UP, Button::UP, Button::A, Button::B});
    EXPECT_EQ(look(), list) << "B leaves at once";
    EXPECT_FALSE(exit);
}

} // namespace
} // namespace tavrel
