#pragma once

#include <string>
#include <vector>

#include "game/world/hosts/host_world.h"
#include "game/world/rules/pack/pack_pockets.h"

namespace tavrel {

namespace refusals {
inline constexpr char EGG[] = "egg";
} // namespace refusals

/// What the player's PCs offer, and the items that they store.
namespace Gen2WorldPC {

enum class TopRow { PLAYERS_PC, TOBRIXS_PC, HOLLICKS_PC, HALL_OF_FAME, TURN_OFF };
enum class PlayersRow { WITHDRAW, DEPOSIT, TOSS, MAIL_BOX, DECORATION, LOG_OFF, TURN_OFF };

template <typename Kind>
struct Row {
    Kind kind;
    std::string label;
};

/// The PC of a centre grows with the journey; that in the player's house has rows of its own.
std::vector<Row<TopRow>> top_menu(const HostWorld& host, const std::string& player);
std::vector<Row<PlayersRow>> players_menu(const HostWorld& host, bool house);

/// The items of the pack or of the PC, in their order.
std::vector<Gen2WorldPack::ItemRow> item_rows(const GameData& data, const Counts& owned);

/// Moves items from the pack into the PC, or back. Refused with "invalid_transfer_quantity",
/// "item_stack_full", "pc_full" or as the pack refuses.
Result deposit(const HostWorld& host, int item, int quantity);
Result withdraw(const HostWorld& host, int item, int quantity);

/// Throws stored items away: "item_cannot_be_tossed", "invalid_toss_quantity".
Result toss(const HostWorld& host, int item, int quantity);

// The letters in the mailbox. Each is in one place only, whenever the program ends.

/// From a member of the party: "mailbox_full".
Result mailbox_send(const HostWorld& host, int party_index);

/// Only the paper is left: "unknown_mail", or as the pack refuses.
Result mailbox_to_pack(const HostWorld& host, int letter);

/// To a member of the party: "unknown_member", "egg", "already_holding" or "unknown_mail".
Result mailbox_attach(const HostWorld& host, int letter, int party_index);

} // namespace Gen2WorldPC

} // namespace tavrel
