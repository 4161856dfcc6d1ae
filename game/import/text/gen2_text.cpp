/*
 * Holds the second generation's tables and builds two character sets from them, one for each font.
 * Reading strings goes through the main set, while character() and encode() let the caller choose
 * the font. The sets share their base tables and differ in the codes 0x60 to 0x78, and so in what
 * can be written with them.
 */
#include "game/import/text/gen2_text.h"

#include "game/import/text/character_set.h"
#include "game/rom/rom_file.h"

namespace tavrel::Gen2Text {

namespace {

constexpr CharacterSet::Run RUNS[] = {
    {0x80, U"ABCDEFGHIJKLMNOPQRSTUVWXYZ():;[]"},
    {0xA0, U"abcdefghijklmnopqrstuvwxyz"},
    {0xC0, U"ÄÖÜäöü"},
    {0xE6, U"?!.&é→▷▶▼♂¥×./,♀0123456789"},
    {0x72, U"“”·…"},
    {0x79, U"┌─┐│└┘ "},
};

// Line and paragraph codes read as plain line breaks here and the end codes as nothing. Running
// text needs to tell them apart and puts its own table over this one.
constexpr CharacterSet::Word WORDS[] = {
    {0x1F, " "},        {0x22, "\n"},      {0x24, "<VELL>"}, {0x25, ""},       {0x38, "<TARSEL>"},
    {0x39, "<DRAVEL>"}, {0x3F, "<ENEMY>"}, {0x49, "<MOM>"},  {0x4A, "<MRLK>"}, {0x4B, "\n"},
    {0x4C, "\n"},       {0x4E, "\n"},      {0x4F, "\n"},     {0x51, "\n\n"},   {0x52, "<PLAYER>"},
    {0x53, "<RIVAL>"},  {0x55, "\n"},      {0x56, "……"},     {0x57, ""},       {0x58, ""},
    {0x59, "<TARGET>"}, {0x5A, "<USER>"},  {0x5B, "PC"},     {0x5C, "TM"},     {0x5D, "TRAINER"},
    {0x61, "▲"},        {0x62, "☎"},       {0x6D, ":"},      {0x70, "<VE>"},   {0x71, "<LL>"},
    {0xD0, "'d"},       {0xD1, "'l"},      {0xD2, "'m"},     {0xD3, "'r"},     {0xD4, "'s"},
    {0xD5, "'t"},       {0xD6, "'v"},      {0xDF, "←"},      {0xE0, "'"},      {0xE1, "<MR>"},
    {0xE2, "<LK>"},     {0xE3, "-"},
};

// Laid over the base tables for the second font. Codes of its range that are missing here lose
// their main text: 0x62 reads as "<62>" there, not as "☎".
constexpr CharacterSet::Word BATTLE_EXTRA_WORDS[] = {
    {0x6E, "<LV>"}, {0x70, "<DO>"}, {0x71, "◀"}, {0x72, "『"}, {0x73, "<ID>"}, {0x74, "№"},
};

CharacterSet make_set(Font font) {
    CharacterSet set(RUNS, WORDS);
    set.spell("#", {CartridgeWords::SERIES_CODE});
    if (font == FONT_MAIN) {
        // Two cells, one for each half of the word, which read back as "<VE>" and "<LL>".
        set.spell("<VELL>", {0x70, 0x71});
    } else {
        // Must come before the allow() calls below, or the main font's texts would be opened for
        // writing in this one.
        set.replace(BATTLE_EXTRA_FIRST_CODE, BATTLE_EXTRA_LAST_CODE, BATTLE_EXTRA_WORDS);
        set.spell("<VELL>", {CartridgeWords::SERIES_CODE}); // it has no tiles for the word
    }
    set.spell("<MRLK>", {0xE1, 0xE2});
    set.spell("<MR>", {0xE1});
    set.spell("<LK>", {0xE2});
    set.allow(SPACE, 0xFF);
    set.spell("′", {APOSTROPHE_CODE});
    if (font == FONT_MAIN) {
        // Codes below SPACE are opened one group at a time. "▲" at 0x61 is left out, so it can be
        // read but is written as "?".
        set.allow(QUOTE_CODE, ELLIPSIS_CODE);
        set.allow(PHONE_CODE, PHONE_CODE);
        set.spell("″", {QUOTE_END_CODE}); // lengths are given in feet and inches
    } else {
        // Opens "◀", "『" and "№". Names such as "<LV>" have more than two characters, so they can
        // be read but not written.
        set.allow(BATTLE_EXTRA_FIRST_CODE, BATTLE_EXTRA_LAST_CODE);
    }
    return set;
}

// Both sets are built at the first call, whichever font is asked for, and stay unchanged.
const CharacterSet& set_of(Font font) {
    static const CharacterSet MAIN_SET = make_set(FONT_MAIN),
                              BATTLE_EXTRA_SET = make_set(FONT_BATTLE_EXTRA);
    return font == FONT_BATTLE_EXTRA ? BATTLE_EXTRA_SET : MAIN_SET;
}

} // namespace

std::string_view character(int code, Font font, const CartridgeWords& words) {
    return set_of(font).character(code, words);
}

std::string decode(ByteView data, std::int64_t offset, std::int64_t limit,
                   const CartridgeWords& words) {
    return set_of(FONT_MAIN).decode(data, offset, limit, words);
}

std::string decode(const RomFile& rom, std::int64_t offset, std::int64_t limit) {
    return decode(rom.bytes(), offset, limit, rom.words());
}

std::vector<std::string> decode_sequence(ByteView data, std::int64_t offset, int count,
                                         std::int64_t limit, const CartridgeWords& words) {
    return set_of(FONT_MAIN).decode_sequence(data, offset, count, limit, words);
}

std::vector<std::string> decode_sequence(const RomFile& rom, std::int64_t offset, int count,
                                         std::int64_t limit) {
    return decode_sequence(rom.bytes(), offset, count, limit, rom.words());
}

std::int64_t terminated_end(ByteView data, std::int64_t offset, std::int64_t limit) {
    return CharacterSet::terminated_end(data, offset, limit);
}

Bytes encode(std::string_view text, Font font, const CartridgeWords& words) {
    return set_of(font).encode(text, words);
}

} // namespace tavrel::Gen2Text
