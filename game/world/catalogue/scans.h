#pragma once

#include "game/world/catalogue/check_rows.h"

namespace tavrel {

/// The cartridge's data as they are without the changes of mods; null if it cannot be opened.
std::unique_ptr<GameData> without_changes(const GameData& data);

/// Reads all that a cartridge's world gives, by its scripts and by what lies on its maps. The data
/// must be without the changes of mods.
CheckRows scan_gen2_checks(const GameData& data);
CheckRows scan_gen1_checks(const GameData& data);

/// Where a new game begins.
StoryPlace start_place(const GameData& data);

} // namespace tavrel
