/*
 * Lets the phone ring for calls to the player and runs a call's script once the ringing is over.
 * The phone rules resolve a caller into a Call, and ring() turns an accepted one into a ring and a
 * waiting ScriptRequest in world.phone. advance_phone_ring_frame moves the ring on and then runs
 * that request, or answers the script that waits if there is none. Calls that the player makes
 * have no ring and run at once. While world.phone.ring is set, new calls leave it and its request
 * alone; only ring_for_script replaces both.
 */
#include "game/world/overworld/events/phone_calls.h"

#include <algorithm>
#include <utility>

#include "game/core/random.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/screens/household_data.h"
#include "game/world/overworld/encounters/bug_contest.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/overworld.h"
#include "game/world/phone/mom_purchases.h"
#include "game/world/phone/phone_ring.h"
#include "game/world/rules/field/collision.h"
#include "game/world/rules/pack/pack_rules.h"
#include "game/world/rules/phone_rules.h"
#include "game/world/script/script_result.h"
#include "game/world/state/steps.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

using namespace Gen2WorldPhone;

// The lead that a special call gives its ring; ring() takes 0 for the others.
constexpr int SPECIAL_LEAD_FRAMES = 30;

/// Doors, stairs and caves: nobody phones somebody who stands in the way.
bool standing_on_phone_entrance(const Overworld& world) {
    using namespace Gen2WorldCollision;
    constexpr int ENTRANCES[] = {COLL_DOOR, COLL_DOOR_79, COLL_STAIRCASE, COLL_CAVE};
    return std::ranges::find(ENTRANCES, collision_code_at(world, world.player.cell)) !=
           std::end(ENTRANCES);
}

// The map is the one where the call is placed, so a request that waits for the ring still names
// the map on which the ringing began.
ScriptRequest call_request(const Overworld& world, ScriptKind kind, const Call& call) {
    ScriptRequest request;
    request.kind = kind;
    request.map = world.map->id();
    request.bank = call.script.bank;
    request.script = call.script.address;
    request.phone = call.phone;
    request.special_phone_call = call.phone.special_call_id;
    request.reset_receive_timer = is_received_call(kind);
    return request;
}

// A call that was refused still counts as attempted and passes its reason on. An accepted one
// replaces ring and request without looking, so callers test world.phone.ring first.
PhoneAttempt ring(Overworld& world, ScriptKind kind, const Call& call, int lead = 0) {
    if (!call.ok) {
        return {Result::failure(call.reason), true};
    }
    world.phone.ring = std::make_unique<Gen2WorldPhoneRing>(lead);
    world.phone.request = std::make_unique<ScriptRequest>(call_request(world, kind, call));
    return {Result::success(), true};
}

/// What mom bought is hers to give: a decoration, or an item in the PC. False if there is no room.
bool deliver(Overworld& world, const MomPurchase& purchase) {
    Gen2WorldState& state = *world.state;
    if (purchase.doll) {
        state.set_event_flag(
            small_int_of(world.data.household().decoration(purchase.item), "flag", -1));
        return true;
    }
    const int held = state.pc_item_quantity(purchase.item);
    // Only a new kind of item needs a free place. One that the PC already holds just grows its
    // stack, even when every place is taken.
    if (held == 0 && state.values().pc_items.size() >= WorldValues::PC_ITEM_CAPACITY) {
        return false;
    }
    ChangeSet changes;
    changes.pc_items.set(purchase.item, std::min(held + 1, Gen2WorldPack::MAX_ITEM_STACK));
    return state.apply_changes(changes).ok;
}

} // namespace

bool phone_ring_active(const Overworld& world) {
    // Asks more than whether a ring exists: one that has finished but is not yet cleared no longer
    // counts.
    return world.phone.ring && !world.phone.ring->is_finished();
}

ScriptResults advance_phone_ring_frame(Overworld& world) {
    PhoneState& phone = world.phone;
    if (!phone.ring) {
        return {};
    }
    phone.ring->advance_frame();
    if (!phone.ring->is_finished()) {
        return {};
    }
    // The ring is cleared before anything runs; clearing it afterwards would throw away a ring
    // that the script itself had started.
    phone.ring.reset();
    if (!phone.request) {
        // No request means that ring_for_script began the ringing, so the waiting script gets its
        // answer, 1, and goes on.
        return complete_runtime_request(world, RuntimeAnswer::of(1));
    }
    // Takes the request out of the state before it runs, so that it runs once and cannot be
    // mistaken for the next call's.
    ScriptRequest request = std::move(*std::exchange(phone.request, nullptr));
    return run_script(world, std::move(request));
}

void ring_for_script(Overworld& world) {
    world.phone.ring = std::make_unique<Gen2WorldPhoneRing>();
    // A null request marks the ring as the script's own; one left here would run in place of the
    // answer.
    world.phone.request.reset();
}

PhoneAttempt try_receive_phone_call(Overworld& world, Random* random, bool force) {
    if (world.phone.ring) {
        return {Result::success(), true};
    }
    // These conditions hold for forced calls too: force is only handed on to resolve_incoming.
    if (bug_contest_active(world) || !phone_receive_ready(*world.state) ||
        standing_on_phone_entrance(world)) {
        return {Result::failure("receive_timer_not_ready"), false};
    }
    IncomingCall call{.hour = world.time.hour, .forced = force};
    // Both bytes are drawn before anybody is looked for, roll first, so the number of draws does
    // not depend on who phones. Without a Random both are 0.
    call.roll = random ? random->byte() : 0;
    call.selection = random ? random->byte() : 0;
    consume_phone_receive_timer(*world.state); // also by calls that nobody makes
    return ring(world, ScriptKind::PHONE_INCOMING,
                resolve_incoming(world.data, *world.state, *world.map, call));
}

bool special_phone_call_ready(const Overworld& world) {
    const int call = world.state->values().pending_special_phone_call;
    return call > 0 && resolve_special(world.data, *world.map, call).ok;
}

PhoneAttempt try_special_phone_call(Overworld& world) {
    const int number = world.state->values().pending_special_phone_call;
    if (number <= 0) {
        return {Result::failure("no_special_phone_call"), false};
    }
    const Call call = resolve_special(world.data, *world.map, number);
    // Returns here and not through ring(), which would report a call that cannot be placed as
    // attempted.
    if (!call.ok) {
        return {Result::failure(call.reason), false};
    }
    return world.phone.ring ? PhoneAttempt{Result::success(), true}
                            : ring(world, ScriptKind::PHONE_SPECIAL, call, SPECIAL_LEAD_FRAMES);
}

PhoneAttempt request_caller_phone_call(Overworld& world, int contact,
                                       std::optional<BankedAddress> script) {
    if (world.phone.ring) {
        return {Result::success(), true};
    }
    Call call = resolve_caller(world.data, contact);
    // Without a replacement the script that belongs to the contact stays.
    call.script = script.value_or(call.script);
    return ring(world, ScriptKind::PHONE_INCOMING, call);
}

// Unlike calls that come in, a ring under way is a failure here, since the player's call would not
// be made.
OutgoingCall request_outgoing_phone_call(Overworld& world, int contact) {
    if (world.phone.ring) {
        return {Result::failure("phone_ring_active"), {}};
    }
    const Call call =
        resolve_outgoing(world.data, *world.state, *world.map, contact, world.time.hour);
    if (!call.ok) {
        return {Result::failure(call.reason), {}};
    }
    return {Result::success(),
            run_script(world, call_request(world, ScriptKind::PHONE_OUTGOING, call))};
}

MomsPurchase let_mom_buy(Overworld& world, std::uint32_t random_row) {
    Gen2WorldState& state = *world.state;
    const MomPurchase purchase = mom_purchase_rule(world.data, state, *world.map, random_row);
    if (!purchase.ok) {
        // The balance is stored even when she buys nothing, as the rule may have moved it.
        state.set(&WorldValues::mom_item_trigger_balance, purchase.trigger_balance);
        return {Result::failure(purchase.reason)};
    }
    // Delivery comes before payment: with a full PC neither the savings nor her place in the list
    // of purchases changes.
    if (!deliver(world, purchase)) {
        return {Result::failure("pc_full")};
    }
    state.change([&](WorldValues& values) {
        constexpr int SAVINGS = WorldValues::MOMS_MONEY;
        // Savings never fall below 0: 500 less a cost of 300 leaves 200, but 100 less 300 leaves
        // 0.
        values.money.set(SAVINGS, std::max(values.money.of(SAVINGS) - purchase.cost, 0));
        values.mom_item_index = purchase.next_index;
        values.mom_item_set = purchase.set;
        values.mom_item_trigger_balance = purchase.trigger_balance;
        return true;
    });
    const Record& script = world.data.household().mom_phone_script(purchase.doll);
    // The outcome of the call is not looked at; the purchase stands whether or not the phone rings
    // for it.
    request_caller_phone_call(world, CONTACT_MOM,
                              script.empty()
                                  ? std::nullopt
                                  : std::optional(BankedAddress{small_int_of(script, "bank"),
                                                                small_int_of(script, "address")}));
    return {{}, purchase.doll, purchase.item, purchase.cost};
}

} // namespace tavrel
