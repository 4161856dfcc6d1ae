/*
 * Checks the generation 3 codecs on short byte arrays written by hand: LZ expansion, four-bit
 * tiles, the cartridge header and the text encoding. Tables of cases feed one function at a time.
 * The LZ and tile decoders answer bad input with an empty result and the text measure with -1,
 * while the text decoder writes out what it cannot read and goes on. Text cases name an edition,
 * since the same bytes can read differently in another one.
 */
#include <gtest/gtest.h>

#include "game/gen3/codecs/gen3_text.h"
#include "game/gen3/codecs/vka_header.h"
#include "game/gen3/codecs/vka_lz.h"
#include "game/gen3/codecs/vka_tiles.h"
#include "game/rom/rom_registry.h"

namespace tavrel {
namespace {

TEST(VkaLz, ExpandsSoundStreamsAndNoOthers) {
    const Bytes copies(18, 7);
    struct Case {
        const char* what;
        Bytes stream;
        Bytes output;
        std::size_t limit = VkaLz::MAX_OUTPUT;
    };
    // A stream is the type 0x10, a size in three bytes with the lowest first, then flag bytes read
    // from the top bit down, where 1 means a copy. With 0x40 the first unit is the literal 7 and
    // the second the copy 0xF0 0x00: length 15 + 3 = 18 from 0 + 1 back. That makes 19 sevens
    // although the size says 3, and a limit of 18 refuses the same stream.
    const Case cases[] = {
        {"literals", {0x10, 8, 0, 0, 0, 1, 2, 3, 4, 5, 6, 7, 8}, {1, 2, 3, 4, 5, 6, 7, 8}},
        {"a copy repeats itself, past the size", {0x10, 3, 0, 0, 0x40, 7, 0xF0, 0}, Bytes(19, 7)},
        {"a copy from two back", {0x10, 5, 0, 0, 0x20, 1, 2, 0x00, 1}, {1, 2, 1, 2, 1}},
        {"a copy from before the start", {0x10, 3, 0, 0, 0x80, 0x00, 0}, {}},
        {"a copy past the limit", {0x10, 3, 0, 0, 0x40, 7, 0xF0, 0}, {}, 18},
        {"half a copy", {0x10, 3, 0, 0, 0x40, 7, 0xF0}, {}},
        {"a literal short", {0x10, 2, 0, 0, 0, 1}, {}},
        {"no flags", {0x10, 1, 0, 0}, {}},
        {"another type", {0x11, 1, 0, 0, 0, 1}, {}},
        {"no size", {0x10, 0, 0, 0, 0, 1}, {}},
        {"a size above the limit", {0x10, 2, 0, 0, 0, 1, 2}, {}, 1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Bytes data = c.stream;
        data.insert(data.begin(), 0x10); // it need not start the data
        EXPECT_EQ(VkaLz::decompress(data, 1, c.limit), c.output);
    }
    EXPECT_EQ(VkaLz::decompress(cases[0].stream, -1), Bytes());
}

TEST(VkaTiles, StandRowByRowWithTheLeftPixelLowest) {
    // One spare byte and four tiles: just enough for 2 by 2 tiles from offset 1, so decoding from
    // offset 2 runs one byte short and gives an empty picture.
    Bytes data(1 + 4 * VkaTiles::TILE_BYTES);
    // The low half of a byte is the left pixel: 0x21 puts 1 at x = 0 and 2 at x = 1.
    data[1] = 0x21;
    data[1 + VkaTiles::TILE_BYTES] = 0x03;     // the second tile, on the right
    data[1 + 2 * VkaTiles::TILE_BYTES] = 0x04; // the third, below the first
    const PixelBuffer picture = VkaTiles::decode(data, 2, 2, 1);
    ASSERT_EQ(picture.width, 16);
    ASSERT_EQ(picture.height, 16);
    EXPECT_EQ(picture.at(0, 0), 1);
    EXPECT_EQ(picture.at(1, 0), 2);
    EXPECT_EQ(picture.at(8, 0), 3);
    EXPECT_EQ(picture.at(0, 8), 4);
    EXPECT_EQ(VkaTiles::decode(data, 2, 2, 2), PixelBuffer());
    EXPECT_EQ(VkaTiles::decode(data, 0, 2), PixelBuffer());
    // 2^30 by 2^30 tiles of 32 bytes would need 2^65 bytes, which overflows 64 bits, so the size
    // must be refused without trusting a plain product.
    EXPECT_EQ(VkaTiles::decode(data, 1 << 30, 1 << 30), PixelBuffer());
}

TEST(VkaHeader, IsReadFromItsPlaces) {
    Bytes dump(0x100);
    // The header bytes sum to 0 here, and the complement also takes off 0x19: 0 - 25 is 231 in one
    // byte.
    EXPECT_EQ(VkaHeader::compute_complement(RomFile::from_bytes(dump)), 231);
    const auto put = [&](int place, std::string_view text) {
        std::ranges::copy(text, dump.begin() + place);
    };
    put(VkaHeader::TITLE, "EXAMPLE");
    put(VkaHeader::GAME_CODE, "KTFA");
    put(VkaHeader::MAKER_CODE, "01");
    dump[VkaHeader::VERSION] = 2;
    const RomFile rom = RomFile::from_bytes(dump);
    EXPECT_EQ(VkaHeader::parse(rom).describe(), "EXAMPLE  code=KTFA  maker=01  ver=2");
    EXPECT_EQ(VkaHeader::parse(RomFile::from_bytes({})).describe(), "  code=  maker=  ver=0");
}

TEST(Gen3Text, ReadsItsUnits) {
    using namespace RomRegistry;
    struct Case {
        std::string_view id;
        Bytes field;
        const char* text;
    };
    // 0xFF ends a text unless it is an argument, as in the colour case. 0xFC opens a control code
    // and 0xFD a placeholder. An unknown or incomplete code is written as <$..>; after a lone
    // <$FC> the next byte is read as a letter, so 0x17 becomes á in Falvik. Word arguments have
    // their low byte first: 0x34 0x12 is 4660.
    const Case cases[] = {
        {FALVIK, {0xBB, 0xBC, 0xFF, 0xBD}, "AB"},
        {FALVIK, {0xEE, 0xAA, 0x1B, 0xFE}, "z9é\n"},
        {THESSOL, {0xFC, 0x17}, "<PAUSE_MUSIC>"},
        {FALVIK, {0xFC, 0x17}, "<$FC>á"},
        {HADRUNE, {0xF7, 0x05}, "<DYNAMIC 5>"},
        {PELLISK, {0xF7, 0x05}, "<$F7>È"},
        {FALVIK, {0xFD, 0x01}, "<PLAYER>"},
        {FALVIK, {0xFD, 0x08, 0xFD, 0x0D}, "<BRULAX><MARLODON>"},
        {PELLISK, {0xFD, 0x08, 0xFD, 0x0D}, "<THALUNE><TERRAGANT>"},
        {FALVIK, {0xFD, 0x0E}, "<$FD 0E>"},
        {FALVIK, {0xFD}, "<$FD>"},
        {FALVIK, {0x53, 0x54, 0x53, 0x54 + 1}, "<MRLK><MR><$55>"},
        {FALVIK, {0x55, 0x56, 0x57, 0x58, 0x59}, "<VELLBLOCK>"},
        {FALVIK, {0xFC, 0x0B, 0x34, 0x12}, "<PLAY_BGM 4660>"},
        {FALVIK, {0xFC, 0x04, 1, 2, 0xFF, 0xBB}, "<COLOR_HIGHLIGHT_SHADOW 1 2 255>A"},
        {FALVIK, {0xFC, 0x04, 1, 2}, "<$FC>ÇÀÁ"}, // an argument short
    };
    for (const Case& c : cases) {
        EXPECT_EQ(Gen3Text(c.id).decode(c.field, 0, std::ssize(c.field)), c.text);
    }
    // Starts at the second byte; the end byte at index 2 stops it long before the given 100.
    EXPECT_EQ(Gen3Text(FALVIK).decode(cases[0].field, 1, 100), "B");
}

TEST(Gen3Text, MeasuresATextUpToItsEnd) {
    struct Case {
        const char* what;
        std::string_view id;
        Bytes data;
        int limit;
        int span;
    };
    using namespace RomRegistry;
    // A span counts the end byte, so three bytes need a limit of 3. Code 0x08 takes one argument,
    // so the first 0xFF after it is that argument and the second is the end. Unlike decode, span
    // gives up on a code that the edition lacks.
    const Case cases[] = {
        {"the last byte within the limit", FALVIK, {0xBB, 0xBC, 0xFF}, 3, 3},
        {"one byte beyond it", FALVIK, {0xBB, 0xBC, 0xFF}, 2, -1},
        {"an end byte among arguments", FALVIK, {0xFC, 0x08, 0xFF, 0xFF}, 10, 4},
        {"arguments over the limit", FALVIK, {0xFC, 0x0B, 0, 0, 0xFF}, 3, -1},
        {"a code that the edition lacks", FALVIK, {0xFC, 0x17, 0xFF}, 3, -1},
        {"the same code where it exists", HADRUNE, {0xFC, 0x17, 0xFF}, 3, 3},
        {"no end", FALVIK, {0xBB}, 10, -1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        EXPECT_EQ(Gen3Text(c.id).span(c.data, 0, c.limit), c.span);
    }
    EXPECT_EQ(Gen3Text(FALVIK).span(cases[0].data, -1, 3), -1);
}

} // namespace
} // namespace tavrel
