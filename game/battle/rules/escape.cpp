/*
 * Decides who gets away from a battle: the player by running, a wild battler by leaving, a safari
 * creature by its speed and by bait or rocks. attempt_run asks decide_run for a verdict, makes the
 * roll if one is still open, and records the result in battle.fled and the event list. The safari
 * functions share a catch rate and two factors kept in the battle: a throw sets them,
 * next_safari_mood counts them down, and safari_enemy_runs reads what is left. Random bytes are
 * drawn in a fixed order, so a draw added or moved changes the later ones.
 */
#include "game/battle/rules/escape.h"

#include "game/battle/rules/battle_habits.h"
#include "game/core/numbers.h"
#include "game/core/random.h"
#include "game/gen1/layout/facilities.h"
#include "game/growth/held_item.h"
#include "game/world/state/state_habits.h"

namespace tavrel {

namespace {

constexpr int ATTEMPT_BONUS = 30;
constexpr int ODDS_RANGE = 256;

constexpr int ALWAYS_FLEE[] = {243, 244};
constexpr int ALWAYS_FLEES_IN_BELVAN_AND_CORRITH = 245;
constexpr int OFTEN_FLEE[] = {104, 144, 145, 146, 195, 225, 231, 216};
constexpr int SOMETIMES_FLEE[] = {81, 88, 114, 122, 133, 137, 147, 148, 176, 197, 201, 209, 214};

BattleEvent fled(RunMeans how) {
    return {.type = BattleEventType::FLED, .side = Side::PLAYER, .how = how};
}

BattleEvent blocked(BattleReason reason) {
    return {.type = BattleEventType::RUN_BLOCKED, .side = Side::PLAYER, .reason = reason};
}

/// Running from a wild battler that does not hold the player's: by speed, then by chance.
/// RUN_FAILED stands for a roll that has yet to be made.
BattleEvent odds_of_running(Battle& battle, int runner_speed) {
    // The current try is counted here, though attempt_run adds it to the battle only afterwards. A
    // first try therefore has attempts 1 and earns no bonus.
    const int attempts = battle.flee_attempts + 1;
    const int speed = runner_speed >= 0 ? runner_speed : battle.player().stat(Stat::SPEED);
    const int enemy_speed = battle.enemy().stat(Stat::SPEED);
    // The shift comes before the mask, so an enemy speed below 4 gives 0, and so does 1024. The
    // test below lets the runner go then, which also keeps the division from dividing by zero.
    const int divisor = enemy_speed >> 2 & 0xFF;
    if (speed >= enemy_speed || divisor == 0) {
        BattleEvent event = fled(RunMeans::SPEED);
        event.attempts = attempts;
        return event;
    }
    // Speed 50 against 100 gives 1600 / 25 = 64, and 94 on the second try. From 256 up no byte
    // could fail, so no roll is asked for.
    int odds = (speed * 32 & 0xFFFF) / divisor;
    for (int earlier = 1; earlier < attempts && odds < ODDS_RANGE; ++earlier) {
        odds += ATTEMPT_BONUS;
    }
    BattleEvent event = fled(RunMeans::ODDS);
    if (odds < ODDS_RANGE) {
        event.type = BattleEventType::RUN_FAILED;
        event.how = RunMeans::ROLL;
        event.range = ODDS_RANGE;
    }
    event.odds = odds;
    event.attempts = attempts;
    return event;
}

// The first rule that matches wins, so the order matters: a battle type that always escapes beats
// a trainer, and an escape item is looked at only after CANT_RUN and trapping. A roll, if needed,
// is left to attempt_run.
BattleEvent decide_run(Battle& battle, int runner_speed) {
    if (battle.gen1_ghost) {
        return fled(RunMeans::GHOST);
    }
    if (BattleType::always_escapes(battle.battle_type)) {
        BattleEvent event = fled(RunMeans::BATTLE_TYPE);
        event.battle_type = battle.battle_type;
        return event;
    }
    if (BattleType::never_escapes(battle.battle_type)) {
        BattleEvent event = blocked(BattleReason::BATTLE_TYPE);
        event.battle_type = battle.battle_type;
        return event;
    }
    if (battle.is_link_battle) {
        return fled(RunMeans::FORFEIT);
    }
    if (battle.is_trainer_battle) {
        return blocked(BattleReason::TRAINER);
    }
    if (battle.enemy().has(Gen2Substatus::CANT_RUN)) {
        return blocked(BattleReason::CANT_RUN);
    }
    const BattleMon& runner = battle.player();
    if (runner.trapped_turns > 0) {
        BattleEvent event = blocked(BattleReason::TRAPPED);
        event.move = runner.trapping_move;
        return event;
    }
    if (Gen2HeldItem::effect_of(battle.data, runner.item) == Gen2HeldItem::ESCAPE) {
        BattleEvent event = fled(RunMeans::ITEM);
        event.item = runner.item;
        return event;
    }
    return odds_of_running(battle, runner_speed);
}

/// Bait and rocks work for one to five turns.
int roll_safari_factor(Random& random) {
    // Drawing again at or above the limit, rather than taking a remainder, keeps the values
    // equally likely. Should draw_until give no value, the result is 1.
    const auto factor =
        draw_until([&] { return random.byte() & Gen1Layout::SAFARI_FACTOR_MASK; },
                   [](int drawn) { return drawn < Gen1Layout::SAFARI_FACTOR_LIMIT; });
    return factor.value_or(0) + 1;
}

bool species_flees(Battle& battle, int species) {
    if (is_one_of(species, ALWAYS_FLEE) ||
        (!battle.quenloe && species == ALWAYS_FLEES_IN_BELVAN_AND_CORRITH)) {
        return true;
    }
    // One byte serves both lists: below 128 is half the time, below 26 about one in ten. It is
    // drawn even for a species in neither list.
    const int roll = battle.random.byte();
    return roll < 128 &&
           (is_one_of(species, OFTEN_FLEE) || (roll < 26 && is_one_of(species, SOMETIMES_FLEE)));
}

} // namespace

RunOutcome attempt_run(Battle& battle, BattleEvents& events, int runner_speed) {
    BattleEvent event = decide_run(battle, runner_speed);
    // A blocked run costs no attempt, draws nothing and leaves battle.fled as it was.
    if (event.type == BattleEventType::RUN_BLOCKED) {
        events.push_back(std::move(event));
        return RunOutcome::BLOCKED;
    }
    ++battle.flee_attempts;
    if (event.type == BattleEventType::RUN_FAILED) {
        event.roll = battle.random.byte();
        // Equality succeeds, so odds of 64 win with 65 of the 256 bytes.
        if (event.odds >= event.roll) {
            event.type = BattleEventType::FLED;
        }
    }
    battle.fled = event.type == BattleEventType::FLED;
    events.push_back(std::move(event));
    return battle.fled ? RunOutcome::FLED : RunOutcome::FAILED;
}

bool wild_enemy_flees(Battle& battle, const BattleAction& action, BattleEvents& events) {
    const BattleMon& wild = battle.enemy();
    const bool stays = !battle.habits.wild_foes_flee || battle.is_trainer_battle ||
                       battle.is_link_battle || action.is_switch() || action.is_item() ||
                       battle.player().has(Gen2Substatus::CANT_RUN) || wild.trapped_turns > 0 ||
                       Gen2Status::has(wild.status, Gen2Status::FREEZE | Gen2Status::SLEEP_MASK);
    const int species = wild.persistent_species();
    // A battler that has to stay is settled first, so it costs no random byte.
    if (stays || !species_flees(battle, species)) {
        return false;
    }
    battle.force_out(Side::ENEMY);
    events.push_back({.type = BattleEventType::WILD_FLED, .side = Side::ENEMY, .species = species});
    return true;
}

bool roamers_move_on(Battle& battle, bool caught) {
    if (!StateHabits::of(battle.data).creatures_roam) {
        return false;
    }
    // After a roaming battle nothing is drawn: they move unless the creature was caught or the
    // player won.
    if (battle.battle_type == BattleType::ROAMING) {
        return !caught && battle.winner() != Side::PLAYER;
    }
    // True for 16 of the 256 bytes, one battle in sixteen.
    return (battle.random.byte() & 15) == 0;
}

// Bait halves the catch rate and a rock doubles it up to 255, so 200 becomes 100 or 255. Each ends
// the other's effect but adds to its own, so repeated throws of one kind last longer.
void throw_bait_or_rock(Battle& battle, bool bait) {
    int& rate = battle.safari_catch_rate;
    rate = bait ? rate >> 1 : std::min(rate * 2, 0xFF);
    (bait ? battle.safari_escape_factor : battle.safari_bait_factor) = 0;
    int& factor = bait ? battle.safari_bait_factor : battle.safari_escape_factor;
    factor = std::min(factor + roll_safari_factor(battle.random), 0xFF);
}

// While bait lasts, the escape factor is left alone. Each call uses up a turn of the effect, so an
// extra call would shorten it.
SafariMood next_safari_mood(Battle& battle, int base_catch_rate) {
    if (battle.safari_bait_factor > 0) {
        --battle.safari_bait_factor;
        return SafariMood::EATING;
    }
    if (battle.safari_escape_factor <= 0) {
        return SafariMood::CALM;
    }
    // When the anger ends, the rate goes back to the base, whatever the throws had made of it.
    if (--battle.safari_escape_factor == 0) {
        battle.safari_catch_rate = base_catch_rate;
    }
    return SafariMood::ANGRY;
}

bool safari_enemy_runs(Battle& battle) {
    // Only the low byte of the speed counts, so 300 acts as 44. From 128 up the doubled value
    // passes 255 and the creature runs without a draw, even while eating.
    int chance = (battle.enemy().stat(Stat::SPEED) & 0xFF) * 2;
    if (chance > 0xFF) {
        return true;
    }
    // Speed 60 gives 120 in 256; bait makes it 30, anger 240. A factor that next_safari_mood has
    // just brought to 0 no longer counts here.
    if (battle.safari_bait_factor != 0) {
        chance >>= 2;
    }
    if (battle.safari_escape_factor != 0) {
        chance = std::min(chance * 2, 0xFF);
    }
    return battle.random.byte() < chance;
}

} // namespace tavrel
