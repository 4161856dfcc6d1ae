#pragma once

#include <span>

#include "game/gen2/importer/gen2_job.h"

namespace tavrel::Gen2Import {

/// A strip of tiles that the dump holds compressed.
struct PackedSheet {
    const char* name;
    int offset;
    int tiles; ///< further ones are left out
};

/// Writes sheets that belong together: all of them, or none if one does not unpack, and then it
/// answers false.
bool write_packed_sheets(Gen2Job& job, std::span<const PackedSheet> sheets);

} // namespace tavrel::Gen2Import
