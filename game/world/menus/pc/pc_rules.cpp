/*
 * Builds the rows of the PC menus from the game's data and moves items and letters between the
 * pack, the PC, the mailbox and the party. Items are checked against the world's present values
 * and then written as one ChangeSet. Letters are changed in the candidate of a transaction, which
 * has to be committed to count. A refusal comes back as a Result with its reason before anything
 * is committed, so the menus can show a text and go on.
 */
#include "game/world/menus/pc/pc_rules.h"

#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/household_data.h"
#include "game/gen2/layout/texts/service_texts.h"
#include "game/import/text/text_filling.h"
#include "game/world/hosts/bag.h"
#include "game/world/rules/pack/pack_actions.h"
#include "game/world/state/change_set.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/progress.h"

namespace tavrel::Gen2WorldPC {
namespace {

/// One of the cartridge's lists, with its labels. Rows without one do not show.
template <typename Kind>
std::vector<Row<Kind>> rows_of(const GameData& data, bool players, std::size_t list,
                               std::span<const std::string_view> names, const std::string& player) {
    std::vector<Row<Kind>> rows;
    const auto lists = data.household().vellcenter_pc_lists(players);
    // A list that the data does not have gives an empty menu instead of a read past the end.
    if (list >= lists.size()) {
        return rows;
    }
    for (const int code : lists[list]) {
        if (code < 0 || code >= std::ssize(names)) {
            continue;
        }
        // A code is both the index into `names` and the value of Kind, so the table and the enum
        // have to keep the same order. Code 3 among the TopRow codes takes names[3] and becomes
        // HALL_OF_FAME.
        std::string label =
            data.household().vellcenter_pc_row(names[static_cast<std::size_t>(code)], players);
        if (!label.empty()) {
            label = filled(label, {}, {{"<PLAYER>", std::string(player)}});
            rows.push_back({static_cast<Kind>(code), std::move(label)});
        }
    }
    return rows;
}

// Serves both directions. All checks come before the first change, and their order decides which
// reason is given when several apply.
Result move_items(const HostWorld& host, int item, int quantity, bool to_pc) {
    const WorldValues& values = host.state().values();
    const Counts &from = to_pc ? values.items : values.pc_items,
                 &to = to_pc ? values.pc_items : values.items;
    if (quantity < 1 || quantity > from.of(item)) {
        return Result::failure("invalid_transfer_quantity");
    }
    if (to.of(item) + quantity > Gen2WorldPack::MAX_ITEM_STACK) {
        return Result::failure(refusals::ITEM_STACK_FULL);
    }
    // The capacity counts kinds of items, not pieces: a full PC still takes more of an item that
    // it already holds.
    if (to_pc && to.of(item) == 0 && to.size() >= WorldValues::PC_ITEM_CAPACITY) {
        return Result::failure("pc_full");
    }
    // Only the way into the pack needs this, as the pack has rules of its own for what it
    // receives.
    if (!to_pc) {
        const auto receipt = Gen2WorldPack::receive_check(host.data(), to, item, quantity);
        if (!receipt) {
            return receipt;
        }
    }
    ChangeSet changes;
    // set takes the new total, not the difference. With 5 in the pack and 2 in the PC, a deposit
    // of 3 sets 2 and 5. Both sides go into one ChangeSet, so that no item is lost or doubled
    // between them.
    changes.items.set(item, values.items.of(item) + (to_pc ? -quantity : quantity));
    changes.pc_items.set(item, values.pc_items.of(item) + (to_pc ? quantity : -quantity));
    return commit_changes(host, changes);
}

} // namespace

std::vector<Row<TopRow>> top_menu(const HostWorld& host, const std::string& player) {
    const Gen2WorldState& state = host.state();
    // The flag is asked first: without it list 0 is shown, even to a player who is in the hall of
    // fame. With it, the hall of fame decides between lists 2 and 1.
    const std::size_t list = !state.is_engine_flag_active(ENGINE_VELLDEX) ? 0
                             : hall_of_fame(state)                        ? 2
                                                                          : 1;
    return rows_of<TopRow>(host.data(), false, list, Gen2Layout::VELLCENTER_PC_ROWS, player);
}

std::vector<Row<PlayersRow>> players_menu(const HostWorld& host, bool house) {
    return rows_of<PlayersRow>(host.data(), true, house ? 1 : 0,
                               Gen2Layout::VELLCENTER_PC_PLAYERS_ORDER, {});
}

std::vector<Gen2WorldPack::ItemRow> item_rows(const GameData& data, const Counts& owned) {
    std::vector<Gen2WorldPack::ItemRow> rows;
    for (const auto& [number, quantity] : owned) {
        const Item& item = data.items().item(number);
        // Leaves out numbers without an item behind them and quantities that are used up, so
        // callers can take an empty result as nothing to show.
        if (item.number > 0 && quantity > 0) {
            rows.push_back({number, item.name, quantity});
        }
    }
    return rows;
}

Result deposit(const HostWorld& host, int item, int quantity) {
    return move_items(host, item, quantity, true);
}
Result withdraw(const HostWorld& host, int item, int quantity) {
    return move_items(host, item, quantity, false);
}

Result toss(const HostWorld& host, int item, int quantity) {
    const int stored = host.state().values().pc_items.of(item);
    // Comes before the check of the quantity, so such an item is refused for what it is, whatever
    // the quantity.
    if (!Gen2WorldPack::can_toss(host.data(), item)) {
        return Result::failure("item_cannot_be_tossed");
    }
    if (quantity < 1 || quantity > stored) {
        return Result::failure("invalid_toss_quantity");
    }
    ChangeSet changes;
    // The new total again: of 5 stored items, throwing away 2 sets 3.
    changes.pc_items.set(item, stored - quantity);
    return commit_changes(host, changes);
}

Result mailbox_send(const HostWorld& host, int party_index) {
    Gen2WorldTransaction transaction(host.saved, host.save);
    if (!transaction) {
        return transaction.result();
    }
    // When the candidate does not take the letter, nothing is committed and the letter stays with
    // its holder.
    return transaction.candidate().send_mail_to_pc(party_index) ? transaction.commit()
                                                                : Result::failure("mailbox_full");
}

Result mailbox_to_pack(const HostWorld& host, int letter) {
    Gen2WorldTransaction transaction(host.saved, host.save);
    if (!transaction) {
        return transaction.result();
    }
    const auto& letters = transaction.candidate().mailbox;
    if (letter < 0 || letter >= std::ssize(letters)) {
        return Result::failure("unknown_mail");
    }
    // Copied now, because `letters` refers to the candidate's own mailbox, from which the letter
    // is deleted below.
    const int paper = letters[static_cast<std::size_t>(letter)].item;
    // Asked before the deletion, so that a pack without room leaves the letter and its message in
    // the mailbox.
    const auto receipt =
        Gen2WorldPack::receive_check(host.data(), host.state().values().items, paper, 1);
    if (!receipt) {
        return receipt;
    }
    transaction.candidate().delete_mail_from_pc(letter);
    // Items in a change are totals, as in move_items, so receipt.quantity stands for the whole
    // count and not for the one sheet added.
    host.state().apply_changes({.items = {{paper, receipt.quantity}}});
    return transaction.commit();
}

Result mailbox_attach(const HostWorld& host, int letter, int party_index) {
    Gen2WorldTransaction transaction(host.saved, host.save);
    if (!transaction) {
        return transaction.result();
    }
    const auto& party = transaction.candidate().party;
    if (party_index < 0 || party_index >= std::ssize(party)) {
        return Result::failure("unknown_member");
    }
    const Gen2SaveMon& mon = party[static_cast<std::size_t>(party_index)];
    // An egg is named as such even if it holds something. An item of 0 means that the member's
    // hands are free.
    if (mon.is_egg || mon.item != 0) {
        return Result::failure(mon.is_egg ? refusals::EGG : refusals::ALREADY_HOLDING);
    }
    // The letter's index is not checked above; a false from this call is what turns into
    // "unknown_mail".
    return transaction.candidate().move_mail_from_pc_to_party(letter, party_index)
               ? transaction.commit()
               : Result::failure("unknown_mail");
}

} // namespace tavrel::Gen2WorldPC
