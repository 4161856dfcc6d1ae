#pragma once

#include <map>
#include <span>
#include <string>

#include "cartridge_kit/kit_block.h"
#include "cartridge_kit/script/source_lines.h"
#include "game/core/result.h"

namespace tavrel {

struct MachineCode : Result { ///< the message names every fault, one a line
    KitBlock block;
};

/// Numbers that machine code calls by name: places in the handheld's memory, items, species.
using MachineNumbers = std::map<std::string, int, std::less<>>;

/// Turns routines for the handheld's processor from readable lines into a cartridge's bytes.
///
///     fisher:
///         ld a, [event_flags + 5]
///         bit 3, a
///         jr nz, met_before
///         ld hl, town.hello
///         call @print_text
///     met_before:
///         jp @text_script_end
///     path:
///         byte 12, 5, $FF
///         word fisher
///
/// A name without a dot is a number that is given, or a label of this file: what the file "harbour"
/// calls "fisher" is "harbour.fisher" for others. Names with a dot, and those of the layout, which
/// begin with "@", are written out, here and at the start of a line. `bank(NAME)` is the bank that
/// a place lies in. What is called or jumped to must lie in the bank of the code or in the first.
MachineCode assemble_machine_code(const std::string& file, std::span<const SourceLine> lines,
                                  const MachineNumbers& numbers);

} // namespace tavrel
