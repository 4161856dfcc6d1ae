/*
 * Turns the lines of one file into bytes in a single run, then goes through the labels that were
 * used. A line that ends with a colon marks a label; others become instructions or data. A value
 * that names a label becomes a fixup of the block, or for a short jump a zero byte that is filled
 * in at the end, since the label may stand further below. Faults are collected with their lines,
 * and a single one turns the result into a refusal.
 */
#include "cartridge_kit/machine_code/machine_assembler.h"

#include <charconv>
#include <optional>
#include <vector>

#include "cartridge_kit/machine_code/instruction_set.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

using Operand = Instruction::Value;

// "ldh" reaches addresses from here on, and its code holds just their last byte.
constexpr int HIGH_MEMORY = 0xFF00;

/// "12" or "$FF".
std::optional<int> plain_number(std::string_view text) {
    const bool hexadecimal = text.starts_with('$');
    text.remove_prefix(hexadecimal ? 1 : 0);
    int number = 0;
    const auto [end, error] =
        std::from_chars(text.data(), text.data() + text.size(), number, hexadecimal ? 16 : 10);
    // The number must use up the whole text, so "12x" is none. That is how names and numbers are
    // told apart later.
    const bool whole = error == std::errc() && end == text.data() + text.size();
    return whole && number >= -0xFFFF && number <= 0xFFFF ? std::optional(number) : std::nullopt;
}

/// What lies between the commas, without any blanks.
std::vector<std::string> operands_of(std::string_view text) {
    // Instruction forms are matched letter by letter, so blanks have to go first: "[ hl+ ]"
    // becomes "[hl+]", and "path + 4" becomes "path+4".
    std::string dense;
    for (const char c : text) {
        if (c != ' ' && c != '\t') {
            dense += c;
        }
    }
    return dense.empty() ? std::vector<std::string>() : split_text(dense, ',');
}

// Good for one call of assemble(), which moves the code out and leaves the lists as they are. The
// file name and the numbers are held by reference and must outlive it.
class Assembler {
public:
    Assembler(const std::string& file, const MachineNumbers& numbers)
        : file_(file), numbers_(numbers) {}

    MachineCode assemble(std::span<const SourceLine> lines) {
        for (const SourceLine& line : lines) {
            line_ = line.number;
            if (line.text.ends_with(':')) {
                mark(std::string_view(line.text).substr(0, line.text.size() - 1));
            } else if (!line.text.empty()) {
                write(line.text);
            }
        }
        for (const Use& use : uses_) {
            // Messages name the line in `line_`, which by now is the last of the file, so it goes
            // back to where the label was used.
            line_ = use.line;
            resolve(use);
        }
        if (!problems_.empty()) {
            // Replaces the result's state and message; the block keeps the bytes written so far.
            static_cast<Result&>(code_) = Result::refusal(join_texts(problems_, "\n"));
        }
        return std::move(code_);
    }

private:
    struct Term { ///< a number, or a place and a distance from it
        std::string label;
        int number = 0;
        bool bank = false;
    };
    struct Use { ///< of a label that may stand further below
        int line;
        std::string label;
        std::size_t fixup; ///< or, of a short jump, its byte
        bool is_jump;
    };

    void fail(const std::string& message) {
        problems_.push_back(file_ + ", line " + std::to_string(line_) + ": " + message + ".");
    }

    // In the file "harbour", "fisher" becomes "harbour.fisher", while "town.hello" and
    // "@print_text" stay as they are.
    std::string full_name(std::string_view name) const {
        const bool written_out = name.starts_with('@') || name.find('.') != name.npos;
        return written_out ? std::string(name) : file_ + "." + std::string(name);
    }

    void mark(std::string_view name) {
        // These characters separate or enclose operands. A label "a+1" could never be used, as it
        // would be read as the place "a" and a distance of 1.
        if (name.empty() || name.find_first_of(" \t,+-()[]") != name.npos) {
            // A given number is looked up before a label when a value is read, so a label of the
            // same name would be hidden by it.
            fail(in_quotes(name) + " is no name");
        } else if (numbers_.contains(name) || code_.block.labels.contains(full_name(name))) {
            fail(in_quotes(name) + " is there already");
        }
        code_.block.mark(full_name(name));
    }

    void write(std::string_view line) {
        // The line must begin with its name, as a leading blank would leave the name empty.
        // Without any blank the whole line is the name and the operands are empty.
        const std::size_t blank = std::min(line.find_first_of(" \t"), line.size());
        const std::string_view name = line.substr(0, blank);
        const std::vector<std::string> operands = operands_of(line.substr(blank));
        if (name == "byte" || name == "word") {
            for (const std::string& operand : operands) {
                add_value(name == "byte" ? Operand::BYTE : Operand::WORD, operand);
            }
            if (operands.empty()) {
                fail("a value must follow " + in_quotes(name));
            }
            return;
        }
        // The instruction's value points into `operands`, which therefore has to stay until the
        // value is added.
        const std::optional<Instruction> instruction = find_instruction(name, operands);
        if (!instruction) {
            fail("the processor knows no " + in_quotes(line));
            return;
        }
        // "swap a" is 0xCB37: the prefix 0xCB goes first, then 0x37.
        if (instruction->code > 0xFF) {
            code_.block.add(instruction->code >> 8);
        }
        code_.block.add(instruction->code & 0xFF);
        if (instruction->takes != Operand::NONE) {
            add_value(instruction->takes, instruction->value);
        }
    }

    /// "7", "player_x", "path + 4", "bank(path)".
    Term term_of(std::string_view text) {
        constexpr std::string_view BANK = "bank(";
        Term term;
        if (text.starts_with(BANK) && text.ends_with(')')) {
            term.bank = true;
            term.label = text.substr(BANK.size(), text.size() - BANK.size() - 1);
            return term;
        }
        // A sign at the very start belongs to the number: "-5" stays whole, while "path-4" is
        // split into "path" and -4.
        if (const std::size_t sign = text.find_last_of("+-"); sign != text.npos && sign > 0) {
            const std::optional<int> distance = plain_number(text.substr(sign + 1));
            if (!distance) {
                fail("a number must stand behind the sign in " + in_quotes(text));
            }
            term.number = text[sign] == '-' ? -distance.value_or(0) : distance.value_or(0);
            text = text.substr(0, sign);
        }
        if (const auto known = numbers_.find(text); known != numbers_.end()) {
            term.number += known->second;
        } else if (const std::optional<int> number = plain_number(text)) {
            term.number += *number;
        } else {
            // Whatever is neither a given name nor a number is taken for a label; resolve() finds
            // out whether this file must have it.
            term.label = text;
        }
        return term;
    }

    void add_value(Operand kind, std::string_view text) {
        KitBlock& block = code_.block;
        // A short jump takes a label and nothing else, so its text does not go through term_of().
        // The zero holds the place of the distance, so that labels further below get their right
        // positions.
        if (kind == Operand::DISTANCE) {
            uses_.push_back({line_, std::string(text), block.size(), true});
            block.add(0);
            return;
        }
        const Term term = term_of(text);
        const bool is_word = kind == Operand::WORD || kind == Operand::CODE;
        if (term.label.empty()) {
            // A byte may be written with or without a sign, from -128 to 255; a word runs from 0
            // to 65535, and a high address from $FF00 to $FFFF.
            const int lowest = kind == Operand::HIGH ? HIGH_MEMORY : is_word ? 0 : -128;
            const int highest = is_word || kind == Operand::HIGH ? 0xFFFF : 0xFF;
            if (term.number < lowest || term.number > highest) {
                fail(in_quotes(text) + " does not fit here");
            }
            // The low byte goes first: the word $1234 becomes $34, $12. A byte of -1 becomes $FF,
            // and the high address $FF44 leaves $44.
            block.add(term.number & 0xFF);
            if (is_word) {
                block.add(term.number >> 8);
            }
            return;
        }
        // An address needs a word and a bank number needs a byte, so a label passes if exactly one
        // of the two flags is set. A high address must be a number that is known already.
        if (is_word == term.bank || kind == Operand::HIGH) {
            fail("there is no number " + in_quotes(text));
            return;
        }
        uses_.push_back({line_, term.label, block.fixups.size(), false});
        if (term.bank) {
            block.add_bank(full_name(term.label));
        } else if (kind == Operand::CODE) {
            block.add_code_address(full_name(term.label), term.number);
        } else {
            block.add_address(full_name(term.label), term.number);
        }
    }

    void resolve(const Use& use) {
        const std::string label = full_name(use.label);
        const auto place = code_.block.labels.find(label);
        const bool found = place != code_.block.labels.end();
        // A name that full_name() had to complete belongs to this file and must be here. One that
        // was written out may lie elsewhere and is left to its fixup, except for a short jump,
        // whose distance is calculated now.
        if (!found && (use.is_jump || label != use.label)) {
            fail("there is no " + in_quotes(use.label) + " in this file");
        }
        if (!found || !use.is_jump) {
            return;
        }
        // The processor counts from behind the distance byte. A "jr" at 10 has that byte at 11;
        // with its label at 8 the distance is 8 - 11 - 1 = -4, stored as 0xFC. Signed numbers are
        // needed for jumps backwards.
        const std::int64_t distance =
            static_cast<std::int64_t>(place->second) - static_cast<std::int64_t>(use.fixup) - 1;
        if (distance < -128 || distance > 127) {
            fail(in_quotes(use.label) + " is too far away for \"jr\": take \"jp\"");
        }
        code_.block.bytes[use.fixup] = static_cast<std::uint8_t>(distance);
    }

    const std::string& file_;
    const MachineNumbers& numbers_;
    MachineCode code_;
    std::vector<Use> uses_;
    std::vector<std::string> problems_;
    int line_ = 0;
};

} // namespace

MachineCode assemble_machine_code(const std::string& file, std::span<const SourceLine> lines,
                                  const MachineNumbers& numbers) {
    return Assembler(file, numbers).assemble(lines);
}

} // namespace tavrel
