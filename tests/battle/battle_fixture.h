/*
 * Sets up small battles in an invented game, so that tests can check damage and healing against
 * numbers worked out by hand. The constructor builds the game for one edition and registers the
 * effect behind SCRATCH. A test then makes battlers with mon, hands them to fight and gets a
 * running battle back. What the battle reports can be boiled down to a line of text with told or
 * searched with find. The fixture owns the game, the random numbers, the hooks and the battle, and
 * holds one battle at a time.
 */
#pragma once

#include <gtest/gtest.h>

#include <string>

#include "game/battle/moves/gen2_turn.h"
#include "game/battle/rules/battle.h"
#include "game/battle/rules/turn_flow.h"
#include "game/core/random.h"
#include "game/core/text.h"
#include "test_game/test_game.h"

namespace tavrel {

/// A battle between battlers of our own: `fight({mon(OTTER, 20)}, {mon(HERON, 20)})`.
///
/// All stats of a species are alike and nobody has DVs, so that numbers can be worked out by hand:
/// at level 20 an otter has 50 HP and 25 of everything else, a heron 66 and 41. SCRATCH always
/// takes ten HP.
class BattleFixture : public testing::Test {
protected:
    // The scratch step writes the damage after doturn and before applydamage uses it, which is why
    // ten HP go whatever the power of the move and the stats of the battlers.
    explicit BattleFixture(const char* edition = "quenloe") : game_(small_game(edition)) {
        hooks_.effects.register_command("test", "scratch",
                                        [](Gen2Turn& turn) { turn.damage = 10; });
        const std::vector<std::string> steps = {"usedmovetext", "doturn",     "scratch", "moveanim",
                                                "applydamage",  "checkfaint", "endmove"};
        hooks_.effects.register_effect("test", SCRATCH_EFFECT, steps);
    }

    static constexpr int OTTER = 10, HERON = 11, STONE = 12;
    static constexpr int SCRATCH = 1, QUICK = 2, SLOW = 3, CHASE = 4, SONG = 5;
    // Ties the move to its steps: small_game gives this effect number to SCRATCH and the
    // constructor registers the steps under it, so both have to use the same one.
    static constexpr int SCRATCH_EFFECT = 200;
    static constexpr int BERRY = 1, CLAW = 2, CURE = 3, POTION = 18, FULL_HEAL = 38, REVIVE = 39,
                         ETHER = 63;
    static constexpr int X_ATTACK = 49, DOLL = 37, SHARER = 57, LUCKY_EGG = 126, SMOKE_BALL = 106;

    BattleMon mon(int species, int level, std::vector<int> moves = {SCRATCH}) {
        return *BattleMon::create(*game_, rules_, species, level, moves, 0);
    }

    // A second call replaces battle_, which destroys the battle before it and leaves references to
    // that one dangling.
    Battle& fight(std::vector<BattleMon> player, std::vector<BattleMon> enemy,
                  bool is_trainer_battle = false) {
        battle_ = Battle::create(*game_, random_,
                                 {.player = *Party::create(std::move(player)),
                                  .enemy = *Party::create(std::move(enemy)),
                                  .rules = rules_,
                                  .is_trainer_battle = is_trainer_battle,
                                  .hooks = &hooks_});
        return *battle_;
    }

    static BattleAction move(int slot = 0) { return BattleAction::use_move(slot); }

    /// "0 used_move, 1 hp_bar, 0 hit": sides and names, without pictures and pauses.
    static std::string told(const BattleEvents& events) {
        std::vector<std::string> lines;
        for (const BattleEvent& event : events) {
            if (event.type == BattleEventType::ANIMATION || event.type == BattleEventType::DELAY) {
                continue;
            }
            // Events that belong to nobody get the bare name. Otherwise the number of the side
            // goes in front, 0 for the player and 1 for the enemy.
            const std::string name(battle_event_name(event.type));
            lines.push_back(event.side == Side::NONE
                                ? name
                                : std::to_string(static_cast<int>(event.side)) + " " + name);
        }
        return join_texts(lines, ", ");
    }

    // Gives the first event of that type, or null if there is none. The pointer leads into the
    // list passed in, so that list has to be kept for as long as the pointer is used.
    static const BattleEvent* find(const BattleEvents& events, BattleEventType type) {
        const auto found = std::ranges::find(events, type, &BattleEvent::type);
        return found == events.end() ? nullptr : &*found;
    }

    // Static, because the constructor calls it while the members are still being initialised.
    static TestGame small_game(const char* edition) {
        // A base of 50 at level 20 gives 2 * 50 * 20 / 100 = 20, plus 30 for HP and 5 for the
        // others: 50 and 25. A base of 90 gives 36, so 66 and 41.
        const auto stats = [](int each) {
            return Record{{"hp", each},    {"attack", each},    {"defense", each},
                          {"speed", each}, {"sp_attack", each}, {"sp_defense", each}};
        };
        const auto scratches = [](int effect) {
            return Record{{"pp", 35}, {"power", 40}, {"effect", effect}, {"accuracy", 255}};
        };
        TestGameBuilder builder(edition);
        builder
            .species(OTTER, {{"name", "OTTER"},
                             {"stats", stats(50)},
                             {"types", List{21, 21}},
                             {"base_exp", 100},
                             {"learnset", List{Record{{"level", 21}, {"move", QUICK}},
                                               Record{{"level", 22}, {"move", SLOW}}}}})
            .species(HERON, {{"name", "HERON"},
                             {"stats", stats(90)},
                             {"types", List{21, 2}},
                             {"base_exp", 140}})
            .species(STONE, {{"name", "STONE"}, {"stats", stats(50)}, {"types", List{5, 4}}})
            .move(SCRATCH, scratches(SCRATCH_EFFECT))
            .move(QUICK, scratches(103))
            .move(SLOW, scratches(28))
            .move(CHASE, scratches(128))
            .move(SONG, {{"pp", 5}, {"effect", 85}})
            .item(BERRY, {{"effect", 1}, {"parameter", 10}})
            .item(CLAW, {{"effect", 74}, {"parameter", 60}})
            .item(CURE, {{"effect", 15}}) // of every status
            .item(POTION, {{"battle_menu", 5}, {"heal_amount", 20}})
            .item(FULL_HEAL, {{"battle_menu", 5}, {"status_mask", 255}})
            .item(SMOKE_BALL, {{"effect", 72}});
        for (const int item : {REVIVE, ETHER, X_ATTACK, DOLL}) {
            builder.item(item, {{"battle_menu", 5}});
        }
        builder.manifest("named_items", Record{{"exp_share", SHARER}, {"no_evolution", 112}});
        return builder.build();
    }

    // A fixed seed, so that a test sees the same rolls on every run.
    Random random_{7};
    Gen2Rules rules_;
    BattleHooks hooks_;
    TestGame game_;
    // Declared last and so destroyed first, since the battle was handed the game, the random
    // numbers and the hooks above.
    std::unique_ptr<Battle> battle_;
};

/// The same in the first generation.
class Gen1BattleFixture : public BattleFixture {
protected:
    Gen1BattleFixture() : BattleFixture("tarsel") {}
};

} // namespace tavrel
