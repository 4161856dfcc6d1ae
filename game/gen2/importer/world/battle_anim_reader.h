#pragma once

#include <array>

#include "game/core/bytes.h"
#include "game/core/result.h"
#include "game/gen2/layout/graphics/battle_screen.h"
#include "game/gen2/layout/layout_profile.h"
#include "game/rom/rom_file.h"

namespace tavrel::Gen2Import {

/// A table with everything that it leads to, as one run of a bank. Whoever plays the animations
/// follows the cartridge's own addresses in it.
struct BattleAnimTable {
    int bank = 0;
    int table = 0;   ///< address of the table itself, which need not lie first
    int address = 0; ///< of the first byte
    int count = 0;   ///< rows of the table
    ByteView bytes;  ///< of the dump
};

struct BattleAnimSheet {
    int tiles = 0;
    BankedAddress at;
};

/// The battle animations of a dump. Every script, frameset and list of sprites is followed to its
/// end; the first fault ends the reading.
struct BattleAnimsRead : Result {
    BattleAnimTable scripts, objects, framesets, oam_sets;
    ByteView sine;
    std::array<BattleAnimSheet, Gen2Layout::BATTLE_ANIM_GFX_COUNT> sheets;
};
BattleAnimsRead read_battle_anims(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

} // namespace tavrel::Gen2Import
