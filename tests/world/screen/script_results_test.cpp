/*
 * Plays scripts from a sign and checks what they leave behind: rebuilt maps, text and windows,
 * fades, battles and music. Sign builds the cartridge and map, and PlayedWorld puts the player at
 * {1, 1}, where turning up and pressing A runs the script. Presses and frames then move it on,
 * because a script that pauses or waits is spread over many frames, and script_busy is compared
 * with what is still shown. A few tests drive the stage directly, with calls such as
 * finish_whiteout, show_script_results or end_battle.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/sound/gen2_sfx.h"
#include "game/save/brennock.h"
#include "game/save/new_game.h"
#include "game/world/hosts/world_battle.h"
#include "game/world/overworld/encounters/bug_contest.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/rules/creatures/party_steps.h"
#include "game/world/screen/battles/battle_end.h"
#include "game/world/screen/battles/defeat.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/script/script_result.h"
#include "game/world/state/creature_records.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/steps.h"
#include "game/world/state/world_state.h"
#include "test_game/test_maps.h"
#include "test_game/test_scripts.h"
#include "test_game/test_sounds.h"
#include "tests/world/screen/played_world.h"

namespace tavrel {
namespace {

/// A sign with a script.
struct Sign : SmallWorld {
    // The number of the solid block added to the tileset. Scripts given to changeblock name it as
    // a plain 40.
    static constexpr int WALL = 40;

    // The lines must be indented and end with a newline, since the closing end command is appended
    // straight after them. The cartridge is replaced before anything is added to it, or the
    // sounds, block and script would be lost with the old one.
    explicit Sign(const std::string& lines, TestGameBuilder game = TestGameBuilder("quenloe")) {
        cartridge() = std::move(game);
        add_sounds(cartridge());
        add_block(cartridge(), "####", TestMap::USUAL_TILESET, WALL);
        const auto at = add_scripts(cartridge(), "script sign\n" + lines + "    end\n");
        map(HERE, {"....", "....", "....", "...."},
            {{"music", 7},
             {"events",
              Record{{"bank", SCRIPT_BANK},
                     {"bg_events", List{Record{{"x", 1}, {"y", 0}, {"script", at.at("sign")}}}}}}});
    }
};

TEST(ScriptResults, TheMapIsReloadedWhereTheScriptSaysSo) {
    // The first few events last until the map is built anew.
    Sign sign(
        "    changeblock 0 2 40\n    setevent 1\n    reloadmapafterbattle\n"
        "    changeblock 2 2 40\n    setevent 2\n");
    PlayedWorld game(sign, HERE, {1, 1});
    game.turn(Button::UP);
    game.press(Button::A);
    EXPECT_FALSE(script_busy(game.world()));
    // changeblock counts in half blocks, so 2 2 becomes block {1, 1}. The block changed before the
    // reload is missing here, just as event 1 is cleared below, while what came after the reload
    // remains.
    EXPECT_EQ(game.world().changes.blocks, (std::map<Cell, int>{{{1, 1}, Sign::WALL}}));
    EXPECT_FALSE(game.world().state->is_event_flag_active(1));
    EXPECT_TRUE(game.world().state->is_event_flag_active(2));
}

TEST(ScriptResults, ARunEndsWithTheContestThatHasLeftNobody) {
    Sign park("");
    const auto at = add_scripts(park.cartridge(), "script over\n    clearflag 17\n    end\n", 21);
    // The script goes into bank 21 and is registered as standard script 22 before the world is
    // built. It has no text of its own, so the pages read further down come from elsewhere in the
    // whiteout.
    add_standard_script(park.cartridge(), 22, at.at("over"), 21);
    const auto save = std::make_shared<Gen2SaveData>();
    save->run_rules = std::make_shared<Gen2Rules>();
    save->run_rules->set_challenge(Gen2Rules::CHALLENGE_BRENNOCK);
    // One entry in the graveyard and an empty party make a run with nobody left to go on with.
    save->brennock.graveyard.emplace_back();
    PlayedWorld game(park, HERE, {1, 1}, save);
    game.world().state->set_engine_flag(ENGINE_BUG_CONTEST_TIMER);
    finish_whiteout(game.stage());
    EXPECT_FALSE(bug_contest_active(game.world()));
    // The closing text is read through before the run is checked, so its end may depend on that
    // reading.
    EXPECT_THAT(game.read(), testing::Not(testing::IsEmpty()));
    EXPECT_TRUE(save->brennock.run_over());
}

TEST(ScriptResults, ATrainersWayEndsWithHisMap) {
    Sign sign("");
    PlayedWorld game(sign, HERE, {1, 1});
    // The map of the sign lists no objects, so index 40 fits nobody on it. An approach that kept
    // waiting for him would stay active.
    game.stage().approach = {.object_index = 40, .path = {DOWN}}; // somebody of the last map
    game.frames(10);
    EXPECT_FALSE(game.stage().approach.active());
}

TEST(ScriptResults, WhatWasReadStandsThereUntilTheScriptClosesIt) {
    struct Case {
        const char* then;
        bool stands;
    };
    // Commands that merely wait, cry or ask leave the text standing, while closetext and reloadmap
    // take it away. The waitbutton after those two keeps the script busy, so the box is seen to
    // vanish before the script ends.
    const Case cases[] = {
        {"    pause 30\n", true},
        {"    cry 25\n    waitbutton\n", true},
        {"    waitbutton\n    yesorno\n", true},
        {"    closetext\n    waitbutton\n", false},
        {"    reloadmap\n    waitbutton\n", false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.then);
        Sign sign("    opentext\n    say\n        Look there!\n    more\n" + std::string(c.then));
        PlayedWorld game(sign, HERE, {1, 1});
        game.turn(Button::UP);
        game.press(Button::A);
        // Sixty frames let the text be written out, so the next press turns the page and does not
        // merely hurry the text.
        game.frames(60);
        ASSERT_TRUE(game.stage().text_box.visible);
        game.press(Button::A);
        EXPECT_TRUE(script_busy(game.world()));
        EXPECT_EQ(game.stage().text_box.visible, c.stands);
        // The bound of 100 presses turns a script that hangs into a failed check instead of an
        // endless loop.
        for (int frame = 0; frame < 100 && script_busy(game.world()); ++frame) {
            game.press(Button::A);
        }
        EXPECT_FALSE(game.stage().text_box.visible) << "the script has ended";
    }
}

// Covers the text box, the money window and the creature's picture. Anything else a script can
// show has to be added here before the tests below notice it.
bool something_over(WorldStage& stage) {
    return stage.text_box.visible || stage.windows.money || stage.windows.creature;
}

TEST(ScriptResults, WhatAScriptShowsGoesWithTheMap) {
    const TestGameBuilder country = TestGameBuilder::on_country("quenloe");
    for (const std::string way : {"    loadwildmon 25 5\n    startbattle\n", "    reloadmap\n"}) {
        SCOPED_TRACE(way);
        // The first pause holds both windows long enough to be seen. The second keeps a script
        // that reloads the map busy, so its windows are gone because of the reload and not because
        // the script ended.
        Sign sign("    special 81\n    vellpic 25\n    pause 5\n" + way + "    pause 5\n", country);
        PlayedWorld game(sign, HERE, {1, 1});
        game.turn(Button::UP);
        game.press(Button::A);
        EXPECT_TRUE(game.stage().windows.money && game.stage().windows.creature);
        // Ten frames outlast the first pause of 5, so the battle or the reload has begun by the
        // time of the next checks.
        game.frames(10);
        EXPECT_TRUE(script_busy(game.world()));
        EXPECT_FALSE(something_over(game.stage()));
    }
}

TEST(ScriptResults, NothingOfAScriptOutlastsTheLastOne) {
    const TestGameBuilder country = TestGameBuilder::on_country("quenloe");
    struct Case {
        const char* lines;
        bool shows; ///< something over the map; else that fades out
    };
    // The first three leave something over the map and the last three leave the screen faded out,
    // the very last through a command that fails. All six must come to the same clear, bright map.
    const Case cases[] = {
        {"    opentext\n    say\n        Look there!\n    pause 30\n", true},
        {"    special 81\n    pause 5\n", true}, // money
        {"    vellpic 25\n    pause 5\n", true},
        {"    special 48\n", false},
        {"    special 48\n    reloadmap\n", false},
        {"    special 48\n    verticalmenu\n", false}, // fails: it has none
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.lines);
        Sign sign(c.lines, country);
        PlayedWorld game(sign, HERE, {1, 1});
        game.turn(Button::UP);
        game.press(Button::A);
        EXPECT_EQ(something_over(game.stage()), c.shows);
        for (int frame = 0; frame < 200 && script_busy(game.world()); ++frame) {
            game.frames(1);
        }
        // A script still busy here ends the whole test, not just this round. The trace above names
        // the lines that were being played.
        ASSERT_FALSE(script_busy(game.world()));
        // Tidying up may take a few frames after the script has ended, so the screen is judged 20
        // frames later.
        game.frames(20);
        EXPECT_FALSE(something_over(game.stage()));
        EXPECT_EQ(game.stage().fade_order, Gen2WorldPalette::FADE_IDENTITY);
    }
}

TEST(ScriptResults, WhoseGameCannotBeSavedGoesOnInTheLight) {
    Sign sign("    special 48\n    special 126\n"); // the game begins anew
    // PlayedWorld is given no save, which is what makes the saving fail. The fade from special 48
    // has to be undone all the same, or the message would be read in the dark.
    PlayedWorld game(sign, HERE, {1, 1});           // there is nowhere to save
    game.turn(Button::UP);
    game.press(Button::A);
    game.frames(30);
    EXPECT_THAT(game.read(), testing::ElementsAre("The game could not be saved."));
    EXPECT_EQ(game.stage().fade_order, Gen2WorldPalette::FADE_IDENTITY);
}

TEST(ScriptResults, AnOpinionStandsThereWhileTheScriptWaitsForAButton) {
    Sign sign("    special 101\n    waitbutton\n", TestGameBuilder::on_country("quenloe"));
    PlayedWorld game(sign, HERE, {1, 1});
    game.turn(Button::UP);
    game.press(Button::A);
    // The message counts as read when shown turns false, yet its box stays up because waitbutton
    // is still pending. One more press then ends the script and removes the box.
    for (int frame = 0; frame < 1000 && game.stage().message.shown; ++frame) {
        game.press(Button::A);
    }
    EXPECT_TRUE(script_busy(game.world()));
    EXPECT_TRUE(game.stage().text_box.visible);
    game.press(Button::A);
    EXPECT_FALSE(script_busy(game.world()));
    EXPECT_FALSE(game.stage().text_box.visible);
}

TEST(ScriptResults, AnOpinionGoesWhenTheScriptHasClosedItsTextMeanwhile) {
    // Three pauses make 750 frames, so the script is still running when the pages have been read.
    // The box can then have gone only because of closetext, not because the script ended.
    const std::string pause = "    pause 250\n";
    Sign sign("    special 101\n    closetext\n" + pause + pause + pause,
              TestGameBuilder::on_country("quenloe"));
    PlayedWorld game(sign, HERE, {1, 1});
    game.turn(Button::UP);
    game.press(Button::A);
    game.read();
    EXPECT_TRUE(script_busy(game.world()));
    EXPECT_FALSE(game.stage().text_box.visible);
}

TEST(ScriptResults, TheProfessorIsReadWhateverHisScriptDoesMeanwhile) {
    const TestGameBuilder country = TestGameBuilder::on_country("quenloe");
    // Both scripts are over within 20 frames, one of them after closing its text. Neither may cut
    // the opinion short, so at least three pages are still there to read.
    for (const std::string then : {"    playsound 1\n", "    pause 5\n    closetext\n"}) {
        SCOPED_TRACE(then);
        Sign sign("    special 101\n" + then, country);
        PlayedWorld game(sign, HERE, {1, 1});
        game.turn(Button::UP);
        game.press(Button::A);
        game.frames(20);
        EXPECT_FALSE(script_busy(game.world()));
        EXPECT_THAT(game.read(), testing::SizeIs(testing::Ge(3)));
    }
}

TEST(ScriptResults, TheProfessorIsReadOnceBeforeWhateverComesNext) {
    const TestGameBuilder country = TestGameBuilder::on_country("quenloe");
    // In the second round the opinion is asked for twice, 100 frames apart, while the first may
    // still be on the screen.
    for (const std::string meanwhile : {"    pause 5\n", "    pause 100\n    special 101\n"}) {
        SCOPED_TRACE(meanwhile);
        Sign sign("    special 101\n" + meanwhile + "    say\n        Good luck!\n    more\n",
                  country);
        PlayedWorld game(sign, HERE, {1, 1});
        game.turn(Button::UP);
        game.press(Button::A);
        const std::vector<std::string> pages = game.read();
        // A set keeps one of each page, so its size falls below the count as soon as a page is
        // read twice: four pages with one repeated give 3 against 4.
        EXPECT_EQ(std::set(pages.begin(), pages.end()).size(), pages.size());
        EXPECT_EQ(pages.back(), "Good luck!");
    }
}

TEST(ScriptResults, TheProfessorsJingleIsHeardBehindThePressThatTurnsThePage) {
    struct Case {
        int caught, jingle;
    };
    // The number caught decides the sound: one creature gives 1, twenty give 9. The 0 for fifty is
    // a sound number like the others and is looked for among the effects that were played.
    for (const Case& c : {Case{1, 1}, Case{20, 9}, Case{50, 0}, Case{110, 148}}) {
        SCOPED_TRACE(c.caught);
        Sign sign("    special 101\n", TestGameBuilder::on_country("quenloe"));
        PlayedWorld game(sign, HERE, {1, 1});
        for (int species = 1; species <= c.caught; ++species) {
            set_species_caught(*game.world().state, species);
        }
        game.turn(Button::UP);
        game.press(Button::A);
        // Long effects make the clicks of the presses overlap the jingle. It is set after the
        // first press, before the pages are turned.
        game.ear.effect_frames = 200;
        // Stops at the press that starts the jingle. If none comes, the loop ends with the message
        // and the last check fails.
        while (game.stage().message.shown && !std::ranges::count(game.ear.effects, c.jingle)) {
            game.press(Button::A);
        }
        EXPECT_TRUE(game.stage().text_box.is_revealing()) << "it comes with the last lines";
        game.read();
        // The jingle must still be the latest effect after the rest has been read, so no click may
        // follow it.
        EXPECT_EQ(game.ear.effects.back(), c.jingle);
    }
}

TEST(ScriptResults, TheClickAfterACallIsReadBeforeItIsOver) {
    Sign sign("    opentext\n    say\n        Bye!\n    more\n    hangup\n");
    PlayedWorld game(sign, HERE, {1, 1});
    // At slow speed a text written letter by letter would still be revealing right after the
    // press. The click of the call must stand there complete instead, which the last two checks
    // show.
    game.services.options.text_speed = 2; // slow
    game.ear.effect_frames = 60;
    game.turn(Button::UP);
    game.press(Button::A);
    game.frames(60);
    game.press(Button::A);
    EXPECT_EQ(game.ear.effects.back(), Gen2Sfx::SFX_HANG_UP) << "the press still clicks";
    EXPECT_FALSE(game.stage().text_box.page_lines().empty());
    EXPECT_FALSE(game.stage().text_box.is_revealing());
}

TEST(ScriptResults, NothingIsSaidBeforeANewMapCanBeSeen) {
    Sign sign(
        "    special 48\n    warp 1/1 2 2\n    opentext\n    say\n        Here we are!\n    "
        "more\n");
    PlayedWorld game(sign, HERE, {1, 1});
    game.turn(Button::UP);
    game.press(Button::A);
    // The box opens while the new map is still fading in, so this stops within the fade. Sixty
    // frames are the limit in case it never opens.
    for (int frame = 0; frame < 60 && !game.stage().text_box.visible; ++frame) {
        game.frames(1);
    }
    ASSERT_TRUE(game.stage().script_fade.running()) << "the map appears";
    // The frames left are the measure of progress: they must stand still as long as the fade runs,
    // and fall once it is over.
    const int unsaid = game.stage().text_box.frames_left();
    while (game.stage().script_fade.running()) {
        EXPECT_EQ(game.stage().text_box.frames_left(), unsaid);
        game.frames(1);
    }
    game.frames(20);
    EXPECT_LT(game.stage().text_box.frames_left(), unsaid);
}

TEST(ScriptResults, ABattleIsFoughtToItsOwnSong) {
    // The reload comes first because it deals with the song of the map, which must not win over
    // that of the battle started right after it.
    Sign sign("    reloadmapafterbattle\n    loadwildmon 25 5\n    startbattle\n");
    PlayedWorld game(sign, HERE, {1, 1});
    game.turn(Button::UP);
    game.press(Button::A);
    ASSERT_TRUE(game.stage().fight.transition);
    EXPECT_EQ(game.ear.music.kind, SoundKind::BATTLE_MUSIC);
}

TEST(ScriptResults, WhoCanSendNobodyOutHasLostTheStorysFight) {
    // GOES_ON means the script runs past the fight, STOPS that it ends there on the same map, and
    // WAKES_UP that it ends with the player on another map.
    enum End { GOES_ON, STOPS, WAKES_UP };
    struct Case {
        const char* what;
        std::string lines;
        bool eggs; ///< otherwise all have fainted
        End end;
    };
    const std::string rival = "    loadtrainer 9 1\n", wild = "    loadwildmon 25 5\n";
    // Going on takes the loadvar line. Without it a trainer's fight ends in waking up elsewhere,
    // with eggs or fainted creatures alike, and a wild one just stops the script.
    const Case cases[] = {
        {"he may lose", rival + "    loadvar 3 1\n", true, GOES_ON},
        {"he may not", rival, false, WAKES_UP},
        {"nor with eggs", rival, true, WAKES_UP},
        {"somebody wild", wild, true, STOPS},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Sign sign(c.lines + "    startbattle\n    setevent 700\n",
                  TestGameBuilder::on_country("quenloe"));
        const auto save =
            std::make_shared<Gen2SaveData>(*create_development_save(sign.data(), 0, Gen2Rules()));
        // The party is what the cases need from this save. Its stored world is dropped before
        // PlayedWorld starts on HERE.
        save->world.reset();
        for (Gen2SaveMon& mon : save->party) {
            // Eggs get 0 hp as well, so no case has anybody who could be sent out.
            mon.hp = 0;
            mon.is_egg = c.eggs;
        }
        PlayedWorld game(sign, HERE, {1, 1}, save);
        game.turn(Button::UP);
        game.press(Button::A);
        ASSERT_TRUE(game.stage().fight.transition);
        for (int presses = 0; presses < 100; ++presses) { // also long after that
            game.frames(20);
            game.press(Button::B);
        }
        EXPECT_FALSE(script_busy(game.world()) || game.stage().text_box.visible);
        EXPECT_EQ(game.world().state->is_event_flag_active(700), c.end == GOES_ON);
        EXPECT_EQ(game.world().map->id() != HERE, c.end == WAKES_UP);
        // Waking up heals the fainted but does not make an egg fit to fight. That leaves the
        // second case as the one with a fit creature at the end.
        EXPECT_EQ(party_has_fit_mon(*save), c.end == WAKES_UP && !c.eggs);
    }
}

TEST(ScriptResults, AFightWhereTheHelplessWakeUpLetsThemGo) {
    Sign sign("", TestGameBuilder::on_country("quenloe"));
    const auto fight =
        add_scripts(sign.cartridge(), "script fight\n    loadtrainer 9 1\n    startbattle\n", 21);
    const auto save = std::make_shared<Gen2SaveData>();
    PlayedWorld game(sign, HERE, {1, 1}, save);
    // The first fight costs money, the second comes without a step in between and costs nothing,
    // and the third follows one step and costs money again. The order matters because all three
    // share one world.
    for (const bool walks : {false, false, true}) {
        const int money = 3000;
        // The purse is filled up again each round, so a loss is measured against 3000 and not
        // against what the last round left.
        game.world().state->apply_changes({.money = {{WorldValues::YOUR_MONEY, money}}});
        // Read before the script runs, because the fight itself may record where the player was
        // helpless.
        const bool first = !game.stage().fight.helpless_at;
        if (walks) {
            count_step(*game.world().state);
        }
        // The script is run directly, not from a sign, since the player may have woken up
        // somewhere else after the first round.
        show_script_results(game.stage(),
                            run_script(game.world(), {.bank = 21, .script = fight.at("fight")}));
        for (int presses = 0; presses < 50; ++presses) {
            game.frames(20);
            game.press(Button::B);
        }
        EXPECT_FALSE(script_busy(game.world()) || game.stage().text_box.visible);
        EXPECT_EQ(game.world().state->money() < money, first || walks);
    }
}

TEST(ScriptResults, ASongOutlastsNoChangeOfMapAfterItsScript) {
    Sign sign("    dontrestartmapmusic\n");
    PlayedWorld game(sign, HERE, {1, 1});
    game.turn(Button::UP);
    game.press(Button::A);
    // The flag holds for the script that set it. If it stayed on, the next change of map would
    // keep the old song too.
    EXPECT_FALSE(game.stage().music_goes_on);
}

TEST(ScriptResults, WhoWasBeatenMayHaveASongOfHisOwn) {
    // The 7 repeats the music number that Sign gives its map, and the 20 the one in the playmusic
    // line below.
    constexpr int OF_THE_MAP = 7, OF_HIS_OWN = 20, OF_THE_RADIO = 18;
    struct Case {
        const char* lines;
        int before, song;
    };
    // A reload keeps whatever song was set before, be it 7 or the radio's 18. playmapmusic brings
    // back 7, and playmusic after dontrestartmapmusic leaves 20 playing.
    const Case cases[] = {
        {"    reloadmapafterbattle\n", OF_THE_MAP, OF_THE_MAP},
        {"    reloadmapafterbattle\n", OF_THE_RADIO, OF_THE_RADIO},
        {"    reloadmapafterbattle\n    playmapmusic\n", OF_THE_RADIO, OF_THE_MAP},
        {"    dontrestartmapmusic\n    reloadmapafterbattle\n    playmusic 20\n", OF_THE_MAP,
         OF_HIS_OWN},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.lines);
        Sign sign("    loadwildmon 25 5\n    startbattle\n" + std::string(c.lines));
        PlayedWorld game(sign, HERE, {1, 1});
        // Set before the sign is read, so the battle starts with this as the song to come back to.
        game.world().state->set(&WorldValues::map_music, c.before);
        game.turn(Button::UP);
        game.press(Button::A);
        // The fight is not played out: its transition is dropped and a victory made by hand is
        // passed to end_battle, which lets the script go on.
        game.stage().fight.transition.reset();
        FoughtBattle won;
        won.report.ok = true;
        won.report.outcome = BattleOutcome::WON;
        // The wish is copied from the order of this fight while the stage still holds it.
        won.report.wish = game.stage().fight.order.wish;
        end_battle(game.stage(), std::move(won));
        EXPECT_EQ(game.ear.music.index, c.song);
    }
}

TEST(ScriptResults, ARoadForRidersHasTheBicyclesSong) {
    constexpr int BICYCLE = 19;
    Sign road("    end\n");
    PlayedWorld game(road, HERE, {1, 1});
    // The flag is set after the world has started on foot, so it is the following frames that must
    // put the player on the bicycle and change the song from the map's 7 to 19.
    game.world().state->set_engine_flag(ENGINE_ALWAYS_ON_BIKE);
    game.frames(4);
    EXPECT_EQ(game.world().player.mode, MovementMode::BIKE);
    EXPECT_EQ(game.ear.music.index, BICYCLE);
}

} // namespace
} // namespace tavrel
