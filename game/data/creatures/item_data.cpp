#include "game/data/creatures/item_data.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/reading.h"

namespace tavrel {

namespace {

constexpr int PP_UPS_MAX = 3, PP_UP_STEP_MAX = 7;

constexpr int BC_BALL_ITEM = 115;

/// What the event makes of the ball, whatever a mod says of it: a key item that cannot be used,
/// sold or thrown away.
SharedRecord event_ball(const Record& row) {
    const Record event{
        {"name", "BC BALL"},  {"description", "A mysterious BALL."},
        {"price", 0},         {"pocket", 2},
        {"permissions", 128}, {"effect", 0},
        {"parameter", 0},     {"field_menu", 6},
        {"battle_menu", 0},
    };
    Record ball = row;
    for (const auto& [key, value] : event) {
        ball[key] = value;
    }
    return std::make_shared<const Record>(std::move(ball));
}

} // namespace

int ItemData::move_count() const {
    return static_cast<int>(tables().list(Section::MOVES).size());
}

SharedRecord ItemData::move(int number) const {
    return tables().numbered(ContentKind::MOVE, Section::MOVES, number);
}

int ItemData::move_max_pp(int number, int pp_ups) const {
    const int base = std::clamp(small_int_of(*move(number), "pp"), 0, 0xFFFF);
    return base + std::clamp(pp_ups, 0, PP_UPS_MAX) * std::min(base / 5, PP_UP_STEP_MAX);
}

const std::vector<int>& ItemData::tmhm_moves() const {
    const List& stored = tables().list(Section::TMHM_MOVES);
    if (machine_moves_.size() != stored.size()) {
        machine_moves_ = numbers_of(stored);
    }
    return machine_moves_;
}

int ItemData::tmhm_move(int machine) const {
    const std::vector<int>& moves = tmhm_moves();
    return machine >= 1 && machine <= static_cast<int>(moves.size()) ? moves[machine - 1] : 0;
}

int ItemData::tmhm_number_for_move(int move) const {
    const std::vector<int>& moves = tmhm_moves();
    const auto found = std::find(moves.begin(), moves.end(), move);
    return move <= 0 || found == moves.end() ? 0 : static_cast<int>(found - moves.begin()) + 1;
}

int ItemData::item_count() const {
    return static_cast<int>(tables().list(Section::ITEMS).size());
}

SharedRecord ItemData::item(int number) const {
    SharedRecord row = tables().numbered(ContentKind::ITEM, Section::ITEMS, number);
    return bc_ball_event_enabled && number == BC_BALL_ITEM ? event_ball(*row) : row;
}

std::string ItemData::item_name(int number) const {
    return text_of(*item(number), "name");
}

int ItemData::world_trade_count() const {
    return static_cast<int>(tables().list(Section::WORLD_TRADES).size());
}

const Record& ItemData::world_trade(int index) const {
    return record_at(tables().list(Section::WORLD_TRADES), index);
}

std::vector<int> ItemData::happiness_changes(int kind) const {
    return numbers_of(value_at(tables().list(Section::HAPPINESS_CHANGES), std::int64_t{kind} - 1));
}

} // namespace tavrel
