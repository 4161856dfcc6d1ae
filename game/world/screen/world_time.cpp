#include "game/world/screen/world_time.h"

#include <algorithm>
#include <vector>

#include "game/core/clock.h"
#include "game/data/game_data.h"
#include "game/save/save_data.h"
#include "game/world/overworld/events/clock_and_schedule.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/rules/creatures/party_steps.h"
#include "game/world/screen/map/map_view.h"
#include "game/world/screen/scripts/script_habits.h"
#include "game/world/screen/world_stage.h"
#include "game/world/state/steps.h"

namespace tavrel {
namespace {

void follow_time_of_day(WorldStage& stage) {
    Overworld& world = stage.world;
    const int hour = stage.clock.time().hour, now = stage.clock.time_of_day();
    const int before = world.object_time_of_day;
    if (hour == world.object_hour && now == before) {
        return;
    }
    // Whoever would come where the player stands stays away until the map is entered again.
    for (Gen2WorldObject& object : world.objects) {
        const bool comes =
            object.visible_at(hour, now) && !object.visible_at(world.object_hour, before);
        object.deleted |= comes && object.occupies(world.player.cell);
    }
    set_object_time(world, hour, now);
    stage.redraw = true;
    if (now != before) {
        show_current_map(stage);
    }
}

/// Whole seconds of the host since the last look. After a very long sleep only the hour and the
/// weekday matter, so that weeks are left out.
double host_seconds(WorldStage& stage) {
    constexpr std::int64_t WEEK = 7 * 24 * 3600;
    const std::int64_t now = stage.services.clock.unix_seconds();
    const std::int64_t passed = now - stage.clock_read;
    stage.clock_read = now;
    return static_cast<double>(passed > 2 * WEEK ? WEEK + passed % WEEK
                                                 : std::max<std::int64_t>(passed, 0));
}

/// Minute by minute, and what waited first. A new day waits until nobody talks: what is given today
/// must not count for tomorrow.
void set_the_worlds_clock(WorldStage& stage, const std::vector<WorldTime>& minutes) {
    Overworld& world = stage.world;
    const bool new_day = stage.clock.time().cur_day != world.time.cur_day;
    if (new_day && script_busy(world)) {
        return;
    }
    for (const WorldTime& time : minutes) {
        set_world_clock(world, time);
    }
    if (new_day && minutes.empty()) {
        set_world_clock(world, stage.clock.time());
    }
    world.second = static_cast<int>(stage.clock.elapsed_seconds());
    world.minute_began = stage.clock_read - world.second;
}

} // namespace

void advance_play_time(WorldStage& stage) {
    const bool stands = !ScriptHabits::of(stage.data).play_time_counts_in_hall &&
                        stage.overlays.is_open(OverlaySlot::HALL_OF_FAME);
    if (Gen2SaveData* save = stage.save(); save && !stands) {
        save->game_time.advance_frame(PlayTimeEnd::of(stage.data));
    }
}

void advance_day(WorldStage& stage) {
    // Days that passed before the game went on are counted, too.
    if (const int days = take_vellrus_days(stage.world); days > 0 && stage.save()) {
        apply_vellrus_tick(*stage.save(), days);
    }
    const double seconds = host_seconds(stage);
    const std::vector<WorldTime> minutes = stage.clock.advance(seconds);
    set_the_worlds_clock(stage, minutes);
    if (seconds <= 0) {
        return;
    }
    if (!minutes.empty()) {
        advance_phone_receive_timer(*stage.world.state, static_cast<int>(minutes.size()));
    }
    if (!script_busy(stage.world)) { // nobody leaves in the middle of a sentence
        follow_time_of_day(stage);
    }
}

void take_the_worlds_day(WorldStage& stage) {
    WorldTime time = stage.clock.time(); // the world may still have to hear of midnight
    time.day = stage.world.time.day;
    stage.clock.set(time);
    follow_time_of_day(stage);
}

} // namespace tavrel
