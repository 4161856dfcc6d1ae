#pragma once

#include <string_view>

#include "game/world/gen1/script_memory.h"
#include "game/world/gen1/step.h"

namespace tavrel {

/// The first generation's cable club: its receptionist, the rooms beyond her and the cups that are
/// fought for there.

Steps cable_club_steps(Gen1World& gen1);
Steps cup_menu_steps(Gen1World& gen1);

/// Behind the text of somebody who sits down at the table: the trade or the battle itself.
Steps link_room_steps(int link_state);

/// Leads the player into a room, and notes where he stood before.
void enter_link_room(Gen1World& gen1, std::string_view warp, std::vector<ScriptEvent>& events);

/// Whether the cable club lets people into that map.
bool is_link_room(const GameData& data, int map);

/// Hangs up: the connection, the cup and what they did to the way home are forgotten.
void leave_link_rooms(Gen1World& gen1);

/// Builds the room anew after a trade or battle.
void return_to_link_room(Gen1World& gen1, std::vector<ScriptEvent>& events);

} // namespace tavrel
