/*
 * Assembles the scripts of one source file into a block of bytes with labels. The blocks are
 * written first, then the things that stood below a command, and last the names are connected to
 * labels, since a name may be used before its place is known. Mistakes are collected with their
 * lines while the work goes on, so one run can report several. The writers share the current
 * scope, the current line and whether a script can come to the present place. declare_events()
 * must have filled in the event names beforehand.
 */
#include "cartridge_kit/script/script_assembler.h"

#include <algorithm>
#include <charconv>
#include <deque>

#include "cartridge_kit/script/menu_writer.h"
#include "cartridge_kit/script/movement_writer.h"
#include "cartridge_kit/script/text_encoder.h"
#include "cartridge_kit/script/text_lines.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

using Words = std::span<const std::string_view>;

// These may be written below the line that uses them instead of being named. Each must be known to
// find_kind() as well, whose answer assemble() uses without asking for null.
constexpr std::string_view INLINE_KINDS[] = {"text", "string", "movement", "menu"};

class Assembler {
public:
    Assembler(const std::string& file, const ScriptNames& names, ScriptNumbering numbering)
        : file_(file), names_(names), numbering_(numbering) {}

    AssembledScripts assemble(std::span<const SourceLine> lines) {
        for (const Statement& statement : statements_of(lines)) {
            line_ = statement.line;
            write_block(statement);
        }
        // The inlined things come after all blocks, so that their bytes do not lie between the
        // commands of a script. They get no settings: such a text stays in this block, and such a
        // menu has one column at 0 0.
        for (; !inlined_.empty(); inlined_.pop_front()) {
            const Inlined& content = inlined_.front();
            line_ = content.line;
            define(content.label, content.kind);
            (this->*find_kind(content.kind)->write)({content.label, {}, content.lines});
        }
        connect();
        return std::move(out_);
    }

private:
    struct Label {
        std::size_t at;
        std::string_view kind;
    };
    /// A place that names a label. Which one it means is known only at the end.
    struct Use {
        // Index of the first fixup; a far use has a second right behind it.
        std::size_t fixup;
        // The scope is kept because scope_ has moved on by the time the name is looked up.
        std::string scope, name;
        std::string_view kind;
        bool far;
        int line;
    };
    /// Something written below the command that uses it; it gets its place after all scripts.
    struct Inlined {
        std::string label;
        std::string_view kind;
        std::span<const SourceLine> lines;
        int line;
    };
    /// The operands of a command, taken one by one.
    struct Operands {
        Words words;
        std::span<const SourceLine> below;
    };

    KitBlock& block() { return out_.block; }

    // Does not stop the work. The message is joined before ok is cleared, because ok tells whether
    // it is the first and needs no line break in front.
    void fail(const std::string& message) {
        out_.message +=
            (out_.ok ? "" : "\n") + file_ + ":" + std::to_string(line_) + ": " + message;
        out_.ok = false;
    }

    // Puts a label at the present end of the block; if the name is taken, the first place stays. A
    // jump may lead to a label, so what follows counts as reachable again, even right after an
    // end.
    void define(const std::string& name, std::string_view kind) {
        if (!labels_.try_emplace(name, Label{block().bytes.size(), kind}).second) {
            fail(in_quotes(name) + " is there already");
        }
        reached_ = true;
    }

    // The counter is not set back between blocks, so made labels differ within a file: "yard.#1",
    // "yard.#2", then "shop.#3".
    std::string new_label() { return scope_ + ".#" + std::to_string(++made_labels_); }

    // Blocks

    /// What stands in a block, or below a command that takes such a thing.
    struct Content {
        std::string label;
        Words settings; ///< what follows the name
        std::span<const SourceLine> lines;
    };
    struct Kind {
        std::string_view name;
        void (Assembler::*write)(const Content&);
        bool takes_settings = false;
    };

    static const Kind* find_kind(std::string_view name) {
        static constexpr Kind KINDS[] = {
            {"script", &Assembler::write_script},   {"text", &Assembler::write_text, true},
            {"string", &Assembler::write_string},   {"movement", &Assembler::write_movement},
            {"menu", &Assembler::write_menu, true}, {"trainer", &Assembler::write_trainer, true},
            {"data", &Assembler::write_data},
        };
        const auto found = std::ranges::find(KINDS, name, &Kind::name);
        return found == std::end(KINDS) ? nullptr : found;
    }

    void write_block(const Statement& statement) {
        const std::vector<std::string_view> words = words_of(statement);
        if (words[0] == "events") {
            return; // declare_events() has read them
        }
        const Kind* kind = find_kind(words[0]);
        if (!kind || words.size() < 2) {
            fail(
                "a block begins with events, script, text, string, movement, menu, trainer or "
                "data, and its name");
            return;
        }
        if (words.size() > 2 && !kind->takes_settings) {
            fail(in_quotes(words[2]) + " is too much here");
        }
        // Must be set before the block is written, as labels and uses inside it take their scope
        // from here.
        scope_ = words[1];
        define(scope_, kind->name);
        (this->*kind->write)({scope_, Words(words).subspan(2), statement.below});
    }

    void write_script(const Content& content) {
        write_body(statements_of(content.lines));
        end_script();
    }

    void write_string(const Content& content) {
        const EncodedText text = encode_string(content.lines.empty() ? "" : content.lines[0].text);
        check(text, line_);
        block().add(text.bytes);
    }

    void write_movement(const Content& content) {
        const WrittenMovement movement = tavrel::write_movement(statements_of(content.lines));
        check(movement, movement.line);
        block().add(movement.bytes);
    }

    void write_menu(const Content& content) {
        // The label carries the file's name already, because the menu marks further labels
        // straight in the block, where connect() does not add it.
        check(tavrel::write_menu(block(), file_ + "." + content.label, content.settings,
                                 statements_of(content.lines)),
              line_);
    }

    void check(const Result& result, int line) {
        line_ = line;
        if (!result.ok) {
            fail(result.message);
        }
    }

    void write_text(const Content& content) {
        const DisplayLines display = display_lines(content.lines);
        if (!display.ok) {
            check(display, display.line);
            return;
        }
        const EncodedText text = encode_text(display.text);
        check(text, line_);
        if (content.settings.empty()) {
            block().add(text.bytes);
            return;
        }
        if (content.settings[0] != "elsewhere") {
            fail("a text is kept here or \"elsewhere\"");
        }
        // The block gets a stub that names this label, and the text itself goes into the other
        // block under it. The name is complete from the start, since neither side passes through
        // connect().
        const std::string far = file_ + "." + content.label + ".text";
        block().add_text_stub(far);
        out_.elsewhere.mark(far);
        out_.elsewhere.add(text.bytes);
    }

    /// The record of a trainer who waits on a map, and right after it the script for later.
    void write_trainer(const Content& content) {
        const Words settings = content.settings;
        const std::vector<Statement> sections = statements_of(content.lines);
        if (settings.size() != 3) {
            fail("a trainer's line goes on with the class, the number and the event");
            return;
        }
        // The source gives class, number and event, but the record begins with the event, so the
        // words are split into two lists. The record takes 12 bytes before its script: 2 for the
        // event, 1 each for class and number, 2 for each of the three texts and 2 for the script's
        // address.
        Operands event{settings.subspan(2), {}}, number{settings.first(2), {}};
        write_operand("event", event);
        write_operand("class", number);
        write_operand("byte", number);
        const std::string after = scope_ + ".after";
        for (const std::string_view name : {"before", "beaten", "won"}) {
            const auto section = std::ranges::find(sections, name, &Statement::text);
            if (section == sections.end()) {
                // A part left out still takes its place, or the addresses behind it would move.
                block().add_word(0);
            } else {
                Operands text{{}, section->below};
                write_operand("text", text);
            }
        }
        refer(after, "script", false);
        // The script begins right behind its own address. This also marks the place as reachable,
        // so a trainer without "after" or "later" still gets an end.
        define(after, "script");
        for (const Statement& section : sections) {
            line_ = section.line;
            if (section.text == "after" || section.text == "later") {
                if (section.text == "later") {
                    Operands none;
                    write_command("endifjustbattled", none);
                }
                write_body(statements_of(section.below));
            } else if (section.text != "before" && section.text != "beaten" &&
                       section.text != "won") {
                fail("a trainer has the parts before, beaten, won, after and later");
            }
        }
        end_script();
    }

    void write_data(const Content& content) {
        for (const Statement& statement : statements_of(content.lines)) {
            line_ = statement.line;
            const std::vector<std::string_view> words = words_of(statement);
            if (!find_operand_kind(words[0])) {
                fail(in_quotes(words[0]) + " is no kind of data");
                continue;
            }
            Operands operands{Words(words).subspan(1), statement.below};
            // Runs once even without a word, so that "text" can take what stands below it and a
            // lone "byte" is reported as missing. "byte 1 2 3" writes three bytes.
            do {
                write_operand(words[0], operands);
            } while (!operands.words.empty());
            refuse_rest(operands);
        }
    }

    // Scripts

    void write_body(std::span<const Statement> statements) {
        // The header has no step, because write_choice() takes an "else" along with its "if" and
        // answers where to go on.
        for (std::size_t i = 0; i < statements.size();) {
            const Statement& statement = statements[i];
            line_ = statement.line;
            const std::vector<std::string_view> words = words_of(statement);
            if (words[0] == "if" || words[0] == "unless") {
                i = write_choice(statements, i, words);
                continue;
            }
            ++i;
            if (words[0] == "third" || words[0] == "first_two") {
                // Comparing the two answers makes "first_two" hold exactly where "third" does not.
                if ((words[0] == "third") == (numbering_ == ScriptNumbering::QUENLOE)) {
                    write_body(statements_of(statement.below));
                }
            } else if (words.size() == 1 && words[0].ends_with(':') && statement.below.empty()) {
                // "again:" in the script "yard" defines "yard.again", so another script may use
                // the same word.
                define(scope_ + "." + std::string(words[0].substr(0, words[0].size() - 1)),
                       "script");
            } else if (words[0] == "else") {
                fail("there is no \"if\" above this \"else\"");
            } else {
                write_statement(words, statement.below);
            }
        }
    }

    /// An "if" with its "else"; answers which statement comes next.
    std::size_t write_choice(std::span<const Statement> statements, std::size_t at, Words words) {
        // The jump tests the opposite of what is written and leads past the branch: "if value is
        // 2" becomes ifnotequal with 2, and "if yes" becomes yesorno and then iffalse.
        const bool wanted = words[0] == "if";
        const std::string other = new_label(), end = new_label();
        words = words.subspan(1);
        if (words.size() == 3 && words[0] == "value" && words[1] == "is") {
            write_branch(wanted ? "ifnotequal" : "ifequal", {words[2]}, other);
        } else if (words.empty()) {
            fail("a question must follow, such as \"if yes\" or \"if value is 2\"");
        } else {
            write_statement(words, {});
            write_branch(wanted ? "iffalse" : "iftrue", {}, other);
        }
        write_body(statements_of(statements[at].below));
        ++at;
        const std::vector<std::string_view> next =
            at < statements.size() ? words_of(statements[at]) : std::vector<std::string_view>{};
        if (next.empty() || next[0] != "else") {
            define(other, "script");
            return at;
        }
        // Must be read before the next label is defined, which sets reached_ to true. If the
        // branch has ended by itself, as after "talk", no jump over the "else" is needed.
        const bool needs_end = reached_;
        if (needs_end) {
            write_branch("sjump", {}, end);
        }
        define(other, "script");
        line_ = statements[at].line;
        if (next.size() > 1 && (next[1] == "if" || next[1] == "unless")) {
            // The same "else" is passed on without its first word, so the lines below it become
            // the branch of the inner "if", which also takes a further "else".
            at = write_choice(statements, at, Words(next).subspan(1));
        } else {
            write_body(statements_of(statements[at++].below));
        }
        // Without this label reached_ stays as the "else" left it: if both branches end, no
        // needless end is added.
        if (needs_end) {
            define(end, "script");
        }
        return at;
    }

    void write_statement(Words words, std::span<const SourceLine> below) {
        Operands operands{words.subspan(1), below};
        if (const PlainWord* plain = find_plain_word(words[0])) {
            for (const std::string_view name : words_of(plain->commands)) {
                write_command(name, operands);
            }
        } else {
            write_command(words[0], operands);
        }
        refuse_rest(operands);
    }

    void write_branch(std::string_view name, std::vector<std::string_view> words,
                      std::string_view target) {
        // The target goes last, where the jumps have their script operand, as in "byte script" of
        // ifequal.
        words.push_back(target);
        Operands operands{words, {}};
        write_command(name, operands);
    }

    void write_command(std::string_view name, Operands& operands) {
        const KitCommand* command = find_command(name, numbering_);
        if (!command) {
            fail("there is no command " + in_quotes(name) + " in this edition");
            // Drops the operands, so that refuse_rest() does not report the same line again.
            operands = {};
            return;
        }
        block().add(numbering_ == ScriptNumbering::QUENLOE ? command->quenloe : command->first_two);
        for (const std::string_view kind : words_of(command->operands)) {
            // Comes from the table and uses up no operand: "morning" writes 43 and then 1.
            if (kind.starts_with('=')) {
                block().add(number_of_text(kind.substr(1)));
            } else {
                write_operand(kind, operands);
            }
        }
        reached_ = !command->ends;
    }

    // Adds an end where the script could run on past its last line into the bytes behind it.
    void end_script() {
        if (reached_) {
            Operands none;
            write_command("end", none);
        }
    }

    void refuse_rest(const Operands& operands) {
        if (!operands.words.empty()) {
            fail(in_quotes(operands.words[0]) + " is too much here");
        } else if (!operands.below.empty()) {
            fail("nothing can stand below this line");
        }
    }

    // Operands

    void write_operand(std::string_view name, Operands& operands) {
        const OperandKind& kind = *find_operand_kind(name);
        const bool refers = kind.form == OperandKind::ADDRESS || kind.form == OperandKind::FAR;
        if (operands.words.empty()) {
            if (operands.below.empty() || !std::ranges::count(INLINE_KINDS, name)) {
                fail("a " + std::string(name) + " is missing here");
                return;
            }
            const std::string label = new_label();
            inlined_.push_back({label, kind.name, operands.below, line_});
            // Used up now, so of the two texts of winlosstext at most one can stand below.
            operands.below = {};
            refer(label, kind.name, false);
            return;
        }
        const std::string_view word = operands.words[0];
        operands.words = operands.words.subspan(1);
        if (refers) {
            const bool far = kind.form == OperandKind::FAR;
            refer(std::string(word), far ? kind.name.substr(4) : kind.name, far);
            return;
        }
        const std::optional<std::int64_t> number = number_of(kind, word);
        // Gives 256 for one byte and 65536 for two. Money stops at six digits, though three bytes
        // could hold more.
        const std::int64_t limit =
            kind.form == OperandKind::MONEY ? 1000000 : 1ll << 8 * kind.bytes;
        if (!number) {
            fail("there is no " + std::string(name) + " " + in_quotes(word));
        } else if (*number < 0 || *number >= limit) {
            fail(in_quotes(word) + " is too large");
        } else if (kind.form == OperandKind::MONEY) {
            // Each byte takes two decimal digits, one in each half: 123456 becomes 0x12, 0x34,
            // 0x56.
            for (const std::int64_t part : {*number / 10000, *number / 100 % 100, *number % 100}) {
                block().add(part / 10 << 4 | part % 10);
            }
        } else if (kind.form == OperandKind::MAP) {
            // 24/7 arrives as 24 * 256 + 7 = 6151 and is written as 24, then 7.
            block().add(*number >> 8);
            block().add(*number & 0xFF);
        } else if (kind.bytes == 1) {
            block().add(*number);
        } else {
            block().add_word(*number);
        }
    }

    /// A name, a number, a hexadecimal number after "$" or a map as "24/7".
    std::optional<std::int64_t> number_of(const OperandKind& kind, std::string_view word) const {
        // A known name comes before a number, so a name made of digits would win.
        if (const std::optional<int> number = names_.find(kind.name, word)) {
            return *number;
        }
        const auto read = [](std::string_view digits, int base) -> std::optional<std::int64_t> {
            std::int64_t number = 0;
            const char* end = digits.data() + digits.size();
            const auto [last, error] = std::from_chars(digits.data(), end, number, base);
            // The whole word must be used up: "12x" is no number, nor is an empty word or one too
            // large for 64 bits.
            return error == std::errc{} && last == end ? std::optional(number) : std::nullopt;
        };
        if (kind.form == OperandKind::MAP) {
            // Without a slash this is the last character, so nothing is left for the number behind
            // it and "24" is refused.
            const std::size_t slash = std::min(word.find('/'), word.size() - 1);
            const auto group = read(word.substr(0, slash), 10),
                       number = read(word.substr(slash + 1), 10);
            // The bound keeps the number out of the group's byte: 1/300 would otherwise come out
            // as 2/44.
            return group && number && *number < 256 ? std::optional(*group * 256 + *number)
                                                    : std::nullopt;
        }
        return word.starts_with('$') ? read(word.substr(1), 16) : read(word, 10);
    }

    void refer(const std::string& name, std::string_view kind, bool far) {
        // The index is taken before the fixup is added, so it is the one the new fixup gets. Its
        // label stays empty until connect().
        uses_.push_back({block().fixups.size(), scope_, name, kind, far, line_});
        if (far) {
            block().add_far({});
        } else {
            block().add_near({});
        }
    }

    /// Finds what each name means: something of the same script, of the file or, where the command
    /// carries a bank, of another file.
    void connect() {
        for (const Use& use : uses_) {
            line_ = use.line;
            // Labels of the same block come first, so "again" inside it hides a block called
            // "again". A made label already carries its scope and is found by the second search.
            auto label = labels_.find(use.scope + "." + use.name);
            label = label == labels_.end() ? labels_.find(use.name) : label;
            // Stays like this for a far use that has a dot in its name and is unknown here: the
            // name is taken as complete, with another file's name in front.
            std::string target = use.name;
            if (label != labels_.end()) {
                target = file_ + "." + label->first;
                // An operand of the kind "data" takes a label of any kind.
                if (label->second.kind != use.kind && use.kind != "data") {
                    fail(in_quotes(use.name) + " is a " + std::string(label->second.kind) +
                         ", but a " + std::string(use.kind) + " is needed");
                }
            } else if (!use.far || use.name.find('.') == use.name.npos) {
                fail("there is no " + std::string(use.kind) + " " + in_quotes(use.name) +
                     " in this file");
            }
            for (std::size_t i = 0; i <= (use.far ? 1u : 0u); ++i) {
                block().fixups[use.fixup + i].label = target;
            }
        }
        // Labels without a use are handed out as well, so that other files can name them.
        for (const auto& [name, label] : labels_) {
            block().labels[file_ + "." + name] = label.at;
        }
    }

    const std::string file_;
    const ScriptNames& names_;
    const ScriptNumbering numbering_;
    AssembledScripts out_;

    std::map<std::string, Label, std::less<>> labels_; ///< without the file's name
    std::vector<Use> uses_;
    std::deque<Inlined> inlined_;
    std::string scope_; ///< the block that is being written
    int made_labels_ = 0;
    // The line that fail() reports, to be set before anything that can fail.
    int line_ = 0;
    bool reached_ = false; ///< whether a script can come to the present place
};

} // namespace

// Must run before assemble_scripts(), which skips these blocks and takes the names as they are.
// Each statement below "events" is one name as a whole.
void declare_events(std::span<const SourceLine> lines, ScriptNames& names) {
    for (const Statement& block : statements_of(lines)) {
        if (block.text == "events") {
            for (const Statement& event : statements_of(block.below)) {
                names.add_event(std::string(event.text));
            }
        }
    }
}

// Each call has an assembler of its own, so labels and the counter for made labels begin anew. The
// result comes back even when something failed, so ok must be looked at before its bytes are used.
AssembledScripts assemble_scripts(const std::string& file, std::span<const SourceLine> lines,
                                  const ScriptNames& names, ScriptNumbering numbering) {
    return Assembler(file, names, numbering).assemble(lines);
}

} // namespace tavrel
