/*
 * Changes a battler's moves and lets it borrow others for a while. What it shows in battle is one
 * BattleForm: a mimic keeps the displaced move inside that form, while a transformation puts the
 * whole own form aside in own_form. The persistent methods look past both layers to the moves that
 * outlast the battle; spending PP works on the current form.
 */
#include <utility>

#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/growth/battle_mon.h"
#include "game/growth/growth_habits.h"

// A battler's moves, and what it borrows by mimicking and transforming.

namespace tavrel {

namespace {

constexpr int BORROWED_PP = 5, BORROWED_SKETCH_PP = 1;

int base_pp(const GameData& data, int move) {
    return data.moves().move_max_pp(move, 0);
}

int borrowed_pp(int move) {
    if (move == 0) {
        return 0;
    }
    return move == Gen2Layout::SKETCH_MOVE ? BORROWED_SKETCH_PP : BORROWED_PP;
}

// The size is checked for each form, since the own form may have fewer moves than the borrowed
// one. A taught move also ends a mimic in its slot, or restore_mimic would overwrite it.
void replace_in_form(BattleForm& form, int slot, const MoveSlot& taught) {
    if (slot < static_cast<int>(form.moves.size())) {
        form.moves[slot] = taught;
        if (form.mimicked_slot == slot) {
            form.mimicked_slot = -1;
        }
    }
}

} // namespace

MoveSlot BattleForm::lasting_slot(int slot, const GrowthHabits& habits) const {
    if (slot < 0 || slot >= static_cast<int>(moves.size())) {
        return {};
    }
    const MoveSlot& held = moves[slot];
    if (slot != mimicked_slot) {
        return held;
    }
    // With shared PP, what was spent on the copy counts: an original put aside at 12 PP comes back
    // with 10 after two uses. Otherwise it returns as it was saved.
    return habits.mimicked_moves_share_pp ? MoveSlot{mimic_original.move, held.pp, held.pp_ups}
                                          : mimic_original;
}

int BattleMon::max_pp(int slot) const {
    return has_slot(slot) ? data->moves().move_max_pp(moves[slot].move, moves[slot].pp_ups) : 0;
}

void BattleMon::spend_pp(int slot) {
    if (has_slot(slot)) {
        moves[slot].pp = std::max(moves[slot].pp - 1, 0);
    }
}

void BattleMon::restore_pp() {
    for (int slot = 0; has_slot(slot); ++slot) {
        moves[slot].pp = max_pp(slot);
    }
}

bool BattleMon::can_use(int slot) const {
    return pp_left(slot) > 0 && slot != disabled_slot;
}

// A move with PP left does not count while it is disabled, and a battler without moves is out of
// PP as well.
bool BattleMon::is_out_of_pp() const {
    for (int slot = 0; has_slot(slot); ++slot) {
        if (can_use(slot)) {
            return false;
        }
    }
    return true;
}

bool BattleMon::learn_move(int move) {
    if (moves.size() >= MAX_MOVES) {
        return false;
    }
    moves.push_back({move, base_pp(*data, move)});
    return true;
}

bool BattleMon::replace_move(int slot, int move) {
    if (!has_slot(slot)) {
        return false;
    }
    const MoveSlot taught{move, base_pp(*data, move)};
    replace_in_form(*this, slot, taught);
    if (own_form) {
        replace_in_form(*own_form, slot, taught);
    }
    return true;
}

void BattleMon::swap_moves(int first, int second) {
    if (first == second || !has_slot(first) || !has_slot(second)) {
        return;
    }
    std::swap(moves[first], moves[second]);
    // Both markers name a slot and must travel with its move: after swapping 0 and 2, a disable on
    // 0 lies on 2.
    for (int* follows : {&disabled_slot, &mimicked_slot}) {
        if (*follows == first) {
            *follows = second;
        } else if (*follows == second) {
            *follows = first;
        }
    }
}

bool BattleMon::mimic_move(int slot, int move) {
    const bool mimics = mimicked_slot >= 0;
    if (!has_slot(slot) || (mimics && !habits().mimics_replace_each_other)) {
        return false;
    }
    // Only the first mimic saves the original; a second one would save a borrowed move.
    if (!mimics) {
        mimicked_slot = slot;
        mimic_original = moves[slot];
    }
    if (habits().mimicked_moves_share_pp) {
        moves[slot].move = move;
    } else {
        moves[slot] = {move, BORROWED_PP};
    }
    return true;
}

void BattleMon::restore_mimic() {
    if (has_slot(mimicked_slot)) {
        // The slot is filled before the marker is cleared, because lasting_slot needs the marker
        // to find the original.
        moves[mimicked_slot] = lasting_slot(mimicked_slot, habits());
    }
    mimicked_slot = -1;
    mimic_original = {};
}

bool BattleMon::transform_into(BattleMon& target) {
    if (target.is_transformed() && !habits().transformed_can_be_copied) {
        return false;
    }
    // A battler that transforms again keeps the form it had first, so that it can still return to
    // itself.
    if (!own_form) {
        own_form = *this;
    }
    BattleForm form = target;
    form.stats[Stat::HP] = stats[Stat::HP];
    form.battle_types = target.types();
    form.mimicked_slot = -1;
    form.mimic_original = {};
    for (MoveSlot& slot : form.moves) {
        slot = {slot.move, borrowed_pp(slot.move)};
    }
    static_cast<BattleForm&>(*this) = std::move(form);

    release_stats();
    // stat() prefers held values, so the battler fights with the target's stats as they are now,
    // and its own badges and ailments do not count on top.
    if (!habits().changed_stats_are_kept) {
        held_stats.emplace();
        for (const Stat stat : STAGED_STATS) {
            (*held_stats)[stat] = target.stat(stat);
        }
    }
    if (habits().transforming_ends_disable) {
        disabled_slot = -1;
        disable_turns = 0;
    }
    set(Gen2Substatus::TRANSFORMED);
    return true;
}

void BattleMon::restore_transform() {
    if (own_form) {
        static_cast<BattleForm&>(*this) = *own_form;
        own_form.reset();
    }
}

// While work runs, own_form is empty and the own form is the current one. Afterwards the borrowed
// form returns, but with the own HP stat, which work may have changed; changes to the own stages
// are dropped.
void BattleMon::with_own_record(const std::function<void()>& work) {
    if (!own_form) {
        work();
        return;
    }
    BattleForm borrowed = *this;
    const StageValues stages_before = own_form->stages;
    restore_transform();
    work();
    own_form = *this;
    own_form->stages = stages_before;
    static_cast<BattleForm&>(*this) = std::move(borrowed);
    stats[Stat::HP] = own_form->stats[Stat::HP];
}

boost::container::static_vector<int, BattleMon::MAX_MOVES> BattleMon::persistent_moves() const {
    boost::container::static_vector<int, MAX_MOVES> kept;
    for (std::size_t slot = 0; slot < lasting_form().moves.size(); ++slot) {
        kept.push_back(persistent_move(static_cast<int>(slot)));
    }
    return kept;
}

void BattleMon::set_persistent_pp(int slot, int pp) {
    BattleForm& form = own_form ? *own_form : *this;
    if (slot < 0 || slot >= static_cast<int>(form.moves.size())) {
        return;
    }
    // Without shared PP the slot holds a borrowed move, so the number goes to the saved original,
    // where lasting_slot will look.
    const bool remembered = slot == form.mimicked_slot && !habits().mimicked_moves_share_pp;
    (remembered ? form.mimic_original : form.moves[slot]).pp = pp;
}

void BattleMon::adopt_persistent_moves() {
    // Collected first, because the slots may be read from the very moves that are overwritten
    // below.
    MoveSlots kept;
    for (std::size_t slot = 0; slot < lasting_form().moves.size(); ++slot) {
        kept.push_back(persistent_slot(static_cast<int>(slot)));
    }
    moves = kept;
    mimicked_slot = -1;
    mimic_original = {};
}

} // namespace tavrel
