/*
 * Changes items, money, coins and phone contacts for a script and tells the player about items.
 * Changes are staged as new totals or states and announced by events; the saved state is read but
 * not written. Where both the saved state and earlier changes of the run count, the staged entries
 * are laid over a copy of the saved ones. The texts are chained by steps, each started when the
 * text or sound before it is done.
 */
#include "game/world/script/deeds/belongings.h"

#include <algorithm>

#include "game/core/sound/gen2_sfx.h"
#include "game/core/text.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/data/world/facility_data.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/world/rules/pack/inventory.h"
#include "game/world/rules/pack/pack_rules.h"
#include "game/world/rules/phone_rules.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

// Shared by adding and removing. Success is CONTACT_GOT, which is 0, so here a script value of 0
// means that it worked, the reverse of change_item. The result is read before the event is moved
// away.
bool answer_contact(ScriptRun& run, events::PhoneContactChanged change) {
    run.value = change.result;
    run.emit(std::move(change));
    return run.value == CONTACT_GOT;
}

// Contacts count from 0, so the number of contacts is itself already out of range.
bool is_contact(ScriptRun& run, int contact) {
    if (contact >= 0 && contact < run.data.facilities().phone_contact_count()) {
        return true;
    }
    run.fail("invalid_phone_contact", {{"contact", contact}});
    return false;
}

} // namespace

std::string item_name(const ScriptRun& run, int item, std::string_view unnamed) {
    const std::string& name = run.data.items().item(item).name;
    return name.empty() ? std::string(unnamed) : name;
}

bool change_item(ScriptRun& run, int item, int difference) {
    // Remembered before anything can be refused, because the pocket texts and the special sound
    // name this item even when there was no room.
    if (item > 0) {
        run.last_item = item;
    }
    // Nothing is staged for no item or no difference. Giving then counts as done with 1, taking as
    // not possible with 0.
    if (item <= 0 || difference == 0) {
        run.value = difference >= 0;
        return run.value != 0;
    }
    const int held = run.item_quantity(item), quantity = std::abs(difference);
    events::ItemChangeRejected refusal{item, quantity, held, {}};
    if (difference > 0) {
        // The pack check needs the counts as this run has left them. Without the staged ones,
        // items given earlier in the same run would not take up room.
        Counts owned = run.state.values().items;
        for (const auto& change : run.staged.items) {
            owned.set(change.number, change.value);
        }
        const auto receipt = Gen2WorldPack::receive_check(run.data, owned, item, quantity);
        refusal.available = receipt.available;
        refusal.reason = receipt.reason;
    } else if (held + difference < 0) {
        refusal.reason = refusals::INSUFFICIENT_ITEM_QUANTITY;
    }
    // An empty reason means that the change is allowed.
    run.value = refusal.reason.empty();
    if (!refusal.reason.empty()) {
        run.emit(std::move(refusal));
        return false;
    }
    // Stages the new count, not the difference: taking 2 of 5 stages 3, while the event gives 2 as
    // the quantity and 3 as what is left.
    run.staged.items.set(item, held + difference);
    run.emit(events::ItemChanged{item, quantity, held + difference, difference > 0});
    return true;
}

void change_money(ScriptRun& run, int account, int difference) {
    // The event gives the amount asked for, even if the limit cut it short: taking 300 from 100
    // leaves 0 and still reports 300.
    const int balance = std::clamp(run.money(account) + difference, 0, ScriptRun::MAX_MONEY);
    run.staged.money.set(account, balance);
    run.emit(events::MoneyChanged{account, std::abs(difference), balance, difference >= 0});
}

void change_coins(ScriptRun& run, int difference) {
    const int balance = std::clamp(run.coins() + difference, 0, MAX_COINS);
    run.staged.coins = balance;
    run.emit(events::CoinsChanged{std::abs(difference), balance, difference >= 0});
}

bool add_phone_contact(ScriptRun& run, int contact) {
    if (!is_contact(run, contact)) {
        return false;
    }
    NumberList listed = run.state.values().phone_contacts;
    for (const auto& change : run.staged.phone_contacts) {
        listed.set(change.number, change.value);
    }
    // A contact that is already listed is not added again and gets the same answer as a full list.
    // The room depends on both the list and the contact.
    const bool added = !listed.contains(contact) &&
                       listed.size() < Gen2WorldPhone::phone_list_room(listed, contact);
    if (added) {
        run.staged.phone_contacts.set(contact, true);
    }
    return answer_contact(
        run, {.contact = contact, .added = added, .result = added ? CONTACT_GOT : CONTACTS_FULL});
}

bool remove_phone_contact(ScriptRun& run, int contact) {
    if (!is_contact(run, contact)) {
        return false;
    }
    const bool removed = run.has_phone_contact(contact);
    if (removed) {
        run.staged.phone_contacts.set(contact, false);
    }
    // Removing answers 0 if the contact was listed and 1 if it was not.
    return answer_contact(run, {.contact = contact, .removed = removed, .result = !removed});
}

void tell_pocket(ScriptRun& run, int item, ScriptRun::Step then) {
    const std::string pocket(Gen2WorldPack::source_pocket_name(run.data, item));
    run.say("<PLAYER> put the\n" + item_name(run, item) + " in" +
                std::string(Gen2TextStream::SCROLL_BREAK) + "the " + pocket + ".",
            std::move(then));
}

void tell_pocket_full(ScriptRun& run, int item) {
    run.say("The " + std::string(Gen2WorldPack::source_pocket_name(run.data, item)) + "\nis full…");
}

void play_receipt(ScriptRun& run, int item, int sound, ScriptRun::Step then) {
    // Keeps its own copy of the next step, since the sound ends after this method has returned.
    const auto tell = [item, then = std::move(then)](ScriptRun& r) { tell_pocket(r, item, then); };
    if (sound > 0) {
        run.play_sound(sound, tell);
    } else {
        run.play({.kind = requests::Sound::SPECIAL_SOUND, .item = item}, tell);
    }
}

void tell_received(ScriptRun& run, int item) {
    // Read now, because the script value could be another by the time the text is done.
    const bool accepted = run.value != 0;
    run.say("<PLAYER> received\n" + item_name(run, item) + ".", [item, accepted](ScriptRun& r) {
        accepted ? play_receipt(r, item, 0, {}) : tell_pocket_full(r, item);
    });
}

} // namespace tavrel
