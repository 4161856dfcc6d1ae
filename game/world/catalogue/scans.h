#pragma once

#include <functional>

#include "game/world/catalogue/check_rows.h"

namespace tavrel {

class GameLibrary;
class RomCache;

/// The cartridge's data as they are without the changes of mods; null if it cannot be opened.
std::unique_ptr<GameData> without_changes(GameLibrary& library, const RomCache& cache);
std::unique_ptr<GameData> without_changes(const GameData& data);

/// Called with the scripts read so far and those in all.
using ScanProgress = std::function<void(int done, int total)>;

/// Reads all that a cartridge's world gives, by its scripts and by what lies on its maps. The data
/// must be without the changes of mods.
CheckRows scan_checks(const GameData& data, const ScanProgress& progress = {});
CheckRows scan_gen2_checks(const GameData& data, const ScanProgress& progress);
CheckRows scan_gen1_checks(const GameData& data);

/// Where a new game begins.
StoryPlace start_place(const GameData& data);

} // namespace tavrel
