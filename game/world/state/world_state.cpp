#include "game/world/state/world_state.h"

#include "game/world/state/engine_flags.h"

namespace tavrel {

namespace {

constexpr int GEN1_EVENT_GOT_VELLDEX = 37; ///< stands in for the second generation's engine flag

} // namespace

Gen2WorldState::Commit Gen2WorldState::apply_changes(const ChangeSet& changes) {
    WorldValues next = values_;
    if (Result merged = merge_changes(next, changes, gen1); !merged) {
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
    if (gen1) {
        return flag == ENGINE_VELLDEX ? is_event_flag_active(GEN1_EVENT_GOT_VELLDEX)
                                      : values_.engine_flags.contains(flag);
    }
    const ByteFlag* byte = byte_flag_of(flag);
    return byte ? byte->read(values_) : values_.engine_flags.contains(flag);
}

void Gen2WorldState::set_engine_flag(int flag, bool active) {
    if (gen1 && flag == ENGINE_VELLDEX) {
        set_event_flag(GEN1_EVENT_GOT_VELLDEX, active);
        return;
    }
    if (flag < 0 || is_engine_flag_active(flag) == active) {
        return;
    }
    change([&](WorldValues& values) {
        const ByteFlag* byte = gen1 ? nullptr : byte_flag_of(flag);
        byte ? byte->write(values, active) : void(values.engine_flags.set(flag, active));
        return true;
    });
}

} // namespace tavrel
