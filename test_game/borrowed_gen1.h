#pragma once

#include <map>
#include <string>

#include "game/core/record.h"
#include "game/import/cache/rom_cache.h"

namespace tavrel {

// What a test game of the first generation needs beside the things that it borrows from our country
// of the second.

/// What people and machines say, by run and name.
Record gen1_words();

/// Sheets of tiles, by their files' names, in the order of that generation.
std::map<std::string, Bytes> gen1_sheets(const RomCache& country);

} // namespace tavrel
