#pragma once

#include "game/core/record.h"

namespace tavrel {

class GameData;
class Gen2SaveData;
struct Overworld;

/// How far the player has come, for mods: named values that they can read without touching the
/// world or the save.
namespace Gen2ModProgress {

/// Of a running world with its save; either may be missing.
Record of(const Overworld* world, const Gen2SaveData* save);

/// Of a save that need not be played.
Record of_save(const Gen2SaveData& save);

/// "species", "level", "is_egg" and perhaps "happiness" of each member.
List party_of(const Gen2SaveData* save, bool with_happiness);

} // namespace Gen2ModProgress
} // namespace tavrel
