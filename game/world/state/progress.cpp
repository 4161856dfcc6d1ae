/*
 * Answers questions about the journey from engine and event flags, and clears the flags and
 * counters that last only for a map, a ride or a day. Engine flag numbers mostly pass through
 * `engine_flag` with the edition first. The resets run inside `state.change` and gather in one
 * result whether anything differed, which is what they return.
 */
#include "game/world/state/progress.h"

#include "game/world/state/steps.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

constexpr int MAP_RELOAD_FLAGS = 8; ///< the first event flags
constexpr int LETTER_GROUPS = 4;

struct Run {
    int first, last;
};
// Both ends belong to a run, so 97 is cleared, while 98 to 100 and 159 lie in the gaps and survive
// a new day.
constexpr Run DAILY_ENGINE_FLAGS[] = {{80, 97}, {101, 158}, {160, 161}};

bool clear(NumberSet& flags, Run run, bool quenloe) {
    bool changed = false;
    for (int flag = run.first; flag <= run.last; ++flag) {
        // `|=` evaluates the call every time; a short-circuiting `||` would stop clearing after
        // the first flag that changed.
        changed |= flags.set(engine_flag(flag, quenloe), false);
    }
    return changed;
}

/// A break that is over begins anew at once.
bool step_break(WorldValues& values, Random& random) {
    const int before = values.jarrik_break_timer;
    const int left = std::max(before - 1, 0);
    // A timer of 5 becomes 4. A timer of 1 or 0 has nothing left and gets a fresh draw of 3 to 6,
    // so it does not rest at 0.
    values.jarrik_break_timer = left > 0 ? left : jarrik_break_countdown(random);
    return values.jarrik_break_timer != before;
}

} // namespace

int badge_mask(const Gen2WorldState& state, bool quenloe) {
    int mask = 0;
    for (int badge = 0; badge < BADGE_COUNT; ++badge) {
        // Badge n sets bit n: with only badges 0 and 2 won, the mask is 1 + 4 = 5.
        mask |= state.is_engine_flag_active(badge_flag(badge, quenloe)) << badge;
    }
    return mask;
}

int badge_count(const Gen2WorldState& state, bool quenloe) {
    // Counts the set bits, so a mask of 5 gives 2. The cast is needed because `std::popcount`
    // takes unsigned types only.
    return std::popcount(static_cast<unsigned>(badge_mask(state, quenloe)));
}

bool hall_of_fame(const Gen2WorldState& state) {
    return state.is_engine_flag_active(ENGINE_HALL_OF_FAME);
}

void set_hall_of_fame(Gen2WorldState& state, bool entered) {
    state.set_engine_flag(ENGINE_HALL_OF_FAME, entered);
}

bool has_beaten_tarsel(const Gen2WorldState& state) {
    // The stored value settles it alone; otherwise both flags are required.
    return state.values().beat_tarsel != 0 ||
           (hall_of_fame(state) && state.is_event_flag_active(EVENT_TARSEL_IN_MT_CORRITH));
}

int unlocked_glyvanes(const Gen2WorldState& state, bool quenloe) {
    int mask = 0;
    for (int group = 0; group < LETTER_GROUPS; ++group) {
        const int flag = engine_flag(ENGINE_UNLOCKED_GLYVANES_FIRST + group, quenloe);
        mask |= state.is_engine_flag_active(flag) << group;
    }
    return mask;
}

bool bargain_merchant_closed(const Gen2WorldState& state, bool quenloe) {
    return state.is_engine_flag_active(
        engine_flag(ENGINE_MERCADON_UNDERGROUND_MERCHANT_CLOSED, quenloe));
}

bool reached_mercadon(const Gen2WorldState& state, bool quenloe) {
    return state.is_engine_flag_active(engine_flag(ENGINE_REACHED_MERCADON, quenloe));
}

bool bug_contest_active(const Gen2WorldState& state, bool quenloe) {
    return state.is_engine_flag_active(engine_flag(ENGINE_BUG_CONTEST_TIMER, quenloe));
}

bool reset_map_reload_flags(Gen2WorldState& state) {
    return state.change([](WorldValues& values) {
        return clear(values.event_flags, {0, MAP_RELOAD_FLAGS - 1}, true);
    });
}

bool reset_bike_flags(Gen2WorldState& state, bool quenloe) {
    return state.change([&](WorldValues& values) {
        // Clears every flag numbered from the first name to the second, so renumbering either one
        // changes what is reset.
        return clear(values.engine_flags, {ENGINE_STRENGTH_ACTIVE, ENGINE_DOWNHILL}, quenloe);
    });
}

bool reset_daily_flags(Gen2WorldState& state, bool quenloe, Random* random, int days) {
    return state.change([&](WorldValues& values) {
        bool changed = false;
        // The wait needs at least one day to pass, while the flags below are cleared whatever
        // `days` is.
        if (values.bc_ball_wait && days > 0) {
            values.bc_ball_wait = 0;
            changed = true;
        }
        for (const Run run : DAILY_ENGINE_FLAGS) {
            changed |= clear(values.engine_flags, run, quenloe);
        }
        for (MapId& map : values.swarm_maps) {
            // `std::exchange` empties the entry and hands back the old one, so only a map that was
            // really set counts as a change.
            changed |= std::exchange(map, {}) != MapId{};
        }
        if (!quenloe) { // there they stay until another swarm comes
            changed |= std::exchange(values.fishing_swarm_species, 0) != 0;
        }
        if (values.lucky_number_days_left > 0) {
            // Stops at 0: with 2 days left and 5 gone by, the countdown ends at 0 instead of -3.
            values.lucky_number_days_left = std::max(values.lucky_number_days_left - days, 0);
            changed = true;
        }
        if (random) {
            // The break moves one step for each call, however large `days` is.
            changed |= step_break(values, *random);
        }
        return changed;
    });
}

} // namespace tavrel
