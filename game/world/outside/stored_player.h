#pragma once

#include "game/data/records/map_place.h"

namespace tavrel {

class GameData;
struct Gen2WorldSnapshot;

/// Puts the player of a stored game onto another cell, as if he had come there in play: he gets
/// about as that place wants it, and the doors behind him that lead back do lead somewhere. The
/// game then goes on there, whatever ending was seen last. The map has to have that cell.
void move_stored_player(const GameData& data, Gen2WorldSnapshot& saved, MapId map, Cell cell);

} // namespace tavrel
