#pragma once

#include <map>
#include <vector>

#include "game/core/record.h"
#include "game/core/result.h"
#include "game/gen1/layout/layout_profile.h"
#include "game/import/cache/rom_cache.h"
#include "game/rom/rom_file.h"

/// What the world is coloured with, and what moves in it. Pictures are strips of tiles, a byte for
/// each pixel. A failure says which table is broken.
namespace tavrel::Gen1Import {

using Gen1Layout::LayoutProfile;

struct PalettesRead : Result {
    List rows;
};
PalettesRead read_palettes(const RomFile& rom, const LayoutProfile& layout);

/// People and things, the player on a bicycle last.
struct SpritesRead : Result {
    List rows;
    std::vector<Bytes> pixels; ///< of each row
};
SpritesRead read_overworld_sprites(const RomFile& rom, const LayoutProfile& layout);

/// Creatures as the party's list shows them.
struct IconsRead : Result {
    std::map<int, Bytes> pixels; ///< by the number of the icon, from 1; those that are whole
    Bytes of_species;            ///< icon numbers, species 1 first
};
IconsRead read_party_icons(const RomFile& rom, const LayoutProfile& layout);

/// The balls in the healing machine, emotes, smoke.
struct EffectsRead : Result {
    List rows;
    SectionBytes pixels;
};
EffectsRead read_overworld_effects(const RomFile& rom, const LayoutProfile& layout);

} // namespace tavrel::Gen1Import
