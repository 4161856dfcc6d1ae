/*
 * Gives the save tests one common starting state, built from a few rows of data. The constructor
 * copies the game's id and digest into the save and fills the party through mon(), so save and
 * game agree until a test changes one of them. The store writes below a temporary folder and works
 * with a fixed clock, so stamps can be compared exactly.
 */
#pragma once

#include <gtest/gtest.h>

#include "game/core/clock.h"
#include "game/core/json.h"
#include "game/core/log.h"
#include "game/growth/experience.h"
#include "game/growth/stored_mon.h"
#include "game/save/save_store.h"
#include "game/save/save_validator.h"
#include "test_game/test_game.h"

namespace tavrel {

/// A small cartridge, a sound save for it and a store in a folder of its own.
struct SaveFixture : testing::Test {
    static constexpr int OTTER = 10, HERON = 11, SPLASH = 1, BITE = 2, BERRY = 5;

    // Builds the game before any member exists, which works because small_game() and game_rows()
    // are static.
    explicit SaveFixture(const char* edition = "quenloe") : SaveFixture(small_game(edition)) {}
    explicit SaveFixture(TestGame made) : game(std::move(made)) {
        save.game_id = game->id();
        save.rom_sha1 = game->sha1();
        save.slot = 3;
        save.player_name = "MIRA";
        save.party = {mon(OTTER, 5), mon(HERON, 9)};
        // emplace() creates the world that the next line writes through. Map 24/7 has to be among
        // the maps in game_rows().
        save.world.emplace().map_id = {24, 7};
        save.world->player_cell = {3, 3};
        log.add_sink([this](LogLevel, const std::string& line) { lines.push_back(line); });
    }

    static TestGame small_game(const char* edition) { return game_rows(edition).build(); }
    static TestGameBuilder game_rows(const char* edition) {
        const Record stats{{"hp", 50},    {"attack", 50},    {"defense", 50},
                           {"speed", 50}, {"sp_attack", 50}, {"sp_defense", 50}};
        const Record fields{{"stats", stats},
                            {"growth_rate", Gen2Experience::GROWTH_MEDIUM_SLOW},
                            {"gender_ratio", 127}};
        Record otter = fields, heron = fields;
        otter["name"] = "OTTER";
        otter["evolutions"] =
            List{Record{{"method", 1}, {"parameter", 36}, {"target", static_cast<int>(HERON)}}};
        heron["name"] = "HERON";
        otter["index"] = 0x99; // the first generation's own numbers
        heron["index"] = 0x21;
        otter["types"] = heron["types"] = List{21, 21};
        // These rows refer to each other: the maps name tileset 1, which the tileset section
        // lists, and the new game warp leads to map 118.
        return TestGameBuilder(edition)
            .species(OTTER, otter)
            .species(HERON, heron)
            .move(SPLASH, {{"pp", 40}})
            .move(BITE, {{"pp", 25}})
            .item(BERRY, {{"name", "BERRY"}})
            .item(BERRY + 1, {{"name", "ROOT"}})
            .map({{"group", 24},
                  {"number", 7},
                  {"width_blocks", 4},
                  {"height_blocks", 4},
                  {"tileset", 1}})
            .map({{"group", 0},
                  {"number", 2},
                  {"width_blocks", 4},
                  {"height_blocks", 4},
                  {"tileset", 1}})
            .map({{"group", 0},
                  {"number", 118},
                  {"width_blocks", 4},
                  {"height_blocks", 4},
                  {"tileset", 1}})
            .section(RomCache::WORLD_TILESETS, List{Record{{"number", 1}}})
            .manifest("special_warps",
                      Record{{"new_game_warp", Record{{"map", 118}, {"x", 3}, {"y", 6}}}});
    }

    Gen2SaveMon mon(int species, int level) const {
        Gen2SaveMon mon;
        mon.species = species;
        mon.level = level;
        // The rate is the one game_rows() gives OTTER and HERON, so points and level agree.
        mon.exp = Gen2Experience::total_exp_at(Gen2Experience::GROWTH_MEDIUM_SLOW, level, rules);
        set_move(mon, *game, 0, BITE);
        set_move(mon, *game, 1, SPLASH);
        mon.hp = max_hp(mon, *game);
        return mon;
    }

    // Empty when the save is sound, otherwise the validator's reason.
    std::string verdict() const { return Gen2SaveValidator::validate(save, *game).message; }

    Gen2Rules rules;
    TestGame game;
    Gen2SaveData save;

    TemporaryFolder folder;
    FixedClock clock{1700000000};
    Log log;
    std::vector<std::string> lines;
    // Members are initialised in the order of their declaration, so folder, clock and log have to
    // stand above the store.
    Gen2SaveStore store{folder.path() / "save_slots", clock, log};
    DumpId dump{dump_of(*game)};
};

} // namespace tavrel
