/*
 * Plays small JSON scripts in a tiny world and compares what the player is told, and what the
 * state then holds, with what is expected. Where a test needs names or stored texts, it puts them
 * in before open(), which adds the maps and starts the world; only after that does it call run()
 * or talk(). Both return what was told, joined by " / ", and answer requests on the way. A test
 * steers those answers through choices, where 0 is yes, or through a callback that may also look
 * into the state while a request is waiting.
 */
#include "game/world/gen1/node_table.h"

#include <gtest/gtest.h>

#include "game/core/random.h"
#include "game/rom/rom_registry.h"
#include "game/world/gen1/sites.h"
#include "tests/world/gen1/played_script.h"

namespace tavrel {
namespace {

// The loop takes the operations as numbers from 0 to NODE_OPS - 1, so one that is added below that
// bound without a handler fails here under its name.
TEST(Gen1Nodes, EveryOperationHasAHandler) {
    for (int op = 0; op < NODE_OPS; ++op) {
        EXPECT_TRUE(handler_of(static_cast<NodeOp>(op))) << name_of(static_cast<NodeOp>(op));
    }
}

/// Runs a test node and says which arm it took.
std::string side_of(PlayedScript& play, std::string node) {
    // The arms go in front of the last closing brace, so just the last node gets them and those
    // before it run as they are. That brace must belong to the test node itself: one that ends in
    // a list of cells still works, because its own brace comes after those of the cells.
    node.insert(node.rfind('}'), R"(, "then": [{"op": "text", "text": "then"}],
                                      "else": [{"op": "text", "text": "else"}])");
    // The nodes arrive as a bare row with commas between them and become a JSON list only here.
    return play.run("[" + node + "]");
}

// Many of these nodes change something first and ask about it in the same script, so the answer
// must count what the script has done so far. The others ask at once and lean on the state that
// the loop below prepares.
TEST(Gen1Nodes, SeeWhatThoseBeforeThemHaveDone) {
    struct Case {
        const char* what;
        const char* nodes; ///< the last one is a test
        // The text of an arm is its own name, so this is also the whole transcript: a node that
        // told or asked something else on the way would fail.
        const char* side;
    };
    // Some of the numbers: byte 250 with offset 10 makes 260, which wraps to 4, and -2 + 4 is flag
    // 2, which is set. The range from 15 with count 3 sets 15, 16 and 17; nine flags from 8 end at
    // 16 and hold two of them, sixteen end at 23 and hold three. Of 700, spending 500 leaves 200,
    // too little for a price of 500. Adding 10000 coins stops at 9999. Engine flags 35 and 38 are
    // badge bits 0 and 3, and mask 7 leaves only bit 0, which is the value 1.
    const Case cases[] = {
        {"a flag", R"({"op": "flag", "flag": 9, "set": true}, {"op": "branch", "flag": 9})",
         "then"},
        {"one of several flags", R"({"op": "branch", "flag": 9, "either": [1, 2]})", "then"},
        {"all of several flags", R"({"op": "branch", "flag": 2, "all": [1]})", "else"},
        {"a flag that must be clear", R"({"op": "branch", "flag": 2, "clear": [2]})", "else"},
        {"a flag as it was before",
         R"({"op": "flag_test", "snapshot": 1, "flag": 9}, {"op": "flag", "flag": 9, "set": true},
            {"op": "branch", "snapshot": 1})",
         "else"},
        {"a flag that a byte chooses, which wraps",
         R"({"op": "scratch", "address": 7, "value": 250},
            {"op": "branch", "flag": -2, "index_source": 7, "index_offset": 10})",
         "then"},
        {"a badge that was won just now",
         R"({"op": "flag", "engine": true, "flag": 35, "set": true}, {"op": "badge", "badge": 0})",
         "then"},
        {"how many badges there are",
         R"({"op": "flag", "engine": true, "flag": 36, "set": true},
            {"op": "badge_count", "count": 1})",
         "then"},
        {"exactly two switches",
         R"({"op": "flag_range", "first": 15, "count": 3, "set": true},
            {"op": "flag_count", "first": 8, "flags": 9, "count": 2, "test": "exactly"})",
         "then"},
        {"more switches than asked for",
         R"({"op": "flag_range", "first": 15, "count": 3, "set": true},
            {"op": "flag_count", "first": 8, "flags": 16, "count": 2, "test": "exactly"})",
         "else"},
        {"money that was spent",
         R"({"op": "spend_money", "amount": 500}, {"op": "has_money", "price": 500})", "else"},
        {"coins", R"({"op": "add_coins", "amount": 10000},
                     {"op": "has_coins", "coins": 9999, "test": "exactly"})",
         "then"},
        {"an item", R"({"op": "take_item", "item": 4}, {"op": "has_item", "item": 4})", "else"},
        {"a drink for the guard", R"({"op": "guard_drink", "items": [60, 4]})", "then"},
        {"bytes that wrap", R"({"op": "scratch", "address": 7, "value": 255},
                               {"op": "scratch", "address": 8, "from": 7, "offset": 1},
                               {"op": "scratch_test", "address": 8, "value": 0})",
         "then"},
        {"where the player stands",
         R"({"op": "player_in_array", "cells": [{"x": 1, "y": 1}, {"x": 3, "y": 4}],
             "then": [], "else": []}, {"op": "coord_index", "index": 2})",
         "then"},
        {"a coordinate", R"({"op": "player_coord", "axis": 0, "value": 5, "test": "below"})",
         "then"},
        {"where he looks", R"({"op": "facing", "facing": 4})", "then"},
        {"where he was turned",
         R"({"op": "player_facing", "facing": 8}, {"op": "facing", "facing": 8})", "then"},
        {"a mark", R"({"op": "volatile_test", "name": "gym_quiz_answered"})", "else"},
        {"a mark that was set", R"({"op": "volatile", "name": "gym_quiz_answered", "set": true},
                                   {"op": "volatile_test", "name": "gym_quiz_answered"})",
         "then"},
        {"a mark that was cleared", R"({"op": "volatile", "name": "gym_leader", "set": false},
                                       {"op": "volatile_test", "name": "gym_leader"})",
         "else"},
        {"a mark as it was before",
         R"({"op": "flag_test", "snapshot": 1,
             "question": [{"op": "volatile_test", "name": "gym_leader"}]},
            {"op": "volatile", "name": "gym_leader", "set": false},
            {"op": "branch", "snapshot": 1})",
         "then"},
        {"where he was put", R"({"op": "set_player_coord", "axis": 1, "value": 6},
                                {"op": "player_coord", "axis": 1, "value": 6})",
         "then"},
        {"where he was put, in a list",
         R"({"op": "set_player_coord", "axis": 0, "value": 9},
            {"op": "player_in_array", "cells": [{"x": 3, "y": 9}]})",
         "then"},
        {"some of the badges",
         R"({"op": "flag", "engine": true, "flag": 35, "set": true},
            {"op": "flag", "engine": true, "flag": 38, "set": true},
            {"op": "badges_byte", "value": 1, "mask": 7})",
         "then"},
        {"an engine flag that a byte chooses",
         R"({"op": "flag", "engine": true, "flag": 267, "set": true},
            {"op": "scratch", "address": 7, "value": 3},
            {"op": "branch", "engine": true, "flag": 264, "index_source": 7})",
         "then"},
        {"whose number a script has left",
         R"({"op": "scratch", "address": 53011, "value": 3}, {"op": "talking_to", "object": 2})",
         "then"},
        {"who rides", R"({"op": "riding"})", "else"},
        {"who was put on a bicycle", R"({"op": "set_riding", "mode": 1}, {"op": "riding"})",
         "then"},
        {"a battle that nobody fought", R"({"op": "battle_outcome", "outcome": "won"})", "then"},
        {"the first friend", R"({"op": "set_starter", "who": "player", "value": 84},
                                {"op": "starter", "who": "player", "value": 84})",
         "then"},
        {"from what the map is drawn", R"({"op": "tileset", "tileset": 4})", "else"},
        {"a tile that is seen", R"({"op": "screen_tile", "screen": 168, "tile": 44})", "then"},
        {"nobody at the wire", R"({"op": "serial_status", "status": 255})", "then"},
        {"chance", R"({"op": "random", "below": 1})", "then"},
        {"a bit of it", R"({"op": "random_bit", "bit": 0})", "else"},
        {"a part of a random number", R"({"op": "random", "value": 0, "mask": 6, "shift": 1})",
         "then"},
        {"how far into a list he stands, for later",
         R"({"op": "player_in_array", "cells": [{"x": 1, "y": 1}, {"x": 3, "y": 4}],
             "then": [], "else": []}, {"op": "scratch", "address": 7, "from": "coord_index",
             "offset": 5}, {"op": "scratch_test", "address": 7, "value": 7})",
         "then"},
        {"the same, counted from another place",
         R"({"op": "player_in_array", "cells": [{"x": 1, "y": 1}, {"x": 3, "y": 4}],
             "then": [], "else": []}, {"op": "save_coord_index", "value": -1, "offset": -1},
            {"op": "saved_coord_index", "index": 1, "test": "exactly"})",
         "then"},
        {"a companion that is not there",
         R"({"op": "zumbrel_test", "what": "happiness", "below": 256})", "else"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // A new world for each case, since flags, money and marks would otherwise pass from one
        // case to the next.
        PlayedScript play;
        play.country.cartridge().item(4, {{"name", "TEA"}});
        // He stands on the second cell of the lists above, which gives index 2, as they count from
        // 1. With offset 5 that is stored as 7, and with offset -1 it is saved as 1. Axis 0 is y:
        // setting it to 9 puts him at {3, 9}, where the list then finds him.
        play.open({3, 4});
        // The mark has to be set at first, or the case that clears it would prove nothing. The
        // snapshot case takes its answer before the clearing and so still says "then".
        play.world().first.gym_leader = true;
        // Flag 2 alone is set: "either" is content with it, "all" fails because flag 1 is clear,
        // and "clear" fails because flag 2 is not.
        play.state().set_event_flag(2);
        // One item 4 is enough for the guard, who finds it second in his list, and taking it
        // leaves none for has_item.
        play.state().apply_changes({.items = {{4, 1}}, .money = {{0, 700}}});
        EXPECT_EQ(side_of(play, c.nodes), c.side);
    }
}

TEST(Gen1Nodes, ReadTheTextsAndTheStateThatWereChosenJustNow) {
    PlayedScript play;
    play.text(1, R"({"text": "Old."})");
    // The key is the number that text_table chooses. Its list is counted from 1 like the map's own
    // texts, so text 1 is the first entry and takes the place of "Old.".
    play.here.more["alternate_texts"] = boost::json::parse(R"({"2": [{"text": "New!"}]})");
    // A state is found by its id and not by its position: id 5 is the second entry here.
    play.here.scripts.states = boost::json::parse(R"([
        {"id": 0, "nodes": [{"op": "text", "text": "Before"}]},
        {"id": 5, "nodes": [{"op": "text", "text": "After"}]}])")
                                   .as_array();
    play.open({3, 4});
    // Both choices are made and used in one run, so map_text and map_script_table must see the
    // table and the byte as the nodes before them left them, not as they were when the script
    // began.
    EXPECT_EQ(play.run(R"([{"op": "text_table", "table": 2}, {"op": "map_text", "text": 1},
                           {"op": "set_map_script", "byte": 7, "value": 5},
                           {"op": "map_script_table", "byte": 7}])"),
              "New! / After");
}

TEST(Gen1Nodes, ABrokenScriptPlaysNothing) {
    PlayedScript play;
    // The unknown node comes last on purpose of the check: the flag and the text in front of it
    // must not happen either, so a script has to be found broken before its first node takes
    // effect. The words outside the script do not depend on it.
    play.text(1, R"({"text": "Hm.", "script": [{"op": "flag", "flag": 5, "set": true},
                     {"op": "text", "text": "Never"}, {"op": "unknown"}]})");
    play.text(2, R"({"script": [{"op": "map_text", "text": 2}]})");
    // Flag 6 is clear, so the else arm is taken and the unknown node in the other one is not
    // reached.
    play.text(3, R"({"script": [{"op": "branch", "flag": 6, "then": [{"op": "unknown"}],
                     "else": [{"op": "text", "text": "Fine."}]}]})");
    // The three stand side by side in row 1, and the player below them faces up, so moving him
    // along row 2 chooses whom he talks to.
    play.person({1, 1}, 1);
    play.person({2, 1}, 2);
    play.person({3, 1}, 3);
    play.open({1, 2});
    EXPECT_EQ(play.talk(), "Hm.") << "the first words are there all the same";
    EXPECT_FALSE(play.state().is_event_flag_active(5));
    // The cell is set directly, without a step, which leaves his facing as open() set it.
    play.world().player.cell = {2, 2};
    EXPECT_EQ(play.talk(), "") << "a text that leads into itself";
    play.world().player.cell = {3, 2};
    EXPECT_EQ(play.talk(), "Fine.") << "an arm that is not taken does no harm";
}

TEST(Gen1Nodes, ListsMayLieDeepWithinEachOther) {
    std::string nested = R"({"op": "text", "text": "Deep."})";
    for (int level = 0; level < 40; ++level) {
        // Flag 6 is clear, so the way leads through the else arm on all 40 levels down to the
        // text. A level adds an object and a list to the JSON: 40 * 2, with the outer list and the
        // innermost object, is a depth of 82, which stays below the limit of 100 that run() sets.
        nested = R"({"op": "branch", "flag": 6, "then": [], "else": [)" + nested + "]}";
    }
    PlayedScript play;
    play.open({3, 4});
    EXPECT_EQ(play.run("[" + nested + "]"), "Deep.");
}

TEST(Gen1Nodes, SetFlagsOnlyAsFarAsThereAre) {
    PlayedScript play;
    play.open({3, 4});
    // The range starts two flags before the end and asks for far more than there are. It is cut
    // off after 2559, and the script goes on to its text instead of failing.
    EXPECT_EQ(play.run(R"([{"op": "flag_range", "first": 2558, "count": 2000000000, "set": true},
                           {"op": "text", "text": "Done."}])"),
              "Done.");
    EXPECT_TRUE(play.state().is_event_flag_active(2559));
    // One past the last flag: asking for it must simply answer no.
    EXPECT_FALSE(play.state().is_event_flag_active(2560));
}

TEST(Gen1Nodes, TheGameBeginsAnewAfterTheCredits) {
    PlayedScript play;
    play.open({3, 4});
    // The hall is a request, told by its kind, and the nodes behind it still run once it has been
    // answered.
    EXPECT_EQ(play.run(R"([{"op": "hall_of_fame"}, {"op": "flag", "flag": 6, "set": true},
                           {"op": "text", "text": "The end."}])"),
              "hall_of_fame / The end.");
}

// It is saved before the hall, and whoever leaves there must find the league ready again.
TEST(Gen1Nodes, WhatIsSavedAfterTheHallHappensBeforeIt) {
    PlayedScript play;
    play.open({3, 4});
    bool ready = false;
    play.answer = [&](const RuntimeRequest& request, RuntimeAnswer&) {
        // The callback runs while the hall is still waiting for its answer, so flag 6 must be set
        // by then although its node comes later in the list. The |= keeps a yes when other
        // requests follow.
        ready |= request.as<requests::HallOfFame>() && play.state().is_event_flag_active(6);
    };
    play.run(R"([{"op": "hall_of_fame"}, {"op": "flag", "flag": 6, "set": true},
                 {"op": "save_game"}])");
    EXPECT_TRUE(ready);
}

TEST(Gen1Nodes, NamesComeIntoTheTextsThatFollow) {
    PlayedScript play;
    play.country.cartridge()
        .item(4, {{"name", "TEA"}})
        .item(5, {{"name", "SALT"}})
        .species(25, {{"name", "MOSS"}, {"index", 84}});
    play.open({3, 4});
    // The starter is stored as 84, which is the index of species 25 and not its number, so the
    // name has to be looked up by index. Without a buffer the name goes to CD6D.
    EXPECT_EQ(play.run(R"([{"op": "set_starter", "who": "rival", "value": 84},
                           {"op": "name_species", "from": "rival_starter"},
                           {"op": "text", "text": "<RIVAL> takes <RAM_CD6D>!"}])"),
              "BO takes MOSS!");
    // 52589 is 0xCD6D, the address in the text's placeholder. The item's name goes to CF4B and
    // leaves the name in CD6D alone, so both can stand in one sentence.
    EXPECT_EQ(play.run(R"([{"op": "name_species", "species": 25, "buffer": 52589},
                           {"op": "name_item", "item": 4},
                           {"op": "text", "text": "<PLAYER>: <RAM_CD6D> has <RAM_CF4B>, <RIVAL>"}])"),
              "ANA: MOSS has TEA, BO");

    constexpr int HIDDEN = 3;
    // The id is made from the kind, the source, the map's number and the number of the hidden
    // item. It must match the "hidden" of the node below, or the patch would lie somewhere else
    // and the node would say TEA.
    const auto check = event_check_id(CheckKind::ITEM, static_cast<int>(SiteSource::HIDDEN),
                                      PlayedScript::HERE.number, HIDDEN);
    // Without the patch the last expectation would mean nothing, so the test stops here if it is
    // refused.
    ASSERT_TRUE(play.country.content().patch("check", "mod", check, {{"item", 5}}));
    EXPECT_EQ(play.run(R"([{"op": "name_item", "item": 4, "hidden": 3},
                           {"op": "text", "text": "Found <RAM_CF4B>!"}])"),
              "Found SALT!")
        << "what a mod has put there";
}

TEST(Gen1Nodes, AGiftIsCalledByItsOwnName) {
    PlayedScript play;
    play.country.cartridge().item(4, {{"name", "TEA"}}).species(25, {{"name", "MOSS"}});
    play.open({3, 4});
    // Species 9 gets no name on this cartridge. The gift must put its own name where the text
    // looks for one: first TEA from the item, then MOSS from the mirelk, though nothing between
    // them names either.
    EXPECT_EQ(play.run(R"([{"op": "name_species", "species": 9, "buffer": 52589},
                           {"op": "give_item", "item": 4, "count": 1},
                           {"op": "text", "text": "<RAM_CD6D>!"},
                           {"op": "give_mirelk", "species": 25, "level": 5, "buffer": 52589},
                           {"op": "text", "text": "<RAM_CD6D>!"}])"),
              "TEA! / mirelk / MOSS!");
}

TEST(Gen1Nodes, AQuestionStandsThereThroughAPause) {
    PlayedScript play;
    // 54087 is 0xD347, the address in <NUM_D347>. This entry ties it to the player's money, so the
    // text shows 700.
    play.country.cartridge().manifest("special_text_ram", Record{{"player_money", 54087}});
    play.open({3, 4});
    play.state().apply_changes({.money = {{0, 700}}});
    // The pause parts the words from their choice, so they are told twice: once as a text, and
    // once as the question, to which the transcript adds a second question mark.
    EXPECT_EQ(play.run(R"([{"op": "text", "text": "All <NUM_D347>?"}, {"op": "delay", "frames": 9},
                           {"op": "choice", "yes": [{"op": "text", "text": "Thanks."}],
                            "no": []}])"),
              "All 700? / All 700?? / Thanks.")
        << "the question is told with its answers, too";
    // No to the first question and yes to the second. Nothing parts "Well" from its choice here,
    // so it is told just as a question.
    play.choices = {1, 0};
    EXPECT_EQ(play.run(R"([{"op": "text", "text": "Well"}, {"op": "choice", "yes": [],
                           "no": [{"op": "choice", "yes": [{"op": "text", "text": "Good."}],
                                   "no": []}]}])"),
              "Well? / Well? / Good.")
        << "somebody asks again without another word";
    // The list of choices is empty by now, so the answer is yes.
    EXPECT_EQ(play.run(R"([{"op": "text", "text": "Well"}, {"op": "choice", "answered": true,
                            "yes": [{"op": "text", "text": "Good."}], "no": []}])"),
              "Well? / Good.")
        << "nobody has asked yet, whatever the script believes";
    EXPECT_EQ(play.run(R"([{"op": "choice", "yes": [], "no": []}, {"op": "text", "text": "Oh."}])"),
              "Oh.")
        << "a question without words and without an answer that matters";
}

TEST(Gen1Nodes, MenusResolveTheirRowsBeforehand) {
    constexpr const char* MENU = R"([{"op": "text", "text": "Which?"},
        {"op": "menu", "box": {}, "entries": ["ONE", "TWO"]},
        {"op": "menu_row", "row": 1, "then": [{"op": "text", "text": "Two!"}],
         "else": [{"op": "menu_cancel", "then": [{"op": "text", "text": "None"}],
                   "else": [{"op": "text", "text": "One!"}]}]}])";
    PlayedScript play;
    play.open({3, 4});
    int row = 0;
    std::string question;
    // The callback holds row by reference, so one callback serves all three runs. It reads the
    // request as a menu without asking, which is right as long as MENU makes no other request.
    play.answer = [&](const RuntimeRequest& request, RuntimeAnswer& answer) {
        question = request.as<requests::ScriptMenu>()->text;
        answer.row = row;
    };
    // Row 0 is neither row 1 nor a cancel and ends in the innermost arm. A cancelled menu answers
    // -1.
    EXPECT_EQ(play.run(MENU), "gen1_menu / One!");
    EXPECT_EQ(question, "Which?") << "it stands beside the menu";
    row = 1;
    EXPECT_EQ(play.run(MENU), "gen1_menu / Two!");
    row = -1;
    EXPECT_EQ(play.run(MENU), "gen1_menu / None");
}

TEST(Gen1Nodes, AMenuThatAnswersOpensAgain) {
    PlayedScript play;
    play.open({3, 4});
    // One row for each time the menu opens: 1 replies "Poison", 0 replies "Sleep", and 2 is in
    // "quit" and ends it. The callback needs a row left whenever it is called, so a change that
    // opens the menu more often needs more rows here.
    std::deque<int> rows{1, 0, 2};
    play.answer = [&](const RuntimeRequest& request, RuntimeAnswer& answer) {
        EXPECT_EQ(request.values_record()["grid"], (List{List{0, 1}, List{2}})) << "mods see it";
        answer.row = rows.front();
        rows.pop_front();
    };
    EXPECT_EQ(
        play.run(R"([{"op": "help_menu", "box": {}, "rows": [], "quit": [2], "grid": [[0, 1], [2]],
                            "replies": ["Sleep", "Poison", ""]}, {"op": "text", "text": "Bye"}])"),
        "gen1_menu / Poison / gen1_menu / Sleep / gen1_menu / Bye");
}

TEST(Gen1Nodes, TheAideCountsBeforeHeGives) {
    constexpr const char* AIDE = R"([{"op": "hollicks_aide", "requirement": 2, "item": 4,
        "got": [{"op": "flag", "flag": 70, "set": true}], "other": []}])";
    PlayedScript play;
    play.country.cartridge()
        .item(4, {{"name", "TEA"}})
        .manifest("special_text", Record{{"hollicks_aide", Record{{"hi", "<NUM_FFDB>"},
                                                                  {"uh_oh", "only<NUM_FFDD>"},
                                                                  {"here_you_go", "Here"},
                                                                  {"got_item", "<RAM_1>"},
                                                                  {"come_back", "Come back"}}}});
    play.open({3, 4});
    // Only the first question is refused; the two later runs find no choice left and say yes.
    play.choices = {1};
    EXPECT_EQ(play.run(AIDE), "  2? / Come back");
    // Numbers fill three places, hence the two spaces before the 0. Nothing is caught yet, and 0
    // is less than the 2 required.
    EXPECT_EQ(play.run(AIDE), "  2? / only  0");
    // Two caught species just meet the requirement. The nodes under "got" run along with the gift,
    // which flag 70 shows.
    play.state().apply_changes({.caught_species = {{1, true}, {2, true}}});
    EXPECT_EQ(play.run(AIDE), "  2? / Here / TEA");
    EXPECT_EQ(play.state().item_quantity(4), 1);
    EXPECT_TRUE(play.state().is_event_flag_active(70));
}

TEST(Gen1Nodes, TheSecondLockLiesWhereTheTableSays) {
    constexpr const char* CAN = R"([{"op": "gym_trash", "can": %d, "row_size": 5, "table": %s,
        "trash": [{"op": "text", "text": "trash"}], "reset": [{"op": "text", "text": "reset"}],
        "first_lock": [{"op": "text", "text": "first"}],
        "second_lock": [{"op": "text", "text": "second"}]}])";
    // Row 2 has the mask 3 and the cans 3, 4, 5 and 6.
    constexpr const char* TABLE = "[0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 3, 3, 4, 5, 6]";
    const auto search = [&](PlayedScript& play, int can) {
        return play.run(format_text(CAN, can, TABLE));
    };
    PlayedScript play;
    play.open({3, 4});
    // The world gets a pointer, so the numbers must live until the last search. The second, 0x0C,
    // is 12, the can that the reset leaves as the new first lock.
    ScriptedRandom random{0x20, 0x0C};
    play.world().random.script = &random;
    // With can 2 as the first lock, opening it leads to row 2 of the table, which is entries 10 to
    // 14.
    play.state().change(
        [](WorldValues& values) { return values.gen1_bytes.set("first_lock_trash_can", 2); });
    // Can 0 is searched twice: before the first lock is open it is mere trash and changes nothing,
    // afterwards it is a wrong guess and starts the search over.
    EXPECT_EQ(search(play, 0), "trash");
    EXPECT_EQ(search(play, 2), "first");
    EXPECT_EQ(search(play, 0), "reset") << "in these editions can 0 is no second lock";
    EXPECT_EQ(play.state().values().gen1_bytes.of("first_lock_trash_can"), 12);
}

} // namespace
} // namespace tavrel
