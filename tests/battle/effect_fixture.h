#pragma once

#include "battle_fixture.h"
#include "game/battle/moves/move_execution.h"

namespace tavrel {

/// One use of a move, from what it is to what it does.
///
/// The player's otter (50 HP, 25 of everything) uses it on a stone (50 HP, 25 of everything; rock
/// and ground) at level 20. A move of power 40 takes 10 * 40 * 25 / 25 / 50 + 2 = 10 HP.
struct EffectCase {
    const char* what;
    Record move; ///< "number" may say which it is; "effect" and so on are its data
    std::vector<std::int64_t> rolls;
    const char* told;
    void (*prepare)(Battle& battle) = nullptr;
    int hp = 50, enemy_hp = 50; ///< afterwards
    void (*check)(Battle& battle) = nullptr;
    Side side = Side::PLAYER; ///< who uses it
};

class EffectFixture : public BattleFixture {
protected:
    static constexpr int OTHER_MOVE = 2;

    void run(std::span<const EffectCase> cases, const char* edition = "quenloe") {
        for (const EffectCase& c : cases) {
            SCOPED_TRACE(c.what);
            run_case(c, edition);
        }
    }

private:
    void run_case(const EffectCase& c, const char* edition) {
        const int number = small_int_of(c.move, "number", 1);
        Record fields{{"pp", 20}, {"accuracy", 255}, {"type", 0}};
        for (const auto& [key, value] : c.move) {
            if (key != "number") {
                fields[key] = value;
            }
        }
        const auto each = [](int base) {
            return Record{{"hp", base},    {"attack", base},    {"defense", base},
                          {"speed", base}, {"sp_attack", base}, {"sp_defense", base}};
        };
        TestGameBuilder builder(edition);
        for (const auto& [species, types] :
             {std::pair(OTTER, List{21, 21}), std::pair(STONE, List{5, 4})}) {
            builder.species(species, {{"name", "ANY"}, {"stats", each(50)}, {"types", types}});
        }
        builder.move(OTHER_MOVE, {{"pp", 10}, {"power", 40}, {"type", 0}})
            .move(number, fields)
            .matchup(21, 5, 20)
            .matchup(21, 4, 20)
            .matchup(23, 4, 0)
            .matchup(24, 4, 5)
            .matchup(24, 5, 5)
            .matchup(0, 8, 0, true);
        const TestGame game = builder.build();
        const auto battler = [&](int species) {
            const int moves[] = {number, OTHER_MOVE};
            return *BattleMon::create(*game, rules_, species, 20, moves, 0);
        };
        ScriptedRandom random{std::span(c.rolls)};
        const auto battle = Battle::create(*game, random,
                                           {*Party::create({battler(OTTER), battler(OTTER)}),
                                            *Party::create({battler(STONE), battler(STONE)})});
        if (c.prepare != nullptr) {
            c.prepare(*battle);
        }
        BattleEvents events;
        use_move(*battle, c.side, 0, number, events);
        EXPECT_EQ(told(events), c.told);
        EXPECT_EQ(battle->player().hp, c.hp);
        EXPECT_EQ(battle->enemy().hp, c.enemy_hp);
        EXPECT_EQ(random.draws(), static_cast<int>(c.rolls.size()));
        if (c.check != nullptr) {
            c.check(*battle);
        }
    }
};

} // namespace tavrel
