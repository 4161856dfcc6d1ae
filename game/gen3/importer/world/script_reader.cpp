/*
 * Walks the scripts of a dump from all their known starts, collects the data that they point to
 * and writes both out for the cache. read_scripts() keeps a stack of places still to be read:
 * read_instruction() decodes one, follow() finds where it leads, and those places go back on the
 * stack. Only when the code is complete does DataReader go through the instructions for texts,
 * braille, movements and goods, and a last pass refuses pieces that overlap. store_scripts() then
 * writes the finished result. Both long steps are coroutines that pause after a batch of work.
 */
#include "game/gen3/importer/world/script_reader.h"

#include <algorithm>
#include <optional>
#include <unordered_set>

#include "game/core/json_text.h"
#include "game/core/numbers.h"
#include "game/core/text.h"
#include "game/gen3/codecs/gen3_text.h"
#include "game/gen3/layout/moves.h"
#include "game/gen3/layout/pointers.h"
#include "game/gen3/script/script_commands.h"
#include "game/gen3/world/event_format.h"
#include "game/import/cache/rom_cache.h"

namespace tavrel::Gen3Import {

using namespace Gen3Layout;

namespace {

constexpr int PIECE = 500; ///< instructions between two pauses

/// More than any cartridge has: a script that leads into empty ground finds one in every byte.
constexpr std::size_t MOST_INSTRUCTIONS = 1'000'000;

// Pointers into this range mean the console's work memory, whose contents are not in the dump.
constexpr std::uint32_t RAM_START = 0x02000000, RAM_END = 0x04000000;

// The same opcodes in every group, whatever the command is called there.
constexpr int FIRST_BRANCH = 4, FIRST_STANDARD_BRANCH = 8, LAST_STANDARD_BRANCH = 11;
constexpr int GOTO_STANDARD = 8;
// The bytes behind one of these are not read as code unless something else leads there.
constexpr int TERMINATORS[] = {2, 3, 5, 12, 13, 94, 95, 185};
constexpr int WARPS[] = {57, 58, 59, 60, 61, 209, 215, 224};

/// Which of the trainers' scripts a battle begins with, by its mode; Hadrune and Wenthal have
/// another for the rematch.
constexpr std::size_t BATTLE_SCRIPTS[] = {0, 0, 0, 2, 1, 3, 1, 4, 1, 0, 0, 0, 0};
// Outside of Hawe's group this mode takes its script from the table above, where entry 9 is 0.
constexpr int REMATCH_MODE = 9;
constexpr std::size_t HAWE_REMATCH_SCRIPT = 2;

constexpr int OPEN_MODES[] = {10, 11}; ///< only the field knows how these go on
constexpr std::size_t FIRST_BATTLE_TEXT = 3;

/// Which operand of a command points to data.
struct DataOperand {
    std::string_view command;
    std::size_t operand;
    ScriptTable table;
};
// The lookup goes by name, so each spelling needs a row of its own. A command that is not listed
// is taken to point to no data.
constexpr DataOperand DATA_OPERANDS[] = {
    {"message", 0, ScriptTable::TEXTS},
    {"messageautoscroll", 0, ScriptTable::TEXTS},
    {"messageinstant", 0, ScriptTable::TEXTS},
    {"vellnavcall", 0, ScriptTable::TEXTS},
    {"loadhelp", 0, ScriptTable::TEXTS},
    {"bufferstring", 1, ScriptTable::TEXTS},
    {"loadword", 1, ScriptTable::TEXTS}, // into the slot from which messages are taken
    {"braillemessage", 0, ScriptTable::BRAILLE},
    {"getbraillestringwidth", 0, ScriptTable::BRAILLE},
    {"applymovement", 1, ScriptTable::MOVEMENTS},
    {"applymovementat", 1, ScriptTable::MOVEMENTS},
    {"applymovement_at", 1, ScriptTable::MOVEMENTS},
    {"vellmart", 0, ScriptTable::MARTS},
    {"vellmartdecoration", 0, ScriptTable::DECORATION_MARTS},
    {"vellmartdecoration2", 0, ScriptTable::DECORATION_MARTS},
};
// The order has to match the values of ScriptTable, which index these keys, the sets of known
// offsets and the lists in `ScriptsRead::data`.
constexpr std::string_view TABLE_KEYS[] = {"texts", "braille", "movements", "marts",
                                           "decoration_marts"};

constexpr int BRAILLE_FORMAT_SIZE = 6, BRAILLE_CELLS = 64;
constexpr int DECORATION_COUNT = 121;

// Actions are numbered from 0, so the first broken value is the count itself: 138, 170 or 158.
int movement_actions(Gen3Group group) {
    return group == Gen3Group::FP ? 138 : group == Gen3Group::HAWE ? 170 : 158;
}

// The three sets are built at the first call and live on, so references to them stay valid. Their
// order has to match the values of Gen3Group.
const std::vector<Gen3Script::Command>& command_set(Gen3Group group) {
    static const std::array SETS = {Gen3Script::commands_of(Gen3Group::FP),
                                    Gen3Script::commands_of(Gen3Group::HAWE),
                                    Gen3Script::commands_of(Gen3Group::THESSOL)};
    return SETS[static_cast<std::size_t>(group)];
}

// A width other than 1 or 2 is read as four bytes.
std::uint32_t read_operand(const RomFile& rom, int offset, int width) {
    return width == 1   ? static_cast<std::uint32_t>(rom.u8(offset))
           : width == 2 ? static_cast<std::uint32_t>(rom.u16le(offset))
                        : rom.u32le(offset);
}

/// Reads what instructions point to, each piece once.
class DataReader {
public:
    // Keeps references to all three arguments, which therefore have to outlive the reader.
    DataReader(const RomFile& rom, const LayoutProfile& layout, ScriptsRead& scripts)
        : rom_(rom), layout_(layout), text_(rom.id()), scripts_(scripts) {}

    /// False if anything that the instruction points to does not read.
    bool collect(const ScriptInstruction& instruction);

private:
    bool add(std::uint32_t pointer, ScriptTable table);
    std::optional<ScriptData> read(int offset, ScriptTable table) const;
    std::optional<ScriptData> read_braille(int offset) const;
    std::optional<ScriptData> read_movements(int offset) const;
    std::optional<ScriptData> read_goods(int offset, int limit) const;

    const RomFile& rom_;
    const LayoutProfile& layout_;
    const Gen3Text text_;
    ScriptsRead& scripts_;
    // One set of offsets for each table, because the same place may be named as two kinds of data
    // and is then read once as each.
    std::array<std::unordered_set<int>, std::size(TABLE_KEYS)> known_;
};

bool DataReader::collect(const ScriptInstruction& instruction) {
    if (instruction.opcode == Gen3Script::TRAINER_BATTLE) {
        // In these modes the last operand is a script, which follow() deals with, so it is left
        // out of the texts. With six operands the texts are then 3 and 4; in other modes they are
        // 3, 4 and 5.
        const bool goes_on =
            is_one_of(static_cast<int>(instruction.operands[0]), Gen3Script::CONTINUATION_MODES);
        const auto end = static_cast<std::size_t>(instruction.operand_count - goes_on);
        for (std::size_t i = FIRST_BATTLE_TEXT; i < end; ++i) {
            if (!add(instruction.operands[i], ScriptTable::TEXTS)) {
                return false;
            }
        }
        return true;
    }
    const auto* data = std::ranges::find(DATA_OPERANDS, instruction.command, &DataOperand::command);
    // Only a word loaded into slot 0 is read as a text; for other slots the instruction passes
    // without a look at its pointer.
    return data == std::end(DATA_OPERANDS) ||
           (instruction.command == "loadword" && instruction.operands[0] != 0) ||
           add(instruction.operands[data->operand], data->table);
}

bool DataReader::add(std::uint32_t pointer, ScriptTable table) {
    // Nothing can be read for a null pointer or one into work memory, and neither makes the script
    // broken.
    if (pointer == 0 || (pointer >= RAM_START && pointer < RAM_END)) {
        return true;
    }
    const int offset = rom_offset(pointer);
    const auto kind = static_cast<std::size_t>(table);
    if (known_[kind].contains(offset)) {
        return true;
    }
    std::optional<ScriptData> data = read(offset, table);
    if (data) {
        known_[kind].insert(offset);
        scripts_.data[kind].push_back(std::move(*data));
    }
    return data.has_value();
}

std::optional<ScriptData> DataReader::read(int offset, ScriptTable table) const {
    switch (table) {
        case ScriptTable::TEXTS:
            if (const std::int64_t span = text_.span(rom_.bytes(), offset, TEXT_LIMIT); span > 0) {
                return ScriptData{offset, rom_.view(offset, span), {}, {}};
            }
            return std::nullopt;
        case ScriptTable::BRAILLE:
            return read_braille(offset);
        case ScriptTable::MOVEMENTS:
            return read_movements(offset);
        // Items and decorations share one reader and differ in the number that an entry has to
        // stay below.
        case ScriptTable::MARTS:
            return read_goods(offset, layout_.item_count);
        case ScriptTable::DECORATION_MARTS:
            return read_goods(offset, DECORATION_COUNT);
    }
    return std::nullopt;
}

std::optional<ScriptData> DataReader::read_braille(int offset) const {
    // In Hawe's group the cells start at once; elsewhere six bytes of format come first.
    const int header = layout_.group == Gen3Group::HAWE ? 0 : BRAILLE_FORMAT_SIZE;
    if (!rom_.in_bounds(offset, header)) {
        return std::nullopt;
    }
    for (int at = offset + header; at < offset + TEXT_LIMIT && rom_.in_bounds(at); ++at) {
        const int cell = rom_.u8(at);
        if (cell == Gen3Text::EOS) {
            // `bytes` starts behind the format and includes the end mark. With a start of 100, a
            // format of 6 and the mark at 109, it covers 106 to 109. The offset stays 100, as that
            // is where the instruction points.
            const int first = offset + header;
            return ScriptData{
                offset, rom_.view(first, at + 1 - first), rom_.view(offset, header), {}};
        }
        if (cell >= BRAILLE_CELLS && cell != Gen3Text::NEWLINE) {
            break;
        }
    }
    return std::nullopt;
}

std::optional<ScriptData> DataReader::read_movements(int offset) const {
    const int actions = movement_actions(layout_.group);
    for (int at = offset; rom_.in_bounds(at); ++at) {
        const int action = rom_.u8(at);
        // The end mark is tested before the range, so it counts as the end even if it is not below
        // `actions`.
        if (action == Gen3EventFormat::MOVEMENT_END) {
            return ScriptData{offset, rom_.view(offset, at + 1 - offset), {}, {}};
        }
        if (action >= actions) {
            break;
        }
    }
    return std::nullopt;
}

std::optional<ScriptData> DataReader::read_goods(int offset, int limit) const {
    ScriptData goods{offset, {}, {}, {}};
    // An odd offset never enters the loop and so counts as broken.
    for (int at = offset; offset % 2 == 0 && rom_.in_bounds(at, 2); at += 2) {
        const int item = rom_.u16le(at);
        if (item == 0) {
            // The closing zero is not kept as an entry, and a list with nothing before it is
            // valid. `bytes` stays empty, by which size() and store_scripts() recognise goods.
            return goods;
        }
        if (item >= limit) {
            break;
        }
        goods.entries.push_back(item);
    }
    return std::nullopt;
}

/// Finds out where an instruction leads. False if that lies outside of the dump.
bool follow(const RomFile& rom, const LayoutProfile& layout, const std::vector<int>& standard,
            ScriptInstruction& row) {
    const int opcode = row.opcode;
    // This is the default for all opcodes; the cases below change it where the command decides
    // otherwise.
    row.falls_through = !is_one_of(opcode, TERMINATORS) && !is_one_of(opcode, WARPS);
    // Each command that uses this has its target as its last operand.
    const auto branch = [&] {
        const int script = rom_offset(row.last_operand());
        row.lead_to(script);
        return rom.in_bounds(script);
    };
    // Opcodes 4 to 7. Of these, 5 is a terminator and only leads away; the others also go on
    // behind the instruction.
    if (opcode >= FIRST_BRANCH && opcode < FIRST_STANDARD_BRANCH) {
        return branch();
    }
    if (opcode >= FIRST_STANDARD_BRANCH && opcode <= LAST_STANDARD_BRANCH) {
        // The operand is a number in the standard list, not a pointer. A number past the end of
        // the list adds no target and is no failure.
        if (row.last_operand() < standard.size()) {
            row.lead_to(standard[row.last_operand()]);
            row.falls_through = opcode != GOTO_STANDARD;
        }
        return true;
    }
    if (opcode != Gen3Script::TRAINER_BATTLE) {
        return true;
    }
    // The battle's own script comes next, so the place behind the instruction is added below as a
    // target instead.
    row.falls_through = false;
    const int mode = static_cast<int>(row.operands[0]);
    if (is_one_of(mode, OPEN_MODES)) {
        return true;
    }
    const bool is_rematch = mode == REMATCH_MODE && layout.group == Gen3Group::HAWE;
    // In mode 5 this is script 3; in mode 9 it is script 2 for Hawe's group and 0 for the others.
    row.lead_to(layout.trainer_battle_scripts[is_rematch ? HAWE_REMATCH_SCRIPT
                                                         : BATTLE_SCRIPTS[row.operands[0]]]);
    row.lead_to(row.next_offset);
    // A continuation is the third target, after the battle's script and the next instruction.
    return !is_one_of(mode, Gen3Script::CONTINUATION_MODES) || branch();
}

/// The scripts that others call by their number; nothing unless all of them lie in the dump.
std::vector<int> read_standard_scripts(const RomFile& rom, const LayoutProfile& layout) {
    std::vector<int> standard;
    for (int i = 0; i < layout.standard_script_count; ++i) {
        const int script = read_pointer(rom, layout.standard_scripts + std::int64_t{i} * 4, 1, 1);
        if (script < 0) {
            // An empty list stands for failure, so read_scripts() also refuses a layout that has
            // no standard scripts.
            return {};
        }
        standard.push_back(script);
    }
    return standard;
}

/// Sorts by start, then by end; data comes before code.
struct Run {
    // `end` is the first byte behind the run. The comparison takes the members in the order in
    // which they are declared, so that order must stay.
    int start, end;
    bool is_code;
    auto operator<=>(const Run&) const = default;
};

/// Where two things lie on top of each other that cannot, or -1. A text may be the tail of another.
int find_overlap(const ScriptsRead& scripts) {
    std::vector<Run> runs;
    for (const ScriptInstruction& row : scripts.instructions) {
        runs.push_back({row.offset, row.next_offset, true});
    }
    for (const std::vector<ScriptData>& table : scripts.data) {
        for (const ScriptData& data : table) {
            runs.push_back({data.offset, data.offset + data.size(), false});
        }
    }
    std::ranges::stable_sort(runs); // most follow each other already
    // Texts at 100 to 120 and 110 to 120 may share their tail, but 110 to 125 is refused, and so
    // is code that starts at 118. Neighbours are enough: if none of them clash, the ends never go
    // down along the list, so runs farther apart cannot clash either.
    const auto overlap = std::ranges::adjacent_find(runs, [](const Run& run, const Run& next) {
        return next.start < run.end && (run.is_code || next.is_code || run.end != next.end);
    });
    return overlap == runs.end() ? -1 : std::next(overlap)->start;
}

} // namespace

bool read_instruction(const RomFile& rom, Gen3Group group, int offset, ScriptInstruction& result) {
    const std::vector<Gen3Script::Command>& commands = command_set(group);
    const int opcode = rom.u8(offset);
    // The opcode counts only once its place is known to lie in the dump and the group has a
    // command for it.
    if (!rom.in_bounds(offset) || !fits(opcode, 1, commands.size())) {
        return false;
    }
    const Gen3Script::Command& command = commands[static_cast<std::size_t>(opcode)];
    std::string_view widths = command.widths;
    int at = offset + 1;
    // The operands of a battle depend on its mode, the byte behind the opcode. `at` stays on that
    // byte, so the loop below reads it again as the first operand, where collect() and follow()
    // look for it.
    if (opcode == Gen3Script::TRAINER_BATTLE) {
        widths = Gen3Script::trainer_widths(group, rom.u8(at));
        if (!rom.in_bounds(at) || widths.empty()) {
            return false;
        }
    }
    // Clears whatever an earlier use left in `result`. If an operand then runs out of the dump,
    // `result` is left half filled and must not be used.
    result = {.offset = offset, .opcode = opcode, .command = command.name};
    // Each digit is the width of one operand. With "1224" and an opcode at 100, the operands lie
    // at 101, 102, 104 and 106, and the next instruction is at 110.
    for (const char digit : widths) {
        const int width = digit - '0';
        if (!rom.in_bounds(at, width)) {
            return false;
        }
        result.operands[static_cast<std::size_t>(result.operand_count++)] =
            read_operand(rom, at, width);
        at += width;
    }
    result.next_offset = at;
    return true;
}

// The size in the dump, end mark included, as find_overlap() needs it: three goods take (3 + 1) *
// 2 = 8 bytes, and four bytes of braille with a format of six take 10.
int ScriptData::size() const {
    return static_cast<int>(bytes.empty() ? (entries.size() + 1) * 2
                                          : bytes.size() + format.size());
}

// The arguments are held by reference across the pauses, so they have to live until the last step
// is done.
LongStep read_scripts(const RomFile& rom, const LayoutProfile& layout,
                      const std::vector<int>& map_scripts, ScriptsRead& scripts) {
    const auto refuse = [&](const char* what, int offset) {
        // Only the Result part of `scripts` is replaced; what has been read so far stays in it.
        static_cast<Result&>(scripts) =
            Result::failure(what, format_text("0x%X", static_cast<unsigned>(offset)));
    };
    scripts.standard = read_standard_scripts(rom, layout);
    if (scripts.standard.empty()) {
        refuse("standard_scripts", layout.standard_scripts);
        co_return;
    }
    std::vector<int> open = scripts.standard;
    open.insert(open.end(), layout.trainer_battle_scripts.begin(),
                layout.trainer_battle_scripts.end());
    for (const NamedPlace& script : layout.native_scripts) {
        open.push_back(script.place);
    }
    open.insert(open.end(), map_scripts.begin(), map_scripts.end());

    std::unordered_set<int> known;
    while (!open.empty()) {
        const int offset = open.back();
        open.pop_back();
        // A place is marked before it is read, so loops in a script end here and shared scripts
        // are read once.
        if (!known.insert(offset).second) {
            continue;
        }
        ScriptInstruction row;
        if (scripts.instructions.size() == MOST_INSTRUCTIONS ||
            !read_instruction(rom, layout.group, offset, row) ||
            !follow(rom, layout, scripts.standard, row)) {
            refuse("script", offset);
            co_return;
        }
        scripts.instructions.push_back(row);
        open.insert(open.end(), row.scripts.begin(), row.scripts.begin() + row.script_count);
        // Pushed last and so taken first: straight code is read in one go before its branches,
        // which leaves the instructions nearly sorted.
        if (row.falls_through) {
            open.push_back(row.next_offset);
        }
        if (scripts.instructions.size() % PIECE == 0) {
            co_await std::suspend_always();
        }
    }

    DataReader data(rom, layout, scripts);
    // Runs over the finished list; collect() adds to the data alone, so the instructions do not
    // move under the loop.
    for (std::size_t i = 0; i < scripts.instructions.size(); ++i) {
        if (!data.collect(scripts.instructions[i])) {
            refuse("script_data", scripts.instructions[i].offset);
            co_return;
        }
        if (i % PIECE == 0) {
            co_await std::suspend_always();
        }
    }
    if (const int overlap = find_overlap(scripts); overlap >= 0) {
        refuse("script_overlap", overlap);
    }
}

LongStep store_scripts(const RomFile& rom, const LayoutProfile& layout, const ScriptsRead& scripts,
                       JsonText& section, SectionBytes& bytes) {
    section.open("instructions");
    // Each instruction is keyed by its offset, which the walk made unique.
    for (int written = 0; const ScriptInstruction& row : scripts.instructions) {
        section.open(std::to_string(row.offset));
        section.number("opcode", row.opcode);
        section.text("command", row.command);
        // Only the operands in use are written, not the whole array; the same goes for the targets
        // below.
        section.numbers("operands", std::span(row.operands).first(row.operand_count));
        section.number("next_offset", row.next_offset);
        // The payload is the whole instruction, opcode included. Its bytes go to `bytes`, and the
        // section keeps the numbers that place() gives back.
        section.numbers("payload", bytes.place(rom.view(row.offset, row.next_offset - row.offset)));
        section.numbers("script_offsets", std::span(row.scripts).first(row.script_count));
        section.flag("fallthrough", row.falls_through);
        section.close();
        if (++written % PIECE == 0) {
            co_await std::suspend_always();
        }
    }
    section.close();
    section.numbers("standard", scripts.standard);
    section.numbers("trainer_battle", std::vector<int>(layout.trainer_battle_scripts.begin(),
                                                       layout.trainer_battle_scripts.end()));
    section.open("native");
    for (const NamedPlace& script : layout.native_scripts) {
        section.number(script.name, script.place);
    }
    section.close();

    for (std::size_t table = 0; table < scripts.data.size(); ++table) {
        section.open(TABLE_KEYS[table]);
        for (int written = 0; const ScriptData& data : scripts.data[table]) {
            section.open(std::to_string(data.offset));
            // Goods have no bytes and are written as numbers; an empty shop still gets its empty
            // list.
            if (data.bytes.empty()) {
                section.numbers("entries", data.entries);
            } else {
                section.numbers("payload", bytes.place(data.bytes));
            }
            // Only braille with a format of its own has this member, so it is missing for texts,
            // movements and goods, and for braille in Hawe's group.
            if (!data.format.empty()) {
                section.numbers("format", data.format);
            }
            section.close();
            if (++written % PIECE == 0) {
                co_await std::suspend_always();
            }
        }
        section.close();
    }
}

} // namespace tavrel::Gen3Import
