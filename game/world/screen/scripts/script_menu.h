#pragma once

#include <functional>
#include <string_view>

#include "game/world/overworld/events/dispatch.h"

namespace tavrel {

struct WorldStage;

/// Opens the menu that the script waits for, over the text that stands there. Once the player has
/// chosen, the script has gone on and the menu is gone, its results are handed over.
void show_script_menu(WorldStage& stage, std::function<void(const ScriptResults&)> chosen);
bool script_menu_open(const WorldStage& stage);

/// Whether a direction that is held counts as pressed again there.
bool script_menu_repeats(const WorldStage& stage);

/// How many rows below the cursor an answer stands; below 0 if there is none of that name.
int script_menu_option(const WorldStage& stage, std::string_view answer);

} // namespace tavrel
