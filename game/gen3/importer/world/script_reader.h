#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

#include "game/core/result.h"
#include "game/gen3/layout/layout_profile.h"
#include "game/import/job/import_run.h"
#include "game/rom/rom_file.h"

namespace tavrel {

class JsonText;
class SectionBytes;

namespace Gen3Import {

/// An instruction of an event script.
struct ScriptInstruction {
    int offset = 0, next_offset = 0;
    int opcode = 0;
    std::string_view command;

    std::array<std::uint32_t, 7> operands{};
    int operand_count = 0;

    std::array<int, 3> scripts{}; ///< that it leads to
    int script_count = 0;
    bool falls_through = true; ///< goes on with the next instruction

    std::uint32_t last_operand() const {
        return operand_count == 0 ? 0 : operands[static_cast<std::size_t>(operand_count) - 1];
    }
    void lead_to(int script) { scripts[static_cast<std::size_t>(script_count++)] = script; }
};

/// Decodes the instruction at an offset, without where it leads. False for one that the group does
/// not know or that runs past the end of the dump.
bool read_instruction(const RomFile& rom, Gen3Group group, int offset, ScriptInstruction& result);

/// What instructions point to.
struct ScriptData {
    int offset = 0;
    ByteView bytes, format;   ///< the format stands in front of the bytes
    std::vector<int> entries; ///< of a list of goods, in place of bytes

    int size() const; ///< in the dump
};
enum class ScriptTable { TEXTS, BRAILLE, MOVEMENTS, MARTS, DECORATION_MARTS };

/// All scripts that a cartridge can reach, each instruction once. The bytes belong to the dump.
struct ScriptsRead : Result {
    std::vector<ScriptInstruction> instructions; ///< as they were found
    std::vector<int> standard;                   ///< scripts that others call by their number
    std::array<std::vector<ScriptData>, 5> data; ///< by ScriptTable
};

/// Reads them from the places where the cartridge and its maps begin, with pauses. Code that runs
/// into data, or anything else that does not decode, refuses all of it: the layout is wrong then.
/// All arguments must live until the reading has ended.
LongStep read_scripts(const RomFile& rom, const Gen3Layout::LayoutProfile& layout,
                      const std::vector<int>& map_scripts, ScriptsRead& scripts);

/// Writes them as the cache keeps them, with pauses.
LongStep store_scripts(const RomFile& rom, const Gen3Layout::LayoutProfile& layout,
                       const ScriptsRead& scripts, JsonText& section, SectionBytes& bytes);

} // namespace Gen3Import
} // namespace tavrel
