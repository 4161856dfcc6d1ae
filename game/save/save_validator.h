#pragma once

#include "game/core/result.h"

namespace tavrel {

class GameData;
class Gen2SaveData;

/// Whether a saved game fits the cartridge and holds only what the game can use. Every save passes
/// here after it was read, before it is written and whenever something changed it.
namespace Gen2SaveValidator {

/// The message names the first thing that is wrong. Nothing is changed.
Result validate(const Gen2SaveData* save, const GameData* data);
inline Result validate(const Gen2SaveData& save, const GameData& data) {
    return validate(&save, &data);
}

/// First settles what mods have changed since the game was read or written: that is no fault of it.
Result settle_and_validate(Gen2SaveData& save, const GameData& data);

/// Asleep, or at most one of the other ailments.
bool is_valid_status(int status);

} // namespace Gen2SaveValidator

} // namespace tavrel
