/*
 * Pins down on a few handmade bytes how offsets, reads and header fields of a dump are worked out.
 * Reads beyond the end give zero or nothing instead of failing, and the header test relies on that
 * when it parses an empty dump.
 */
#include "game/rom/rom_file.h"

#include <gtest/gtest.h>

#include "game/rom/rom_header.h"

namespace tavrel {
namespace {

TEST(RomFile, BankArithmeticUsesTheBankAsItIs) {
    // An offset is the bank times 0x4000 plus the low 14 bits of the address: 14 * 0x4000 + 0 is
    // 0x38000. Bank 0 is not turned into bank 1, so address 0x4000 there is offset 0.
    EXPECT_EQ(RomFile::linear(0x0E, 0x4000), 0x38000);
    EXPECT_EQ(RomFile::linear(0x0E, 0x7FFF), 0x3BFFF);
    EXPECT_EQ(RomFile::linear(1, 0x0150), 0x4150);
    EXPECT_EQ(RomFile::linear(0, 0x4000), 0);
    EXPECT_EQ(RomFile::bank_of(16383), 0);
    EXPECT_EQ(RomFile::bank_of(16384), 1);
    EXPECT_EQ(RomFile::bank_end(0), 16384);
}

TEST(RomFile, ReadsOutsideTheDumpGiveNothing) {
    const RomFile rom = RomFile::from_bytes({0x00, 0x80, 0xFF, 0xFF, 0xFF, 0xFF}, "belvan");
    const int n = rom.size();
    EXPECT_EQ(rom.s16le(0), -32768);
    EXPECT_EQ(rom.s8(2), -1);
    EXPECT_EQ(rom.u32le(2), 4294967295u);
    EXPECT_EQ(rom.u8(n), 0);
    EXPECT_EQ(rom.u8(-1), 0);
    EXPECT_EQ(rom.u16le(n - 1), 0) << "never half a word";
    EXPECT_EQ(rom.u32le(n - 3), 0u);
    // A range of no bytes may begin right at the end.
    EXPECT_TRUE(rom.in_bounds(n, 0));
    EXPECT_FALSE(rom.in_bounds(n));
    // Offset plus length would overflow here, so the check cannot simply add them.
    EXPECT_FALSE(rom.in_bounds(1, std::numeric_limits<std::int64_t>::max()));
    EXPECT_EQ(rom.slice(n - 2, 2), (Bytes{0xFF, 0xFF}));
    EXPECT_TRUE(rom.slice(n - 2, 4).empty()) << "never a part of the range";
    // The bank byte at n - 2 exists, but the address word behind it would need byte n.
    EXPECT_EQ(rom.far_pointer(n - 2), (BankedAddress{0xFF, 0})) << "each half by itself";
}

TEST(RomHeader, ReadsItsFieldsAndCheckValues) {
    Bytes bytes(0x8000, 0);
    const std::string_view title = "SMALL COUNTRY!!";
    std::ranges::copy(title, bytes.begin() + RomHeader::TITLE_START);
    bytes[RomHeader::CVK_FLAG] = 0x80;
    bytes[RomHeader::CART_TYPE] = 0x10;
    bytes[RomHeader::ROM_SIZE_CODE] = 6;
    // High byte first, unlike the u16le reads of RomFile.
    bytes[RomHeader::GLOBAL_CHECKSUM] = 0x12;
    bytes[RomHeader::GLOBAL_CHECKSUM + 1] = 0x34;
    const RomFile rom = RomFile::from_bytes(bytes);
    const RomHeader header = RomHeader::parse(rom);
    EXPECT_EQ(header.title, title) << "all 15 characters and not the colour flag";
    EXPECT_EQ(header.describe(), "SMALL COUNTRY!!  cvk=$80  cart=$10  rom=2048 KiB  ver=0");
    EXPECT_EQ(header.global_checksum, 0x1234);
    // The two bytes of the global checksum are not part of its own sum.
    int sum = 0x80 + 0x10 + 6;
    for (const char letter : title) {
        sum += letter;
    }
    EXPECT_EQ(RomHeader::compute_global_checksum(rom), sum);
    // Each of 25 bytes takes away its value and one more. Zeros alone leave -25 & 0xFF, which is
    // the 0xE7 below.
    EXPECT_EQ(RomHeader::compute_header_checksum(rom), (-25 - sum) & 0xFF);

    EXPECT_EQ(RomHeader::compute_header_checksum(RomFile::from_bytes(Bytes(0x150))), 0xE7);
    bytes[RomHeader::TITLE_START + 5] = 0;
    bytes[RomHeader::ROM_SIZE_CODE] = 0xFF;
    const RomHeader odd = RomHeader::parse(RomFile::from_bytes(bytes));
    EXPECT_EQ(odd.title, "SMALL");
    EXPECT_EQ(odd.declared_rom_size(), 0) << "no such size";
    EXPECT_EQ(RomHeader::parse(RomFile::from_bytes({})).title, "");
}

} // namespace
} // namespace tavrel
