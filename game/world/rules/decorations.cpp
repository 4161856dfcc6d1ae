/*
 * Works out from the household table and the event flags what can be set up in the room, and what
 * a choice would do. A row's action number tells its place and whether it fills or clears it;
 * slot_of and is_put_away decode that number, and the menus and plan build on them. plan only
 * describes the new occupants and leaves the room as it is, so the caller has to apply the
 * placements. Only set_owned changes the state, by way of an event flag.
 */
#include "game/world/rules/decorations.h"

#include "game/data/game_data.h"
#include "game/data/screens/household_data.h"
#include "game/import/text/text_filling.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

constexpr std::string_view LEFT_SIDE = "left_ornament", RIGHT_SIDE = "right_ornament";

/// Two actions for each place: to set something up there, and to clear it.
constexpr std::string_view ACTION_SLOTS[] = {"bed",     "carpet",   "plant",  "poster",
                                             "console", "big_doll", LEFT_SIDE};

// The menu follows this order and not that of the action numbers.
constexpr Gen2WorldDecoration::Category CATEGORIES[] = {
    {"bed", "BED"},          {"carpet", "CARPET"},        {"plant", "PLANT"},
    {"poster", "POSTER"},    {"console", "GAME CONSOLE"}, {LEFT_SIDE, "ORNAMENT"},
    {"big_doll", "BIG DOLL"}};

int action_of(const GameData& data, int decoration) {
    return small_int_of(data.household().decoration(decoration), "action");
}

} // namespace

// Actions come in pairs from 1 to 14: 5 gives (5 - 1) / 2 = 2 and 6 gives the same, so both belong
// to the plant. A number outside that range has no place.
std::string_view Gen2WorldDecoration::slot_of(const GameData& data, int decoration) {
    const int action = action_of(data, decoration);
    return action > 0 && action <= 2 * static_cast<int>(std::size(ACTION_SLOTS))
               ? ACTION_SLOTS[(action - 1) / 2]
               : std::string_view();
}

// The even action of a pair clears the place. Action 0 is even too, so the place has to be checked
// first.
bool Gen2WorldDecoration::is_put_away(const GameData& data, int decoration) {
    return !slot_of(data, decoration).empty() && action_of(data, decoration) % 2 == 0;
}

bool Gen2WorldDecoration::asks_side(const GameData& data, int decoration) {
    return slot_of(data, decoration) == LEFT_SIDE;
}

bool Gen2WorldDecoration::owns(const GameData& data, const Gen2WorldState& state, int decoration) {
    return state.is_event_flag_active(
        small_int_of(data.household().decoration(decoration), "flag", -1));
}

bool Gen2WorldDecoration::set_owned(const GameData& data, Gen2WorldState& state, int decoration,
                                    bool owned) {
    const Record& row = data.household().decoration(decoration);
    if (row.empty() || is_put_away(data, decoration)) {
        return false;
    }
    state.set_event_flag(small_int_of(row, "flag", -1), owned);
    return true;
}

bool Gen2WorldDecoration::set_owned_by_flag(const GameData& data, Gen2WorldState& state,
                                            int flag_index, bool owned) {
    return set_owned(data, state, data.household().decoration_id_for_flag(flag_index), owned);
}

std::vector<Gen2WorldDecoration::CategoryRow> Gen2WorldDecoration::category_rows(
    const GameData& data, const Gen2WorldState& state, std::string_view slot) {
    // Ornaments are listed under the left side alone, so the right side has to ask for the same
    // rows.
    const std::string_view place = slot == RIGHT_SIDE ? LEFT_SIDE : slot;
    std::vector<CategoryRow> rows;
    int put_away = -1;
    for (int decoration = 0; decoration < data.household().decoration_count(); ++decoration) {
        if (slot_of(data, decoration) != place) {
            continue;
        }
        if (is_put_away(data, decoration)) {
            put_away = put_away < 0 ? decoration : put_away;
        } else if (owns(data, state, decoration)) {
            rows.push_back({decoration, decoration_name(data, decoration)});
        }
    }
    // The rows for clearing and leaving are added only after something owned, so an empty result
    // means that the place has nothing to offer; categories relies on this to leave it out.
    if (!rows.empty()) {
        if (put_away >= 0) {
            rows.push_back({put_away, decoration_name(data, put_away)});
        }
        rows.push_back({0, decoration_name(data, 0)});
    }
    return rows;
}

std::vector<Gen2WorldDecoration::Category> Gen2WorldDecoration::categories(
    const GameData& data, const Gen2WorldState& state) {
    std::vector<Category> owned;
    for (const Category& category : CATEGORIES) {
        if (!category_rows(data, state, category.slot).empty()) {
            owned.push_back(category);
        }
    }
    // Added whatever the player owns, so the menu is never empty.
    owned.push_back({{}, "EXIT"});
    return owned;
}

Gen2WorldDecoration::Plan Gen2WorldDecoration::plan(const GameData& data,
                                                    const Gen2WorldState& state, int decoration,
                                                    std::string_view side) {
    if (data.household().decoration(decoration).empty()) {
        return {"unknown_decoration"};
    }
    std::string_view slot = slot_of(data, decoration);
    // A row without a place gives a plan with no refusal, text or placements.
    if (slot.empty()) {
        return {};
    }
    if (asks_side(data, decoration)) {
        if (side != LEFT_SIDE && side != RIGHT_SIDE) {
            return {"decoration_side_required"};
        }
        slot = side;
    }
    const Decorations& room = state.values().maptile_decorations;
    const int standing = room.of(slot);
    const std::string old_name = decoration_name(data, standing);
    // Has to come before the ownership check, since set_owned never grants a row that clears a
    // place.
    if (is_put_away(data, decoration)) {
        if (standing == 0) {
            return {{}, "There's nothing to\nput away."};
        }
        return {{}, filled("Put away the\n%s.", {old_name}), {{slot, 0}}};
    }
    if (!owns(data, state, decoration)) {
        return {"decoration_not_owned"};
    }
    if (standing == decoration) {
        return {{}, "That's already set\nup."};
    }
    const std::string new_name = decoration_name(data, decoration);
    Plan set_up{{},
                standing == 0
                    ? filled("Set up the\n%s.", {new_name})
                    : filled("Put away the\n%s\uE000and set up the\n%s.", {old_name, new_name}),
                {{slot, decoration}}};
    const std::string_view other = slot == LEFT_SIDE ? RIGHT_SIDE : LEFT_SIDE;
    // An ornament that stands on the left and is chosen for the right gives two placements: the
    // right side gets it and the left side gets 0. For a bed or a plant the other place also comes
    // out as the left side, so asks_side has to keep the ornament there out of it.
    if (asks_side(data, decoration) && room.of(other) == decoration) {
        set_up.placements.push_back({other, 0}); // nobody has two of them
    }
    return set_up;
}

} // namespace tavrel
