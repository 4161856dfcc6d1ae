#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/numbers.h"
#include "game/growth/item_roles.h"
#include "game/world/rules/pack/pack_rules.h"

namespace tavrel {

class Gen2WorldState;

/// What the pack and the PC show: pockets, their rows, and how the player sorts them.
///
/// One stored order lies over all items; each pocket shows its own in that order. Sorting a pocket
/// moves its items among the places that they already have.
namespace Gen2WorldPack {

/// A pocket that a mod adds.
struct ModPocket {
    int pocket = 0;
    std::string label;
};

struct ItemRow {
    int item = 0;
    std::string name;
    int quantity = 0;
    int field_menu = 0; ///< how it is used outside battle
    bool operator==(const ItemRow&) const = default;
};

struct PocketRows {
    int pocket = 0;
    std::string name;
    std::vector<ItemRow> items;
};

/// All pockets in order, empty ones too. Machines are sorted by their numbers.
std::vector<PocketRows> build(const GameData& data, const Counts& owned,
                              std::span<const ModPocket> added = {});

std::vector<int> pocket_order(const GameData& data, std::span<const ModPocket> added = {});
std::string pocket_name(int pocket, std::span<const ModPocket> added = {}); ///< "Key Items"

/// One line of the list on the screen.
struct ListRow {
    enum class Kind { ITEM, MACHINE, CANCEL };

    Kind kind = Kind::ITEM;
    std::string name; ///< of a machine: its move
    int quantity = 0;
    bool show_quantity = false;
    bool hm = false;
    int number = 0; ///< of the machine; HMs count from 1 too
    bool operator==(const ListRow&) const = default;
};

inline constexpr int LIST_HEIGHT = 5;
std::vector<ListRow> list_rows(const GameData& data, const PocketRows& pocket, int scroll = 0,
                               bool cancel = true, int height = LIST_HEIGHT);
using tavrel::row_description;

/// A press of SELECT while sorting: the first picks a row up, the second puts it down between two
/// others or exchanges it with the one that lay there.
struct Sorting {
    std::vector<int> order; ///< items of the visible list
    int held = -1;          ///< the row in hand; -1: none
    bool operator==(const Sorting&) const = default;
};
Sorting switch_items(Sorting sorting, int cursor, bool exchange = false);

/// The whole stored order once a pocket has this one; unchanged if the pocket holds other items.
std::vector<int> reordered_items(const Counts& owned, std::span<const int> wanted);

} // namespace Gen2WorldPack

} // namespace tavrel
