#pragma once

#include <map>
#include <string>
#include <string_view>

#include "cartridge_kit/data/test_game.h"

namespace tavrel {

/// Where assembled scripts lie.
inline constexpr int SCRIPT_BANK = 20;

/// Puts scripts, texts, movements and menus into a cartridge and answers the address of each by its
/// name. writing_scripts.md of the cartridge kit explains the lines; things and people are called
/// by their numbers.
std::map<std::string, int, std::less<>> add_scripts(TestGameBuilder& cartridge,
                                                    std::string_view lines,
                                                    std::string_view edition = "quenloe");

} // namespace tavrel
