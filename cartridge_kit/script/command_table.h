#pragma once

#include <string_view>

namespace tavrel {

/// How the third edition and the first two number their script commands.
enum class ScriptNumbering { FIRST_TWO, QUENLOE };

/// A command as the assembler writes it.
struct KitCommand {
    int first_two;
    int quenloe;
    std::string_view name;
    std::string_view operands = {}; ///< names of operand kinds; "=1" is a byte that is always there
    bool ends = false;              ///< what follows is reached only by a jump
};

/// An operand's size and how it is written.
struct OperandKind {
    enum Form {
        NUMBER,
        MONEY,   ///< six decimal digits, two a byte
        MAP,     ///< group and number, "24/7"
        ADDRESS, ///< of something in the same bank
        FAR      ///< of something anywhere: the bank, then the address
    };
    std::string_view name;
    int bytes;
    Form form = NUMBER;
};

/// A plain word for one or more commands. Operands belong to the first that takes any.
struct PlainWord {
    std::string_view word;
    std::string_view commands;
};

/// Each null for an unknown name.
const KitCommand* find_command(std::string_view name, ScriptNumbering numbering);
const OperandKind* find_operand_kind(std::string_view name);
const PlainWord* find_plain_word(std::string_view word);

} // namespace tavrel
