/*
 * Checks the text encoder against the decoder: a text is encoded for a generation, compared with
 * the bytes written out here, and decoded again to the text it came from. Further tests cover
 * texts that must be refused and the width that a line is counted to have.
 */
#include "cartridge_kit/script/text_encoder.h"

#include <gtest/gtest.h>

#include "game/import/text/gen2_text_stream.h"

namespace tavrel {
namespace {

TEST(TextEncoder, WritesWhatTheDecoderReads) {
    struct Case {
        std::string text;
        Bytes gen2, gen1; // empty: the generation cannot say it
    };
    // In "A<RAM_D073>!" the byte 0x50 closes the letters, 1 and the address follow with the low
    // byte first (0x73, 0xD0), and 0 opens letters again for the rest. The empty text still takes
    // one byte, so an empty list can stand for a refusal.
    const Case cases[] = {
        {"HI", {0, 0x87, 0x88, 0x57}, {0, 0x87, 0x88, 0x57}},
        {"I'm\nOK",
         {0, 0x88, 0xD2, 0x4F, 0x8E, 0x8A, 0x57},
         {0, 0x88, 0xE5, 0x4F, 0x8E, 0x8A, 0x57}},
        {"A\uE000B\uE001C\uE002D",
         {0, 0x80, 0x51, 0x81, 0x55, 0x82, 0x4C, 0x83, 0x57},
         {0, 0x80, 0x51, 0x81, 0x55, 0x82, 0x4C, 0x83, 0x57}},
        {"<PLAYER>, <MOM>", {0, 0x52, 0xF4, 0x7F, 0x49, 0x57}, {}},
        {"A<RAM_D073>!",
         {0, 0x80, 0x50, 1, 0x73, 0xD0, 0, 0xE7, 0x57},
         {0, 0x80, 0x50, 1, 0x73, 0xD0, 0, 0xE7, 0x57}},
        {"<NUM_D10A>", {9, 0x0A, 0xD1, 0x13, 0x50}, {9, 0x0A, 0xD1, 0x13, 0x50}},
        {"<BUFFER_12>", {0x14, 12, 0x50}, {}},
        {"\uE004\uE101\uE007", {0x0F, 0x0A, 0x50}, {}},
        {"\uE005\uE112", {}, {0x15, 0x50}},
        {"", {0x50}, {0x50}},
    };
    for (const Case& c : cases) {
        for (const int generation : {1, 2}) {
            SCOPED_TRACE(c.text + " of generation " + std::to_string(generation));
            const Bytes& expected = generation == 1 ? c.gen1 : c.gen2;
            const EncodedText encoded = encode_text(c.text, generation);
            EXPECT_EQ(encoded.ok, !expected.empty());
            if (encoded.ok) {
                EXPECT_EQ(encoded.bytes, expected);
                TextContext context;
                context.generation = generation;
                EXPECT_EQ(Gen2TextStream::decode(encoded.bytes, 0, context).text, c.text);
            }
        }
    }
    const EncodedText waits = encode_text("A<PROMPT>");
    EXPECT_TRUE(Gen2TextStream::decode(waits.bytes).prompt);
    // encode_string refuses the name that encode_text accepts above.
    EXPECT_EQ(encode_string("<PLAYER>").ok, false);
    EXPECT_EQ(encode_string("Mr. #").bytes, (Bytes{0x8C, 0xB1, 0xE8, 0x7F, 0x54, 0x50}));
}

TEST(TextEncoder, RefusesWhatNoCartridgeCanPrint) {
    for (const char* text :
         {"100%", "<FOO>", "<RAM_", "<RAM_XYZ>", "<BUFFER_256>", "\uE003", "\uE004"}) {
        EXPECT_FALSE(encode_text(text).ok) << text;
    }
}

TEST(TextEncoder, MeasuresLines) {
    EXPECT_EQ(text_width("I'm #"), 8);
    // The name counts as 7, the mark as 1 and the pause as nothing. Below, the value from memory
    // counts as 1 whatever it may hold, so the sum is 1 + 1 + 0.
    EXPECT_EQ(text_width("<PLAYER>!<PAUSE>"), 8);
    EXPECT_EQ(text_width("<RAM_D073>?<PROMPT>"), 2);
}

} // namespace
} // namespace tavrel
