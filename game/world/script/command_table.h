#pragma once

#include <span>
#include <string_view>

#include "game/gen2/script/script_commands.h"

namespace tavrel {

struct ScriptRun;

/// A command and what it does. When it runs, the frame stands behind it.
struct CommandRow {
    using Run = void (*)(ScriptRun& run, const ScriptCommand& command);

    std::string_view name; ///< both numberings agree on names
    Run run;
};

/// A special routine of the cartridge and what it does. The number is the third edition's.
struct SpecialRow {
    using Run = void (*)(ScriptRun& run, int special);

    int special;
    Run run;
};

/// Everything that scripts can do. What is not listed fails the run.
namespace script_table {

std::span<const CommandRow> flow();       ///< calls, jumps, branches, ends
std::span<const CommandRow> values();     ///< the script value, memory, variables, flags, scenes
std::span<const CommandRow> belongings(); ///< items, money, coins, phone numbers
std::span<const CommandRow> texts();      ///< texts, names and menus
std::span<const CommandRow> battles();    ///< trainers and battles
std::span<const CommandRow> creatures();  ///< gifts, mail and pictures
std::span<const CommandRow> objects();    ///< people and things, movements, emotes
std::span<const CommandRow> maps();       ///< blocks, warps, command queues
std::span<const CommandRow> sounds();     ///< music, sounds and pauses
std::span<const CommandRow> services();   ///< shops, phone, trades, trees, the end of the story

std::span<const SpecialRow> link_specials();
std::span<const SpecialRow> tower_specials();
std::span<const SpecialRow> bank_specials();
std::span<const SpecialRow> radio_specials();
std::span<const SpecialRow> service_specials();
std::span<const SpecialRow> contest_specials();
std::span<const SpecialRow> show_specials(); ///< fades, cries, clocks, decorations
std::span<const SpecialRow> party_specials();
std::span<const SpecialRow> selection_specials();

} // namespace script_table

/// Null for none.
CommandRow::Run command_handler(std::string_view name);
SpecialRow::Run special_handler(int special);

/// Runs a special routine; an unknown one fails the run.
void run_special(ScriptRun& run, int special);

} // namespace tavrel
