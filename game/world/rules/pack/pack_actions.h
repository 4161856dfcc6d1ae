#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "game/import/layout/shared_content.h"
#include "game/world/rules/pack/pack_rules.h"

namespace tavrel::Gen2WorldPack {

/// What the player can do with an item, and what it does on the map.

enum class Action { USE, GIVE, TOSS, SELECT, QUIT };
std::string_view label_of(Action action); ///< "SEL"

std::vector<Action> item_submenu(const GameData& data, int item);

bool can_toss(const GameData& data, int item);
bool can_select(const GameData& data, int item); ///< registered for the SELECT button
bool can_hold(const GameData& data, int item);   ///< by a creature

/// How items name it: used on the spot, on a party member, or on the map behind the pack.
enum FieldMenu {
    FIELD_NOUSE = SharedContent::ITEMMENU_NOUSE,
    FIELD_CURRENT = SharedContent::ITEMMENU_CURRENT,
    FIELD_PARTY = SharedContent::ITEMMENU_PARTY,
    FIELD_CLOSE = SharedContent::ITEMMENU_CLOSE
};
int field_use_kind(const GameData& data, int item);

/// What an item sets off on the map.
enum class FieldEffect {
    NONE,
    BICYCLE,
    ESCAPE_ROPE,
    DOWSEL, ///< finds hidden items
    ROD,
    CARD_KEY,
    BASEMENT_KEY,
    SACRED_ASH,
    SPRITZEL, ///< waters the tree that is none
    VELL_FLUTE,
};
FieldEffect field_effect(const GameData& data, int item);

/// Fishing rods, from the worst.
enum class Rod { OLD, GOOD, SUPER };
int item_for_rod(const GameData& data, Rod rod);
std::optional<Rod> rod_for_item(const GameData& data, int item);

/// Boxes with a trophy: which decoration comes out, as mystery gifts number them; -1 for none.
int trophy_in(int item);

} // namespace tavrel::Gen2WorldPack
