#pragma once

#include <optional>

#include "game/world/state/world_snapshot.h"

namespace tavrel {

class GameData;

/// How a new game begins.
namespace Gen2WorldSpawn {

inline constexpr int START_MONEY = 3000;

/// Where the second generation begins: the player's room.
inline constexpr MapId PLAYERS_HOUSE_2F{24, 7};
inline constexpr Cell HOME_CELL{3, 3};

/// The player's room, money and the things at home; nothing if the cartridge lacks the place.
std::optional<Gen2WorldSnapshot> new_game_snapshot(const GameData& data);

/// The furniture that a room of the second generation has from the start.
void apply_initial_decorations(Gen2WorldState& state);

} // namespace Gen2WorldSpawn

} // namespace tavrel
