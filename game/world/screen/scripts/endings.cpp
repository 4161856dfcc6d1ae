/*
 * Runs the ends of the story as a chain of overlay screens, each step started by the closing of
 * the one before. A champion passes through the hall of fame, a save, the credits and the mods'
 * pages, and then the game restarts or the waiting script goes on. The other end has only the
 * credits, the mods' pages and a warp. The field spawn_after_champion chooses between the two.
 * Where a show, the credits or a mod page cannot open, the chain passes straight to the next step.
 */
#include "game/world/screen/scripts/endings.h"

#include <utility>

#include "game/core/mod_hooks.h"
#include "game/core/mods/mod_menus.h"
#include "game/save/save_data.h"
#include "game/world/endings/credits_screen.h"
#include "game/world/endings/hall_of_fame_screen.h"
#include "game/world/menus/start/mod_page.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/maps/map_entry.h"
#include "game/world/screen/map/map_view.h"
#include "game/world/screen/player/player_menus.h"
#include "game/world/screen/scripts/script_habits.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_saving.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/script_result.h"

namespace tavrel {
namespace {

void back_to_mountain(WorldStage& stage) {
    constexpr int MOUNTAIN = 26;
    // The mark is cleared before the warp, so it is gone even if the warp fails; the map and the
    // event queue follow only a warp that succeeded.
    stage.world.spawn_after_champion = Gen2WorldSnapshot::SPAWN_AFTER_NONE;
    if (warp_to_spawn(stage.world, MOUNTAIN).ok) {
        show_map_after_journey(stage);
        show_script_results(stage, run_event_queue(stage.world));
    }
}

/// Pages with which mods go on after the credits, one after the other.
void show_mod_pages(WorldStage& stage, std::vector<std::string> ids, const Then& then) {
    while (!ids.empty()) {
        auto opened = open_mod_page(menu_world(stage), ids.front());
        // The id leaves the list before the outcome is looked at, so a page that does not open is
        // skipped. With pages a and b, where a fails, b opens with an empty list behind it, and
        // closing b leads to `then`.
        ids.erase(ids.begin());
        if (opened) {
            // The rest of the list and a copy of `then` live in the listener, because this call
            // returns long before the page closes.
            open_menu(stage, OverlaySlot::MOD_PAGE, std::move(opened),
                      [&stage, ids = std::move(ids), then](const MenuExit&) {
                          show_mod_pages(stage, ids, then);
                      });
            return;
        }
    }
    then();
}

/// Shows the credits, then what follows them: at once where the cartridge has none. `then` hears
/// whether their music plays on.
void show_credits(WorldStage& stage, bool skippable, std::function<void(bool)> then) {
    auto opened = CreditsScreen::open(stage.services, stage.data, skippable);
    if (!opened) {
        stage.note("The cartridge has no credits");
        then(false);
        return;
    }
    CreditsScreen& credits = stage.overlays.open(OverlaySlot::CREDITS, std::move(opened));
    stage.overlays.listen(OverlaySlot::CREDITS, credits.closed,
                          [&stage, &credits, then = std::move(then)] {
                              const auto next = then; // it goes with the screen
                              // Asked while the screen is still open, since `credits` refers to an
                              // object that the overlays hold.
                              const bool music = credits.music_outlasts();
                              stage.overlays.close(OverlaySlot::CREDITS);
                              stage.redraw = true;
                              show_mod_pages(stage, stage.services.mods.menus().credits_page_ids(),
                                             [next, music] { next(music); });
                          });
}

Result keep_championship(WorldStage& stage) {
    Result saved = save_world(stage);
    if (!saved) {
        stage.note("The hall of fame was not saved: " + saved.reason);
    }
    return saved;
}

void finish_championship(WorldStage& stage) {
    // Saves again even if the save before the show went well; this second result decides below
    // whether a restart is possible.
    const Result saved = keep_championship(stage);
    // The present win is already entered, hence the comparison with 1 and not 0. The save is used
    // unchecked because show_hall_of_fame, the one caller, has turned away a stage without one.
    const bool again = win_count(stage.save()->hall_of_fame) > 1;
    show_credits(stage, again, [&stage, saved = bool(saved)](bool music_outlasts) {
        const bool goes_on = ScriptHabits::of(stage.data).champions_go_on;
        // A restart needs a championship that is really stored. In the other cases the player may
        // stay on the map, so its music returns first, unless that of the credits plays on.
        if (!goes_on && saved) {
            restart(stage, false);
            return;
        }
        if (!music_outlasts) {
            play_map_music(stage);
        }
        if (goes_on) {
            // The script still waits in its middle, and an empty answer lets it continue.
            show_script_results(stage, complete_runtime_request(stage.world, RuntimeAnswer()));
        } else {
            save_and_restart(stage); // perhaps there is room now; otherwise the player goes on
        }
    });
}

bool show_hall_of_fame(WorldStage& stage) {
    Gen2SaveData* save = stage.save();
    if (!save) {
        stage.note("Without a save nobody enters the hall of fame");
        return false;
    }
    // fame_show reads the save before the party is entered; the other way round it would be handed
    // a save that already holds this win.
    auto show = HallOfFameScreen::open(stage.services, stage.data,
                                       fame_show(stage.data, *save, *stage.world.state),
                                       HallOfFameScreen::Mode::SHOW);
    enter_hall_of_fame(*save, stage.data);
    // Without a show the championship still counts, so the answer is true, and finish_championship
    // does the saving.
    if (!show) {
        finish_championship(stage);
        return true;
    }
    keep_championship(stage); // whoever leaves during the show is a champion all the same
    HallOfFameScreen& hall = stage.overlays.open(OverlaySlot::HALL_OF_FAME, std::move(show));
    stage.overlays.listen(OverlaySlot::HALL_OF_FAME, hall.closed, [&stage](bool) {
        stage.overlays.close(OverlaySlot::HALL_OF_FAME);
        stage.redraw = true;
        finish_championship(stage);
    });
    return true;
}

} // namespace

void finish_story(WorldStage& stage) {
    // Takes the flag down as it reads it, so a second call for the same end does nothing.
    if (!std::exchange(stage.story_ends, false)) {
        return;
    }
    if (stage.world.spawn_after_champion == Gen2WorldSnapshot::SPAWN_AFTER_SCALORN) {
        show_hall_of_fame(stage);
    } else {
        // These credits may always be skipped, and their music is of no interest here because the
        // warp follows.
        show_credits(stage, true, [&stage](bool) { back_to_mountain(stage); });
    }
}

bool crown_champion(WorldStage& stage) {
    stage.world.spawn_after_champion = Gen2WorldSnapshot::SPAWN_AFTER_SCALORN;
    return show_hall_of_fame(stage);
}

} // namespace tavrel
