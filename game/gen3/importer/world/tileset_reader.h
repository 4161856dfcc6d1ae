#pragma once

#include <string_view>
#include <utility>
#include <vector>

#include "game/core/result.h"
#include "game/gen3/importer/world/byte_runs.h"
#include "game/gen3/layout/layout_profile.h"
#include "game/rom/rom_file.h"

namespace tavrel::Gen3Import {

/// How a tileset moves. Frames belong to the dump.
struct TilesetAnimRead : Result {
    Record row; ///< as the cache keeps it, without the frames
    ByteRuns frames;
};

/// By the routine that sets the animation up. The edition's layout has to know it.
TilesetAnimRead read_tileset_anim(const RomFile& rom, const Gen3Layout::LayoutProfile& layout,
                                  int routine);

/// A tileset as it lies in the dump, which has to live on until the row is stored.
struct TilesetRead : Result {
    bool secondary = false;

    /// As the cache keeps it, with its bytes added to the section's.
    Record stored(SectionBytes& bytes) const;

    Record row; ///< the same without bytes: their keys hold nothing yet
    std::vector<std::pair<std::string_view, ByteView>> runs;
    SharedBytes unpacked; ///< what the tiles look at if they were packed
    ByteRuns frames;
};

TilesetRead read_tileset(const RomFile& rom, const Gen3Layout::LayoutProfile& layout, int offset);

} // namespace tavrel::Gen3Import
