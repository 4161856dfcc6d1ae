/*
 * Plays the party menu on the PlayedMenu fixture: writing a letter, sharing health, switching
 * places, and the music after an evolution. The tests change the two members of the save first,
 * then press through the menu and check the save and the ink on the screen. Where a sound matters,
 * it is held open to tell the change of data from the moment it is shown.
 */
#include "game/save/save_data.h"
#include "game/world/menus/party/party_screen.h"
#include "game/world/menus/start/start_menu.h"
#include "game/world/menus/talks/evolution_part.h"
#include "game/world/overworld/maps/map_identity.h"
#include "tests/world/menus/played_menu.h"

namespace tavrel {
namespace {

using enum Button;

using PartyMenuTest = PlayedMenu;

TEST_F(PartyMenuTest, ALetterIsWrittenBeforeItIsHeld) {
    constexpr int FERRY_MAIL = 181;
    state->apply_changes({.items = {{FERRY_MAIL, 1}}});
    open(open_party(world()));
    press({A, DOWN, DOWN, DOWN, A, A}); // ITEM, GIVE
    press({A, A});                      // the paper; the player reads who will hold it
    // The paper has been chosen, but nobody holds it until its text is finished.
    EXPECT_EQ(save.party[0].item, 0);
    press({A, START, A}); // the first letter; to the END, and there it ends
    ASSERT_TRUE(save.party[0].mail);
    EXPECT_EQ(save.party[0].item, FERRY_MAIL);
    EXPECT_EQ(save.party[0].mail->line(0), "A");
    EXPECT_EQ(std::string(save.party[0].mail->author), save.player_name);
    EXPECT_EQ(state->item_quantity(FERRY_MAIL), 0);
    press({B}); // it was the last word of it: out of the party
    EXPECT_TRUE(exit);
}

TEST_F(PartyMenuTest, HealthIsSharedWithWhoeverLacksIt) {
    constexpr int YOLKSHARE = 135;
    Gen2SaveMon &giver = save.party[0], &other = save.party[1];
    giver.moves[0] = YOLKSHARE;
    giver.pp[0] = 1;
    const int full = giver.hp;
    open(open_party(world()));
    // A member in full health cannot take any, so nothing is given and the choice stays open.
    press({A, A, DOWN, A}); // the other one is well
    EXPECT_EQ(giver.hp, full);
    other.hp = 1;
    press({A, A});
    frames(READING);
    // The share is a fifth, rounded down: a giver with 24 gives 4, keeps 20, and the other goes
    // from 1 to 5.
    EXPECT_EQ(giver.hp, full - full / 5);
    EXPECT_EQ(other.hp, 1 + full / 5);
    press({A, B}); // read; back on the giver, and out
    EXPECT_TRUE(exit);
    EXPECT_EQ(api->world().menus.party_cursor, 1);
}

TEST_F(PartyMenuTest, AMoveIsSeenOnceItHasBeenHeard) {
    constexpr Rect CANCEL{1, 5, 8, 1}; // only while nobody is moved
    open(open_party(world()));
    press({A, DOWN, A, DOWN});
    screen->handle_button(A);
    frames(1);
    heard.lasting = true;
    frames(READING);
    // The switch has been chosen, yet CANCEL stays hidden until the sound ends; one frame after
    // that it is back.
    EXPECT_EQ(ink_in(CANCEL), 0);
    heard.lasting = false;
    frames(1);
    EXPECT_GT(ink_in(CANCEL), 0);
}

TEST_F(PartyMenuTest, NobodyCanBeLeftWhileAMemberIsMoved) {
    const int first = save.party[0].species;
    save.party[1].species = first + 1;
    open(open_party(world()));
    // During a switch CANCEL cannot be reached, so with two members the second DOWN comes round to
    // the first. Choosing a member as its own partner changes nothing.
    press({A, DOWN, A, DOWN, DOWN, A}); // SWITCH; round to itself
    EXPECT_EQ(save.party[0].species, first);
    press({A, DOWN, A, DOWN});
    PixelBuffer mark(TILE, TILE);
    Gen2Font::from_data(&*game)->draw_code(Gen2MenuPage::HOLLOW_CURSOR_CODE, mark, {});
    // The first column must hold the ink of the hollow cursor and no more; an icon reaching into
    // it would raise the count.
    EXPECT_EQ(ink_in({0, 1, 1, 1}),
              std::ranges::count_if(mark.pixels, [](int shade) { return shade > 1; }))
        << "its icon leaves room for the mark";
    press({A});
    EXPECT_EQ(save.party[1].species, first);
}

TEST_F(PartyMenuTest, TheMapsSongReturnsAfterAnEvolution) {
    open(std::make_unique<MenuScreen>(world()));
    bool ended = false;
    screen->open<EvolutionPart>(
        EvolutionPlan{.old_species = 1, .new_species = 2, .evolving_name = "SPROUT"},
        [&](bool) { ended = true; });
    // The number of texts is left open, but ten presses must be enough to reach the end.
    for (int presses = 0; presses < 10 && !ended; ++presses) {
        press({A});
    }
    EXPECT_TRUE(ended);
    EXPECT_TRUE(heard.music);
    EXPECT_EQ(heard.music.index, map_music(api->world()).index);
}

} // namespace
} // namespace tavrel
