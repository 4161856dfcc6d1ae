/*
 * Decides whether a trainer spends an item now, and carries out what the item does. choose walks a
 * table in fixed order, passes over items the trainer does not hold and returns the first whose
 * question is answered with yes. The questions look at HP, status and turns taken and may draw
 * random bytes, so the table's order also fixes the order of draws. apply then changes the battler
 * and reports the outcome in an ItemEffect; neither function takes the item off the trainer's
 * list.
 */
#include "game/battle/ai/trainer_items.h"

#include "game/core/random.h"
#include "game/options/rules.h"

namespace tavrel::Gen2AIItems {

namespace {

constexpr int FULL_RESTORE = 14, MAX_POTION = 15, HYPER_POTION = 16, SUPER_POTION = 17, POTION = 18;
constexpr int X_ACCURACY = 33, FULL_HEAL = 38, GUARD_SPEC = 41, DIRE_HIT = 44;
constexpr int X_ATTACK = 49, X_DEFEND = 51, X_SPEED = 52, X_SPECIAL = 53;

constexpr int CHANCE_20 = 50, CHANCE_50 = 128; // of 256
constexpr int TOXIC_PATIENCE = 4;

/// Asks the questions of one decision. A question that is not reached draws nothing.
struct Asker {
    const BattleMon& user;
    const int flags;
    Random& random;

    bool always() const { return (flags & Gen2Rules::ALWAYS_USE) != 0; }
    bool in_context() const { return (flags & Gen2Rules::CONTEXT_USE) != 0; }
    bool unknown() const { return (flags & Gen2Rules::UNKNOWN_USE) != 0; }
    bool below(int chance) const { return random.byte() < chance; }

    // Multiplying HP instead of dividing the maximum avoids rounding. Exactly half counts as low:
    // 50 of 100 goes on to the flags, 51 does not.
    bool wants_hp() const {
        const bool above_half = user.hp * 2 > user.max_hp();
        const bool above_quarter = user.hp * 4 > user.max_hp();
        if (above_half) {
            return false;
        }
        // The context flag outranks the unknown one. A quarter or less heals without a draw,
        // anything up to half in 50 of 256 cases.
        if (in_context()) {
            return !above_quarter || below(CHANCE_20);
        }
        if (unknown()) {
            // Above a quarter nothing is drawn; at or below it the item is used in 206 of 256
            // cases.
            return !above_quarter && !below(CHANCE_20);
        }
        return !above_quarter || below(CHANCE_50);
    }

    bool wants_cure() const {
        if (!Gen2Status::is_afflicted(user.status)) {
            return false;
        }
        // With the context flag, sleep and freeze are cured without needing luck, and bad poison
        // only once its counter reaches 4, and then half the time. Other afflictions are left
        // alone.
        if (in_context()) {
            return (user.toxic_counter >= TOXIC_PATIENCE && below(CHANCE_50)) ||
                   Gen2Status::has(user.status, Gen2Status::SLEEP_MASK | Gen2Status::FREEZE);
        }
        return always() || below(CHANCE_20);
    }

    bool wants_boost() const {
        // After the first turn only the always flag still allows a boost, in 50 of 256 cases.
        if (user.turns_taken > 0) {
            return always() && below(CHANCE_20);
        }
        if (always()) {
            return true;
        }
        if (below(CHANCE_50)) {
            return false;
        }
        // On the first turn a trainer with the context flag gets here half the time and says yes;
        // one without either flag must pass a second even draw, which leaves a quarter.
        return in_context() || !below(CHANCE_50);
    }

    bool wants_all() const { return wants_hp() || (in_context() && wants_cure()); }
};

/// In the order in which trainers think of them.
struct ItemRow {
    int item;
    bool (Asker::*wants)() const;
};
// Each item held asks anew. With neither the context nor the unknown flag, a battler between a
// quarter and half of its HP and two kinds of potion gets one of them in three cases out of four.
constexpr ItemRow ITEMS[] = {
    {FULL_RESTORE, &Asker::wants_all}, {MAX_POTION, &Asker::wants_hp},
    {HYPER_POTION, &Asker::wants_hp},  {SUPER_POTION, &Asker::wants_hp},
    {POTION, &Asker::wants_hp},        {X_ACCURACY, &Asker::wants_boost},
    {FULL_HEAL, &Asker::wants_cure},   {GUARD_SPEC, &Asker::wants_boost},
    {DIRE_HIT, &Asker::wants_boost},   {X_ATTACK, &Asker::wants_boost},
    {X_DEFEND, &Asker::wants_boost},   {X_SPEED, &Asker::wants_boost},
    {X_SPECIAL, &Asker::wants_boost},
};

/// Whether there was anything to cure.
bool cure(BattleMon& user) {
    const bool afflicted = Gen2Status::is_afflicted(user.status);
    user.status = Gen2Status::NONE;
    // A count left standing would make the next affliction look like long-running poison to
    // wants_cure.
    user.toxic_counter = 0;
    return afflicted;
}

ItemEffect set_flag(BattleMon& user, std::uint32_t flag) {
    user.set(flag);
    ItemEffect effect;
    effect.substatus = flag;
    return effect;
}

ItemEffect raise(BattleMon& user, Stat stat) {
    ItemEffect effect;
    effect.stat = stat;
    // Asked before the change, since that may use up the last free stage.
    effect.raised = user.stage_has_room(stat, 1);
    user.change_stage(stat, 1);
    return effect;
}

ItemEffect heal(BattleMon& user, int amount) {
    ItemEffect effect;
    effect.healed = user.heal(amount);
    return effect;
}

} // namespace

int choose(const BattleMon& user, std::span<const int> items, int flags, Random& random) {
    const Asker asker{user, flags, random};
    for (const ItemRow& row : ITEMS) {
        // Ownership is tested first, so an item that is not held draws no byte.
        if (std::ranges::find(items, row.item) != items.end() && (asker.*row.wants)()) {
            return row.item;
        }
    }
    return 0;
}

bool is_highest_level(const Party& party) {
    // Equal levels pass, and fainted members count too: a level 30 battler is held back by a
    // fainted level 31 one.
    return std::ranges::all_of(
        party.mons(), [&](const BattleMon& mon) { return mon.level <= party.active_mon().level; });
}

ItemEffect apply(BattleMon& user, int item) {
    switch (item) {
        case POTION:
            return heal(user, 20);
        case SUPER_POTION:
            return heal(user, 50);
        case HYPER_POTION:
            return heal(user, 200);
        case MAX_POTION:
            return heal(user, user.max_hp());
        case FULL_RESTORE: {
            ItemEffect effect = heal(user, user.max_hp());
            effect.cured = cure(user);
            // Noted before the confusion is cleared, or the report would miss it.
            effect.unconfused = user.has(Gen2Substatus::CONFUSED);
            user.cure_confusion();
            return effect;
        }
        case FULL_HEAL: {
            ItemEffect effect;
            effect.cured = cure(user);
            return effect;
        }
        case X_ACCURACY:
            return set_flag(user, Gen2Substatus::X_ACCURACY);
        case GUARD_SPEC:
            return set_flag(user, Gen2Substatus::MIST);
        case DIRE_HIT:
            return set_flag(user, Gen2Substatus::FOCUS_ENERGY);
        case X_ATTACK:
            return raise(user, Stat::ATTACK);
        case X_DEFEND:
            return raise(user, Stat::DEFENSE);
        case X_SPEED:
            return raise(user, Stat::SPEED);
        case X_SPECIAL:
            return raise(user, Stat::SP_ATTACK);
        default:
            return {};
    }
}

bool sound_comes_first(int item) {
    return item == FULL_HEAL || item == X_ACCURACY || item == GUARD_SPEC || item == DIRE_HIT;
}

} // namespace tavrel::Gen2AIItems
