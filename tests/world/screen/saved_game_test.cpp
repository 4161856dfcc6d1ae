/*
 * Saves games, takes them up again and compares what was written with what was played. SavedGame
 * keeps its save in memory and opens a new screen on it; WrittenRun has a store on disk as well,
 * and a script whose last act is to set event 700. That event divides a script into before and
 * after, so a test can read the file after each press and ask whether a gift, a catch or a loss is
 * in it at the right time. Between the two stand a closing question and a battery save that goes
 * to the game and back. The clock is set by hand, so time away is exact.
 */
#include <gtest/gtest.h>

#include <random>

#include "cartridge_kit/imported_cartridge.h"
#include "game/battle/screen/battle_screen.h"
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/save/battery/sram_adapter.h"
#include "game/save/new_game.h"
#include "game/save/save_battle_adapter.h"
#include "game/save/save_storage.h"
#include "game/save/save_store.h"
#include "game/world/hosts/capture.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/overworld/people/script_objects.h"
#include "game/world/screen/battles/battle_door.h"
#include "game/world/screen/battles/battle_end.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/player/reset_question.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_building.h"
#include "game/world/screen/world_saving.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/script_result.h"
#include "game/world/state/world_state.h"
#include "test_game/test_game.h"
#include "test_game/test_scripts.h"
#include "tests/save/battery_file.h"
#include "tests/world/screen/played_world.h"

namespace tavrel {
namespace {

constexpr MapId PARK{1, 1};

/// A game that is put away and taken up again, by the host's clock.
struct SavedGame : SmallWorld {
    explicit SavedGame(const Record& events = {}) {
        map(PARK, {"....", "....", "....", "...."}, {{"events", events}});
        services.clock.set(1'700'000'000);
    }

    /// Goes on with it, or begins.
    WorldStage& open() {
        // The old screen is taken down first, so that two worlds never share the save.
        screen = nullptr;
        BuiltWorld built =
            build_world(services.services,
                        {std::shared_ptr<const GameData>(std::shared_ptr<void>(), &data()), save},
                        {.map = PARK, .cell = {1, 1}, .seed = 7});
        screen = std::make_unique<Gen2WorldScreen>(std::move(built.stage));
        return screen->stage();
    }
    // One frame for each second: the clock moves first, so that the frame sees the new time.
    void play(int seconds) {
        for (; seconds > 0; --seconds) {
            services.clock.advance(1);
            screen->advance_frame();
        }
    }
    void put_away() { EXPECT_TRUE(save_world(screen->stage())); }

    TestServices services;
    std::shared_ptr<Gen2SaveData> save = std::make_shared<Gen2SaveData>();
    std::unique_ptr<Gen2WorldScreen> screen;
};

TEST(SavedGame, NoSecondIsLostOrInvented) {
    SavedGame game;
    game.open();
    constexpr int SESSIONS = 40, PLAYED = 100, AWAY = 45;
    for (int session = 0; session < SESSIONS; ++session) {
        game.play(PLAYED);
        game.put_away();
        game.services.clock.advance(AWAY);
        game.open();
    }
    game.play(1);
    // 40 * (100 + 45) + 1 = 5801 seconds, or 96 minutes and 41 seconds. A game begins at 6
    // o'clock, so it has to be 7:36 and 41 seconds. Sessions of odd length would show any second
    // that is rounded away, as 40 of them add up.
    const int seconds = SESSIONS * (PLAYED + AWAY) + 1;
    const WorldTime& time = game.screen->stage().world.time;
    EXPECT_EQ((time.hour - 6) * 60 + time.minute, seconds / 60);
    EXPECT_EQ(game.screen->stage().world.second, seconds % 60);
}

TEST(SavedGame, GoesOnAlikeUntilItIsSavedAgain) {
    SavedGame game;
    // Opens the game anew and draws twice from the chance of encounters. Nothing is saved here, so
    // calling it again begins from the same save.
    const auto chance = [&] {
        Random& random = game.open().encounter_random;
        return std::vector{random.draw(), random.draw()};
    };
    // Begins the game, which play() needs; the numbers are of no use.
    chance();
    game.play(10);
    game.put_away();
    const auto first = chance();
    EXPECT_EQ(chance(), first);
    game.play(1);
    game.put_away();
    // One more second and another save are enough to give other numbers.
    EXPECT_NE(chance(), first);
}

// One comes in the evening, the other has wandered off since.
TEST(SavedGame, NobodyStandsWhereThePlayerDoes) {
    // Both have the cell on which the player is saved. This one has no hours, the other is there
    // from 20 to 23.
    const Record somebody{{"sprite", 1}, {"x", 1}, {"y", 1}, {"script", 1}};
    Record late = somebody;
    late["hour_1"] = 20;
    late["hour_2"] = 23;
    SavedGame game({{"objects", List{somebody, late}}});
    game.open();
    game.put_away();
    // Moves the saved hour into the evening, so that both would be due when the game is opened.
    game.save->world->world_hour = 20;
    Overworld& world = game.open().world;
    EXPECT_FALSE(object_at(world, {1, 1}));
    // An hour of play passes, in which the objects are looked at again as time goes on. None may
    // appear under the player.
    game.play(3600);
    EXPECT_FALSE(object_at(world, {1, 1})) << "until the map is entered again";
    show_object(world, PARK, 1, true);
    set_object_time(world, world.object_hour, world.object_time_of_day);
    EXPECT_TRUE(object_at(world, {1, 1})) << "or a script has him come";

    // Opens the last save again, so what the script did above is gone. The player is then moved
    // off the cell and saved elsewhere.
    game.open();
    game.screen->stage().world.player.cell = {2, 2};
    game.put_away();
    EXPECT_TRUE(object_at(game.open().world, {1, 1})) << "who only made room is back";
}

TEST(SavedGame, WhoLeavesIsAskedOnlyIfSomethingWouldBeLost) {
    const TestGame game(imported_cartridge("quenloe"));
    TestServices services;
    Gen2SaveStore store(services.folder.path() / "slots", services.clock, services.log);
    auto save = std::make_shared<Gen2SaveData>(*create_development_save(*game, 0, Gen2Rules()));
    // Written before the world is built, so the file and the game agree at first and nothing would
    // be lost.
    ASSERT_TRUE(store.save(*save, *game));
    BuiltWorld built = build_world(
        services.services,
        {std::shared_ptr<const GameData>(std::shared_ptr<void>(), &*game), save, &store}, {});
    Gen2WorldScreen screen(std::move(built.stage));
    WorldStage& stage = screen.stage();
    const auto press = [&](Button button) {
        screen.handle_button(button);
        for (int frame = 0; frame < 200; ++frame) {
            services.clock.advance(1);
            screen.advance_frame();
            services.deferred.run();
        }
    };
    int closed = 0;
    // Returns whether a question has come up. False means that one may leave at once; the function
    // passed in is called after a YES.
    const auto asks = [&] { return ask_before_closing(stage, [&closed] { ++closed; }); };
    EXPECT_FALSE(asks());
    press(Button::START);
    press(Button::B);
    EXPECT_FALSE(asks()) << "he has only looked";

    // One flag is the smallest change to the world that the file does not have.
    stage.world.state->set_event_flag(700);
    ASSERT_TRUE(asks());
    press(Button::NONE);
    press(Button::A); // reads on
    press(Button::A);
    EXPECT_EQ(closed, 0) << "it starts on NO";
    ASSERT_TRUE(ask_before_reset(stage));
    ASSERT_TRUE(asks()) << "that question gives way";
    press(Button::NONE);
    press(Button::A);
    press(Button::UP);
    // Asking again must not begin the question anew. The cursor stands on YES by now, so one A is
    // enough; in a fresh question it would just read on.
    ASSERT_TRUE(asks()) << "whoever insists finds it as it stands";
    press(Button::A);
    EXPECT_EQ(closed, 1);

    ASSERT_TRUE(save_world(stage));
    EXPECT_FALSE(asks());
    // A change to the party counts like one to the world, though no flag has been set.
    ++stage.save()->party[0].hp;
    EXPECT_TRUE(asks());

    ASSERT_TRUE(save_world(stage));
    EXPECT_FALSE(asks());
    start_battle(stage, {.wish = {.species = 25, .level = 5}});
    EXPECT_TRUE(asks()) << "nothing else has changed yet";
}

/// A battery save full of odd records, played in the country for a while.
TEST(SavedGame, WhatACartridgeHasSavedIsPlayedOnAndGoesBack) {
    constexpr int BOX = 0x30C0, PARTY = 0x2F2C, PUP = 1;
    const TestGame game(imported_cartridge("tarsel"));
    EditionFacts facts;
    facts.add("tarsel", {{"sha1", game->sha1()}});
    // The battery file numbers its creatures in its own way, so the species is turned into that
    // number before it is written.
    const int index = game->creatures().species(PUP).index;
    // This generator gives the same numbers everywhere, and the remainder is taken by hand because
    // the library's distributions may differ. It runs on from round to round, so the rounds
    // differ, yet a failing one can be repeated.
    std::mt19937 random(5);
    for (int round = 0; round < 8; ++round) {
        SCOPED_TRACE(round);
        BatteryFile file;
        // Fills 3979 bytes with noise. The values below are set afterwards, so they win over it,
        // and the file is sealed when the last of them is in.
        for (int at = 0x2598; at < 0x3523; ++at) {
            file.set(at, {static_cast<int>(random() % 256)});
        }
        file.set_name(0x2598, "MIRA");
        file.set(0x260A, {0}); // the first town
        file.set(0x260D, {14, 9});
        file.set(0x284C, {0x80});
        file.set(PARTY, {2, index});
        file.set(PARTY + 8, {index});
        file.set(BOX, {3, index});
        file.seal_gen1();
        const auto imported = Gen2SramAdapter::import_bytes(facts, *game, 0, file.bytes);
        ASSERT_TRUE(imported) << imported.message;

        TestServices services;
        Gen2SaveStore store(services.folder.path() / "slots", services.clock, services.log);
        const auto save = std::make_shared<Gen2SaveData>(imported.save);
        BuiltWorld built = build_world(
            services.services,
            {std::shared_ptr<const GameData>(std::shared_ptr<void>(), &*game), save, &store}, {});
        ASSERT_TRUE(built) << built.message;
        Gen2WorldScreen screen(std::move(built.stage));
        for (int frame = 0; frame < 600; ++frame) {
            // A random button every ten frames, 60 in a round.
            if (frame % 10 == 0) {
                constexpr Button KEYS[] = {Button::UP, Button::DOWN, Button::LEFT, Button::RIGHT,
                                           Button::A,  Button::B,    Button::START};
                screen.handle_button(KEYS[random() % std::size(KEYS)]);
            }
            screen.advance_frame();
            services.deferred.run();
        }
        ASSERT_TRUE(save_world(screen.stage()));
        // Exports what the store has written and not what is in memory, on top of the original
        // bytes. What the game does not know is thus carried over.
        const auto exported = Gen2SramAdapter::export_bytes(
            facts, *game, *store.load_result(0, *game).save, file.bytes);
        ASSERT_TRUE(exported) << exported.message;
        int changed = 0;
        for (std::size_t at = 0; at < file.bytes.size(); ++at) {
            changed += exported.raw[at] != file.bytes[at];
        }
        // Fewer than 600 bytes may change, against 3979 of noise. A loss of whole records on the
        // way would go far beyond that.
        EXPECT_LT(changed, 600) << "all else is as the cartridge left it";
        // The result has to be readable again, or the cartridge would get a save that it refuses.
        const auto back = Gen2SramAdapter::import_bytes(facts, *game, 0, exported.raw);
        ASSERT_TRUE(back) << back.message;
    }
}

/// A run with one catch per area, which is written by itself, and a script that ends with event
/// 700.
struct WrittenRun {
    // Gives the player two members, the second a copy of the first with another name. The save is
    // stored before the world is built, so written() has something to read even if the game writes
    // nothing.
    explicit WrittenRun(const std::string& lines) {
        TestGameBuilder cartridge = TestGameBuilder::on_country();
        script = add_scripts(cartridge, "script tale\n" + lines + "    setevent 700\n    bye\n")
                     .at("tale");
        game.emplace(cartridge.build());
        save = std::make_shared<Gen2SaveData>(*create_development_save(**game, 0, Gen2Rules()));
        save->run_rules = std::make_shared<Gen2Rules>();
        save->run_rules->set_challenge(Gen2Rules::CHALLENGE_BRENNOCK);
        save->party.resize(2, save->party.at(0));
        save->party[1].nickname = "TWO";
        EXPECT_TRUE(store.save(*save, **game));
        BuiltWorld built = build_world(
            services.services,
            {std::shared_ptr<const GameData>(std::shared_ptr<void>(), &**game), save, &store}, {});
        screen = std::make_unique<Gen2WorldScreen>(std::move(built.stage));
    }
    WorldStage& stage() { return screen->stage(); }
    // Runs up to the first stop and hands over what is to be shown. A test that ends a battle by
    // itself calls this without showing it.
    ScriptResults begin() {
        return run_script(stage().world, {.bank = SCRIPT_BANK, .script = script});
    }

    /// Runs the script with presses of A, to its end.
    void play(const std::function<void()>& after_press) {
        show_script_results(stage(), begin());
        finish(after_press);
    }
    // Presses A until the script is over and calls after_press each time. An ASSERT in that
    // function leaves the function alone, not the test, and the presses go on.
    void finish(const std::function<void()>& after_press = [] {}) {
        for (int presses = 0; presses < 200 && script_busy(stage().world); ++presses) {
            press(Button::A);
            after_press();
        }
        EXPECT_FALSE(script_busy(stage().world));
    }

    void press(Button button) {
        screen->handle_button(button);
        for (int frame = 0; frame < 20; ++frame) {
            screen->advance_frame();
            services.deferred.run();
        }
    }

    // Reads slot 0 from the disk each time, so it shows what would be left if the player stopped
    // right now.
    Gen2SaveData written() { return *store.load_result(0, **game).save; }
    static bool ended(const Gen2SaveData& save) {
        return save.world && save.world->world_state.is_event_flag_active(700);
    }

    // The order matters: the store needs the folder of the services, and the screen, which uses
    // all of these, comes last and is destroyed first.
    TestServices services;
    Gen2SaveStore store{services.folder.path() / "slots", services.clock, services.log};
    int script = 0;
    std::optional<TestGame> game;
    std::shared_ptr<Gen2SaveData> save;
    std::unique_ptr<Gen2WorldScreen> screen;
};

// Whoever stops in between must not get it twice.
TEST(SavedGame, AGiftIsWrittenWithWhatTheGiverRemembersOfIt) {
    WrittenRun run("    greet\n    givevell 25 5 0\n    say\n        Take care of it!\n");
    run.play([&run] {
        const Gen2SaveData written = run.written();
        // The gift may be in memory long before. On the disk the third member and event 700 have
        // to arrive together, whichever press it is.
        ASSERT_EQ(written.party.size() > 2, WrittenRun::ended(written));
    });
    EXPECT_EQ(run.written().party.size(), 3U);
}

TEST(SavedGame, WhoeverUsesThePCAfterAGiftHasItWrittenWithThat) {
    WrittenRun run("    greet\n    givevell 25 5 0\n    say\n        Use my PC!\n");
    // Puts the first of the party into a box through the storage, with the running world to be
    // written along.
    const auto put_away = [&run] {
        return Gen2SaveStorage::deposit_party_to_box(
            {*run.save, **run.game, &run.store, host_of(run.stage()).saved}, 0);
    };
    // With no script running, the change goes to the disk at once. It leaves one in the party and
    // one in the box.
    EXPECT_TRUE(put_away().persisted) << "nothing was given yet";
    bool done = false;
    run.play([&] {
        // The party is back at two once the gift has come. The exchange is reached only then, so
        // done turns true at the first such press and the deposit is made once.
        if (run.save->party.size() == 2 && !std::exchange(done, true)) {
            EXPECT_FALSE(put_away().persisted);
        }
        const Gen2SaveData written = run.written();
        // The second deposit waits with the gift: the box on the disk has one until the script has
        // ended and two from then on.
        ASSERT_EQ(written.boxes[0].mons.size() == 2, WrittenRun::ended(written));
    });
    EXPECT_TRUE(done);

    // A write is put off here and the move asks for one at once. It has to report success only
    // because it does not wait for the later one.
    ASSERT_TRUE(run.store.update_later(*run.save, **run.game));
    EXPECT_TRUE(Gen2SaveStorage::move_mon({.save = *run.save,
                                           .data = **run.game,
                                           .store = &run.store,
                                           .world = host_of(run.stage()).saved,
                                           .at_once = true},
                                          1, 0, 1, 1)
                    .persisted)
        << "the player reads that it is saved";
}

TEST(SavedGame, AFightAmidAScriptWritesNothingButTheAreasOnlyCatch) {
    constexpr int GIFT = 25, WILD = 16, CROWN_BALL = 1;
    WrittenRun run(
        "    greet\n    givevell 25 5 0\n    loadwildmon 16 5\n    startbattle\n    greet\n    "
        "say\n"
        "        Well fought!\n");
    run.stage().world.state->apply_changes({.items = {{CROWN_BALL, 1}}});
    // Puts the ball on the disk before the script begins, so that its use can be told from a gift.
    ASSERT_TRUE(save_world(run.stage()));
    const auto owned = [](const Gen2SaveData& save, int species) {
        return std::ranges::count(save.party, species, &Gen2SaveMon::species);
    };
    bool thrown = false, waited = false;
    run.play([&] {
        const Gen2SaveData written = run.written();
        // The count of the gift is 0 or 1 and is compared with the end of the script as a yes or
        // no.
        ASSERT_EQ(owned(written, GIFT), WrittenRun::ended(written));
        // The catch must be on the disk as soon as it is in memory, whereas the gift from the same
        // script still waits.
        ASSERT_EQ(owned(written, WILD), owned(*run.save, WILD));
        const auto& areas = written.brennock.areas;
        // Notes that the catch of the area was seen on the disk before the script had ended.
        // Without it the test would pass even if everything were written at the end.
        waited |= !WrittenRun::ended(written) && areas.size() == 1 && areas.begin()->second.caught;
        const auto* battle =
            dynamic_cast<const Gen2BattleScreen*>(run.stage().overlays.host(OverlaySlot::BATTLE));
        // The battle waits without a text when its menu is up. The ball is thrown there once: down
        // to the pack, in, over to the balls, and A.
        if (battle && battle->waits() && join_texts(battle->text_lines(), "").empty() &&
            !std::exchange(thrown, true)) {
            for (const Button button : {Button::DOWN, Button::A, Button::RIGHT, Button::A}) {
                run.press(button);
            }
        }
    });
    EXPECT_TRUE(waited);
    EXPECT_EQ(owned(run.written(), WILD), 1);
}

TEST(SavedGame, WhoWaitedOutsideTheContestComesBackOnTheDiskToo) {
    WrittenRun run("    special 23\n    greet\n    say\n        Welcome back!\n");
    run.save->contest_stashed_party = {run.save->party[1]};
    run.save->party.resize(1);
    ASSERT_TRUE(save_world(run.stage()));
    run.play([&run] {
        const Gen2SaveData written = run.written();
        ASSERT_EQ(written.party.size() == 2, WrittenRun::ended(written));
        // Moving from the waiting party to the real one has to be one write. A sum of 1 would mean
        // somebody is gone, and 3 that he is there twice.
        ASSERT_EQ(written.party.size() + written.contest_stashed_party.size(), 2U);
    });
    EXPECT_EQ(run.written().party.size(), 2U);
}

TEST(SavedGame, AGiftThatCannotBeGivenIsAskedForOnce) {
    // Level 120 cannot be given. If the gift were tried again after each press, the script would
    // still be busy after 200 of them and finish() would complain.
    WrittenRun run("    givevell 25 120 0\n");
    run.play([] {});
    EXPECT_EQ(run.save->party.size(), 2U);
}

TEST(SavedGame, AScriptCountsThePartyThatItHasChanged) {
    struct Case {
        const char* what;
        std::string lines;
        int members; ///< of two at first
    };
    const Case cases[] = {
        {"a gift", "    givevell 25 5 0\n", 3},
        {"one stays behind", "    special 22\n    playsound 1\n", 1},
        {"a catch", "    loadwildmon 25 5\n    startbattle\n", 3},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // Builds a check into the script itself: event 701 is set only if the count that the
        // script reads is the expected one.
        WrittenRun run(c.lines + "    readvar 1\n    if value is " + std::to_string(c.members) +
                       "\n        setevent 701\n");
        show_script_results(run.stage(), run.begin());
        // The case with a battle is ended by hand: the transition into it is dropped, a third
        // member is added as the catch, and the outcome is reported. The script then goes on and
        // counts.
        if (battle_under_way(run.stage())) {
            run.stage().fight.transition.reset();
            run.save->party.push_back(run.save->party[1]);
            FoughtBattle caught;
            caught.report.outcome = BattleOutcome::CAUGHT;
            end_battle(run.stage(), std::move(caught));
        }
        run.finish();
        EXPECT_TRUE(run.stage().world.state->is_event_flag_active(701));
    }
}

// What belongs to a gift that is had for good stays with it; all else goes back.
TEST(SavedGame, AScriptThatFailsKeepsItsGiftsWhole) {
    struct Case {
        const char* what;
        std::string lines;
        std::size_t members; ///< of two at first
        bool remembered;
    };
    // The first case ends with 2 + 1 = 3 members. The first gift and event 701 stay; the switch
    // for wild encounters, the second gift and event 702 belong together and go back.
    const Case cases[] = {
        {"at once after a gift, and with another before",
         "givevell 25 5 0\n    pause 1\n    setevent 701\n    wildoff\n    givevell 25 5 0\n"
         "    setevent 702\n",
         3, true},
        {"after the gift's map is built anew", "givevell 25 5 0\n    reloadmap\n    setevent 701\n",
         3, false},
        {"after another player's gift", "givevell 25 5 0\n    setevent 701\n    special 18\n", 3,
         true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // The menu added at the end is what the script fails at, so event 700 is not reached.
        WrittenRun run("    " + c.lines + "    verticalmenu\n");
        const Gen2WorldState& state = *run.stage().world.state;
        run.stage().world.state->mystery_gift.item = 19;
        run.play([] {});
        EXPECT_EQ(run.save->party.size(), c.members);
        // The world's own party has to be put back along with the save's, or the two would
        // disagree.
        EXPECT_EQ(run.stage().world.party->count(), std::ssize(run.save->party));
        EXPECT_EQ(state.is_event_flag_active(701), c.remembered);
        EXPECT_FALSE(state.is_event_flag_active(702)) << "what follows a gift that goes back";
        EXPECT_FALSE(state.values().wild_encounters_off);
        // The item is either in the pack or still waiting as a gift. Both would double it, neither
        // would lose it.
        EXPECT_NE(state.item_quantity(19) > 0, state.mystery_gift.item > 0);
    }
}

TEST(SavedGame, WhoIsLostInAScriptsBattleStaysLostIfThePlayerLeavesBeforeItsEnd) {
    for (const BattleOutcome outcome : {BattleOutcome::WON, BattleOutcome::LOST}) {
        WrittenRun run(
            "    loadwildmon 25 5\n    startbattle\n    greet\n    say\n        Well fought!\n");
        Gen2SaveMon& first = run.save->party[0];
        // Renames along with the species, as an evolution does to one without a nickname of his
        // own.
        const auto become = [&](int species) {
            first.species = species;
            first.nickname = (*run.game)->creatures().species(species).name;
        };
        become(first.species);
        ASSERT_TRUE(save_world(run.stage()));
        run.begin();
        // The disk still has the old species and name. Whoever is lost must be found there though
        // both have changed.
        become(first.species + 1); // he has evolved after a battle before
        const bool lost = outcome == BattleOutcome::LOST;
        run.save->party[0].hp = 0;
        // If the battle is lost the second falls too. The braces turn his points into an int, so
        // that both branches have one type.
        run.save->party[1].hp = lost ? 0 : int{run.save->party[1].hp};
        run.save->party[0].level = 40;
        FoughtBattle fought;
        fought.report.outcome = outcome;
        fought.report.evolvable = {0};
        // The first member is no longer touched through the reference after this, as the fallen
        // may be taken out of the party.
        end_battle(run.stage(), std::move(fought));
        EXPECT_FALSE(run.stage().overlays.is_open(OverlaySlot::EVOLUTION)) << "nor does he evolve";
        ASSERT_TRUE(script_busy(run.stage().world));
        const Gen2SaveData written = run.written();
        EXPECT_FALSE(WrittenRun::ended(written));
        // The losses are on the disk although the script has not ended: one of two after a
        // victory, both after a defeat, and then the run is over.
        EXPECT_EQ(written.party.size(), lost ? 0U : 1U);
        EXPECT_EQ(written.brennock.graveyard.size(), lost ? 2U : 1U);
        EXPECT_EQ(written.brennock.run_over(), lost);
    }
}

TEST(SavedGame, WhoIsLostInAScriptsBattleTakesNobodyAlikeAlong) {
    constexpr int PUP = 1, HEDGE = 2, KIT = 4, KILN = 5;
    struct Member {
        int species, exp, move = 1;
    };
    struct Case {
        const char* what;
        std::array<Member, 2> saved, now; ///< the first of today's has fallen
    };
    // In each case just one pairing of saved and present members fits, as experience does not
    // fall. For two of a kind, 510 might have grown from 500 or 90, but 100 only from 90, so the
    // fallen one is the 500. In the second case 600 can only come from 500, even though the
    // species has changed since.
    const Case cases[] = {
        {"another evolves after the fight",
         {{{KIT, 500}, {PUP, 500}}},
         {{{KIT, 500}, {HEDGE, 900}}}},
        {"another becomes what he is",
         {{{HEDGE, 900}, {PUP, 500}}},
         {{{HEDGE, 900}, {HEDGE, 600}}}},
        {"both had evolved", {{{PUP, 500}, {KIT, 500}}}, {{{HEDGE, 900}, {KILN, 900}}}},
        {"one of two of a kind", {{{PUP, 500}, {PUP, 90}}}, {{{PUP, 510}, {PUP, 100}}}},
        {"only their moves differ",
         {{{PUP, 500, 1}, {PUP, 500, 2}}},
         {{{PUP, 500, 1}, {PUP, 600, 2}}}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        WrittenRun run("    loadwildmon 25 5\n    startbattle\n    greet\n");
        // The level is worked out from the experience, so that the two do not contradict each
        // other.
        const auto become = [&run](const std::array<Member, 2>& members) {
            for (std::size_t place = 0; place < members.size(); ++place) {
                Gen2SaveMon& mon = run.save->party[place];
                mon.species = members[place].species;
                mon.nickname = (*run.game)->creatures().species(mon.species).name;
                mon.exp = members[place].exp;
                mon.moves[0] = members[place].move;
                mon.level = Gen2Experience::level_for_exp(Gen2Experience::GROWTH_MEDIUM_FAST,
                                                          members[place].exp);
            }
        };
        become(c.saved);
        ASSERT_TRUE(save_world(run.stage()));
        // Copied before the members change. The survivor has to stay on the disk as he was saved,
        // without what he has gained since.
        const Gen2SaveMon living = run.save->party[1];
        run.begin();
        become(c.now);
        run.save->party[0].hp = 0;
        // The second telling must find that the fallen one is buried already and not take the
        // survivor in his place.
        for (int told = 0; told < 2; ++told) { // once in the fight, and once at its end
            bury_in_written_game(run.stage(), run.save->party);
            const Gen2SaveData written = run.written();
            ASSERT_EQ(written.party.size(), 1U);
            EXPECT_EQ(written.party[0], living);
            EXPECT_EQ(written.brennock.graveyard.size(), 1U);
        }
    }
}

TEST(SavedGame, WhoHasOnlyEggsWithHimLosesNoRun) {
    WrittenRun run("    loadtrainer 9 1\n    startbattle\n");
    // Eggs without hit points cannot fight, but none of them has fallen. A party like this is not
    // a lost one.
    for (Gen2SaveMon& mon : run.save->party) {
        mon.is_egg = true;
        mon.hp = 0;
    }
    ASSERT_TRUE(save_world(run.stage()));
    run.play([] {});
    EXPECT_FALSE(run.written().brennock.run_over());
}

} // namespace
} // namespace tavrel
