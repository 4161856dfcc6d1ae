/*
 * Loads mods from a temporary folder into a host with a small built game, and checks what gets in,
 * what is refused and with which words, and what mods can change. The usual path is to write a
 * mod, load, and then either call an operation of the mod or read the host's failures, menus,
 * events, rules and overlays. Loading again resets the host first, while the folder keeps its
 * mods, so a later load in the same test sees what was added before. Scripts act on the host they
 * are given in register, and often put functions on themselves that the test calls later to look
 * inside.
 */
#include "game/mods/host/mod_host.h"
#include "game/mods/packages/mod_refusal.h"

#include <gtest/gtest.h>

#include <ctime>

#include "cartridge_kit/sample_mods.h"
#include "game/core/files/archive.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/overlay/content_overlay.h"
#include "game/data/overlay/text_overlay.h"
#include "game/input/input_actions.h"
#include "game/input/keys.h"
#include "game/mods/lua/lua_machine.h"
#include "game/mods/packages/mod_origins.h"
#include "game/options/options.h"
#include "game/save/save_data.h"
#include "mod_folder.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

// A table with a register function is the least that is accepted as a mod.
constexpr const char* QUIET = "return {register = function() end}";

// Members are built in the order they are declared. The host is given the folders, log, game and
// options, so it has to stay behind them; it is also the first to go.
struct ModHost : testing::Test {
    ModFolder folder;
    const Folders folders = folder.home.folders();
    Log log;
    const TestGame game = TestGameBuilder("quenloe").species(25, {{"name", "ZUMBREL"}}).build();
    Gen2Options options;
    Gen2ModHost host{{folders, log, game.library(), options}};

    // Answers the ids of what was loaded, in the order of loading. A test can call it several
    // times; the reset keeps mods and failures of the load before from showing up in the next.
    std::vector<std::string> load(const std::string& target = {}) {
        host.reset();
        host.set_target_game(target);
        host.discover();
        return host.load_discovered();
    }

    /// "id reason detail" of everything that went wrong.
    std::vector<std::string> refused() const {
        std::vector<std::string> lines;
        for (const Value& value : host.failures()) {
            const Record& row = as_record(value);
            lines.push_back(text_of(row, "id") + " " + text_of(row, "reason") + " " +
                            text_of(row, "detail"));
        }
        return lines;
    }

    /// What a mod's operation answers.
    Value ask(const std::string& mod, const std::string& operation) const {
        return host.ask_mod(mod, operation, {});
    }
};

using Texts = std::vector<std::string>;

// By name a would come first, but it needs c, so the order is b, c, a. The byte order mark before
// b's script does no harm, and a hidden folder or a loose file is no mod.
TEST_F(ModHost, LoadsWhatAModNeedsFirst) {
    folder.add("a", QUIET, R"("dependencies": {"c": "^1.0.0"})");
    folder.add("b", std::string("\xEF\xBB\xBF") + QUIET);
    folder.add("c", QUIET);
    folder.write(".hidden/mod.json", "{}");
    folder.write("file.txt", "");
    EXPECT_EQ(load(), (Texts{"b", "c", "a"}));
    // Loading a second time without a reset names the same three, now in the order of their ids.
    EXPECT_EQ(host.load_discovered(), (Texts{"a", "b", "c"}));
    EXPECT_EQ(host.present_ids().size(), 3u);
    EXPECT_TRUE(refused().empty());

    // a is not switched off itself, yet it cannot run without c, and the refusal names c as the
    // cause.
    host.state.set_enabled("c", false);
    EXPECT_EQ(load(), Texts{"b"});
    EXPECT_EQ(refused(), Texts{"a dependency_disabled c"});
}

TEST_F(ModHost, LeavesOffWhatAnotherWindowHasSwitchedOff) {
    folder.add("lamp", QUIET);
    // The folder now has another name than the mod. The switch has to go by the id in the
    // manifest.
    std::filesystem::rename(folder.mods / "lamp", folder.mods / "lamp-main");
    // Goes through a state object of its own, as another window would, so the host can learn of it
    // only from what is stored.
    ASSERT_TRUE(Gen2ModState(folders).set_enabled("lamp", false));
    EXPECT_EQ(load(), Texts());
    EXPECT_EQ(host.present_ids(), std::set<std::string>{"lamp"}) << "not its folder beside it";
}

TEST_F(ModHost, LeavesOffWhatNobodyHasAgreedTo) {
    folder.add("lamp", QUIET);
    const ModOrigins origins(folders);
    // The version held is the one that lies in the folder, 1.0.0, and nobody has agreed to it, so
    // the mod stays off.
    origins.store("lamp", {.feed = "https://own.example", .held = "1.0.0"});
    EXPECT_EQ(load(), Texts()) << "though no file says that it is off";
    // A host that is given the mod's id at its creation loads it in spite of that.
    Gen2ModHost named({folders, log, game.library(), options, Texts{"lamp"}});
    named.discover();
    EXPECT_EQ(named.load_discovered(), Texts{"lamp"});
    origins.store("lamp", {.feed = "https://own.example", .held = "1.0.0", .agreed = true});
    EXPECT_EQ(load(), Texts{"lamp"});
    // What is held is 0.9.0, but 1.0.0 lies in the folder, so the hold does not apply to it.
    origins.store("lamp", {.feed = "https://own.example", .held = "0.9.0"});
    EXPECT_EQ(load(), Texts{"lamp"}) << "another one lies there since";
}

TEST_F(ModHost, RefusesWhatCannotRun) {
    struct Case {
        const char *script, *manifest, *refusal;
    };
    // The refusal is compared by its beginning, because Lua's messages go on behind it. The
    // endless loops stand here too: a register that does not come back counts as a failed mod.
    for (const Case& c : std::initializer_list<Case>{
             {QUIET, R"("dependencies": {"d": "*"})", "m missing_dependency d"},
             {QUIET, R"("dependencies": {"other": "^2.0.0"})",
              "m incompatible_dependency other ^2.0.0 (installed 1.0.0)"},
             {QUIET, R"("dependencies": {"broken": "*"})", "m dependency_failed broken"},
             {QUIET, R"("games": ["belvan"])", "m incompatible_game"},
             {QUIET, R"("pack": "files.zip")", "m missing_mod_pack"},
             {"return {", "", "m mod_failed main.lua:1: unexpected symbol"},
             {"local lamp = {}\nlamp.oil.price = 3", "",
              "m mod_failed main.lua:2: attempt to index"},
             {"return {}", "", "m entry_has_no_register"},
             {"local lamp = {register = function() end}", "", "m entry_returns_no_object"},
             {"return function() end", "", "m entry_returns_no_object"},
             {"return {register = function() error('no oil') end}", "",
              "m mod_failed main.lua:1: no oil"},
             {"return {register = function() while true do end end}", "",
              "m mod_failed main.lua:1: it takes too long"},
             {"return {register = function() while true do xpcall(error, function() while true do "
              "end end) end end}",
              "", "m mod_failed main.lua:1: it takes too long"},
         }) {
        // Written anew for every case. One is a dependency that works, the other one that fails
        // because it returns a number.
        folder.add("other", QUIET);
        folder.add("broken", "return 5");
        folder.add("m", c.script, c.manifest);
        // The mod called other loads in each case, so a mod that fails does not take its
        // neighbours along.
        EXPECT_EQ(load("quenloe"), Texts{"other"});
        const Texts lines = refused();
        EXPECT_TRUE(std::ranges::any_of(
            lines, [&](const std::string& line) { return line.starts_with(c.refusal); }))
            << c.refusal << "; but " << testing::PrintToString(lines);
    }
    // Now the two need each other, and neither can be loaded first. The broken mod from the loop
    // is still in the folder, so its refusal is in the list as well.
    folder.add("m", QUIET, R"("dependencies": {"other": "*"})");
    folder.add("other", QUIET, R"("dependencies": {"m": "*"})");
    EXPECT_EQ(load(), Texts{});
    EXPECT_EQ(refused()[1], "m dependency_cycle m");
}

// The error comes last, after a page, a patch and a subscription have gone through. None of them
// may remain, and species 25 has to have its built name back.
TEST_F(ModHost, AFailedModTakesAlongWhatItRegistered) {
    folder.add("lamp", R"(
        return {register = function(self, host)
            host:register_page("lamps", {title = "LAMPS", rows = function() return {} end})
            host:patch_content("species", 25, {name = "LAMP"})
            host:subscribe("world", function() end)
            error("out of oil")
        end}
    )");
    EXPECT_EQ(load(), Texts{});
    EXPECT_FALSE(host.menus().page("lamps"));
    EXPECT_FALSE(host.events().is_heard(ModEvents::Channel::WORLD));
    EXPECT_EQ(game->creatures().species(25).name, "ZUMBREL");
}

// lamp asks oil, and oil does not return. The time is charged to lamp, who began the call: after
// MAX_OVERRUNS such questions lamp is stopped, while oil, whose code hung, still answers.
TEST_F(ModHost, WhoAsksPaysForTheAnswer) {
    folder.add("lamp", R"(
        local lamp = {}
        function lamp:register(host) self.host = host end
        function lamp:ask() return self.host:ask_mod("oil", "look") end
        function lamp:alive() return true end
        return lamp)");
    folder.add("oil", R"(
        return {register = function() end, alive = function() return true end,
                look = function() while true do end end})");
    ASSERT_EQ(load().size(), 2u);
    for (int i = 0; i < LuaMachine::MAX_OVERRUNS; ++i) {
        // Asked before each question, to show that lamp lasts right up to the final overrun.
        EXPECT_TRUE(ask("lamp", "alive").is_bool());
        EXPECT_TRUE(ask("lamp", "ask").is_null());
    }
    EXPECT_TRUE(ask("lamp", "alive").is_null());
    EXPECT_TRUE(ask("oil", "alive").is_bool());
    EXPECT_EQ(refused().back(), "lamp mod_stopped lamp");
}

TEST_F(ModHost, ShareAFrameOfThePlayedWorld) {
    // A single burn is a long loop that still ends within the limit of one call; only many of them
    // together are too much for a frame.
    folder.add("lamp", R"(
        return {register = function() end, alive = function() return true end,
                burn = function() for _ = 1, 1900000 do end return true end})");
    ASSERT_EQ(load().size(), 1u);
    constexpr int CALLS = 100;
    const auto burns = [&] {
        int answers = 0;
        for (int i = 0; i < CALLS; ++i) {
            answers += as_flag(ask("lamp", "burn"));
        }
        return answers;
    };
    // Without a frame begun there is no shared allowance, so a hundred long calls all get through.
    EXPECT_EQ(burns(), CALLS); // no game is played
    host.advance_world();
    EXPECT_LT(burns(), CALLS);
    EXPECT_EQ(ask("lamp", "alive"), true); // it can say so even then
    const std::clock_t start = std::clock();
    // The frame's time is used up by now. Another 10000 calls have to be turned away quickly
    // instead of each getting a little more time.
    for (int i = 0; i < CALLS; ++i) {
        burns();
    }
    EXPECT_LT(std::clock() - start, CLOCKS_PER_SEC / 2) << "many short calls are a long one";
    const auto burn_frames = [&](int count) {
        for (; count > 0; --count) {
            host.advance_world();
            burns();
        }
    };
    // The frame above was the first to overrun, and it counts once however many calls failed in
    // it. These bring the number to MAX_OVERRUNS - 1, one short of being stopped.
    burn_frames(LuaMachine::MAX_OVERRUNS - 2);
    // Enough quiet frames wipe out the count. Without that, the very next frame that overruns
    // would stop the mod.
    for (int frame = 0; frame < LuaMachine::FRAMES_TO_FORGIVE; ++frame) {
        host.advance_world();
    }
    // The count starts from zero again, so the mod survives this many and is stopped by the one
    // after.
    burn_frames(LuaMachine::MAX_OVERRUNS - 1);
    EXPECT_EQ(ask("lamp", "alive"), true);
    burn_frames(1);
    EXPECT_TRUE(ask("lamp", "alive").is_null());
}

TEST_F(ModHost, CountsWhatTheGameKeepsForAMod) {
    // The long text has 500000 characters. Each call of texts, pages or rows hands the host two of
    // them, under numbers that begin at the argument.
    folder.add("lamp", R"(
        local lamp, long = {}, ("x"):rep(500000)
        local large = long:sub(1, 70000)
        function lamp:register(host)
            self.host = host
            host:register_option({key = "oil", label = "OIL", values = {"LITTLE", large}})
        end
        function lamp:fill() return self.host:set_option("oil", large).reason end
        function lamp:texts(first)
            for i = first, first + 1 do self.host:patch_text("world", "text" .. i, long) end
            return true
        end
        function lamp:pages(first)
            for i = first, first + 1 do
                self.host:register_page("page" .. i, {title = long, rows = function() end})
            end
            return true
        end
        function lamp:rows(first)
            for i = first, first + 1 do
                self.host:register_option({key = "row" .. i, label = long, kind = "button"}, "more")
            end
            return true
        end
        function lamp:notice() self.host:request_notice({title = "OIL", sound = long}) end
        function lamp:names()
            local list = {}
            for i = 1, 200 do list[i] = long end
            return (pcall(self.host.patch_text, self.host, table.unpack(list)))
        end
        return lamp)");
    ASSERT_EQ(load().size(), 1u);
    // The large value has 70000 characters. It may be registered as a choice, but setting the
    // option to it is refused with a reason.
    EXPECT_EQ(ask("lamp", "fill"), "option_too_large");
    // Two hundred long texts as arguments of one call: it has to fail inside the script, where
    // pcall turns it into false.
    EXPECT_EQ(ask("lamp", "names"), false);
    ask("lamp", "notice");
    // The notice holds half a million characters, but the refusal that tells of it must not carry
    // them along.
    EXPECT_LT(refused().back().size(), 2000u);
    constexpr int CALLS = 200; // of 1 MB each, far from the limit of their time
    // Counts the calls that answered true. With a step of 2 the numbers run 0, 1, then 2, 3 and so
    // on up to 399, so nothing is used twice; with 0 every call uses the numbers 0 and 1.
    const auto done = [&](const char* operation, int step) {
        int count = 0;
        for (int i = 0; i < CALLS; ++i) {
            count += as_flag(host.ask_mod("lamp", operation, {i * step}));
        }
        return count;
    };
    EXPECT_EQ(done("texts", 0), CALLS); // the same texts again and again
    // 400 texts of 500000 characters would be 200 MB. Somewhere on the way the host stops taking
    // them, so the last one, text399, is not there and the fallback is answered.
    EXPECT_LT(done("texts", 2), CALLS);
    EXPECT_EQ(game.texts().resolve("world", "text399", "OIL"), "OIL");
    // Starting over also frees what was counted, or page1 below could not be registered any more.
    load();
    EXPECT_LT(done("pages", 2), CALLS);
    EXPECT_TRUE(host.menus().page("page1"));
    EXPECT_FALSE(host.menus().page("page399"));
    load();
    EXPECT_LT(done("rows", 2), CALLS);
}

TEST_F(ModHost, ReadsItsFilesFromAPack) {
    // An empty main.lua lies in the folder as well. What is answered below can therefore only come
    // from the pack.
    folder.add("lamp", "", R"("pack": "files.zip")");
    const auto pack = [&](std::string_view words) {
        ArchiveWriter zip(folder.mods / "lamp/files.zip");
        const auto bytes = [](std::string_view text) { return Bytes(text.begin(), text.end()); };
        zip.add("main.lua", bytes(R"(
            local words = require("parts.words")
            return {register = function(self, host) self.host = host end,
                    words = function(self) return words .. self.host:read_file("more.txt") end}
        )"));
        // A dot in the name given to require stands for a folder, so parts.words finds this entry.
        zip.add("parts/words.lua", bytes(words));
        zip.add("more.txt", bytes(", oil"));
        ASSERT_TRUE(zip.finish());
    };
    pack("return 'lamps'");
    EXPECT_EQ(load(), Texts{"lamp"});
    EXPECT_EQ(ask("lamp", "words"), "lamps, oil");
    pack("return 'wicks'"); // a new version counts at the next load
    load();
    EXPECT_EQ(ask("lamp", "words"), "wicks, oil");
}

TEST_F(ModHost, RunsTheSampleMods) {
    // Also puts down a record of what it has written, which is used further below to tell the
    // program's own files from changed ones.
    ASSERT_TRUE(write_sample_mods(folder.mods));
    EXPECT_EQ(load("quenloe"), (Texts{"almanac", "dusk", "moth"}));
    EXPECT_EQ(refused(), Texts());

    const auto moth = folder.mods / "moth" / "main.lua", dusk = folder.mods / "dusk" / "mod.json";
    const auto as_it_was = read_text_file(dusk);
    // One sample is changed by hand and a file of another is deleted. Writing the samples again
    // has to leave the first alone and bring back the second.
    ASSERT_TRUE(write_file(moth, std::string_view("return {}")));
    std::filesystem::remove(dusk);
    ASSERT_TRUE(write_sample_mods(folder.mods)); // by a newer program
    EXPECT_EQ(read_text_file(moth), "return {}") << "somebody's own work";
    EXPECT_EQ(read_text_file(dusk), as_it_was);

    const auto digests = folder.mods / ".samples.json";
    const auto ours = read_json_file(digests);
    Record former = as_record(*ours);
    // Makes the record disagree with two files that are unchanged on the disk. The next writing
    // has to recognise them by what they hold and set the record right, not take them for
    // somebody's work.
    former["dusk/mod.json"] = former["dusk/files.zip"] = "of an older one";
    ASSERT_TRUE(write_json_file(digests, former));
    ASSERT_TRUE(write_sample_mods(folder.mods));
    EXPECT_EQ(read_json_file(digests), ours) << "what lies there already is ours";
}

// A host can switch to another cartridge without loading its mods anew only if no mod depends on
// which one it is. Asking for the generation rules out some targets, asking for the game or naming
// games in the manifest rules out the others, too.
TEST_F(ModHost, GoesToAnotherCartridgeWhereItCan) {
    folder.add("lamp", QUIET);
    load("quenloe");
    EXPECT_TRUE(host.retarget_if_same_mod_set("tarsel"));
    folder.add("gen", "return {register = function(self, host) host:generation() end}");
    // Loaded afresh before each question, since a switch that worked has already changed the
    // target.
    load("quenloe");
    EXPECT_TRUE(host.retarget_if_same_mod_set("belvan"));
    EXPECT_FALSE(host.retarget_if_same_mod_set("tarsel"));
    folder.add("game", "return {register = function(self, host) host:target_game() end}");
    load("quenloe");
    EXPECT_FALSE(host.retarget_if_same_mod_set("belvan"));
    // Replaces the mod of the same name: the script no longer asks for the game, but the manifest
    // now ties it to one.
    folder.add("game", QUIET, R"("games": ["quenloe"])");
    load("quenloe");
    EXPECT_FALSE(host.retarget_if_same_mod_set("belvan"));
}

// Goes through the life of a save: it is created, played and left again. Data, options and texts
// are looked at on each step, and the mod writes down in told what it was handed.
TEST_F(ModHost, FollowsTheSaves) {
    folder.add("lamp", R"(
        local told = ""
        return {
            register = function(self, host)
                host:register_option({key = "light", label = "LIGHT", values = {1, 2, 3}, default = 2})
                host:register_save_lifecycle({
                    save_created = function(_, save) save:write({oil = 5}) end,
                    save_activated = function(_, save)
                        told = told .. (save and save:read().oil or "none") .. " "
                        host:patch_text("menu", "lamp", "LAMP")
                    end,
                    save_deactivated = function()
                        self.left = function() return true end
                    end,
                })
                self.light = function() return host:option("light") end
                self.darken = function() return host:set_option("light", 1).ok end
                self.saved = function() return host:save() ~= nil end
                self.list = function() return host:save():write({"a", "b"}).ok end
            end,
            told = function() return told end,
        }
    )");
    load();
    EXPECT_EQ(ask("lamp", "light"), 2);
    // An index, not a value: 2 is the third of the values 1, 2, 3, which is why 3 turns up in the
    // save below.
    host.settings().set_option_index("lamp", "light", 2);
    const auto save = std::make_shared<Gen2SaveData>();
    // Runs save_created, which writes the oil. It has to come before activation, where the mod
    // reads it back.
    host.created_save(*save);
    host.activate_save(save);
    EXPECT_EQ(int_of(record_of(save->mods, "lamp"), "oil"), 5);
    // The options are copied into the save when it is activated, so a change made while playing
    // does not touch the setting outside.
    EXPECT_EQ(int_of(record_of(save->run_options, "lamp"), "light"), 3);
    EXPECT_EQ(ask("lamp", "darken"), true); // in this save alone
    EXPECT_EQ(ask("lamp", "light"), 1);
    // Data for a save has to be a table with names. A plain list is refused and does not replace
    // what is there.
    EXPECT_EQ(ask("lamp", "list"), false);
    EXPECT_EQ(int_of(record_of(save->mods, "lamp"), "oil"), 5) << "what it had stays";
    EXPECT_EQ(game.texts().resolve("menu", "lamp", "?"), "LAMP");
    // Leaving a save calls save_deactivated, then save_activated without a save; that is where
    // "none" comes from.
    host.activate_save(nullptr);
    EXPECT_EQ(ask("lamp", "left"), true);
    // The setting from outside holds again, not the 1 that was chosen in the save.
    EXPECT_EQ(ask("lamp", "light"), 3);
    EXPECT_EQ(ask("lamp", "saved"), false);
    EXPECT_EQ(ask("lamp", "told"), "5 none ");
}

// New species have to be registered at loading. Once a save is being activated a new number is too
// late, but one that is known already may be given other contents, and a new trainer is still
// accepted.
TEST_F(ModHost, KeepsNewCreaturesWhenAnotherSaveIsPlayed) {
    folder.add("lamp", R"(return {register = function(self, host)
        host:register_content("species", 300, {name = "WICK"})
        host:patch_content("species", 25, {name = "LAMP"})
        host:register_save_lifecycle({
            save_created = function() end, save_deactivated = function() end,
            save_activated = function(_, save)
                if save then
                    host:register_content("species", 301, {name = "OIL"})
                    host:register_content("trainer", 301, {name = "WICKERMAN"})
                    host:register_content("species", 300, {name = "WAX"})
                end
            end})
    end})");
    load();
    // A species that does not exist has an empty name, so it simply adds nothing to the texts
    // joined below.
    const auto name = [&](int species) { return game->creatures().species(species).name; };
    EXPECT_EQ(name(25), "LAMP");
    host.activate_save(std::make_shared<Gen2SaveData>());
    // 300 has its new name, 301 is missing and 25 has its own name back: a patch from register
    // does not last into a save unless it is made again on activation.
    EXPECT_EQ(name(300) + name(301) + name(25), "WAXZUMBREL");
    EXPECT_EQ(refused(), Texts{"lamp content_comes_too_late species 301"})
        << "a save with one would not open again";
    host.activate_save(nullptr);
    // What was registered during the save is gone, and 300 has the name from loading once more.
    EXPECT_EQ(name(300) + name(301), "WICK");
}

TEST_F(ModHost, TellsAuthorsWhatWasProbablyASlip) {
    Texts log_lines;
    log.add_sink([&](LogLevel, const std::string& line) { log_lines.push_back(line); });
    // Two field names are misspelt, one of them inside a nested table; speed is right and must not
    // be mentioned.
    folder.add("a", R"(return {register = function(self, host)
        host:patch_content("species", 25, {nmae = "LAMP", stats = {sped = 9, speed = 8}})
        host:patch_text("menu", "lamp", "LAMP")
    end})");
    // Patches the same things twice in a loop, yet each clash with the other mod is to be told
    // once. Species 26 is b's alone and leads to no refusal.
    folder.add("b", R"(return {register = function(self, host)
        for i = 1, 2 do
            host:patch_content("species", 25, {name = "WICK"})
            host:patch_text("menu", "lamp", "WICK")
        end
        host:patch_content("species", 26, {name = "WICK"})
        self.clear = function(_, kind) return host:clear_patches(kind).reason end
    end})");
    load();
    EXPECT_EQ(refused(), (Texts{"b duplicate_content species 25: a and b",
                                "b duplicate_text menu lamp: a and b"}));
    // Counts log lines that say a field does not exist and quote one of the two misspelt names,
    // nested ones with their path.
    const auto slips = [&] {
        return std::ranges::count_if(log_lines, [](const std::string& line) {
            return line.find("no field") != std::string::npos &&
                   (line.find("\"nmae\"") != std::string::npos ||
                    line.find("\"stats.sped\"") != std::string::npos);
        });
    };
    EXPECT_EQ(slips(), 2) << testing::PrintToString(log_lines);
    load("quenloe");
    EXPECT_EQ(slips(), 2) << "a game was chosen, and no mod has changed";
    load("quenloe");
    EXPECT_EQ(slips(), 4) << "whoever loads them anew wants to know what is left";

    const Gen2ContentOverlay& overlay = *game.library().content_overlay();
    // The kind is misspelt, which must give a reason and clear nothing. Without a kind, everything
    // the mod has patched goes.
    EXPECT_EQ(host.ask_mod("b", "clear", {"speces"}), "unknown_content_kind");
    EXPECT_EQ(overlay.owner_of(ContentKind::SPECIES, 26), "b");
    host.ask_mod("b", "clear", {});
    EXPECT_EQ(overlay.owner_of(ContentKind::SPECIES, 26), "");
}

TEST_F(ModHost, TellsAuthorsWhatWasRefused) {
    // Patches species 1001 to 2100, none of which exists, to flood the list of refusals.
    folder.add("a", R"(return {register = function(self, host)
        host:register_page("page", {rows = function() end})
        host:set_option("light", 5)
        host:request_roamer(9, 1, 5)
        for i = 1, 1100 do host:patch_content("species", 1000 + i, {name = "LAMP"}) end
    end})");
    // Holds mistakes of two sorts: a taken page and a nameless type are refused, while fields of
    // the wrong shape only lead to advice.
    folder.add("b", R"(return {register = function(self, host)
        host:register_page("page", {rows = function() end})
        host:register_content("type", 300, {name = ""})
        host:register_content("species", 300, {learnset = {{33, 1}}, stats = "hi", types = {}})
        host:register_content("move", 300, {type = "FIRE", pp = 5})
        host:register_content("item", 300, {name = "SPARE LANTERN"})
        host:register_content("item", 301, {name = "HARBOUR's OAR"}) -- "'s" is one letter there
    end})");
    // Patches species 0 if there is no data during register. No refusal of c appears, so the data
    // is there by then.
    folder.add("c", R"(return {register = function(self, host)
        host:patch_content("species", host:data() and 25 or 0, {name = "LAMP"})
    end})");
    Texts advice;
    host.desk.log = [&](const std::string&, const std::string& line) { advice.push_back(line); };
    load();
    const Texts lines = refused();
    // 1000 from a, where the rest is cut off, and two from b. With one limit for everybody, b's
    // would be lost behind a's.
    EXPECT_EQ(lines.size(), 1002u) << "one mod does not silence the others";
    EXPECT_EQ(lines.front(), "a not_a_cartridge_number species 1001");
    EXPECT_EQ(Texts(lines.end() - 2, lines.end()),
              (Texts{"b duplicate_mod_page page", "b invalid_content_type type 300: type name"}));
    // SPARE LANTERN has 13 letters, one too many. HARBOUR's OAR has 13 characters as well, but 's
    // counts as one, which makes 12, and so there is no advice about it.
    EXPECT_EQ(advice, (Texts{"species 300: \"learnset\" has to be a list of tables with keys",
                             "species 300: \"stats\" has to be a table with keys",
                             "move 300: \"type\" has to be a number",
                             "item 300: \"name\" is longer than 12 letters"}));
}

TEST_F(ModHost, TellsRefusalsInWords) {
    folder.add("a", R"(return {register = function(self, host)
        host:register_event_mutator("battle", function() end)
        host:register_experience_bystanders({experience_bystander_share = function() end})
    end})");
    // Every call but one is a mistake. The loop registers p0, p1 and p1, as i // 2 gives 0, 1, 1,
    // so only its third round is refused.
    folder.add("b", R"(return {register = function(self, host)
        host:register_event_mutator("battle", function() end)
        host:register_event_mutator("world", 5)
        host:register_experience_bystanders({experience_bystander_share = function() end})
        host:register_option({key = "n", label = "N", kind = "number", minimum = 2, maximum = 1})
        host:patch_encounter("grass", 24, 3, {rate = "often"})
        host:patch_check("starter", {species = 25})
        for i = 1, 3 do host:register_page("p" .. i // 2, {rows = function() end}) end
        host:patch_type_matchup(3, 1, {multiplier = "twice"})
    end})");
    load("quenloe");
    Texts words;
    for (const Value& value : host.failures()) {
        const std::string text = VellModRefusal::text(as_record(value));
        // A sentence that starts with the bare reason would mean that no words exist for it.
        EXPECT_FALSE(text.starts_with(text_of(as_record(value), "reason"))) << text;
        words.push_back(text);
    }
    ASSERT_EQ(words.size(), 8u) << testing::PrintToString(refused());
    EXPECT_EQ(words[6], "Two mods both registered the page \"p1\".");
    // The text "twice" is no number and shows up as -1 in the message.
    EXPECT_EQ(words[7], "A multiplier of types cannot be used (type 3 against 1: multiplier -1).");
}

TEST_F(ModHost, PutsAnswersTogether) {
    // Wraps statements into a whole mod, so that each provider below needs just the call that
    // registers it.
    const auto provider = [](const std::string& what) {
        return "return {register = function(self, host) " + what + " end}";
    };
    const auto rolls = [](const char* id, int count) {
        return std::string("host:register_shiny_rolls('") + id +
               "', {shiny_rolls = function() return " + std::to_string(count) + " end}) ";
    };
    folder.add(
        "a",
        provider(rolls("three", 3) + rolls("none", 0) + rolls("five", 5) +
                 R"(host:register_experience_scale({experience_scale = function() return 2 end})
            host:register_experience_bystanders({experience_bystander_share = function(_, fought)
                return #fought.participants / #fought.living end})
            host:register_catch_experience({awards_catch_experience = function() return true end})
            host:register_field_move_source("f", {allows_field_move = function(_, move)
                return move == 57 end})
            host:register_roam_encounter_chance("r", {roam_encounter_chance = function() return -5 end})
            host:register_wild_substitute("w", {substitute_wild = function(_, met)
                return met.level > 5 and {species = 25, level = met.level, id = "x"} or nil end})
            host:register_repel_renewal("p", {repel_to_use = function(_, bag)
                return bag.inventory[20] and 20 or 7 end}))"));
    folder.add(
        "b",
        provider("host:register_experience_scale({experience_scale = function() return 0/0 end})"));
    load();
    // A single roll is there from the start, and a provider adds what it gives beyond one: 1 + 2 +
    // 4 is 7, and the one that answers 0 takes nothing away.
    EXPECT_EQ(host.shiny_roll_count({}), 7);
    // b answers 0/0, which is not a number. It is left out, and a's 2 stands alone.
    EXPECT_EQ(host.battle_hooks()->experience_scale(), 2.0);
    // One creature fought and four are alive, so the script answers 1/4.
    EXPECT_EQ(host.battle_hooks()->experience_bystander_share(
                  {.participants = {0}, .living = {0, 1, 2, 3}}),
              0.25);
    EXPECT_TRUE(host.battle_hooks()->awards_catch_experience());
    EXPECT_TRUE(host.rules.allows_item_field_move(57));
    EXPECT_FALSE(host.rules.allows_item_field_move(15));
    // The mod answers -5, and a chance does not go below zero.
    EXPECT_EQ(host.roam_encounter_chance({}, 100), 0);
    // The provider replaces only what is above level 5 and answers nil here, which comes back as
    // an empty record.
    EXPECT_TRUE(host.substitute_wild({{"level", 5}}).empty());
    const Record met = host.substitute_wild({{"level", 6}});
    // The script sets the id to "x", but the name it registered under takes its place.
    EXPECT_EQ(met.at("id"), "w");
    EXPECT_EQ(met.at("mod"), "a") << "who is told if it cannot be met";
    const Record repels{{"20", 100}};
    // The inventory's key is the text "20", and the script finds it under the number 20.
    EXPECT_EQ(host.repel_renewal_item({{"inventory", {{"20", 1}}}, {"repels", repels}}), 20);
    // The script now answers 7. It is in the bag but not among the repels, so the answer is not
    // taken.
    EXPECT_EQ(host.repel_renewal_item({{"inventory", {{"7", 1}}}, {"repels", repels}}), 0);
    EXPECT_FALSE(host.runs_while_held());
}

TEST_F(ModHost, WhoAnswersNothingChangesNothing) {
    folder.add("a", R"(return {register = function(self, host)
        host:register_roam_encounter_chance("r", {roam_encounter_chance = function() error("!") end})
    end})");
    load();
    // The provider raises an error, and the chance that was passed in comes back unchanged.
    EXPECT_EQ(host.roam_encounter_chance({}, 100), 100);
}

TEST_F(ModHost, AMoveTakesTheStepsOfAMod) {
    // The steps of the new effect mix a command of the mod's own with one that it does not define
    // itself.
    folder.add("a", R"(return {register = function(self, host)
        host:register_effect_command("sting", function(turn) end)
        host:register_move_effect(250, {"sting", "endmove"})
    end})");
    load();
    EXPECT_TRUE(host.rules.effects.is_written(250));
}

TEST_F(ModHost, AProviderMayRegisterMoreWhileItIsAsked) {
    // Each provider adds fifty more to the very list that is being gone through.
    folder.add("lamp", R"(return {register = function(self, host)
        for i = 1, 2 do
            host:register_shiny_rolls("lamp" .. i, {shiny_rolls = function()
                for j = 1, 50 do
                    host:register_shiny_rolls(i .. "/" .. j, {shiny_rolls = function() return 2 end})
                end
                return 3
            end})
        end
    end})");
    load();
    // New providers count from the next question on: first 1 + 2 + 2, then 100 more that add one
    // roll each. The second question registers the same names again, which replaces them and does
    // not add to them.
    EXPECT_EQ(host.shiny_roll_count({}), 5);
    EXPECT_EQ(host.shiny_roll_count({}), 105);
}

TEST_F(ModHost, SettingsStandInTheCategoryOfTheirMod) {
    constexpr const char* LAMP =
        "return {register = function(self, host)"
        " host:register_option({key = 'oil', label = 'OIL', values = {1}})"
        " end}";
    // The two paths differ in the case of "light" and still have to meet in one category, shown as
    // the first mod wrote it.
    folder.add("a", LAMP, R"("menu_path": ["Light"])");
    folder.add("b", LAMP, R"("menu_path": ["light", "Small"])");
    folder.add("c", LAMP);
    load();
    // An entry without a mod is a category and gets a slash here. A setting's page goes by the
    // mod's id, not by the option's label.
    const auto shown = [&](const std::vector<std::string>& path) {
        Texts labels;
        for (const ModSettings::Entry& entry : host.settings().option_menu(path)) {
            labels.push_back(entry.label + (entry.mod.empty() ? "/" : ""));
        }
        return labels;
    };
    EXPECT_EQ(shown({}), (Texts{"Light/", "c"}));
    EXPECT_EQ(shown({"Light"}), (Texts{"Small/", "a"}));
    EXPECT_EQ(shown({"Light", "Small"}), Texts{"b"});
}

TEST_F(ModHost, AKeyThatTheGameUsesIsNoDefaultOfAMod) {
    // Of the two default keys Z belongs to the game already. It is dropped, counted and reported,
    // while J stays.
    folder.add("a", R"(return {register = function(self, host)
        local added = host:register_action({key = "jump", label = "JUMP",
            default = {{kind = "key", code = "Z"}, {kind = "key", code = "J"}}})
        self.dropped = function() return added.dropped end
    end})");
    load();
    EXPECT_EQ(ask("a", "dropped"), 1);
    EXPECT_EQ(refused(), Texts{"a action_default_taken a/jump: Z is A"});
    const Record jump = as_record(host.actions().at(0));
    EXPECT_EQ(VellInputActions::sanitize_list(list_of(jump, "default")),
              (Bindings{{BindingKind::KEY, keys::J, 0}}));
}

TEST_F(ModHost, WhoWasToldOfAPressHearsOfItsEnd) {
    folder.add("a", R"(return {register = function(self, host)
        self.heard = ""
        local added = host:register_action({key = "jump", label = "JUMP"})
        self.added = function() return added.key end
        host:listen("action_changed", function(mod, key, pressed)
            self.heard = self.heard .. (pressed and "down " or "up ")
        end)
        self.told = function() return self.heard end
        self.pushed = function()
            return {host:action_held("jump"), host:action_strength("jump"),
                    host:action_axis("jump", "duck"),
                    table.unpack(host:action_vector("duck", "jump", "duck", "duck"))}
        end
    end})");
    load();
    EXPECT_EQ(ask("a", "added"), "jump");
    ActionMap actions;
    actions.bind(VellInputActions::mod_action_name("a", "jump"), {{BindingKind::KEY, keys::J, 0}});
    host.buttons.attach(&actions);
    const InputEvent down = InputEvent::key(keys::J, true), up = InputEvent::key(keys::J, false);
    // First the mod is not told of the press and must not hear of the release either; then it is
    // told of both. The state of the button is right in both rounds, since it is read from the
    // action map.
    for (const bool told : {false, true}) {
        actions.follow(down);
        if (told) {
            host.handle_input(down);
        }
        // Jump is the negative side of the axis, hence -1, and the positive side of the vector's
        // first direction, hence 1.
        EXPECT_EQ(ask("a", "pushed"), (List{true, 1.0, -1.0, 1.0, 0.0}));
        actions.follow(up);
        host.let_go(up); // a menu is open by now
        EXPECT_EQ(ask("a", "told"), told ? "down up " : "");
    }
    // The map is a local and is destroyed before the host, which must not be left with a pointer
    // to it.
    host.buttons.attach(nullptr);
}

TEST_F(ModHost, TellsItsChannels) {
    // Sets the amount to 0 after noting it. What a subscriber does to its event must not reach the
    // program.
    folder.add("a", R"(return {register = function(self, host)
        host:subscribe("battle", function(event) self.heard = event.amount event.amount = 0 end)
        self.amount = function() return self.heard end
        self.leave = function() host:unsubscribe("battle") end
    end})");
    // Mutators come before subscribers, although b is loaded after a. It doubles the amount,
    // except for 1, where it answers an event of another type.
    folder.add("b", R"(return {register = function(self, host)
        host:register_event_mutator("battle", function(event)
            if event.amount == 1 then return {type = "other"} end
            event.amount = event.amount * 2 return event
        end)
        self.leave = function() host:unregister_event_mutator("battle") end
        self.say = function() return host:request_battle_message("The lamp\ngoes out!").reason end
        self.whisper = function() return host:request_battle_message(" The lamp flares! ").ok end
    end})");
    load();
    ModEvents& events = host.events();
    const auto battle = ModEvents::Channel::BATTLE;
    EXPECT_TRUE(events.is_heard(battle));
    EXPECT_FALSE(events.is_heard(ModEvents::Channel::WORLD));
    // 4 is doubled to 8; a hears the 8, and its 0 is not in the answer.
    EXPECT_EQ(events.publish(battle, {{"type", "hit"}, {"amount", 4}}).at("amount"), 8);
    EXPECT_EQ(ask("a", "amount"), 8);
    // An answer that changes the type is thrown away, and the event goes on as it was.
    EXPECT_EQ(events.publish(battle, {{"type", "hit"}, {"amount", 1}}).at("type"), "hit");
    ask("a", "leave");
    events.publish(battle, {{"type", "hit"}, {"amount", 3}});
    EXPECT_EQ(ask("a", "amount"), 1) << "it hears no more";
    ask("b", "leave");
    EXPECT_EQ(events.publish(battle, {{"type", "hit"}, {"amount", 4}}).at("amount"), 4);

    // Messages are taken only while the battle is open for them; the same call succeeds further
    // down.
    EXPECT_EQ(ask("b", "whisper"), false);
    events.set_battle_messages_open(true);
    EXPECT_EQ(ask("b", "say"), "battle_message_too_long");
    EXPECT_EQ(ask("b", "whisper"), true);
    // The spaces around the text are cut off. Taking a message removes it, so the second try finds
    // none.
    EXPECT_EQ(events.take_battle_message(), "The lamp flares!");
    EXPECT_EQ(events.take_battle_message(), "");
}

TEST_F(ModHost, NotesMayBringPixelsAsAString) {
    // A tile is eight bytes, one for each row, with a bit for every pixel. The second one consists
    // of printable characters, and the third note lies too far out to be shown.
    folder.add("a", R"(return {register = function(self, host)
        host:register_battle_info("notes", {annotate_battle = function()
            return {{at = {1, 2}, tile = "\255\0\0\0\0\0\0\129"}, {at = {1, 3}, tile = "<BBBBBB<"},
                    {at = {99, 3}, text = "A"}}
        end})
    end})");
    load();
    const std::vector<BattleNote> notes = host.battle_hooks()->battle_info_placements({});
    ASSERT_EQ(notes.size(), 2U) << testing::PrintToString(refused());
    const Bytes& shades = notes[0].shades;
    // A set bit becomes shade 3. The first byte, 255, has eight of them and the last, 129, has
    // two, which makes 10; the very last pixel is one of these.
    EXPECT_EQ(std::ranges::count(shades, 3), 10);
    EXPECT_EQ(shades.back(), 3);
    // "<" has four bits set and "B" two, so 2 * 4 + 6 * 2 is 20.
    EXPECT_EQ(std::ranges::count(notes[1].shades, 3), 20) << "bytes that read as a text, too";
    ASSERT_EQ(refused().size(), 1U);
    EXPECT_TRUE(refused()[0].starts_with("a battle_info_placement_refused")) << refused()[0];
}

} // namespace
} // namespace tavrel
