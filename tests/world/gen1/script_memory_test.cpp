/*
 * Checks what passes between scripts and what must not: snapshots stay with their script, while
 * answers, names, marks, defeats and changes to the bag reach those that follow. Scripts meet in
 * two ways here, by map_text leading from one into another within a run, and by several runs one
 * after the other in the same world. The second kind makes the order of the calls in a test part
 * of what it checks.
 */
#include "game/world/gen1/script_memory.h"

#include <gtest/gtest.h>

#include "tests/world/gen1/played_script.h"

namespace tavrel {
namespace {

/// What one script leaves behind for those that it leads into, or that come later.

TEST(Gen1ScriptMemory, EachScriptKeepsItsOwnAnswers) {
    PlayedScript play;
    // Builds a script that notes a flag, sets it, does something else and then speaks if the flag
    // was clear before. Both texts use snapshot 0. Flag 9 is clear and flag 10 is set, so the
    // inner script notes a yes while the outer one holds a no. With a shared snapshot, "Take
    // this." would be lost after the return.
    const auto first_time = [](const char* flag, const char* between, const char* first) {
        return std::string(R"({"script": [{"op": "flag_test", "snapshot": 0, "flag": )") + flag +
               R"(}, {"op": "flag", "set": true, "flag": )" + flag + "}" + between +
               R"(, {"op": "branch", "snapshot": 0, "then": [],
                     "else": [{"op": "text", "text": ")" +
               first + R"("}]}]})";
    };
    play.text(1, first_time("9", R"(, {"op": "map_text", "text": 2})", "Take this."));
    play.text(2, first_time("10", R"(, {"op": "text", "text": "Hello."})", "Nice to meet you."));
    play.person({3, 3}, 1);
    play.open({3, 4});
    play.state().set_event_flag(10);
    EXPECT_EQ(play.talk(), "Hello. / Take this.") << "he has met somebody, but never the player";
    EXPECT_EQ(play.talk(), "Hello.");
}

TEST(Gen1ScriptMemory, AQuestionIsAskedAgainWithoutNewWords) {
    PlayedScript play;
    play.text(1, R"({"script": [{"op": "text", "text": "Help me"}, {"op": "choice",
        "yes": [{"op": "text", "text": "Thanks."}],
        "no": [{"op": "sound", "what": "sound", "index": 3}, {"op": "delay", "frames": 9},
               {"op": "choice", "yes": [{"op": "text", "text": "At last."}], "no": []}]}]})");
    play.person({3, 3}, 1);
    play.open({3, 4});
    // No, then yes. The second choice has no words of its own, and the question has to last
    // through the sound and the pause before it.
    play.choices = {1, 0};
    EXPECT_EQ(play.talk(), "Help me? / Help me? / At last.");
}

TEST(Gen1ScriptMemory, WhatFollowsAShopKnowsWhatWasBought) {
    // The same shop, once as a node and once behind a text. It lies in an arm in both cases, so
    // the nodes after the branch must learn of the purchase from outside their own list.
    for (const char* shop : {R"({"op": "facility", "command": 254, "items": [4]})",
                             R"({"op": "map_text", "text": 1})"}) {
        SCOPED_TRACE(shop);
        PlayedScript play;
        play.country.cartridge().item(4, {{"name", "TEA"}}).trainer(5, {{"name", "HIKER"}});
        play.text(1, R"({"command": 254, "items": [4]})");
        play.open({3, 4});
        play.state().apply_changes({.items = {{4, 1}}, .money = {{0, 700}}, .coins = 50});
        play.answer = [&](const RuntimeRequest& request, RuntimeAnswer&) {
            // The callback is called for the battle as well, and only the shop may change the bag.
            if (request.as<requests::Mart>()) {
                play.state().apply_changes({.items = {{4, 3}}, .money = {{0, 300}}, .coins = 20});
            }
        };
        // The shop leaves 300, less than 400, so he is poor; the 700 from before would make him
        // rich. The rest counts from there too: 3 + 1 items, 300 - 100 money and 20 + 5 coins. The
        // battle stands before the text in the list but is told after it.
        EXPECT_EQ(play.run(std::string(R"([{"op": "branch", "flag": 9, "then": [], "else": [)") +
                           shop + R"(]}, {"op": "trainer_battle", "class": 5},
                     {"op": "has_money", "price": 400, "then": [{"op": "text", "text": "Rich."}],
                      "else": [{"op": "text", "text": "Poor."}]},
                     {"op": "give_item", "item": 4, "count": 1},
                     {"op": "spend_money", "amount": 100}, {"op": "add_coins", "amount": 5}])"),
                  "mart / Poor. / battle");
        EXPECT_EQ(play.state().item_quantity(4), 4);
        EXPECT_EQ(play.state().money(), 200);
        EXPECT_EQ(play.state().values().coins, 25);
    }
}

TEST(Gen1ScriptMemory, OnlyTheLeaderFightsLikeOne) {
    constexpr const char* FIGHT = R"([{"op": "trainer_battle", "class": 5}])";
    PlayedScript play;
    play.country.cartridge().trainer(5, {{"name", "HIKER"}, {"encounter_music", 30}});
    play.open({3, 4});
    std::vector<int> special_moves;
    play.answer = [&](const RuntimeRequest& request, RuntimeAnswer&) {
        special_moves.push_back(request.as<requests::Battle>()->setup.lone_attack);
    };
    // The mark is set in a run of its own and has to wait for the next battle.
    play.run(R"([{"op": "volatile", "name": "gym_leader", "set": true, "value": 3}])");
    play.run(FIGHT);
    play.run(FIGHT);
    // The first battle gets the 3 and uses up the mark, so the second gets 0.
    EXPECT_EQ(special_moves, (std::vector{3, 0}));
    EXPECT_FALSE(play.world().first.gym_leader);
}

TEST(Gen1ScriptMemory, ATrainerKnowsWhatHisScriptHasJustDone) {
    PlayedScript play;
    play.country.cartridge().item(4, {{"name", "TEA"}}).trainer(5, {{"name", "HIKER"}});
    play.text(1, R"({"trainer": {"event_flag": 40, "after": "Good one.", "before_script": [
        {"op": "has_item", "item": 4, "then": [{"op": "text", "text": "Tea!"}],
         "else": [{"op": "text", "text": "Hey!"}]}]}})");
    play.person({3, 2}, 1).trainer_class = 5;
    play.open({3, 4});
    const auto say_with = [&](const char* deed) {
        // The deed and the trainer's text share one run, so he must see the deed before the script
        // has ended.
        return play.run(std::string("[") + deed + R"(, {"op": "map_text", "text": 1}])");
    };
    EXPECT_EQ(say_with(R"({"op": "flag", "flag": 40, "set": true})"), "Good one.");
    EXPECT_EQ(say_with(R"({"op": "flag", "flag": 40, "set": false})"), "Hey! / battle");
    // Clears the flag again, whatever the last battle has made of it, since a beaten trainer would
    // only say "Good one.".
    play.state().set_event_flag(40, false);
    EXPECT_EQ(say_with(R"({"op": "give_item", "item": 4, "count": 1})"), "Tea! / battle");
}

TEST(Gen1ScriptMemory, AScriptKnowsWhatItsTrainerHasDone) {
    PlayedScript play;
    play.country.cartridge().item(4, {{"name", "TEA"}});
    play.text(1, R"({"trainer": {"event_flag": 40, "after_script": [
        {"op": "give_item", "item": 4, "count": 1}, {"op": "text", "text": "More"},
        {"op": "choice", "no": [], "yes": [{"op": "give_item", "item": 4, "count": 1}]}]}})");
    play.person({3, 2}, 1);
    play.open({3, 4});
    play.state().set_event_flag(40);
    constexpr const char* GIVE = R"([{"op": "map_text", "text": 1},
        {"op": "choice", "answered": true, "yes": [{"op": "text", "text": "Mine, too."}], "no": []},
        {"op": "give_item", "item": 4, "count": 1}])";
    // The first run takes only the yes: its second choice counts as answered and reuses it. Gifts
    // are one before the question, one for the yes and one at the end, which makes 3. The no is
    // left for the second run, which gives one before and one at the end, 5 in all.
    play.choices = {0, 1};
    EXPECT_EQ(play.run(GIVE), "More? / Mine, too.");
    EXPECT_EQ(play.state().item_quantity(4), 3) << "one in the place of another";
    EXPECT_EQ(play.run(GIVE), "More?");
    EXPECT_EQ(play.state().item_quantity(4), 5);
}

TEST(Gen1ScriptMemory, NamesStayForTheNextScript) {
    constexpr const char* TOOK = R"([{"op": "text", "text": "He took <RAM_CD6D>!"}])";
    PlayedScript play;
    play.country.cartridge().item(4, {{"name", "TEA"}}).species(25, {{"name", "MOSS"}});
    play.text(1, R"({"text": "<RAM_CD6D>!"})");
    play.person({3, 3}, 1);
    play.open({3, 4});
    EXPECT_EQ(play.run(TOOK), "He took !") << "nobody has a name yet";
    play.run(R"([{"op": "name_species", "species": 25, "buffer": 52589}])");
    EXPECT_EQ(play.run(TOOK), "He took MOSS!");
    EXPECT_EQ(play.run(R"([{"op": "name_item", "item": 4},
                           {"op": "text", "text": "<RAM_CD6D> and <RAM_CF4B>"}])"),
              "TEA and TEA")
        << "what the script itself has named comes first";
    EXPECT_EQ(play.talk(), "MOSS!");
    // Without a species there is no name to find, and the empty one must replace MOSS instead of
    // leaving it there.
    play.run(R"([{"op": "name_species", "buffer": 52589}])");
    EXPECT_EQ(play.run(TOOK), "He took !") << "somebody whom only the cartridge knows";
}

TEST(Gen1ScriptMemory, ADefeatIsOverOnAnotherMap) {
    constexpr const char* LOST = R"([{"op": "battle_outcome", "outcome": "lost",
        "then": [{"op": "text", "text": "Again?"}], "else": [{"op": "text", "text": "Hello."}]}])";
    PlayedScript play;
    play.open({3, 4});
    play.answer = [](const RuntimeRequest&, RuntimeAnswer& answer) {
        answer.outcome = BattleOutcome::LOST;
    };
    play.run(R"([{"op": "wild_battle", "species": 25, "level": 5}])");
    EXPECT_EQ(play.run(LOST), "Again?");
    // Map 37 is the house. The defeat outlasts the end of its script, as the run before this
    // shows, but not the change of map.
    play.run(R"([{"op": "warp_to", "map": 37, "warp": 0}])");
    EXPECT_EQ(play.run(LOST), "Hello.");
    EXPECT_EQ(play.run(R"([{"op": "battle_outcome", "outcome": "won", "else": [],
                            "then": [{"op": "text", "text": "Take this."}]}])"),
              "")
        << "which makes it no victory";
}

} // namespace
} // namespace tavrel
