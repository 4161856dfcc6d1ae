/*
 * Answers what the player may do with an item and what it sets off on the map. The answers combine
 * the item's record, with its permissions, pocket and field menu, with the PackHabits of the
 * game's generation. can_toss is the base of several others: the submenu and can_hold both build
 * on it. Nothing is changed here; the caller carries out the chosen action.
 */
#include "game/world/rules/pack/pack_actions.h"

#include <algorithm>

#include "game/battle/rules/battle_habits.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/import/layout/shared_content.h"
#include "game/world/rules/pack/pack_habits.h"

namespace tavrel::Gen2WorldPack {

namespace {

constexpr struct { int item, decoration; } TROPHIES[] = {{167, 44}, {168, 43}};

} // namespace

std::string_view label_of(Action action) {
    // In the order of Action, whose value is the index.
    constexpr std::string_view LABELS[] = {"USE", "GIVE", "TOSS", "SEL", "QUIT"};
    return LABELS[static_cast<int>(action)];
}

std::vector<Action> item_submenu(const GameData& data, int item) {
    const Item& row = data.items().item(item);
    if (row.number == 0) {
        return {};
    }
    // Fixed actions are the same for all known items and skip the permission checks below.
    if (const auto fixed = PackHabits::of(data).actions; !fixed.empty()) {
        return {fixed.begin(), fixed.end()};
    }
    const bool tossable = can_toss(data, item), machine = row.pocket == POCKET_TM_HM;
    std::vector<Action> actions;
    const auto offer = [&](bool offered, Action action) {
        if (offered) {
            actions.push_back(action);
        }
    };
    // The order of these calls is the order of the menu. An item that cannot be tossed gets USE
    // even with FIELD_NOUSE. A tossable machine ends up with USE, GIVE and QUIT; a tossable,
    // selectable item of another pocket without a field use gets GIVE, TOSS, SEL and QUIT.
    offer(machine || !tossable || row.field_menu != FIELD_NOUSE, Action::USE);
    offer(tossable, Action::GIVE);
    offer(tossable && !machine, Action::TOSS);
    offer(!machine && can_select(data, item), Action::SELECT);
    offer(true, Action::QUIT);
    return actions;
}

bool can_toss(const GameData& data, int item) {
    const Item& row = data.items().item(item);
    // The permission bits forbid: a set bit takes the right away. Number 0 marks an unknown item,
    // which has no rights.
    return row.number != 0 && (row.permissions & SharedContent::ITEM_ATTRIBUTE_CANT_TOSS) == 0;
}

bool can_select(const GameData& data, int item) {
    const Item& row = data.items().item(item);
    return row.number != 0 && (row.permissions & SharedContent::ITEM_ATTRIBUTE_CANT_SELECT) == 0;
}

bool can_hold(const GameData& data, int item) {
    return BattleHabits::of(data).held_items_work && can_toss(data, item) &&
           data.items().item(item).pocket != POCKET_KEY_ITEM;
}

int field_use_kind(const GameData& data, int item) {
    const int menu = data.items().item(item).field_menu;
    // Relies on FIELD_CURRENT being the lowest usable kind; what lies below it is reported as
    // FIELD_NOUSE.
    return menu >= FIELD_CURRENT ? menu : FIELD_NOUSE;
}

FieldEffect field_effect(const GameData& data, int item) {
    const PackHabits& habits = PackHabits::of(data);
    // Being listed in field_items is not enough: an item without FIELD_CLOSE sets off nothing
    // here.
    if (item <= 0 || field_use_kind(data, item) != FIELD_CLOSE) {
        return FieldEffect::NONE;
    }
    // Rods are asked for separately because field_items leaves them out.
    if (rod_for_item(data, item)) {
        return FieldEffect::ROD;
    }
    const auto found = std::ranges::find(habits.field_items, item, &PackHabits::FieldItem::item);
    return found == habits.field_items.end() ? FieldEffect::NONE : found->effect;
}

int item_for_rod(const GameData& data, Rod rod) {
    return PackHabits::of(data).rods[static_cast<std::size_t>(rod)];
}

std::optional<Rod> rod_for_item(const GameData& data, int item) {
    const auto& rods = PackHabits::of(data).rods;
    const auto found = std::ranges::find(rods, item);
    // The place in the array is the Rod: with rods 58, 59 and 61, item 59 lies at place 1 and
    // gives Rod::GOOD.
    return found == rods.end() ? std::nullopt
                               : std::optional(static_cast<Rod>(found - rods.begin()));
}

int trophy_in(int item) {
    for (const auto& [box, decoration] : TROPHIES) {
        if (box == item) {
            return decoration;
        }
    }
    return -1;
}

} // namespace tavrel::Gen2WorldPack
