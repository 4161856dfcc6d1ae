#pragma once

#include <string>

namespace tavrel {

class GameData;

/// What a decoration of the player's room is called; empty for none.
std::string decoration_name(const GameData& data, int decoration);

} // namespace tavrel
