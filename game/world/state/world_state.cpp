#include "game/world/state/world_state.h"

#include "game/world/state/engine_flags.h"

namespace tavrel {

namespace {

/// Null for a flag that stands among the others.
const ByteFlag* byte_of(const StateHabits& habits, int flag) {
    return habits.engine_flags_share_bytes ? byte_flag_of(flag) : nullptr;
}

} // namespace

Gen2WorldState::Commit Gen2WorldState::apply_changes(const ChangeSet& changes) {
    WorldValues next = values_;
    if (Result merged = merge_changes(next, changes, *habits); !merged) {
        return {std::move(merged)};
    }
    return {Result{}, change([&](WorldValues& values) {
                const bool different = next != values;
                values = std::move(next);
                return different;
            })};
}

void Gen2WorldState::restore(const Gen2WorldState& earlier) {
    values_ = earlier.values_;
    passing.owed_step_happiness = passing.owed_egg_steps = passing.owed_day_care_steps = 0;
    changed();
}

void Gen2WorldState::set_event_flag(int flag, bool active) {
    if (flag >= 0) {
        change([&](WorldValues& values) { return values.event_flags.set(flag, active); });
    }
}

bool Gen2WorldState::is_engine_flag_active(int flag) const {
    if (flag == ENGINE_VELLDEX && habits->velldex_event >= 0) {
        return is_event_flag_active(habits->velldex_event);
    }
    const ByteFlag* byte = byte_of(*habits, flag);
    return byte ? byte->read(values_) : values_.engine_flags.contains(flag);
}

void Gen2WorldState::set_engine_flag(int flag, bool active) {
    if (flag == ENGINE_VELLDEX && habits->velldex_event >= 0) {
        set_event_flag(habits->velldex_event, active);
        return;
    }
    if (flag < 0 || is_engine_flag_active(flag) == active) {
        return;
    }
    change([&](WorldValues& values) {
        const ByteFlag* byte = byte_of(*habits, flag);
        byte ? byte->write(values, active) : void(values.engine_flags.set(flag, active));
        return true;
    });
}

} // namespace tavrel
