#pragma once

#include <span>
#include <string>

#include "cartridge_kit/kit_block.h"
#include "cartridge_kit/script/command_table.h"
#include "cartridge_kit/script/script_names.h"
#include "cartridge_kit/script/source_lines.h"
#include "game/core/result.h"

namespace tavrel {

struct AssembledScripts : Result { ///< the message names every fault, one a line
    KitBlock block;                ///< scripts and what they point to
    KitBlock elsewhere;            ///< texts that may lie in any bank
};

/// Turns scripts, texts, movements, menus and trainers from readable lines into a cartridge's
/// bytes. writing_scripts.md, beside this file, explains the language to writers.
///
/// First declare the events of all files, then assemble each file. What a file calls "fisher" gets
/// the label "FILE.fisher", under which maps and other files find it.
void declare_events(std::span<const SourceLine> lines, ScriptNames& names);

AssembledScripts assemble_scripts(const std::string& file, std::span<const SourceLine> lines,
                                  const ScriptNames& names, ScriptNumbering numbering);

} // namespace tavrel
