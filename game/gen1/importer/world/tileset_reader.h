#pragma once

#include <vector>

#include "game/core/bytes.h"
#include "game/core/record.h"
#include "game/core/result.h"
#include "game/rom/rom_file.h"

namespace tavrel {

class ScriptTranslator;

namespace Gen1Import {

/// What maps are drawn from, as the dump holds it.
struct Tileset {
    Record row;    ///< as the cache keeps it
    Bytes pixels;  ///< all tiles in a row
    ByteView meta; ///< of the dump: sixteen tiles for each block
    int blocks = 0;
};

/// All tilesets, or the first fault. Things that one can read there, such as bookshelves, have
/// their nodes from the translator.
struct TilesetsRead : Result {
    std::vector<Tileset> tilesets;
};
TilesetsRead read_tilesets(ScriptTranslator& translator);

} // namespace Gen1Import
} // namespace tavrel
