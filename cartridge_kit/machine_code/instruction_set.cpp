/*
 * Finds the code of a written instruction by trying a table of forms in order. A form's operands
 * are fixed text, choices whose spelling is added into bits of the code, or open operands whose
 * text is handed back for the caller to evaluate. An open operand takes nearly anything, so the
 * order of the table matters: "ld TO, FROM" must come before "ld TO, BYTE", or the register in "ld
 * a, b" would be taken for a value. The first form that fits wins.
 */
#include "cartridge_kit/machine_code/instruction_set.h"

#include <algorithm>

#include "game/core/text.h"

namespace tavrel {

namespace {

using Operand = Instruction::Value;

/// An operand with a few spellings. Which one was written goes into the code at `shift`.
struct Choice {
    std::string_view operand;
    // The position in the list of spellings is shifted left by this much: "d" has position 2 in
    // TO, which adds 2 << 3 = 0x10.
    int shift;
    std::string_view spellings[8];
};
constexpr Choice CHOICES[] = {
    {"TO", 3, {"b", "c", "d", "e", "h", "l", "[hl]", "a"}},
    {"FROM", 0, {"b", "c", "d", "e", "h", "l", "[hl]", "a"}},
    {"PAIR", 4, {"bc", "de", "hl", "sp"}},
    {"PUSHED", 4, {"bc", "de", "hl", "af"}},
    {"IF", 3, {"nz", "z", "nc", "c"}},
    {"BIT", 3, {"0", "1", "2", "3", "4", "5", "6", "7"}},
};

// Takes any text, as long as it has brackets where the form has them. Whether the value exists or
// is in range is not decided here.
struct OpenOperand {
    std::string_view operand;
    Operand takes;
};
constexpr OpenOperand OPEN_OPERANDS[] = {
    {"BYTE", Operand::BYTE}, {"WORD", Operand::WORD},     {"CODE", Operand::CODE},
    {"HIGH", Operand::HIGH}, {"NEAR", Operand::DISTANCE},
};

struct Form {
    std::string_view name;
    std::string_view operands; ///< capitals stand for one of the operands above
    // The code with each choice at its first spelling. "ld d, e" is 0x40 + (2 << 3) + 3 = 0x53,
    // and "bit 3, a" is 0xCB40 + (3 << 3) + 7 = 0xCB5F.
    int code;
};

// What calculates with the stack pointer, and the eight short calls, no routine here has a use for.
// clang-format off
constexpr Form FORMS[] = {
    {"ld", "a, [bc]",     0x0A}, {"ld", "[bc], a",     0x02}, {"ld", "a, [de]",     0x1A},
    {"ld", "[de], a",     0x12}, {"ld", "a, [hl+]",    0x2A}, {"ld", "[hl+], a",    0x22},
    {"ld", "a, [hl-]",    0x3A}, {"ld", "[hl-], a",    0x32}, {"ld", "sp, hl",      0xF9},
    {"ld", "TO, FROM",    0x40}, {"ld", "TO, BYTE",    0x06}, {"ld", "PAIR, WORD",  0x01},
    {"ld", "a, [WORD]",   0xFA}, {"ld", "[WORD], a",   0xEA}, {"ldh", "a, [c]",     0xF2},
    {"ldh", "[c], a",     0xE2}, {"ldh", "a, [HIGH]",  0xF0}, {"ldh", "[HIGH], a",  0xE0},
    {"push", "PUSHED",    0xC5}, {"pop", "PUSHED",     0xC1},

    {"inc", "TO",         0x04}, {"inc", "PAIR",       0x03}, {"dec", "TO",         0x05},
    {"dec", "PAIR",       0x0B}, {"add", "hl, PAIR",   0x09},
    {"add", "a, FROM",    0x80}, {"add", "a, BYTE",    0xC6}, {"adc", "a, FROM",    0x88},
    {"adc", "a, BYTE",    0xCE}, {"sub", "FROM",       0x90}, {"sub", "BYTE",       0xD6},
    {"sbc", "a, FROM",    0x98}, {"sbc", "a, BYTE",    0xDE}, {"and", "FROM",       0xA0},
    {"and", "BYTE",       0xE6}, {"xor", "FROM",       0xA8}, {"xor", "BYTE",       0xEE},
    {"or", "FROM",        0xB0}, {"or", "BYTE",        0xF6}, {"cp", "FROM",        0xB8},
    {"cp", "BYTE",        0xFE},

    {"rlca", "",          0x07}, {"rrca", "",          0x0F}, {"rla", "",           0x17},
    {"rra", "",           0x1F}, {"daa", "",           0x27}, {"cpl", "",           0x2F},
    {"scf", "",           0x37}, {"ccf", "",           0x3F},
    {"rlc", "FROM",     0xCB00}, {"rrc", "FROM",     0xCB08}, {"rl", "FROM",      0xCB10},
    {"rr", "FROM",      0xCB18}, {"sla", "FROM",     0xCB20}, {"sra", "FROM",     0xCB28},
    {"swap", "FROM",    0xCB30}, {"srl", "FROM",     0xCB38},
    {"bit", "BIT, FROM", 0xCB40}, {"res", "BIT, FROM", 0xCB80}, {"set", "BIT, FROM", 0xCBC0},

    {"jr", "NEAR",        0x18}, {"jr", "IF, NEAR",    0x20}, {"jp", "hl",          0xE9},
    {"jp", "CODE",        0xC3}, {"jp", "IF, CODE",    0xC2}, {"call", "CODE",      0xCD},
    {"call", "IF, CODE",  0xC4}, {"ret", "",           0xC9}, {"ret", "IF",         0xC0},

    {"nop", "",           0x00}, {"halt", "",          0x76}, {"di", "",            0xF3},
    {"ei", "",            0xFB},
};
// clang-format on

bool bracketed(std::string_view text) {
    // Text that passes has at least two characters, so one can be cut off at either end.
    return text.starts_with('[') && text.ends_with(']');
}

/// Whether a written operand fits that of a form; if so, it goes into the instruction.
bool accept(std::string_view operand, std::string_view written, Instruction& instruction) {
    if (const auto choice = std::ranges::find(CHOICES, operand, &Choice::operand);
        choice != std::end(CHOICES)) {
        const auto spelling = std::ranges::find(choice->spellings, written);
        // Shorter lists are padded with empty spellings. An empty operand would match the first of
        // these, position 4 in PAIR, and add a wrong number to the code.
        if (written.empty() || spelling == std::end(choice->spellings)) {
            return false;
        }
        instruction.code += static_cast<int>(spelling - choice->spellings) << choice->shift;
        return true;
    }
    if (operand == written) {
        return true;
    }
    // Without this, "ld a, [player_x]" would fit "ld TO, BYTE", which stands earlier in the table,
    // and would load the address as a value instead of reading memory.
    if (bracketed(operand) != bracketed(written)) {
        return false;
    }
    if (bracketed(operand)) {
        operand = operand.substr(1, operand.size() - 2);
        written = written.substr(1, written.size() - 2);
    }
    const auto open = std::ranges::find(OPEN_OPERANDS, operand, &OpenOperand::operand);
    if (open == std::end(OPEN_OPERANDS)) {
        return false;
    }
    instruction.takes = open->takes;
    // This is a view into the caller's operand, so the operands must live as long as the
    // instruction is used.
    instruction.value = written;
    return true;
}

} // namespace

std::optional<Instruction> find_instruction(std::string_view name,
                                            std::span<const std::string> operands) {
    constexpr int HALT = 0x76; // stands where "ld [hl], [hl]" would
    for (const Form& form : FORMS) {
        if (form.name != name) {
            continue;
        }
        // Starts afresh for each form, because a form that fails at its second operand may already
        // have added the first one to the code.
        Instruction instruction{form.code, Operand::NONE, {}};
        std::string_view rest = form.operands;
        // Each written operand uses up one of the form's. One too many finds nothing left and
        // fails here; one too few leaves something in `rest`, which the test below notices.
        const bool fits = std::ranges::all_of(operands, [&](const std::string& written) {
            const std::size_t end = std::min(rest.find(", "), rest.size());
            const std::string_view operand = rest.substr(0, end);
            rest.remove_prefix(std::min(end + 2, rest.size()));
            return !operand.empty() && accept(operand, written, instruction);
        });
        // "ld [hl], [hl]" comes to 0x40 + (6 << 3) + 6 = 0x76, which would stop the processor
        // instead of loading.
        if (fits && rest.empty() && (instruction.code != HALT || name == "halt")) {
            return instruction;
        }
    }
    return std::nullopt;
}

} // namespace tavrel
