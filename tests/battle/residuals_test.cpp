/*
 * Checks the damage, healing and countdowns that come around a turn, apart from the moves
 * themselves. The tables go through Residuals::check, which builds a new battle for each row, lets
 * the row prepare it, runs one step of the rules and compares the events, written out by told, and
 * the HP of both sides. The expected text thus fixes the order of events as well as their kind.
 * Gen1Residuals runs the same check on another edition, where poison takes a different share.
 */
#include "game/battle/rules/residuals.h"
#include "battle_fixture.h"

namespace tavrel {
namespace {

/// What happens to an otter with 50 HP that stands against a heron.
struct ResidualCase {
    const char* what;
    // A plain function pointer, so the lambdas in the tables cannot capture anything.
    void (*prepare)(Battle& battle);
    // The events in order; a leading 0 is the player's side and 1 the enemy's.
    const char* told;
    int hp, enemy_hp;
};

class Residuals : public BattleFixture {
protected:
    void check(std::span<const ResidualCase> cases,
               const std::function<void(Battle&, BattleEvents&)>& step) {
        for (const ResidualCase& c : cases) {
            SCOPED_TRACE(c.what);
            Battle& battle = fight({mon(OTTER, 20)}, {mon(HERON, 20)});
            battle.enemy().hp = 30;
            // Comes after the heron's HP is set to 30, so that a row can override it, as those
            // with a fallen foe do.
            c.prepare(battle);
            BattleEvents events;
            step(battle, events);
            EXPECT_EQ(told(events), c.told);
            EXPECT_EQ(battle.player().hp, c.hp);
            EXPECT_EQ(battle.enemy().hp, c.enemy_hp);
        }
    }
};

class Gen1Residuals : public Residuals {
protected:
    Gen1Residuals() { game_ = small_game("tarsel"); }
};

void hurt_player(Battle& battle, BattleEvents& events) {
    hurt_after_action(battle, Side::PLAYER, events);
}

TEST_F(Residuals, HurtRightAfterTheAction) {
    // Shares of 50 HP are rounded down: poison takes an eighth, 6; bad poison a sixteenth times
    // its counter, 3 * 3 = 9; nightmare and curse a quarter each, 12 + 12 = 24.
    const ResidualCase cases[] = {
        {"poison", [](Battle& b) { b.player().status = Gen2Status::POISON; },
         "0 hurt_by_status, 0 hp_bar", 44, 30},
        {"bad poison",
         [](Battle& b) {
             b.player().status = Gen2Status::POISON;
             b.player().toxic_counter = 3;
         },
         "0 hurt_by_status, 0 hp_bar", 41, 30},
        {"seeds give what they take",
         [](Battle& b) {
             b.player().set(Gen2Substatus::LEECH_SEED);
             // No more than the 3 HP left can be taken, so the heron gains 3 and goes from 30 to
             // 33.
             b.player().hp = 3;
         },
         "0 hp_bar, 1 hp_bar, 0 leech_seed_sapped, 0 fainted", 0, 33},
        {"nightmare and curse",
         [](Battle& b) { b.player().set(Gen2Substatus::NIGHTMARE | Gen2Substatus::CURSE); },
         "0 hp_bar, 0 hurt_by_nightmare, 0 hp_bar, 0 hurt_by_curse", 26, 30},
        {"the dead feel no more",
         [](Battle& b) {
             b.player().status = Gen2Status::BURN;
             b.player().hp = 1;
             b.player().set(Gen2Substatus::LEECH_SEED);
         },
         "0 hurt_by_status, 0 hp_bar, 0 fainted", 0, 30},
        {"not beside a fallen foe",
         [](Battle& b) {
             b.player().status = Gen2Status::BURN;
             b.enemy().hp = 0;
         },
         "", 50, 0},
    };
    check(cases, hurt_player);
}

TEST_F(Gen1Residuals, PoisonCountsTwiceForSeeds) {
    const ResidualCase cases[] = {
        {"poison", [](Battle& b) { b.player().status = Gen2Status::POISON; },
         "0 hurt_by_status, 0 hp_bar", 47, 30},
        {"bad poison and seeds",
         [](Battle& b) {
             b.player().status = Gen2Status::POISON;
             // A sixteenth of 50 is 3. Poison takes 3 * 1, then the seeds find the counter at 2
             // and take 3 * 2 = 6. That leaves 50 - 9 = 41, and the heron gains the 6.
             b.player().toxic_counter = 1;
             b.player().set(Gen2Substatus::LEECH_SEED);
         },
         "0 hurt_by_status, 0 hp_bar, 0 hp_bar, 1 hp_bar, 0 leech_seed_sapped", 41, 36},
    };
    check(cases, hurt_player);
}

TEST_F(Residuals, ThePauseStandsBeforeTheFaint) {
    Battle& battle = fight({mon(OTTER, 20)}, {mon(HERON, 20)});
    battle.player().status = Gen2Status::BURN;
    battle.player().hp = 1;
    BattleEvents events;
    hurt_player(battle, events);
    // The text from told shows only three events for such a faint, so the wait has to be looked
    // for in the list itself. The size is asserted first because the next lines index into it.
    ASSERT_EQ(events.size(), 5U);
    EXPECT_EQ(events[3].frames, 20);
    EXPECT_EQ(events[4].type, BattleEventType::FAINTED);
}

TEST_F(Residuals, TheEndOfATurn) {
    const ResidualCase cases[] = {
        {"rain goes on",
         [](Battle& b) {
             b.weather = Weather::RAIN;
             b.weather_turns = 2;
         },
         "weather_continues", 50, 30},
        {"rain ends",
         [](Battle& b) {
             b.weather = Weather::RAIN;
             b.weather_turns = 1;
         },
         "weather_ended", 50, 30},
        {"a sandstorm spares who is under ground",
         [](Battle& b) {
             b.weather = Weather::SANDSTORM;
             b.weather_turns = 5;
             b.player().set(Gen2Substatus::UNDERGROUND);
         },
         "weather_continues, 1 hp_bar, 1 hurt_by_sandstorm", 50, 22},
        {"bound",
         [](Battle& b) {
             // Being bound costs a sixteenth, 50 / 16 = 3. With a single turn left, as in the row
             // "set free", the release comes instead of the damage.
             b.player().trapped_turns = 2;
             b.player().trapping_move = 35;
         },
         "0 hp_bar, 0 hurt_by_trap", 47, 30},
        {"not by the fallen",
         [](Battle& b) {
             b.player().trapped_turns = 2;
             b.enemy().hp = 0;
         },
         "", 50, 0},
        {"set free", [](Battle& b) { b.player().trapped_turns = 1; }, "0 released_from_trap", 50,
         30},
        {"the last verse",
         [](Battle& b) {
             b.player().set(Gen2Substatus::PERISH);
             b.player().perish_count = 1;
         },
         "0 perish_count, 0 fainted", 0, 30},
        {"an encore without PP",
         [](Battle& b) {
             b.player().encored_slot = 0;
             b.player().encore_turns = 5;
             b.player().moves[0].pp = 0;
         },
         "0 encore_ended", 50, 30},
    };
    // Each row goes through all four steps in this order, so its text also shows that the steps it
    // does not concern stayed silent.
    check(cases, [](Battle& battle, BattleEvents& events) {
        tick_weather(battle, events);
        tick_traps(battle, events);
        tick_perish_song(battle, events);
        tick_encores(battle, events);
    });
}

TEST_F(Residuals, HeldItemsAndWhatWearsOff) {
    const ResidualCase cases[] = {
        {"a berry below half",
         [](Battle& b) {
             b.player().item = BERRY;
             // Half of 50 is 25: at 24 the berry is eaten and gives 10, at 25 in the next row it
             // is not.
             b.player().hp = 24;
         },
         "0 hp_bar, 0 recovered_using_item", 34, 30},
        {"not at half",
         [](Battle& b) {
             b.player().item = BERRY;
             b.player().hp = 25;
         },
         "", 25, 30},
        {"the enemy eats first",
         [](Battle& b) {
             b.player().item = b.enemy().item = BERRY;
             b.player().hp = b.enemy().hp = 1;
         },
         "1 hp_bar, 1 recovered_using_item, 0 hp_bar, 0 recovered_using_item", 11, 11},
        {"screens fade",
         [](Battle& b) {
             BattleSide& side = b.side(Side::PLAYER);
             side.screens = Gen2Screens::REFLECT | Gen2Screens::SAFEGUARD | Gen2Screens::SPIKES;
             side.reflect_turns = 1;
             side.safeguard_turns = 2;
         },
         "0 screen_faded", 50, 30},
    };
    check(cases, tick_held_items);
    // This is the battle of the last row, so the row with the screens has to stay last. Reflect
    // ran out at 1, while safeguard had 2 turns and is still up.
    EXPECT_EQ(battle_->side(Side::PLAYER).screens, Gen2Screens::SAFEGUARD | Gen2Screens::SPIKES);
}

TEST_F(Residuals, TheFallenEatNothingAndStayFrozen) {
    Battle& battle = fight({mon(OTTER, 20)}, {mon(HERON, 20)});
    battle.enemy().hp = 0;
    battle.enemy().status = Gen2Status::FREEZE;
    battle.enemy().set(Gen2Substatus::CONFUSED);
    battle.enemy().item = CURE;
    BattleEvents events;
    // A living creature would stay frozen through 100 turns with a chance of 0.9 to the 100th,
    // about 3 in 100000, so silence here is not luck.
    for (int turn = 0; turn < 100; ++turn) { // ice melts in one of ten
        tick_held_items(battle, events);
    }
    EXPECT_EQ(told(events), "");
}

TEST_F(Residuals, ABerserkGeneConfusesForStrength) {
    Battle& battle = fight({mon(OTTER, 20)}, {mon(HERON, 20)});
    battle.player().item = 152;
    BattleEvents events;
    use_berserk_genes(battle, events);
    EXPECT_EQ(told(events), "0 item_activated, stat_changed, confuse_inflicted");
    EXPECT_EQ(battle.player().item, 0);
    EXPECT_EQ(battle.player().stages[Stat::ATTACK], 2);
    // 256 does not fit in a byte, so the counter has to be of a wider type.
    EXPECT_EQ(battle.player().confusion_turns, 256);
}

} // namespace
} // namespace tavrel
