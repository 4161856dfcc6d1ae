/*
 * Judges whether the enemy's battler should be called back, and finds a successor. matchup_score
 * rates the pairing by type, evaluate combines that score with the player's last move and the
 * bench into a tier and a party index, and decide adds the trainer's readiness and chance.
 * pick_target goes its own way without the score and draws from the battle's own Random. Members
 * are passed around as party indices, with -1 for nobody.
 */
#include "game/battle/ai/trainer_switching.h"

#include "game/battle/rules/battle.h"
#include "game/battle/rules/battle_habits.h"
#include "game/core/numbers.h"
#include "game/core/random.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/creatures/types.h"

namespace tavrel::Gen2AISwitch {

namespace {

constexpr int NEUTRAL = Gen2Layout::MATCHUP_EFFECTIVE;
constexpr int COMFORTABLE_SCORE = 11;

/// Out of 256, by how readily the trainer switches and how urgent it is.
struct Readiness {
    int flag;
    // Indexed by tier minus one. A trainer who switches rarely follows even the most urgent tier
    // in only 56 of 256 cases, about 22 percent.
    int chances[3];
};
constexpr Readiness READINESS[] = {
    {Gen2Rules::SWITCH_OFTEN, {128, 200, 246}},
    {Gen2Rules::SWITCH_RARELY, {20, 30, 56}},
    {Gen2Rules::SWITCH_SOMETIMES, {50, 128, 206}},
};

using Members = std::vector<int>;

bool is_identified(const BattleMon& mon) {
    return mon.has(Gen2Substatus::IDENTIFIED);
}

// Types and mark are passed apart because resists and pick_target may combine the types of one
// battler with the identified mark of another.
int effectiveness(const Battle& battle, int type, std::span<const int> defending,
                  const BattleMon& marked) {
    return battle.data.types().type_effectiveness(type, defending, is_identified(marked));
}

int effectiveness(const Battle& battle, int type, const BattleMon& target) {
    return effectiveness(battle, type, target.types(), target);
}

const Move& move_data(const Battle& battle, int move) {
    return battle.data.moves().move(move);
}

// The indices stay in party order, which later settles ties and fallbacks.
Members bench(const Battle& battle, Side side) {
    const Party& party = battle.party(side);
    Members members;
    for (int index = 0; index < party.size(); ++index) {
        if (index != party.active && !party[index].is_fainted()) {
            members.push_back(index);
        }
    }
    return members;
}

template <typename Keep>
Members filtered(Members members, Keep keep) {
    std::erase_if(members, [&](int index) { return !keep(index); });
    return members;
}

/// The types of a battler, each once.
Members distinct_types(const BattleMon& mon) {
    const auto types = mon.types();
    // A battler of one type has it in both places; counted twice, it would cost matchup_score two
    // points instead of one.
    return types[0] == types[1] ? Members{types[0]} : Members{types[0], types[1]};
}

/// What the player's moves so far tell: better when none of them can hurt.
int used_moves_score(const Battle& battle) {
    bool neutral = false, resisted = false;
    for (const int number : battle.player_used_moves) {
        const Move& move = move_data(battle, number);
        if (move.power <= 0) {
            continue;
        }
        const int hit = effectiveness(battle, move.type, battle.mon(Side::ENEMY));
        // One move that hits hard settles the matter, whatever the others do.
        if (hit > NEUTRAL) {
            return -1;
        }
        neutral = neutral || hit == NEUTRAL;
        resisted = resisted || (hit > 0 && hit < NEUTRAL);
    }
    if (neutral) {
        return 0;
    }
    // 2 is also the result when the player has used only moves without power.
    return resisted ? 1 : 2;
}

int threat_score(const Battle& battle) {
    int threat = 0;
    for (const MoveSlot& slot : battle.mon(Side::ENEMY).moves) {
        const Move& move = move_data(battle, slot.move);
        if (move.power <= 0) {
            continue;
        }
        const int hit = effectiveness(battle, move.type, battle.mon(Side::PLAYER));
        if (hit > NEUTRAL) {
            return 1;
        }
        // The weights keep the cases apart in a single sum: four resisted moves make 4, which
        // stays below the limit of 5, while one neutral move makes 6 and passes it. Moves without
        // effect add nothing, so 0 means that no move can hurt.
        threat += hit == NEUTRAL ? 6 : hit > 0 ? 1 : 0;
    }
    if (threat == 0) {
        return -2;
    }
    return threat < 5 ? -1 : 0;
}

/// What the cartridge takes for "more than a quarter of its HP". Its shifts lose their way, so that
/// a member of less than 256 HP passes unless its HP can be divided by four.
bool passes_quarter_test(const BattleMon& mon) {
    // With 40 HP both bits shifted out are 0 and the result is 10, which fails against a maximum
    // of 160. With 1 HP the lost bit lands in the high byte and moves up once more, giving 512,
    // which passes.
    int high = mon.hp >> 8 & 0xFF, low = mon.hp & 0xFF;
    for (int shift = 0; shift < 2; ++shift) {
        high = (high << 1 | (low & 1)) & 0xFF;
        low >>= 1;
    }
    return high * 256 + low > mon.max_hp();
}

/// Whose types decide whether a member resists: the first two editions look at its neighbour.
std::array<int, 2> judged_types(const Battle& battle, int index) {
    const Party& party = battle.party(Side::ENEMY);
    if (battle.quenloe) {
        return party[index].types();
    }
    // The first member has nobody in front of it, so the party's size serves as the species
    // number: in a party of six, species 6 is looked up.
    const int species = index > 0 ? party[index - 1].persistent_species() : party.size();
    return battle.data.creatures().species(species).types;
}

bool resists(const Battle& battle, int index) {
    const BattleMon& player = battle.mon(Side::PLAYER);
    const Move& last = move_data(battle, player.last_counter_move);
    // If the last move had no power, the player's own types stand in for it.
    const Members attacking = last.power > 0 ? Members{last.type} : distinct_types(player);
    const auto defending = judged_types(battle, index);
    // Neutral hits count as resisted here; only an attack that hits hard rules a member out.
    return std::ranges::none_of(attacking, [&](int type) {
        return effectiveness(battle, type, defending, battle.party(Side::ENEMY)[index]) > NEUTRAL;
    });
}

Members shortlist(const Battle& battle) {
    return filtered(bench(battle, Side::ENEMY), [&](int index) {
        return passes_quarter_test(battle.party(Side::ENEMY)[index]) && resists(battle, index);
    });
}

struct Answer {
    int index = -1;
    int quality = 0; ///< 1: hits the player's battler, 2: hits it hard
};

int quality_of(const Battle& battle, const BattleMon& member) {
    int quality = 0;
    for (const MoveSlot& slot : member.moves) {
        const Move& move = move_data(battle, slot.move);
        if (move.power <= 0) {
            continue;
        }
        const int hit = effectiveness(battle, move.type, battle.mon(Side::PLAYER));
        if (hit > NEUTRAL) {
            return 2;
        }
        // Resisted moves and those without effect leave the quality at 0.
        quality = std::max(quality, hit == NEUTRAL ? 1 : 0);
    }
    return quality;
}

Answer best_answer(const Battle& battle, const Members& candidates) {
    Answer best;
    for (const int index : candidates) {
        const int quality = quality_of(battle, battle.party(Side::ENEMY)[index]);
        // The strict comparison keeps the earliest of equal members and never takes one of quality
        // 0, so index stays -1 when nobody is of use.
        if (quality > best.quality) {
            best = {index, quality};
        }
    }
    return best;
}

// Needs a bench that is not empty, which evaluate makes sure of. Anything short of a hard hitter
// falls back to the first member able to fight, even one the shortlist leaves out.
Choice urgent_choice(const Battle& battle, const Members& others) {
    const Answer answer = best_answer(battle, shortlist(battle));
    return {3, answer.quality == 2 ? answer.index : others.front()};
}

/// Somebody cannot be touched by what the player did last.
Choice counter_choice(const Battle& battle, const Members& immune, int score) {
    const Answer answer = best_answer(battle, immune);
    // evaluate has already dealt with scores of 11 and more, so this means exactly 10. A hard
    // hitter then earns tier 1 instead of 2, and a merely neutral one does not justify a switch.
    const bool even = score >= BASE_SCORE;
    if (answer.quality == 2) {
        return {even ? 1 : 2, answer.index};
    }
    return answer.quality == 1 && !even ? Choice{1, answer.index} : Choice{};
}

} // namespace

// Starting at 10, the player's side moves the score by -2 to +2 and the enemy's moves by -2 to +1.
// If the player has used nothing yet, one of its types hits hard and the enemy's moves are all
// resisted, the score is 10 - 1 - 1 = 8.
int matchup_score(const Battle& battle) {
    int score = BASE_SCORE;
    if (battle.player_used_moves.empty()) {
        for (const int type : distinct_types(battle.mon(Side::PLAYER))) {
            score -= effectiveness(battle, type, battle.mon(Side::ENEMY)) > NEUTRAL ? 1 : 0;
        }
    } else {
        score += used_moves_score(battle);
    }
    return score + threat_score(battle);
}

bool has_bench(const Battle& battle, Side side) {
    return !bench(battle, side).empty();
}

Choice evaluate(const Battle& battle) {
    const Members others = bench(battle, Side::ENEMY);
    if (others.empty()) {
        return {};
    }
    const BattleMon& enemy = battle.mon(Side::ENEMY);
    // At a count of 1 the battler is about to faint anyway, so the matchup is not even looked at.
    if (enemy.has(Gen2Substatus::PERISH) && enemy.perish_count == 1) {
        return urgent_choice(battle, others);
    }
    const int score = matchup_score(battle);
    if (score >= COMFORTABLE_SCORE) {
        return {};
    }
    const Move& last = move_data(battle, battle.mon(Side::PLAYER).last_counter_move);
    if (last.power > 0) {
        const Members immune = filtered(others, [&](int index) {
            return effectiveness(battle, last.type, battle.party(Side::ENEMY)[index]) == 0;
        });
        if (!immune.empty()) {
            // Once somebody is immune this answer is final, even if it is to stay; the shortlist
            // is not tried afterwards.
            return counter_choice(battle, immune, score);
        }
    }
    if (score >= BASE_SCORE) {
        return {};
    }
    const Answer answer = best_answer(battle, shortlist(battle));
    // A losing matchup alone is not enough: somebody on the shortlist must hit hard.
    return answer.quality == 2 ? Choice{1, answer.index} : Choice{};
}

int decide(const Battle& battle, int flags, Random& random) {
    const auto* readiness = std::ranges::find_if(
        READINESS, [flags](const Readiness& row) { return (flags & row.flag) != 0; });
    // A trainer without a readiness flag never switches here and draws no byte.
    if (readiness == std::end(READINESS)) {
        return -1;
    }
    const Choice choice = evaluate(battle);
    if (choice.tier == 0 || battle.party(Side::ENEMY).healthy_count() < 2) {
        return -1;
    }
    // The only draw, made once there is a reason to leave. For a trainer who switches sometimes,
    // tier 1 succeeds in 50 of 256 cases and tier 3 in 206.
    return random.byte() < readiness->chances[choice.tier - 1] ? choice.index : -1;
}

int pick_target(Battle& battle) {
    const Members others = bench(battle, Side::ENEMY);
    if (others.empty() || battle.habits.trainers_have_routines) {
        return others.empty() ? -1 : others.front();
    }
    const BattleMon& player = battle.player();
    // The first member that meets just one of the two conditions, kept in case nobody meets both.
    int noted = -1;
    for (const int index : others) {
        const BattleMon& member = battle.party(Side::ENEMY)[index];
        const bool answers = std::ranges::any_of(member.moves, [&](const MoveSlot& slot) {
            return effectiveness(battle, move_data(battle, slot.move).type, player) > NEUTRAL;
        });
        const bool threatened = std::ranges::any_of(distinct_types(player), [&](int type) {
            // The types are the candidate's, but the identified mark is read from the battler
            // being replaced.
            return effectiveness(battle, type, member.types(), battle.enemy()) > NEUTRAL;
        });
        if (answers && !threatened) {
            return index;
        }
        if (noted < 0 && (answers || !threatened)) {
            noted = index;
        }
    }
    if (noted >= 0) {
        return noted;
    }
    // Everybody left is threatened and has no answer. Three random bits give 0 to 7, and numbers
    // that are not on the bench are rejected; the first member stands in if the draws yield
    // nothing.
    return draw_until([&] { return battle.random.byte() & 7; },
                      [&](int index) { return is_one_of(index, others); })
        .value_or(others.front());
}

} // namespace tavrel::Gen2AISwitch
