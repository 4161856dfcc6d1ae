/*
 * Runs small Lua mods inside a built game and checks what they may ask for, what they are told and
 * what the player sees of it. Most cases hand a script to play(), which loads it as the mod lamp
 * and builds the world screen; frames(), walk() and button presses then carry the game on, while
 * ask() and said() read the mod's answers and the text box. Requests are carried out in later
 * frames, so a case lets frames pass between asking and checking. The content tests need no
 * screen: they give records to the advice functions and compare the messages.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/encounter_data.h"
#include "game/growth/stored_mon.h"
#include "game/mods/api/mod_apis.h"
#include "game/mods/host/content_advice.h"
#include "game/mods/host/mod_host.h"
#include "game/save/new_game.h"
#include "game/save/save_data.h"
#include "game/world/catalogue/catalog.h"
#include "game/world/screen/battles/battle_door.h"
#include "game/world/screen/map/gates.h"
#include "game/world/screen/player/input_tape.h"
#include "game/world/screen/world_screen.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/roamers.h"
#include "mod_folder.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"
#include "tests/world/menus/played_menu.h"

namespace tavrel {
namespace {

/// Our country with one mod, played frame by frame from the home town or its meadow.
struct ModWorldTest : testing::Test {
    // The order matters: the host is built on folders, services and game, and members are
    // destroyed in reverse, so the screen goes first, while what it was built on is still there.
    ModFolder folder;
    const Folders folders = folder.home.folders();
    const TestGame game = TestGameBuilder::on_country().build(world_catalogs());
    TestServices services;
    Gen2ModHost host{{folders, services.log, game.library(), services.options}};
    const Services with_mods = services.with(host);
    std::unique_ptr<Gen2WorldScreen> screen;

    static constexpr MapId TOWN{24, 4}, MEADOW{24, 3};

    // Runs before the members are destroyed, the last moment at which waiting calls still find the
    // screen.
    ~ModWorldTest() override {
        services.deferred.run(); // a battle that a press has closed goes before its world
    }

    // Loads the script as the one mod and puts the player on the given map. "local host " goes in
    // front, so a script can keep its host with host = h for later calls; it also means that the
    // script has to start with a new statement. A failed ASSERT returns from here with screen
    // still null, and the case runs on.
    void play(const std::string& script, MapId map = TOWN, Cell cell = {9, 14}) {
        folder.add("lamp", "local host " + script);
        host.set_target_game("quenloe");
        host.discover();
        ASSERT_EQ(host.load_discovered().size(), 1u) << write_json(host.failures());
        auto save = std::make_shared<Gen2SaveData>(
            *create_development_save(*game, 0, *services.options.rules));
        // The save brings no world of its own; build_world() below is told the map and the cell.
        save->world.reset();
        host.activate_save(save);
        // Points at the fixture's data but shares ownership of a dummy int, so that letting go of
        // it never deletes what game owns.
        std::shared_ptr<const GameData> data(std::make_shared<int>(), &*game);
        BuiltWorld built =
            build_world(with_mods, {data, save}, {.map = map, .cell = cell, .seed = 1});
        ASSERT_TRUE(built) << built.message;
        screen = std::make_unique<Gen2WorldScreen>(std::move(built.stage));
    }
    // Runs deferred calls after each frame, as they only wait in services until somebody does;
    // without this a closed battle would stay until the destructor.
    void frames(int count) {
        for (; count > 0; --count) {
            screen->advance_frame();
            services.deferred.run();
        }
    }
    // Holds the direction for 16 frames a cell, so 2 cells make 32 entries, numbered from the
    // frame after the present one. The 4 frames more let the last step end.
    void walk(Button direction, int cells) {
        std::vector<InputEntry> tape;
        for (int frame = 1; frame <= 16 * cells; ++frame) {
            tape.push_back({screen->stage().world.frame_number + frame, true, direction, false});
        }
        replay_input(screen->stage(), tape);
        frames(16 * cells + 4);
    }
    // Calls a function of the table that the script returned, by its name; nil arrives as null,
    // which the loops below wait on.
    Value ask(const std::string& operation) const { return host.ask_mod("lamp", operation, {}); }
    // The first line of the page on show, and "" while the box is hidden, so an empty answer is
    // how the cases see that nothing is being said.
    std::string said() const {
        const std::vector<std::string> lines = screen->stage().text_box.page_lines();
        return screen->stage().text_box.visible && !lines.empty() ? lines[0] : "";
    }
};

TEST_F(ModWorldTest, CarriesOutRequestsWhenNothingElseGoesOn) {
    // The mod keeps the last world event that has a tag, so the gift can be told from other
    // events. All four requests are made in one call, and its answer is only whether the notice
    // was taken on.
    play(R"(local mod = {}
        function mod:register(h)
            host = h
            h:listen("progress_changed", function(progress) mod.told = progress.money end)
            h:subscribe("world", function(event) mod.heard = event.tag and event or mod.heard end)
        end
        function mod:ask()
            host:request_mirelk_gift(25, 7, "present")
            host:request_item_gift(5, 2)
            host:request_bc_ball()
            return host:request_notice({title = "A LAMP", line = "shines."}).ok
        end
        function mod:money() return self.told end
        function mod:gift() return self.heard end
        function mod:balls() return host:world():inventory()[5] end
        return mod)");
    frames(2);
    EXPECT_TRUE(ask("money").is_number());
    const int before = as_small_int(ask("balls"));
    const std::size_t party = screen->stage().save()->party.size();
    EXPECT_EQ(ask("ask"), true);
    // The notice is on show after two frames, while the gift has to wait until its text is closed.
    frames(2);
    EXPECT_FALSE(said().empty());
    EXPECT_EQ(screen->stage().save()->party.size(), party); // waits for the text
    // The bound makes a text that never closes fail the checks below instead of hanging the run.
    for (int press = 0; press < 20 && !said().empty(); ++press) {
        frames(60);
        screen->handle_button(Button::A);
    }
    frames(4);
    EXPECT_EQ(ask("balls"), before + 2);
    EXPECT_EQ(screen->stage().save()->party.size(), party + 1);
    const Value gift = ask("gift");
    EXPECT_EQ(text_of(as_record(gift), "tag"), "present");
    EXPECT_EQ(text_of(as_record(gift), "destination"), "party");
    EXPECT_TRUE(flag_of(as_record(gift), "newly_caught"));
    EXPECT_TRUE(screen->stage().windows.sign);
    EXPECT_EQ(screen->stage().world.state->values().battle_tower.bc_ball_flag,
              Gen2BattleTower::BC_BALL_AVAILABLE);
}

TEST_F(ModWorldTest, AnswersAsTheManualSays) {
    // Each call is a Lua expression that may use data, world, save and host; answer is the
    // one-line JSON it has to give.
    const struct {
        const char *call, *answer;
    } cases[] = {
        {"data:matchup(21, 20)", "20"},
        {"data:type(21).name", R"("WATER")"},
        {"data:trainer(1).name", R"("MASON")"},
        {"data:text_runs()[1]", R"("bank_of_mom")"},
        {"data:text_names('menu')[1]", R"("blue_card")"},
        {"#data:text('menu', 'blue_card') > 0", "true"},
        {"host:loaded_mods()", R"([{"id":"lamp","version":"1.0.0"}])"},
        {"host:view_ids()", R"(["gen2"])"},
        {"save:run_seed()", "1"},
        {"world:map()", R"({"group":24,"landmark":1,"number":4,"size":[20,24]})"},
        {"world:player()",
         R"({"cell":[9,14],"facing":0,"female":false,"moving":false,"name":"PLAYER"})"},
        {"world:can_walk_to({9, 13})", "true"},
        {"world:can_walk_to({13, 4})", "false"},
        {"world:terrain({2, 19})", R"("surf")"},
        {"world:terrain({9, 13})", "null"},
        {"world:hidden_items()", R"([{"cell":[2,14],"item":110,"taken":false}])"},
        {"world:party()[1]", R"({"happiness":70,"is_egg":false,"level":5,"species":155})"},
        {"#world:roamers()", "3"},
        {"world:event_flag(5)", "false"},
        {"world:engine_flag(27)", "false"},
    };
    std::string calls;
    for (const auto& c : cases) {
        // One function for each case, in the same order, so that the index alone picks the call.
        // Lua counts from 1, which is why i + 1 is passed below.
        calls += std::string("function(data, world, save) return ") + c.call + " end,\n";
    }
    // Cuts an example out of the manual, from its first line to the end of the line that closes
    // with the ball's name, so the printed code is run as it stands. If the start is missing,
    // find() from npos gives npos too, so the one ASSERT covers both ends.
    const std::string manual = mod_manual(), last = "\"VELL BALL\")\n"; // finds its number
    const std::size_t start = manual.find("    local function find"),
                      end = manual.find(last, start);
    ASSERT_NE(end, std::string::npos);
    play("local calls = {" + calls + R"(}
        return {register = function(self, h) host = h end,
                call = function(self, i)
                    return calls[i](host:data(), host:world(), host:save())
                end,
                find = function() host:request_hidden_item({2, 14}) end,
                ball = function() )" +
         manual.substr(start, end + last.size() - start) + "return ball end}");
    EXPECT_EQ(ask("ball"), 5);
    frames(2);
    for (int i = 0; i < std::ssize(cases); ++i) {
        const Value answer = host.ask_mod("lamp", "call", {i + 1});
        EXPECT_EQ(write_json(answer, JsonKeys::KEEP, JsonShape::ONE_LINE), cases[i].answer)
            << cases[i].call;
    }
    // Comes after the cases, one of which expects this same item 110 at {2, 14} as not yet taken.
    ask("find");
    for (int press = 0; press < 5; ++press) {
        frames(60);
        screen->handle_button(Button::A);
    }
    EXPECT_EQ(screen->stage().world.state->item_quantity(110), 1);
}

TEST_F(ModWorldTest, KnowsWhenTheNurseHasTheParty) {
    // The script returns its table at once; with the local in front it reads local host return
    // {...}, which Lua takes as two statements.
    play(R"(return {register = function(self, h) host = h end,
                    holder = function() return host:world():party_holder() end})",
         {10, 6}, {4, 4});
    walk(Button::UP, 1); // to her counter
    EXPECT_TRUE(ask("holder").is_null());
    for (int press = 0; press < 40 && ask("holder").is_null(); ++press) {
        screen->handle_button(Button::A);
        frames(30);
    }
    EXPECT_EQ(ask("holder"), "heal_machine");
    // No press is made while the machine works: it has to let go of the party by itself within
    // 1200 frames.
    frames(1200);
    EXPECT_TRUE(ask("holder").is_null());
}

TEST_F(ModWorldTest, WhatIsWishedForANewGameArrivesThere) {
    play(R"(return {register = function(self, h) host = h end,
                    give = function() host:request_item_gift(5, 2) end})");
    // Asks for the item and then activates a copy of the save under the given run seed, as if it
    // had been read again; true when the gift's text appears.
    const auto receives_in = [&](std::int64_t run) {
        ask("give");
        auto read_again = std::make_shared<Gen2SaveData>(*screen->stage().save());
        read_again->run_seed = run;
        host.activate_save(read_again);
        frames(4);
        return !said().empty();
    };
    const std::int64_t run = screen->stage().save()->run_seed;
    // From run to run + 1 the request is dropped, and from run + 1 back to run it is dropped
    // again. Only the third call, from run to run, stays in the same game and delivers.
    EXPECT_FALSE(receives_in(run + 1));
    EXPECT_FALSE(receives_in(run)) << "that is another one again";
    EXPECT_TRUE(receives_in(run));
}

TEST_F(ModWorldTest, AsksWhetherItMayPlaceThingsElsewhere) {
    // lost() puts the same badge 15 on every badge check, so the first badge, which opens a road,
    // is to be had nowhere and some check is out of reach.
    play(R"(local mod = {}
        function mod:register(h) host = h end
        function mod:own() return host:validate_placement({}).ok end
        function mod:lost() -- a road opens with the first badge
            local taken = {}
            for _, check in ipairs(host:data():checks("badge")) do taken[check.id] = {badge = 15} end
            return host:validate_placement(taken)
        end
        function mod:count() return #host:reachable_checks({}, {items = {5}}).reached end
        return mod)");
    EXPECT_EQ(ask("own"), true);
    const Value lost = ask("lost");
    EXPECT_EQ(text_of(as_record(lost), "reason"), "unreachable_check") << write_json(lost);
    // With an item 5 in hand and nothing moved, each check of the catalogue has to be reachable.
    EXPECT_EQ(as_int(ask("count")), std::ssize(game->catalog()->rows()->rows));
}

TEST_F(ModWorldTest, ActorsWalkByTheRulesOfTheMap) {
    // The moth stands two cells above the player. take_requests() hands over its list and leaves
    // an empty one, request_completed() moves the moth only when an answer carries a cell, and the
    // log keeps the answers in their order. The row "none" has nothing to draw and gives no figure
    // later.
    play(R"(local moth = {cell = {9, 12}, log = "", asks = {}}
        function moth:set_world(world) self.world = world end
        function moth:advance_frame() end
        function moth:sprites()
            return {{id = "moth", icon = 7, position_cells = self.cell, solid = true}, {id = "none"}}
        end
        function moth:take_requests() local asks = self.asks self.asks = {} return asks end
        function moth:request_completed(answer)
            if answer.cell then self.cell = answer.cell end
            self.log = self.log .. (answer.reason or "ok") .. " "
        end
        function moth:interact(cell)
            if cell[1] == self.cell[1] and cell[2] == self.cell[2] then
                self.asks = {{kind = "text", text = {"Hum.", " "}}, {kind = "text", text = "Flap."}}
                return true
            end
        end
        return {
            register = function(self, h) h:register_world_actor("moth", moth) end,
            pace = function()
                for i, way in ipairs({1, -1}) do
                    moth.asks[i] = {kind = "step", id = "moth", direction = {0, way}}
                end
            end,
            fly = function()
                for i = 1, 10 do moth.asks[i] = {kind = "step", id = "moth", direction = {0, 1}} end
                moth.asks[11] = {kind = "step", id = "other", direction = {0, 1}}
            end,
            log = function() return moth.log end,
        })");
    frames(2);
    EXPECT_TRUE(screen->stage().world.actor_cells.contains(Cell{9, 12}));
    ask("pace");
    // One frame into the step the cell ahead is taken already, so that nobody else can enter it
    // while the moth is on its way.
    frames(1);
    EXPECT_TRUE(screen->stage().world.actor_cells.contains(Cell{9, 13})) << "nobody goes there now";
    frames(80);
    EXPECT_EQ(ask("log"), "ok ok ") << "where it came from is free";
    EXPECT_EQ(screen->stage().world.actor_cells, (std::set<Cell>{{9, 12}}));

    // Ten steps and one for an id that the moth does not show. Nine are taken on, the tenth finds
    // the queue full, and both refusals are answered before the first step is done.
    ask("fly");
    frames(3);
    WorldScene scene;
    scene.data = &*game;
    host.add_figures(scene);
    ASSERT_EQ(scene.figures.size(), 1U);
    EXPECT_GT(scene.figures[0].cells.y, 12) << "it is seen on the way";
    EXPECT_LT(scene.figures[0].cells.y, 13);
    EXPECT_EQ(ask("log"), "ok ok step_queue_full unknown_id ");
    EXPECT_TRUE(screen->stage().world.actor_cells.contains(Cell{9, 13}));
    frames(40); // one step down, then the player stands in the way
    EXPECT_EQ(ask("log"), "ok ok step_queue_full unknown_id ok blocked ");

    walk(Button::UP, 1); // turns, and cannot pass
    EXPECT_EQ(screen->stage().world.player.cell, (Cell{9, 14}));
    // The player faces {9, 13}, where the moth now stands, so interact() gets that cell and leaves
    // two texts for the next take_requests().
    screen->handle_button(Button::A);
    frames(60);
    EXPECT_EQ(said(), "Flap."); // the other text has an empty page
}

TEST_F(ModWorldTest, ActorsAskAndShowHowOneCatches) {
    // A yes_no is answered with accepted and a catch_demo with outcome, and the log takes
    // whichever is there.
    play(R"(local moth = {asks = {}, log = ""}
        function moth:set_world() end
        function moth:advance_frame() end
        function moth:sprites() return {} end
        function moth:take_requests() local asks = self.asks self.asks = {} return asks end
        function moth:request_completed(answer)
            self.log = self.log .. answer.kind .. " " ..
                       tostring(answer.accepted or answer.outcome) .. " "
        end
        return {
            register = function(self, h) h:register_world_actor("moth", moth) end,
            ask = function()
                moth.asks = {{kind = "yes_no", text = "Shall I?"},
                             {kind = "catch_demo", species = 16, level = 3}}
            end,
            log = function() return moth.log end,
        })");
    const std::size_t party = screen->stage().save()->party.size();
    ask("ask");
    // The answer to the question alone makes 12 characters, "yes_no true ", and both together 30,
    // so the loop ends only after the second.
    for (int press = 0; press < 200 && as_text(ask("log")).size() < 20; ++press) {
        frames(30);
        screen->handle_button(Button::A);
    }
    EXPECT_EQ(ask("log"), "yes_no true catch_demo caught ");
    EXPECT_EQ(screen->stage().save()->party.size(), party);
}

TEST_F(ModWorldTest, WhoForgetsToEmptyHisRequestsIsHeardOnce) {
    // take_requests() gives the same list again and again without emptying it. In the second round
    // it holds the old row and the new one, and only the new one may be heard.
    play(R"(local moth = {asks = {}}
        function moth:set_world() end
        function moth:advance_frame() end
        function moth:sprites() return {} end
        function moth:take_requests() return self.asks end
        return {
            register = function(self, h) h:register_world_actor("moth", moth) end,
            hum = function() table.insert(moth.asks, {kind = "text", text = "Hum."}) end,
        })");
    for (int time = 0; time < 2; ++time) {
        ask("hum");
        frames(60);
        EXPECT_EQ(said(), "Hum.");
        screen->handle_button(Button::A);
        frames(60);
        EXPECT_EQ(said(), "");
    }
}

TEST_F(ModWorldTest, WhoAsksForTheSameAgainOnPurposeGetsIt) {
    // Each answer leads to a new table with the same contents, until four have come: after the
    // first, second and third it asks again. Told apart by contents, the later ones would count as
    // repeats and only one gift would arrive.
    play(R"(local moth = {asks = {}, gifts = 0, log = ""}
        function moth:set_world() end
        function moth:advance_frame() end
        function moth:sprites() return {} end
        function moth:take_requests() local asks = self.asks self.asks = {} return asks end
        function moth:ask() self.asks = {{kind = "mirelk_gift", species = 25, level = 5}} end
        function moth:request_completed(answer)
            self.gifts = self.gifts + 1
            self.log = self.log .. tostring(answer.reason)
            if self.gifts < 4 then self:ask() end
        end
        return {
            register = function(self, h) h:register_world_actor("moth", moth) end,
            ask = function() moth:ask() end,
            log = function() return moth.log end,
            gifts = function() return moth.gifts end,
        })");
    const std::size_t party = screen->stage().save()->party.size();
    ask("ask");
    frames(200);
    EXPECT_EQ(ask("gifts"), 4);
    EXPECT_EQ(screen->stage().save()->party.size(), party + 4) << ask("log");
}

TEST_F(ModWorldTest, WhoStrikesOffWhatHeHasGotGetsEachThingOnce) {
    // The list is given out as it is, and each answer removes its row from it, so the rows behind
    // move up while the list is still in use. None may be skipped or served twice by that.
    play(R"(local moth = {asks = {}, log = ""}
        function moth:set_world() end
        function moth:advance_frame() end
        function moth:sprites() return {} end
        function moth:take_requests() return self.asks end
        function moth:request_completed(answer)
            self.log = self.log .. (answer.destination or answer.reason or answer.kind) .. " "
            for place, row in ipairs(self.asks) do
                if row.kind == answer.kind and row.species == answer.species then
                    return table.remove(self.asks, place)
                end
            end
        end
        local function ask(...)
            moth.log = ""
            for _, species in ipairs({...}) do
                table.insert(moth.asks, {kind = "mirelk_gift", species = species, level = 5})
            end
        end
        return {
            register = function(self, h) h:register_world_actor("moth", moth) end,
            two = function() ask(25, 16) end,
            alike = function() ask(25, 25) end,
            refused = function() ask(999, 16) end,
            later = function() table.insert(moth.asks, {kind = "text", text = "Hum."}) ask(25) end,
            log = function() return moth.log end,
        })");
    // With one in the party there are five places left. The first case fills two, the second one,
    // the third one, and the fourth the last, so its other gift goes to the box, as do both in the
    // fifth.
    screen->stage().save()->party.resize(1);
    struct Case {
        const char *ask, *log;
    };
    std::vector<std::string> slips;
    host.desk.log = [&](const std::string&, const std::string& slip) { slips.push_back(slip); };
    const Case cases[] = {{"two", "party party "},
                          {"refused", "invalid_mirelk_gift party "},
                          {"later", "text party "},
                          {"alike", "party box "},
                          {"two", "box box "}};
    for (const Case& c : cases) {
        ask(c.ask);
        frames(60);
        screen->handle_button(Button::A);
        frames(60);
        EXPECT_EQ(as_text(ask("log")), c.log) << c.ask;
    }
    EXPECT_THAT(slips, testing::IsEmpty());
}

TEST_F(ModWorldTest, TellsItsAuthorWhatThereIsNotAndNothingElse) {
    std::vector<std::string> slips;
    // Set before play(), since the first messages come while the mod is being loaded.
    host.desk.log = [&](const std::string&, const std::string& slip) { slips.push_back(slip); };
    // Between the slips stand calls that have to stay silent: the options oil and wick, the
    // pockets 1 to 5, and the matchup with type 300. That type is registered only after the
    // matchup, so it can be judged only when register() is through.
    play(R"(return {register = function(self, h) host = h
        host:register_option({key = "light", label = "LIGHT", values = {1, 2}, default = 3})
        host:register_option({key = "oil", label = "OIL", values = {1, 2}, default = 2})
        host:register_option({key = "wick", label = "WICK", values = {1, 2}})
        host:patch_check(99, {item = 4})
        host:patch_type_matchup(99, 27, {multiplier = 20})
        host:patch_type_matchup(0, 300, {multiplier = 20})
        host:register_content("type", 300, {name = "OIL"})
        for pocket = 1, 6 do
            host:register_content("item", 300 + pocket, {name = "WICK", pocket = pocket})
        end
        host:register_content("item", 307, {name = "WICK", pocket = "lamp"})
        host:register_menu_entry("pack_pocket", "lamp", {label = "LAMPS", pocket = 5})
        host:register_menu_entry("mart", "lamp", {label = "LAMP", item = 999})
        host:register_menu_entry("start_menu", "log", {label = "LOG", action = "OPEN_MOD_PAGE"})
        host:register_action({key = "on", label = "ON", default = {{kind = "key", code = "Jay"}}})
    end,
    change = function()
        for _, check in ipairs(host:data():checks()) do host:patch_check(check.id, check) end
        host:patch_type_matchup(301, 302, {multiplier = 20})
        host:register_content("type", 301, {name = "WAX"})
        host:register_content("item", 301, {name = "WICK", pocket = 7})
        host:patch_roaming_mon(99, {level = 5})
        host:request_item_gift(999)
    end})");
    const std::vector<std::string> told{
        "setting light: \"default\" has to be one of its values",
        "item 307: \"pocket\" has to be a number",
        R"(control on: nothing can be bound to {"code":"Jay","kind":"key"})",
        "type 99 against 27: quenloe has no type 99",
        "check 99: quenloe has none to patch",
        "item 306: the pack has no pocket 6",
        "start_menu log: there is no page \"log\" to open",
        "mart lamp: quenloe has no item 999"};
    EXPECT_EQ(slips, told);
    slips.clear();
    // Each check patched with its own row gives no slip. Type 302 is in neither the game nor the
    // mod, while 301 is registered one line after the matchup that names it.
    ask("change");
    frames(2);
    EXPECT_EQ(slips, (std::vector<std::string>{"a gift: quenloe has no item 999",
                                               "type 301 against 302: quenloe has no type 302",
                                               "roaming 99: quenloe has none to patch",
                                               "item 301: the pack has no pocket 7"}));
}

TEST_F(ModWorldTest, TellsWhyNothingIsSeenOfWhatItsProvidersAnswer) {
    std::vector<std::string> slips;
    host.desk.log = [&](const std::string&, const std::string& slip) { slips.push_back(slip); };
    // The rows break different rules, and the messages tell them apart. It is played in the meadow
    // because set_context() takes a cell from the grass there.
    play(R"(local function nothing() end
        local moth = {set_world = nothing, advance_frame = nothing}
        function moth:sprites()
            return {{sprit = 3, facing = "left"}, {icon = 7, position_cells = {1, 1}, solid = 1}}
        end
        function moth:take_requests()
            return {{kind = "step", id = "moth", direction = "up"}, {kind = "cry", species = "FLUFF"}}
        end
        local meadow = {advance_frame = nothing, battle_finished = nothing}
        function meadow:set_context(context) self.cell = context.eligible.grass[1] end
        function meadow:encounters()
            return {{cell = self.cell}, {id = "a", shiny = true}, {id = "b", dvs = -1},
                    {id = "c", cell = {-1, 0}}, {id = "d", cell = self.cell, species = 999}}
        end
        return {register = function(self, host)
            host:register_world_actor("moth", moth)
            host:register_visible_encounters("meadow", meadow)
            host:register_shiny_rolls("luck", {shiny_rolls = function() return "often" end})
            host:register_run_button("boots", {runs_while_held = function() return false end})
        end})",
         MEADOW);
    // The providers are asked again from frame to frame, yet each message is expected once.
    frames(3);
    // These two are called directly here. "often" is no number and gives a slip, while false is a
    // proper answer to the run button and gives none.
    host.shiny_roll_count({});
    host.runs_while_held();
    const std::vector<std::string> told{
        "meadow: a row of encounters() is dropped: it needs id=",
        "meadow: a row of encounters() is dropped: whether it is shiny follows from dvs= alone",
        "meadow: a row of encounters() is dropped: dvs= goes from 0 to 65535",
        "meadow: a row of encounters() is dropped: its cell is not in context.eligible",
        "meadow: a row of encounters() is dropped: context.tables has no such species and level "
        "there",
        "moth: \"facing\" has to be a number",
        "moth: a row of sprites() needs position_cells= with column and row",
        "moth: a row of sprites() needs sprite= or icon=, a number that the cartridge has",
        "moth: \"solid\" has to be true or false",
        "moth: a step needs direction=, one of {0, 1}, {0, -1}, {1, 0} and {-1, 0}",
        "moth: \"species\" has to be a number",
        "moth: a cry needs species=",
        "luck: shiny_rolls() has to answer a number"};
    EXPECT_EQ(slips, told);
}

// Lays the cartridge's own rows before the advice as if a mod had written them. Each field in them
// has to be known and each number they refer to has to exist, so no slip may come.
TEST(ContentFields, NameAllThatTheCartridgesRowsHold) {
    for (const char* edition : {"quenloe", "tarsel"}) {
        SCOPED_TRACE(edition);
        const TestGame data(imported_cartridge(edition));
        ModDesk desk;
        std::vector<std::string> slips;
        desk.log = [&](const std::string&, const std::string& slip) { slips.push_back(slip); };
        // Judges the fields at once and stores the same row as a patch under its own number, for
        // advise_on_patches() at the end to go through. ASSERT leaves only the lambda, so a
        // missing row does not stop the others.
        const auto look_at = [&](ContentKind kind, std::int64_t number, const SharedRecord& row) {
            ASSERT_TRUE(row && !row->empty());
            advise_on_fields(desk, "lamp", kind, number, *row);
            data.library().content_overlay()->patch(name_of(kind), "lamp", number, *row);
        };
        for (int number = 1; number <= 100; ++number) {
            look_at(ContentKind::SPECIES, number, data->creatures().species_record(number));
            look_at(ContentKind::MOVE, number, data->moves().move_record(number));
        }
        look_at(ContentKind::ITEM, 4, data->items().item_record(4));
        for (int number = 1; number <= data->trainers().trainer_count(); ++number) {
            look_at(ContentKind::TRAINER, number, data->trainers().trainer_record(number));
        }
        look_at(ContentKind::TYPE, 1, data->types().type_record(1));
        const auto catalog = Gen2WorldCatalog::build(*data);
        for (const auto& [id, row] : catalog->rows()->rows) {
            look_at(ContentKind::CHECK, id, row);
        }
        // Has to come after all look_at() calls, as it goes through what they have stored in the
        // overlay.
        advise_on_patches(desk, data.library(), *data);
        EXPECT_TRUE(slips.empty()) << testing::PrintToString(slips);
    }
}

TEST(ContentAdvice, NamesWhoThereIsNot) {
    // The game is given species 25, so the evolution into 25 passes and the one into 999 does not.
    // A held item of 0 passes as well; only 999 is named.
    const TestGame game = TestGameBuilder("quenloe").species(25, {{"name", "ZUMBREL"}}).build();
    ModDesk desk;
    std::vector<std::string> slips;
    desk.log = [&](const std::string&, const std::string& slip) { slips.push_back(slip); };
    game.library().content_overlay()->patch(
        "species", "lamp", 25,
        {{"evolutions", List{{{"target", 25}}, {{"target", 999}}}}, {"held_items", List{0, 999}}});
    advise_on_patches(desk, game.library(), *game);
    EXPECT_EQ(slips, (std::vector<std::string>{"species 25: quenloe has no species 999",
                                               "species 25: quenloe has no item 999"}));
}

TEST(ContentAdvice, NamesIconsThatTheFirstGenerationLacks) {
    const TestGame game = TestGameBuilder("tarsel").species(25, {{"name", "ZUMBREL"}}).build();
    ModDesk desk;
    std::string slip;
    desk.log = [&](const std::string&, const std::string& told) { slip = told; };
    game.library().content_overlay()->patch("species", "lamp", 25, {{"icon", 17}});
    advise_on_patches(desk, game.library(), *game);
    EXPECT_EQ(slip, "species 25: tarsel has no icon 17");
    // Besides the message, the patched 17 must not be handed out as the icon.
    EXPECT_NE(game->sprites().mon_menu_icon(25), 17);
}

TEST(ContentAdvice, NamesTextsThatTheCartridgeLacks) {
    const TestGame game = TestGameBuilder("quenloe")
                              .manifest("menu_text", {{"save", "SAVE"}})
                              .text(5, 0x4A2F, Bytes{0x50})
                              .build();
    ModDesk desk;
    std::vector<std::string> slips;
    desk.log = [&](const std::string&, const std::string& slip) { slips.push_back(slip); };
    // patch() takes names that the game lacks as well, so the names are kept in patched_texts and
    // judged later. The text in bank 5 is called "5:4A2F" with capital digits; the same address in
    // small letters is another name.
    for (const auto& [run, name] : {std::pair{"menu", "save"},
                                    {"menu", "sav"},
                                    {"menus", "save"},
                                    {"world", "5:4A2F"},
                                    {"world", "5:4a2f"}}) {
        ASSERT_TRUE(game.texts().patch(run, name, "lamp", "KEEP"));
        desk.patched_texts.emplace(run, name);
    }
    advise_on_patches(desk, game.library(), *game);
    EXPECT_EQ(slips, (std::vector<std::string>{"text menu sav: quenloe has none to patch",
                                               "text menus save: quenloe has none to patch",
                                               "text world 5:4a2f: quenloe has none to patch"}));
}

TEST_F(ModWorldTest, TellsTheTimeAlsoWhereTheLightStaysTheSame) {
    play(R"(return {register = function(self, h) host = h end,
             time = function() return host:world():time().time_of_day end})",
         {24, 7}, {4, 4});
    // Hours 6, 12 and 22 fall into the times 0, 1 and 2. The game's clock is set and the service
    // clock moved on, and two frames pass before the mod is asked.
    for (const auto& [hour, time] : {std::pair{6, 0}, {12, 1}, {22, 2}}) {
        screen->stage().clock.set({.hour = hour});
        services.clock.advance(1);
        frames(2);
        EXPECT_EQ(ask("time"), time) << hour;
    }
}

TEST_F(ModWorldTest, ARendererIsToldOfAllThatMoves) {
    // The view only notes what it is given: set_actors() and the others keep their objects, and
    // told() reads them later. The chain in told() ends with the moth's height, which is returned
    // only if the parts before it hold; otherwise it gives false. The battle renderer answers
    // false to set_battle_data(), by which it refuses.
    play(R"(local view = {moved = 0}
        function view:set_effects(effects) self.effects = effects end
        function view:set_actors(actors) self.actors = actors end
        function view:set_encounters(encounters) self.encounters = encounters end
        function view:set_world() end
        function view:set_time_of_day() end
        function view:refresh() end
        function view:refresh_animation() self.moved = self.moved + 1 end
        function view:draw_reach_pixels() return 40.5 end
        function view:set_draw_list(rows, reach) self.rows, self.reach = rows, reach end
        function view:draw() end
        function view:set_transition(cells) self.wipe = #cells end
        function view:clear_transition() self.wipe = 0 end
        local moth = {set_world = function() end, advance_frame = function() end}
        function moth:sprites()
            return {{id = "moth", icon = 7, position_cells = {9, 12},
                     span = {from = {9, 12}, to = {9, 13}, progress = 0.5, kind = "jump_step"}}}
        end
        return {
            register = function(self, h)
                h:listen("view_changed", function(chosen) view.chosen = chosen end)
                h:register_world_actor("moth", moth)
                h:register_world_renderer("lamp", function() return view end)
                h:register_battle_renderer("lamp", function()
                    return {draw = view.draw, set_view = view.refresh, refresh = view.refresh,
                            set_battle_data = function() return false end}
                end)
                h:select_view("lamp")
            end,
            chosen = function() return view.chosen end,
            moved = function() return view.moved end,
            reach = function() return view.reach end,
            wipe = function() return view.wipe end,
            told = function()
                return #view.effects:sprites() + #view.encounters:entries() + #view.rows > 0 and
                       view.effects:offset()[1] == 0 and
                       view.actors:sprites()[1].height_offset_pixels
            end,
        })");
    EXPECT_EQ(ask("chosen"), "lamp");
    frames(120);
    EXPECT_GT(as_int(ask("moved")), 0) << "water flows";
    screen->frame({160, 144});
    EXPECT_EQ(ask("reach"), 40);
    // Halfway through a jump the moth has the same height as anyone else who jumps, upwards being
    // negative.
    EXPECT_EQ(ask("told"), -jump_offset_for(0.5)) << "as high as everybody";
    EXPECT_FALSE(host.views().create_battle_renderer()) << "it refused the cartridge";

    EXPECT_TRUE(ask("wipe").is_null());
    ASSERT_TRUE(start_battle(screen->stage(), {.wish = {.species = 16, .level = 3}}));
    frames(5);
    screen->frame({160, 144});
    // A picture of 160 by 144 pixels has 20 columns and 18 rows of 8 pixels, and the view is given
    // one entry for each place: 360.
    EXPECT_EQ(ask("wipe"), 20 * 18);
}

TEST_F(ModWorldTest, WildCreaturesStandWhereTheyLive) {
    // Four rows, of which one may appear. b stands elsewhere, c has a species and level that the
    // table does not hold, and the last one uses the id a again.
    play(R"(local herd = {}
        function herd:set_context(context) self.context = context end
        function herd:advance_frame() end
        function herd:encounters()
            local slot = self.context.tables.grass.slots[1]
            local row = {id = "a", cell = {5, 5}, species = slot.species, level = slot.min_level,
                         dvs = 0xAAAA, pulse = true}
            return {row, {id = "b", cell = {9, 4}, species = slot.species, level = slot.min_level},
                    {id = "c", cell = {5, 6}, species = 150, level = 99},
                    {id = "a", cell = {5, 6}, species = slot.species, level = slot.min_level}}
        end
        function herd:battle_finished(id, how) self.ended = id .. " " .. how.outcome end
        return {register = function(self, h) h:register_visible_encounters("herd", herd) end,
                ended = function() return herd.ended end})",
         MEADOW, {5, 4});
    frames(2);
    WorldScene scene;
    scene.data = &*game;
    host.add_figures(scene);
    ASSERT_EQ(scene.figures.size(), 1u);
    EXPECT_EQ(scene.figures[0].cells, (PointF{5, 5}));
    // Looks at count frames one by one and tells whether the pulse had pieces in at least one. The
    // pulse is reset each time, since an earlier frame's would count otherwise.
    const auto glitters = [&](int count) {
        bool seen = false;
        for (int frame = 0; frame < count; ++frame) {
            frames(1);
            scene.pulse.reset();
            host.add_figures(scene);
            seen |= scene.pulse && !scene.pulse->pieces.empty();
        }
        return seen;
    };
    // It glitters, rests for at least 400 frames and glitters again, so it repeats at an interval
    // and does not run all the time.
    EXPECT_TRUE(glitters(150));
    EXPECT_FALSE(glitters(400));
    EXPECT_TRUE(glitters(150));
    // From {5, 4} one step down is the cell of the creature, and stepping on it starts the battle.
    walk(Button::DOWN, 1);
    EXPECT_TRUE(screen->stage().fight.transition);
    // Slot 0 here is slots[1] in the script: the battle has to be with the species shown and not
    // with another one drawn by chance.
    EXPECT_EQ(screen->stage().fight.order.wish.species,
              int{game->encounters()
                      .wild_table(WildMethod::GRASS, MEADOW)
                      .slots_at(screen->stage().world.object_time_of_day)[0]
                      .species});
    for (int press = 0; press < 99 && ask("ended").is_null(); ++press) { // runs away
        for (const Button button : {Button::DOWN, Button::RIGHT, Button::A}) {
            frames(10);
            screen->handle_button(button);
        }
    }
    EXPECT_EQ(ask("ended"), "a ran");
}

TEST_F(ModWorldTest, AWildCreatureMovesFromTheFirstPictureOfItsStep) {
    // go is a global that is nil until the function of that name sets it, so step stays empty
    // until then.
    play(R"(local herd = {advance_frame = function() end, battle_finished = function() end}
        function herd:set_context(context) self.context = context end
        function herd:encounters()
            local slot = self.context.tables.grass.slots[1]
            return {{id = "a", cell = {5, 5}, species = slot.species, level = slot.min_level,
                     step = go and {0, 1}}}
        end
        return {register = function(self, h) h:register_visible_encounters("herd", herd) end,
                go = function() go = true end})",
         MEADOW, {5, 4});
    frames(4);
    ask("go");
    std::vector<double> places;
    for (int frame = 0; frame < 6; ++frame) {
        frames(1);
        WorldScene scene;
        scene.data = &*game;
        host.add_figures(scene);
        // A 32nd of a cell is the unit here, and such fractions are exact in a double, so the
        // values can be compared for equality. The step adds one a frame, starting from 0 in its
        // first picture.
        places.push_back(scene.figures.at(0).cells.y * 32 - 5 * 32);
    }
    EXPECT_EQ(places, (std::vector{0.0, 1.0, 2.0, 3.0, 4.0, 5.0}));
}

TEST_F(ModWorldTest, VisibleCreaturesAreThoseOfTheMapBeyondTheEdge) {
    // set_context() compares two views of the same place, the table it is given and the terrain
    // that world() names for the first grass cell. They agree only if both are of the same map.
    play(R"(local herd = {advance_frame = function() end, battle_finished = function() end}
        function herd:set_context(context)
            self.grass = context.tables.grass ~= nil and
                         host:world():terrain(context.eligible.grass[1]) == "grass"
        end
        function herd:encounters() return {} end
        return {register = function(self, h) host = h h:register_visible_encounters("herd", herd) end,
                grass = function() return herd.grass end})",
         MEADOW, {8, 38});
    frames(2);
    EXPECT_EQ(ask("grass"), true);
    // Three cells down cross the lower edge into the town, whose table has no grass; the context
    // has to be given anew there.
    walk(Button::DOWN, 3);
    EXPECT_EQ(ask("grass"), false) << "the town has none";
}

TEST_F(ModWorldTest, AModPlaysABattleByTheGamesRules) {
    // Has to come before play(), which makes the save with these rules.
    services.options.rules->set_challenge(Gen2Rules::CHALLENGE_BRENNOCK);
    // The duel plays move 1 until the battle asks something, notes the question and answers 2.
    // finished() gives nothing while a question is open, or the battle would end before the move
    // is learned. The actor asks for the battle once, and its told joins outcome, tag and
    // question.
    play(R"(local duel = {}
        function duel:start(battle) self.battle = battle end
        function duel:advance_frame()
            local question = self.battle:question()
            if not question then return self.battle:turn({move = 1}) end
            self.asked = question
            self.battle:answer(2)
        end
        function duel:handle_button() end
        function duel:draw() end
        function duel:finished()
            return self.battle:over() and not self.battle:question() and
                   {outcome = self.battle:winner() == "player" and "won" or "lost"} or nil
        end
        local actor = {sprites = function() return {} end, set_world = function() end,
                       advance_frame = function() end}
        function actor:take_requests()
            if not self.asked then
                self.asked = true
                return {{kind = "battle", species = 16, level = 2, tag = "duel"}}
            end
        end
        function actor:request_completed(answer)
            self.told = answer.outcome .. " " .. answer.tag .. " " .. (duel.asked or "")
        end
        return {
            register = function(self, h)
                h:register_world_actor("a", actor)
                h:register_battle_takeover("duel", {takes_battle = function(_, s) return s.battle_kind == "wild" end,
                                                    create_battle = function() return duel end})
            end,
            told = function() return actor.told end,
        })");
    // One point short of a level at which it learns something.
    constexpr int LEARNED = 150;
    // No frame has run since play(), so the battle has not begun and the save can still be
    // changed.
    Gen2SaveMon& first = screen->stage().save()->party[0];
    // The level after the present one teaches the move, in place of whatever the species learns.
    game.library().content_overlay()->patch(
        "species", "oil", first.species,
        {{"learnset", List{Record{{"level", first.level + 1}, {"move", LEARNED}}}}});
    // All four places are filled, with moves 33 to 36, so a new move has to ask which one goes.
    for (const int slot : {0, 1, 2, 3}) {
        set_move(first, *game, slot, 33 + slot);
    }
    first.exp = Gen2Experience::total_exp_at(game->creatures().species(first.species).growth_rate,
                                             first.level + 1, *services.options.rules) -
                1;
    const int before = first.exp;
    for (int frame = 0; frame < 600 && ask("told").is_null(); ++frame) {
        frames(1);
    }
    EXPECT_EQ(ask("told"), "won duel learn_move");
    // Answers count from 1 in the script, so answer(2) replaces moves[1].
    EXPECT_EQ(screen->stage().save()->party[0].moves[1], LEARNED);
    EXPECT_FALSE(screen->stage().overlays.is_open(OverlaySlot::TAKEOVER));
    EXPECT_GT(screen->stage().save()->party[0].exp, before);
    EXPECT_TRUE(screen->stage().save()->brennock.areas.empty())
        << "nobody could have thrown a ball";
}

TEST_F(ModWorldTest, WhoHasChangedItsShapeWasSeenAsItCame) {
    constexpr int GLYVANE = 201;
    // The battle's first turn changes the enemy's shape inside start(), and finished() ends it as
    // soon as it is asked. The species has to be noted as seen all the same, and as 201, which it
    // was on coming.
    play(R"(local function nothing() end
        local duel = {handle_button = nothing, draw = nothing}
        function duel:start(battle) battle:turn({move = 1}) end
        function duel:advance_frame() end
        function duel:finished() return {outcome = "ran"} end
        local actor = {sprites = nothing, set_world = nothing, advance_frame = nothing}
        function actor:take_requests() return {{kind = "battle", species = 201, level = 90}} end
        return {register = function(self, h)
            h:patch_content("move", 144, {effect = 57}) -- takes the shape of who stands there
            h:patch_content("species", 201, {learnset = {{level = 1, move = 144}}})
            h:register_world_actor("a", actor)
            h:register_battle_takeover("duel", {takes_battle = function() return true end,
                                                create_battle = function() return duel end})
        end})");
    frames(300);
    const Gen2WorldState& state = *screen->stage().world.state;
    EXPECT_TRUE(state.has_seen_species(GLYVANE));
    EXPECT_NE(state.values().first_glyvane_seen, 0);
}

TEST_F(ModWorldTest, WhoCannotPlayABattleLeavesIt) {
    // Four battles, each with one thing wrong. table.remove() takes from the end, so they come as
    // gone, finished, advance_frame and start. For the last three the function of that name is
    // error itself, which raises when called; for gone, the duel puts a table where finished was a
    // function. A new battle is asked for only when told has caught up with asked.
    play(R"(local function nothing() end
        local kinds, told, duel = {"start", "advance_frame", "finished", "gone"}, 0, nil
        local actor = {sprites = function() return {} end, set_world = nothing, advance_frame = nothing}
        function actor:take_requests()
            if #kinds > 0 and told == self.asked then
                self.asked = told + 1
                duel = {start = nothing, finished = nothing, handle_button = nothing, draw = nothing}
                function duel:advance_frame()
                    if self.gone then self.finished = {outcome = "won"} end -- was an operation
                end
                duel[table.remove(kinds)] = error
                return {{kind = "battle", species = 16, level = 2}}
            end
        end
        actor.asked = 0
        function actor:request_completed() told = told + 1 end
        return {
            register = function(self, h)
                h:register_world_actor("a", actor)
                h:register_battle_takeover("duel", {takes_battle = function() return true end,
                                                    create_battle = function() return duel end})
            end,
            told = function() return told end,
        })");
    // Reaching 4 means that each of the battles was closed and answered to the actor; one that
    // stayed open would use up the 1800 frames.
    for (int frame = 0; frame < 1800 && ask("told") != 4; ++frame) {
        frames(1);
    }
    EXPECT_EQ(ask("told"), 4);
}

TEST_F(ModWorldTest, TheManualsViewShowsThePlayerAlone) {
    const std::string manual = mod_manual(), last = "return lonely\n";
    const std::size_t start = manual.find("    local lonely"), end = manual.find(last, start);
    ASSERT_NE(end, std::string::npos);
    play(manual.substr(start, end + last.size() - start));
    const auto seen = [&] {
        screen->stage().redraw = true;
        return flatten(screen->frame({160, 144}));
    };
    const Picture all = seen();
    ASSERT_TRUE(host.views().select_view("lonely"));
    frames(120); // behind a cover
    const Picture alone = seen();
    EXPECT_NE(alone, all);

    ASSERT_TRUE(host.views().select_view("gen2"));
    frames(120);
    // With the other figures deleted, the game's own view shows the player alone too, and the
    // picture has to be the same to the pixel as the manual's.
    for (Gen2WorldObject& object : screen->stage().world.objects) {
        object.deleted = true;
    }
    EXPECT_EQ(alone, seen());
}

TEST_F(ModWorldTest, AViewThatFailsShowsTheProgramsPicture) {
    // draw is Lua's error, so drawing fails, while the other functions given do nothing and let
    // the view be taken on.
    play(R"(return {register = function(self, h)
        h:register_world_renderer("lamp", function()
            local function nothing() end
            return {draw = error, set_world = nothing, refresh = nothing,
                    set_time_of_day = nothing, refresh_animation = nothing}
        end)
        h:select_view("lamp")
    end})");
    frames(1);
    // Makes sure that the view was taken on; otherwise the picture below would prove nothing.
    ASSERT_TRUE(screen->stage().mod_view.renderer);
    EXPECT_NE(flatten(screen->frame({160, 144})), Picture(160, 144, {0, 0, 0, 255}));
}

TEST_F(ModWorldTest, AViewMayShowABattleAsTheGameDoes) {
    // The view draws nothing of its own and has the canvas put the game's picture at 0, 0.
    play(R"(local drawn = false
        local function nothing() end
        return {drawn = function() return drawn end, register = function(self, h)
            h:register_battle_renderer("lamp", function()
                return {set_battle_data = function() return true end, set_view = nothing,
                        refresh = nothing, uses_hardware_viewport = function() return true end,
                        draw = function(_, canvas)
                            canvas:built_in(0, 0)
                            drawn = true
                        end}
            end)
        end})");
    ASSERT_TRUE(start_battle(screen->stage(), {.wish = {.species = 16, .level = 3}}));
    frames(400);
    const auto seen = [&] { return flatten(screen->frame({160, 144})); };
    const Picture own = seen();
    ASSERT_TRUE(host.views().select_view("lamp"));
    // No frame runs between the two pictures, so any difference would come from the view. The
    // check of drawn behind it shows that the mod's draw was used at all.
    EXPECT_EQ(seen(), own);
    EXPECT_EQ(ask("drawn"), true);
}

TEST_F(ModWorldTest, WhatAStepLeadsToComesAfterWhatAModAsksForMeanwhile) {
    // The moth speaks once, when the player's cell is in row 5, one above the start, with the step
    // that leads into the house.
    play(R"(local moth = {sprites = function() return {} end, advance_frame = function() end}
        function moth:set_world(world) self.world = world end
        function moth:take_requests()
            if not self.asked and self.world:player().cell[2] == 5 then -- on the way to the door
                self.asked = true
                return {{kind = "text", text = "Wait for me!"}}
            end
        end
        function moth:request_completed() end
        return {register = function(self, h) h:register_world_actor("moth", moth) end})",
         TOWN, {13, 6});
    walk(Button::UP, 2); // turns, and goes into the house
    frames(60);
    EXPECT_EQ(said(), "Wait for me!");
    // The way into the house waits for the text: the map is still the town here and changes only
    // after the press.
    EXPECT_EQ(screen->stage().world.map->id(), TOWN);
    screen->handle_button(Button::A);
    frames(60);
    EXPECT_NE(screen->stage().world.map->id(), TOWN);
}

TEST_F(ModWorldTest, AMutatorChangesWhatIsSaidAndNothingElse) {
    // The mutator also removes events, and the sign still has to speak, with the changed text.
    play(R"(return {register = function(self, h)
        h:register_event_mutator("world", function(result)
            if result.event and result.event.text then result.event.text = "Hush." end
            result.events = nil
            return result
        end)
    end})",
         TOWN, {11, 6}); // below a sign
    walk(Button::UP, 1);
    screen->handle_button(Button::A);
    frames(60);
    EXPECT_EQ(said(), "Hush.");
}

TEST_F(ModWorldTest, WhatTheMapsSayCanBeOtherWords) {
    // The names are bank and address, as in "5:4A2F", with the address in hexadecimal, so the
    // script reads it with base 16 before it patches.
    play(R"(return {register = function(self, h) host = h end, hush = function()
        for _, name in ipairs(host:data():text_names("world")) do
            local bank, address = name:match("^(%d+):(%x+)$")
            host:patch_world_text(tonumber(bank), tonumber(address, 16), "Hush.")
        end
    end})",
         TOWN, {11, 6}); // below a sign
    // Patched after the world is built, so the texts have to be looked up when they are said.
    ask("hush");
    walk(Button::UP, 1);
    screen->handle_button(Button::A);
    frames(60);
    EXPECT_EQ(said(), "Hush.");
}

TEST_F(ModWorldTest, AWildBattleInTheContestIsPartOfIt) {
    play("return {register = function() end}");
    WorldStage& stage = screen->stage();
    // No battle type is given with the wish below; the running timer alone has to make it a
    // contest battle.
    stage.world.state->set_engine_flag(engine_flag(ENGINE_BUG_CONTEST_TIMER, stage.world.quenloe),
                                       true);
    ASSERT_TRUE(start_battle(stage, {.wish = {.species = 16, .level = 3}}));
    EXPECT_EQ(stage.fight.order.wish.battle_type, BattleType::CONTEST);
}

TEST_F(ModWorldTest, ItsOwnMovesDoWhatTheirStepsSay) {
    // Four moves made of steps, number n being move 299 + n with effect 249 + n: 300 hits for 3
    // and heals 2, 301 fails, 302 stops, and 303, the wild creature's, knocks out but only from
    // the fourth turn. The duel waits for a button, so that a picture can be taken before the
    // first turn. Its turns are moves 1, 2, 3 and 1 again, then running away; what the foe lost is
    // noted before the fourth.
    play(R"(local log, duel = {asked = ""}, {}
        function duel:handle_button(button) log.button = button end
        function duel:draw(canvas)
            canvas:pixels(0, 0, 1, 1, "\1\2\3\255")
            canvas:fill(8, 0, 1, 1, {1, 0, 0, 1})
            canvas:creature(0, 8, 16)
            canvas:sprite(96, 8, 1, 0, 0)
            canvas:text(0, 80, "HUM")
        end
        local steps = {
            aim = function(turn)
                turn:set_power(40)
                turn:set_type(0)
                log.move, log.luck = turn:move(), turn:random(7, 7)
                log.levels = turn:user().level .. " against " .. turn:target().level
            end,
            tap = function(turn)
                log.reckoned = turn:damage() > 3
                turn:set_damage(3)
            end,
            drink = function(turn) turn:heal_user(2) end,
            slip = function(turn) turn:fail() end,
            rest = function(turn) turn:stop() end,
            knock = function(turn)
                if duel.turns < 4 then turn:stop() end
                turn:set_damage(turn:target().hp)
            end,
        }
        local effects = {
            {"aim", "damagestats", "damagecalc", "tap", "applydamage", "drink", "endmove"},
            {"slip", "drink", "endmove"},
            {"rest", "drink", "endmove"},
            {"knock", "applydamage", "checkfaint", "endmove"},
        }
        function duel:start(battle) self.battle, self.turns = battle, 0 end
        function duel:advance_frame()
            local battle = self.battle
            local question = battle:question()
            if not log.button then return end
            if question then
                log.asked = log.asked .. question .. " "
                return battle:answer(question == "replace" and 2 or 1)
            end
            if self.turns == 3 then
                local foe = battle:party("enemy")[battle:active("enemy")]
                log.lost, log.hp = foe.max_hp - foe.hp, battle:party("player")[1].hp
            end
            self.turns = self.turns + 1
            battle:turn(self.turns < 5 and {move = (self.turns - 1) % 3 + 1} or {run = true})
            log.active = battle:active("player")
        end
        function duel:finished() return self.battle:over() and {outcome = "ran"} or nil end
        return {
            register = function(self, host)
                for name, step in pairs(steps) do host:register_effect_command(name, step) end
                for number, effect in ipairs(effects) do
                    host:register_move_effect(249 + number, effect)
                    host:register_content("move", 299 + number,
                                          {name = "TAP", effect = 249 + number, pp = 9})
                end
                host:patch_content("species", 16, {learnset = {{level = 1, move = 303}}})
                host:register_battle_takeover("duel", {takes_battle = function() return true end,
                                                       create_battle = function() return duel end})
            end,
            log = function() return log end,
        })");
    Gen2SaveMon& first = screen->stage().save()->party[0];
    for (const int slot : {0, 1, 2}) {
        set_move(first, *game, slot, 300 + slot);
    }
    // Low enough to leave room for healing: 5 and 2 make the 7 expected below. 9 would mean that a
    // failed or stopped move healed as well.
    first.hp = 5;
    ASSERT_TRUE(start_battle(screen->stage(), {.wish = {.species = 16, .level = 5}}));
    frames(200);
    const Picture seen = flatten(screen->frame({160, 144}));
    EXPECT_EQ(seen.at(0, 0), (Pixel{1, 2, 3, 255}));
    EXPECT_EQ(seen.at(8, 0), (Pixel{255, 0, 0, 255}));
    // The creature takes 7 by 7 tiles of 8 pixels, the sprite 2 by 2 and the text three letters
    // side by side. Pixels that differ from the one at 159, 0 count as ink.
    for (const Rect& drawn : {Rect{0, 8, 56, 56}, {96, 8, 16, 16}, {0, 80, 24, 8}}) {
        int ink = 0;
        for (int i = 0; i < drawn.width * drawn.height; ++i) {
            ink += seen.at(drawn.x + i % drawn.width, drawn.y + i / drawn.width) != seen.at(159, 0);
        }
        EXPECT_GT(ink, 20) << drawn.x << ", " << drawn.y;
    }
    screen->handle_button(Button::A);
    frames(200);
    // use_next is answered with 1 and replace with 2, so the second of the party is active in the
    // end. luck comes from random(7, 7), which leaves 7 alone.
    const Record told{{"button", "a"},
                      {"active", 2},
                      {"asked", "use_next replace "},
                      {"hp", 7},
                      {"levels", "5 against 5"},
                      {"lost", 3},
                      {"luck", 7},
                      {"move", 300},
                      {"reckoned", true}};
    EXPECT_EQ(ask("log"), told);
}

TEST_F(ModWorldTest, ItDecidesWhoLivesWhere) {
    std::vector<std::string> slips;
    host.desk.log = [&](const std::string&, const std::string& slip) { slips.push_back(slip); };
    // One patch for each kind of place where creatures live. The lists that Lua counts from 1 are
    // read below from 0, so slot 7 is [6] and rod 3 is rods[2]; the numbers handed to the host,
    // such as roaming mon 0, stay as they are.
    play(R"(return {register = function(self, host)
        local moth, day = {species = 16, level = 9}, {}
        for slot = 1, 7 do day[slot] = moth end
        local bites = {{threshold = 255, species = 16, level = 9}}
        host:patch_encounter("grass", 24, 3, {rates = {255, 255, 255}, slots = {day, day, day}})
        host:patch_fishing_group(1, {chance = 255, rods = {bites, bites, bites}})
        host:patch_fishing_time_group(0, {day = moth, night = moth})
        host:patch_treemon_set(0, {common = {{percent = 100, species = 16, level = 9}}})
        host:patch_bug_contest_mon(0, {species = 16})
        host:patch_roaming_mon(0, {species = 16})
        self.release = function() return host:request_roamer(1, 16, 9).ok end
    end})",
         MEADOW, {5, 4});
    EXPECT_THAT(slips, testing::IsEmpty());
    const EncounterData& wild = game->encounters();
    // Level first, then species, the other way round than in the script.
    constexpr WildMon MOTH{9, 16};
    EXPECT_EQ(wild.wild_table(WildMethod::GRASS, MEADOW).slots_at(1)[6], MOTH);
    EXPECT_EQ(wild.fishing_group(1).rods[2][0].mon, MOTH);
    EXPECT_EQ(wild.fishing_time_group(0).night, MOTH);
    EXPECT_EQ(wild.treemon_set(0).common[0].mon, MOTH);
    EXPECT_EQ(wild.contest_bugs()[0].species, 16);
    EXPECT_EQ(wild.roaming_mons()[0].mon.species, 16);

    Gen2WorldState& state = *screen->stage().world.state;
    state.set_event_flag(EVENT_RELEASED_THE_BEASTS);
    EXPECT_EQ(ask("release"), true);
    frames(4);
    EXPECT_EQ(state.values().roaming_mons[1].species, 16);
}

TEST_F(ModWorldTest, WhatItBringsIsFoundInTheMenus) {
    // Each part of the mod leaves a trace that told() collects: light and oil as set in the menu,
    // patted by the party menu, seen by the stats page and shone by the start menu. label() gives
    // an empty text for all but the first of the party, and available() offers the oil only in a
    // standard mart.
    play(R"(local lamp = {title = "LAMPS", after_credits = true}
        function lamp:register(host)
            host:register_page("lamps", self)
            host:register_menu_entry("start_menu", "lamps",
                                     {label = "LAMPS", action = "OPEN_MOD_PAGE", page = "lamps"})
            host:register_menu_entry("start_menu", "nest",
                                     {label = "NEST", action = "OPEN_TOBRIXS_PC"})
            host:register_menu_entry("start_menu", "desk", {label = "DESK", action = "OPEN_PC"})
            host:register_menu_entry("start_menu", "shine",
                                     {label = "SHINE", handler = function() self.shone = true end})
            host:register_option({key = "light", label = "LIGHT", values = {1, 2, 3}})
            host:register_option({key = "oil", label = "OIL", kind = "number", maximum = 50,
                                  step = 5})
            host:register_party_member_menu("pat", {
                label = function(_, position) return position == 1 and "PAT" or "" end,
                handler = function(_, position) self.patted = position end})
            host:register_stats_page("size", {build = function(_, creature)
                self.seen = creature.level
                return {{text = "TALL", cell = {1, 10}}}
            end})
            host:register_menu_entry("mart", "oil", {label = "OIL", item = 5, price = 7,
                available = function(_, mart) return mart.variant == "standard" end})
            self.told = function()
                return {light = host:option("light"), oil = host:option("oil"),
                        patted = self.patted, seen = self.seen, shone = self.shone}
            end
        end
        function lamp:rows()
            return {{label = "WICK", detail = "burns"},
                    {label = "OIL", detail = "more", locked = true}}
        end
        return lamp)");
    const auto press = [&](Button button) {
        screen->handle_button(button);
        frames(60);
    };
    // Counts dark pixels in a strip of 120 by 8, starting at x 32. place runs over its 960 pixels
    // line by line, and dark means that the three colours add up to less than 384, about half of
    // 765.
    const auto ink_in_row = [&](int row) {
        const Picture picture = flatten(screen->frame({160, 144}));
        int ink = 0;
        for (int place = 0; place < 15 * 8 * 8; ++place) {
            const Pixel pixel = picture.at(32 + place % 120, row * 8 + place / 120);
            ink += pixel.r + pixel.g + pixel.b < 384;
        }
        return ink;
    };
    press(Button::START);
    choose_start_row(screen->stage().world, "LAMPS", press);
    // Rows 1 and 2 are WICK with its detail, 3 and 4 OIL with none, since it is locked.
    EXPECT_GT(ink_in_row(1), 0);
    EXPECT_GT(ink_in_row(2), 0) << "what the row says besides";
    EXPECT_GT(ink_in_row(3), 0);
    EXPECT_EQ(ink_in_row(4), 0) << "which a locked one does not";
    press(Button::B); // the START menu comes back
    const WorldOverlays& overlays = screen->stage().overlays;
    for (const char* computer : {"NEST", "DESK"}) {
        SCOPED_TRACE(computer);
        choose_start_row(screen->stage().world, computer, press);
        frames(60);
        EXPECT_TRUE(overlays.host(OverlaySlot::SERVICE));
        // How many presses lead out of a computer is left open, up to five; the start menu behind
        // it has to come back.
        for (int presses = 0; presses < 5 && overlays.host(OverlaySlot::SERVICE); ++presses) {
            press(Button::B);
        }
        frames(60);
        EXPECT_TRUE(overlays.host(OverlaySlot::START_MENU)) << "it comes back";
    }
    choose_start_row(screen->stage().world, "SHINE", press);
    choose_start_row(screen->stage().world, "mods", press);
    // Goes into the mod's settings, turns light from 1 to 2, goes down and turns oil from 0 to 5,
    // its step.
    for (const Button button : {Button::A, Button::RIGHT, Button::DOWN, Button::RIGHT}) {
        press(button);
    }
    press(Button::B);
    press(Button::B);
    choose_start_row(screen->stage().world, "mirelk", press);
    for (const Button button : {Button::A, Button::UP, Button::UP, Button::A}) { // above CANCEL
        press(button);
    }
    for (int page = 0; page < 5; ++page) { // STATS, and the mod's page behind the game's
        press(Button::A);
    }
    screen->frame({160, 144});
    const int level = screen->stage().save()->party[0].level;
    EXPECT_EQ(ask("told"),
              (Record{{"light", 2}, {"oil", 5}, {"patted", 1}, {"seen", level}, {"shone", true}}));
    // Asked of the menus directly: the record goes to the script's available(), which turns down a
    // variant other than standard.
    const std::vector<ModMenus::Good> goods = host.menus().mart_entries({{"variant", "standard"}});
    ASSERT_EQ(goods.size(), 1U);
    EXPECT_EQ(goods[0].item, 5);
    EXPECT_EQ(goods[0].price, 7);
    EXPECT_TRUE(host.menus().mart_entries({{"variant", "bargain"}}).empty());
    // The page is named here for its after_credits = true.
    EXPECT_EQ(host.menus().credits_page_ids(), std::vector<std::string>{"lamps"});
}

} // namespace
} // namespace tavrel
