#pragma once

#include <map>
#include <string>
#include <string_view>

#include "game/data/records/map_events.h"
#include "test_game/test_game.h"

namespace tavrel {

/// Where assembled scripts lie unless a test asks for another bank.
inline constexpr int SCRIPT_BANK = 20;

/// Puts scripts, texts, movements and menus of the second generation into a cartridge and answers
/// the address of each by its name:
///
///     const auto at = add_scripts(cartridge, R"(
///         script fisher
///             greet
///             if give 58 1
///                 say
///                     Take care of it!
///             bye
///     )");
///
/// writing_scripts.md of the cartridge kit explains the lines; things and people are called by
/// their numbers. The same lines fit every edition. Each bank is filled once, and a script reaches
/// what lies in its own.
std::map<std::string, int, std::less<>> add_scripts(TestGameBuilder& cartridge,
                                                    std::string_view lines, int bank = SCRIPT_BANK);

/// Lets scripts call one of them by a number: "jumpstd 3".
void add_standard_script(TestGameBuilder& cartridge, int number, int address,
                         int bank = SCRIPT_BANK);

/// What a map says of a trainer that is among the scripts, for the object that stands there.
TrainerEvent trainer_event(TestGameBuilder& cartridge, int address, int bank = SCRIPT_BANK);

} // namespace tavrel
