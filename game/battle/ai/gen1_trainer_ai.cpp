/*
 * Picks moves, items and switches for first-generation enemies. select_slot scores a trainer's
 * known moves by its layers, keeps those with the lowest score and draws slots until one fits;
 * wild creatures skip the scoring. trainer_action finds the class's routine in a table and walks
 * its steps with a single roll, which gives an item, a switch or nothing. Random bytes are drawn
 * in a fixed order, so an added or moved draw changes the outcomes after it.
 */
#include "game/battle/ai/gen1_trainer_ai.h"

#include "game/battle/rules/battle.h"
#include "game/battle/rules/battle_items.h"
#include "game/core/random.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/items.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen1TrainerAI {

namespace {

using Scores = std::array<int, 4>;

constexpr int BASE_SCORE = 10, DISABLED_SCORE = 80, STATUS_PENALTY = 5;
// Upper bounds for a byte roll: 64 chances in 256 for the first slot, 64 for the second, 63 for
// the third and the remaining 65 for the fourth.
constexpr int SLOT_ROLL_BOUNDS[] = {64, 128, 191}; // one less for the third slot, as it was
constexpr int MAX_DRAWS = 64;
constexpr int NEUTRAL = 16; // where the chart says 10

constexpr int FULL_RESTORE = Gen1Layout::ITEM_FULL_RESTORE, HYPER_POTION = 18, SUPER_POTION = 19,
              POTION = Gen1Layout::ITEM_POTION;
constexpr int FULL_HEAL = 52, GUARD_SPEC = 55, X_ATTACK = 65, X_DEFEND = 66, X_SPEED = 67;

// What a trainer class does when its battler is about to act. All steps share one roll.

constexpr int ANY_ROLL = 256;
constexpr int SWITCH = -1, NOTHING = 0; // or an item

// Fields named unless_ end the whole routine, while those named if_ only pass over this step and
// let the next one try. The defaults hold nothing back: a byte roll never reaches 256, and a part
// of 0 counts as below.
struct Step {
    int action = NOTHING;
    int unless_roll = ANY_ROLL; ///< this roll or more ends the routine...
    int unless_hp = 0;          ///< ...and so do HP of this part of the maximum or more...
    bool unless_status = false; ///< ...or good health
    int if_roll = ANY_ROLL;     ///< the action is for rolls below
    int if_hp = 0;              ///< and for HP below this part
};
struct Routine {
    std::string_view name;
    std::array<Step, 2> steps;
};
// A routine with one step leaves the second at its defaults, which does nothing. cooltrainer_f
// with 100 maximum HP: up to 9 HP it uses the potion, from 10 to 19 it switches, from 20 on it
// does nothing. wraithe switches on rolls under 20; rolls from 20 to 128 give the potion if HP is
// below a quarter.
constexpr Routine ROUTINES[] = {
    {"juggler", {{{.action = SWITCH, .unless_roll = 65}}}},
    {"blackbelt", {{{.action = X_ATTACK, .unless_roll = 32}}}},
    {"marvosso", {{{.action = GUARD_SPEC, .unless_roll = 65}}}},
    {"cooltrainer_m", {{{.action = X_ATTACK, .unless_roll = 65}}}},
    {"cooltrainer_f",
     {{{.action = HYPER_POTION, .if_hp = 10}, {.action = SWITCH, .unless_hp = 5}}}},
    {"granik", {{{.action = FULL_HEAL, .unless_status = true}}}},
    {"ondrea", {{{.action = X_DEFEND, .unless_roll = 65}}}},
    {"lt_voltrane", {{{.action = X_SPEED, .unless_roll = 65}}}},
    {"petalyn", {{{.action = SUPER_POTION, .unless_roll = 129, .unless_hp = 10}}}},
    {"shenro", {{{.action = X_ATTACK, .unless_roll = 65}}}},
    {"shenro_ostrin", {{{.action = X_ATTACK, .unless_roll = 32}}}},
    {"cindral", {{{.action = SUPER_POTION, .unless_roll = 65}}}},
    {"cindral_ostrin", {{{.action = SUPER_POTION, .unless_roll = 65, .unless_hp = 10}}}},
    {"kethra", {{{.action = HYPER_POTION, .unless_roll = 65, .unless_hp = 10}}}},
    {"kethra_ostrin", {{{.action = X_DEFEND, .unless_roll = 65}}}},
    {"rival2", {{{.action = POTION, .unless_roll = 32, .unless_hp = 5}}}},
    {"rival3", {{{.action = FULL_RESTORE, .unless_roll = 32, .unless_hp = 5}}}},
    {"frostine", {{{.action = SUPER_POTION, .unless_roll = 129, .unless_hp = 5}}}},
    {"hargan", {{{.action = X_DEFEND, .unless_roll = 65}}}},
    {"wraithe",
     {{{.action = SWITCH, .if_roll = 20},
       {.action = SUPER_POTION, .unless_roll = 129, .unless_hp = 4}}}},
    {"scalorn", {{{.action = HYPER_POTION, .unless_roll = 129, .unless_hp = 5}}}},
};

// The division rounds down: with 95 maximum HP and a part of 10 the limit is 9, so 8 HP is below
// and 9 is not.
bool is_below(const BattleMon& mon, int part) {
    return part == 0 || mon.hp < mon.max_hp() / part;
}

bool ends_routine(const Step& step, const BattleMon& enemy, int roll) {
    return roll >= step.unless_roll || !is_below(enemy, step.unless_hp) ||
           (step.unless_status && !Gen2Status::is_afflicted(enemy.status));
}

// Takes the first in party order that can be sent out, without weighing types. Gives -1 with fewer
// than two healthy members or when nobody can be sent out.
int switch_target(const Party& party) {
    if (party.healthy_count() >= 2) {
        for (int index = 0; index < party.size(); ++index) {
            if (party.can_send_out(index)) {
                return index;
            }
        }
    }
    return -1;
}

// Items use up the trainer's count, switches don't. If nobody can come in, the result is empty and
// the routine's later steps aren't tried.
std::optional<BattleAction> carry_out(Battle& battle, int action) {
    if (action != SWITCH) {
        --battle.gen1_ai_count;
        return BattleAction::use_item(action);
    }
    const int target = switch_target(battle.party(Side::ENEMY));
    return target < 0 ? std::nullopt : std::optional(BattleAction::switch_to(target));
}

// Choosing a move.

const TrainerAttributes& attributes_of(const Battle& battle) {
    return battle.data.trainers().trainer_class(battle.enemy_trainer_class).attributes;
}

const Move& move_in(const Battle& battle, int slot) {
    return battle.data.moves().move(battle.mon(Side::ENEMY).move_at(slot));
}

/// Slots up to the first empty one.
int known_moves(const BattleMon& mon) {
    // Relies on move_at giving 0 past the last slot; with four moves known the loop would not stop
    // at 4 otherwise.
    int count = 0;
    while (mon.move_at(count) != 0) {
        ++count;
    }
    return count;
}

void discourage_status_moves(Battle& battle, Scores& scores) {
    constexpr int AILMENT_EFFECTS[] = {1, 32, 66, 67};
    if (!Gen2Status::is_afflicted(battle.player().status)) {
        return;
    }
    for (int slot = 0; slot < known_moves(battle.enemy()); ++slot) {
        const Move& move = move_in(battle, slot);
        // Both must hold: a damaging move keeps its score even if its effect is listed.
        if (move.power == 0 &&
            std::ranges::find(AILMENT_EFFECTS, move.gen1_effect) != std::end(AILMENT_EFFECTS)) {
            scores[slot] += STATUS_PENALTY;
        }
    }
}

void encourage_setup_moves(Battle& battle, Scores& scores) {
    // Setup moves gain only while this counter stands at exactly 1.
    if (battle.gen1_enemy_moves != 1) {
        return;
    }
    for (int slot = 0; slot < known_moves(battle.enemy()); ++slot) {
        const int effect = move_in(battle, slot).gen1_effect;
        if ((effect >= 10 && effect < 26) || (effect >= 50 && effect < 66)) {
            --scores[slot];
        }
    }
}

// Better means only some power and another type, or one of three special effects; strength isn't
// compared. The move itself is among those checked, so a special move finds itself.
bool has_better_move(const Battle& battle, const Move& than) {
    for (int slot = 0; slot < known_moves(battle.mon(Side::ENEMY)); ++slot) {
        const Move& move = move_in(battle, slot);
        const bool special = move.gen1_effect == 40 || move.gen1_effect == 41 ||
                             move.gen1_effect == 43; // half the HP, a fixed damage, out of reach
        if (special || (move.type != than.type && move.power != 0)) {
            return true;
        }
    }
    return false;
}

/// One leader's strongest sometimes forgets about types in the third edition.
bool forgets_types(const Battle& battle, Random& random) {
    // The roll stands last, so a byte is drawn only when the other three conditions hold; moved
    // forward, it would shift the draws of other battles. 102 of 256 values forget, about 40%, and
    // each slot that gets here rolls anew.
    return battle.data.id() == RomRegistry::OSTRIN &&
           battle.enemy_trainer_class == Gen1Layout::FROSTINE_CLASS &&
           battle.mon(Side::ENEMY).species == Gen1Layout::FLOEMAR_DEX && random.byte() < 102;
}

void weigh_types(Battle& battle, Scores& scores, Random& random) {
    for (int slot = 0; slot < known_moves(battle.enemy()); ++slot) {
        const Move& move = move_in(battle, slot);
        const int matchup = battle.data.types().first_matchup(move.type, battle.player().types());
        // A negative matchup leaves the score alone and draws no roll. Otherwise 20 takes a point
        // off, while 5 adds one if has_better_move agrees.
        if (matchup < 0 || forgets_types(battle, random)) {
            continue;
        }
        if (matchup > NEUTRAL) {
            --scores[slot];
        } else if (has_better_move(battle, move)) {
            ++scores[slot];
        }
    }
}

int roll_slot(Random& random) {
    const int roll = random.byte();
    int slot = 0;
    while (slot < 3 && roll >= SLOT_ROLL_BOUNDS[slot]) {
        ++slot;
    }
    return slot;
}

/// The slots that a trainer considers: the best by its rules, or all.
std::array<bool, 4> enabled_slots(Battle& battle, Random& random) {
    const int count = known_moves(battle.enemy());
    std::array<bool, 4> enabled{};
    std::fill_n(enabled.begin(), count, true);
    const auto layers = battle.is_trainer_battle
                            ? battle.rules.gen1_ai_layers(attributes_of(battle).ai_layers)
                            : std::vector<int>();
    if (!layers.empty() && count > 0) {
        const Scores scores = score_slots(battle, layers, random);
        // Only known slots are compared: an empty one keeps 10 and would beat a known move at 11.
        const int best = *std::min_element(scores.begin(), scores.begin() + count);
        for (int slot = 0; slot < count; ++slot) {
            enabled[slot] = scores[slot] == best;
        }
    }
    return enabled;
}

} // namespace

std::array<int, 4> score_slots(Battle& battle, const std::vector<int>& layers, Random& random) {
    Scores scores;
    scores.fill(BASE_SCORE);
    const int disabled = battle.enemy().disabled_slot;
    if (disabled >= 0) {
        // Far above what the layers add: applied once each, they bring another slot to 16 at most,
        // so a disabled move can't tie with one that isn't.
        scores[disabled] = DISABLED_SCORE;
    }
    for (const int layer : layers) {
        if (layer == 1) {
            discourage_status_moves(battle, scores);
        } else if (layer == 2) {
            encourage_setup_moves(battle, scores);
        } else if (layer == 3) {
            weigh_types(battle, scores, random);
        }
    }
    return scores;
}

int select_slot(Battle& battle, Random& random) {
    const BattleMon& enemy = battle.enemy();
    // With a single move there is nothing to choose, so no random byte is used.
    if (enemy.move_at(1) == 0) {
        return 0;
    }
    const auto enabled = enabled_slots(battle, random);
    for (int draw = 0; draw < MAX_DRAWS; ++draw) {
        const int slot = roll_slot(random);
        if (slot != enemy.disabled_slot && enemy.move_at(slot) != 0 && enabled[slot]) {
            return slot;
        }
    }
    // Reached when 64 draws in a row missed; the limit makes sure that the turn goes on.
    return 0;
}

std::optional<BattleAction> trainer_action(Battle& battle, Random& random) {
    using namespace Gen2Substatus;
    if (!battle.is_trainer_battle || battle.is_link_battle || battle.gen1_ai_count == 0) {
        return std::nullopt;
    }
    const BattleMon& enemy = battle.enemy();
    if (Gen1Layout::trainer_ai_respects_lock(battle.data.id()) &&
        enemy.has(CHARGING | RAMPAGING | BIDE | RAGE)) {
        return std::nullopt;
    }
    if (battle.data.trainers().trainer_class(battle.enemy_trainer_class).number == 0) {
        return std::nullopt;
    }
    const TrainerAttributes& attributes = attributes_of(battle);
    // Below zero means not filled in yet. 0 means used up, which the check at the top turns away,
    // switches included.
    if (battle.gen1_ai_count < 0) {
        battle.gen1_ai_count = attributes.ai_count;
    }
    // Drawn once for both steps and before the lookup, so a class without a routine draws as well.
    const int roll = random.byte();
    const auto* routine = std::ranges::find(ROUTINES, attributes.ai_routine, &Routine::name);
    if (routine == std::end(ROUTINES)) {
        return std::nullopt;
    }
    for (const Step& step : routine->steps) {
        if (ends_routine(step, enemy, roll)) {
            return std::nullopt;
        }
        if (step.action != NOTHING && roll < step.if_roll && is_below(enemy, step.if_hp)) {
            return carry_out(battle, step.action);
        }
    }
    return std::nullopt;
}

ItemEffect apply_item(Battle& battle, Side side, int item) {
    BattleMon& user = battle.mon(side);
    ItemEffect effect;
    // Notes the ailment before clearing it; in the other order cured would be false each time.
    const auto cure = [&] {
        effect.cured = Gen2Status::is_afflicted(user.status);
        user.status = Gen2Status::NONE;
        user.toxic_counter = 0;
    };
    switch (item) {
        case POTION:
        case SUPER_POTION:
        case HYPER_POTION:
            effect.healed = user.heal(value_for(Gen1Layout::ITEM_HEAL_AMOUNTS, item, 0));
            break;
        case FULL_RESTORE:
            cure();
            effect.healed = user.heal(user.max_hp());
            break;
        case FULL_HEAL:
            cure();
            break;
        case GUARD_SPEC:
            user.set(Gen2Substatus::MIST);
            effect.substatus = Gen2Substatus::MIST;
            break;
        default:
            // An item that apply_x_item has no answer for gives an empty effect.
            return apply_x_item(battle, side, item).value_or(effect);
    }
    return effect;
}

bool sound_comes_first(int item) {
    return item == FULL_HEAL || item == GUARD_SPEC;
}

} // namespace tavrel::Gen1TrainerAI
