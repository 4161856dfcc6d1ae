#pragma once

#include <string>
#include <vector>

#include "game/data/records/map_place.h"
#include "game/world/overworld/events/dispatch.h"

namespace tavrel {

/// Items that lie about unseen, and what mods give and say. Whatever is shown to the player runs as
/// a script; an empty answer says that the world was busy or that there was nothing to show.

/// First generation: the flag is an engine flag, else an event flag.
struct HiddenItemPlace {
    Cell cell;
    int item = 0, flag = 0;
    bool taken = false;
    bool operator==(const HiddenItemPlace&) const = default;
};
std::vector<HiddenItemPlace> hidden_items(const Overworld& world);

/// One that was not taken yet lies within the screen.
bool hidden_item_nearby(const Overworld& world);

ScriptResults take_hidden_item(Overworld& world, Cell cell);

/// At least one is given.
ScriptResults give_item_gift(Overworld& world, int item, int quantity = 1);

/// With `yes_no` the result's script value is 1 for yes.
ScriptResults show_mod_text(Overworld& world, const std::string& text, bool yes_no = false);

} // namespace tavrel
