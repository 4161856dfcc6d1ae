#pragma once

#include <string>

namespace tavrel {

class GameData;

/// How an edition of the first two generations names its maps and tilesets; empty for a number that
/// its tables lack.
std::string edition_map_name(const GameData& data, int group, int number);
std::string edition_tileset_name(const GameData& data, int number);

} // namespace tavrel
