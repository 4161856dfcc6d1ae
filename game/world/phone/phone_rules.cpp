/*
 * Decides who is on the line and which script runs, for incoming, outgoing, direct and special
 * calls. Each resolver tests its conditions in order and returns at the first that fails, so the
 * order settles which reason is reported. Successful paths end in call_with, which ties a
 * contact's row to a script and a role. The same contact rows give the lines for the caller's box.
 */
#include "game/world/phone/phone_rules.h"

#include <algorithm>

#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/service_data.h"
#include "game/world/overworld/world_clock.h"
#include "game/world/state/world_state.h"

namespace tavrel::Gen2WorldPhone {

namespace {

constexpr int PERMANENT_CONTACTS[] = {CONTACT_MOM, CONTACT_HOLLICK};
constexpr int ROLL_FAILS = 0x80; ///< a bit of the random byte: one call in two
constexpr Cell CLASS_NAME_AT{3, 1};

Call refusal(std::string reason) {
    return {Result::failure(std::move(reason)), nullptr, {}, {}};
}

std::optional<BankedAddress> script_of(const Record& row, std::string_view key) {
    const Record& script = record_of(row, key);
    if (script.empty()) {
        return {};
    }
    return BankedAddress{small_int_of(script, "bank"), small_int_of(script, "address")};
}

// The call points to the contact's row and does not copy it, so the row must outlive the call.
Call call_with(const Record& contact, int number, BankedAddress script, std::string role) {
    Call call{{}, &contact, script, {}};
    call.phone.contact_id = call.phone.caller_id = number;
    call.phone.role = std::move(role);
    return call;
}

/// The contact's row, or null.
const Record* contact_row(const GameData& data, int number) {
    const Record& row = data.services().world_phone_contact(number);
    return row.empty() ? nullptr : &row;
}

bool lives_on(const Record& contact, const Gen2WorldMap& map) {
    // Missing numbers read as -1, so that a row without a home is not taken for group 0, map 0.
    return MapId{small_int_of(contact, "map_group", -1), small_int_of(contact, "map_number", -1)} ==
           map.id();
}

/// The line is dead or nobody answers; the cartridge has a script for that.
Call out_of_area(const GameData& data, const Record& contact, int number, std::string reason) {
    const auto script = data.services().world_phone_script("out_of_area");
    if (!script) {
        return refusal(std::move(reason));
    }
    Call call = call_with(contact, number, *script, "outgoing");
    // The reason is kept although there is a script to run, so the caller can still tell why
    // nobody answered. Only without that script does this become a refusal.
    call.reason = std::move(reason);
    call.phone.out_of_area = true;
    return call;
}

} // namespace

int time_mask_for_hour(int hour) {
    // One bit for each time of day: period 2 gives 4, to be compared with a contact's mask.
    return 1 << Gen2WorldClock::time_of_day_at(hour);
}

bool map_has_phone_service(const Gen2WorldMap& map) {
    // The flag is inverted: 0 means that the phone works here.
    return map.phone_flag == 0;
}

Call resolve_incoming(const GameData& data, const Gen2WorldState& state, const Gen2WorldMap& map,
                      const IncomingCall& call) {
    if (!map_has_phone_service(map)) {
        return refusal("phone_service_unavailable");
    }
    // A forced call skips only this roll; phone service and a free caller are still required. A
    // roll of 0x7F passes, 0x80 fails.
    if (!call.forced && (call.roll & ROLL_FAILS) != 0) {
        return refusal("incoming_roll_failed");
    }
    std::vector<int> callers = registered_contacts(data, state);
    // Drops contacts who do not call at this hour and those whose home is the map the player is
    // on.
    std::erase_if(callers, [&](int number) {
        const Record& contact = data.services().world_phone_contact(number);
        return !time_mask_matches(small_int_of(contact, "caller_time"), call.hour) ||
               lives_on(contact, map);
    });
    if (callers.empty()) {
        return refusal("no_available_caller");
    }
    // Swaps the two halves of the byte and keeps five bits: 0x21 becomes 0x12, or 18, and with
    // five callers 18 % 5 = 3 picks the fourth. The mask also keeps the index from being negative.
    const int swapped = ((call.selection >> 4) | (call.selection << 4)) & 31;
    const int number = callers[swapped % callers.size()];
    const Record& contact = data.services().world_phone_contact(number);
    // A missing script does not stop the call here; it goes on with a default address.
    // resolve_caller refuses instead.
    return call_with(contact, number, script_of(contact, "caller_script").value_or(BankedAddress{}),
                     "incoming");
}

Call resolve_outgoing(const GameData& data, const Gen2WorldState& state, const Gen2WorldMap& map,
                      int number, int hour) {
    // The negative test comes first, so such a number never reaches the lookup.
    if (number < 0 || !state.has_phone_contact(number)) {
        return refusal("phone_number_not_registered");
    }
    const Record* contact = contact_row(data, number);
    if (!contact) {
        return refusal("phone_contact_missing");
    }
    if (!map_has_phone_service(map)) {
        return out_of_area(data, *contact, number, "phone_service_unavailable");
    }
    // Comes before the test for the same map: a contact who is unavailable at this hour gives the
    // out-of-area call even when the player stands on their map.
    if (!time_mask_matches(small_int_of(*contact, "callee_time"), hour)) {
        return out_of_area(data, *contact, number, "caller_unavailable_at_this_time");
    }
    if (lives_on(*contact, map)) {
        const auto script = data.services().world_phone_script("just_talk");
        if (!script) {
            return refusal("same_map_phone_script_unavailable");
        }
        Call call = call_with(*contact, number, *script, "outgoing");
        call.phone.same_map = true;
        return call;
    }
    return call_with(*contact, number,
                     script_of(*contact, "callee_script").value_or(BankedAddress{}), "outgoing");
}

// Tests neither service, hour nor whether the number is registered; only the row and its script
// must exist.
Call resolve_caller(const GameData& data, int number) {
    const Record* contact = contact_row(data, number);
    if (!contact) {
        return refusal("phone_contact_missing");
    }
    const auto script = script_of(*contact, "caller_script");
    return script ? call_with(*contact, number, *script, "caller")
                  : refusal("phone_caller_script_missing");
}

Call resolve_special(const GameData& data, const Gen2WorldMap& map, int number) {
    // Special calls are numbered from 1, the rows from 0: call 3 reads row 2.
    const Record& row = data.services().world_special_phone_call(number - 1);
    if (row.empty()) {
        return refusal("special_phone_call_missing");
    }
    // A row that names no condition reads as unknown and is refused, so a call is not placed by
    // default.
    const std::string condition = text_of(row, "condition_kind", "unknown");
    if (condition == "unknown") {
        return refusal("unknown_special_call_condition");
    }
    if (condition == "outside" && !map.is_outside()) {
        return refusal("special_call_requires_outside");
    }
    if (condition != "outside" && condition != "anywhere") {
        return refusal("unsupported_special_call_condition");
    }
    const int caller = small_int_of(row, "contact", -1);
    const Record* contact = contact_row(data, caller);
    const auto script = script_of(row, "script");
    if (!contact || !script) {
        return refusal("special_phone_call_data_missing");
    }
    Call call = call_with(*contact, caller, *script, "special");
    call.phone.special_call_id = number;
    return call;
}

std::vector<int> registered_contacts(const GameData& data, const Gen2WorldState& state) {
    std::vector<int> contacts;
    // Keeps the stored order, which the incoming selection indexes, and leaves out numbers that
    // have no row in the game data.
    std::ranges::copy_if(state.values().phone_contacts, std::back_inserter(contacts),
                         [&](int number) { return contact_row(data, number) != nullptr; });
    return contacts;
}

int phone_list_room(const NumberList& registered, int contact) {
    // Holds a place free for each permanent contact not yet registered, except the one being
    // added. With neither registered, an ordinary contact finds the capacity less 2, and mom the
    // capacity less 1.
    return WorldValues::PHONE_CONTACT_CAPACITY -
           static_cast<int>(std::ranges::count_if(PERMANENT_CONTACTS, [&](int permanent) {
               return permanent != contact && !registered.contains(permanent);
           }));
}

std::vector<NameRow> caller_name_rows(const GameData& data, const Record& contact) {
    const int trainer_class = small_int_of(contact, "trainer_class");
    if (trainer_class == 0) {
        std::vector<NameRow> rows;
        const std::string label = text_of(contact, "caller_label");
        // Splits the label at line breaks, one row each: "AB\nC" gives "AB" at row 0 and "C" at
        // row 1. The <= lets an empty label still give one empty row, and the step past the end
        // stops the loop.
        for (std::size_t start = 0; start <= label.size();) {
            const std::size_t end = std::min(label.find('\n', start), label.size());
            rows.push_back({{0, static_cast<int>(rows.size())}, label.substr(start, end - start)});
            start = end + 1;
        }
        return rows;
    }
    // Trainer numbers count from 1, the parties from 0. If the party is missing, the name line is
    // only a colon.
    const auto party =
        data.trainers().trainer_party(trainer_class, small_int_of(contact, "trainer_number") - 1);
    return {{{0, 0}, (party ? party->name : "") + ":"},
            {CLASS_NAME_AT, data.trainers().trainer_class(trainer_class).name}};
}

} // namespace tavrel::Gen2WorldPhone
