/*
 * Gives an item from the pack to a party member, through a chain of messages and questions. Both
 * entry points put the facts into a Gift and hand it to give, which either finishes or opens the
 * next step; that step calls give again with a swap agreed to or a letter written. A letter takes
 * two rounds: the first checks and tells, the second gives. The Gift is copied into each callback,
 * since the function that opened the step has returned by the time the player answers.
 */
#include "game/world/menus/party/giving.h"

#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/growth/held_item.h"
#include "game/growth/stored_mon.h"
#include "game/save/save_data.h"
#include "game/world/hosts/bag.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/pack/item_menu.h"
#include "game/world/menus/pack/pack_texts.h"
#include "game/world/menus/party/party_menu.h"
#include "game/world/menus/talks/script_talk.h"
#include "game/world/rules/pack/inventory.h"
#include "game/world/rules/pack/pack_actions.h"

namespace tavrel {
namespace {

using namespace Gen2WorldPack;

// Reasons without words of their own go through unsaved_or, with a sentence that names the
// receiver and the raw reason.
std::string refusal_text(const std::string& reason, const std::string& name) {
    return reason == refusals::HOLDING_MAIL          ? "Please remove the\nMAIL first."
           : reason == refusals::CANNOT_HOLD_EGG     ? std::string(EGG_CANT_HOLD_TEXT)
           : reason == refusals::ITEM_CANNOT_BE_HELD ? std::string(CANT_HOLD_TEXT)
           : reason == refusals::BAG_FULL            ? std::string(STORAGE_FULL_TEXT)
           : reason == refusals::INSUFFICIENT_ITEM_QUANTITY
               ? "You have none of those."
               : unsaved_or(reason, name + " could not be given that (" + reason + ").");
}

/// Who gets what, over the pack.
struct Gift {
    // Copies of a Gift share these two references, so the screen and the pack have to outlive any
    // callback that is still waiting.
    MenuScreen& menu;
    PackMenu& pack;
    int item, member;
    bool pack_closes; ///< when the player has read of it; otherwise another item may follow
    // Empty until the player has written it. Its presence is how give knows the second round of a
    // letter.
    std::optional<Gen2SaveMail> letter{};

    // Looked up in the save at each call, so it shows the member as it is now. Needs a save and a
    // valid member index.
    const Gen2SaveMon& receiver() const {
        return menu.game().save->party[static_cast<std::size_t>(member)];
    }
    std::string name() const { return display_name(receiver(), menu.data()); }
    std::string item_name(int number) const { return menu.data().items().item(number).name; }

    void end() const {
        if (pack_closes) {
            pack.leave();
        } else {
            pack.reload();
        }
    }

    /// Tells of it. `held` is what the receiver gives back.
    void tell(int held, std::function<void()> then) const {
        // A held item of 0 means that nothing came back, and the shorter text without a swap is
        // used.
        menu.open<MenuMessage>(held > 0 ? swap_text(name(), item_name(held), item_name(item))
                                        : hold_text(name(), item_name(item)),
                               std::move(then));
    }
};

// Declared ahead because refuse and write_letter call it, and it calls them.
void give(const Gift& gift, bool swap);

// An occupied receiver is not the end: the player is asked, and a yes starts give again with swap
// set. Other reasons are told, and then the gift ends.
void refuse(const Gift& gift, const Gen2WorldBagHost::Given& refused) {
    if (refused.reason != refusals::ALREADY_HOLDING) {
        gift.menu.open<MenuMessage>(refusal_text(refused.reason, gift.name()),
                                    [gift] { gift.end(); });
        return;
    }
    gift.menu
        .open<MenuQuestion>(
            ask_swap_text(gift.name(), gift.item_name(refused.held)),
            [gift](bool yes) { yes ? give(gift, true) : gift.end(); }, LetterSpeed::PACK)
        .when_cancelled([gift] { gift.pack.reload(); });
}

/// The player has read that the letter will be held, and writes it now.
void write_letter(const Gift& gift, bool swap) {
    MenuScreen& menu = gift.menu;
    // Asked before the keyboard opens. Nothing has been given at this point, so ending here leaves
    // the item where it was.
    if (!NamingKeyboard(menu.data(), NamingKeyboard::Kind::MAIL).usable()) {
        menu.open<MenuMessage>("The mail keyboard is not in this cache.", [gift] { gift.end(); });
        return;
    }
    menu.open<NamingPart>(NamingRequest{.kind = NamingKeyboard::Kind::MAIL},
                          [gift, swap](const NamingPart::Entry& entry) {
                              const Gen2SaveData& save = *gift.menu.game().save;
                              // The captured gift is const inside the callback, so the letter goes
                              // into a copy.
                              Gift written = gift;
                              written.letter = Gen2SaveMail::compose(
                                  entry.codes, save.player_name, save.player_id,
                                  gift.receiver().species, gift.item);
                              // The letter is set now, so give passes over its first branch and
                              // does not ask for another one.
                              give(written, swap);
                          });
}

void give(const Gift& gift, bool swap) {
    const HostWorld host = gift.menu.host();
    // First round of a letter: give_check answers whether it would work, and the giving waits
    // until the text is written.
    if (Gen2HeldItem::is_mail(gift.item) && !gift.letter) {
        const auto allowed = Gen2WorldBagHost::give_check(host, gift.item, gift.member, swap);
        if (allowed) {
            gift.tell(allowed.held, [gift, swap] { write_letter(gift, swap); });
        } else {
            refuse(gift, allowed);
        }
        return;
    }
    const auto given =
        Gen2WorldBagHost::give_to_party(host, gift.item, gift.member, swap, gift.letter);
    // Can also happen in the second round; refuse then carries the written letter along, and a
    // swap agreed to there does not ask for it again.
    if (!given) {
        refuse(gift, given);
        return;
    }
    // Comes before the telling, so that the menus know of the change while the message stands.
    gift.menu.party_changed();
    if (gift.letter) {
        gift.end(); // it has been told of
    } else {
        gift.tell(given.held, [gift] { gift.end(); });
    }
}

} // namespace

// Without a save or a party there is nobody to choose, and the player stays in the pack. Otherwise
// the choice of a member leads to give.
void give_item_from(MenuScreen& menu, PackMenu& pack, int item) {
    if (!menu.game().save || menu.game().save->party.empty()) {
        menu.open<MenuMessage>(pack_text(menu, &PackWords::no_creatures));
        return;
    }
    PartyMenu::Ask ask{.prompt = "To which <MRLK>?", .for_pack = true};
    // Goes back to the menu of the item under the cursor. pack.item() is null on CANCEL, so the
    // cursor has to be on an item by then.
    ask.cancelled = [&menu, &pack] { open_item_menu(menu, pack, *pack.item()); };
    menu.open<PartyMenu>(std::move(ask), [&menu, &pack, item](PartyMenu& party, int member) {
        menu.close(party);
        if (can_hold(menu.data(), item)) {
            // The pack stays open and is reloaded afterwards. Swap begins as false, so an occupied
            // receiver brings up the question first.
            give({menu, pack, item, member, false}, false);
        } else {
            menu.open<MenuMessage>(std::string(CANT_HOLD_TEXT));
        }
    });
}

// An item that cannot be held is refused without closing the pack, so the player may pick another
// one.
void give_item_to(MenuScreen& menu, PackMenu& pack, int item, int member) {
    if (can_hold(menu.data(), item)) {
        give({menu, pack, item, member, true}, false);
    } else {
        menu.open<MenuMessage>(std::string(CANT_HOLD_TEXT));
    }
}

} // namespace tavrel
