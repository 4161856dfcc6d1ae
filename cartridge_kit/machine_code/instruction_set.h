#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace tavrel {

/// An instruction of the 8-bit handhelds as the processor reads it, up to the value that may
/// follow.
struct Instruction {
    enum class Value {
        NONE,
        BYTE,
        WORD,
        CODE,     ///< a word that the processor jumps to
        HIGH,     ///< the last byte of an address from $FF00 on
        DISTANCE, ///< one signed byte, counted from the next instruction
    };

    int code = 0; ///< two bytes, the prefix first, from $CB00 on
    Value takes = Value::NONE;
    std::string_view value; ///< what the source says there
};

/// "ld" with the operands "a" and "[player_x]". Nothing if the processor cannot do that.
std::optional<Instruction> find_instruction(std::string_view name,
                                            std::span<const std::string> operands);

} // namespace tavrel
