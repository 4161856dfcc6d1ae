#pragma once

#include <vector>

#include "game/core/record.h"
#include "game/core/result.h"
#include "game/gen2/layout/layout_profile.h"
#include "game/import/cache/rom_cache.h"
#include "game/rom/rom_file.h"

/// Everything that moves over a map, as the dump holds it. Pictures are strips of tiles, a byte for
/// each pixel. A failure says which table is broken.
namespace tavrel::Gen2Import {

struct SpritesRead : Result {
    List rows, palettes;
    std::vector<Bytes> pixels; ///< of each row
};
SpritesRead read_overworld_sprites(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

/// Creatures as the party's list shows them.
struct IconsRead : Result {
    std::vector<Bytes> pixels; ///< icon 1 comes first
    Bytes of_species;          ///< icon numbers, species 1 first
    Bytes held_items;          ///< pixels of the two marks: mail, then anything else
    List palettes;
};
IconsRead read_overworld_icons(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

/// Emotes, then what field moves show.
struct EffectsRead : Result {
    List rows;
    SectionBytes pixels;
};
EffectsRead read_overworld_effects(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

} // namespace tavrel::Gen2Import
