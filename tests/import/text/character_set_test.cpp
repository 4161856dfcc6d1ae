/*
 * Checks the character sets of both generations in both directions, from text to codes and from
 * codes to text. In generation 2 the result also depends on the font, so those cases carry an
 * answer for the main font and one for the battle font. A round trip over all 256 codes then
 * reaches the table rows that the cases do not name, and the remaining tests settle where strings,
 * pages and boxes end.
 */
#include <gtest/gtest.h>

#include "game/import/text/gen1_text.h"
#include "game/import/text/gen2_text.h"

namespace tavrel {
namespace {

using Texts = std::vector<std::string>;

TEST(Gen2Text, WritesWhatTheFontCanDraw) {
    struct Case {
        const char* what;
        std::string text;
        // An empty battle_extra means that the battle font gives the same codes as the main font.
        Bytes main, battle_extra;
    };
    // A ligature wins over its single characters: "'m" is the one code 0xD2, while the quote
    // before "x" finds no partner and becomes 0xE0. What has no code becomes 0xE6. The broken
    // UTF-8 byte \xC3 costs one 0xE6 and does not swallow the full stop behind it.
    const Case cases[] = {
        {"the short form of the brand",
         "#MON",
         {0x95, 0x84, 0x8B, 0x8B, 0xEA, 0x8C, 0x8E, 0x8D},
         {}},
        {"ligatures", "I'm 'x", {0x88, 0xD2, 0x7F, 0xE0, 0xB7}, {}},
        {"the first of two full stops", "a.b", {0xA0, 0xE8, 0xA1}, {}},
        {"no code", "%", {0xE6}, {}},
        {"only one code for a colon", ":", {0x9C}, {}},
        {"a broken sequence", "\xC3.", {0xE6, 0xE8}, {}},
        {"word tiles",
         "<VELL><MRLK><LK>",
         {0x70, 0x71, 0xE1, 0xE2, 0xE2},
         {0x95, 0x84, 0x8B, 0x8B, 0xEA, 0xE1, 0xE2, 0xE2}},
        {"glyphs of the main font", "…☎", {0x75, 0x62}, {0xE6, 0xE6}},
        {"what people quote, and lengths",
         "“·” 2′9″",
         {0x72, 0x74, 0x73, 0x7F, 0xF8, 0xE0, 0xFF, 0x73},
         {0xE6, 0xE6, 0xE6, 0x7F, 0xF8, 0xE0, 0xFF, 0xE6}},
        {"glyphs of the battle font", "◀『№", {0xE6, 0xE6, 0xE6}, {0x71, 0x72, 0x74}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        EXPECT_EQ(Gen2Text::encode(c.text), c.main);
        EXPECT_EQ(Gen2Text::encode(c.text, Gen2Text::FONT_BATTLE_EXTRA),
                  c.battle_extra.empty() ? c.main : c.battle_extra);
    }
}

TEST(Gen2Text, ReadsItsCodes) {
    struct Case {
        int code;
        const char *main, *battle_extra;
    };
    // A code without a character reads as its hexadecimal number in angle brackets. One code may
    // also stand for several letters, as 0x54 does, or for none, as 0x57. The fonts part at 0x61,
    // drawn only by the main font, and 0x6E, named only in the battle font.
    const Case cases[] = {
        {0x50, "<50>", "<50>"}, {0x51, "\n\n", "\n\n"}, {0x54, "VELLé", "VELLé"}, {0x57, "", ""},
        {0x61, "▲", "<61>"},    {0x6E, "<6E>", "<LV>"}, {0x78, "<78>", "<78>"},   {0x79, "┌", "┌"},
        {0x99, "Z", "Z"},       {0xC5, "ü", "ü"},       {0xE4, "<E4>", "<E4>"},   {0xEF, "♂", "♂"},
        {0xF5, "♀", "♀"},       {0xFF, "9", "9"},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(Gen2Text::character(c.code), c.main);
        EXPECT_EQ(Gen2Text::character(c.code, Gen2Text::FONT_BATTLE_EXTRA), c.battle_extra);
    }
}

TEST(Gen1Text, HasCodesOfItsOwn) {
    struct Case {
        std::string text;
        Bytes codes;
    };
    // "<MRLK>" and "<MR><LK>" are two spellings of the same two codes, so the codes cannot tell
    // which one was written. "'m" is 0xE5 here, against 0xD2 in generation 2.
    const Case cases[] = {
        {"#", {0x95, 0x84, 0x8B, 0x8B, 0xBA}},
        {"I'm", {0x88, 0xE5}},
        {"<BOLD_A><COLON>", {0x60, 0x6D}},
        {"‘.", {0x70, 0xE8}},
        {"<MRLK>", {0xE1, 0xE2}},
        {"<MR><LK>", {0xE1, 0xE2}},
        {"ぃ┌ ", {0x6E, 0x79, 0x7F}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.text);
        EXPECT_EQ(Gen1Text::encode(c.text), c.codes);
    }
    EXPECT_EQ(Gen1Text::character(0x4D), "<4D>");
    EXPECT_EQ(Gen1Text::character(0xC0), "<C0>");
    EXPECT_EQ(Gen1Text::character(0x4E), "<NEXT>");
    EXPECT_EQ(Gen1Text::character(0x68), "<BOLD_I>");
    EXPECT_EQ(Gen1Text::character(0xEB), "ェ");
}

// Whatever a font can write comes back as it was: a wrong row in a table shows here.
TEST(CharacterSets, ReadBackWhatTheyWrite) {
    for (int code = 0; code < 256; ++code) {
        for (const Gen2Text::Font font : {Gen2Text::FONT_MAIN, Gen2Text::FONT_BATTLE_EXTRA}) {
            const Bytes codes = Gen2Text::encode(Gen2Text::character(code, font), font);
            if (codes.size() == 1 && codes[0] != Gen2Text::UNKNOWN) {
                // Texts are compared and not codes, since two codes may share a character and
                // encode() picks one of them.
                EXPECT_EQ(Gen2Text::character(codes[0], font), Gen2Text::character(code, font));
            } else {
                // Codes may fail the round trip only if they lie below 0x80, read as a name or
                // number in angle brackets, or are 0xE6, the unknown code itself.
                EXPECT_TRUE(code < 0x80 || Gen2Text::character(code)[0] == '<' || code == 0xE6)
                    << code;
            }
        }
        const Bytes codes = Gen1Text::encode(Gen1Text::character(code));
        // Codes below 0x60 are not compared in generation 1, and those from 0xC0 to 0xE2 may read
        // back differently.
        if (code >= 0x60 && codes != Bytes{Gen1Text::UNKNOWN}) {
            EXPECT_TRUE(Gen1Text::character(codes[0]) == Gen1Text::character(code) ||
                        (code >= 0xC0 && code < 0xE3))
                << code;
        }
    }
}

TEST(CharacterSets, ReadStringsInARow) {
    // "HI", its terminator 0x50, and an "A" that the end of the data cuts off. A start outside the
    // data gives an empty string, and a sequence of five stops after the two strings there are.
    const Bytes two = {0x87, 0x88, 0x50, 0x80};
    EXPECT_EQ(Gen2Text::decode(two, 0, 9), "HI");
    EXPECT_EQ(Gen2Text::decode(two, 0, 1), "H");
    EXPECT_EQ(Gen2Text::decode(two, -1, 9), "");
    EXPECT_EQ(Gen2Text::decode(two, 5, 9), "");
    EXPECT_EQ(Gen2Text::decode_sequence(two, 0, 5, 9), (Texts{"HI", "A"}));
    EXPECT_EQ(Gen1Text::decode_sequence(two, 0, 1, 9), (Texts{"HI"}));

    // The result is the position after the terminator. With room for one byte, the byte behind it
    // counts as the end, giving 2. From 3 the result is 5 although the data has only 4 bytes, so a
    // caller has to compare it with the size before reading there.
    EXPECT_EQ(Gen2Text::terminated_end(two, 0, 9), 3);
    EXPECT_EQ(Gen2Text::terminated_end(two, 0, 2), 3);
    EXPECT_EQ(Gen2Text::terminated_end(two, 0, 1), 2) << "a full field's next byte ends it";
    EXPECT_EQ(Gen2Text::terminated_end(two, 3, 9), 5) << "cut off by the end of the data";
}

TEST(Gen1Text, ReadsIndexEntriesPageByPage) {
    // 0x49 starts a new page and 0x4E a new line. 0x5F writes a full stop and ends the entry, so
    // the 0x81 after it is not read. An entry without text still gives one empty page.
    EXPECT_EQ(
        Gen1Text::decode_dex_pages(Bytes{0x00, 0x87, 0x49, 0x88, 0x4E, 0x80, 0x5F, 0x81}, 0, 99),
        (Texts{"H", "I\nA."}));
    EXPECT_EQ(Gen1Text::decode_dex_pages(Bytes{0x50}, 0, 99), Texts{""});
}

TEST(Gen1Text, FramesABox) {
    // The size is that of the inside: two columns and one row become four by three with the frame.
    EXPECT_EQ(Gen1Text::text_box_rows({2, 1}),
              (std::vector<Bytes>{
                  {0x79, 0x7A, 0x7A, 0x7B}, {0x7C, 0x7F, 0x7F, 0x7C}, {0x7D, 0x7A, 0x7A, 0x7E}}));
}

} // namespace
} // namespace tavrel
