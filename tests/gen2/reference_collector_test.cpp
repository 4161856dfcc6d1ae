/*
 * Checks which scripts, texts, movements and command queues a ReferenceCollector finds from a
 * given starting point. A test pokes command bytes into a mostly zero ScriptDump, adds an address
 * to a collector inside collect(), and then reads the payloads by their bank:address keys.
 * Payloads pile up in found, which outlives the collector, so a second collect() on the same dump
 * goes on from what the first one kept. The command queues come back as the return value instead.
 */
#include "game/gen2/importer/world/reference_collector.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace tavrel::Gen2Import {
namespace {

using testing::ElementsAre;

constexpr int SCALL = 0, SJUMP = 3, IFTRUE = 9, GIVEVELLMAIL = 47, CHECKVELLMAIL = 48,
              WRITETEXT = 76, END = 144, APPLYMOVEMENT = 104, WRITECMDQUEUE = 124,
              CHANGEMAPBLOCKS = 120;

/// Four banks, nearly empty. Addresses are those of bank 1 unless a bank is named.
struct ScriptDump {
    Bytes bytes = Bytes(0x10000);
    WorldPayloads found;

    ScriptDump& put(int address, std::initializer_list<int> values, int bank = 1) {
        std::ranges::copy(values, bytes.begin() + RomFile::linear(bank, address));
        return *this;
    }
    template <typename Work>
    Record collect(Work work) {
        const RomFile rom = RomFile::from_bytes(bytes, "belvan");
        ReferenceCollector collector(rom, found);
        work(collector);
        return collector.command_queues();
    }
    static std::vector<std::string> keys(const PayloadMap& map) {
        std::vector<std::string> keys;
        for (const auto& [key, bytes] : map.entries()) {
            keys.push_back(key);
        }
        return keys;
    }
};

// A call or jump is followed where it stands, before the rest of its script. So 4000 leads to 4100
// and on to 4200, whose text 5020 comes first; then 4100 adds 5010 and jumps to 4300, and 4000
// closes with 5000. The call from 4200 back to 4000 must not start that script again, or the
// search would go round for ever.
TEST(ReferenceCollector, KeepsTheOrderOfFirstArrival) {
    ScriptDump dump;
    dump.put(0x4000, {SCALL, 0x00, 0x41, SCALL, 0x00, 0x43, WRITETEXT, 0x00, 0x50, END})
        .put(0x4100, {IFTRUE, 0x00, 0x42, WRITETEXT, 0x10, 0x50, SJUMP, 0x00, 0x43})
        .put(0x4200, {APPLYMOVEMENT, 2, 0x00, 0x51, WRITETEXT, 0x20, 0x50, SCALL, 0x00, 0x40, END})
        .put(0x4300, {APPLYMOVEMENT, 2, 0x10, 0x51, END})
        .put(0x5000, {0, 0x57})
        .put(0x5010, {0, 0x57})
        .put(0x5020, {0, 0x57})
        .put(0x5100, {12, 71})
        .put(0x5110, {12, 12, 71});
    dump.collect([](auto& collector) { collector.add_script({1, 0x4000}); });
    EXPECT_THAT(ScriptDump::keys(dump.found.scripts),
                ElementsAre("1:4000", "1:4100", "1:4200", "1:4300"));
    EXPECT_THAT(ScriptDump::keys(dump.found.text), ElementsAre("1:5020", "1:5010", "1:5000"));
    EXPECT_THAT(ScriptDump::keys(dump.found.movements), ElementsAre("1:5100", "1:5110"));
    // The script is ten bytes long but is kept with 512, while a movement is cut right behind its
    // end byte 71.
    EXPECT_EQ(dump.found.scripts.at("1:4000").size(), 512u);
    EXPECT_EQ(dump.found.movements.at("1:5110").size(), 3u);
}

TEST(ReferenceCollector, KeepsLongScriptsAndTextsToTheirEnd) {
    constexpr int SETEVENT = 51, FLAGS = 600, LETTERS = 2000;
    ScriptDump dump;
    int at = 0x4000;
    for (int flag = 0; flag < FLAGS; ++flag, at += 3) {
        // Some low bytes equal END, as that of flag 144 does. The search has to step over
        // operands, or it would stop there.
        dump.put(at, {SETEVENT, flag & 0xFF, flag >> 8});
    }
    dump.put(at, {WRITETEXT, 0x00, 0x60, END});
    // The zero left at 0x6000 opens the string, so the text has 1 + 2000 + 1 = 2002 bytes. The
    // 0x80 behind the closing 0x57 must not be counted.
    std::fill_n(dump.bytes.begin() + RomFile::linear(1, 0x6001), LETTERS, 0x80);
    dump.put(0x6001 + LETTERS, {0x57, 0x80});
    dump.collect([](auto& collector) { collector.add_script({1, 0x4000}); });
    EXPECT_EQ(dump.found.scripts.at("1:4000").size(), FLAGS * 3u + 4);
    EXPECT_EQ(dump.found.text.at("1:6000").size(), LETTERS + 2u);
}

// Data is kept without being read as commands, so the text at 5000 stays unknown at first. That
// 4100 is already kept must not stop the second collector from searching it when a script jumps
// there. Its key stays in front because found still holds it.
TEST(ReferenceCollector, SearchesDataOnceAScriptLeadsThere) {
    ScriptDump dump;
    dump.put(0x4000, {SJUMP, 0x00, 0x41})
        .put(0x4100, {WRITETEXT, 0, 0x50, END})
        .put(0x5000, {0x57});
    dump.collect([](auto& collector) { collector.add_data({1, 0x4100}); });
    EXPECT_EQ(dump.found.text.size(), 0u);
    dump.collect([](auto& collector) { collector.add_script({1, 0x4000}); }); // another collector
    EXPECT_EQ(dump.found.text.size(), 1u);
    EXPECT_THAT(ScriptDump::keys(dump.found.scripts), ElementsAre("1:4100", "1:4000"));
}

TEST(ReferenceCollector, KeepsTheBlocksOfAWholeMap) {
    constexpr std::size_t LARGEST = 40 * 54;
    ScriptDump dump;
    dump.put(0x4000, {CHANGEMAPBLOCKS, 1, 0x00, 0x50, END}).put(0x5000, {END});
    dump.collect([](auto& collector) {
        // The address goes in first as a script. When the next script names it as map blocks, the
        // payload already there has to grow to 40 * 54 = 2160 bytes, so the order of these two
        // calls matters.
        collector.add_script({1, 0x5000}); // as if it were one
        collector.add_script({1, 0x4000});
    });
    EXPECT_EQ(dump.found.scripts.at("1:5000").size(), LARGEST);
    EXPECT_EQ(dump.found.scripts.at("1:4000").size(), 512u);
}

// The letters start 0x2000 and 0x3000 bytes behind the script, far past the 512 bytes kept with
// it, so each needs a payload of its own among the scripts.
TEST(ReferenceCollector, KeepsLettersFarFromTheirScript) {
    constexpr int MAIL = 0xB5, A = 0x80, B = 0x81, TERMINATOR = 0x50;
    constexpr std::size_t LETTER_BYTES = 33;
    ScriptDump dump;
    dump.put(0x4000, {GIVEVELLMAIL, 0x00, 0x60, CHECKVELLMAIL, 0x00, 0x70, END})
        .put(0x6000, {MAIL, A, B, TERMINATOR})
        .put(0x7000, {B, A, TERMINATOR});
    dump.collect([](auto& collector) { collector.add_script({1, 0x4000}); });
    ASSERT_THAT(ScriptDump::keys(dump.found.scripts), ElementsAre("1:4000", "1:6000", "1:7000"));
    const Bytes& given = dump.found.scripts.at("1:6000");
    ASSERT_GE(given.size(), LETTER_BYTES);
    EXPECT_THAT(Bytes(given.begin(), given.begin() + 4), ElementsAre(MAIL, A, B, TERMINATOR));
    EXPECT_EQ(dump.found.scripts.at("1:7000")[0], B);
}

TEST(ReferenceCollector, FindsWhereTextsEndAndLead) {
    struct Case {
        const char* what;
        std::initializer_list<int> text;
        std::size_t length;
        std::vector<std::string> keys;
    };
    // 0x57 and 0x58 end a text, but not where they belong to an address: in 0x16, 0x57, 0x42, 2
    // the 0x57 is the low byte of 0x4257 in bank 2. After a string closed by 0x50, a 0x16 still
    // counts and is followed. Address 0x8000 is outside a bank and adds no key, though its bytes
    // count towards the length.
    const Case cases[] = {
        {"a plain text", {0, 0x80, 0x81, 0x57, 0x82}, 4, {"1:4000"}},
        {"one that waits", {0, 0x80, 0x58, 0x57}, 3, {"1:4000"}},
        {"one that goes on elsewhere",
         {0x16, 0x00, 0x42, 2, 0x50, 9, 0x57},
         7,
         {"1:4000", "2:4200"}},
        {"an address that looks like an end", {0x16, 0x57, 0x42, 2, 0x50}, 5, {"1:4000", "2:4257"}},
        {"one behind a string",
         {0, 0x80, 0x50, 0x16, 0x00, 0x42, 2, 0x50, 0x57},
         9,
         {"1:4000", "2:4200"}},
        {"one that leads nowhere", {0x16, 0x00, 0x80, 2, 0x50, 0x57}, 6, {"1:4000"}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        ScriptDump dump;
        // Both targets are present in each case, so a second key can only come from the text's own
        // address.
        dump.put(0x4000, c.text).put(0x4200, {0, 0x57}, 2).put(0x4257, {0, 0x57}, 2);
        dump.collect([](auto& collector) { collector.add_text({1, 0x4000}); });
        EXPECT_EQ(dump.found.text.at("1:4000").size(), c.length);
        EXPECT_EQ(ScriptDump::keys(dump.found.text), c.keys);
    }
}

TEST(ReferenceCollector, LeavesOutWhatLeadsNowhere) {
    ScriptDump dump;
    dump.put(0x4000, {APPLYMOVEMENT, 0, 0x00, 0x51, END}).put(0x5100, {255, 71}); // no such step
    dump.collect([](auto& collector) {
        // The dump has banks 0 to 3, and an address in bank 1 must lie from 0x4000 to 0x7FFF. Only
        // the last pair meets both rules.
        for (const BankedAddress at :
             {BankedAddress{-1, 0x4000}, {1, -1}, {1, 0}, {1, 0x8000}, {4, 0x4000}, {1, 0x4000}}) {
            collector.add_script(at);
            collector.add_data(at);
        }
        // The bank ends 0x8000 - 0x7FF0 = 16 bytes further on, and the payload is cut there.
        collector.add_data({3, 0x7FF0});
    });
    EXPECT_THAT(ScriptDump::keys(dump.found.scripts), ElementsAre("1:4000", "3:7FF0"));
    EXPECT_EQ(dump.found.scripts.at("3:7FF0").size(), 16u);
    EXPECT_EQ(dump.found.movements.size(), 0u);
}

// A row of STONES has four bytes, and 255 closes the list. The second row at 5110 names a script
// at 0x8000, which drops that whole queue, and 5030 is all zero. 5020 has another type and is kept
// although its address 0x1234 is outside bank 1. With 5040, reached through the row's script 4100,
// three queues remain.
TEST(ReferenceCollector, FollowsCommandQueues) {
    constexpr int STONES = 2, OTHER = 1;
    ScriptDump dump;
    dump.put(0x4000, {WRITECMDQUEUE, 0x00, 0x50, WRITECMDQUEUE, 0x10, 0x50, WRITECMDQUEUE, 0x20,
                      0x50, WRITECMDQUEUE, 0x30, 0x50, END})
        .put(0x5000, {STONES, 0x00, 0x51})
        .put(0x5010, {STONES, 0x10, 0x51})
        .put(0x5020, {OTHER, 0x34, 0x12})
        .put(0x5100, {3, 2, 0x00, 0x41, 255})
        .put(0x5110, {3, 2, 0x00, 0x41, 4, 2, 0x00, 0x80, 255})
        .put(0x4100, {WRITECMDQUEUE, 0x40, 0x50, END})
        .put(0x5040, {OTHER, 0, 0});
    const Record queues = dump.collect([](auto& collector) { collector.add_script({1, 0x4000}); });
    ASSERT_EQ(queues.size(), 3u); // one names a script outside, one is empty
    EXPECT_EQ(queues.at("1:5000"),
              Value({{"bank", 1},
                     {"address", 0x5000},
                     {"type", STONES},
                     {"data_address", 0x5100},
                     {"rows", {{{"warp", 3}, {"object", 2}, {"script", 0x4100}}}}}));
    EXPECT_TRUE(has(queues, "1:5020"));
    EXPECT_TRUE(has(queues, "1:5040")); // found in a script that a queue has added
}

} // namespace
} // namespace tavrel::Gen2Import
