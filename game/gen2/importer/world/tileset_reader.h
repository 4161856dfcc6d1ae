#pragma once

#include "game/core/picture.h"
#include "game/core/record.h"
#include "game/core/result.h"
#include "game/gen2/layout/layout_profile.h"
#include "game/rom/rom_file.h"

/// What maps are drawn from, as the dump holds it. A failure says which table is broken.
namespace tavrel::Gen2Import {

struct TilesetRead : Result {
    Record row;         ///< as the cache keeps it
    PixelBuffer pixels; ///< all tile slots in a row
    int block_count = 0;
    ByteView collision; ///< of the dump: four codes for each block
};

/// A table of its own in the cache.
struct WorldTableRead : Result {
    Value rows;
};

TilesetRead read_tileset(const RomFile& rom, const Gen2Layout::LayoutProfile& layout, int number);

/// The palettes of all maps, then those of the tilesets that have their own.
WorldTableRead read_world_palettes(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

/// What the tilesets' programs copy tiles from.
WorldTableRead read_animation_assets(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

WorldTableRead read_roofs(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

} // namespace tavrel::Gen2Import
