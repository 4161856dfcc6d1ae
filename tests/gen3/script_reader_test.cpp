/*
 * Checks the reader that follows scripts from a root through jumps, calls and battles, and the
 * store that writes out what it found. Scripts sketches a dump, a test puts code at START, and
 * reading begins there. The tests cover where an instruction leads, then the texts, movements and
 * goods it points to, then input that must be refused with a fitting reason. Reading and storing
 * both run in portions and are driven until go_on answers false.
 */
#include "game/gen3/importer/world/script_reader.h"

#include <gtest/gtest.h>

#include "game/core/json.h"
#include "game/core/json_text.h"
#include "game/gen3/layout/layout_fields.h"
#include "game/import/cache/rom_cache.h"
#include "game/rom/rom_registry.h"
#include "tests/gen3/sketched_dump.h"

namespace tavrel::Gen3Import {
namespace {

using namespace RomRegistry;

constexpr int END = 2, START = 0x80; ///< where the map's script begins
constexpr int STANDARD = 0x20, BATTLE = 0x21;

/// A dump whose own scripts end at once.
struct Scripts {
    SketchedDump dump{0x800, 0xEE}; // which is no instruction
    Gen3Layout::LayoutProfile layout;

    explicit Scripts(std::string_view id) : layout(Gen3Layout::blank_profile(id)) {
        // The table at 0 has two pointers to the same script, so 0 and 1 are the standard numbers
        // that exist.
        layout.standard_scripts = 0;
        layout.standard_script_count = 2;
        dump.point(0, STANDARD);
        dump.point(4, STANDARD);
        // Each battle script gets an offset of its own, 0x21, 0x22 and so on, so a test can tell
        // which one a battle chose.
        for (int i = 0; LayoutNumber & script : layout.trainer_battle_scripts) {
            script = BATTLE + i++;
        }
        for (Gen3Layout::NamedPlace& script : layout.native_scripts) {
            script.place = STANDARD;
        }
        // Six ends from 0x20 on cover STANDARD and the battle scripts up to 0x25.
        dump.put(STANDARD, {END, END, END, END, END, END});
        dump.put(START, {END});
    }

    RomFile rom() const { return dump.rom(layout.id); }

    /// What it answers is only whole as long as the dump lives.
    ScriptsRead read(const RomFile& rom) const {
        ScriptsRead scripts;
        const std::vector<int> roots{START};
        LongStep reading = read_scripts(rom, layout, roots, scripts);
        while (reading.go_on()) {
        }
        return scripts;
    }
};

const ScriptInstruction* row_at(const ScriptsRead& scripts, int offset) {
    const auto row = std::ranges::find(scripts.instructions, offset, &ScriptInstruction::offset);
    return row == scripts.instructions.end() ? nullptr : &*row;
}

// A missing row gives -1, which sets it apart from a row that leads nowhere and gives an empty
// list.
std::vector<int> leads_to(const ScriptsRead& scripts, int offset) {
    const ScriptInstruction* row = row_at(scripts, offset);
    return row ? std::vector(row->scripts.begin(), row->scripts.begin() + row->script_count)
               : std::vector{-1};
}

// The product binds before the shift and the shift before the mask, so this picks one byte of the
// cartridge address, the lowest being byte 0.
constexpr int at(int offset, int byte) {
    return (static_cast<int>(Gen3Layout::ROM_BASE) + offset) >> 8 * byte & 0xFF;
}
// A macro, because it must spread into four elements of an initializer list: TO(0x20) gives 0x20,
// 0, 0, 8.
#define TO(offset) at(offset, 0), at(offset, 1), at(offset, 2), at(offset, 3)

// Code that does not fall through may stop without END. The filler 0xEE follows it, so a reader
// that ran on would refuse the script.
TEST(Gen3Scripts, FollowEveryWay) {
    struct Case {
        const char* what;
        std::string_view id;
        std::initializer_list<int> code;
        std::vector<int> scripts;
        bool falls_through;
    };
    // Opcode, kind, two words and two text pointers make 1 + 1 + 4 + 8 = 14 bytes.
    const int next = START + 14; // after a battle with two texts
    // Standard number 2 lies past the table, so it leads nowhere and the script goes on. A battle
    // does not fall through, though the place after it is among its targets. Kind 1 carries one
    // more pointer, so that place moves 4 bytes on and the pointer's script becomes a target too.
    const Case cases[] = {
        {"a jump", FALVIK, {5, TO(STANDARD)}, {STANDARD}, false},
        {"a call, if", FALVIK, {7, 1, TO(STANDARD), END}, {STANDARD}, true},
        {"a standard script called", FALVIK, {9, 1, END}, {STANDARD}, true},
        {"a standard script instead", FALVIK, {8, 1}, {STANDARD}, false},
        {"a standard script that there is not", FALVIK, {8, 2, END}, {}, true},
        {"a warp", FALVIK, {57, 0, 0, 0, 0, 0, 0, 0}, {}, false},
        {"a battle",
         FALVIK,
         {92, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, END},
         {BATTLE, next},
         false},
        {"a battle that goes on",
         FALVIK,
         {92, 1, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, TO(STANDARD), END},
         {BATTLE, next + 4, STANDARD},
         false},
        {"a rematch in Hadrune",
         HADRUNE,
         {92, 9, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, END},
         {BATTLE + 2, next},
         false},
        {"a battle that the field ends",
         THESSOL,
         {92, 10, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0},
         {},
         false},
        {"operands that only some have", FALVIK, {114, 1, 2, 3, 4, END}, {}, true},
        {"the same without", THESSOL, {114, END}, {}, true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Scripts sketch(c.id);
        sketch.dump.put(START, c.code);
        const ScriptsRead scripts = sketch.read(sketch.rom());
        ASSERT_TRUE(scripts.ok) << scripts.reason << " " << scripts.detail;
        EXPECT_EQ(leads_to(scripts, START), c.scripts);
        EXPECT_EQ(row_at(scripts, START)->falls_through, c.falls_through);
    }
}

TEST(Gen3Scripts, CollectWhatTheyPointTo) {
    constexpr int TEXT = 0x200, TAIL = 0x202, BRAILLE = 0x210, STEPS = 0x220, GOODS = 0x230;
    Scripts sketch(FALVIK);
    // The third and fourth 103 hold 0 and 0x02000000, an address in working memory, and neither
    // yields a text. Opcode 15 accepts a plain value such as 5, but its pointer to TEXT is
    // followed.
    sketch.dump.put(
        START, {103,         TO(TEXT), 103, TO(TAIL), 103,       0,   0,         0,  0, 103, 0, 0,
                0,           2,        15,  0,        TO(TEXT),  15,  1,         5,  0, 0,   0, 120,
                TO(BRAILLE), 79,       1,   0,        TO(STEPS), 134, TO(GOODS), END});
    sketch.dump.put(TEXT, {0xBB, 0xBC, 0xBD, 0xFF});
    // The first six bytes are not stored. 0xFE stays in the text, and 0xFF ends it.
    sketch.dump.put(BRAILLE, {1, 2, 3, 4, 5, 6, 63, 0xFE, 0xFF});
    sketch.dump.put(STEPS, {137, 254});
    // Goods are words up to a zero, here 4 and 5.
    sketch.dump.put(GOODS, {4, 0, 5, 0, 0, 0});
    const RomFile rom = sketch.rom();
    const ScriptsRead scripts = sketch.read(rom);
    ASSERT_TRUE(scripts.ok) << scripts.reason << " " << scripts.detail;

    JsonText text;
    SectionBytes bytes;
    LongStep storing = store_scripts(rom, sketch.layout, scripts, text, bytes);
    while (storing.go_on()) {
    }
    // A copy, because the parsed value is gone once this statement ends.
    const Record section = as_record(*parse_json(text.finish()));
    const auto stored = [&](const char* table, int offset) {
        const Record& row = record_of(record_of(section, table), std::to_string(offset));
        // A payload is a start and a length within the bytes that the tables share.
        const List& span = list_of(row, "payload");
        const auto first = bytes.all().begin() + int_at(span, 0);
        return Bytes(first, first + int_at(span, 1));
    };
    EXPECT_EQ(stored("texts", TEXT), (Bytes{0xBB, 0xBC, 0xBD, 0xFF}));
    // TAIL starts at the third byte of TEXT. Texts may overlap one another, and each is stored
    // whole.
    EXPECT_EQ(stored("texts", TAIL), (Bytes{0xBD, 0xFF}));
    // Two instructions name TEXT, but it is stored once.
    EXPECT_EQ(record_of(section, "texts").size(), 2U);
    EXPECT_EQ(stored("braille", BRAILLE), (Bytes{63, 0xFE, 0xFF}));
    EXPECT_EQ(stored("movements", STEPS), (Bytes{137, 254}));
    EXPECT_EQ(record_of(record_of(section, "marts"), std::to_string(GOODS)),
              (Record{{"entries", List{4, 5}}}));
    EXPECT_EQ(stored("instructions", START), (Bytes{103, TO(TEXT)}));
    EXPECT_EQ(
        text_of(record_of(record_of(section, "instructions"), std::to_string(START)), "command"),
        "message");
    EXPECT_EQ(list_of(section, "standard"), (List{STANDARD, STANDARD}));
    EXPECT_EQ(record_of(section, "native").size(), 3U);
}

TEST(Gen3Scripts, AnythingBrokenRefusesAll) {
    struct Case {
        const char* what;
        std::string_view id;
        std::initializer_list<int> code;
        const char* reason;
    };
    constexpr int DATA = 0x200;
    // An empty reason means that the read succeeds. START + 2 holds an END that could be read by
    // itself, and START + 5 holds a complete text of END and 0xFF, so both are refused for the
    // overlap alone.
    const Case cases[] = {
        {"an unknown opcode", FALVIK, {198, 0, 0, 0, END}, "script"},
        {"the same where it is known", THESSOL, {198, 0, 0, 0, END}, ""},
        {"an unknown battle", FALVIK, {92, 9}, "script"},
        {"a jump out of the dump", FALVIK, {5, 0, 0, 0, 9}, "script"},
        {"a jump into an instruction",
         FALVIK,
         {33, 1, END, 2, 0, 5, TO(START + 2)},
         "script_overlap"},
        {"a text without end", FALVIK, {103, TO(DATA), END}, "script_data"},
        {"a text in code", FALVIK, {103, TO(START + 5), END, 0xFF}, "script_overlap"},
        {"a text nowhere", FALVIK, {103, 1, 0, 0, 0, END}, "script_data"},
        {"goods at an odd place", FALVIK, {134, TO(DATA + 0x11), END}, "script_data"},
        {"goods that there are not", FALVIK, {134, TO(DATA + 0x20), END}, "script_data"},
        {"a movement that others know", FALVIK, {79, 1, 0, TO(DATA + 0x30), END}, "script_data"},
        {"the same in Hadrune", HADRUNE, {79, 1, 0, TO(DATA + 0x30), END}, ""},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Scripts sketch(c.id);
        // Zeros replace the filler from DATA on, so a text there finds no 0xFF before the dump
        // ends.
        std::ranges::fill(sketch.dump.bytes.begin() + DATA, sketch.dump.bytes.end(), 0);
        sketch.dump.put(DATA + 0x20, {0x5D, 1}); // 349
        sketch.dump.put(DATA + 0x30, {138, 254});
        sketch.dump.put(START, c.code);
        EXPECT_EQ(sketch.read(sketch.rom()).reason, c.reason);
    }
    Scripts sketch(FALVIK);
    // This clears the second standard pointer. The script at START does not use it, yet the read
    // is refused.
    sketch.dump.put(4, {0, 0, 0, 0});
    EXPECT_EQ(sketch.read(sketch.rom()).reason, "standard_scripts");

    // Zeros do nothing, one after the other.
    Scripts lost(FALVIK);
    // Taken before the resize, since the zeros begin at the old end, 0x800.
    const int zeros = static_cast<int>(lost.dump.bytes.size());
    lost.dump.bytes.resize(1'100'000);
    // The run does come to an END after more than a million zeros, so it is refused for its
    // length.
    lost.dump.bytes.back() = END;
    lost.dump.put(START, {5, TO(zeros)});
    EXPECT_EQ(lost.read(lost.rom()).reason, "script");
}

} // namespace
} // namespace tavrel::Gen3Import
