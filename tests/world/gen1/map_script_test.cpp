/*
 * Plays the scripts that belong to a map and checks both what is said and what is left behind. The
 * fixture has two maps, here and house, whose scripts, texts and warps are filled in before the
 * first one is opened. From then on look_around lets the map's own script have its turn, talk
 * addresses whoever is in front of the player, and run plays a script given on the spot; each
 * returns its transcript. Load scripts run on the way into a map, and whatever in them has to be
 * seen or heard waits for the first look. Lifts, trainers, led walks and the safari are tested on
 * the same footing.
 */
#include "game/world/gen1/map_script.h"

#include <gtest/gtest.h>

#include "game/data/records/gen2_world_map.h"
#include "game/gen1/layout/facilities.h"
#include "game/gen1/layout/script/memory.h"
#include "game/world/gen1/companion/gen1_zumbrel.h"
#include "game/world/overworld/events/script_waits.h"
#include "game/world/overworld/ground/blocks.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/maps/gen1_travel.h"
#include "game/world/overworld/maps/map_reload.h"
#include "game/world/overworld/maps/warps.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/script/script_result.h"
#include "game/world/state/world_snapshot.h"
#include "tests/world/gen1/played_script.h"

namespace tavrel {
namespace {

constexpr int BYTE = 7;

/// A script with one state: when the player stands in column 4 he is sent back.
void write_guard(TestMap& map) {
    // The table picks the state by the value of byte 7. State 0 ends by writing 1 there, and no
    // state has that id, so the guard speaks only once.
    map.scripts.entry = boost::json::parse(R"([{"op": "map_script_table", "byte": 7}])").as_array();
    // Axis 1 is the column: at {3, 4} the row is already 4 and the test does not hold, at {4, 4}
    // it does. Direction 2 is left, so two steps lead from {4, 4} to {2, 4}.
    map.scripts.states = boost::json::parse(R"([{"id": 0, "nodes": [
        {"op": "player_coord", "axis": 1, "value": 4, "test": "exactly", "else": [], "then": [
            {"op": "text", "text": "Stop!"},
            {"op": "walk", "moves": [{"direction": 2, "steps": 2}]},
            {"op": "set_map_script", "byte": 7, "value": 1}]}]}])")
                             .as_array();
}

TEST(Gen1MapScript, LooksAgainAfterEachStepInItsState) {
    PlayedScript play;
    write_guard(play.here);
    play.open({3, 4});
    EXPECT_EQ(play.look_around(), "");
    play.world().player.cell = {4, 4};
    EXPECT_EQ(play.look_around(), "Stop!");
    // The cell is the goal of the walk at once, while the movement is still being shown. Code that
    // needs to know whether he has arrived must ask for the movement, not the cell.
    EXPECT_EQ(play.world().player.cell, (Cell{2, 4}));
    EXPECT_TRUE(player_movement_running(play.world())) << "he is seen walking there";
    play.world().player.cell = {4, 4};
    EXPECT_EQ(play.look_around(), "") << "the script is in another state";
}

TEST(Gen1MapScript, WhatFollowsAQuestionKnowsItsAnswer) {
    // A text of the map asks; the state that says it, and what stands behind the states, look at
    // what came of it.
    PlayedScript play;
    // A choice with "answered" asks nothing itself and goes by the last answer given. That is why
    // the transcripts have a single question mark, behind "Well".
    play.here.scripts.entry = boost::json::parse(R"([{"op": "map_script_table", "byte": 7},
        {"op": "choice", "answered": true, "yes": [{"op": "text", "text": "Yes."}],
         "no": [{"op": "text", "text": "No."}]}])")
                                  .as_array();
    // The branch reads flag 9, which only the yes of the text sets. It must not be judged before
    // the question is answered, or the second look would still say "Stay."
    play.here.scripts.states = boost::json::parse(R"([{"id": 0, "nodes": [
        {"op": "map_text", "text": 1},
        {"op": "branch", "flag": 9, "then": [{"op": "text", "text": "Go."}],
         "else": [{"op": "text", "text": "Stay."}]}]}])")
                                   .as_array();
    play.text(1, R"({"script": [{"op": "text", "text": "Well"}, {"op": "choice",
                     "yes": [{"op": "flag", "flag": 9, "set": true}], "no": []}]})");
    play.open({3, 4});
    // No at first, then yes: the flag is clear in the first look and set in the second.
    play.choices = {1, 0};
    EXPECT_EQ(play.look_around(), "Well? / Stay. / No.");
    EXPECT_EQ(play.look_around(), "Well? / Go. / Yes.");
}

TEST(Gen1MapScript, SomebodyComesFromWhereHeStands) {
    PlayedScript play;
    play.text(1, R"({"text": "Hm."})");
    play.person({7, 7}, 1);
    // Objects count from zero, so this is object 1. The other person stands far off at {7, 7}, and
    // taking the wrong one would end in another cell.
    play.person({1, 4}, 1);
    play.open({3, 4});
    // The path is worked out from his cell {1, 4} to the player's {3, 4}: two steps to the right.
    play.run(R"([{"op": "object_path", "object": 1, "perspective": 1, "y_adjust": 0}])");
    EXPECT_EQ(play.world().objects[1].cell, (Cell{3, 4}));
    // There are no single moves, so only the fill counts: two steps in direction 3, from {3, 4} to
    // {5, 4}. He starts from where the path left him, not from his first cell.
    play.run(R"([{"op": "object_move", "object": 1, "moves": [],
                  "fill": {"direction": 3, "count": 2}}])");
    EXPECT_EQ(play.world().objects[1].cell, (Cell{5, 4}));
}

TEST(Gen1MapScript, AClerkServesByTheNumberOfHisText) {
    PlayedScript play;
    play.text(1, R"({"command": 254, "items": [4, 20]})");
    play.open({3, 4});
    // A text that is a command opens its counter instead of being shown, and the script goes on
    // when the counter closes.
    EXPECT_EQ(play.run(R"([{"op": "map_text", "text": 1}, {"op": "text", "text": "Bye."}])"),
              "mart / Bye.");
    play.answer = [](const RuntimeRequest& request, RuntimeAnswer&) {
        EXPECT_EQ(request.as<requests::Mart>()->items->size(), 2u);
    };
    // The same counter without a text of the map: the op carries the command and the goods itself,
    // and the request must hold both items.
    EXPECT_EQ(play.run(R"([{"op": "facility", "command": 254, "items": [4, 20]}])"), "mart");
}

// Enters the house at warp 1 in two ways, by a script's warp and by walking through the door. The
// load script must know the warp in both cases, so it has to be noted before the script runs,
// whoever started the move.
TEST(Gen1MapScript, ALoadScriptKnowsByWhichDoorThePlayerCame) {
    for (const bool led : {false, true}) {
        PlayedScript play;
        play.here.events.warps = {{.cell = {6, 6}, .destination = 1, .map = PlayedScript::HOUSE}};
        play.here.cells[6][6] = 'D';
        play.house.scripts.callbacks = {
            {.mask = Gen1Layout::MAP_LOAD_BOTH,
             .nodes = boost::json::parse(R"([{"op": "destination_warp", "warp": 1, "else": [],
                "then": [{"op": "replace_block", "x": 1, "y": 0, "block": 1,
                          "redraw": false}]}])")}};
        play.open({6, 6});
        if (led) {
            play.run(R"([{"op": "warp_to", "map": 37, "warp": 1}])");
        } else {
            ASSERT_TRUE(try_warp(play.world(), {6, 6}));
        }
        EXPECT_EQ(play.world().map->id(), PlayedScript::HOUSE);
        // The block is replaced only in the branch for warp 1, so this shows that the branch was
        // taken.
        EXPECT_EQ(block_at(play.world(), {1, 0}), 1) << led;
    }
}

// The two ops of the load script part ways: the block is changed during the warp, but the text
// cannot be shown yet and is kept for the first look. So "Welcome!" does not get into the
// transcript of the script that warped.
TEST(Gen1MapScript, ALoadScriptFurnishesTheMapBeforeItIsSeen) {
    PlayedScript play;
    play.house.scripts.callbacks = {
        {.mask = Gen1Layout::MAP_LOAD_BOTH,
         .nodes = boost::json::parse(R"([{"op": "replace_block", "x": 1, "y": 0, "block": 1,
                                          "redraw": false},
                                         {"op": "text", "text": "Welcome!"}])")}};
    play.open({6, 6});
    play.world().first.last_map = PlayedScript::HERE.number;
    EXPECT_EQ(play.run(R"([{"op": "warp_to", "map": 37, "warp": 1},
                           {"op": "text", "text": "There we are."}])"),
              "There we are.")
        << "the rest of a script goes on behind its warp";
    EXPECT_EQ(play.world().map->id(), PlayedScript::HOUSE);
    EXPECT_EQ(play.world().player.cell, (Cell{4, 3}));
    EXPECT_EQ(block_at(play.world(), {1, 0}), 1);
    EXPECT_EQ(play.look_around(), "Welcome!") << "what has to wait follows on the first look";
}

TEST(Gen1MapScript, SoundsAndTheCompanionWaitForThePictureOfTheMap) {
    PlayedScript play("ostrin");
    // The two flags are markers around the ops that have to wait. Flag 9 is set while the map
    // loads; from the sound onwards everything is held back, flag 10 included, so that the order
    // of the script is kept.
    play.house.scripts.callbacks = {
        {.mask = Gen1Layout::MAP_LOAD_BOTH,
         .nodes = boost::json::parse(R"([{"op": "flag", "flag": 9, "set": true},
                                         {"op": "sound", "what": "music", "index": 4},
                                         {"op": "zumbrel", "what": "following", "value": false},
                                         {"op": "flag", "flag": 10, "set": true}])")}};
    play.open({6, 6});
    play.world().companion = std::make_unique<Gen1Zumbrel>();
    play.run(R"([{"op": "warp_to", "map": 37, "warp": 0}])");
    EXPECT_TRUE(play.state().is_event_flag_active(9));
    EXPECT_FALSE(play.state().is_event_flag_active(10));
    // The first look at the map plays the rest: the sound comes out as a presentation, then the
    // companion stops following and flag 10 is set.
    const ScriptResults first = dispatch_sight_events(play.world());
    ASSERT_EQ(first.size(), 1u);
    EXPECT_TRUE(tells_of<events::Presentation>(first));
    EXPECT_FALSE(play.world().companion->following()) << "it was placed first";
    EXPECT_TRUE(play.state().is_event_flag_active(10));
}

TEST(Gen1MapScript, NobodyAnswersInTheMiddleOfAStep) {
    PlayedScript play;
    play.text(1, R"({"text": "Hello!"})");
    play.person({3, 3}, 1);
    play.open({3, 4});
    Gen2WorldObject& walker = play.world().objects[0];
    // Only begins the step; without ticks he stays in the middle of it, and talking to him gives
    // an empty transcript.
    walker.start_step(RIGHT, 2);
    EXPECT_EQ(play.talk(), "");
    // Runs until the step is over. The same talk from the same cell then gets its answer, so the
    // silence came from the step alone.
    while (walker.tick_step()) {
    }
    EXPECT_EQ(play.talk(), "Hello!");
}

TEST(Gen1MapScript, ALiftLeadsToTheChosenFloor) {
    PlayedScript play;
    play.country.cartridge()
        .item(84, {{"name", "1F"}})
        .item(85, {{"name", "2F"}})
        .manifest("special_text", Record{{"elevator", Record{{"which_floor", "Where to?"}}}});
    // Each floor names an item, whose name is the row of the list, and the warp and map the lift
    // then leads to.
    play.house.texts = {boost::json::parse(R"({"script": [{"op": "elevator", "floors": [
        {"floor": 84, "warp": 0, "map": 12}, {"floor": 85, "warp": 1, "map": 37}]}]})")};
    play.house.events.bg_events = {{.cell = {3, 1}, .text = 1}};
    play.open({6, 6});
    play.run(R"([{"op": "warp_to", "map": 37, "warp": 0}])");
    play.world().player.cell = {3, 2};
    play.answer = [](const RuntimeRequest& request, RuntimeAnswer& answer) {
        const auto& list = *request.as<requests::ScriptList>();
        EXPECT_EQ(list.rows, (std::vector<std::string>{"1F", "2F"}));
        EXPECT_EQ(list.text, "Where to?") << "it goes with the list";
        // Row 1 is the second floor, "2F", with warp 1 on map 37.
        answer.row = 1;
    };
    EXPECT_EQ(play.talk(), "gen1_list_menu");
    // Choosing a floor does not move the player. It changes where the exits lead, and this must
    // hold for each warp of the lift, whichever one he steps on.
    for (const WarpEvent& half : play.world().map->events.warps) {
        const WarpEvent out = play.world().gen1_scripts->warp_taken(play.world(), half);
        EXPECT_EQ(out.map, PlayedScript::HOUSE);
        EXPECT_EQ(out.destination, 1);
    }

    // The chosen floor has to outlast a save made inside the lift, so the world goes through its
    // record and is opened anew.
    const auto saved = Gen2WorldSnapshot::from_record(play.country.api().snapshot().to_record());
    const auto again = Gen2WorldAPI::open_snapshot(play.country.data(), saved);
    EXPECT_EQ(again->world().first.lift->map, PlayedScript::HOUSE.number);
    EXPECT_EQ(again->world().first.lift->warp, 1);
}

TEST(Gen1MapScript, WhatALoadScriptBuiltStandsAfterAWildBattle) {
    PlayedScript play;
    play.here.scripts.callbacks = {
        {.mask = Gen1Layout::MAP_LOAD_BOTH,
         .nodes = boost::json::parse(R"([{"op": "replace_block", "x": 1, "y": 0, "block": 1}])")}};
    play.open({6, 6});
    // Loading the map again would bring back its plain blocks, so the change of the load script
    // has to be there afterwards too. The block is checked after a look, so it does not matter
    // which of the two calls puts it in place.
    reload_current_map(play.world());
    play.look_around();
    EXPECT_EQ(block_at(play.world(), {1, 0}), 1);
}

TEST(Gen1MapScript, ALiftWithoutItsKeyLeadsBackToItsFloor) {
    PlayedScript play;
    // The elevator op stands in a branch for those who have item 74, and it never runs in this
    // test. No floor is chosen, so the exit must go by the way the player came in.
    play.house.texts = {boost::json::parse(R"({"script": [{"op": "has_item", "item": 74,
        "else": [], "then": [{"op": "elevator", "floors": []}]}]})")};
    play.open({6, 6});
    play.world().first.warped_from = {0, PlayedScript::HERE.number};
    play.run(R"([{"op": "warp_to", "map": 37, "warp": 0}])");
    // The warp's own target is map 99, neither of the two maps of the fixture. Getting the first
    // map back therefore proves that the target was replaced.
    const WarpEvent out =
        play.world().gen1_scripts->warp_taken(play.world(), {.destination = 0, .map = {0, 99}});
    EXPECT_EQ(out.map, PlayedScript::HERE);
}

TEST(Gen1MapScript, ATrainerFightsOnce) {
    PlayedScript play;
    play.country.cartridge().trainer(5, {{"name", "HIKER"}, {"encounter_music", 30}});
    // Flag 40 marks the trainer as beaten. The scripts take the place of the plain "before" and
    // "end" lines: "Hey!" is said once, although it is given in both forms.
    play.text(1, R"({"trainer": {"event_flag": 40, "before": "Hey!", "after": "Good one.",
                     "before_script": [{"op": "text", "text": "Hey!"},
                                       {"op": "flag", "flag": 42, "set": true}],
                     "end": "Ow!", "end_script": [{"op": "flag", "flag": 41, "set": true},
                                                  {"op": "text", "text": "Ow!"},
                                                  {"op": "text", "text": "Go on."}]}})");
    play.person({3, 2}, 1).trainer_class = 5;
    play.open({3, 4});
    BattleSetup fought;
    play.answer = [&](const RuntimeRequest& request, RuntimeAnswer& answer) {
        // Kept for the checks after the talk, as the request itself is only at hand inside the
        // callback.
        fought = request.as<requests::Battle>()->setup;
        answer.outcome = BattleOutcome::LOST;
    };
    play.world().player.cell = {3, 3};
    EXPECT_EQ(play.talk(), "Hey! / battle");
    EXPECT_TRUE(play.state().is_event_flag_active(42)) << "his words may be code";
    EXPECT_EQ(fought.trainer_group, 5);
    // The first text of the end script goes into the battle with the trainer's name in front.
    // After a victory it is left out on the map, where only "Go on." follows.
    EXPECT_EQ(fought.win_line, "HIKER: Ow!");
    EXPECT_FALSE(play.state().is_event_flag_active(40)) << "who lost has to come again";

    play.answer = [](const RuntimeRequest&, RuntimeAnswer& answer) {
        answer.outcome = BattleOutcome::WON;
    };
    EXPECT_EQ(play.talk(), "Hey! / battle / Go on.") << "the battle has said the rest";
    // Flag 40 is set by a victory alone, and from then on the trainer has just his "after" text.
    // Flag 41 shows that the code among the closing texts runs as well.
    EXPECT_TRUE(play.state().is_event_flag_active(40));
    EXPECT_TRUE(play.state().is_event_flag_active(41));
    EXPECT_EQ(play.talk(), "Good one.");
}

TEST(Gen1MapScript, ABattleComesAfterAllElse) {
    PlayedScript play;
    play.open({3, 4});
    // The battle op only makes a note of the fight. The flag and the text behind it come first,
    // and the battle starts when the script is through.
    EXPECT_EQ(play.run(R"([{"op": "wild_battle", "species": 25, "level": 5},
                           {"op": "flag", "flag": 6, "set": true}, {"op": "text", "text": "Go!"}])"),
              "Go! / battle");
}

TEST(Gen1MapScript, TheBattleKnowsWhetherSomebodyRan) {
    // Both battles end with RAN, and only the result tells them apart: without one the player has
    // escaped and the creature stays, with 0 it is gone.
    for (const auto& [result, told] : {std::pair(std::optional<int>(), "It stays."),
                                       {0, "It is gone."}}) { // driven off, or left with a doll
        PlayedScript play;
        play.open({3, 4});
        // The initialiser gives the lambda a name of its own for the structured binding, which
        // C++17 does not let it capture directly.
        play.answer = [&result = result](const RuntimeRequest&, RuntimeAnswer& answer) {
            answer.outcome = BattleOutcome::RAN;
            answer.battle_result = result;
        };
        play.run(R"([{"op": "wild_battle", "species": 25, "level": 5}])");
        // Asked in a second script, so the outcome has to be kept after the script with the battle
        // has ended.
        EXPECT_EQ(play.run(R"([{"op": "battle_outcome", "outcome": "escaped",
                                "then": [{"op": "text", "text": "It stays."}],
                                "else": [{"op": "text", "text": "It is gone."}]}])"),
                  told);
    }
}

TEST(Gen1MapScript, AWalkDecidesWhereThePlayerLooks) {
    PlayedScript play;
    play.open({3, 4}, FACING_DOWN);
    // Facing 4 is up and walking in direction 3 is to the right; the two numberings differ. Within
    // one script the walk wins, even if the delay of 60 frames lets him arrive before the turn is
    // reached.
    play.run(R"([{"op": "walk", "moves": [{"direction": 3, "steps": 1}]},
                 {"op": "delay", "frames": 60}, {"op": "player_facing", "facing": 4}])");
    EXPECT_EQ(play.world().player.facing, FACING_RIGHT) << "also when he has arrived meanwhile";
    play.run(R"([{"op": "player_facing", "facing": 4}])");
    EXPECT_EQ(play.world().player.facing, FACING_UP) << "a later script turns him";
}

TEST(Gen1MapScript, SomebodyLeadsThePlayerAway) {
    PlayedScript play;
    // The approach for {2, 4} first takes the player one step down to {2, 5}. Of his three steps
    // to the right one is dropped, which leaves him at {4, 5}. The object takes both of its steps,
    // from {3, 4} to {5, 4}.
    play.here.more["movement_scripts"] = boost::json::parse(R"({"3": {
        "player": [{"direction": 3, "steps": 3}], "object": [3, 3],
        "approaches": [{"x": 2, "y": 4, "presses": [{"direction": 0, "steps": 1}]}]}})");
    play.person({3, 4}, 0);
    play.open({2, 4});
    play.run(R"([{"op": "npc_movement_script", "table": 3, "object": 0}])");
    // The script only starts the led walk; both have reached their cells after the next look.
    EXPECT_TRUE(play.memory().led_walk);
    play.look_around();
    EXPECT_EQ(play.world().player.cell, (Cell{4, 5})) << "down first, then one step less";
    EXPECT_EQ(play.world().objects[0].cell, (Cell{5, 4}));
}

TEST(Gen1MapScript, TheSafariEndsWithItsLastStep) {
    PlayedScript play;
    play.country.cartridge().manifest(
        "special_text", Record{{"safari", Record{{"times_up", "Ding!"}, {"game_over", "Over."}}}});
    play.open({3, 4});
    play.state().set_event_flag(Gen1Layout::IN_SAFARI_ZONE_EVENT);
    play.state().change([](WorldValues& values) {
        // One step is left, and there are still balls, so the end can only come from the steps.
        values.safari_steps = 1;
        values.safari_balls = 3;
        return true;
    });
    Gen1Scripts& scripts = *play.world().gen1_scripts;
    // This step uses up the last one and is still allowed. The safari ends with the next, when
    // none is left to take.
    EXPECT_FALSE(scripts.safari_ends_with_step(play.world()));
    EXPECT_EQ(play.look_around(), "");
    EXPECT_TRUE(scripts.safari_ends_with_step(play.world())) << "the step after the last one";
    EXPECT_EQ(play.look_around(), "Ding! / Over.");
    EXPECT_TRUE(play.state().is_event_flag_active(Gen1Layout::SAFARI_GAME_OVER_EVENT));
}

TEST(Gen1MapScript, TheSafariEndsForWhoIsCarriedHome) {
    PlayedScript play;
    play.country.cartridge().manifest(
        "town_map", Record{{"fly_warps", List{Record{{"map", 12}, {"x", 2}, {"y", 1}}}}});
    play.open({3, 4});
    play.state().set_event_flag(Gen1Layout::IN_SAFARI_ZONE_EVENT);
    // Flying out does not pass the gate, so the flight itself has to clear the flag. Otherwise the
    // player would still count as being in the safari at home.
    ASSERT_TRUE(gen1_fly_to(play.world(), PlayedScript::HERE.number));
    EXPECT_FALSE(play.state().is_event_flag_active(Gen1Layout::IN_SAFARI_ZONE_EVENT));
}

TEST(Gen1MapScript, AVisitToTheGateCountsOnlyIfItIsMade) {
    // The admission stands inside the yes, so a visitor who declines never gets to it.
    constexpr const char* GATE = R"([{"op": "text", "text": "Play?"}, {"op": "choice",
        "yes": [{"op": "safari_admission", "kind": "nag", "then": [], "else": []}], "no": []}])";
    PlayedScript play("ostrin");
    play.open({3, 4});
    // Only the first run is answered with no. For the second the list is empty, which means yes.
    play.choices = {1};
    play.run(GATE);
    EXPECT_EQ(play.state().values().safari_steps, 0);
    play.run(GATE);
    // The visit is kept in safari_steps: declining leaves it at 0, and the one accepted visit
    // brings it to 256.
    EXPECT_EQ(play.state().values().safari_steps, 256);
}

} // namespace
} // namespace tavrel
