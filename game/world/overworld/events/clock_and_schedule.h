#pragma once

#include <string>

#include "game/world/rules/world_time.h"

namespace tavrel {

class GameData;
class Gen2WorldState;
struct Overworld;

/// How the player came onto a map; the cartridge's numbers.
enum MapEntry {
    MAP_ENTRY_WARP = 241,
    MAP_ENTRY_CONTINUE,
    MAP_ENTRY_RELOADMAP,
    MAP_ENTRY_TELEPORT,
    MAP_ENTRY_DOOR,
    MAP_ENTRY_FALL,
    MAP_ENTRY_CONNECTION,
    MAP_ENTRY_LINKRETURN,
    MAP_ENTRY_TRAIN,
    MAP_ENTRY_SUBMENU,
    MAP_ENTRY_BADWARP,
    MAP_ENTRY_FLY,
};

/// Sets the clock; days that have passed reset what lasts a day. A time without a day count (-1)
/// counts the days forward to its weekday.
void set_world_clock(Overworld& world, const WorldTime& time);

/// The days of which the party's virus has not been told yet.
int take_vellrus_days(Overworld& world);

/// Opens the errand of the BC BALL, as a mod may ask; the reason if that cannot be.
std::string offer_bc_ball(Overworld& world);

/// From the offer on, the item is the errand's ball. Whoever shows another game says so.
void follow_bc_ball_errand(const GameData& data, const Gen2WorldState& state);

} // namespace tavrel
