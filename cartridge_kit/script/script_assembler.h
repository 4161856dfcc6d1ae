#pragma once

#include <string>
#include <string_view>

#include "cartridge_kit/script/command_table.h"
#include "cartridge_kit/script/script_block.h"
#include "cartridge_kit/script/script_names.h"
#include "game/core/result.h"

namespace tavrel {

struct AssembledScripts : Result { ///< the message names every fault, one a line
    ScriptBlock block;             ///< scripts and what they point to; must lie in one bank
    ScriptBlock elsewhere;         ///< texts that are kept in any other bank
};

/// Turns scripts, texts, movements, menus and trainers from readable source text into a cartridge's
/// bytes. writing_scripts.md, beside this file, explains the language to writers.
///
/// First declare the events of all files, then assemble each. What a file calls "fisher" gets the
/// label "FILE.fisher", under which other files and the map find it.
void declare_events(std::string_view source, ScriptNames& names);
AssembledScripts assemble_scripts(const std::string& file, std::string_view source,
                                  const ScriptNames& names, ScriptNumbering numbering);

} // namespace tavrel
