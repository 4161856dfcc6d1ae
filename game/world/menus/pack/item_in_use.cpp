/*
 * Holds what the uses of an item share: finding and naming the member, ending the use and wording
 * a refusal. A use ends by leaving the whole menu if it began with the registered item, and by
 * refreshing the pack otherwise.
 */
#include "game/world/menus/pack/item_in_use.h"

#include "game/data/game_data.h"
#include "game/growth/stored_mon.h"
#include "game/save/save_data.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/pack/item_menu.h"
#include "game/world/rules/pack/pack_actions.h"

namespace tavrel {

// Needs a loaded save and an index within the party; neither is checked.
const Gen2SaveMon& ItemInUse::member(int index) const {
    return menu.game().save->party[static_cast<std::size_t>(index)];
}

std::string ItemInUse::name_of(int index) const {
    return display_name(member(index), menu.data());
}

void ItemInUse::end() const {
    if (registered) {
        menu.leave();
    } else {
        pack.reload();
    }
}

void ItemInUse::say_and_end(const std::string& text) const {
    // Captures a copy, since the message is read after this call has returned.
    menu.open<MenuMessage>(text, [use = *this] { use.end(); });
}

std::string ItemInUse::refusal_text(const std::string& reason) const {
    const bool works_elsewhere =
        Gen2WorldPack::field_use_kind(menu.data(), item) == Gen2WorldPack::FIELD_CLOSE ||
        reason == "party_member_required"; // keys, which only doors and lifts ask for
    // Comes before the item's own reasons: a registered item refused with "item_has_no_effect"
    // gets the not_now words, and the same item used from the pack gets no_effect further down.
    if (!is_unsaved(reason) && (registered || works_elsewhere)) {
        return pack_text(menu, reason == "cannot_get_off"    ? &PackWords::cannot_get_off
                               : reason == "no_cycling_here" ? &PackWords::no_cycling
                                                             : &PackWords::not_now);
    }
    if (reason == "item_has_no_effect") {
        return pack_text(menu, &PackWords::no_effect);
    }
    return reason == "insufficient_item_quantity" ? "You have none of those."
           : reason == "repel_still_in_effect"    ? "The REPEL used\nearlier is still\nin effect."
           : reason == "used_on_egg"              ? "That can't be used\non an EGG."
                                     : unsaved_or(reason, "Can't use that here: " + reason);
}

} // namespace tavrel
