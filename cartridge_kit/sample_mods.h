#pragma once

#include <filesystem>

#include "game/core/result.h"

namespace tavrel {

/// Writes our sample mods into a mods folder, those with a pack packed, as they are installed.
/// A file that somebody has changed there stays as he left it.
Result write_sample_mods(const std::filesystem::path& folder);

} // namespace tavrel
