#pragma once

#include <string_view>

#include "cartridge_kit/kit_cartridge.h"
#include "game/core/result.h"
#include "game/import/cache/rom_cache.h"

namespace tavrel {

/// Our country on a cartridge of any edition.
ComposedCartridge compose_cartridge(std::string_view id);

/// A cartridge of our country as an import leaves it, for tests and benchmarks: composed and
/// imported when it is first asked for, then shared. It stays in memory. Ends the program with a
/// message if either fails.
const RomCache& imported_cartridge(std::string_view id);

/// Only its maps on a cartridge of the second generation, composed anew from its files, for whoever
/// draws or tests them. The result tells what is wrong.
struct ImportedCountry : Result {
    RomCache cache = RomCache::in_memory();
};
ImportedCountry import_country_maps(std::string_view id);

/// A cartridge with the further places of a folder, as `annex` of its generation's kit tells.
ImportedCountry import_with_annex(std::string_view id, const std::string& annex);

} // namespace tavrel
