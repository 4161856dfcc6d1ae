/*
 * Plays a fight in a league room of the first generation to its end and checks where the room's
 * script stands afterwards. League builds a home town and a room beside it, whose state number
 * lives in script byte 8, and challenge() walks in, gathers what is said and reports an outcome
 * without playing the battle. A loss has to lead home with the room back in state 0, and a win has
 * to bring the prize once. save() and open() put a reload between visits, and open() must come
 * before anything that uses game().
 */
#include <gtest/gtest.h>

#include "game/gen1/layout/script/memory.h"
#include "game/save/save_data.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/screen/battles/battle_door.h"
#include "game/world/screen/battles/battle_end.h"
#include "game/world/screen/world_saving.h"
#include "test_game/test_maps.h"
#include "test_game/test_sounds.h"
#include "tests/world/screen/played_world.h"

namespace tavrel {
namespace {

constexpr MapId HOME{0, 0}, ROOM{0, 120};
// BYTE and PRIZE repeat the 8 and the 50 in the JSON scripts below; a change here has to be made
// there as well.
constexpr int BYTE = 8, PRIZE = 50, HOME_SONG = 1, ROOM_SONG = 2;

/// How a room's script goes about its fight.
struct Room {
    const char* what;
    const char* states;
    bool talks; ///< the player has to speak to whoever waits there
};
// In the first room the script begins the fight itself and moves on to state 3. The other two
// never set state 2 in their own nodes, so the fight with the trainer has to put them there; what
// follows is done by that state in one and by the room's second text in the other.
constexpr Room ROOMS[] = {
    {"the champion's script leads the player in and begins the fight",
     R"([{"id": 0, "nodes": [{"op": "set_map_script", "byte": 8, "value": 1}]},
         {"id": 1, "nodes": [{"op": "walk", "moves": [{"direction": 1, "steps": 3}]},
                             {"op": "set_map_script", "byte": 8, "value": 2}]},
         {"id": 2, "nodes": [{"op": "text", "text": "Fight me!"},
                             {"op": "trainer_battle", "class": 5},
                             {"op": "set_map_script", "byte": 8, "value": 3}]},
         {"id": 3, "nodes": [{"op": "battle_outcome", "outcome": "lost",
             "then": [{"op": "sound", "what": "music", "index": 9, "bank": 2},
                      {"op": "set_map_script", "byte": 8, "value": 0}],
             "else": [{"op": "text", "text": "Take this prize."},
                      {"op": "flag", "flag": 50, "set": true},
                      {"op": "set_map_script", "byte": 8, "value": 4}]}]}])",
     false},
    {"a trainer's script only looks at what came of it, and has a word for whoever lost",
     R"([{"id": 0, "nodes": []},
         {"id": 2, "nodes": [{"op": "battle_outcome", "outcome": "lost",
             "then": [{"op": "delay", "frames": 3}, {"op": "text", "text": "Come back."},
                      {"op": "set_map_script", "byte": 8, "value": 0}],
             "else": [{"op": "text", "text": "Take this prize."},
                      {"op": "flag", "flag": 50, "set": true},
                      {"op": "set_map_script", "byte": 8, "value": 4}]}]}])",
     true},
    {"a text of the room looks at it",
     R"([{"id": 0, "nodes": []},
         {"id": 2, "nodes": [{"op": "map_text", "text": 2}]}])",
     true},
};

/// A script that takes this fight for one that was won, though it knows of defeats.
constexpr Room PROUD = {
    "",
    R"([{"id": 0, "nodes": [{"op": "battle_outcome", "outcome": "lost", "then": [],
                             "else": [{"op": "set_map_script", "byte": 8, "value": 1}]}]},
        {"id": 1, "nodes": [{"op": "text", "text": "Fight me!"},
                            {"op": "trainer_battle", "class": 5},
                            {"op": "set_map_script", "byte": 8, "value": 2}]},
        {"id": 2, "nodes": [{"op": "set_map_script", "byte": 8, "value": 4},
                            {"op": "text", "text": "Take this prize."},
                            {"op": "flag", "flag": 50, "set": true}]}])",
    false};

/// A room of the league, whose load script builds a block, next door to the player's town.
class League {
public:
    explicit League(const Room& kind) : kind_(kind) {
        add_sounds(country_.cartridge());
        TestMap home(HOME, {"....", ".D..", "....", "...."});
        home.events.warps = {{.cell = {1, 1}, .destination = 0, .map = ROOM}};
        home.music = HOME_SONG;
        TestMap room(ROOM, std::vector<std::string>(8, "...."));
        room.tileset = 4;
        room.music = ROOM_SONG;
        home.music_bank = room.music_bank = 2;
        room.events.warps = {{.cell = {1, 7}, .destination = 0, .map = HOME}};
        // He stands in the column of the door at {1, 7}, so whoever walks straight up from there
        // stops in front of him at {1, 4}, which is also where the first room's walk of three
        // steps ends.
        room.events.objects = {{.cell = {1, 3}, .sprite = 1, .text = 1, .trainer_class = 5}};
        // Texts are counted from 1: the trainer speaks the first, and map_text 2 runs the second.
        room.texts = {
            boost::json::parse(R"({"trainer": {"event_flag": 40, "before": "Fight me!"}})"),
            boost::json::parse(R"({"script": [{"op": "battle_outcome", "outcome": "lost",
                "then": [{"op": "text", "text": "Come back."},
                         {"op": "set_map_script", "byte": 8, "value": 0}],
                "else": [{"op": "text", "text": "Take this prize."},
                         {"op": "flag", "flag": 50, "set": true},
                         {"op": "set_map_script", "byte": 8, "value": 4}]}]})")};
        room.scripts.entry =
            boost::json::parse(R"([{"op": "map_script_table", "byte": 8}])").as_array();
        room.scripts.states = boost::json::parse(kind.states).as_array();
        room.scripts.callbacks = {
            {.mask = Gen1Layout::MAP_LOAD_BOTH,
             .nodes =
                 boost::json::parse(R"([{"op": "replace_block", "x": 1, "y": 0, "block": 1}])")}};
        add_map(country_.cartridge(), home);
        add_map(country_.cartridge(), room);
        country_.cartridge().trainer(5, {{"name", "CHAMPION"}});
        // A defeat has to set the player down at {1, 3}, the same cell in which open() begins, so
        // challenge() can walk up to the door at {1, 1} from either.
        country_.cartridge().manifest(
            "town_map", Record{{"fly_warps", List{Record{{"map", 0}, {"x", 1}, {"y", 3}}}}});
        save_->party.resize(1);
        save_->party[0].species = 25;
    }

    /// Goes on with the saved game.
    void open() { game_.emplace(country_, HOME, Cell{1, 3}, save_); }
    void save() { ASSERT_TRUE(save_world(game().stage())); }
    PlayedWorld& game() { return *game_; }

    int state() { return game().world().state->values().gen1_map_scripts.of(BYTE); }

    /// Walks in, and all that is said until the fight has ended so.
    std::vector<std::string> challenge(BattleOutcome outcome) {
        // The loss before may have left it at 0.
        save_->party[0].hp = 20;
        game().hold(Button::UP, 40);
        if (kind_.talks) {
            game().frames(60);
            game().hold(Button::UP, 100);
            game().press(Button::A);
        }
        std::vector<std::string> said;
        for (int frame = 0; frame < 1000 && !battle_under_way(game().stage()); ++frame) {
            game().frames(1);
            for (std::string& page : game().read()) {
                said.push_back(std::move(page));
            }
        }
        EXPECT_TRUE(battle_under_way(game().stage()));
        // Drops the transition into battle, so the fight is not shown; a made-up report takes its
        // place.
        game().stage().fight.transition.reset();
        // The party has to agree with the outcome before end_battle sees it: nobody standing after
        // a loss, 20 HP otherwise.
        save_->party[0].hp = outcome == BattleOutcome::LOST ? 0 : 20;
        FoughtBattle fought;
        fought.report.outcome = outcome;
        fought.report.wish.kind = BattleWish::Kind::TRAINER;
        end_battle(game().stage(), std::move(fought));
        return said;
    }

private:
    // Kept by reference, so the Room must outlive the League; ROOMS and PROUD last for the whole
    // program.
    const Room& kind_;
    SmallWorld country_{"tarsel"};
    std::shared_ptr<Gen2SaveData> save_ = std::make_shared<Gen2SaveData>();
    // Declared last, so the world goes before the country and the save it plays in.
    std::optional<PlayedWorld> game_;
};

TEST(Gen1League, WhoLostBeginsAnewAndWinsOnce) {
    const std::vector<std::string> greeting{"Fight me!"};
    for (const Room& kind : ROOMS) {
        SCOPED_TRACE(kind.what);
        League league(kind);
        league.open();
        EXPECT_EQ(league.challenge(BattleOutcome::LOST), greeting);
        // A second loss without a reload must be met with the same greeting, not with words left
        // from the first.
        EXPECT_EQ(league.challenge(BattleOutcome::LOST), greeting);
        // The first pass looks at what the loss left behind, the second at the same after saving
        // and loading.
        for (int visit = 0; visit < 2; ++visit) {
            EXPECT_EQ(map_id(league.game().world()), HOME);
            EXPECT_EQ(league.state(), 0) << "the room waits for the next challenge";
            league.game().frames(200);
            EXPECT_FALSE(league.game().stage().text_box.visible);
            EXPECT_FALSE(battle_under_way(league.game().stage()));
            EXPECT_EQ(league.game().ear.music.index, HOME_SONG);
            league.save();
            league.open();
        }
        EXPECT_EQ(league.challenge(BattleOutcome::WON), greeting);
        league.game().frames(100);
        EXPECT_EQ(league.game().read(), std::vector<std::string>{"Take this prize."});
        EXPECT_TRUE(league.game().world().state->is_event_flag_active(PRIZE));
        EXPECT_EQ(league.state(), 4);
        EXPECT_EQ(map_id(league.game().world()), ROOM);
    }
}

TEST(Gen1League, WhatNobodyHasHeardIsSaidWhenThePlayerComesBack) {
    League league(PROUD);
    league.open();
    // State 2 sets the byte to 4 before it speaks. Had it run while the player was sent home, the
    // room would be past it and the words and the prize would be lost.
    league.challenge(BattleOutcome::LOST);
    EXPECT_EQ(map_id(league.game().world()), HOME);
    EXPECT_FALSE(league.game().world().state->is_event_flag_active(PRIZE));
    league.save();
    league.open();
    league.game().hold(Button::UP, 40);
    league.game().frames(100);
    EXPECT_EQ(league.game().read(), std::vector<std::string>{"Take this prize."});
    EXPECT_TRUE(league.game().world().state->is_event_flag_active(PRIZE));
}

} // namespace
} // namespace tavrel
