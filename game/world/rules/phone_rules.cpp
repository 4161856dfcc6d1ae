/*
 * Decides whether a phone call comes about, with which contact and which script. Each resolver
 * runs its checks in order, and the first that fails gives the reason; what passes is put together
 * by call_with. Outgoing calls differ in that a dead line or a wrong hour can still lead to a
 * call, with the script for being out of reach. Game data and state are only read, and random
 * bytes come from the caller.
 */
#include "game/world/rules/phone_rules.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/facility_data.h"
#include "game/world/rules/world_clock.h"
#include "game/world/state/world_state.h"

namespace tavrel::Gen2WorldPhone {

namespace {

constexpr int PERMANENT_CONTACTS[] = {CONTACT_MOM, CONTACT_HOLLICK};
constexpr int ROLL_FAILS = 0x80; ///< a bit of the random byte: one call in two
constexpr Cell CLASS_NAME_AT{3, 1};

// The contact is null here, so callers must look at the result before they use it.
Call refusal(std::string reason) {
    return {Result::failure(std::move(reason)), nullptr, {}, {}};
}

Call call_with(const PhoneContact& contact, int number, BankedAddress script, std::string role) {
    // Keeps a pointer to the contact, not a copy, so the contact must outlive the Call.
    Call call{{}, &contact, script, {}};
    call.phone.contact_id = call.phone.caller_id = number;
    call.phone.role = std::move(role);
    return call;
}

/// The line is dead or nobody answers; the cartridge has a script for that.
Call out_of_area(const GameData& data, const PhoneContact& contact, int number,
                 std::string reason) {
    const auto script = data.facilities().phone().out_of_area_script;
    if (!script) {
        return refusal(std::move(reason));
    }
    Call call = call_with(contact, number, *script, "outgoing");
    // The call itself still succeeds, because its script has to run; the reason only tells why
    // nobody was reached. Without a script the same reason becomes a plain refusal.
    call.reason = std::move(reason);
    call.phone.out_of_area = true;
    return call;
}

} // namespace

int time_mask_for_hour(int hour) {
    // A mask with a single bit: time of day 2 gives 4.
    return 1 << Gen2WorldClock::time_of_day_at(hour);
}

bool map_has_phone_service(const Gen2WorldMap& map) {
    return map.phone_flag == 0;
}

Call resolve_incoming(const GameData& data, const Gen2WorldState& state, const Gen2WorldMap& map,
                      const IncomingCall& call) {
    if (!map_has_phone_service(map)) {
        return refusal("phone_service_unavailable");
    }
    // A roll of 0x80 or more in a byte fails, 0x7F and less goes on. A forced call skips the roll,
    // but not the checks for service and callers.
    if (!call.forced && (call.roll & ROLL_FAILS) != 0) {
        return refusal("incoming_roll_failed");
    }
    std::vector<int> callers = registered_contacts(data, state);
    // Drops contacts who do not call at this hour or who belong to the map the player is on. The
    // pointer can be dereferenced because registered_contacts leaves out numbers without a record.
    std::erase_if(callers, [&](int number) {
        const PhoneContact& contact = *data.facilities().phone_contact(number);
        return !time_mask_matches(contact.caller_time, call.hour) || contact.map == map.id();
    });
    // Must stay ahead of the choice below, which would otherwise divide by zero.
    if (callers.empty()) {
        return refusal("no_available_caller");
    }
    // Swaps the two halves of the byte and keeps the low five bits. A selection of 0x53 becomes
    // 0x35, of which 21 is left; with 4 callers that picks index 1. The 32 values do not always
    // divide evenly: among 3 callers the last gets 10 of them, the others 11.
    const int swapped = ((call.selection >> 4) | (call.selection << 4)) & 31;
    const int number = callers[swapped % callers.size()];
    const PhoneContact& contact = *data.facilities().phone_contact(number);
    return call_with(contact, number, contact.caller_script.value_or(BankedAddress{}), "incoming");
}

Call resolve_outgoing(const GameData& data, const Gen2WorldState& state, const Gen2WorldMap& map,
                      int number, int hour) {
    if (number < 0 || !state.has_phone_contact(number)) {
        return refusal("phone_number_not_registered");
    }
    const PhoneContact* contact = data.facilities().phone_contact(number);
    if (!contact) {
        return refusal("phone_contact_missing");
    }
    // From here on the contact is known, so failures go through out_of_area instead of a bare
    // refusal.
    if (!map_has_phone_service(map)) {
        return out_of_area(data, *contact, number, "phone_service_unavailable");
    }
    if (!time_mask_matches(contact->callee_time, hour)) {
        return out_of_area(data, *contact, number, "caller_unavailable_at_this_time");
    }
    // Comes after the check of the hour, so a contact on the same map who is not available now is
    // still out of reach.
    if (contact->map == map.id()) {
        const auto script = data.facilities().phone().just_talk_script;
        if (!script) {
            return refusal("same_map_phone_script_unavailable");
        }
        Call call = call_with(*contact, number, *script, "outgoing");
        call.phone.same_map = true;
        return call;
    }
    return call_with(*contact, number, contact->callee_script.value_or(BankedAddress{}),
                     "outgoing");
}

Call resolve_caller(const GameData& data, int number) {
    const PhoneContact* contact = data.facilities().phone_contact(number);
    if (!contact) {
        return refusal("phone_contact_missing");
    }
    const auto& script = contact->caller_script;
    // A missing script is a refusal here, whereas resolve_incoming goes on with a default address.
    return script ? call_with(*contact, number, *script, "caller")
                  : refusal("phone_caller_script_missing");
}

Call resolve_special(const GameData& data, const Gen2WorldMap& map, int number) {
    using Condition = SpecialPhoneCall::Condition;
    // Special calls count from 1 but their table from 0; special_call_id below keeps the number as
    // it was given.
    const SpecialPhoneCall* special = data.facilities().special_phone_call(number - 1);
    if (!special) {
        return refusal("special_phone_call_missing");
    }
    if (special->condition == Condition::UNKNOWN) {
        return refusal("unknown_special_call_condition");
    }
    // Only OUTSIDE is tested against the map; a condition other than this and UNKNOWN passes
    // without a check.
    if (special->condition == Condition::OUTSIDE && !map.is_outside()) {
        return refusal("special_call_requires_outside");
    }
    const PhoneContact* contact = data.facilities().phone_contact(special->contact);
    if (!contact || !special->script) {
        return refusal("special_phone_call_data_missing");
    }
    Call call = call_with(*contact, special->contact, *special->script, "special");
    call.phone.special_call_id = number;
    return call;
}

std::vector<int> registered_contacts(const GameData& data, const Gen2WorldState& state) {
    std::vector<int> contacts;
    // Keeps the order of the stored list, on which the choice in resolve_incoming depends.
    std::ranges::copy_if(
        state.values().phone_contacts, std::back_inserter(contacts),
        [&](int number) { return data.facilities().phone_contact(number) != nullptr; });
    return contacts;
}

int phone_list_room(const NumberList& registered, int contact) {
    // The limit for the whole list, not the free places. Each permanent contact not yet registered
    // keeps one place back, except from itself. With neither registered, an ordinary contact finds
    // the capacity less 2, and CONTACT_MOM the capacity less 1.
    return WorldValues::PHONE_CONTACT_CAPACITY -
           static_cast<int>(std::ranges::count_if(PERMANENT_CONTACTS, [&](int permanent) {
               return permanent != contact && !registered.contains(permanent);
           }));
}

CallerName caller_name(const GameData& data, const PhoneContact& contact) {
    // Class 0 marks a contact who is no trainer and goes by the label alone.
    if (contact.trainer_class == 0) {
        return {contact.label, {}};
    }
    const auto party =
        data.trainers().trainer_party(contact.trainer_class, contact.trainer_number - 1);
    return {party ? party->name : "", data.trainers().trainer_class(contact.trainer_class).name};
}

std::vector<NameRow> caller_name_rows(const GameData& data, const PhoneContact& contact) {
    const CallerName caller = caller_name(data, contact);
    if (contact.trainer_class != 0) {
        // A trainer takes two rows: the name with a colon at the left edge, and the class below
        // it, indented by 3.
        return {{{0, 0}, caller.name + ":"}, {CLASS_NAME_AT, caller.trainer_class}};
    }
    std::vector<NameRow> rows;
    for (const std::string& line : split_text(caller.name, '\n')) {
        // The size before the insertion is the row of the new line, so the parts of the label lie
        // one below the other from row 0.
        rows.push_back({{0, static_cast<int>(rows.size())}, line});
    }
    return rows;
}

} // namespace tavrel::Gen2WorldPhone
