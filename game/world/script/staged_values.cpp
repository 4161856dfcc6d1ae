/*
 * Answers a script's questions about the world, taking a value the script has staged before the
 * one in the world state. Writes made here go to staged and leave the state untouched, so later
 * reads in the same run see them at once.
 */
#include "game/data/game_data.h"
#include "game/data/world/map_data.h"
#include "game/world/script/script_run.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"

/// How a script reads the world: through what it has changed itself.
namespace tavrel {

namespace {

/// What is staged under a number, else what the world says.
template <typename Value>
Value staged_or(const NumberMap<Value>& staged, int number, Value stored) {
    return staged.get(number, stored);
}

} // namespace

bool ScriptRun::event_flag(int flag) const {
    return staged_or(staged.event_flags, flag, state.is_event_flag_active(flag));
}

bool ScriptRun::engine_flag(int flag) const {
    return staged_or(staged.engine_flags, flag, state.is_engine_flag_active(flag));
}

int ScriptRun::item_quantity(int item) const {
    return staged_or(staged.items, item, state.item_quantity(item));
}

int ScriptRun::money(int account) const {
    return staged_or(staged.money, account, state.money(account));
}

int ScriptRun::coins() const {
    return staged.coins.value_or(state.coins());
}

int ScriptRun::script_memory(int address) const {
    return staged_or(staged.script_memory, address, state.script_memory(address));
}

bool ScriptRun::has_phone_contact(int contact) const {
    return staged_or(staged.phone_contacts, contact, state.has_phone_contact(contact));
}

bool ScriptRun::just_battled() const {
    return staged.just_battled.value_or(state.values().just_battled);
}

int ScriptRun::mom_savings_flags() const {
    return staged.mom_savings_flags.value_or(state.values().mom_savings_flags);
}

// A day set on the run itself wins over the request's clock; with neither it is day 0.
int ScriptRun::weekday() const {
    return day_of_week.value_or(request->clock ? request->clock->day : 0);
}

int ScriptRun::badge_count() const {
    int count = 0;
    for (int badge = 0; badge < BADGE_COUNT; ++badge) {
        // Asks through engine_flag, so a badge given earlier in this script counts already.
        count += engine_flag(badge_flag(badge, quenloe));
    }
    return count;
}

// Looks in the staged scenes, then in the stored ones. A map found in neither is in scene 0 if it
// has scene scripts, and otherwise, or if the map is unknown, gives 255.
int ScriptRun::map_scene(MapId map) const {
    constexpr int NO_SCENES = 255;
    if (const int* scene = staged.scenes.find(map)) {
        return *scene;
    }
    if (const int* scene = state.values().map_scenes.find(map)) {
        return *scene;
    }
    const Gen2WorldMap* stored = data.maps().world_map(map.group, map.number);
    return stored && !stored->scripts.scenes.empty() ? 0 : NO_SCENES;
}

void ScriptRun::write_memory(int address, int byte) {
    if (address <= 0) {
        return fail("invalid_script_memory_address", {{"address", address}});
    }
    // Only the low byte is kept: 300 becomes 44 and -1 becomes 255. The event carries the same
    // byte.
    staged.script_memory.set(address, byte & 0xFF);
    emit(events::ScriptMemoryChanged{address, byte & 0xFF});
}

// Staged even when there is no phone to tell.
void ScriptRun::arm_phone_call(int call) {
    if (phone) {
        phone->special_call_id = call;
    }
    staged.pending_special_phone_call = call;
}

void ScriptRun::face_player() {
    // A negative number means that nobody was talked to, and then nothing turns.
    if (last_talked >= 0) {
        emit(events::ObjectFacePlayer{last_talked});
    }
}

// Returns null after failing the run, so a caller has to test the result before using it.
const PartySummary* ScriptRun::party(Record details) {
    if (!request->party) {
        fail("missing_party_summary", std::move(details));
    }
    return request->party.get();
}

} // namespace tavrel
