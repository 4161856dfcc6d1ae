/*
 * Runs the fade between maps and the fades that scripts ask for, and settles which of them is
 * seen. A map fade goes out, takes the warp, comes in again and then lets the map settle; a script
 * fade walks through a list of orders and holds the last. Both keep only counters in the stage,
 * and show_fade turns these into the order on the screen. Menus that open through a transition are
 * remembered here as well, so that they close the same way.
 */
#include "game/world/screen/map/map_fades.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/maps/map_entry.h"
#include "game/world/overworld/maps/warps.h"
#include "game/world/screen/map/gen1_journeys.h"
#include "game/world/screen/map/map_view.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/settling.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/script_result.h"

namespace tavrel {
namespace {

using namespace Gen2WorldPalette;

// Counts both directions, so the orders for fading in must be at least as many as those for fading
// out.
constexpr int STEPS = static_cast<int>(FADE_OUT_ORDERS.size());

// Leaves the fall flag alone, which has to last from the way out to the landing.
void begin_stage(WorldStage& stage, MapFade::Stage part) {
    stage.map_fade.stage = part;
    stage.map_fade.step = 0;
    stage.map_fade.frames = FADE_STEP_FRAMES;
    show_fade(stage);
}

} // namespace

// If the warp is refused, the old map, its music and the script's fade stay, and the caller's fade
// simply runs on.
void take_map_warp(WorldStage& stage, MapEntry entry) {
    if (try_warp(stage.world, stage.world.player.cell, entry).ok) {
        clear_script_fade(stage);
        show_current_map(stage);
        fade_to_map_music(stage);
    }
}

void start_map_fade(WorldStage& stage, bool fall) {
    if (!fall) {
        // The sound depends on the ground under the player, so it is chosen while he still stands
        // on the warp.
        play_effect(stage, effect_of_warp(collision_code_at(stage.world, stage.world.player.cell)));
    }
    stage.map_fade.fall = fall;
    begin_stage(stage, MapFade::Stage::OUT);
}

void advance_map_fade(WorldStage& stage) {
    MapFade& fade = stage.map_fade;
    if (fade.is_journey()) {
        advance_gen1_journey(stage);
        return;
    }
    // The frame is counted down only while a fade runs. Each step, the last included, stands for
    // its full time before anything follows.
    if (!fade.running() || --fade.frames > 0) {
        return;
    }
    if (fade.step + 1 < STEPS) {
        ++fade.step;
        fade.frames = FADE_STEP_FRAMES;
        show_fade(stage);
        return;
    }
    if (fade.stage == MapFade::Stage::OUT) {
        take_map_warp(stage, fade.fall ? MAP_ENTRY_FALL : MAP_ENTRY_DOOR);
        furnish_map(stage);
        begin_stage(stage, MapFade::Stage::IN);
        return;
    }
    // Cleared before the landing script or the settling begins, since the gates take a running map
    // fade for a covered map.
    const bool fell = std::exchange(fade, {}).fall;
    show_fade(stage);
    if (fell) {
        show_script_results(stage, run_pitfall_landing(stage.world));
    } else {
        after_map_settled(stage, false);
    }
}

void start_script_fade(WorldStage& stage, std::vector<int> orders, bool white_fill,
                       int step_frames) {
    if (orders.empty()) {
        return;
    }
    ScriptFade& fade = stage.script_fade;
    fade.orders = std::move(orders);
    fade.white_fill = white_fill;
    // A length of 0 or less becomes 1, so each order is seen for at least a frame.
    fade.step_frames = fade.frames = std::max(step_frames, 1);
    fade.step = 0;
    fade.order = fade.orders.front();
    fade.shows_new_map = false;
    fade.white = white_fill;
    show_fade(stage);
}

void advance_script_fade(WorldStage& stage) {
    ScriptFade& fade = stage.script_fade;
    if (!fade.running() || --fade.frames > 0) {
        return;
    }
    // Two orders of three frames each end after six calls. Only the list is emptied: the last
    // order and its white stay in force until the fade is cleared.
    if (++fade.step >= static_cast<int>(fade.orders.size())) {
        fade.orders.clear();
        return;
    }
    fade.frames = fade.step_frames;
    fade.order = fade.orders[static_cast<std::size_t>(fade.step)];
    show_fade(stage);
}

void clear_script_fade(WorldStage& stage) {
    stage.script_fade = {};
}

void load_map_palettes(WorldStage& stage) {
    // Has to be read before the clearing, which loses the order.
    const bool was_faded = stage.script_fade.order != FADE_IDENTITY;
    clear_script_fade(stage);
    if (stage.map_fade.running()) {
        return; // shows its own orders
    }
    if (was_faded) {
        start_script_fade(stage, {FADE_IN_ORDERS.begin(), FADE_IN_ORDERS.end()}, false,
                          FADE_STEP_FRAMES);
        // Set after the start, which resets it.
        stage.script_fade.shows_new_map = true;
    } else {
        show_fade(stage);
    }
}

// The first that is active wins: a transition, a journey, a map fade, then the script's order.
// Journeys are asked before other map fades because they carry their order with them and use no
// step of the tables.
void show_fade(WorldStage& stage) {
    const MapFade& map = stage.map_fade;
    if (stage.transition.active()) {
        stage.fade_order = stage.transition.order();
        stage.fade_white_fill = stage.transition.white_fill();
    } else if (map.is_journey()) {
        stage.fade_order = map.order;
        stage.fade_white_fill = false;
    } else if (map.running()) {
        const bool out = map.stage == MapFade::Stage::OUT;
        const auto step = static_cast<std::size_t>(map.step);
        stage.fade_order = out ? FADE_OUT_ORDERS[step] : FADE_IN_ORDERS[step];
        stage.fade_white_fill = out;
    } else {
        stage.fade_order = stage.script_fade.order;
        stage.fade_white_fill = stage.script_fade.white;
    }
    stage.text_box.set_palette(stage.fade_order == FADE_IDENTITY ? Palette()
                                                                 : text_palette(stage.fade_order));
    stage.redraw = true;
}

void fade_to_menu(WorldStage& stage, FadedMenu menu, Then open, bool cleared) {
    // The menu is noted only when the transition gets to opening it, just before it opens.
    const auto opened = [&stage, menu, open = std::move(open)] {
        stage.faded_menu = menu;
        open();
    };
    if (cleared) {
        stage.transition.clear_screen(opened, menu);
    } else {
        stage.transition.fade_to_menu(opened, menu);
    }
}

void close_faded_menu(WorldStage& stage, Then done, bool faded) {
    // Forgotten before anything is called, so a menu that `done` opens is not wiped afterwards. If
    // no faded menu was open, `done` runs at once.
    const FadedMenu menu = std::exchange(stage.faded_menu, FadedMenu::NONE);
    if (menu != FadedMenu::NONE) {
        stage.transition.close_submenu(std::move(done), menu, faded);
    } else if (done) {
        done();
    }
}

} // namespace tavrel
