/*
 * Hands an item from the pack to a party member and tells the player what came of it. One entry
 * knows only the item and opens the party page to ask for a member; the other is given both. Each
 * tests whether the item can be held, then calls give without a swap, and the host's answer picks
 * the next page. The callback in a Gift runs after the last message, so it decides which pages
 * close for that entry.
 */
#include "game/world/menus/giving.h"

#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/growth/stored_mon.h"
#include "game/save/save_data.h"
#include "game/world/hosts/bag.h"
#include "game/world/menus/item_menu.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/party_menu.h"
#include "game/world/rules/pack_actions.h"
#include "game/world/rules/pack_texts.h"

namespace tavrel {
namespace {

using namespace Gen2WorldPack;

// A reason without a wording of its own is shown in brackets after the member's name, so the
// player still reads something.
std::string refusal_text(const std::string& reason, const std::string& name) {
    return reason == "holding_mail"          ? "Please remove the\nMAIL first."
           : reason == "cannot_hold_egg"     ? std::string(EGG_CANT_HOLD_TEXT)
           : reason == "item_cannot_be_held" ? std::string(CANT_HOLD_TEXT)
           : reason == "bag_full"            ? std::string(STORAGE_FULL_TEXT)
           : reason == "insufficient_item_quantity"
               ? "You have none of those."
               : name + " could not be given that (" + reason + ").";
}

/// Who gets what, and what follows once the player has read of it.
struct Gift {
    MenuScreen& menu;
    PartyMenu& party;
    int item, member;
    std::function<void()> done;
};

// Runs up to twice for one gift: first with swap false, then with swap true if the member already
// holds something and the player agrees to the exchange.
void give(const Gift& gift, bool swap) {
    MenuScreen& menu = gift.menu;
    const std::string name =
        display_name(menu.game().save->party[static_cast<std::size_t>(gift.member)], menu.data());
    const auto name_of = [&menu](int number) { return menu.data().items().item(number).name; };
    const Gen2WorldBagHost::Given given =
        Gen2WorldBagHost::give_to_party(menu.host(), gift.item, gift.member, swap);
    // A held number above 0 is the item that was taken back, so the text names both items;
    // otherwise only the new one is named.
    if (given) {
        menu.party_changed();
        gift.party.reload();
        menu.open<MenuMessage>(given.held > 0
                                   ? swap_text(name, name_of(given.held), name_of(gift.item))
                                   : hold_text(name, name_of(gift.item)),
                               gift.done);
    } else if (given.reason == "already_holding") {
        // The gift is captured by value, because the answer comes after this call has returned. A
        // no changes nothing and goes straight to done.
        menu.open<MenuQuestion>(
            ask_swap_text(name, name_of(given.held)),
            [gift](bool yes) { yes ? give(gift, true) : gift.done(); }, LetterSpeed::INSTANT);
    } else {
        menu.open<MenuMessage>(refusal_text(given.reason, name), gift.done);
    }
}

} // namespace

void give_item_from(MenuScreen& menu, PackMenu& pack, int item) {
    if (!menu.game().save || menu.game().save->party.empty()) {
        menu.open<MenuMessage>(pack_text(menu, "no_mon"));
    } else if (!can_hold(menu.data(), item)) {
        menu.open<MenuMessage>(std::string(CANT_HOLD_TEXT));
    } else {
        // The callbacks keep references to the pack and the party page, so both must stay open
        // until done has run.
        menu.open<PartyMenu>(PartyMenu::Ask{.prompt = "To which <MRLK>?"},
                             [&menu, &pack, item](PartyMenu& party, int member) {
                                 give({menu, party, item, member,
                                       [&menu, &party, &pack] {
                                           menu.close(party);
                                           pack.reload();
                                       }},
                                      false);
                             });
    }
}

void give_item_to(MenuScreen& menu, PackMenu& pack, PartyMenu& party, int item, int member) {
    if (can_hold(menu.data(), item)) {
        // Here done closes only the pack; the party page that the caller passed in stays open.
        give({menu, party, item, member, [&menu, &pack] { menu.close(pack); }}, false);
    } else {
        menu.open<MenuMessage>(std::string(CANT_HOLD_TEXT));
    }
}

} // namespace tavrel
