/*
 * Ends a story once stage.story_ends has been set, and sends the player on. One ending enters the
 * party into the hall of fame, then saves and restarts, in this order so that the team is part of
 * what is saved. Otherwise the player is moved to a fixed spawn place and the waiting events run
 * there.
 */
#include "game/world/screen/endings.h"

#include <algorithm>
#include <utility>

#include "game/save/save_data.h"
#include "game/world/overworld/dispatch.h"
#include "game/world/overworld/map_entry.h"
#include "game/world/screen/map_view.h"
#include "game/world/screen/script_results.h"
#include "game/world/screen/world_saving.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/script_result.h"

namespace tavrel {
namespace {

void enter_hall_of_fame(Gen2SaveData& save) {
    constexpr int MOST_TEAMS = 30, MOST_WINS = 200;
    HallOfFameTeam team;
    // Counts on from the earlier wins and stops at the limit: 199 becomes 200, and 200 stays 200.
    team.win_count = std::min(win_count(save.hall_of_fame) + 1, MOST_WINS);
    for (const Gen2SaveMon& mon : save.party) {
        if (!mon.is_egg) {
            team.mons.push_back({Byte{mon.species}, Word{mon.ot_id}, Word{mon.dvs},
                                 Clamped<0, 100>{mon.level}, ShortText<10>{mon.nickname}});
        }
    }
    // The newest team stands first, so cutting 31 teams down to 30 drops the oldest.
    save.hall_of_fame.insert(save.hall_of_fame.begin(), std::move(team));
    if (save.hall_of_fame.size() > MOST_TEAMS) {
        save.hall_of_fame.resize(MOST_TEAMS);
    }
}

} // namespace

void finish_story(WorldStage& stage) {
    constexpr int MOUNTAIN = 26;
    Overworld& world = stage.world;
    // The mark is cleared even if the first generation returns here, so a second call does
    // nothing.
    if (!std::exchange(stage.story_ends, false) || world.gen1) {
        return;
    }
    if (world.spawn_after_champion == Gen2WorldSnapshot::SPAWN_AFTER_SCALORN) {
        if (stage.save()) {
            enter_hall_of_fame(*stage.save());
        }
        save_and_restart(stage); // the next game begins at home
        return;
    }
    world.spawn_after_champion = Gen2WorldSnapshot::SPAWN_AFTER_NONE;
    if (warp_to_spawn(world, MOUNTAIN).ok) {
        show_map_after_journey(stage);
        show_script_results(stage, run_event_queue(world));
    }
}

} // namespace tavrel
