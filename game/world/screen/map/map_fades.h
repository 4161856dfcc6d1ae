#pragma once

#include <vector>

#include "game/render/menu/menu_transition.h"
#include "game/world/overworld/events/clock_and_schedule.h"
#include "game/world/screen/screen_state.h"

namespace tavrel {

struct WorldStage;

/// How the map fades: on the way to another one, because a script says so, and behind menus.

/// Out, onto the map where the warp under the player leads, and in again: how the second generation
/// leaves a map. journeys.h knows all ways.
void start_map_fade(WorldStage& stage, bool fall);
void advance_map_fade(WorldStage& stage);

/// Behind a faded screen. Where the warp is refused, the old map appears again.
void take_map_warp(WorldStage& stage, MapEntry entry);

/// Through palette orders; the last one stays until clear_script_fade().
void start_script_fade(WorldStage& stage, std::vector<int> orders, bool white_fill,
                       int step_frames);
void advance_script_fade(WorldStage& stage);
void clear_script_fade(WorldStage& stage);

/// After a change of map. Whoever comes onto one while the screen is faded sees it fade in.
void load_map_palettes(WorldStage& stage);

/// The one place that decides which fade is seen: that of a menu, else the map's, else a script's.
void show_fade(WorldStage& stage);

// Menus that fill the screen.

/// Fades the map out and opens the menu; `cleared` holds a clear screen instead.
void fade_to_menu(WorldStage& stage, FadedMenu menu, Then open, bool cleared = false);

/// The way back, if the menu was opened so, and then what follows.
void close_faded_menu(WorldStage& stage, Then done = {}, bool faded = true);

} // namespace tavrel
