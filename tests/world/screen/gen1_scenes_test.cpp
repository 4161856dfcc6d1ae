/*
 * Plays stored scripts of first-generation maps against a player who presses buttons, and checks
 * who has to wait for whom. Scenes holds a meadow whose script is a table of states under byte 7;
 * a test fills in objects, texts and states, then calls begin(), which stores the meadow and
 * starts the world, so whatever is to count must be set before that call. Several tests draw the
 * line between a scene, which holds the player, and a patrol, which after a while no longer does.
 * Others cover doors, companions, saves, the safari and the order of words and sounds.
 */
#include <gtest/gtest.h>

#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/world/sound_data.h"
#include "game/gen1/layout/facilities.h"
#include "game/gen1/layout/facility_texts.h"
#include "game/gen1/layout/field/companion.h"
#include "game/gen1/layout/script/memory.h"
#include "game/save/save_data.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/events/script_waits.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/screen/battles/battle_door.h"
#include "game/world/screen/battles/battle_end.h"
#include "game/world/screen/map/map_messages.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/scripts/script_menu.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_saving.h"
#include "game/world/script/script_result.h"
#include "test_game/test_maps.h"
#include "test_game/test_sounds.h"
#include "tests/world/screen/played_world.h"

namespace tavrel {
namespace {

constexpr MapId MEADOW{0, 12};

/// A meadow of the first generation whose script is written as it is stored, state by state, played
/// button by button.
struct Scenes {
    // The entry script hands over to the state whose id is in byte 7; the nodes move on by setting
    // that byte.
    explicit Scenes(std::string_view edition = "tarsel") : country(edition) {
        meadow.scripts.entry =
            boost::json::parse(R"([{"op": "map_script_table", "byte": 7}])").as_array();
    }

    void state(int id, std::string_view nodes) {
        // Boost.JSON stops at a depth of 32 by default. Nested branches add an array and an object
        // each, so the limit is raised.
        meadow.scripts.states.push_back(
            Record{{"id", id}, {"nodes", boost::json::parse(nodes, {}, {.max_depth = 100})}});
    }

    /// Looks down, and speaks of a fight.
    void trainer(Cell cell) {
        // Replaces the objects and texts set so far, so others are added after this call and the
        // trainer is object 0. Facing down with a range of 5, one at {8, 2} sees {8, 3} to {8, 7}.
        meadow.events.objects = {{.cell = cell,
                                  .sprite = 1,
                                  .movement = Gen2WorldObject::MOVEMENT_FIXED_DOWN,
                                  .object_type = 2,
                                  .sight_range = 5,
                                  .text = 1,
                                  .trainer_class = 5}};
        meadow.texts = {
            boost::json::parse(R"({"trainer": {"event_flag": 40, "before": "Fight!"}})")};
    }

    PlayedWorld& begin(Cell cell, std::shared_ptr<Gen2SaveData> save = {}) {
        // A second call stores the meadow again and replaces the running world; with the same save
        // it goes on from there.
        add_map(country.cartridge(), meadow);
        game.emplace(country, MEADOW, cell, std::move(save));
        return *game;
    }

    // The country is declared before the game, so the world is gone before the data it was built
    // from.
    SmallWorld country;
    TestMap meadow{MEADOW, std::vector<std::string>(12, std::string(12, '.'))};
    std::optional<PlayedWorld> game;
};

std::shared_ptr<Gen2SaveData> with_companion() {
    auto save = std::make_shared<Gen2SaveData>();
    save->party.resize(1);
    save->party[0].species = 25;
    // One HP is enough to fight; a test that needs a beaten party sets 0.
    save->party[0].hp = 1;
    return save;
}

TEST(Gen1Scenes, ThePlayerWaitsWhileSomebodyComes) {
    Scenes scenes;
    // Axis 1 is the column. One step to the right brings the player to column 4, and the other
    // walks from {8, 4} three cells left to {5, 4}, right beside him.
    scenes.meadow.events.objects = {{.cell = {8, 4}, .sprite = 1, .text = 1}};
    scenes.state(0, R"([{"op": "player_coord", "axis": 1, "value": 4, "test": "exactly",
        "else": [], "then": [{"op": "object_move", "object": 0, "moves": [2, 2, 2]},
                             {"op": "set_map_script", "byte": 7, "value": 1}]}])");
    scenes.state(1, R"([{"op": "movement_running", "who": "object", "then": [],
        "else": [{"op": "set_map_script", "byte": 7, "value": 2}]}])");
    scenes.state(2, R"([{"op": "text", "text": "There you are!"},
                        {"op": "set_map_script", "byte": 7, "value": 3}])");
    PlayedWorld& game = scenes.begin({3, 4});
    game.hold(Button::RIGHT, 40);
    // While somebody is coming, the menu has to stay shut as well.
    game.press(Button::START);
    EXPECT_FALSE(game.stage().overlays.is_open(OverlaySlot::START_MENU));
    game.hold(Button::RIGHT, 60);
    EXPECT_EQ(game.world().player.cell, (Cell{4, 4}));
    EXPECT_EQ(game.read(), std::vector<std::string>{"There you are!"});
    // Once the words are read the player is free again.
    game.hold(Button::DOWN, 30);
    EXPECT_GT(game.world().player.cell.y, 4);
}

/// The first of three people in the meadow never comes to rest.
TEST(Gen1Scenes, NobodyWaitsForWhoWalksForEver) {
    struct Case {
        const char* what;
        // The nodes of the map's states, by id.
        std::vector<const char*> states;
    };
    // Every case comes back to where it began, in its states or its flags. In the third, flag 9 is
    // set with the walk. When it ends, one pass clears 9 and sets 10, the next clears 10, and the
    // one after that walks again: two passes without movement must not make the patrol look like a
    // scene.
    const Case cases[] = {
        {"to and fro, each way in a state of its own",
         {R"([{"op": "object_move", "object": 0, "moves": [3, 3]},
              {"op": "set_map_script", "byte": 7, "value": 1}])",
          R"([{"op": "movement_running", "who": "object", "then": [], "else": [
              {"op": "object_move", "object": 0, "moves": [2, 2]},
              {"op": "set_map_script", "byte": 7, "value": 2}]}])",
          R"([{"op": "movement_running", "who": "object", "then": [], "else": [
              {"op": "set_map_script", "byte": 7, "value": 0}]}])"}},
        {"both ways in one state",
         {R"([{"op": "movement_running", "who": "object", "then": [], "else": [
              {"op": "branch", "flag": 9,
               "then": [{"op": "object_move", "object": 0, "moves": [2, 2, 2]},
                        {"op": "flag", "flag": 9, "set": false}],
               "else": [{"op": "object_move", "object": 0, "moves": [3, 3, 3]},
                        {"op": "flag", "flag": 9, "set": true}]}]}])"}},
        {"with a moment in between",
         {R"([{"op": "movement_running", "who": "object", "then": [], "else": [
              {"op": "branch", "flag": 9,
               "then": [{"op": "flag", "flag": 9, "set": false},
                        {"op": "flag", "flag": 10, "set": true}],
               "else": [{"op": "branch", "flag": 10,
                 "then": [{"op": "flag", "flag": 10, "set": false}],
                 "else": [{"op": "object_move", "object": 0, "moves": [3, 3, 2, 2]},
                          {"op": "flag", "flag": 9, "set": true}]}]}]}])"}},
        {"with somebody else",
         {R"([{"op": "movement_running", "who": "object", "then": [], "else": [
              {"op": "object_move", "object": 0, "moves": [3, 3, 2, 2]},
              {"op": "object_move", "object": 2, "moves": [1, 1, 0, 0]}]}])"}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        constexpr MapId HOUSE{0, 37};
        Scenes scenes;
        TestMap house(HOUSE, {"....", "....", "....", "...."});
        house.tileset = 4;
        house.events.warps = {{.cell = {1, 3}, .destination = 0, .map = MEADOW}};
        add_map(scenes.country.cartridge(), house);
        // Row 7, column 2: the cells are indexed by y first.
        scenes.meadow.cells[7][2] = 'D';
        scenes.meadow.events.warps = {{.cell = {2, 7}, .destination = 0, .map = HOUSE}};
        // The first walks, the second stands at {3, 8} beside the way to the door, and the third
        // takes part in the last case.
        scenes.meadow.events.objects = {{.cell = {5, 2}, .sprite = 1, .text = 1},
                                        {.cell = {3, 8}, .sprite = 1, .text = 1},
                                        {.cell = {9, 9}, .sprite = 1, .text = 1}};
        scenes.meadow.texts = {boost::json::parse(R"({"text": "He never stops."})")};
        for (std::size_t state = 0; state < c.states.size(); ++state) {
            scenes.state(static_cast<int>(state), c.states[state]);
        }
        PlayedWorld& game = scenes.begin({2, 10});
        // Tries the menu and, if it opens, checks over 20 frames that the walker's remaining steps
        // do not change. If it stays shut no further frame is run, so the comparison holds by
        // itself.
        const auto menu_opens = [&game] {
            game.press(Button::START);
            const bool opens = game.stage().overlays.is_open(OverlaySlot::START_MENU);
            const int steps = object_steps_remaining(game.world());
            game.frames(opens ? 20 : 0);
            EXPECT_EQ(object_steps_remaining(game.world()), steps) << "he waits for the menu";
            game.press(Button::B);
            return opens;
        };
        // The second visit begins by entering again: what was learned about the patrol must not
        // outlast the map, so the menu is shut again at first.
        for (int visit = 0; visit < 2; ++visit) {
            game.frames(30);
            EXPECT_FALSE(menu_opens()) << "it may be a scene";
            // A patrol can be told from a scene only by watching it for a while; 30 frames are too
            // few and 500 have to be enough.
            game.frames(500);
            EXPECT_TRUE(menu_opens());
            for (int frame = 0; frame < 100 && game.world().player.cell.y != 8; ++frame) {
                game.hold(Button::UP, 1);
            }
            game.frames(20);
            EXPECT_EQ(game.world().player.cell, (Cell{2, 8}));
            game.turn(Button::RIGHT);
            game.press(Button::A);
            EXPECT_EQ(game.read(), std::vector<std::string>{"He never stops."});
            EXPECT_TRUE(menu_opens()) << "one word changes nothing";
            game.hold(Button::UP, 20);
            game.frames(100);
            EXPECT_EQ(map_id(game.world()), HOUSE);
            game.hold(Button::DOWN, 20);
            game.frames(60);
            EXPECT_EQ(map_id(game.world()), MEADOW);
            // Put back to the start, so that the second round walks the same way.
            game.world().player.cell = {2, 10};
        }
    }
}

TEST(Gen1Scenes, ATrainerSeesWhoPassesSomebodyOnPatrol) {
    Scenes scenes;
    scenes.trainer({8, 2});
    // The trainer is object 0 and stands still; object 1 steps right and left without end.
    scenes.meadow.events.objects.push_back({.cell = {2, 9}, .sprite = 1, .text = 2});
    scenes.state(0, R"([{"op": "movement_running", "who": "object", "then": [], "else": [
        {"op": "object_move", "object": 1, "moves": [3, 2]}]}])");
    const auto save = with_companion();
    PlayedWorld& game = scenes.begin({5, 5}, save);
    // Gives the patrol time to be known as one; before that, the player would be held.
    game.frames(500);
    for (int frame = 0; frame < 200 && !game.stage().approach.active(); ++frame) {
        game.hold(Button::RIGHT, 1);
    }
    // The trainer at {8, 2} looks down column 8, so the walk along row 5 ends at {8, 5}.
    EXPECT_EQ(game.world().player.cell, (Cell{8, 5}));
    game.frames(200);
    EXPECT_EQ(game.read(), std::vector<std::string>{"Fight!"});
    ASSERT_TRUE(battle_under_way(game.stage()));
    // The fight itself is not played: its transition is dropped and a won report is handed in.
    game.stage().fight.transition.reset();
    FoughtBattle won;
    won.report.outcome = BattleOutcome::WON;
    won.report.wish.kind = BattleWish::Kind::TRAINER;
    end_battle(game.stage(), std::move(won));
    game.frames(100);
    game.hold(Button::DOWN, 100);
    EXPECT_GT(game.world().player.cell.y, 6);
}

/// Whoever comes nearer three times, or to and fro, may still have something to say.
TEST(Gen1Scenes, ThePlayerWaitsForWhoeverComesInSeveralWalks) {
    for (const std::string back : {"2", "3"}) {
        SCOPED_TRACE(back);
        Scenes scenes;
        scenes.meadow.events.objects = {{.cell = {10, 4}, .sprite = 1, .text = 1}};
        std::string scene = R"([{"op": "text", "text": "There you are!"},
                                {"op": "set_map_script", "byte": 7, "value": 1}])";
        // Built from the inside out, so flag 10 ends up outermost. Each pass at rest finds the
        // first flag not yet set, walks and sets it; after 10 to 14 the words come. With 3 as the
        // way back he goes left, right, left, right, left and ends at {9, 4}; with 2 he takes five
        // steps to {5, 4}.
        for (int flag = 14; flag >= 10; --flag) {
            const std::string way = flag % 2 == 0 ? "2" : back;
            scene = R"([{"op": "branch", "flag": )" + std::to_string(flag) + R"(, "then": )" +
                    scene + R"(, "else": [{"op": "object_move", "object": 0, "moves": [)" + way +
                    R"(]}, {"op": "flag", "flag": )" + std::to_string(flag) +
                    R"(, "set": true}]}])";
        }
        scenes.state(0, R"([{"op": "movement_running", "who": "object", "then": [], "else": )" +
                            scene + "}]");
        PlayedWorld& game = scenes.begin({3, 4});
        for (int frame = 0; frame < 400 && !game.stage().text_box.visible; ++frame) {
            // Pressing on in every frame would show at once if the player were let go.
            game.hold(Button::DOWN, 1);
        }
        EXPECT_EQ(game.world().player.cell, (Cell{3, 4}));
        EXPECT_EQ(game.read(), std::vector<std::string>{"There you are!"});
    }
}

TEST(Gen1Scenes, ThePlayerWaitsForWhoeverCountsHisWalks) {
    Scenes scenes;
    scenes.meadow.events.objects = {{.cell = {10, 4}, .sprite = 1, .text = 1}};
    // The same nodes run after each walk and he returns to his place, just like a patrol. Only the
    // count at address 53000 moves, and after five walks it reaches 5 and the words come.
    scenes.state(0, R"([{"op": "movement_running", "who": "object", "then": [], "else": [
        {"op": "scratch_test", "address": 53000, "value": 5,
         "then": [{"op": "text", "text": "There you are!"},
                  {"op": "set_map_script", "byte": 7, "value": 1}],
         "else": [{"op": "object_move", "object": 0, "moves": [2, 3]},
                  {"op": "scratch", "address": 53000, "from": 53000, "offset": 1}]}]}])");
    PlayedWorld& game = scenes.begin({3, 4});
    for (int frame = 0; frame < 400 && !game.stage().text_box.visible; ++frame) {
        game.hold(Button::DOWN, 1);
    }
    EXPECT_EQ(game.world().player.cell, (Cell{3, 4}));
    EXPECT_EQ(game.read(), std::vector<std::string>{"There you are!"});
}

TEST(Gen1Scenes, WhoSpeaksAgainAndAgainIsNotOnPatrol) {
    Scenes scenes;
    scenes.meadow.events.objects = {{.cell = {10, 4}, .sprite = 1, .text = 1}};
    // The walk repeats without end, but there are words in it, so he must never count as a patrol.
    // Six rounds give the game time to get it wrong.
    scenes.state(0, R"([{"op": "movement_running", "who": "object", "then": [], "else": [
        {"op": "text", "text": "Stay!"}, {"op": "object_move", "object": 0, "moves": [2, 3]}]}])");
    PlayedWorld& game = scenes.begin({3, 4});
    for (int round = 0; round < 6; ++round) {
        for (int frame = 0; frame < 200 && !game.stage().text_box.visible; ++frame) {
            game.hold(Button::DOWN, 1);
        }
        EXPECT_EQ(game.read(), std::vector<std::string>{"Stay!"});
        EXPECT_EQ(game.world().player.cell, (Cell{3, 4}));
    }
}

TEST(Gen1Scenes, ASavedGameGoesOnWhereAPatrolEnds) {
    Scenes scenes;
    scenes.meadow.events.objects = {{.cell = {3, 4}, .sprite = 1, .text = 1}};
    // Each state waits 30 frames before it walks, and then hands over to the other.
    const auto walk = [](const std::string& moves, const std::string& next) {
        return R"([{"op": "movement_running", "who": "object", "then": [], "else": [
            {"op": "delay", "frames": 30}, {"op": "object_move", "object": 0, "moves": )" +
               moves + R"(}, {"op": "set_map_script", "byte": 7, "value": )" + next + "}]}]";
    };
    scenes.state(0, walk("[3, 3, 3]", "1"));
    scenes.state(1, walk("[2, 2, 2]", "0"));
    const auto save = with_companion();
    scenes.begin({6, 4}, save).frames(100);
    // 100 frames bring him from {3, 4} to the end of his way out, in the player's own cell, since
    // a script's moves do not stop for the player. The game is saved with the script in the middle
    // of its round.
    ASSERT_EQ(scenes.game->world().objects[0].cell, (Cell{6, 4}));
    ASSERT_TRUE(save_world(scenes.game->stage()));
    PlayedWorld& game = scenes.begin({6, 4}, save);
    // The patrol has to be recognised from the point at which it was saved, not only from a fresh
    // start.
    game.frames(600);
    game.hold(Button::DOWN, 100);
    EXPECT_GT(game.world().player.cell.y, 4);
}

TEST(Gen1Scenes, APatrolLetsNobodyWalkOutOfAScene) {
    Scenes scenes;
    scenes.meadow.events.objects = {{.cell = {10, 9}, .sprite = 1, .text = 1},
                                    {.cell = {10, 4}, .sprite = 1, .text = 1}};
    const std::string patrol = R"({"op": "movement_running", "who": "object", "then": [], "else": [
        {"op": "object_move", "object": 0, "moves": [2, 3]}]})";
    // While the player is not in the row, object 0 patrols; once he is, object 1 sets out and the
    // table goes to state 1. Axis 0 is the row.
    const auto patrol_until = [&patrol](int row, const char* way) {
        return R"([{"op": "player_coord", "axis": 0, "value": )" + std::to_string(row) +
               R"(, "test": "exactly", "then": [{"op": "object_move", "object": 1, "moves": )" +
               way + R"(}, {"op": "set_map_script", "byte": 7, "value": 1}], "else": [)" + patrol +
               "]}]";
    };
    // Four cells left from {10, 4} end at {6, 4}, next to the player in {5, 4}.
    scenes.state(0, patrol_until(4, "[2, 2, 2, 2]"));
    scenes.state(1, R"([{"op": "movement_running", "who": "object", "then": [], "else": [
        {"op": "text", "text": "There you are!"},
        {"op": "set_map_script", "byte": 7, "value": 2}]}])");
    scenes.state(2, patrol_until(2, "[3, 3, 3, 3]"));
    PlayedWorld& game = scenes.begin({5, 6});
    for (const int row : {4, 2}) { // the second time somebody patrols behind the scene, too
        // Long enough for the patrol to be known, so the player walks freely until the row is
        // reached. From then on the scene must hold him, patrol or not.
        game.frames(500);
        for (int frame = 0; frame < 400 && !game.stage().text_box.visible; ++frame) {
            game.hold(Button::UP, 1);
        }
        EXPECT_EQ(game.world().player.cell, (Cell{5, row}));
        EXPECT_EQ(game.read(), std::vector<std::string>{"There you are!"});
    }
}

TEST(Gen1Scenes, NobodySpeaksOverWhatIsStillRead) {
    Scenes scenes;
    scenes.meadow.events.objects = {{.cell = {8, 4}, .sprite = 1, .text = 1}};
    scenes.state(0, R"([{"op": "object_move", "object": 0, "moves": [2, 2, 2]},
                        {"op": "set_map_script", "byte": 7, "value": 1}])");
    scenes.state(1, R"([{"op": "movement_running", "who": "object", "then": [], "else": [
        {"op": "text", "text": "There you are!"},
        {"op": "set_map_script", "byte": 7, "value": 2}]}])");
    PlayedWorld& game = scenes.begin({3, 4});
    // The message has to come while he is already walking, so the walk ends behind an open text
    // box.
    for (int frame = 0; frame < 100 && !game.world().objects[0].is_stepping(); ++frame) {
        game.frames(1);
    }
    show_map_texts(game.stage(), {"REPEL's effect wore off."});
    // In 200 frames the walk of three cells is long over; his words still have to wait until the
    // first text is read.
    game.frames(200);
    EXPECT_EQ(game.read(),
              (std::vector<std::string>{"REPEL's effect wore off.", "There you are!"}));
}

TEST(Gen1Scenes, WhoGoesAfterAPauseIsGoneAtOnce) {
    Scenes scenes;
    // The toggle index 9 is what the toggle_object node refers to.
    scenes.meadow.events.objects = {{.cell = {5, 4}, .sprite = 1, .text = 1, .toggle_index = 9}};
    scenes.state(0, R"([{"op": "delay", "frames": 100},
                        {"op": "toggle_object", "index": 9, "hidden": true},
                        {"op": "set_map_script", "byte": 7, "value": 1}])");
    PlayedWorld& game = scenes.begin({3, 4});
    const Gen2WorldObject& passer_by = game.world().objects[0];
    for (int frame = 0; frame < 200 && passer_by.active; ++frame) {
        game.look();
        game.frames(1);
    }
    EXPECT_FALSE(passer_by.active);
    // Without a redraw he would still be seen after he has gone.
    EXPECT_TRUE(game.stage().redraw);
}

TEST(Gen1Scenes, NobodyIsMetOnAFloorOfArrowsBeforeItLetsGo) {
    constexpr int PASSED = 9;
    Scenes scenes;
    scenes.trainer({8, 2});
    // From {3, 6} the arrows carry the player five cells right to {8, 6}, four below the trainer
    // and in his sight. On the way he passes column 6, and the script has to see him there and set
    // flag 9 although he does not stop.
    scenes.state(0, R"([
        {"op": "player_coord", "axis": 1, "value": 6, "test": "exactly", "else": [], "then": [
            {"op": "flag", "flag": 9, "set": true}]},
        {"op": "arrow_movement", "then": [], "else": [], "cells": [
            {"x": 3, "y": 6, "moves": [{"direction": 3, "steps": 5}]}]}])");
    PlayedWorld& game = scenes.begin({2, 6});
    game.hold(Button::RIGHT, 20);
    for (int frame = 0; frame < 200 && !game.stage().approach.active(); ++frame) {
        game.frames(1);
    }
    EXPECT_TRUE(game.stage().approach.active());
    // The trainer may set out only when the slide has ended.
    EXPECT_FALSE(game.world().step.in_progress());
    EXPECT_TRUE(game.world().state->is_event_flag_active(PASSED)) << "scripts know where he is";
}

/// His battle would lead the map's script into another state.
TEST(Gen1Scenes, NoTrainerBreaksIntoAScene) {
    Scenes scenes;
    scenes.trainer({5, 2});
    scenes.meadow.events.objects.push_back({.cell = {9, 5}, .sprite = 1, .text = 2});
    // The step to {5, 5} does two things at once: it enters the sight of the trainer at {5, 2} and
    // starts the scene of column 5. The scene comes first.
    scenes.state(0, R"([{"op": "player_coord", "axis": 1, "value": 5, "test": "exactly",
        "else": [], "then": [{"op": "object_move", "object": 1, "moves": [2, 2, 2]},
                             {"op": "set_map_script", "byte": 7, "value": 1}]}])");
    scenes.state(1, R"([{"op": "movement_running", "who": "object", "then": [], "else": [
        {"op": "text", "text": "Me first."}, {"op": "set_map_script", "byte": 7, "value": 2}]}])");
    scenes.state(2, R"([{"op": "flag", "flag": 9, "set": true}])");
    PlayedWorld& game = scenes.begin({4, 5});
    game.hold(Button::RIGHT, 30);
    const auto told = [&game] {
        for (int frame = 0; frame < 300 && !game.stage().text_box.visible; ++frame) {
            game.frames(1);
        }
        return game.read();
    };
    EXPECT_EQ(told(), std::vector<std::string>{"Me first."});
    EXPECT_EQ(told(), std::vector<std::string>{"Fight!"})
        << "flags that are set in every pass do not keep him from looking";
}

TEST(Gen1Scenes, AWalkMayLeadThroughADoor) {
    constexpr MapId HOUSE{0, 37};
    struct Case {
        const char* what;
        int steps;
        Cell stands;
    };
    // The door is three steps up from {6, 8}. With 8 steps five are left in the house, where only
    // two fit between {1, 2} and the top row, so he stops at {1, 0}.
    const Case cases[] = {
        {"at its end", 3, {1, 2}},
        {"and on, as far as the house goes", 8, {1, 0}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Scenes scenes;
        add_sounds(scenes.country.cartridge());
        TestMap house(HOUSE, {"....", "....", "....", "...."});
        house.tileset = 4;
        house.music = 2;
        scenes.meadow.music = 1;
        house.music_bank = scenes.meadow.music_bank = 2;
        house.events.warps = {{.cell = {1, 2}, .destination = 0, .map = MEADOW}};
        add_map(scenes.country.cartridge(), house);
        scenes.meadow.cells[5][6] = 'D';
        scenes.meadow.events.warps = {{.cell = {6, 5}, .destination = 0, .map = HOUSE}};
        scenes.state(0, R"([{"op": "walk", "moves": [{"direction": 1, "steps": )" +
                            std::to_string(c.steps) +
                            R"(}]}, {"op": "set_map_script", "byte": 7, "value": 1}])");
        scenes.state(1, R"([{"op": "text", "text": "Bye!"}])"); // while he walks away
        PlayedWorld& game = scenes.begin({6, 8});
        game.frames(200);
        EXPECT_EQ(map_id(game.world()), HOUSE);
        EXPECT_EQ(game.world().player.cell, c.stands);
        EXPECT_EQ(game.stage().animation.map(), game.world().map) << "its own tiles are drawn";
        EXPECT_EQ(game.ear.music.index, 2);
        // State 1 belongs to the meadow, so its words must not appear once he is in the house.
        EXPECT_FALSE(game.stage().text_box.visible);
    }
}

TEST(Gen1Scenes, APauseOnADoormatLeadsNowhere) {
    constexpr MapId GARDEN{0, 13};
    Scenes scenes;
    scenes.meadow.tileset = 4; // a room
    scenes.meadow.events.warps = {{.cell = {5, 11}, .destination = 0, .map = GARDEN}};
    TestMap garden(GARDEN, {"....", "...."});
    garden.events.warps = {{.cell = {1, 1}, .destination = 0, .map = MEADOW}};
    add_map(scenes.country.cartridge(), garden);
    // Direction -1 is a pause. Standing on the mat for its three steps must not count as walking
    // out; the held button after it does.
    scenes.state(0, R"([{"op": "walk", "moves": [{"direction": -1, "steps": 3}]},
                        {"op": "set_map_script", "byte": 7, "value": 1}])");
    PlayedWorld& game = scenes.begin({5, 11});
    game.frames(60);
    EXPECT_EQ(map_id(game.world()), MEADOW);
    game.hold(Button::DOWN, 10);
    game.frames(100);
    EXPECT_EQ(map_id(game.world()), GARDEN) << "whoever walks on leaves";
}

TEST(Gen1Scenes, TheCompanionGoesWithAPlayerWhoIsLedWhileAScriptWaits) {
    Scenes scenes("ostrin");
    // Six steps right take him from {2, 4} to {8, 4}. After 150 frames the pause of 200 is still
    // running, and the companion has to stand one cell behind already.
    scenes.state(0, R"([{"op": "walk", "moves": [{"direction": 3, "steps": 6}]},
                        {"op": "delay", "frames": 200},
                        {"op": "set_map_script", "byte": 7, "value": 1}])");
    PlayedWorld& game = scenes.begin({2, 4}, with_companion());
    game.frames(150);
    ASSERT_EQ(game.world().player.cell, (Cell{8, 4}));
    EXPECT_EQ(game.world().companion->cell(), (Cell{7, 4}));
}

TEST(Gen1Scenes, WhoIsLedOnBehindADoorIsSeenWithHisCompanion) {
    constexpr MapId HALL{0, 40};
    Scenes scenes("ostrin");
    TestMap hall(HALL, std::vector<std::string>(8, "...."));
    hall.tileset = 4;
    hall.events.warps = {{.cell = {1, 7}, .destination = 0, .map = MEADOW}};
    hall.scripts.entry =
        boost::json::parse(R"([{"op": "map_script_table", "byte": 8}])").as_array();
    // Four steps up from the door at {1, 7} end at {1, 3}, with the companion below at {1, 4}.
    hall.scripts.states = boost::json::parse(R"([{"id": 0, "nodes": [
        {"op": "walk", "moves": [{"direction": 1, "steps": 4}]},
        {"op": "set_map_script", "byte": 8, "value": 1}]}])")
                              .as_array();
    add_map(scenes.country.cartridge(), hall);
    scenes.meadow.cells[5][6] = 'D';
    scenes.meadow.events.warps = {{.cell = {6, 5}, .destination = 0, .map = HALL}};
    PlayedWorld& game = scenes.begin({6, 7}, with_companion());
    game.hold(Button::UP, 30);
    // True from the first scripted step in the hall. By then the fade must be over, or the walk
    // would be hidden by it.
    const auto led = [&] { return map_id(game.world()) == HALL && game.world().step.scripted; };
    for (int frame = 0; frame < 200 && !led(); ++frame) {
        game.frames(1);
    }
    EXPECT_FALSE(game.stage().map_fade.running());
    game.frames(100);
    EXPECT_EQ(game.world().player.cell, (Cell{1, 3}));
    EXPECT_EQ(game.world().companion->cell(), (Cell{1, 4}));
}

TEST(Gen1Scenes, WhatWasSaidWhereThePlayerLostStaysThere) {
    constexpr MapId HOME{0, 0};
    constexpr int BEGUN = 10, PRIZE = 11;
    Scenes scenes;
    add_map(scenes.country.cartridge(), TestMap(HOME, {"....", "...."}));
    scenes.country.cartridge().manifest(
        "town_map", Record{{"fly_warps", List{Record{{"map", 0}, {"x", 2}, {"y", 1}}}}});
    // Nothing happens until flag 9 is set. Then any outcome but a defeat sets PRIZE, and after the
    // words BEGUN is set.
    scenes.state(0, R"([{"op": "branch", "flag": 9, "else": [],
        "then": [{"op": "battle_outcome", "outcome": "lost", "then": [],
                  "else": [{"op": "flag", "flag": 11, "set": true}]},
                 {"op": "text", "text": "Beaten?"}, {"op": "flag", "flag": 10, "set": true}]}])");
    const auto save = with_companion();
    save->party[0].hp = 0;
    PlayedWorld& game = scenes.begin({2, 4}, save);
    // No frame is run between this and the defeat, so the meadow's script first sees the flag
    // after the fight.
    game.world().state->set_event_flag(9);
    FoughtBattle lost;
    lost.report.outcome = BattleOutcome::LOST;
    end_battle(game.stage(), std::move(lost));
    // The script must neither take its words to the town nor go on as if they had been heard
    // there.
    EXPECT_EQ(map_id(game.world()), HOME);
    EXPECT_FALSE(game.stage().text_box.visible);
    EXPECT_FALSE(game.world().state->is_event_flag_active(PRIZE)) << "a wild one may win, too";
    EXPECT_FALSE(game.world().state->is_event_flag_active(BEGUN)) << "the scene waits for him";
}

/// A game that is written by itself may be written, and left, between two states.
TEST(Gen1Scenes, WhatTheNextStateAsksForIsWrittenButNoSaveOfThePlayersHoldsIt) {
    constexpr int KNOWN = 11;
    for (const bool by_itself : {true, false}) {
        Scenes scenes;
        // State 0 moves on to state 1 first and then leaves a scratch value, a coord index and a
        // volatile mark before it begins the battle.
        scenes.state(0, R"([{"op": "set_map_script", "byte": 7, "value": 1},
            {"op": "scratch", "address": 53000, "value": 5},
            {"op": "save_coord_index", "value": 3},
            {"op": "volatile", "name": "zumbrel_script_active", "set": true},
            {"op": "wild_battle", "species": 25, "level": 5}])");
        // The tests are nested, so flag 11 is set only if the outcome and all three marks are
        // still there after loading.
        scenes.state(1, R"([{"op": "battle_outcome", "outcome": "escaped", "else": [], "then": [
            {"op": "scratch_test", "address": 53000, "value": 5, "else": [], "then": [
            {"op": "saved_coord_index", "index": 3, "test": "exactly", "else": [], "then": [
            {"op": "volatile_test", "name": "zumbrel_script_active", "else": [], "then": [
            {"op": "flag", "flag": 11, "set": true}]}]}]}]}])");
        const auto save = with_companion();
        PlayedWorld& game = scenes.begin({3, 4}, save);
        for (int frame = 0; frame < 1000 && !battle_under_way(game.stage()); ++frame) {
            game.frames(1);
        }
        game.stage().fight.transition.reset();
        FoughtBattle fled;
        fled.report.outcome = BattleOutcome::RAN;
        end_battle(game.stage(), std::move(fled));
        if (by_itself) {
            // This takes the snapshot the game keeps by itself, without a save by the player.
            take_world(*save, host_of(game.stage()).saved);
        } else {
            EXPECT_TRUE(save_world(game.stage()));
        }
        // Going through the record drops whatever a written save would not hold.
        save->world = Gen2WorldSnapshot::from_record(save->world->to_record());
        PlayedWorld later(scenes.country, MEADOW, {}, save);
        EXPECT_EQ(later.world().first.companion_script_active, by_itself);
        later.frames(30);
        EXPECT_EQ(later.world().state->is_event_flag_active(KNOWN), by_itself);
    }
}

/// The gate may take its time before it notes that nobody is in the reserve any more.
TEST(Gen1Scenes, TheSafariEndsOnce) {
    constexpr MapId GATE{0, Gen1Layout::SAFARI_ZONE_GATE_MAP};
    // The first gate clears flag 591 in the state that speaks; the second walks a step first and
    // clears it in state 6, so some passes run while the flag still stands. Nothing may be ended a
    // second time in them.
    constexpr const char* GATES[][2] = {
        {R"([{"op": "text", "text": "Bye!"}, {"op": "flag", "flag": 591, "set": false},
             {"op": "set_map_script", "byte": 9, "value": 0}])",
         "[]"},
        {R"([{"op": "text", "text": "Bye!"}, {"op": "walk", "moves": [{"direction": 0, "steps": 1}]},
             {"op": "set_map_script", "byte": 9, "value": 6}])",
         R"([{"op": "movement_running", "who": "player", "then": [],
              "else": [{"op": "flag", "flag": 591, "set": false},
                       {"op": "set_map_script", "byte": 9, "value": 0}]}])"},
    };
    for (const auto& [leaving, later] : GATES) {
        SCOPED_TRACE(leaving);
        Scenes scenes;
        scenes.country.cartridge().manifest(
            "special_text", Record{{"safari", Record{{"game_over", "No balls left."}}}});
        TestMap gate(GATE, {"....", "....", "....", "...."});
        gate.events.warps.resize(4, {.cell = {1, 1}, .destination = 0, .map = MEADOW});
        gate.scripts.entry =
            boost::json::parse(R"([{"op": "map_script_table", "byte": 9}])").as_array();
        gate.scripts.states = {Record{{"id", 5}, {"nodes", boost::json::parse(leaving)}},
                               Record{{"id", 6}, {"nodes", boost::json::parse(later)}}};
        add_map(scenes.country.cartridge(), gate);
        PlayedWorld& game = scenes.begin({5, 5});
        game.world().state->set_event_flag(Gen1Layout::IN_SAFARI_ZONE_EVENT);
        std::vector<std::string> told;
        for (int frame = 0; frame < 600; ++frame) {
            // Read in every frame, with a button held, so a repeated announcement would show up as
            // an extra line in told.
            game.hold(Button::RIGHT, 1);
            std::ranges::move(game.read(), std::back_inserter(told));
        }
        EXPECT_EQ(told, (std::vector<std::string>{"No balls left.", "Bye!"}));
        EXPECT_FALSE(game.world().state->is_event_flag_active(Gen1Layout::IN_SAFARI_ZONE_EVENT));
        // The gate is four cells wide, so column 3 is as far right as he can go.
        EXPECT_EQ(game.world().player.cell.x, 3) << "he goes where he likes";
    }
}

TEST(Gen1Scenes, TheSafarisGateHoldsNobodyWhoHasNoStepsLeft) {
    constexpr MapId GATE{0, Gen1Layout::SAFARI_ZONE_GATE_MAP};
    SmallWorld country("tarsel");
    TestMap gate(GATE, {"....", "..D."}), outside(MEADOW, {"....", "...."});
    gate.events.warps = {{.cell = {2, 1}, .destination = 0, .map = MEADOW}};
    outside.events.warps = {{.cell = {1, 1}, .destination = 0, .map = GATE}};
    add_map(country.cartridge(), gate);
    add_map(country.cartridge(), outside);
    PlayedWorld game(country, GATE, {1, 1});
    game.world().state->set_event_flag(Gen1Layout::IN_SAFARI_ZONE_EVENT);
    // The event is set, but this test gives the player no steps. Walking from {1, 1} through the
    // door at {2, 1} must still lead out.
    game.hold(Button::RIGHT, 20);
    game.frames(60);
    EXPECT_EQ(map_id(game.world()), MEADOW);
}

/// Scripts clear the mark of a pushed boulder before they ask where it lies.
TEST(Gen1Scenes, ABoulderIsNoticedOnceItLiesOnItsSwitch) {
    constexpr int PRESSED = 9;
    Scenes scenes;
    scenes.meadow.events.objects = {
        {.cell = {5, 4}, .sprite = 1, .movement = Gen2WorldObject::MOVEMENT_STRENGTH_BOULDER}};
    // The mark is cleared before the place is asked for, and without the mark the place is never
    // asked for. Were it set while the boulder still rolls, the switch at {7, 4} would be missed
    // for good.
    scenes.state(0, R"([{"op": "volatile_test", "name": "pushed_boulder", "else": [], "then": [
        {"op": "volatile", "name": "pushed_boulder", "set": false},
        {"op": "boulder_on", "cells": [{"x": 7, "y": 4}], "else": [], "then": [
            {"op": "flag", "flag": 9, "set": true}]}]}])");
    PlayedWorld& game = scenes.begin({4, 4});
    game.world().state->set_engine_flag(Gen1Layout::status_flag_1(0));
    const Gen2WorldObject& boulder = game.world().objects[0];
    const auto pressed = [&] { return game.world().state->is_event_flag_active(PRESSED); };
    for (int frame = 0; frame < 600 && !pressed(); ++frame) {
        // Two pushes take it from {5, 4} to {7, 4}.
        game.hold(Button::RIGHT, 1);
        if (boulder.is_stepping()) {
            EXPECT_FALSE(pressed());
            game.press(Button::START);
            ASSERT_FALSE(game.stage().overlays.is_open(OverlaySlot::START_MENU));
        }
    }
    EXPECT_TRUE(pressed());
    EXPECT_EQ(boulder.cell, (Cell{7, 4}));
}

TEST(Gen1Scenes, WordsStayWhileTheirCryIsHeard) {
    struct Case {
        const char* what;
        const char* text; ///< and its marks
        bool at_once;     ///< the cry is heard before anybody presses a button
    };
    const Case cases[] = {
        {"it only cries", R"("text": "Krr!")", true},
        {"somebody reads first", R"("text": "Krr!", "prompt": true)", false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Scenes scenes;
        add_sounds(scenes.country.cartridge());
        scenes.meadow.events.objects = {{.cell = {4, 4}, .sprite = 1, .text = 1}};
        // The marks are spliced into the text node; a cry and a wait for it follow.
        scenes.meadow.texts = {boost::json::parse(
            std::string(R"({"script": [{"op": "text", )") + c.text +
            R"(}, {"op": "sound", "what": "cry", "index": 9}, {"op": "sound", "what": "wait"}]})")};
        PlayedWorld& game = scenes.begin({4, 5});
        game.turn(Button::UP);
        game.ear.effects.clear();
        // A cry lasts 20 frames, so the 40 below see it through.
        game.ear.effect_frames = 20;
        game.press(Button::A);
        game.frames(80);
        EXPECT_TRUE(game.stage().text_box.visible);
        const int cry = game.world().data.sounds().cry(9).index;
        const auto cries = [&] { return std::ranges::count(game.ear.effects, cry); };
        // Counted as 1 or 0: with a prompt the cry comes after the press.
        EXPECT_EQ(cries(), c.at_once);
        game.press(Button::A);
        // Without a prompt the cry is long over and the press closes the box. With one, the press
        // starts the cry, and the words have to stay until it ends.
        EXPECT_EQ(game.stage().text_box.visible, !c.at_once);
        game.frames(40);
        EXPECT_FALSE(game.stage().text_box.visible);
        EXPECT_EQ(cries(), 1);
        EXPECT_FALSE(script_busy(game.world()));
    }
}

/// Until the next ones come.
TEST(Gen1Scenes, WordsThatWereReadGoNeitherTooEarlyNorAlong) {
    struct Case {
        const char* what;
        const char* behind; ///< them
        bool stand;
    };
    const Case cases[] = {
        {"the script listens once more",
         R"({"op": "sound", "what": "cry", "index": 9}, {"op": "sound", "what": "wait"})", true},
        {"it cries on another map",
         R"({"op": "warp_to", "map": 13, "warp": 0}, {"op": "sound", "what": "cry", "index": 9})",
         false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Scenes scenes;
        add_sounds(scenes.country.cartridge());
        TestMap other(MapId{0, 13}, {"....", "...."});
        other.events.warps = {{.cell = {1, 1}, .destination = 0, .map = MEADOW}};
        add_map(scenes.country.cartridge(), other);
        scenes.meadow.events.objects = {{.cell = {4, 4}, .sprite = 1, .text = 1}};
        scenes.meadow.texts = {boost::json::parse(
            std::string(R"({"script": [{"op": "text", "text": "Look!", "prompt": true}, )") +
            c.behind + R"(, {"op": "text", "text": "Oh."}]})")};
        PlayedWorld& game = scenes.begin({4, 5});
        game.turn(Button::UP);
        game.press(Button::A);
        game.frames(40);
        game.ear.effect_frames = 20;
        game.press(Button::A);
        const Gen2TextBox& box = game.stage().text_box;
        int frames = 0;
        // Walks through the frames in which the old words are gone and the next have not come. The
        // box stays up empty when the script goes on here, and is away when it leads to another
        // map.
        for (; frames < 60 && box.text_lines().empty(); ++frames) {
            EXPECT_EQ(box.visible, c.stand) << frames;
            game.frames(1);
        }
        // Makes sure that there was such a gap and the loop really looked at it.
        EXPECT_GT(frames, 10);
        EXPECT_EQ(game.read(), std::vector<std::string>{"Oh."});
    }
}

TEST(Gen1Scenes, TheFlutesWordsAreOverOnceTheCompanionAnswers) {
    Scenes scenes("ostrin");
    // An empty list of commands stands for each emotion except the one this test needs, which
    // plays the first cry.
    List emotions(Gen1Layout::ZUMBREL_EMOTIONS, Value(List()));
    emotions[Gen1Layout::ZUMBREL_EMOTION_OSSARD_ASLEEP] =
        List{Record{{"cmd", "pcm"}, {"value", 0}}};
    scenes.country.cartridge()
        .manifest("zumbrel", Record{{"emotions", emotions}, {"cries", List{2000}}})
        .manifest("special_text", Record{{"vell_flute", Record{{"had_effect", "What a tune!"}}}});
    PlayedWorld& game = scenes.begin({4, 5}, with_companion());
    // The results are handed to the stage directly, so no item has to be used.
    show_script_results(game.stage(), game.world().gen1_scripts->play_flute(game.world(), true));
    game.frames(40);
    EXPECT_TRUE(game.stage().text_box.visible);
    game.press(Button::A);
    game.frames(10);
    EXPECT_TRUE(script_busy(game.world())) << "it still cries";
    EXPECT_FALSE(game.stage().text_box.visible);
}

/// Who hurries leaves while it plays. The next map has a song that does not end.
TEST(Gen1Scenes, NobodyOutsideWaitsForTheNursesJingle) {
    constexpr MapId CENTRE{0, 41};
    constexpr int CRIED = 9;
    Scenes scenes;
    add_sounds(scenes.country.cartridge());
    TestMap centre(CENTRE, {"....", "....", "....", ".D.."});
    centre.tileset = 4;
    centre.events.objects = {{.cell = {1, 1}, .sprite = 1, .text = 1}};
    centre.events.warps = {{.cell = {1, 3}, .destination = 0, .map = MEADOW}};
    centre.texts = {Record{{"command", Gen1Layout::TEXT_SCRIPT_VELLCENTER_NURSE}}};
    add_map(scenes.country.cartridge(), centre);
    scenes.meadow.events.warps = {{.cell = {5, 5}, .destination = 0, .map = CENTRE}};
    scenes.state(0, R"([{"op": "sound", "what": "cry", "index": 9},
                        {"op": "flag", "flag": 9, "set": true},
                        {"op": "set_map_script", "byte": 7, "value": 1}])");
    // State 1 does nothing, so the cry is asked for once.
    scenes.state(1, "[]");
    // begin() would start on the meadow; here the game starts in the centre, so both maps are
    // stored by hand.
    add_map(scenes.country.cartridge(), scenes.meadow);
    PlayedWorld game(scenes.country, CENTRE, {1, 2});
    // A song never ends, so a script that waited for it would hang.
    game.ear.songs_last = true;
    game.turn(Button::UP);
    game.press(Button::A);
    // Answers the nurse until she has no more to say, with 40 presses as the limit.
    for (int presses = 0; presses < 40 && script_busy(game.world()); ++presses) {
        game.frames(20);
        game.press(Button::A);
    }
    game.hold(Button::DOWN, 40);
    game.frames(100);
    ASSERT_EQ(map_id(game.world()), MEADOW);
    // The flag is set behind the cry, so it shows that the cry was not held up by the jingle.
    EXPECT_TRUE(game.world().state->is_event_flag_active(CRIED));
}

/// Like any other press that a text asks for.
TEST(Gen1Scenes, APressBehindASoundOrAPictureIsHeard) {
    struct Case {
        const char* shown;
        bool arrow; ///< in the text box; a picture has its own
    };
    const Case cases[] = {
        {R"({"op": "text", "text": "Krr!"}, {"op": "sound", "what": "cry", "index": 9},
            {"op": "sound", "what": "wait"})",
         true},
        {R"({"op": "picture", "species": 9})", false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.shown);
        Scenes scenes;
        add_sounds(scenes.country.cartridge());
        scenes.meadow.events.objects = {{.cell = {4, 4}, .sprite = 1, .text = 1}};
        scenes.meadow.texts = {boost::json::parse(std::string(R"({"script": [)") + c.shown + "]}")};
        PlayedWorld& game = scenes.begin({4, 5});
        game.turn(Button::UP);
        game.press(Button::A);
        game.frames(80);
        bool arrow = false;
        // Two blink periods show the arrow at least once, whatever phase it is in at the start.
        for (int frame = 0; frame < 2 * Gen2TextBox::CURSOR_BLINK_FRAMES; ++frame) {
            game.frames(1);
            arrow |= game.stage().text_box.visible && game.stage().text_box.cursor_visible();
        }
        EXPECT_EQ(arrow, c.arrow);
        game.ear.effects.clear();
        game.press(Button::A);
        // The press makes the one sound that is counted; the cry was cleared away before.
        EXPECT_EQ(game.ear.effects.size(), 1u);
        EXPECT_FALSE(script_busy(game.world()));
    }
}

TEST(Gen1Scenes, WhoAsksAgainLeavesHisWordsThere) {
    Scenes scenes;
    scenes.meadow.events.objects = {{.cell = {4, 4}, .sprite = 1, .text = 1}};
    scenes.meadow.texts = {boost::json::parse(R"({"script": [{"op": "text", "text": "Help me?"},
        {"op": "choice", "yes": [], "no": [{"op": "delay", "frames": 30}, {"op": "choice",
            "yes": [{"op": "text", "text": "Thanks."}], "no": []}]}]})")};
    PlayedWorld& game = scenes.begin({4, 5});
    game.turn(Button::UP);
    game.press(Button::A);
    // B says no, which leads over a pause of 30 frames to a second choice. A accepts it. Both
    // times the question has to stand in the box, though no node writes it again.
    for (const Button answer : {Button::B, Button::A}) {
        game.frames(60);
        ASSERT_TRUE(script_menu_open(game.stage()));
        EXPECT_TRUE(game.stage().text_box.visible);
        EXPECT_EQ(join_texts(game.stage().text_box.page_lines(), " "), "Help me?");
        game.press(answer);
    }
    game.frames(60);
    EXPECT_EQ(game.read(), std::vector<std::string>{"Thanks."});
}

TEST(Gen1Scenes, EachSoundIsHeardInItsTurn) {
    Scenes scenes;
    add_sounds(scenes.country.cartridge());
    // The first sound is not marked to wait, the next two are, and the last sound node waits for
    // what still plays before the words come.
    scenes.state(0, R"([{"op": "player_coord", "axis": 1, "value": 5, "test": "exactly",
        "else": [], "then": [{"op": "sound", "what": "sound", "index": 10},
                             {"op": "sound", "what": "sound", "index": 11, "wait": true},
                             {"op": "sound", "what": "sound", "index": 12, "wait": true},
                             {"op": "sound", "what": "wait"},
                             {"op": "set_map_script", "byte": 7, "value": 1},
                             {"op": "text", "text": "Open!"}]}])");
    PlayedWorld& game = scenes.begin({4, 5});
    game.ear.effects.clear();
    game.ear.effect_frames = 20;
    game.hold(Button::RIGHT, 30);
    // Three sounds of 20 frames take 60 in all, and they begin only after the step to column 5. So
    // 60 frames are too few and 100 enough.
    game.frames(30);
    EXPECT_FALSE(game.stage().text_box.visible) << "the last one has not ended";
    game.frames(40);
    EXPECT_EQ(game.ear.effects, (std::vector<int>{10, 11, 12}));
    EXPECT_EQ(game.read(), std::vector<std::string>{"Open!"});
}

} // namespace
} // namespace tavrel
