/*
 * Scores the four moves of a second-generation trainer's battler and picks one. MoveThoughts takes
 * stock of the battle once and gives each slot a starting score; score_slots then runs the layers
 * whose bits are set in move_weights, and these add to or take from the same scores. choose_slot
 * draws evenly among the usable slots with the lowest score. The layers run in table order and
 * share one random source, so their order decides which of them gets which roll.
 */
#include "game/battle/ai/move_thoughts.h"
#include "game/battle/ai/trainer_ai.h"
#include "game/battle/ai/trainer_switching.h"
#include "game/battle/moves/move_effect.h"
#include "game/core/numbers.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/creatures/trainers.h"
#include "game/gen2/layout/creatures/types.h"

namespace tavrel {

namespace {

using namespace Gen2MoveEffect;

constexpr int NEUTRAL = Gen2Layout::MATCHUP_EFFECTIVE;
// Usable slots start at 20, which leaves room to go down as well as up. choose_slot asks can_use
// again, so the 80 alone isn't what keeps an unusable move from being picked.
constexpr int DEFAULT_SCORE = 20, UNUSABLE_SCORE = 80;
constexpr int STRONGLY = 10;

int party_status_of(const Battle& battle) {
    int status = 0;
    for (const BattleMon& mon : battle.party(Side::ENEMY).mons()) {
        // Ailment bits are merged, so the result tells which ones occur but not how many have
        // them; fainted members add nothing.
        status |= mon.is_fainted() ? 0 : mon.status;
    }
    return status;
}

bool raises(int effect) {
    return in_run(effect, STAT_UP_BASE) || in_run(effect, STAT_UP_2_BASE);
}

// What is already so. An effect that stands in a table is asked there and nowhere else.

struct FlagRow {
    int effect;
    std::uint32_t flag;
};
// These are asked of the target, OWN_FLAGS of the user. An effect with a case of its own in
// is_redundant never reaches the tables.
constexpr FlagRow FOE_FLAGS[] = {{PERISH_SONG, Gen2Substatus::PERISH},
                                 {LEECH_SEED, Gen2Substatus::LEECH_SEED},
                                 {FORESIGHT, Gen2Substatus::IDENTIFIED},
                                 {SWAGGER, Gen2Substatus::CONFUSED}};
constexpr FlagRow OWN_FLAGS[] = {{MIST, Gen2Substatus::MIST},
                                 {FOCUS_ENERGY, Gen2Substatus::FOCUS_ENERGY},
                                 {MEAN_LOOK, Gen2Substatus::CANT_RUN},
                                 {SUBSTITUTE, Gen2Substatus::SUBSTITUTE},
                                 {TRANSFORM, Gen2Substatus::TRANSFORMED}};

bool has_flag(std::span<const FlagRow> rows, int effect, const BattleMon& mon) {
    const auto row = std::ranges::find(rows, effect, &FlagRow::effect);
    return row != rows.end() && mon.has(row->flag);
}

bool is_redundant(const MoveThoughts& t, int effect) {
    const int own_screens = t.battle.side(Side::ENEMY).screens;
    const int foe_screens = t.battle.side(Side::PLAYER).screens;
    // The player's Safeguard makes the sleep, poison, paralysis and confusion cases below
    // redundant even against a healthy foe.
    const bool guarded = Gen2Screens::has(foe_screens, Gen2Screens::SAFEGUARD);
    switch (effect) {
        case LIGHT_SCREEN:
            return Gen2Screens::has(own_screens, Gen2Screens::LIGHT_SCREEN);
        case REFLECT:
            return Gen2Screens::has(own_screens, Gen2Screens::REFLECT);
        case SAFEGUARD:
            return Gen2Screens::has(own_screens, Gen2Screens::SAFEGUARD);
        case RAIN_DANCE:
            return t.battle.weather == Weather::RAIN;
        case SUNNY_DAY:
            return t.battle.weather == Weather::SUN;
        case SANDSTORM:
            return t.battle.weather == Weather::SANDSTORM;
        case SLEEP:
        case TOXIC:
        case POISON:
        case PARALYZE:
            return Gen2Status::is_afflicted(t.foe.status) || guarded;
        case HEAL:
        case MORNING_SUN:
        case SYNTHESIS:
        case MOONLIGHT:
            return MoveThoughts::is_unhurt(t.own);
        case SLEEP_TALK:
        case SNORE:
            return !Gen2Status::is_asleep(t.own.status);
        case CONFUSE:
            return t.foe.has(Gen2Substatus::CONFUSED) || guarded;
        case DISABLE:
            return t.foe.disabled_slot >= 0;
        case ENCORE:
            return t.foe.encored_slot >= 0;
        case ATTRACT: {
            const Gender own = t.own.gender(), foe = t.foe.gender();
            return own == foe || own == Gender::NONE || foe == Gender::NONE ||
                   t.foe.has(Gen2Substatus::ATTRACTED);
        }
        case NIGHTMARE: // any ailment will do, as the cartridge has it
            return !Gen2Status::is_afflicted(t.foe.status) || t.foe.has(Gen2Substatus::NIGHTMARE);
        case SPIKES:
            return Gen2Screens::has(foe_screens, Gen2Screens::SPIKES);
        case TELEPORT:
            return true;
        case DREAM_EATER:
            return !Gen2Status::is_asleep(t.foe.status);
        default:
            return has_flag(FOE_FLAGS, effect, t.foe) || has_flag(OWN_FLAGS, effect, t.own);
    }
}

// The layers, in the order of their bits.

template <typename Rule>
void for_usable_slots(MoveThoughts& t, Rule rule) {
    for (int slot = 0; slot < BattleMon::MAX_MOVES; ++slot) {
        if (t.can_use(slot)) {
            rule(slot, t.move_in(slot));
        }
    }
}

void apply_basic(MoveThoughts& t) {
    for_usable_slots(t, [&](int slot, const Move& move) {
        if (is_redundant(t, move.effect)) {
            t.discourage(slot, STRONGLY);
        }
    });
}

void apply_setup(MoveThoughts& t) {
    for_usable_slots(t, [&](int slot, const Move& move) {
        const bool lowers = is_stat_down(move.effect);
        if (!raises(move.effect) && !lowers) {
            return;
        }
        // Raising looks at the trainer's own battler, lowering at its target. On the first turn
        // 128 of 256 rolls take 2 off; later 226 of 256 add 2. Other moves return before the roll
        // and use no draw.
        const bool first_turn = (lowers ? t.foe : t.own).turns_taken == 0;
        if (t.roll() >= (first_turn ? 128 : 30)) {
            t.discourage(slot, first_turn ? -2 : 2);
        }
    });
}

// A move that can't affect the foe gets 10 more. A strong matchup takes 1 off damaging moves only,
// and a weak one adds 1 only if a damaging move of another type is known, usable or not.
void apply_types(MoveThoughts& t) {
    for_usable_slots(t, [&](int slot, const Move& move) {
        const int matchup = t.matchup(move.type, t.foe);
        if (matchup == 0) {
            t.discourage(slot, STRONGLY);
        } else if (matchup > NEUTRAL) {
            t.encourage(slot, move.power > 0 ? 1 : 0);
        } else if (matchup < NEUTRAL) {
            const bool has_other = std::ranges::any_of(t.own.moves, [&](const MoveSlot& other) {
                const Move& known = t.move(other.move);
                return known.type != move.type && known.power > 0;
            });
            t.discourage(slot, has_other ? 1 : 0);
        }
    });
}

void apply_offensive(MoveThoughts& t) {
    for_usable_slots(
        t, [&](int slot, const Move& move) { t.discourage(slot, move.power <= 0 ? 2 : 0); });
}

void apply_opportunist(MoveThoughts& t) {
    // Move numbers, not effects as in apply_aggressive.
    constexpr int STALLING[] = {14,  39,  43,  45,  50,  54,  68,  73,  74,  81,  96,
                                97,  99,  102, 103, 106, 110, 111, 112, 113, 114, 115,
                                116, 117, 133, 144, 150, 151, 159, 160, 164, 172};
    // With 100 maximum HP, 51 or more ends the layer, 26 to 50 ends it on half the rolls, and 25
    // or less goes on without drawing. One roll serves all the moves.
    if (MoveThoughts::above_half(t.own) || (MoveThoughts::above_quarter(t.own) && t.roll() < 128)) {
        return;
    }
    for_usable_slots(t, [&](int slot, const Move& move) {
        t.discourage(slot, is_one_of(move.number, STALLING) ? 1 : 0);
    });
}

// Finds the strongest move first, then adds 1 to the others. On equal damage the later slot wins:
// 40, 55 and 55 make the third the best, and the first two go up. Apart from the best, moves with
// power below 2 and those with a reckless effect keep their scores.
void apply_aggressive(MoveThoughts& t) {
    constexpr int RECKLESS[] = {SELFDESTRUCT, RAMPAGE, MULTI_HIT, DOUBLE_HIT};
    int best = -1, most = 0;
    for (int slot = 0; t.own.move_at(slot) != 0; ++slot) {
        const Move& move = t.move_in(slot);
        if (move.power <= 0) {
            continue;
        }
        const int damage = t.estimated_damage(move);
        if (best < 0 || damage >= most) {
            best = slot;
            most = damage;
        }
    }
    // With no damaging move best stays -1 and the loop doesn't run. Empty slots are read here too,
    // so the move data must have an answer for number 0.
    for (int slot = 0; best >= 0 && slot < BattleMon::MAX_MOVES; ++slot) {
        const Move& move = t.move_in(slot);
        if (slot != best && move.power >= 2 && !is_one_of(move.effect, RECKLESS)) {
            t.discourage(slot, 1);
        }
    }
}

void apply_cautious(MoveThoughts& t) {
    constexpr int LASTING[] = {54, 73, 77, 78, 86, 116, 117, 139, 144, 160, 164, 191};
    if (t.own.turns_taken == 0) {
        return;
    }
    for (int slot = 0; slot < BattleMon::MAX_MOVES; ++slot) {
        if (!t.can_use(slot) || !is_one_of(t.own.move_at(slot), LASTING)) {
            continue;
        }
        // Holds for 230 of 256 rolls, about nine in ten.
        if (t.roll() < 230) {
            t.discourage(slot, 1);
        } else if (t.battle.rules.reproduces(Quirk::CAUTIOUS_AI_ABANDONS_REMAINING_MOVES)) {
            // With the quirk one high roll ends the layer, so later slots are neither judged nor
            // rolled for; without it only this slot is spared.
            return;
        }
    }
}

void apply_status(MoveThoughts& t) {
    // Goes over known moves, usable or not, up to the first empty slot. What it adds comes on top
    // of apply_types: a usable damaging move that can't affect the foe goes from 20 to 40 by these
    // two layers.
    for (int slot = 0; t.own.move_at(slot) != 0; ++slot) {
        const Move& move = t.move_in(slot);
        const bool poisons = move.effect == TOXIC || move.effect == POISON;
        if (poisons && t.foe.has_type(Gen2Layout::TYPE_POISON)) {
            t.discourage(slot, STRONGLY);
            // The move has its 10 already; going on could add them a second time.
            continue;
        }
        const bool ails = poisons || move.effect == SLEEP || move.effect == PARALYZE;
        if ((ails || move.power > 0) && t.matchup(move.type, t.foe) == 0) {
            t.discourage(slot, STRONGLY);
        }
    }
}

void apply_risky(MoveThoughts& t) {
    for_usable_slots(t, [&](int slot, const Move& move) {
        if (move.power <= 0) {
            return;
        }
        const bool risky = move.effect == SELFDESTRUCT || move.effect == OHKO;
        // At full HP risky moves never get the bonus; otherwise 56 of 256 rolls let them on to the
        // damage check.
        if (risky && (MoveThoughts::is_unhurt(t.own) || t.roll() < 200)) {
            return;
        }
        // Strictly more: against 40 HP an estimate of 41 takes 5 off and one of 40 doesn't.
        if (t.estimated_damage(move) > t.foe.hp) {
            t.encourage(slot, 5);
        }
    });
}

struct Layer {
    int bit;
    void (*apply)(MoveThoughts&);
};
constexpr Layer LAYERS[] = {
    {Gen2Layout::AI_BASIC, apply_basic},           {Gen2Layout::AI_SETUP, apply_setup},
    {Gen2Layout::AI_TYPES, apply_types},           {Gen2Layout::AI_OFFENSIVE, apply_offensive},
    {Gen2Layout::AI_SMART, apply_smart_layer},     {Gen2Layout::AI_OPPORTUNIST, apply_opportunist},
    {Gen2Layout::AI_AGGRESSIVE, apply_aggressive}, {Gen2Layout::AI_CAUTIOUS, apply_cautious},
    {Gen2Layout::AI_STATUS, apply_status},         {Gen2Layout::AI_RISKY, apply_risky},
};

} // namespace

// Bench, matchup score and party status are read once here and don't follow later changes, so each
// decision needs a new object. The scores are filled in the body, where own is already bound for
// can_use.
MoveThoughts::MoveThoughts(Battle& battle, Random& random)
    : battle(battle),
      own(battle.enemy()),
      foe(battle.player()),
      has_bench(Gen2AISwitch::has_bench(battle, Side::ENEMY)),
      foe_has_bench(Gen2AISwitch::has_bench(battle, Side::PLAYER)),
      matchup_score(Gen2AISwitch::matchup_score(battle)),
      party_status(party_status_of(battle)),
      random_(random) {
    for (int slot = 0; slot < BattleMon::MAX_MOVES; ++slot) {
        scores[static_cast<std::size_t>(slot)] = can_use(slot) ? DEFAULT_SCORE : UNUSABLE_SCORE;
    }
}

const Move& MoveThoughts::move(int number) const {
    return battle.data.moves().move(number);
}

int MoveThoughts::matchup(int type, const BattleMon& target) const {
    return battle.data.types().type_effectiveness(type, target.types(),
                                                  target.has(Gen2Substatus::IDENTIFIED));
}

// With constant set, four effects get their fixed damage, for which the random source is handed
// on; without it they go through the usual estimate like other moves. The estimate takes a
// variation of 255 and the player's screens, as the player's battler is the one being hit.
int MoveThoughts::estimated_damage(const Move& move, bool constant) {
    constexpr int HIGHEST_VARIATION = 255;
    const AttackMove attack = AttackMove::of(move);
    const bool is_constant = move.effect == SUPER_FANG || move.effect == STATIC_DAMAGE ||
                             move.effect == LEVEL_DAMAGE || move.effect == CEREBRANT;
    if (constant && is_constant) {
        return Gen2Damage::constant_damage(own, foe, attack, &random_);
    }
    const DamageField field{battle.rules, battle.side(Side::PLAYER).screens, battle.is_link_battle};
    return Gen2Damage::estimate(own, foe, attack, false, HIGHEST_VARIATION, field).damage;
}

bool MoveThoughts::knows_effect(int effect) const {
    for (int slot = 0; own.move_at(slot) != 0; ++slot) {
        if (move_in(slot).effect == effect) {
            return true;
        }
    }
    return false;
}

std::array<int, 4> Gen2BattleAI::score_slots(Battle& battle, int move_weights, Random& random) {
    MoveThoughts thoughts(battle, random);
    for (const Layer& layer : LAYERS) {
        if ((move_weights & layer.bit) != 0) {
            layer.apply(thoughts);
        }
    }
    return thoughts.scores;
}

int Gen2BattleAI::choose_slot(Battle& battle, int move_weights, Random& random) {
    const auto scores = score_slots(battle, move_weights, random);
    // Starts one above the unusable score, so a usable slot is considered only up to 81.
    int best = UNUSABLE_SCORE + 1;
    for (int slot = 0; slot < BattleMon::MAX_MOVES; ++slot) {
        if (battle.enemy().can_use(slot)) {
            best = std::min(best, scores[static_cast<std::size_t>(slot)]);
        }
    }
    std::vector<int> candidates;
    for (int slot = 0; slot < BattleMon::MAX_MOVES; ++slot) {
        if (battle.enemy().can_use(slot) && scores[static_cast<std::size_t>(slot)] == best) {
            candidates.push_back(slot);
        }
    }
    if (candidates.empty()) {
        return 0;
    }
    // Scores of 30, 18, 18 and 20 leave slots 1 and 2, and a draw of 0 or 1 picks between them.
    const int pick = random.between(0, static_cast<int>(candidates.size()) - 1);
    return candidates[static_cast<std::size_t>(pick)];
}

} // namespace tavrel
