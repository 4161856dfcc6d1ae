/*
 * Feeds hand-made dumps to the readers for decimals, byte lists, framesets and colour attributes.
 * Each dump is zero or one constant value except for the few bytes a test sets, and tables begin
 * at the second bank, so that addresses from 0x4000 up lead back into it. Input that never closes
 * or matches nothing must give an empty result.
 */
#include "game/gen1/importer/readers.h"

#include <gtest/gtest.h>

#include <initializer_list>

#include "game/import/cache/rom_cache.h"

namespace tavrel::Gen1Import {
namespace {

RomFile dump_of(int offset, std::initializer_list<int> bytes) {
    // Three banks of zeros; the copy does not check its bounds, so offset and bytes must fit
    // within them.
    Bytes dump(static_cast<std::size_t>(RomFile::BANK_SIZE) * 3);
    std::ranges::copy(bytes, dump.begin() + offset);
    return RomFile::from_bytes(std::move(dump), "tarsel");
}

constexpr int BANK = RomFile::BANK_SIZE;

TEST(Gen1Readers, DecimalsAndLists) {
    const RomFile rom = dump_of(BANK, {0x12, 0x34, 5, 6, 255, 7});
    // Each half of a byte is one decimal digit, so 0x12 and 0x34 read as 1234.
    EXPECT_EQ(read_decimal(rom, BANK, 2), 1234);
    EXPECT_EQ(byte_list(rom, BANK + 2), (Bytes{5, 6}));
    EXPECT_EQ(byte_list(rom, BANK + 5), Bytes()) << "no end byte before the bank ends";
    // Four values stand before the 255. A limit of 4 lets them through, a limit of 3 gives an
    // empty list and not the first three.
    EXPECT_EQ(closed_list(rom, BANK, 255, 4), (Bytes{0x12, 0x34, 5, 6}));
    EXPECT_EQ(closed_list(rom, BANK, 255, 3), Bytes());
}

TEST(Gen1Readers, FramesetsEndOnACommandThatCloses) {
    struct Case {
        const char* what;
        std::initializer_list<int> rows;
        const char* read;
    };
    // High bytes are commands and read as negative numbers: 253 becomes -3, 255 becomes -1, while
    // 0x88 stays 136. The closing command is kept together with its second byte, and -3 does not
    // close.
    const Case cases[] = {
        {"end", {4, 8, 253, 2, 5, 0x88, 255, 1}, "[[[4,8],[-3,2],[5,136],[-1,1]]]"},
        {"delete at once", {252, 0}, "[[[-4,0]]]"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Bytes dump(BANK * 2);
        // The address is stored low byte first: 0x4002, right behind the table itself.
        dump[BANK] = 2; // the only address of the table
        dump[BANK + 1] = 0x40;
        std::ranges::copy(c.rows, dump.begin() + BANK + 2);
        const RomFile rom = RomFile::from_bytes(dump);
        EXPECT_EQ(boost::json::serialize(read_animated_object_frames(rom, BANK, 1)), c.read);
    }
    // No byte in a dump of ones is a closing command, so the reader must give up and not return
    // half a frameset.
    Bytes endless(BANK * 2, 1);
    EXPECT_TRUE(read_animated_object_frames(RomFile::from_bytes(endless), BANK, 1).empty());
}

TEST(Gen1Readers, ColourAttributesStandInReverse) {
    // Three packets, of which the second one is asked for: its table is the second from behind.
    LayoutProfile layout;
    layout.pal_packet_pointers = BANK;
    layout.bg_map_attributes_pointers = BANK + 7;
    Bytes dump(BANK * 2);
    // The number of packets, their addresses 0x5000, 0x5010 and 0x5020, then the table addresses
    // 0x4100, 0x4200 and 0x4300, low byte first. BANK + 0x1010 is address 0x5010, the second
    // packet, which leads to the table at 0x4200, or BANK + 0x200 in the dump.
    const std::initializer_list<int> rows = {3,    0x00, 0x50, 0x10, 0x50, 0x20, 0x50,
                                             0x00, 0x41, 0x00, 0x42, 0x00, 0x43};
    std::ranges::copy(rows, dump.begin() + BANK);
    dump[BANK + 0x201] = 29;     // the second half begins at 3 + 29
    dump[BANK + 0x200 + 16] = 7; // the first half
    dump[BANK + 0x200 + 32] = 9; // the second one
    const Bytes attributes =
        read_bg_map_attributes(RomFile::from_bytes(dump), layout, BANK + 0x1010);
    ASSERT_EQ(attributes.size(), 32u);
    EXPECT_EQ(attributes[0], 7);
    EXPECT_EQ(attributes[16], 9);
    // One byte further on, no packet begins, so the search finds nothing.
    EXPECT_TRUE(read_bg_map_attributes(RomFile::from_bytes(dump), layout, BANK + 0x1011).empty());
}

} // namespace
} // namespace tavrel::Gen1Import
