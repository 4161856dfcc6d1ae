/*
 * Plays short conversations in a small test world and compares the order of texts and requests,
 * joined by " / ", with the expected string. A question mark behind a text means that a choice was
 * asked there. Cartridge data, texts and people are laid out before the map is opened; talking or
 * running a script then raises requests, which the test's answer callback fills in as the player
 * or the battle side would. After that the tests look at the state left behind: money, flags, the
 * companion's cell, the link session.
 */
#include "game/world/gen1/facilities.h"

#include <gtest/gtest.h>

#include "game/core/random.h"
#include "game/gen1/layout/facility_texts.h"
#include "game/world/gen1/cable_club.h"
#include "game/world/gen1/companion/gen1_zumbrel.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/overworld/people/companion.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/party_summary.h"
#include "tests/world/gen1/played_script.h"

namespace tavrel {
namespace {

/// Every text of a run is its own name.
Record texts_named(std::initializer_list<std::string_view> names) {
    Record run;
    for (const std::string_view name : names) {
        // With each key as its own text, an expected string names the key that was looked up and
        // does not depend on any wording.
        run[name] = name;
    }
    return run;
}

std::shared_ptr<const PartySummary> party_of(std::initializer_list<PartySummary::Member> members) {
    auto party = std::make_shared<PartySummary>();
    party->members = members;
    return party;
}

// The first visit is declined, the second accepted. The second greeting already carries the
// question and skips shall_we_heal, although the first visit left last_blackout_map at 0, so the
// nurse's memory of the visitor does not hang on that field. Only the healing copies last_map,
// here 3, into it.
TEST(Gen1Facilities, TheNurseKnowsWhoHasBeenThere) {
    PlayedScript play;
    play.country.cartridge().manifest(
        "special_text",
        Record{{"vellcenter", texts_named({"welcome", "shall_we_heal", "need_your_mirelk",
                                           "fighting_fit", "farewell"})}});
    play.text(1, R"({"command": 255})");
    play.person({3, 3}, 1);
    play.open({3, 4});
    play.world().first.last_map = 3;
    // Choice 1 is no and serves the first talk. The second talk finds the list used up and gets a
    // yes.
    play.choices = {1};
    EXPECT_EQ(play.talk(), "welcome / shall_we_heal? / farewell");
    EXPECT_EQ(play.world().first.last_blackout_map, 0);
    EXPECT_EQ(play.talk(), "welcome? / need_your_mirelk / party_heal / fighting_fit / farewell");
    EXPECT_EQ(play.world().first.last_blackout_map, 3) << "that is where whoever faints wakes up";
}

/// Comes to the nurse with his companion.
struct VisitWithCompanion : PlayedScript {
    explicit VisitWithCompanion(bool alive) : PlayedScript("ostrin") {
        text(1, R"({"command": 255})");
        person({3, 3}, 1);
        open({3, 4});
        auto made = std::make_unique<Gen1Zumbrel>();
        // The pointer has to be taken before the move: the world owns the companion afterwards,
        // and this one is only for looking. It holds as long as the world keeps the same
        // companion.
        companion = made.get();
        world().companion = std::move(made);
        set_alive(alive);
    }
    // Hands the world a fresh summary in which only the companion's entry is filled in, so the
    // members of the party are empty here.
    void set_alive(bool alive) {
        PartySummary party;
        party.companion = {.alive = alive, .slot = 0};
        set_party_summary(world(), party);
    }
    // One turn of the companion's movement with a fixed random source, so its cell is the same in
    // each run. The tests pass false while the player is on the map and true while the nurse is
    // still talking.
    void pass(bool font_loaded) {
        ScriptedRandom random{0};
        advance_companion_pass(world(), &random, font_loaded);
    }

    const Gen1Zumbrel* companion;
};

// From any other cell the cartridge knows the way.
TEST(Gen1Facilities, TheCompanionHopsOntoTheCounterFromThePlayersOwnCell) {
    VisitWithCompanion play(true);
    play.pass(false);
    // The first pass puts the companion on the player's own cell, the starting point this test is
    // about.
    ASSERT_EQ(play.companion->cell(), (Cell{3, 4}));
    play.answer = [&](const RuntimeRequest&, RuntimeAnswer&) {
        // Checked from inside the request, while the conversation is still running: the companion
        // must be on the nurse's cell by then, not just when the talk is over.
        EXPECT_EQ(play.companion->cell(), (Cell{3, 3}));
    };
    play.talk();
}

TEST(Gen1Facilities, ACompanionThatHadFaintedGetsUpOnTheCounter) {
    VisitWithCompanion play(false);
    // The companion starts out fainted, and no pass is made before the talk. Reviving it inside
    // the heal request and then making a pass imitates the order in the game: healed first, up on
    // the counter next, with the text still open.
    play.answer = [&](const RuntimeRequest& request, RuntimeAnswer&) {
        ASSERT_TRUE(request.as<requests::PartyHeal>());
        play.set_alive(true);
        play.pass(true);
    };
    play.talk();
    EXPECT_EQ(play.companion->cell(), (Cell{3, 3}));
}

// The person at {3, 3} holds text 3, the second text with command 247, and the request must name
// menu 1, counted from zero. Its first row has item 201, which only the second prize list
// contains.
TEST(Gen1Facilities, CountersOpenByTheirPlaceOnTheMap) {
    PlayedScript play;
    play.country.cartridge().manifest("prizes", boost::json::parse(R"([
        {"tms": false, "rows": [{"item": 25, "cost": 100, "level": 9}]},
        {"tms": true, "rows": [{"item": 201, "cost": 300}]}])"));
    play.text(1, R"({"text": "Hello"})");
    play.text(2, R"({"command": 247})");
    play.text(3, R"({"command": 247})");
    play.text(4, R"({"command": 254, "items": [4, 20]})");
    play.person({3, 3}, 3);
    play.person({4, 3}, 4);
    play.open({3, 4});
    std::vector<RuntimeRequest> asked;
    play.answer = [&](const RuntimeRequest& request, RuntimeAnswer&) { asked.push_back(request); };
    EXPECT_EQ(play.talk(), "prize");
    // Puts the player below the second person, so that the same call to talk now reaches the
    // clerk.
    play.world().player.cell = {4, 4};
    EXPECT_EQ(play.talk(), "mart");
    // Stops here if a request is lacking, since the lines below index the list.
    ASSERT_EQ(asked.size(), 2u);
    EXPECT_EQ(asked[0].as<requests::Prize>()->menu, 1);
    EXPECT_EQ(asked[0].as<requests::Prize>()->rows.front().item, 201);
    EXPECT_EQ(asked[1].as<requests::Mart>()->items, (std::vector<int>{4, 20}));
}

// Three runs of one script: leaving a creature, asking for it back in vain, and getting it back.
// What the script does depends on whether the man's slot is filled.
TEST(Gen1Facilities, TheDayCareTakesMoneyForWhoComesBack) {
    PlayedScript play;
    play.country.cartridge()
        .species(25, {{"name", "MOSS"}})
        .manifest("day_care_text",
                  texts_named({"intro", "which_mon", "will_look_after", "come_see_me", "has_grown",
                               "needs_more_time", "owe_money", "heres_your_mon", "got_mon_back",
                               "all_right_then", "not_enough_money", "only_one_mon"}));
    play.open({3, 4});
    play.world().party = party_of({{.species = 25}, {.species = 26}});
    // Captured by reference, so changing it between the runs changes the next answers.
    bool accepts = true;
    play.answer = [&](const RuntimeRequest& request, RuntimeAnswer& answer) {
        if (request.as<requests::PartySelection>()) {
            answer.choice = PartyChoice{.party_index = 1};
        }
        answer.accepted = accepts;
    };
    constexpr const char* DAY_CARE = R"([{"op": "day_care"}])";
    EXPECT_EQ(play.run(DAY_CARE),
              "intro? / which_mon / party_selection / will_look_after / "
              "day_care_mon / come_see_me");
    Gen2SaveMon guest;
    guest.species = 25;
    guest.level = 5;
    // The callback only reports acceptance, so the guest is put into the slot by hand. That sends
    // the following runs down the road of giving a creature back.
    play.state().change([&](WorldValues& values) {
        values.day_care_mons[WorldValues::SLOT_MAN] = guest;
        return true;
    });
    play.state().apply_changes({.money = {{0, 900}}});
    accepts = false;
    // The player agrees to pay, but the handing over is turned down. The money must be taken after
    // that answer and not at the question, or 900 would already have shrunk.
    EXPECT_EQ(play.run(DAY_CARE), "needs_more_time / owe_money? / day_care_mon");
    EXPECT_EQ(play.state().money(), 900) << "nobody pays for a creature that did not come";
    accepts = true;
    EXPECT_EQ(play.run(DAY_CARE),
              "needs_more_time / owe_money? / day_care_mon / heres_your_mon / got_mon_back");
    // The guest has not grown, and 100 is taken: 900 becomes 800.
    EXPECT_EQ(play.state().money(), 800);
}

// The placeholders in the intro become the names of the requested and the offered species, 25 and
// 26. Dialog 1 uses the texts ending in _2, because the records count from zero and the keys from
// one.
TEST(Gen1Facilities, ATradeIsDoneOnceItHasHappened) {
    PlayedScript play;
    play.country.cartridge()
        .species(25, {{"name", "MOSS"}})
        .species(26, {{"name", "FERN"}})
        .manifest("special_text",
                  Record{{"npc_trade", Record{{"intro_2", "<RAM_CD13> for <RAM_CD1E>"},
                                              {"wrong_2", "No"},
                                              {"complete_2", "Thanks"},
                                              {"after_2", "Well?"},
                                              {"cable", "Click"},
                                              {"traded_for", "Done"}}}})
        .section(RomCache::WORLD_TRADES,
                 List{Record{{"dialog", 1}, {"requested_species", 25}, {"offered_species", 26}}});
    play.open({3, 4});
    // Species 26 is what the other side offers, not what it asks for, so the first attempt ends
    // with the refusal before any trade is requested.
    int species = 26;
    bool accepts = false;
    play.answer = [&](const RuntimeRequest& request, RuntimeAnswer& answer) {
        if (request.as<requests::PartySelection>()) {
            answer.choice = PartyChoice{.party_index = 0, .species = species};
        }
        answer.accepted = accepts;
    };
    constexpr const char* TRADE = R"([{"op": "trade", "trade_id": 0}])";
    EXPECT_EQ(play.run(TRADE), "MOSS for FERN? / party_selection / No");
    species = 25;
    EXPECT_EQ(play.run(TRADE), "MOSS for FERN? / party_selection / Click / trade");
    EXPECT_FALSE(play.state().npc_trade_done(0)) << "it did not come about";
    accepts = true;
    EXPECT_EQ(play.run(TRADE), "MOSS for FERN? / party_selection / Click / trade / Done / Thanks");
    // Once the trade is marked as done, neither the question nor the party selection comes up
    // again.
    EXPECT_EQ(play.run(TRADE), "Well?");
}

/// Comes to the counter with the cable, where a friend waits.
struct VisitWithFriend : PlayedScript {
    VisitWithFriend() : PlayedScript("ostrin") {
        country.cartridge().manifest(
            "special_text",
            Record{{"cable_club",
                    texts_named({"welcome", "please_apply", "come_again", "please_wait"})},
                   {"cable_club_strings",
                    Record{{"options", "TRADE\nFIGHT\nCUPS\nCANCEL"}, {"rows", "A\nB\nC\nCANCEL"}}},
                   {"colosseum2", texts_named({"three_mons", "quibb", "different_mons", "height",
                                               "weight", "min_l15", "ineligible"})},
                   {"link", texts_named({"where_to", "canceled", "please_wait"})}});
        text(1, R"({"command": 246})");
        person({3, 3}, 1);
    }

    void come(std::initializer_list<PartySummary::Member> own) {
        open({3, 4});
        state().set_engine_flag(ENGINE_VELLDEX);
        state().link_transport.peer = LinkPeer{.name = "CY"};
        world().party = party_of(own);
        // Reads saves and rows at the moment of each request, so a test may change them between
        // two talks. Each script menu takes one row from the front, and a test has to queue enough
        // of them, because front() on an empty deque is undefined.
        answer = [this](const RuntimeRequest& request, RuntimeAnswer& answer) {
            answer.script_value = saves;
            if (request.as<requests::ScriptMenu>()) {
                answer.row = rows.front();
                rows.pop_front();
            }
        };
    }

    bool saves = true;
    std::deque<int> rows;
};

TEST(Gen1Facilities, NobodyLinksUpWithoutASave) {
    VisitWithFriend visit;
    visit.come(
        {{.species = 1, .level = 20}, {.species = 2, .level = 20}, {.species = 3, .level = 11}});
    // Row 2 of the first menu is CUPS, counted from zero, and row 1 picks a cup. The third member,
    // at level 11, is turned away with min_l15, and row 3 cancels. The first talk ends at the
    // failed save and takes no row.
    visit.rows = {2, 1, 3, 3};
    visit.saves = false;
    EXPECT_EQ(visit.talk(), "welcome / please_apply? / quick_save / come_again");
    visit.saves = true;
    EXPECT_EQ(visit.talk(),
              "welcome / please_apply? / quick_save / please_wait / gen1_menu / "
              "gen1_menu / min_l15 / gen1_menu / canceled");
    EXPECT_FALSE(visit.state().link_session.gen1_link_connected);
}

TEST(Gen1Facilities, ACupWantsThreeWhoFit) {
    constexpr int TALL = 4, HEAVY = 5, QUIBB = 151, PETIT = 2;
    using Party = std::initializer_list<PartySummary::Member>;
    // Plays a whole visit with a fresh world and returns just the text that follows the choice of
    // a cup.
    const auto refusal = [](Party party, const std::vector<int>& friends) {
        VisitWithFriend visit;
        // TALL stands out in height alone and HEAVY in weight alone, so each leads to its own
        // refusal.
        visit.country.cartridge()
            .species(TALL, {{"dex", Record{{"height", 609}, {"weight", 10}}}})
            .species(HEAVY, {{"dex", Record{{"height", 100}, {"weight", 441}}}});
        visit.come(party);
        for (const int species : friends) {
            // The peer is set by come(), so its party can only be filled after that call.
            visit.state().link_transport.peer->party.push_back({.species = species, .level = 25});
        }
        visit.rows = {2, PETIT, 3};
        const std::string said = visit.talk();
        constexpr std::string_view MENU = "gen1_menu / gen1_menu / ";
        // Cuts out the piece after the two menus. For "gen1_menu / gen1_menu / height / gen1_menu"
        // that is "height". Searching the whole string would not do, since please_wait is also
        // said before the menus.
        const std::size_t answer = said.find(MENU) + MENU.size();
        return said.substr(answer, said.find(" / ", answer) - answer);
    };
    const PartySummary::Member one{.species = 1, .level = 25}, two{.species = 2, .level = 25};
    EXPECT_EQ(refusal({one, two}, {}), "three_mons");
    EXPECT_EQ(refusal({one, two, two}, {}), "different_mons");
    EXPECT_EQ(refusal({one, two, {.species = QUIBB, .level = 25}}, {}), "quibb");
    EXPECT_EQ(refusal({one, two, {.species = TALL, .level = 25}}, {}), "height");
    EXPECT_EQ(refusal({one, two, {.species = HEAVY, .level = 25}}, {}), "weight");
    // The player's own three fit here, so the answer turns on the friend: two members are refused,
    // three are let through.
    EXPECT_EQ(refusal({one, two, {.species = 3, .level = 25}}, {1, 2}), "ineligible");
    EXPECT_EQ(refusal({one, two, {.species = 3, .level = 25}}, {1, 2, 3}), "please_wait");
}

TEST(Gen1Facilities, ASaveInTheLinkRoomRemembersTheWayBack) {
    PlayedScript play;
    play.country.cartridge().manifest(
        "special_warps",
        Record{{"cable_club_warps",
                Record{{"colosseum", Record{{"map", 37}, {"x", 3}, {"y", 2}, {"tileset", 4}}}}}});
    play.open({3, 4});
    Gen1World gen1{play.world(), const_cast<ScriptMemory&>(play.memory())};
    // Neither 12 nor 37, the two maps visited here, so either warp writing its own map into
    // last_map would be noticed.
    constexpr int LAST_MAP = 3;
    play.world().first.last_map = LAST_MAP;
    std::vector<ScriptEvent> events;
    enter_link_room(gen1, "colosseum", events);
    EXPECT_EQ(play.world().map->id(), PlayedScript::HOUSE);
    // While the player is in the link room, the place to save is the cell he left, {3, 4} on the
    // first map, and not the room.
    const auto place = play.world().gen1_scripts->saved_place();
    ASSERT_TRUE(place);
    EXPECT_EQ(place->map, PlayedScript::HERE);
    EXPECT_EQ(place->cell, (Cell{3, 4}));
    Gen2LinkSession& session = play.state().link_session;
    // Set by hand, so that the checks at the end can tell that leaving cleared them. An ordinary
    // warp out of the room is enough for that.
    session.gen1_link_connected = true;
    session.gen1_corvallo_cup = 2;
    play.run(R"([{"op": "warp_to", "map": 12, "warp": 0}])");
    EXPECT_FALSE(play.world().gen1_scripts->saved_place()) << "he has left the rooms";
    EXPECT_EQ(play.world().first.last_map, LAST_MAP) << "doors lead home again";
    EXPECT_FALSE(session.gen1_link_connected);
    EXPECT_EQ(session.gen1_corvallo_cup, 0);
}

} // namespace
} // namespace tavrel
