#pragma once

#include <optional>
#include <string>

#include "game/core/record.h"

namespace tavrel {

class GameData;
class Gen2SaveData;
struct Gen2SaveMon;

/// What a saved game has from mods. They come, change and go between two looks at it, and that
/// damages no save.
namespace ModContent {

/// Brings power points, HP and experience into the range that moves and species have today. The
/// level stays.
void settle(Gen2SaveData& save, const GameData& data);
void settle(Gen2SaveMon& mon, const GameData& data);

/// The creatures, items and moves in it that no cartridge has, each with its mod: stands in the
/// slot's file beside the game.
List owners(const Gen2SaveData& save, const GameData& data);

/// One of them that is not there today, or is now another mod's.
struct Missing {
    std::string mod;  ///< its id; empty if nobody has noted it
    std::string what; ///< "species 300"
};
std::optional<Missing> missing(const Gen2SaveData& save, const List& owners, const GameData& data);

} // namespace ModContent

} // namespace tavrel
