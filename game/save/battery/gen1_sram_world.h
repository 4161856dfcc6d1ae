#pragma once

#include "game/save/battery/gen1_sram_context.h"
#include "game/save/save_data.h"

namespace tavrel {

/// Everything in a first-generation battery file that is no list of creatures: the player, the
/// place, the pack, the creature index, the story and the day care.
namespace Gen1SramWorld {

inline constexpr int NAME_AT = 9624, BOX_NUMBER_AT = 10316, WINS_AT = 10318;

void read(Gen1SramContext& context, Gen2SaveData& save);

/// Writes what is other than in `there`, which was read from this very file. Without a world in the
/// save that is only the player.
void write(Gen1SramContext& context, const Gen2SaveData& save, const Gen2SaveData& there);

} // namespace Gen1SramWorld

} // namespace tavrel
