/*
 * Runs scripts on small maps and checks what dispatch makes of them: in which order callbacks,
 * scenes, people and signs get their turn, what happens when a script changes the map under
 * itself, and what is undone when it is lost or fails. Stage turns script text into a country and
 * keeps the addresses by name, so that map rows can refer to them. The tests start a script or an
 * event, answer what it waits for, and then read the results, the event flags or the state of the
 * world.
 */
#include "game/world/overworld/events/dispatch.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/world/overworld/events/clock_and_schedule.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/maps/map_reload.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/script/script_result.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_state.h"
#include "test_game/test_maps.h"
#include "test_game/test_scripts.h"
#include "tests/world/small_world.h"

namespace tavrel {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// What ran, by the events that the scripts set, and what the last one waits for.
std::vector<std::string> told(const ScriptResults& results) {
    std::vector<std::string> lines;
    for (const ScriptResult& result : results) {
        std::string line(enum_names(result.source->kind)[static_cast<int>(result.source->kind)]);
        if (const auto* text =
                result.pending ? std::get_if<pending::Text>(&*result.pending) : nullptr) {
            line += ": " + text->text;
        }
        lines.push_back(line + (result.ok() ? "" : " failed, " + result.reason));
    }
    return lines;
}

/// A country with scripts; maps name them by their addresses.
struct Stage {
    explicit Stage(std::string_view scripts) : at(add_scripts(country.cartridge(), scripts)) {}

    // The script has to be one of those given to the constructor. `more` holds what else the row
    // needs, such as a type or a scene; an x, y or script in it is overwritten.
    Record row(Cell cell, std::string_view script, Record more = {}) const {
        more["x"] = cell.x;
        more["y"] = cell.y;
        more["script"] = at.find(script)->second;
        return more;
    }

    // The rows hold addresses without a bank, so it is set here for the events and for the
    // scripts, even where a test gives none.
    static Record map(Record events, Record scripts = {}) {
        events["bank"] = scripts["bank"] = SCRIPT_BANK;
        return {{"events", std::move(events)}, {"scripts", std::move(scripts)}};
    }

    // Stands before `at`, since members are built in this order and the scripts are written into
    // this country's cartridge.
    SmallWorld country;
    std::map<std::string, int, std::less<>> at;
};

constexpr std::string_view PLAIN = R"(
script one
    setevent 101
    end
script two
    setevent 102
    end
script three
    setevent 103
    end
script hello
    talk
        Hello!
script sign
    read
        A sign.
script leave
    warp 1/2 3 1
    end
)";

TEST(Dispatch, RunsAMapsCallbacksBeforeItsScene) {
    Stage stage(PLAIN);
    const auto callback = [&](const char* name, int type) {
        return Record{{"type", type}, {"script", stage.at[name]}};
    };
    // Both maps share these scripts. Flag 102, set by the second callback, is also the flag of the
    // person on the other map, who therefore has to be gone after entering.
    const Record scripts{{"callbacks", List{callback("one", 2), callback("two", 1)}},
                         {"scenes", List{Record{{"id", 0}, {"script", stage.at["three"]}}}}};
    const std::vector<std::string> room{"....", "...."};
    stage.country.map(HERE, room, Stage::map({}, scripts))
        .map(THERE, room,
             Stage::map({{"objects", List{Record{{"x", 0}, {"y", 0}, {"event_flag", 102}}}}},
                        scripts));
    stage.country.open(HERE, {0, 0});
    Overworld& world = *stage.country;
    EXPECT_THAT(told(dispatch_map_entry(world)), ElementsAre("callback", "callback", "scene"));
    EXPECT_THAT(told(run_event_queue(world)), IsEmpty());

    ScriptRequest leave;
    leave.kind = ScriptKind::OBJECT;
    leave.bank = SCRIPT_BANK;
    leave.script = stage.at["leave"];
    const ScriptResults results = run_script(world, leave);
    // The warp cuts the script in two. The first "objects" ends with the event Warped; then come
    // the callbacks of the new map, the rest of the script, and the scene last.
    EXPECT_THAT(told(results), ElementsAre("objects", "callback", "callback", "objects", "scene"))
        << "the new map's scripts follow at once, the last one when this has ended";
    EXPECT_EQ(map_id(world), THERE);
    EXPECT_EQ(world.player.cell, (Cell{3, 1}));
    EXPECT_NE(results[0].events.back().as<events::Warped>(), nullptr);
    EXPECT_EQ(object_at(world, {0, 0}), nullptr) << "the callback has hidden him";
}

TEST(Dispatch, AScriptGoesOnOnTheMapToWhichItLeads) {
    // Two ways to the same place: the player stands on the door at (1, 0), which leads to the
    // first door of map 1/2, also at (1, 0), so warpcheck finds what the warp names outright.
    for (const char* way : {"warp 1/2 1 0", "warpcheck\n    newloadmap 245"}) {
        SCOPED_TRACE(way);
        // The guide calls the way as standard script 7, so the map changes inside a call that
        // still has to return. The callback sets 103 only if it sees 104, which was set just
        // before leaving.
        Stage stage(
            "script guide\n    setval 9\n    callstd 7\n    setevent 105\n    end\n"
            "script way\n    setevent 104\n    " +
            std::string(way) +
            "\n    disappear 2\n    setval 3\n    pause 5\n    end\n"
            "script callback\n    if happened 104\n        setevent 103\n    endcallback\n");
        add_standard_script(stage.country.cartridge(), 7, stage.at["way"]);
        // The people of both maps stand at the same place and differ in their flag. `disappear 2`
        // means the first object, and whether 111 or 112 gets set tells on which map it was looked
        // up.
        const auto person = [](int flag) {
            return Record{{"x", 3}, {"y", 1}, {"event_flag", flag}};
        };
        const List door{
            Record{{"x", 1}, {"y", 0}, {"destination", 1}, {"map_group", 1}, {"map_number", 2}}};
        stage.country
            .map(HERE, {".D..", "...."},
                 Stage::map({{"objects", List{person(111)}}, {"warps", door}}))
            .map(THERE, {".D..", "...."},
                 Stage::map(
                     {{"objects", List{person(112)}}, {"warps", door}},
                     {{"callbacks", List{Record{{"type", 2}, {"script", stage.at["callback"]}}}}}))
            .open(HERE, {1, 0});
        Overworld& world = *stage.country;
        const auto is_set = [&](int flag) { return world.state->is_event_flag_active(flag); };
        ScriptRequest guide;
        guide.kind = ScriptKind::OBJECT;
        guide.bank = SCRIPT_BANK;
        guide.script = stage.at["guide"];
        guide.map = HERE;
        run_script(world, guide);
        EXPECT_EQ(map_id(world), THERE);
        EXPECT_TRUE(is_set(103)) << "the map's callback knows what the script did before";
        EXPECT_TRUE(script_busy(world)) << "it pauses there";
        EXPECT_FALSE(is_set(112)) << "nothing is certain before it ends";
        // Ends the pause. The called script finishes, then the guide goes on after its callstd and
        // sets 105. The value stays 3, as returning does not bring back the guide's 9.
        const ScriptResults ended = complete_script_wait(world);
        EXPECT_TRUE(is_set(112)) << "who disappears is somebody of this map";
        EXPECT_FALSE(is_set(111));
        EXPECT_TRUE(is_set(105)) << "and so does the script that called it";
        EXPECT_EQ(ended.back().script_value, 3);
    }
}

// A guide leads the player on, somebody steps aside, and then it goes wrong.
TEST(Dispatch, OfAScriptThatIsLostOrFailsNothingRemainsHalfDone) {
    // The first ending asks the runtime for a battle, which is answered with a defeat below; the
    // second is for a script that fails. The checks after the `if` have to hold for both.
    for (const std::string ending : {"loadwildmon 25 5\n    startbattle", "verticalmenu"}) {
        SCOPED_TRACE(ending);
        // Objects are numbered from 2 in the order of their list, with 0 for the player: 2 is the
        // guard, 3 the guide, 4 the brother, 5 the passer-by. Sprite 0 is set to 20 before
        // reloadmap and to 21 and 22 after it, so taking back has to stop at 20; sprite 1 is first
        // set afterwards and returns to 0. Wild encounters go off, on and off again, so what must
        // come back is the state before the first change, not before the last.
        Stage stage(
            "script tale\n    follow 3 0\n    wildoff\n    variablesprite 0 20\n    reloadmap\n"
            "    variablesprite 0 21\n    variablesprite 0 22\n    variablesprite 1 21\n"
            "    disappear 2\n    disappear 4\n    disappear 5\n    disappear 0\n"
            "    wildon\n    wildoff\n    setevent 105\n    " +
            ending + "\n    end\n");
        // The guard and his brother share flag 111, so it has to be clear again for both. The
        // passer-by has no flag; his return depends on the object alone.
        const Record guard{{"x", 2}, {"y", 0}, {"event_flag", 111}, {"sprite", 1}},
            guide{{"x", 3}, {"y", 1}, {"sprite", 1}},
            his_brother{{"x", 1}, {"y", 0}, {"event_flag", 111}, {"sprite", 1}},
            passer_by{{"x", 1}, {"y", 1}, {"sprite", 1}};
        stage.country
            .map(HERE, {"....", "...."},
                 Stage::map({{"objects", List{guard, guide, his_brother, passer_by}}}))
            .open(HERE, {0, 0});
        Overworld& world = *stage.country;
        run_script(world,
                   {.kind = ScriptKind::OBJECT, .bank = SCRIPT_BANK, .script = stage.at["tale"]});
        if (pending_runtime_request(world)) {
            // While the battle is awaited, the script's changes are in force.
            EXPECT_FALSE(object_at(world, {2, 0}));
            EXPECT_TRUE(world.player_object->deleted);
            EXPECT_TRUE(world.state->values().wild_encounters_off);
            RuntimeAnswer lost;
            lost.outcome = BattleOutcome::LOST;
            lost.recovery = BattleRecovery{};
            complete_runtime_request(world, lost);
        }
        EXPECT_FALSE(script_busy(world));
        for (const Cell place : {Cell{2, 0}, Cell{1, 0}, Cell{1, 1}}) {
            EXPECT_TRUE(object_at(world, place)) << place.x << place.y;
        }
        EXPECT_FALSE(world.state->is_event_flag_active(111));
        EXPECT_FALSE(world.state->is_event_flag_active(105));
        EXPECT_FALSE(world.player_object->deleted);
        EXPECT_FALSE(world.follow);
        EXPECT_FALSE(world.state->values().wild_encounters_off);
        const VariableSprites& sprites = world.state->values().variable_sprites;
        EXPECT_EQ(sprites.of(VariableSprites::FIRST), 20) << "the map was built with it";
        EXPECT_EQ(sprites.of(VariableSprites::FIRST + 1), 0);
    }
}

TEST(Dispatch, WhoeverIsSentHomePlaysNoMore) {
    Stage stage("script home\n    special 0\n    end\n");
    stage.country.map(HERE, {"....", "...."}).open(HERE, {0, 0});
    Overworld& world = *stage.country;
    const int games[] = {ENGINE_SAFARI_ZONE, ENGINE_BUG_CONTEST_TIMER};
    for (const int game : games) {
        world.state->set_engine_flag(engine_flag(game, world.quenloe));
    }
    run_script(world, {.map = HERE, .bank = SCRIPT_BANK, .script = stage.at["home"]});
    for (const int game : games) {
        EXPECT_FALSE(world.state->is_engine_flag_active(engine_flag(game, world.quenloe)));
    }
}

TEST(Dispatch, AScriptFindsThePartyAsItIsByNow) {
    Stage stage("script counter\n    pause 1\n    readvar 1\n    end\n");
    stage.country.map(HERE, {"....", "...."}).open(HERE, {0, 0});
    Overworld& world = *stage.country;
    // One member when the script starts, two while it pauses. readvar comes after the pause and
    // has to give 2, so the party must not be remembered from the beginning.
    set_party_summary(world, {.members = {{}}});
    run_script(world, {.map = HERE, .bank = SCRIPT_BANK, .script = stage.at["counter"]});
    set_party_summary(world, {.members = {{}, {}}});
    EXPECT_EQ(complete_script_wait(world).back().script_value, 2);
}

TEST(Dispatch, MapsThatLeadIntoThemselvesEndSomewhere) {
    // Each of these enters map 1/1 again from its own callback, which would run that callback
    // again. Without a bound dispatch_map_entry would not return; it has to, and with no script
    // left over.
    for (const char* lines : {"reloadmap", "warp 1/1 0 0"}) {
        SCOPED_TRACE(lines);
        Stage stage("script callback\n    " + std::string(lines) +
                    "\n    setevent 101\n    endcallback\n");
        stage.country
            .map(HERE, {"..", ".."},
                 Stage::map({}, {{"callbacks",
                                  List{Record{{"type", 1}, {"script", stage.at["callback"]}}}}}))
            .open(HERE, {0, 0});
        dispatch_map_entry(*stage.country);
        EXPECT_FALSE(script_busy(*stage.country));
    }
}

TEST(Dispatch, AMapIsFurnishedAnewWhenItIsReloaded) {
    Stage stage(
        "script callback\n    changeblock 0 0 2\n    reloadmap\n    changeblock 2 0 2\n"
        "    endcallback\n");
    add_block(stage.country.cartridge(), "####", TestMap::USUAL_TILESET, 2);
    stage.country
        .map(HERE, {"....", "...."},
             Stage::map(
                 {}, {{"callbacks", List{Record{{"type", 1}, {"script", stage.at["callback"]}}}}}))
        .open(HERE, {0, 0});
    reload_current_map(*stage.country);
    // Places count in cells, so (0, 0) and (2, 0) are neighbouring blocks. The change made before
    // the inner reloadmap has to be there as well as the one made after it.
    EXPECT_EQ(stage.country->changes.blocks.size(), 2u);
}

TEST(Dispatch, TalksToWhoeverStandsThere) {
    Stage stage(PLAIN);
    // All three signs lie on the counter at (1, 0), between the player and the person. Type 3
    // answers to a player who faces right, type 4 does not.
    const Record events{
        {"objects", List{stage.row({2, 0}, "hello")}},
        {"bg_events", List{stage.row({1, 0}, "sign"), stage.row({1, 0}, "one", {{"type", 4}}),
                           stage.row({1, 0}, "two", {{"type", 3}})}}};
    stage.country.map(HERE, {".C..", "...."}, Stage::map(events)).open(HERE, {0, 0});
    Overworld& world = *stage.country;
    EXPECT_THAT(told(interact(world)), IsEmpty());
    EXPECT_FALSE(take_talk_click(world));

    world.player.facing = FACING_RIGHT;
    EXPECT_THAT(told(interact(world)), ElementsAre("objects: Hello!")) << "across the counter";
    EXPECT_TRUE(take_talk_click(world));
    EXPECT_THAT(told(interact(world)), ElementsAre("objects: Hello!")) << "he is still talking";
    EXPECT_TRUE(script_stops_the_map(world));
    while (script_busy(world)) {
        run_event_queue(world, true);
    }

    // Once he is stepping away, he is no longer found behind the counter, and the sign on it is
    // read instead.
    world.objects[0].start_step(DOWN, 16);
    EXPECT_THAT(told(interact(world)), ElementsAre("bg_events: A sign."));
    // The call above gave the sign alone; the script of type 3 follows in these passes, so its
    // flag is checked after them.
    while (script_busy(world)) {
        run_event_queue(world, true);
    }
    EXPECT_FALSE(world.state->is_event_flag_active(101)) << "that side is read from the right";
    EXPECT_TRUE(world.state->is_event_flag_active(102));
}

TEST(Dispatch, StepsOnWhatTheSceneHasArmed) {
    Stage stage(PLAIN);
    const Record events{{"coord_events", List{stage.row({1, 0}, "one", {{"scene", 0}}),
                                              stage.row({1, 0}, "two", {{"scene", 1}})}}};
    const Record scripts{{"scenes", List{Record{{"id", 0}, {"script", 0}}}}};
    stage.country.map(HERE, {"....", "...."}, Stage::map(events, scripts)).open(HERE, {1, 0});
    Overworld& world = *stage.country;
    // Scene 1 arms script two at the cell where the player already stands. The comma makes the
    // lambda return true whatever set() gives.
    world.state->change([](WorldValues& v) { return v.map_scenes.set(HERE, 1), true; });
    // With false the events of the cell are left out; the next call runs them.
    dispatch_script_events(world, false);
    EXPECT_FALSE(world.state->is_event_flag_active(102));
    dispatch_script_events(world);
    EXPECT_FALSE(world.state->is_event_flag_active(101));
    EXPECT_TRUE(world.state->is_event_flag_active(102));
}

TEST(Dispatch, FindsItemsOnce) {
    Stage stage(PLAIN);
    TestGameBuilder& cartridge = stage.country.cartridge();
    // The hidden item's bytes begin with its flag, low byte first: 44 + 1 * 256 = 300, the flag
    // checked below; item 7 follows. The object's bytes begin with the item itself.
    cartridge.item(7, {{"name", "BERRY"}}).script(9, 0x5000, {7, 0}).script(9, 0x5100, {44, 1, 7});
    Record fields = Stage::map(
        {{"objects", List{Record{{"x", 1}, {"y", 0}, {"object_type", 1}, {"script", 0x5000}}}},
         {"bg_events", List{Record{{"x", 0}, {"y", 1}, {"type", 7}, {"script", 0x5100}}}}});
    // Stage::map has set the bank of the scripts, but the item bytes were put in bank 9.
    fields["events"].as_object()["bank"] = 9;
    stage.country.map(HERE, {"....", "...."}, fields).open(HERE, {0, 0});
    Overworld& world = *stage.country;
    for (const int facing : {FACING_RIGHT, FACING_DOWN}) {
        world.player.facing = facing;
        const ScriptResults found = interact(world);
        ASSERT_EQ(found.size(), 1u);
        EXPECT_EQ(found[0].source->item, 7);
        EXPECT_EQ(found[0].source->quantity, 1);
        // Answers whatever is waited for: a request to the runtime with 1, a wait by completing
        // it, anything else by running the queue. The limit of 20 keeps a stuck script from going
        // on forever.
        for (int answers = 0; script_busy(world) && answers < 20; ++answers) {
            if (pending_runtime_request(world)) {
                complete_runtime_request(world, RuntimeAnswer::of(1));
            } else if (pending_script_wait(world)) {
                complete_script_wait(world);
            } else {
                run_event_queue(world, true);
            }
        }
    }
    EXPECT_EQ(world.state->item_quantity(7), 2);
    EXPECT_TRUE(world.state->is_event_flag_active(300));
    EXPECT_THAT(told(interact(world)), IsEmpty()) << "nothing is left";
}

// Midnight comes while somebody is asked for the day.
TEST(Dispatch, OnlyTheDayThatWasAskedForChanges) {
    Stage stage("script clock\n special 37\n end\n");
    stage.country.map(HERE, {"....", "...."}).open(HERE, {0, 0});
    Overworld& world = *stage.country;
    world.time = {0, 23, 59, 5};
    world.state->set_engine_flag(ENGINE_DAILY_BUG_CONTEST);
    ScriptRequest request{.kind = ScriptKind::OBJECT, .map = HERE};
    request.bank = SCRIPT_BANK;
    request.script = stage.at.at("clock");
    run_script(world, request);
    // The clock passes to day 1 while the script waits for its answer. The daily flag is set again
    // after that, so the last check is about the choice of the day alone.
    set_world_clock(world, {1, 0, 0, 6});
    world.state->set_engine_flag(ENGINE_DAILY_BUG_CONTEST);
    choose_script_input(world, 3); // Wednesday, is it?
    run_event_queue(world, true);
    choose_script_input(world, 0);
    EXPECT_FALSE(script_busy(world));
    // The answer replaces the day, 1 by 3, and the rest is the clock as it stands now; a time
    // remembered from the start of the script would give 23:59.
    EXPECT_EQ(world.time, (WorldTime{3, 0, 0, 6}));
    EXPECT_TRUE(world.state->is_engine_flag_active(ENGINE_DAILY_BUG_CONTEST))
        << "no day has passed";
}

} // namespace
} // namespace tavrel
