/*
 * Carries out moves that call another move, copy one or change the user's types. What the opponent
 * did last is read from its last_counter_move, where 0 leaves nothing to copy. A called move is
 * only named in called_move_number and not run here, while copied moves and types are written to
 * the user at once. Several commands first clear the user's own last moves, so that the opponent
 * finds nothing to copy from them. Random choices go through draw_until, and an empty result makes
 * the command fail.
 */
#include "game/battle/moves/effect_commands.h"
#include "game/battle/rules/questions.h"
#include "game/core/random.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/moves.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/gen2/layout/creatures/glyvane.h"
#include "game/gen2/layout/creatures/types.h"

// Moves that run another move, copy one, or take a type.

namespace tavrel::EffectCommands {

namespace {

using namespace Gen2MoveEffect;

constexpr int CURSE_TYPE = 19; ///< no type at all

/// Metronome leaves them out, besides what its user knows.
constexpr int NEVER_CALLED[] = {METRONOME_MOVE,
                                STRUGGLE_MOVE,
                                SKETCH_MOVE,
                                MIMIC_MOVE,
                                COUNTER_MOVE,
                                243,
                                182,
                                197,
                                203,
                                194,
                                SLEEP_TALK_MOVE,
                                168};

bool knows(const BattleMon& mon, int move) {
    return std::ranges::find(mon.moves, move, &MoveSlot::move) != mon.moves.end();
}

bool exists(const Gen2Turn& turn, int move) {
    // A number without a move is known by an entry whose own number is 0.
    return turn.data().moves().move(move).number != 0;
}

void forget_last_moves(Gen2Turn& turn) {
    turn.attacker().last_move_used = turn.attacker().last_counter_move = 0;
}

/// The last of the user's slots that holds a move, or -1.
int last_slot_with(const BattleMon& mon, int move) {
    int found = -1;
    for (int slot = 0; mon.has_slot(slot); ++slot) {
        found = mon.move_at(slot) == move ? slot : found;
    }
    return found;
}

/// Where the copied move goes. Only one slot remembers what it held before: whoever has mimicked
/// already uses that one again, also when another move has called this one.
int slot_for_mimicry(const Gen2Turn& turn) {
    const BattleMon& user = turn.attacker();
    if (user.mimicked_slot >= 0) {
        return user.mimicked_slot;
    }
    // Without a slot in the turn, the last one that holds Mimic is taken. If there is none either,
    // max turns the -1 into slot 0.
    return turn.slot >= 0 ? turn.slot : std::max(last_slot_with(user, MIMIC_MOVE), 0);
}

void mimic_any_move(Gen2Turn& turn) {
    if (turn.defender().is_hidden()) {
        turn.fail();
        return;
    }
    const int slot = slot_for_mimicry(turn);
    if (turn.side == Side::PLAYER && !turn.battle.is_link_battle) {
        // The player picks the move, so nothing is learned yet: the command asks and ends. The
        // other side, and both sides in a link battle, draw at random below.
        request_mimic(turn.battle, turn.side, slot);
        turn.end();
        return;
    }
    const BattleMon& target = turn.defender();
    const auto picked = draw_until([&] { return turn.random().between(0, 3); },
                                   [&](int choice) { return target.move_at(choice) != 0; });
    if (picked) {
        gen1_mimic_learn(turn, slot, target.move_at(*picked));
    } else {
        turn.fail();
    }
}

bool can_sleep_talk(const Gen2Turn& turn, int slot) {
    const BattleMon& user = turn.attacker();
    const int move = user.move_at(slot);
    // The move that is being used is left out as well, so that Sleep Talk cannot pick itself.
    if (move == 0 || move == turn.move_number || slot == user.disabled_slot ||
        !exists(turn, move)) {
        return false;
    }
    const int effect = turn.data().moves().move(move).effect;
    return !charges(effect) && effect != BIDE;
}

void become(Gen2Turn& turn, int type) {
    turn.attacker().set_battle_type(type);
}

void tell_type(Gen2Turn& turn, int type) {
    turn.emit({.type = BattleEventType::TYPE_CHANGED, .type_number = type});
}

} // namespace

void mirror_move(Gen2Turn& turn) {
    // Cleared before the checks, so a try that fails leaves them at 0 too.
    forget_last_moves(turn);
    const int move = turn.defender().last_counter_move;
    if (move == 0 || knows(turn.attacker(), move) || !exists(turn, move)) {
        turn.fail(BattleEventType::MIRROR_MOVE_FAILED);
        return;
    }
    turn.called_move_number = move;
}

void mimic(Gen2Turn& turn) {
    // This way returns before the last moves are cleared, so the user keeps them.
    if (turn.habits().mimic_chooses_freely) {
        mimic_any_move(turn);
        return;
    }
    forget_last_moves(turn);
    BattleMon& user = turn.attacker();
    const BattleMon& target = turn.defender();
    const int move = target.last_counter_move;
    const int slot = last_slot_with(user, MIMIC_MOVE);
    const bool fails = target.is_hidden() || move == 0 || move == STRUGGLE_MOVE || slot < 0 ||
                       knows(user, move) || !exists(turn, move);
    // mimic_move changes the user and must not be given slot -1, so it may run only once the other
    // checks have passed; the order around || sees to that. If it refuses, the move fails as well.
    if (fails || !user.mimic_move(slot, move)) {
        turn.fail();
        return;
    }
    animate_current_move(turn);
    turn.emit({.type = BattleEventType::MIMIC_LEARNED, .move = move, .slot = slot});
}

// The last step for a move that is already chosen. Only mimic_move can refuse here, so a hidden
// target or an empty slot has to be dealt with before the call.
void gen1_mimic_learn(Gen2Turn& turn, int slot, int move) {
    if (!turn.attacker().mimic_move(slot, move)) {
        turn.fail();
        return;
    }
    animate_current_move(turn);
    turn.emit({.type = BattleEventType::MIMIC_LEARNED, .move = move, .slot = slot});
}

void metronome(Gen2Turn& turn) {
    forget_last_moves(turn);
    // Comes before the draw, so the animation is shown even if no move is found.
    animate_current_move(turn);
    const auto can_call = [&](int move) {
        if (move == 0 || move > Gen2Layout::MOVE_COUNT || !exists(turn, move)) {
            return false;
        }
        // With this habit the user's own moves are allowed, and only Metronome and the numbers
        // from Gen1Layout::MOVE_COUNT up are barred, that number included. Otherwise NEVER_CALLED
        // and the user's own moves are out.
        return turn.habits().metronome_calls_known_ones
                   ? move != METRONOME_MOVE && move < Gen1Layout::MOVE_COUNT
                   : std::ranges::find(NEVER_CALLED, move) == std::end(NEVER_CALLED) &&
                         !knows(turn.attacker(), move);
    };
    if (const auto move = draw_until([&] { return turn.random().byte(); }, can_call)) {
        turn.called_move_number = *move;
    } else {
        turn.fail();
    }
}

void sleep_talk(Gen2Turn& turn) {
    forget_last_moves(turn);
    const BattleMon& user = turn.attacker();
    std::array<bool, 4> candidates{};
    // Stops at the first empty slot, so a move behind a gap is no candidate. With four moves it
    // needs move_at to give 0 for slot 4, since candidates has only four places.
    for (int slot = 0; user.move_at(slot) != 0; ++slot) {
        candidates[slot] = can_sleep_talk(turn, slot);
    }
    // Without a candidate the draw below could not succeed, so this case fails before the
    // animation.
    if (!Gen2Status::is_asleep(user.status) ||
        std::ranges::find(candidates, true) == candidates.end()) {
        turn.fail();
        return;
    }
    animate_current_move(turn);
    // The low two bits give slots 0 to 3 evenly, and a slot that is no candidate is drawn again.
    const auto slot = draw_until([&] { return turn.random().byte() & 3; },
                                 [&](int drawn) { return candidates[drawn]; });
    if (slot) {
        turn.called_move_number = user.move_at(*slot);
    } else {
        turn.fail();
    }
}

void sketch(Gen2Turn& turn) {
    forget_last_moves(turn);
    BattleMon& user = turn.attacker();
    const BattleMon& target = turn.defender();
    const int move = target.last_counter_move;
    const int slot = last_slot_with(user, SKETCH_MOVE);
    const bool fails = target.has(Gen2Substatus::SUBSTITUTE | Gen2Substatus::TRANSFORMED) ||
                       move == 0 || move == STRUGGLE_MOVE || slot < 0 || knows(user, move) ||
                       !exists(turn, move);
    // As in mimic, the change comes last, when slot and move are known to be usable.
    if (fails || !user.replace_move(slot, move)) {
        turn.fail();
        return;
    }
    animate_current_move(turn);
    turn.emit({.type = BattleEventType::SKETCHED_MOVE, .move = move, .slot = slot});
}

void conversion(Gen2Turn& turn) {
    const BattleMon& user = turn.attacker();
    const auto current = user.types();
    std::array<std::optional<int>, 4> types; // of its moves, if they are new
    // Each type stays at its move's slot. For a Normal user with moves of the types Normal, Fire,
    // Water and CURSE_TYPE, slots 1 and 2 are filled, and draws of 0 and 3 are repeated. A type
    // that two moves share is twice as likely.
    for (int slot = 0; user.move_at(slot) != 0 && exists(turn, user.move_at(slot)); ++slot) {
        const int type = turn.data().moves().move(user.move_at(slot)).type;
        if (type != CURSE_TYPE && type != current[0] && type != current[1]) {
            types[slot] = type;
        }
    }
    // With no new type the draw is left out, and no random number is used up.
    const auto slot = std::ranges::none_of(types, [](const auto& type) { return type.has_value(); })
                          ? std::nullopt
                          : draw_until([&] { return turn.random().byte() & 3; },
                                       [&](int drawn) { return types[drawn].has_value(); });
    if (!slot) {
        turn.fail();
        return;
    }
    become(turn, *types[*slot]);
    animate_current_move(turn);
    tell_type(turn, *types[*slot]);
}

void conversion_2(Gen2Turn& turn) {
    const int last = turn.defender().last_counter_move;
    const Move& move = turn.data().moves().move(last);
    if (last == 0 || move.number == 0 || move.type == CURSE_TYPE) {
        turn.fail();
        return;
    }
    animate_current_move(turn);
    const auto resists = [&](int type) {
        // Five bits give 0 to 31, so the gap of unused numbers and everything from TYPE_COUNT up
        // must be turned down before the chart is asked.
        const bool real = type < Gen2Layout::TYPE_UNUSED_START ||
                          (type >= Gen2Layout::TYPE_UNUSED_END && type < Gen2Layout::TYPE_COUNT);
        // Anything below MATCHUP_EFFECTIVE will do, so a type that is immune to the move counts as
        // well as one that resists it.
        return real &&
               turn.data().types().type_matchup(move.type, type) < Gen2Layout::MATCHUP_EFFECTIVE;
    };
    if (const auto type = draw_until([&] { return turn.random().byte() & 31; }, resists)) {
        become(turn, *type);
        tell_type(turn, *type);
    } else {
        turn.fail();
    }
}

void gen1_conversion(Gen2Turn& turn) {
    if (turn.defender().is_hidden()) {
        turn.emit(BattleEventType::MOVE_FAILED);
        return;
    }
    // Copies the target's types as a whole, where the other two conversions set a single type.
    turn.attacker().battle_types = turn.defender().types();
    animate_current_move(turn);
    turn.emit({.type = BattleEventType::TYPE_COPIED, .target = turn.target});
}

void transform(Gen2Turn& turn) {
    BattleMon& user = turn.attacker();
    const bool hidden = turn.defender().is_hidden();
    if (!turn.habits().transform_keeps_last_move) {
        forget_last_moves(turn);
    }
    // transform_into changes the user, so it is tried only after the hidden target has been ruled
    // on.
    if ((!turn.habits().transform_reaches_hidden && hidden) ||
        !user.transform_into(turn.defender())) {
        turn.fail();
        return;
    }
    animate_current_move(turn);
    // Read after transform_into, so the event describes what the user is by then.
    const bool has_letter = user.species == Gen2Layout::GLYVANE_SPECIES;
    turn.emit({.type = BattleEventType::TRANSFORMED,
               .target = turn.target,
               .species = user.species,
               .glyvane_form = has_letter ? Gen2Stats::glyvane_letter(user.dvs) : 0,
               .shiny = Gen2Stats::is_shiny(user.dvs)});
}

} // namespace tavrel::EffectCommands
