/*
 * Turns the owned items into pockets and screen rows, and the player's sorting back into one
 * stored order. build fills the pockets, and list_rows cuts the visible window out of one of them.
 * switch_items then changes the order of a single list, which reordered_items folds into the order
 * of all items. Each returns a new value and stores nothing, so the caller has to keep the result.
 */
#include "game/world/rules/pack/pack_pockets.h"

#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/creatures/items.h"
#include "game/world/rules/pack/machines.h"
#include "game/world/rules/pack/pack_actions.h"
#include "game/world/rules/pack/pack_habits.h"

namespace tavrel::Gen2WorldPack {

namespace {

// Indexed by pocket number; these start at 1, so place 0 only fills the gap.
constexpr const char* POCKET_NAMES[] = {"", "Items", "Key Items", "Balls", "TMs/HMs"};

std::string shown_name(const Item& item) {
    return item.name.empty() ? "UNKNOWN" : item.name;
}

} // namespace

std::vector<int> pocket_order(const GameData& data, std::span<const ModPocket> added) {
    const auto own = PackHabits::of(data).pockets;
    std::vector<int> order(own.begin(), own.end());
    for (const ModPocket& mod : added) {
        // A number that is already in the order is not added again, so two mods with the same
        // number share one pocket.
        if (mod.pocket > 0 && std::ranges::find(order, mod.pocket) == order.end()) {
            order.push_back(mod.pocket);
        }
    }
    return order;
}

std::string pocket_name(int pocket, std::span<const ModPocket> added) {
    if (pocket > 0 && pocket < static_cast<int>(std::size(POCKET_NAMES))) {
        return POCKET_NAMES[pocket];
    }
    // The first entry with this number gives the label. The built-in names come before it, so a
    // mod cannot rename pockets 1 to 4.
    const auto mod = std::ranges::find(added, pocket, &ModPocket::pocket);
    return mod == added.end() ? "" : mod->label;
}

std::vector<PocketRows> build(const GameData& data, const Counts& owned,
                              std::span<const ModPocket> added) {
    std::vector<PocketRows> pockets;
    for (const int pocket : pocket_order(data, added)) {
        PocketRows& rows = pockets.emplace_back(PocketRows{pocket, pocket_name(pocket, added), {}});
        for (const auto& [number, quantity] : owned) {
            const Item& item = data.items().item(number);
            // Rows keep the order of owned, which is how the stored sorting reaches the screen.
            if (item.number != 0 && item.pocket == pocket) {
                rows.items.push_back({number, shown_name(item), quantity, item.field_menu});
            }
        }
        if (pocket == POCKET_TM_HM) {
            std::ranges::sort(rows.items, {}, &ItemRow::item);
        }
    }
    return pockets;
}

std::vector<ListRow> list_rows(const GameData& data, const PocketRows& pocket, int scroll,
                               bool cancel, int height) {
    std::vector<ListRow> rows;
    const int count = static_cast<int>(pocket.items.size());
    for (int index = scroll; index < std::min(scroll + height, count); ++index) {
        const ItemRow& item = pocket.items[index];
        ListRow row{ListRow::Kind::ITEM, item.name, item.quantity, can_toss(data, item.item)};
        if (pocket.pocket == POCKET_TM_HM) {
            const int machine = Gen2WorldTMHM::number_for_item(data, item.item);
            row.kind = ListRow::Kind::MACHINE;
            row.hm = Gen2WorldTMHM::is_hm(data, item.item);
            // Machine numbers run on from the TMs into the HMs, so the TM count is taken off: if
            // there were 50 TMs, machine 51 would be HM 1.
            row.number = row.hm ? machine - Gen2Layout::TMHM_TM_COUNT : machine;
            row.name = data.moves().move(data.moves().tmhm_move(machine)).name;
        }
        rows.push_back(std::move(row));
    }
    // CANCEL lies at index count, right behind the last item, and shows only if the window reaches
    // it. With 5 items and height 5, scroll 0 shows the items alone; scroll 1 shows four of them
    // and CANCEL.
    if (cancel && scroll <= count && count < scroll + height) {
        rows.push_back({ListRow::Kind::CANCEL});
    }
    return rows;
}

Sorting switch_items(Sorting sorting, int cursor, bool exchange) {
    auto& [order, held] = sorting;
    const auto is_row = [&order = order](int row) {
        return row >= 0 && row < static_cast<int>(order.size());
    };
    // A held row outside the list counts as none, so this press picks up the row under the cursor,
    // if there is one.
    if (!is_row(held)) {
        held = is_row(cursor) ? cursor : -1;
    } else if (cursor == held) {
        // Pressing on the held row itself puts it down when rows move, but keeps it in hand when
        // they are exchanged. A cursor outside the list reaches no branch and leaves the row in
        // hand.
        held = exchange ? held : -1;
    } else if (is_row(cursor)) {
        if (exchange) {
            std::swap(order[held], order[cursor]);
        } else {
            // The item ends up at row cursor in both directions, because the place is counted
            // after the removal. From A B C D, held 0 and cursor 2 give B C A D; held 2 and cursor
            // 0 give C A B D.
            const int item = order[held];
            order.erase(order.begin() + held);
            order.insert(order.begin() + cursor, item);
        }
        held = -1;
    }
    return sorting;
}

std::vector<int> reordered_items(const Counts& owned, std::span<const int> wanted) {
    std::vector<int> order, places;
    for (const auto& [item, quantity] : owned) {
        if (std::ranges::find(wanted, item) != wanted.end()) {
            places.push_back(static_cast<int>(order.size()));
        }
        order.push_back(item);
    }
    // The wanted items are dealt out over the places they already hold, so other pockets stay put.
    // With 10, 20, 30, 40 owned and 30, 10 wanted, places 0 and 2 are refilled to give 30, 20, 10,
    // 40. If a wanted item is not owned, the counts differ and the order stays as it was.
    if (places.size() == wanted.size()) {
        for (std::size_t i = 0; i < places.size(); ++i) {
            order[places[i]] = wanted[i];
        }
    }
    return order;
}

} // namespace tavrel::Gen2WorldPack
