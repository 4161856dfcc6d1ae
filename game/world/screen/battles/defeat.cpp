/*
 * Decides what a defeat leads to and carries it out. start_whiteout shows the text and leaves the
 * rest to finish_whiteout, which takes the first path that fits: the run ends, the bug contest
 * ends, or white_out sends the player back. Each step asks the party in the save anew, so a change
 * to it in between changes the path.
 */
#include "game/world/screen/battles/defeat.h"

#include <algorithm>

#include "game/core/log.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/import/text/text_filling.h"
#include "game/save/brennock.h"
#include "game/save/save_data.h"
#include "game/world/hosts/host_world.h"
#include "game/world/hosts/party_requests.h"
#include "game/world/hosts/whiteout.h"
#include "game/world/overworld/encounters/bug_contest.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/rules/creatures/party_steps.h"
#include "game/world/screen/map/map_messages.h"
#include "game/world/screen/map/map_view.h"
#include "game/world/screen/map/map_windows.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_saving.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/script_result.h"

namespace tavrel {
bool is_brennock(const WorldStage& stage) {
    return stage.world.rules && stage.world.rules->is_brennock();
}

bool run_ends_here(const WorldStage& stage) {
    return stage.save() && is_brennock(stage) && !bug_contest_active(stage.world) &&
           !party_has_fit_mon(*stage.save());
}

bool run_ended_in_contest(const WorldStage& stage) {
    // The graveyard tells a party of eggs that has lost somebody from one that never had a
    // fighter. An empty party passes the last test too.
    return run_ends_here(stage) && !stage.save()->brennock.run_over() &&
           !stage.save()->brennock.graveyard.empty() &&
           std::ranges::all_of(stage.save()->party, &Gen2SaveMon::is_egg);
}

void keep_end_of_run(WorldStage& stage) {
    // Needs a save; run_ends_here, asked beforehand, makes sure of it.
    stage.save()->brennock.end_run(landmark_backup(stage.world), stage.world.time.day);
    keep_party(stage, "run's end");
}

std::string defeat_text(const WorldStage& stage, bool run_ends, std::string_view own) {
    const std::string name = stage.save() ? std::string(stage.save()->player_name) : "<PLAYER>";
    if (run_ends) {
        return Gen2Brennock::run_over_text(name);
    }
    const std::string& text = stage.data.texts().special_text("link_battle", own);
    // Without a text under that name the general one is used.
    return text.empty() ? whited_out_text(name) : filled(text, {}, {{"<PLAYER>", name}});
}

void start_whiteout(WorldStage& stage) {
    show_map_texts(stage, {defeat_text(stage, run_ends_here(stage), "blacked_out_map")},
                   [&stage] { finish_whiteout(stage); });
}

void finish_whiteout(WorldStage& stage) {
    hide_place_sign(stage);
    // Comes before the contest, which run_ends_here rules out by itself. The end is written before
    // the restart, so that the game starts again from it.
    if (run_ends_here(stage)) {
        keep_end_of_run(stage);
        if (stage.game.store) {
            restart(stage, false);
        }
        return;
    }
    if (bug_contest_active(stage.world)) {
        if (stage.save()) {
            heal_party(stage.data, *stage.save());
        }
        show_script_results(stage, run_bug_contest_results(stage.world));
        return;
    }
    const Whiteout whiteout = white_out(host_of(stage), stage.world);
    if (!whiteout) {
        stage.note("Blackout unavailable: " + whiteout.reason);
        // Without a warp the player stays where he is, and only the party's view is renewed.
        if (!whiteout.warp.ok) {
            refresh_party(stage);
            return;
        }
        // The player has moved all the same: only the disk does not know it yet.
        stage.services.log.error("world", "Could not save the party's defeat: " + whiteout.message);
    }
    stage.text_box.visible = false; // what was said where he lost
    // The queued events run first, so the map is shown as they leave it.
    show_script_results(stage, run_event_queue(stage.world));
    show_map_after_journey(stage);
}

} // namespace tavrel
