/*
 * Plays forty rounds with random nonsense in the rows of a mod and demands that fighting, catching
 * and saving still work. A round patches two known species and a move, defines a species of its
 * own, wins a battle, catches one, saves, and then removes the mod and loads again. A save that
 * holds just known species has to open without the mod; one that holds the mod's own species has
 * to be refused with a message that names what it needs.
 */
#include "game/battle/rules/battle_experience.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/overlay/content_overlay.h"
#include "game/world/hosts/capture.h"
#include "game/world/hosts/world_battle.h"
#include "tests/world/hosts/host_fixture.h"

namespace tavrel {
namespace {

/// What a careless mod says of a row.
struct Junk {
    // A fixed seed, so a failing round fails again on the next run.
    Random dice{7};

    Value value() {
        const Value values[] = {
            -1,  0,      5, 256, 65536, 2147483647, -2147483647 - 1, 1e300, List{1, -5, 999},
            "x", nullptr};
        const auto last = static_cast<std::int64_t>(std::size(values)) - 1;
        // between() includes both ends, hence the index of the last value and not the number of
        // values as upper bound.
        return values[static_cast<std::size_t>(dice.between(0, last))];
    }
    Record fields(std::initializer_list<const char*> names) {
        Record row{{"name", "?"}};
        for (const char* const name : names) {
            // About half of the fields are left out, so rows with gaps are tried as well as rows
            // with wrong values.
            if (dice.between(0, 1) == 0) {
                row[name] = value();
            }
        }
        return row;
    }
    Record species() {
        Record row = fields({"types", "catch_rate", "base_exp", "growth_rate", "held_items"});
        row["stats"] = fields({"hp", "attack", "defense", "speed", "sp_attack", "sp_defense"});
        // The first move is junk, the second a real one, so there is something usable to learn at
        // level 1 whatever the dice say.
        row["learnset"] = List{Record{{"level", 1}, {"move", value()}},
                               Record{{"level", 1}, {"move", HostFixture::BITE}}};
        row["evolutions"] = List{Record{{"method", 1}, {"parameter", 5}, {"target", value()}}};
        return row;
    }
    Record move() { return fields({"pp", "power", "type", "accuracy", "effect"}); }
};

using JunkContent = HostFixture;

TEST_F(JunkContent, WhatIsFoughtAndCaughtIsSavedAndOpensWithoutTheMod) {
    constexpr int OWN = 300;
    const Gen2SaveData before = save;
    Gen2ContentOverlay& mods = game.content();
    Junk junk;
    for (int round = 0; round < 40; ++round) {
        SCOPED_TRACE(round);
        // The party would otherwise grow with every catch until there is no room. The running
        // state is not reset, so the ball spent in the last round has to be put back.
        save = before;
        put(MASTER_BALL, 1);
        for (const int species : {OTTER, HERON}) {
            ASSERT_TRUE(mods.patch("species", "lamp", species, junk.species()));
        }
        ASSERT_TRUE(mods.define("species", "lamp", OWN, junk.species()));
        ASSERT_TRUE(mods.patch("move", "lamp", BITE, junk.move()));
        // Even rounds catch a known species with patched values, odd rounds the one that exists in
        // the mod alone.
        const int species = round % 2 == 0 ? HERON : OWN;

        const PreparedBattle prepared = prepare_battle(host, {.species = species, .level = 40});
        ASSERT_TRUE(prepared) << prepared.reason;
        // The enemy is beaten by hand, so no turns are played. The experience has to be awarded
        // before the commit carries the party back into the save.
        prepared.battle->enemy().hp = 0;
        award_win_experience(*prepared.battle);
        const Result won = commit_battle(host, *prepared.battle, {});
        EXPECT_TRUE(won) << won.message;
        const auto wild = BattleMon::create(*game, rules, species, 40,
                                            game->creatures().moves_at_level(species, 40));
        const auto thrown = Capture::capture_wild(host, *wild, {.ball = MASTER_BALL});
        EXPECT_TRUE(thrown) << thrown.reason << ": " << thrown.message;
        // Saved while the mod is still on; after clear_owner its species would no longer be known.
        const Result saved = store.save(save, *game);
        EXPECT_TRUE(saved) << saved.message;

        // Takes away the patches and the definition together, which also gives the next round
        // clean rows to start from.
        mods.clear_owner("lamp");
        const auto loaded = store.load_result(save.slot, *game);
        EXPECT_EQ(loaded.needs,
                  species == OWN
                      ? "species 300 of the mod \"lamp\", which is off, missing or no longer has it"
                      : "");
        EXPECT_EQ(loaded.ok, species != OWN) << loaded.message;
    }
}

} // namespace
} // namespace tavrel
