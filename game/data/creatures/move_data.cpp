/*
 * Reads stored move rows into Move values and answers which machine teaches which move. Machine
 * numbers are places, counted from 1, in the list from tmhm_moves(), and the other machine methods
 * build on that list. How items map to machines differs between cartridges, so habits() supplies
 * those two conversions.
 */
#include "game/data/creatures/move_data.h"

#include <algorithm>

#include "game/data/cartridge_habits.h"
#include "game/data/game_tables.h"
#include "game/data/reading.h"

namespace tavrel {

namespace {

constexpr int PP_UP_STEP_MAX = 7;

Move move_of(const Record& row, std::int64_t number) {
    Move move;
    move.number = static_cast<int>(number);
    move.name = text_of(row, "name");
    move.description = text_of(row, "description");
    move.effect = small_int_of(row, "effect");
    move.power = small_int_of(row, "power");
    move.type = small_int_of(row, "type");
    move.accuracy = small_int_of(row, "accuracy");
    move.pp = std::clamp(small_int_of(row, "pp"), 0, 0xFFFF);
    move.effect_chance = small_int_of(row, "effect_chance");
    move.gen1_effect = small_int_of(row, "gen1_effect");
    move.target = small_int_of(row, "target");
    move.priority = small_int_of(row, "priority");
    move.flags = small_int_of(row, "flags");
    return move;
}

} // namespace

MoveData::MoveData(const GameData& data)
    : GameTopic(data), moves_(tables(), ContentKind::MOVE, Section::MOVES, move_of) {}

SharedRecord MoveData::move_record(int number) const {
    return tables().numbered(ContentKind::MOVE, Section::MOVES, number);
}

int MoveData::move_count() const {
    return static_cast<int>(tables().list(Section::MOVES).size());
}

int MoveData::move_max_pp(int number, int pp_ups) const {
    const int base = move(number).pp;
    // Each PP Up adds a fifth of the base, rounded down and at most 7. A base of 40 gains 7 and
    // not 8, so three make 61; a base of 5 gains 1 each and reaches 8. Counts outside 0 to 3 are
    // brought into that range.
    return base + std::clamp(pp_ups, 0, MAX_PP_UPS) * std::min(base / 5, PP_UP_STEP_MAX);
}

const std::vector<int>& MoveData::tmhm_moves() const {
    const List& stored = tables().list(Section::TMHM_MOVES);
    // The kept copy starts empty, so the first call on a filled list reads it, and later calls
    // return the copy.
    if (machine_moves_.size() != stored.size()) {
        machine_moves_ = numbers_of(stored);
    }
    return machine_moves_;
}

int MoveData::machine_of_item(int item) const {
    return habits().machine_number(item, static_cast<int>(tmhm_moves().size()));
}

int MoveData::item_of_machine(int machine) const {
    return habits().machine_item(machine, static_cast<int>(tmhm_moves().size()));
}

int MoveData::tmhm_move(int machine) const {
    const std::vector<int>& moves = tmhm_moves();
    // Numbers outside the list give 0, which is no move.
    return machine >= 1 && machine <= static_cast<int>(moves.size()) ? moves[machine - 1] : 0;
}

int MoveData::tmhm_number_for_move(int move) const {
    const std::vector<int>& moves = tmhm_moves();
    const auto found = std::find(moves.begin(), moves.end(), move);
    // A move of 0 or below is refused even if the list holds such a value, so an empty slot is
    // never taken for a machine.
    return move <= 0 || found == moves.end() ? 0 : static_cast<int>(found - moves.begin()) + 1;
}

} // namespace tavrel
