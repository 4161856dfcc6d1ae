/*
 * Tests the decompressor command by command and then against the encoder. Hand-made blocks fix the
 * meaning of the command bytes, a simple byte-by-byte model checks overlapping copies of many
 * lengths, and broken blocks must give no output at all. The last test feeds generated data
 * through the encoder and back and also demands a real saving. One decompressor is reused within a
 * test, so results of an earlier call must not leak into the next.
 */
#include "game/import/codecs/gen2_lz.h"

#include <gtest/gtest.h>

#include "game/core/random.h"

namespace tavrel {
namespace {

TEST(Gen2Lz, CommandsDoWhatTheirBytesSay) {
    struct Case {
        const char* what;
        Bytes block, output;
    };
    // The top three bits choose the command and the low five hold the length minus one: 0x44 is
    // command 2 for 5 bytes. A copy's source byte with the high bit set counts back from the end
    // of the output, 0x80 being the last byte; otherwise two bytes, high one first, give a
    // position from the start. A long command starts with 111, then the command and a ten-bit
    // length: 0xE4 0x02 is command 1 for 3 bytes.
    const Case cases[] = {
        {"an empty block", {0xFF}, {}},
        {"literal bytes", {0x03, 1, 2, 3, 4, 0xFF}, {1, 2, 3, 4}},
        {"one byte repeated", {0x22, 9, 0xFF}, {9, 9, 9}},
        {"two in turn", {0x44, 7, 8, 0xFF}, {7, 8, 7, 8, 7}},
        {"zeros", {0x64, 0xFF}, {0, 0, 0, 0, 0}},
        {"a copy reads its own output", {0x01, 1, 2, 0x82, 0x80, 0xFF}, {1, 2, 2, 2, 2}},
        {"a copy from the start", {0x02, 1, 2, 3, 0x81, 0x00, 0x01, 0xFF}, {1, 2, 3, 2, 3}},
        {"flipped bits are flipped back", {0x00, 0x01, 0xA2, 0x80, 0xFF}, {1, 0x80, 1, 0x80}},
        {"a copy backwards", {0x02, 1, 2, 3, 0xC2, 0x80, 0xFF}, {1, 2, 3, 3, 2, 1}},
        {"a long command", {0xE4, 0x02, 5, 0xFF}, {5, 5, 5}},
        {"a long command of a long one copies", {0x00, 6, 0xFC, 0x01, 0x80, 0xFF}, {6, 6, 6}},
    };
    Gen2Lz lz;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // A byte on either side of the block shows that decoding starts at the given offset and
        // that neither neighbour is counted.
        Bytes data = {0xAA};
        data.insert(data.end(), c.block.begin(), c.block.end());
        data.push_back(0x55);
        EXPECT_EQ(lz.decompress(data, 1), c.output);
        EXPECT_FALSE(lz.failed());
        EXPECT_EQ(lz.consumed(), static_cast<int>(c.block.size()));
    }
    // The two low bits of 0xED are the high part of the length: 0x12B + 1 = 300.
    EXPECT_EQ(lz.decompress(Bytes{0xED, 0x2B, 0xFF}, 0), Bytes(300, 0));
}

/// Copies that read what they have just written are the ones that go wrong.
TEST(Gen2Lz, CopiesOfAnyLengthFromAnywhereGoByteByByte) {
    constexpr int START = 64;
    const auto flipped = [](int byte) {
        int result = 0;
        for (int bit = 0; bit < 8; ++bit) {
            result |= (byte >> bit & 1) << (7 - bit);
        }
        return result;
    };
    Gen2Lz lz;
    for (const int op : {Gen2Lz::REPEAT, Gen2Lz::FLIPPED, Gen2Lz::REVERSED}) {
        for (int back = 1; back <= START; ++back) {
            // The lengths lie around 8, 16, 32 and 64, where copying in larger pieces would go
            // wrong, and 700 needs the high length bits.
            for (const int length : {1, 2, 7, 8, 9, 15, 16, 17, 31, 33, 48, 65, 700}) {
                const int source = START - back;
                // A reversed copy walks towards the start, so it can read at most source + 1
                // bytes.
                if (op == Gen2Lz::REVERSED && length > source + 1) {
                    continue;
                }
                // The 64 literal bytes exceed the 32 of a short command, hence the long form with
                // 63 as its length byte.
                Bytes block = {0xE0, START - 1}, output;
                for (int i = 0; i < START; ++i) {
                    // The factor 37 is odd, so these 64 bytes all differ and a copy from the wrong
                    // place is noticed.
                    output.push_back(static_cast<std::uint8_t>(i * 37 + 1));
                }
                block.insert(block.end(), output.begin(), output.end());
                block.insert(block.end(),
                             {static_cast<std::uint8_t>(0xE0 | op << 2 | (length - 1) >> 8),
                              static_cast<std::uint8_t>(length - 1),
                              static_cast<std::uint8_t>(0x80 | (back - 1)), 0xFF});
                // The model reads from the same output it extends, so once i reaches back, a
                // forward copy repeats bytes it has just added.
                for (int i = 0; i < length; ++i) {
                    const int from = op == Gen2Lz::REVERSED ? source - i : source + i;
                    const int byte = output[static_cast<std::size_t>(from)];
                    output.push_back(
                        static_cast<std::uint8_t>(op == Gen2Lz::FLIPPED ? flipped(byte) : byte));
                }
                ASSERT_EQ(lz.decompress(block, 0), output)
                    << "command " << op << ", " << length << " bytes from " << back << " back";
            }
        }
    }
}

TEST(Gen2Lz, BrokenBlocksGiveNothing) {
    struct Case {
        const char* what;
        Bytes block;
    };
    // Some sources miss by a single step: five bytes are written and position 5 is asked for, or
    // one byte is written and the copy goes two back. The reversed copy starts at position 1 and
    // would need position -1 for its third byte.
    const Case cases[] = {
        {"no data", {}},
        {"no end", {0x64}},
        {"literal bytes missing", {0x03, 1, 2}},
        {"a missing operand", {0x43, 1}},
        {"a missing length", {0xE4}},
        {"a copy without a source", {0x00, 1, 0x80}},
        {"half a source", {0x00, 1, 0x80, 0x00}},
        {"a copy from the future", {0x04, 1, 2, 3, 4, 5, 0x80, 0x00, 0x05, 0xFF}},
        {"a copy from before the start", {0x00, 1, 0x80, 0x81, 0xFF}},
        {"backwards past the start", {0x02, 1, 2, 3, 0xC2, 0x00, 0x01, 0xFF}},
    };
    Gen2Lz lz;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        EXPECT_EQ(lz.decompress(c.block, 0), Bytes());
        EXPECT_TRUE(lz.failed());
        // A failed call reports nothing consumed, even when several commands were read before the
        // fault.
        EXPECT_EQ(lz.consumed(), 0);
    }
    lz.decompress(Bytes{0xFF}, -1);
    EXPECT_TRUE(lz.failed());
}

TEST(Gen2Lz, ABlockMayFillItsLimitAndNotPassIt) {
    Bytes block;
    for (int i = 0; i < 16; ++i) {
        block.insert(block.end(), {0xEF, 0xFF}); // 1024 zeros
    }
    // Copied before the end byte is added, so one more zero can follow the 16 * 1024 = 16384 that
    // fill the limit.
    Bytes longer = block;
    block.push_back(0xFF);
    longer.insert(longer.end(), {0x60, 0xFF});
    Gen2Lz lz;
    EXPECT_EQ(lz.decompress(block, 0).size(), 16384u);
    EXPECT_TRUE(lz.decompress(longer, 0).empty());
    EXPECT_TRUE(lz.failed());
}

TEST(LzEncode, EveryRunComesBackSmaller) {
    Random random(5);
    Gen2Lz lz;
    std::size_t before = 0, after = 0;
    for (int round = 0; round < 200; ++round) {
        // Runs, patterns and pieces of what was there, as drawings have them.
        Bytes bytes;
        // The first round fills the output limit exactly. Its pieces of up to 1500 bytes can also
        // exceed the 1024 that one command can produce.
        const int size = round == 0 ? Gen2Lz::MAX_OUTPUT : random.between(0, 3000);
        while (static_cast<int>(bytes.size()) < size) {
            const int length = random.between(1, round == 0 ? 1500 : 40);
            const int kind = random.between(0, 4), value = random.byte();
            const int from = random.between(0, static_cast<int>(bytes.size()));
            for (int i = 0; i < length && static_cast<int>(bytes.size()) < size; ++i) {
                // Kind 3 repeats earlier bytes forwards and kind 4 backwards. The others give a
                // constant, zeros alternating with a value, or noise.
                const int source = kind == 3 ? from + i : from - i;
                // A source outside what has been written falls back to the constant value, for
                // instance when a backward piece reaches the start.
                const bool copies = kind >= 3 && fits(source, 1, bytes.size());
                const int byte = copies      ? bytes[static_cast<std::size_t>(source)]
                                 : kind == 1 ? value * (i & 1)
                                 : kind == 2 ? random.byte()
                                             : value;
                bytes.push_back(static_cast<std::uint8_t>(byte));
            }
        }
        const Bytes block = lz_encode(bytes);
        ASSERT_EQ(lz.decompress(block, 0), bytes) << "round " << round;
        ASSERT_EQ(lz.consumed(), static_cast<int>(block.size()));
        before += bytes.size();
        after += block.size();
    }
    // The saving is measured over all rounds together, since a short or noisy input need not
    // shrink by itself.
    EXPECT_LT(after * 2, before);
}

} // namespace
} // namespace tavrel
