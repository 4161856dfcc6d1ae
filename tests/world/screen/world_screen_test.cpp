/*
 * Plays the world screen through its buttons, from walking, doors and talks to saving, time and
 * recorded input. Country supplies a road and a house with their scripts, and PlayedWorld puts a
 * player into it; press(), hold() and frames() let the game run, and read() goes through the texts
 * and returns them. Many tests check a thing twice: that it is held back while a text or script
 * runs, and that it happens once this is over.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/sound/gen2_sfx.h"
#include "game/core/text.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/screen/map/gates.h"
#include "game/world/screen/map/map_messages.h"
#include "game/world/screen/player/input_tape.h"
#include "game/world/screen/player/player_menus.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_building.h"
#include "game/world/screen/world_saving.h"
#include "game/world/script/script_result.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"
#include "test_game/test_scripts.h"
#include "test_game/test_sounds.h"
#include "tests/world/jingles.h"
#include "tests/world/screen/played_world.h"

namespace tavrel {
namespace {

using testing::ElementsAre;

constexpr MapId ROAD{1, 1}, HOUSE{1, 2};

/// A road with a sign, somebody to talk to, and the door of a house.
struct Country : SmallWorld {
    Country() {
        // Returns where each script was put, by name, for the events of the road below.
        const auto at = add_scripts(cartridge(), R"(
script sign
    read
        The evening boat.
script man
    greet
    say
        Are you well?
    if yes
        setevent 101
        say
            Good!
    bye
script professor
    greet
    special 101
    say
        Go on!
    bye
)");
        // One rating with a threshold of 255 stands for the whole table, so the empty index of
        // these tests gets "Few." and its sound.
        cartridge().manifest(
            "hollick_ratings",
            Record{{"level", "Hm."},
                   {"counts", "<NUM_D0>, <NUM_D1>"},
                   {"ratings", List{Record{{"threshold", 255}, {"text", "Few."}, {"sfx", 7}}}}});
        // From (5, 2) the sign is one cell up and the professor one cell down; the man at (0, 2)
        // is reached from (1, 2). The door at (2, 0) and the mat at (2, 3) of the house lead to
        // each other.
        map(ROAD, {"..D...", "......", "......", "......"},
            {{"events",
              Record{
                  {"bank", SCRIPT_BANK},
                  {"warps", List{Record{{"x", 2},
                                        {"y", 0},
                                        {"destination", 1},
                                        {"map_group", 1},
                                        {"map_number", 2}}}},
                  {"bg_events", List{Record{{"x", 5}, {"y", 1}, {"script", at.at("sign")}},
                                     Record{{"x", 5}, {"y", 3}, {"script", at.at("professor")}}}},
                  {"objects", List{Record{{"x", 0}, {"y", 2}, {"script", at.at("man")}}}}}}});
        map(HOUSE, {"....", "....", "....", ".._."},
            {{"environment", 3},
             {"events", Record{{"warps", List{Record{{"x", 2},
                                                     {"y", 3},
                                                     {"destination", 1},
                                                     {"map_group", 1},
                                                     {"map_number", 1}}}}}}});
    }
};

TEST(WorldScreen, ZoomsByWhatIsPrintedOnAKeyAndByWholeNotches) {
    Country country;
    PlayedWorld game(country, ROAD, {2, 2});
    game.fill_window();
    // A reference, so it shows the option as it is after each event.
    const int& zoom = game.services.options.zoom_step;
    InputEvent key = InputEvent::key(keys::named("-"), true);
    key.sign = U'+'; // where Swedes have it
    EXPECT_TRUE(game.send(key));
    EXPECT_EQ(zoom, 1);
    // The sign decides and not the name of the key: this is still the key named "-", but it no
    // longer zooms.
    key.sign = U'?';
    EXPECT_FALSE(game.send(key));
    for (int turn = 0; turn < 3; ++turn) { // of a touch pad
        // Parts of a notch add up: three times -0.4 is -1.2, which makes one whole step back from
        // 1 to 0.
        game.send({.kind = InputKind::MOUSE_WHEEL, .value = -0.4});
    }
    EXPECT_EQ(zoom, 0);
}

TEST(WorldScreen, ThePlayerWalksThroughADoorAndComesBack) {
    Country country;
    PlayedWorld game(country, ROAD, {2, 2});
    game.hold(Button::UP, 44); // turns, takes two steps, and the fade begins
    game.frames(40);
    EXPECT_EQ(game.world().map->id(), HOUSE);
    EXPECT_EQ(game.world().player.cell, (Cell{2, 3}));
    // The palette is back in its own order, so the fade is over and not merely the change of map.
    EXPECT_EQ(game.stage().fade_order, Gen2WorldPalette::FADE_IDENTITY);

    game.hold(Button::DOWN, 60); // off the carpet
    game.frames(40);
    EXPECT_EQ(game.world().map->id(), ROAD);
}

TEST(WorldScreen, ASignIsReadAndNobodyWalksMeanwhile) {
    Country country;
    PlayedWorld game(country, ROAD, {5, 2});
    game.turn(Button::UP);
    game.press(Button::A);
    EXPECT_TRUE(game.stage().text_box.visible);
    const Cell before = game.world().player.cell;
    game.hold(Button::LEFT, 40);
    EXPECT_EQ(game.world().player.cell, before);
    EXPECT_THAT(game.read(), ElementsAre("The evening boat."));
    EXPECT_FALSE(script_busy(game.world()));
    // The same press moves him now, which shows that the text held him before and not a wall.
    game.hold(Button::LEFT, 40);
    EXPECT_LT(game.world().player.cell.x, before.x);
}

TEST(WorldScreen, AQuestionIsAnsweredInItsMenu) {
    for (const bool yes : {true, false}) {
        // Built anew for each answer, so flag 101 from the YES round cannot leak into the other.
        Country country;
        PlayedWorld game(country, ROAD, {1, 2});
        game.turn(Button::LEFT);
        game.press(Button::A);
        game.read();
        ASSERT_TRUE(game.stage().overlays.is_open(OverlaySlot::SERVICE));
        EXPECT_FALSE(direction_repeats(game.stage(), Button::DOWN));
        // A takes YES and B declines. The script sets the flag and says "Good!" in the same
        // branch, so both must agree with the answer.
        game.press(yes ? Button::A : Button::B);
        game.frames(20);
        const std::vector<std::string> said = game.read();
        EXPECT_EQ(std::find(said.begin(), said.end(), "Good!") != said.end(), yes);
        EXPECT_EQ(game.world().state->is_event_flag_active(101), yes);
        EXPECT_FALSE(game.stage().text_box.visible);
    }
}

TEST(WorldScreen, TheProfessorRatesTheIndexBeforeHeSpeaksOn) {
    Country country;
    PlayedWorld game(country, ROAD, {5, 2}); // looks down
    game.press(Button::A);
    // The four texts come in this order because the script waits at its special until the rating
    // has been read; the counts are padded to three places.
    EXPECT_THAT(game.read(), ElementsAre("Hm.", "  0,   0", "Few.", "Go on!"));
    EXPECT_FALSE(script_busy(game.world()));
}

TEST(WorldScreen, HisOpinionStandsAsLongAsItsJingle) {
    Country country;
    Jingles sound;
    TestServices with(sound);
    // Points at the country's data without owning it, so country has to outlive the screen.
    std::shared_ptr<const GameData> data(std::shared_ptr<void>(), &country.data());
    Gen2WorldScreen screen(
        build_world(with.services, {std::move(data)}, {.map = ROAD, .cell = {5, 2}}).stage);
    screen.handle_button(Button::A);
    std::map<std::string, int> frames;
    for (int frame = 0; frame < 900; ++frame) {
        screen.advance_frame();
        const Gen2TextBox& box = screen.stage().text_box;
        ++frames[box.visible ? join_texts(box.page_lines(), " ") : "silence"];
        // A is pressed as soon as a page has been printed in full, so nothing but the jingle can
        // keep the opinion on the screen. A hidden box is counted apart, as silence.
        if (!box.has_text_left()) {
            screen.handle_button(Button::A);
        }
    }
    EXPECT_GE(frames["Few."] + frames[""], 60);
    // The jingle must also end, or the script would never reach its next text.
    EXPECT_GT(frames["Go on!"], 0);
}

TEST(WorldScreen, HomeLeavesTheGame) {
    Country country;
    PlayedWorld game(country, ROAD, {3, 2});
    bool left = false;
    game.stage().leave = [&] { left = true; };
    game.press(Button::START);
    // UP on the first row wraps round to the last one.
    game.press(Button::UP); // to the last row
    game.press(Button::A);
    game.frames(100);
    // One press is not enough: the game asks first, and the second A confirms.
    EXPECT_FALSE(left);
    game.press(Button::A);
    game.frames(100);
    EXPECT_TRUE(left);
}

TEST(WorldScreen, NobodyWalksIntoATextThatAFlashHolds) {
    Country country;
    PlayedWorld game(country, ROAD, {3, 2});
    game.hold(Button::LEFT, 20); // he looks that way already
    const Cell before = game.world().player.cell;
    game.frames(20);
    // The text is handed to the flash and shown when that is over. In between no box is open yet,
    // but the map must already count as busy.
    game.stage().poison_flash = {4, [&] { show_map_texts(game.stage(), {"It fainted!"}); }};
    EXPECT_FALSE(map_at_rest(game.stage())) << "no moment for what mods have to say";
    game.hold(Button::LEFT, 20);
    EXPECT_EQ(game.world().player.cell, before);
    EXPECT_THAT(game.read(), ElementsAre("It fainted!"));
}

TEST(WorldScreen, AMinuteOfTheGameIsOneOfTheHosts) {
    Country country;
    PlayedWorld game(country, ROAD, {3, 2});
    // That is 4200 frames, 70 seconds at 60 a second, while the test's clock stands still; so the
    // minute does too.
    game.frames(60 * 70); // however fast they go by
    EXPECT_EQ(game.world().time.minute, 0);
    game.services.clock.advance(4 * 3600 + 60);
    game.frames(1);
    // The world starts at 6:00, and four hours and one minute later it is 10:01.
    EXPECT_EQ(game.world().time, (WorldTime{0, 10, 1, 0}));
    EXPECT_EQ(game.world().object_time_of_day, Gen2WorldPalette::TIME_DAY);
}

// Whatever is given once a day would be gone for tomorrow, too.
TEST(WorldScreen, ANewDayWaitsUntilATalkIsOver) {
    // From 6:00 this leads to 23:59, one minute before the day changes.
    constexpr int TO_LAST_MINUTE = 18 * 3600 - 60;
    Country country;
    PlayedWorld game(country, ROAD, {5, 2});
    game.turn(Button::UP);
    game.services.clock.advance(TO_LAST_MINUTE);
    game.frames(1);
    const std::int64_t began = game.world().minute_began;
    game.press(Button::A);
    ASSERT_TRUE(script_busy(game.world()));
    game.world().state->set_engine_flag(ENGINE_DAILY_BUG_CONTEST);
    // Two and a half minutes take the clock past midnight, to 0:01:30, while the talk is still
    // open.
    game.services.clock.advance(150);
    game.frames(1);
    EXPECT_EQ(game.world().time, (WorldTime{0, 23, 59, 0}));
    EXPECT_EQ(game.world().minute_began, began) << "a game that is saved now catches up";
    game.read();
    game.frames(1);
    // The time that was held back is made up in one go, with the 30 seconds left over, and the
    // daily flag set during the talk is cleared along with it.
    EXPECT_EQ(game.world().time, (WorldTime{1, 0, 1, 1}));
    EXPECT_EQ(game.world().second, 30);
    EXPECT_FALSE(game.world().state->is_engine_flag_active(ENGINE_DAILY_BUG_CONTEST));
}

TEST(WorldScreen, NobodyIsPushedOutOfADoorwayInTheMiddleOfAScene) {
    SmallWorld country;
    const auto at = add_scripts(country.cartridge(),
                                "script scene\n    applymovement 2 walk\n    end\n"
                                "movement walk\n    step left 3\n");
    // The player stands in the door at (1, 0). Three steps left take the other from (5, 1) to (2,
    // 1), so the cell below the door stays free.
    country.map(ROAD, {".D....", "......"},
                {{"events", Record{{"objects", List{Record{{"x", 5}, {"y", 1}}}}}}});
    PlayedWorld game(country, ROAD, {1, 0});
    run_script(game.world(), {.map = ROAD, .bank = SCRIPT_BANK, .script = at.at("scene")});
    game.frames(30);
    // Without a scene still running, the check that he stays in the doorway would mean nothing.
    ASSERT_TRUE(script_busy(game.world()));
    EXPECT_EQ(game.world().player.cell, (Cell{1, 0}));
    game.frames(100);
    EXPECT_EQ(game.world().player.cell, (Cell{1, 1})) << "he comes out when it is over";
}

TEST(WorldScreen, AGameThatCannotBeSavedGoesOn) {
    Country country;
    PlayedWorld game(country, ROAD, {3, 2}); // has no save
    game.world().spawn_after_champion = Gen2WorldSnapshot::SPAWN_AFTER_SCALORN;
    save_and_restart(game.stage());
    EXPECT_THAT(game.read(), ElementsAre("The game could not be saved."));
    game.hold(Button::LEFT, 40);
    EXPECT_LT(game.world().player.cell.x, 3);
    // The place to start from after the champion is set before saving; when that fails it has to
    // be taken back, or the next ordinary save would carry it.
    EXPECT_EQ(game.world().spawn_after_champion, Gen2WorldSnapshot::SPAWN_AFTER_NONE)
        << "a game that is saved here goes on here";
}

TEST(WorldScreen, AHopIsHeardOnce) {
    SmallWorld country;
    add_sounds(country.cartridge());
    // The ledge at (0, 0) leads over the wall at (0, 1) to (0, 2). The wall at (0, 3) ends the way
    // there.
    country.map(ROAD, {"v.", "#.", "..", "#."});
    PlayedWorld game(country, ROAD, {0, 0});
    game.hold(Button::DOWN, 4);
    // Heard within the first 4 frames, at the start of the hop; landing must not add a second
    // sound.
    EXPECT_EQ(game.ear.effects, std::vector{Gen2Sfx::SFX_JUMP_OVER_LEDGE});
    game.frames(60);
    EXPECT_EQ(game.world().player.cell, (Cell{0, 2}));
    EXPECT_EQ(game.ear.effects.size(), 1U);
}

TEST(WorldScreen, AScriptPressesForThePlayer) {
    // No button for 16 frames, RIGHT for 32; what follows the end is something else.
    SmallWorld country;
    // The bytes are pairs of a button and its frames less one: 0 15 is nothing for 16 frames, 16
    // 31 is RIGHT for 32. 255 ends the list, so 16 99 must not be played.
    const auto at = add_scripts(country.cartridge(), R"(
script helper
    autoinput presses
    end
data presses
    byte 0 15 16 31 255 16 99
)");
    country.map(ROAD, {"......", "......", "......", "......"});
    PlayedWorld game(country, ROAD, {1, 1});
    show_script_results(
        game.stage(),
        run_script(game.world(), {.map = ROAD, .bank = SCRIPT_BANK, .script = at.at("helper")}));
    game.frames(16);
    EXPECT_EQ(game.world().player.cell, (Cell{1, 1}));
    game.frames(100);
    // 32 frames of RIGHT are two steps of 16, from x 1 to x 3. Had the pair after the end counted,
    // he would have gone further.
    EXPECT_EQ(game.world().player.cell, (Cell{3, 1}));
}

TEST(WorldScreen, ARecordedRunEndsAsItDid) {
    Country country;
    PlayedWorld first(country, ROAD, {1, 1});
    record_input(first.stage());
    first.hold(Button::RIGHT, 50);
    first.press(Button::START);
    first.press(Button::B);
    first.hold(Button::DOWN, 70);

    PlayedWorld again(country, ROAD, {1, 1});
    replay_input(again.stage(), tape_of(to_list(first.stage().tape.recorded)));
    // Runs the second world up to the frame number that the first one reached, so both are
    // compared at the same moment of the tape.
    again.frames(static_cast<int>(first.world().frame_number - again.world().frame_number));
    // Two players who never moved would agree as well, so the replay must have left the starting
    // cell.
    EXPECT_NE(again.world().player.cell, (Cell{1, 1}));
    EXPECT_EQ(again.world().player.cell, first.world().player.cell);
    EXPECT_EQ(again.world().player.facing, first.world().player.facing);
}

} // namespace
} // namespace tavrel
