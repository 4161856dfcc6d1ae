#pragma once

#include <functional>

#include "game/core/record.h"
#include "game/data/records/gen3_map.h"
#include "game/gen3/world/tileset.h"

/// Makes the typed rows of the third generation's maps from what its importer has stored.
namespace tavrel::Gen3MapRows {

/// The bytes that a stored row names.
using BytesOf = std::function<ByteView(const Record& row)>;

Gen3Map map_of(const Record& header);
Gen3MapBlocks blocks_of(const Record& layout, const BytesOf& bytes);
Gen3Tileset tileset_of(const Record& tileset, const BytesOf& bytes);

} // namespace tavrel::Gen3MapRows
