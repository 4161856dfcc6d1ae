#pragma once

#include <string>

#include "game/rom/rom_file.h"

namespace tavrel::Gen2Import {

/// A running text as it is shown. Empty if it is broken, or so close to the end of the dump that
/// none can start there.
std::string read_shown_text(const RomFile& rom, std::int64_t offset);

/// The same for a text that a stub leads to, as most texts of menus and services are reached.
/// Empty also where there is no stub.
std::string read_far_text(const RomFile& rom, std::int64_t stub);

} // namespace tavrel::Gen2Import
