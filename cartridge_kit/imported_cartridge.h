#pragma once

#include <string_view>

#include "game/import/cache/rom_cache.h"

namespace tavrel {

/// A cartridge of our country as an import leaves it, for tests and benchmarks: composed and
/// imported when it is first asked for, then shared. It stays in memory. Ends the program with a
/// message if either fails.
const RomCache& imported_cartridge(std::string_view id);

} // namespace tavrel
