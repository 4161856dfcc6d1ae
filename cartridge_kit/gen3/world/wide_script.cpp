/*
 * Turns the written lines of one file into labelled blocks of script code, movement lists and
 * texts. place_wide_scripts starts a Writer, whose write() splits the lines into statements and
 * lets the first word of each choose the builder for the lines below it. The builders look words
 * up in the tables at the top and then in the kit's names, and point to other blocks by label
 * rather than by address. Mistakes go to complain() with their line and the work goes on, so one
 * run can report many. wide_speech lays out the spoken lines, both for named texts and for those
 * inside talks and battles.
 */
#include "cartridge_kit/gen3/world/wide_script.h"

#include <algorithm>

#include "cartridge_kit/country_words.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

/// A command that all editions know, with the width of each operand in bytes.
struct Command {
    std::string_view name;
    int code;
    // One digit for each operand: "11122" means three single bytes and two words, so a warp takes
    // 7 bytes after its code.
    std::string_view widths;
};
// Rows are found by name, so their order is free. script() reads widths that begin with "11" as a
// map, so a new command may begin that way only if its first two bytes are a map's two numbers.
constexpr Command COMMANDS[] = {
    {"end", 2, ""},
    {"return", 3, ""},
    {"call", 4, "4"},
    {"goto", 5, "4"},
    {"goto_if", 6, "14"},
    {"call_if", 7, "14"},
    {"gotostd", 8, "1"},
    {"callstd", 9, "1"},
    {"loadword", 15, "14"},
    {"setvar", 22, "22"},
    {"addvar", 23, "22"},
    {"subvar", 24, "22"},
    {"copyvar", 25, "22"},
    {"compare", 33, "22"},
    {"waitstate", 39, ""},
    {"delay", 40, "2"},
    {"setflag", 41, "2"},
    {"clearflag", 42, "2"},
    {"checkflag", 43, "2"},
    {"playse", 47, "2"},
    {"warp", 57, "11122"},
    {"warphole", 60, "11"},
    {"setwarp", 62, "11122"},
    {"setdynamicwarp", 63, "11122"},
    {"setdivewarp", 64, "11122"},
    {"setholewarp", 65, "11122"},
    {"setescapewarp", 196, "11122"},
    {"applymovement", 79, "24"},
    {"waitmovement", 81, "2"},
    {"removeobject", 83, "2"},
    {"addobject", 85, "2"},
    {"setobjectxy", 87, "222"},
    {"faceplayer", 90, ""},
    {"turnobject", 91, "21"},
    {"setobjectmovementtype", 101, "21"},
    {"waitmessage", 102, ""},
    {"message", 103, "4"},
    {"closemessage", 104, ""},
    {"lockall", 105, ""},
    {"lock", 106, ""},
    {"releaseall", 107, ""},
    {"release", 108, ""},
    {"waitbuttonpress", 109, ""},
    {"random", 143, "2"},
    {"setmetatile", 162, "2222"},
};
// Stands outside COMMANDS, so a script block cannot use it by name; battle() writes it with its
// own operands.
constexpr int TRAINER_BATTLE = 92;

/// Steps as scripts order them: in Falvik, Pellisk and Thessol, and in Hadrune and Wenthal.
struct Step {
    std::string_view word;
    // steps() takes `other` where the kit is of the HAWE group and `tolquay` elsewhere:
    // "rush_down" is 29 there and 21 here.
    int tolquay, other;
};
constexpr Step STEPS[] = {
    {"look_down", 0, 0},   {"look_up", 1, 1},   {"look_left", 2, 2},   {"look_right", 3, 3},
    {"down", 8, 16},       {"up", 9, 17},       {"left", 10, 18},      {"right", 11, 19},
    {"rush_down", 21, 29}, {"rush_up", 22, 30}, {"rush_left", 23, 31}, {"rush_right", 24, 32},
    {"hop_down", 70, 82},  {"hop_up", 71, 83},  {"hop_left", 72, 84},  {"hop_right", 73, 85},
    {"wait", 20, 28},      {"alarm", 86, 98},   {"hide", 84, 96},      {"show", 85, 97},
};
constexpr int STEPS_END = 254;

/// Numbers that commands take by name.
struct Word {
    std::string_view word;
    int number;
};
// Kept apart from STEPS because the same word has another number there: "down" is 1 as an operand,
// but 8 or 16 as a step.
constexpr Word WORDS[] = {
    {"less", 0},
    {"equal", 1},
    {"greater", 2},
    {"unequal", 5},
    {"happened", 1},
    {"down", 1},
    {"up", 2},
    {"left", 3},
    {"right", 4},
    {"player", 255},
    {"me", 0x800F},
    {"result", 0x800D},
    {"gate_state", 0x4030},
};

constexpr std::string_view BLOCKS[] = {"talk",  "sign", "battle", "script", "text",
                                       "steps", "says", "beaten", "later"};

// Keeps references to the file's name and the people, so it must not outlive what the caller
// passed in. place_wide_scripts uses it within a single statement.
class Writer {
public:
    Writer(Gen3Kit& kit, const std::string& file,
           const std::map<std::string, int, std::less<>>& people)
        : kit_(kit), file_(file), people_(people) {}

    void write(std::span<const SourceLine> lines) {
        for (const Statement& block : statements_of(lines)) {
            const std::vector<std::string_view> words = words_of(block);
            if (std::ranges::find(BLOCKS, words[0]) == std::end(BLOCKS) || words.size() < 2) {
                complain(block.line, "Nothing is called " + std::string(words[0]) + " here.");
                continue;
            }
            // The kind of block is no part of the label: "text fisher" and "talk fisher" in one
            // file would both claim FILE.fisher.
            const std::string label = file_ + "." + std::string(words[1]);
            if (words[0] == "text") {
                kit_.place(label, kit_.string(wide_speech(kit_, file_, block.below)));
            } else if (words[0] == "steps") {
                kit_.place(label, steps(block));
            } else {
                // Whatever is not text, steps, script or battle becomes a talk, and only "sign"
                // changes how that is shown.
                kit_.place(label, words[0] == "script"   ? script(block)
                                  : words[0] == "battle" ? battle(block, words)
                                                         : talk(block, words[0] == "sign"));
            }
        }
    }

private:
    void complain(int line, const std::string& what) { kit_.complain(file_, line, what); }

    // Writes the code alone; the caller must add operands that fit the row's widths. The name has
    // to stand in COMMANDS, as the row is used without a check.
    static void add(KitBlock& code, std::string_view command) {
        const auto* row = std::ranges::find(COMMANDS, command, &Command::name);
        code.add(row->code);
    }

    std::string text_label(std::span<const SourceLine> lines) {
        return kit_.text_label(wide_speech(kit_, file_, lines));
    }

    /// Somebody stops, turns round and says something; a sign does not turn.
    KitBlock talk(const Statement& block, bool is_sign) {
        constexpr int NPC = 2, SIGN = 3;
        KitBlock code;
        add(code, "loadword");
        // The operands follow the widths "14" of loadword: a byte 0, then the pointer. A sign thus
        // becomes 15, 0, pointer, 9, 3, 2.
        code.add(0);
        code.add_pointer(text_label(block.below));
        add(code, "callstd");
        code.add(is_sign ? SIGN : NPC);
        add(code, "end");
        return code;
    }

    /// "battle pip PUPIL.2", with what is said before, on the spot, and ever after.
    KitBlock battle(const Statement& block, const std::vector<std::string_view>& words) {
        std::map<std::string_view, std::span<const SourceLine>> speeches;
        for (const Statement& part : statements_of(block.below)) {
            // Keyed by heading, so "says" written twice counts once and the later one stays.
            speeches[part.text] = part.below;
        }
        const auto trainer =
            kit_.names.find("trainer", words.size() > 2 ? words[2] : std::string_view());
        if (!trainer || speeches.size() != 3) {
            complain(block.line, "A trainer is somebody of trainers.txt who says three things.");
            return {};
        }
        KitBlock code;
        // Code, a byte 0, the trainer and a 0 as words, then two pointers: what is said before and
        // on the spot. The code after these is what runs once the trainer has been beaten, which
        // is why "later" follows as an ordinary talk.
        code.add({TRAINER_BATTLE, 0});
        code.add_words({*trainer, 0});
        code.add_pointer(text_label(speeches["says"]));
        code.add_pointer(text_label(speeches["beaten"]));
        add(code, "loadword");
        code.add(0);
        code.add_pointer(text_label(speeches["later"]));
        add(code, "callstd");
        code.add(2);
        add(code, "end");
        return code;
    }

    // "down down hide" becomes 16, 16, 96, 254 for HAWE and 8, 8, 84, 254 otherwise. Unknown words
    // are left out after a complaint, and line breaks mean nothing.
    Bytes steps(const Statement& block) {
        Bytes bytes;
        for (const SourceLine& line : block.below) {
            for (const std::string_view word : words_of(line.text)) {
                const auto* step = std::ranges::find(STEPS, word, &Step::word);
                if (step == std::end(STEPS)) {
                    complain(line.number, "Nobody can " + std::string(word) + ".");
                    continue;
                }
                bytes.push_back(static_cast<std::uint8_t>(
                    kit_.is(Gen3Group::HAWE) ? step->other : step->tolquay));
            }
        }
        // Added even to an empty list, since the game reads steps until it meets this number.
        bytes.push_back(STEPS_END);
        return bytes;
    }

    // The first match wins, in this order: hexadecimal, plain number, WORDS, people of the file,
    // events. Somebody called "up" would therefore be read as 2. An unknown word gives 0 after the
    // complaint, so that the operand still fills its place.
    int number(int line, std::string_view word) {
        if (word.starts_with("0x")) {
            return static_cast<int>(std::strtol(std::string(word).c_str(), nullptr, 16));
        }
        if (const int value = number_word(word); value >= 0) {
            return value;
        }
        const auto* known = std::ranges::find(WORDS, word, &Word::word);
        if (known != std::end(WORDS)) {
            return known->number;
        }
        if (const auto person = people_.find(word); person != people_.end()) {
            return person->second;
        }
        if (const auto event = kit_.names.find("event", word)) {
            return *event;
        }
        complain(line, "Nobody knows " + std::string(word) + ".");
        return 0;
    }

    // A four-byte operand is a bare number if it begins with 0x, otherwise a label. In the file
    // "sedge", "goto again" points to "sedge.again", while a word with a dot is taken whole and so
    // reaches other files.
    void add_operand(KitBlock& code, int line, char width, std::string_view word) {
        if (width == '4' && word.starts_with("0x")) {
            code.add_long(number(line, word));
        } else if (width == '4') {
            code.add_pointer(word.find('.') == word.npos ? file_ + "." + std::string(word)
                                                         : std::string(word));
        } else if (width == '2') {
            code.add_word(number(line, word));
        } else {
            code.add(number(line, word));
        }
    }

    // The block holds just what its lines say. No "end" is added, so the writer of the script must
    // close it.
    KitBlock script(const Statement& block) {
        KitBlock code;
        for (const SourceLine& line : block.below) {
            std::vector<std::string_view> words = words_of(line.text);
            if (words.empty()) {
                continue;
            }
            const auto* command = std::ranges::find(COMMANDS, words[0], &Command::name);
            if (command == std::end(COMMANDS)) {
                complain(line.number, "No script can " + std::string(words[0]) + ".");
                continue;
            }
            code.add(command->code);
            std::string_view widths = command->widths;
            std::size_t next = 1;
            if (widths.starts_with("11") && words.size() > 1) { // a map stands for its two numbers
                const auto map = kit_.names.find("map", words[1]);
                if (!map) {
                    complain(line.number, "There is no map " + std::string(words[1]) + ".");
                }
                // Map number 0x0312 is stored as 3 and 18. An unknown map is stored as 0 and 0, so
                // that the remaining operands can still be checked.
                code.add({map.value_or(0) >> 8, map.value_or(0) & 255});
                widths.remove_prefix(2);
                next = 2;
            }
            // For "warp MAP 0 5 7" there are 5 - 2 = 3 words left for the widths "122". The
            // subtraction cannot go below zero, as `next` is 2 only where there are at least two
            // words.
            if (words.size() - next != widths.size()) {
                complain(line.number, format_text("%s takes %zu words more.",
                                                  std::string(words[0]).c_str(), widths.size()));
                continue;
            }
            for (const char width : widths) {
                add_operand(code, line.number, width, words[next++]);
            }
        }
        return code;
    }

    Gen3Kit& kit_;
    const std::string& file_;
    const std::map<std::string, int, std::less<>>& people_;
};

} // namespace

void place_wide_scripts(Gen3Kit& kit, const std::string& file, std::span<const SourceLine> lines,
                        const std::map<std::string, int, std::less<>>& people) {
    Writer(kit, file, people).write(lines);
}

// Marks stand between lines, never after the last. Lines A, B, C, a blank one and D give
// "A\nB<SCROLL>C<PAGE>D".
std::string wide_speech(Gen3Kit& kit, const std::string& file, std::span<const SourceLine> lines) {
    constexpr std::size_t WIDTH = 38, ROWS = 2;
    std::string speech;
    std::size_t rows = 0;
    bool new_box = false;
    for (const SourceLine& line : lines) {
        if (line.text.empty()) {
            // Blank lines before the first words open no box, and several in a row open only one.
            // At the end they add nothing, because the mark is written with the next line.
            new_box = rows > 0;
            continue;
        }
        if (character_count(line.text) > WIDTH) {
            kit.complain(file, line.number,
                         format_text("There is room for %zu letters in a line.", WIDTH));
        }
        if (new_box) {
            speech += "<PAGE>";
            // Counting starts anew, so the second line of the new box gets a line break and not a
            // scroll.
            rows = 0;
        } else if (rows > 0) {
            speech += rows < ROWS ? "\n" : "<SCROLL>";
        }
        new_box = false;
        ++rows;
        speech += line.text;
    }
    return speech;
}

} // namespace tavrel
