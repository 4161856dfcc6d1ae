#pragma once

#include "game/world/script/script_run.h"

/// What scripts give and take. Everything is staged; a refusal is an answer in the script value and
/// never fails the run.
namespace tavrel {

/// Gives or takes items; whether that was possible.
bool change_item(ScriptRun& run, int item, int difference);

/// Money and coins stop at their limits.
void change_money(ScriptRun& run, int account, int difference);
void change_coins(ScriptRun& run, int difference);

/// Answers to the question for a phone number.
enum PhoneAnswer : int { CONTACT_GOT, CONTACTS_FULL, CONTACT_REFUSED };

/// Whether the number is now in the list, or gone. A contact that does not exist fails the run.
bool add_phone_contact(ScriptRun& run, int contact);
bool remove_phone_contact(ScriptRun& run, int contact);

/// 0, 1 or 2 for less, as much or more than what is asked for.
inline int compare_amounts(int held, int asked) {
    return held < asked ? 0 : held == asked ? 1 : 2;
}

/// As texts call it.
std::string item_name(const ScriptRun& run, int item, std::string_view unnamed = "ITEM");

// Texts that tell of items. Each goes on with the script unless told otherwise.

/// "received ...", then the jingle and the pocket it went to, or that there is no room: by the
/// script value.
void tell_received(ScriptRun& run, int item);

/// The item's jingle, or a given sound, and the pocket it went to.
void play_receipt(ScriptRun& run, int item, int sound, ScriptRun::Step then);
void tell_pocket(ScriptRun& run, int item, ScriptRun::Step then = {});
void tell_pocket_full(ScriptRun& run, int item);

} // namespace tavrel
