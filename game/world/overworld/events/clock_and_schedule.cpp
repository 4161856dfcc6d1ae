/*
 * Sets the world's clock with the effects of the days that pass, and handles the offer of the BC
 * ball. Passed days are added up in vellrus_days until take_vellrus_days fetches them.
 */
#include "game/world/overworld/events/clock_and_schedule.h"

#include <utility>

#include "game/core/wrapped.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/world/overworld/events/event_habits.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/world_clock.h"
#include "game/world/state/progress.h"
#include "game/world/state/world_state.h"

namespace tavrel {

void set_world_clock(Overworld& world, const WorldTime& time) {
    using Clock = Gen2WorldClock;
    const WorldTime before = world.time;
    const int day = wrapped(time.day, Clock::DAYS_PER_WEEK);
    // Without a day count, the weekday only moves forward: from day 5 to day 1 is 3 days, and the
    // same weekday is 0.
    const int count = time.cur_day >= 0
                          ? time.cur_day
                          : before.cur_day + wrapped(day - before.day, Clock::DAYS_PER_WEEK);
    world.time = {day, wrapped(time.hour, Clock::HOURS_PER_DAY),
                  wrapped(time.minute, Clock::MINUTES_PER_HOUR),
                  wrapped(count, Clock::CUR_DAY_WRAP)};
    // The difference is wrapped as well, so a count 2 lower than before is taken as CUR_DAY_WRAP -
    // 2 days passed, not as a step back.
    const int passed = wrapped(count - before.cur_day, Clock::CUR_DAY_WRAP);
    if (passed > 0) {
        reset_daily_flags(*world.state, world.quenloe, world.random.schedule, passed);
        world.vellrus_days += passed;
    }
}

int take_vellrus_days(Overworld& world) {
    // Leaves 0 behind, so the same days are not told twice.
    return std::exchange(world.vellrus_days, 0);
}

std::string offer_bc_ball(Overworld& world) {
    Gen2WorldState& state = *world.state;
    if (!world.events.bc_ball_is_given) {
        return "no_bc_ball_event";
    }
    const bool errand = world.events.bc_ball_takes_an_errand;
    // Only a disabled errand is opened; one already under way keeps its stage.
    if (errand && state.values().bc_ball_stage == BC_BALL_DISABLED) {
        ChangeSet changes;
        changes.bc_ball_stage = BC_BALL_OFFERED;
        return state.apply_changes(changes).reason;
    }
    state.change([&](WorldValues& values) {
        if (!errand) {
            values.battle_tower.bc_ball_flag = Gen2BattleTower::BC_BALL_AVAILABLE;
        }
        return true;
    });
    return {};
}

void follow_bc_ball_errand(const GameData& data, const Gen2WorldState& state) {
    // Both must hold, so data without the errand gets false at any stage.
    data.items().set_bc_ball_event(EventHabits::of(data).bc_ball_takes_an_errand &&
                                   state.values().bc_ball_stage != BC_BALL_DISABLED);
}

} // namespace tavrel
