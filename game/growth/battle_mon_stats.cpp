/*
 * Works out the numbers that a battler fights with, in one of two ways. With
 * changed_stats_are_kept, gen1_stats holds four running values that the gen1 methods alter in
 * place. Otherwise stat() reckons from the staged value, the badges and the ailment on each call,
 * unless held_stats supplies fixed numbers.
 */
#include "game/gen2/layout/creatures/types.h"
#include "game/growth/battle_mon.h"
#include "game/growth/growth_habits.h"

// What a battler's stats amount to in battle.

namespace tavrel {

namespace {

constexpr unsigned bit_of(Stat stat) {
    return 1U << static_cast<unsigned>(stat);
}

// The eighth is rounded down, so 100 becomes 112, and the sum stops at MAX_STAT_VALUE.
int eighth_more(int value) {
    return std::min(value + value / 8, Gen2Stats::MAX_STAT_VALUE);
}

/// Bits 0, 2, 4 and 6 of the badges help a stat. The generations order them differently.
constexpr Stat GEN1_BADGE_STATS[] = {Stat::ATTACK, Stat::DEFENSE, Stat::SPEED, Stat::SP_ATTACK};
constexpr Stat GEN2_BADGE_STATS[] = {Stat::ATTACK, Stat::SPEED, Stat::DEFENSE, Stat::SP_ATTACK};

/// The type that each badge helps, from bit 0.
constexpr int BADGE_TYPES[] = {
    Gen2Layout::TYPE_FLYING, Gen2Layout::TYPE_BUG,      Gen2Layout::TYPE_NORMAL,
    Gen2Layout::TYPE_GHOST,  Gen2Layout::TYPE_STEEL,    Gen2Layout::TYPE_FIGHTING,
    Gen2Layout::TYPE_ICE,    Gen2Layout::TYPE_DRAGON,   Gen2Layout::TYPE_ROCK,
    Gen2Layout::TYPE_WATER,  Gen2Layout::TYPE_ELECTRIC, Gen2Layout::TYPE_GRASS,
    Gen2Layout::TYPE_POISON, Gen2Layout::TYPE_PSYCHIC,  Gen2Layout::TYPE_FIRE,
    Gen2Layout::TYPE_GROUND,
};

// Relies on the order of Stat. Accuracy and what follows it have stages but no value of their own,
// so stat() answers 0 for them.
bool is_staged(Stat stat) {
    return stat != Stat::HP && stat < Stat::ACCURACY;
}

int next_stage(int stage, int by) {
    return std::clamp(stage + by, Gen2Stats::MIN_STAGE, Gen2Stats::MAX_STAGE);
}

} // namespace

int& Gen1Stats::operator[](Stat stat) {
    switch (stat) {
        case Stat::ATTACK:
            return attack;
        case Stat::DEFENSE:
            return defense;
        case Stat::SPEED:
            return speed;
        default:
            return special;
    }
}

int BattleMon::stat(Stat stat) {
    if (!is_staged(stat)) {
        return stat == Stat::HP ? stats[stat] : 0;
    }
    if (habits().changed_stats_are_kept) {
        // Loaded on first use as if there were no badges; set_badge_boosts loads the values anew
        // with them.
        if (!gen1_stats) {
            gen1_load_stats(0);
        }
        return (*gen1_stats)[stat];
    }
    if (held_stats) {
        return (*held_stats)[stat];
    }
    return with_penalty(stat, with_badge_boost(stat, staged_stat(stat)));
}

int BattleMon::with_badge_boost(Stat stat, int value) const {
    if (stat != Stat::SP_DEFENSE) {
        return (badge_stat_boosts_ & bit_of(stat)) != 0 ? eighth_more(value) : value;
    }
    // As on the cartridges, whose test for this badge is spoilt by the special attack before it.
    const int special = staged_stat(Stat::SP_ATTACK);
    // The special attack, before its own boost, decides for the special defense: at 300 the latter
    // gains an eighth, at 500 nothing, whatever its own value is.
    const bool boosted = (badge_stat_boosts_ & bit_of(Stat::SP_ATTACK)) != 0 &&
                         ((special >= 206 && special <= 432) || special >= 661);
    return boosted ? eighth_more(value) : value;
}

int BattleMon::with_penalty(Stat stat, int value) const {
    if (stat == Stat::ATTACK && Gen2Status::has(status, Gen2Status::BURN)) {
        return Gen2Status::apply_burn(value);
    }
    if (stat == Stat::SPEED && Gen2Status::has(status, Gen2Status::PARALYSIS)) {
        return Gen2Status::apply_paralysis(value);
    }
    return value;
}

bool BattleMon::stage_has_room(Stat stat, int by) const {
    return stat != Stat::HP && next_stage(stages[stat], by) != stages[stat];
}

// Raising ends at MAX_STAT_VALUE and lowering at 1, whatever the stage. Accuracy and the like are
// bounded by their stage alone.
bool BattleMon::is_at_limit(Stat stat, int by) {
    return is_staged(stat) && this->stat(stat) == (by > 0 ? Gen2Stats::MAX_STAT_VALUE : 1);
}

bool BattleMon::can_change_stage(Stat stat, int by) {
    return stage_has_room(stat, by) && !is_at_limit(stat, by);
}

bool BattleMon::change_stage(Stat stat, int by) {
    if (!stage_has_room(stat, by)) {
        return false;
    }
    // Asked before release_stats, since the limit concerns the value in use until now.
    const bool at_limit = is_at_limit(stat, by);
    if (is_staged(stat)) {
        release_stats();
    }
    int stage = next_stage(stages[stat], by);
    // At the limit the step comes out one smaller, though the method reports failure: +1 leaves
    // the stage alone, but +2 from stage 0 still leaves it at 1.
    if (at_limit) {
        stage -= by > 0 ? 1 : -1;
    }
    stages[stat] = stage;
    // With one special, both stages must stay equal, whichever name the change came by.
    if (habits().special_is_one_stat && (stat == Stat::SP_ATTACK || stat == Stat::SP_DEFENSE)) {
        stages[Stat::SP_ATTACK] = stages[Stat::SP_DEFENSE] = stage;
    }
    return !at_limit;
}

void BattleMon::reset_stages() {
    release_stats();
    stages = {};
}

// ENTRANCE leaves out the stages, STAGED leaves out badges and ailments, and any other order
// counts all three. Where changed stats are kept, gen1_stats does this work and nothing is held.
void BattleMon::hold_stats(HeldStats order) {
    if (habits().changed_stats_are_kept) {
        return;
    }
    StatValues held;
    for (const Stat stat : STAGED_STATS) {
        const int value = order == HeldStats::ENTRANCE ? stats[stat] : staged_stat(stat);
        // The other way round than in stat(): here the cartridge boosts what is left.
        held[stat] =
            order == HeldStats::STAGED ? value : with_badge_boost(stat, with_penalty(stat, value));
    }
    held_stats = held;
}

// stat() returns held values as they are, so an ailment that comes later has to be worked in here.
// Only new_status is looked at, since an earlier ailment may already be in the numbers.
void BattleMon::penalize_held(int new_status) {
    if (!held_stats) {
        return;
    }
    if (Gen2Status::has(new_status, Gen2Status::BURN)) {
        int& attack = (*held_stats)[Stat::ATTACK];
        attack = Gen2Status::apply_burn(attack);
    }
    if (Gen2Status::has(new_status, Gen2Status::PARALYSIS)) {
        int& speed = (*held_stats)[Stat::SPEED];
        speed = Gen2Status::apply_paralysis(speed);
    }
}

void BattleMon::set_badge_boosts(int badges) {
    badge_stat_boosts_ = 0;
    if (habits().changed_stats_are_kept) {
        gen1_load_stats(badges);
        return;
    }
    for (int i = 0; i < 4; ++i) {
        if ((badges >> (2 * i) & 1) != 0) {
            badge_stat_boosts_ |= bit_of(GEN2_BADGE_STATS[i]);
        }
    }
    badge_type_boost_mask = 0;
    for (std::size_t badge = 0; badge < std::size(BADGE_TYPES); ++badge) {
        if ((badges >> badge & 1) != 0) {
            badge_type_boost_mask |= 1U << BADGE_TYPES[badge];
        }
    }
}

// gen1_stats is dropped, not reckoned anew; the next stat() that needs it loads it without badges.
void BattleMon::clear_badge_boosts() {
    badge_stat_boosts_ = 0;
    badge_type_boost_mask = 0;
    gen1_stats.reset();
    gen1_badges_ = 0;
}

void BattleMon::gen1_load_stats(int badges) {
    gen1_badges_ = badges;
    gen1_reset_stats();
    gen1_apply_penalties();
    gen1_apply_badge_boosts();
}

void BattleMon::gen1_reset_stats() {
    gen1_stats = {stats[Stat::ATTACK], stats[Stat::DEFENSE], stats[Stat::SPEED],
                  stats[Stat::SP_ATTACK]};
}

void BattleMon::gen1_recalculate_stats() {
    for (const Stat stat : GEN1_BADGE_STATS) {
        gen1_recalculate_stat(stat);
    }
}

// Overwrites the value, so penalties and boosts in it are lost until they are applied again.
void BattleMon::gen1_recalculate_stat(Stat stat) {
    if (!gen1_stats) {
        gen1_load_stats(0);
    }
    const Stat source = stat == Stat::SP_DEFENSE ? Stat::SP_ATTACK : stat;
    (*gen1_stats)[source] = staged_stat(source);
}

// Recalculating has to come first, as it wipes out what the other two steps work in.
void BattleMon::gen1_renew_stats() {
    if (gen1_stats) {
        gen1_recalculate_stats();
        gen1_apply_penalties();
        gen1_apply_badge_boosts();
    }
}

void BattleMon::gen1_apply_penalties() {
    // Loading applies the penalties already, so going on would count them twice.
    if (!gen1_stats) {
        gen1_load_stats(0);
        return;
    }
    gen1_stats->attack = with_penalty(Stat::ATTACK, gen1_stats->attack);
    gen1_stats->speed = with_penalty(Stat::SPEED, gen1_stats->speed);
}

void BattleMon::gen1_apply_badge_boosts() {
    if (!gen1_stats) {
        gen1_load_stats(gen1_badges_);
        return;
    }
    for (int i = 0; i < 4; ++i) {
        if ((gen1_badges_ >> (2 * i) & 1) != 0) {
            int& value = (*gen1_stats)[GEN1_BADGE_STATS[i]];
            // Works on the present value, so repeated calls add up: 100 becomes 112, then 126.
            value = eighth_more(value);
        }
    }
}

} // namespace tavrel
