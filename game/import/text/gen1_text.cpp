/*
 * Holds the first generation's tables and builds one CharacterSet from them, which the plain
 * reading and writing functions share. Two kinds of text need more than a lookup: decode_dex_pages
 * acts on the layout codes itself, and decode_stream hands the commands to the interpreter shared
 * with the second generation, after sorting out the facility codes. The overloads that take a
 * RomFile read with that dump's own words.
 */
#include "game/import/text/gen1_text.h"

#include <algorithm>

#include "game/import/text/character_set.h"
#include "game/rom/rom_file.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen1Text {

namespace {

// The last row names "." twice, at 0xE8 and 0xF2. Both read alike, but encode() writes 0xE8, the
// one allowed first.
constexpr CharacterSet::Run RUNS[] = {
    {0x6E, U"ぃぅ‘’“”·…ぁぇぉ┌─┐│└┘ "},
    {0x80, U"ABCDEFGHIJKLMNOPQRSTUVWXYZ():;[]"},
    {0xA0, U"abcdefghijklmnopqrstuvwxyzé"},
    {0xE6, U"?!.ァゥェ▷▶▼♂¥×./,♀0123456789"},
};

constexpr CharacterSet::Word WORDS[] = {
    {0xBB, "'d"},   {0xBC, "'l"},   {0xBD, "'s"}, {0xBE, "'t"}, {0xBF, "'v"}, {0xE0, "'"},
    {0xE1, "<MR>"}, {0xE2, "<LK>"}, {0xE3, "-"},  {0xE4, "'r"}, {0xE5, "'m"},
};

constexpr CharacterSet::Word BOLD_WORDS[] = {
    {0x60, "<BOLD_A>"}, {0x61, "<BOLD_B>"}, {0x62, "<BOLD_C>"}, {0x63, "<BOLD_D>"},
    {0x64, "<BOLD_E>"}, {0x65, "<BOLD_F>"}, {0x66, "<BOLD_G>"}, {0x67, "<BOLD_H>"},
    {0x68, "<BOLD_I>"}, {0x69, "<BOLD_V>"}, {0x6A, "<BOLD_S>"}, {0x6B, "<BOLD_L>"},
    {0x6C, "<BOLD_M>"}, {0x6D, "<COLON>"},
};

/// First bytes of map texts that start a facility instead: vending machine, cable club, prizes,
/// three kinds of PC, mart and healing centre.
constexpr int TEXT_SCRIPT_CODES[] = {0xF5, 0xF6, 0xF7, 0xF9, 0xFC, 0xFD, 0xFE, 0xFF};

// The texts are settled first, because allow() reads them. The control codes lie below both
// allowed ranges, so their words can be read but are not written as single codes.
CharacterSet make_set() {
    CharacterSet set(RUNS, WORDS);
    set.replace(0x60, 0x6D, BOLD_WORDS);
    for (const ControlCharacter& control : CONTROL_CHARACTERS) {
        set.replace(control.code, control.code,
                    std::array{CharacterSet::Word{control.code, control.word}});
    }
    set.spell("#", {CartridgeWords::SERIES_CODE});
    // Reads from the single code 0x4A but is written as the two ligatures side by side, one code
    // for each cell.
    set.spell("<MRLK>", {0xE1, 0xE2});
    set.spell("<MR>", {0xE1});
    set.spell("<LK>", {0xE2});
    // Names such as "<BOLD_A>" are longer than the two characters that allow() accepts, so each
    // needs its own spelling.
    for (const CharacterSet::Word& bold : BOLD_WORDS) {
        set.spell(bold.text, {bold.code});
    }
    set.allow(SPACE, 0xFF);
    set.allow(0x60, 0x7E);
    return set;
}

// Built at the first call and unchanged afterwards, so the views that character() takes from its
// texts stay valid.
const CharacterSet& characters() {
    static const CharacterSet SET = make_set();
    return SET;
}

} // namespace

std::string_view character(int code, const CartridgeWords& words) {
    return characters().character(code, words);
}

std::string decode(ByteView data, std::int64_t offset, std::int64_t limit,
                   const CartridgeWords& words) {
    return characters().decode(data, offset, limit, words);
}

std::string decode(const RomFile& rom, std::int64_t offset, std::int64_t limit) {
    return decode(rom.bytes(), offset, limit, rom.words());
}

std::vector<std::string> decode_sequence(ByteView data, std::int64_t offset, int count,
                                         std::int64_t limit, const CartridgeWords& words) {
    return characters().decode_sequence(data, offset, count, limit, words);
}

std::vector<std::string> decode_sequence(const RomFile& rom, std::int64_t offset, int count,
                                         std::int64_t limit) {
    return decode_sequence(rom.bytes(), offset, count, limit, rom.words());
}

std::int64_t terminated_end(ByteView data, std::int64_t offset, std::int64_t limit) {
    return CharacterSet::terminated_end(data, offset, limit);
}

// Steers by the codes rather than by their words, which would read "<PAGE>" or "<NEXT>". The codes
// 80 4E 81 49 82 5F give the pages "A\nB" and "C.". A page code at the very end leaves an empty
// last page, and layout codes count towards the limit too.
std::vector<std::string> decode_dex_pages(ByteView data, std::int64_t offset, std::int64_t limit,
                                          const CartridgeWords& words) {
    std::vector<std::string> pages(1);
    for (std::int64_t i = 0; i < limit && fits(offset, i + 1, data.size()); ++i) {
        const int code = data[static_cast<std::size_t>(offset + i)];
        if (code == TERMINATOR) {
            break;
        }
        // The end code prints the closing full stop; a bare terminator ends the entry without one.
        if (code == DEX_END) {
            pages.back() += '.';
            break;
        }
        if (code == PAGE) {
            pages.emplace_back();
        } else if (code == NEXT_LINE || code == LINE) {
            pages.back() += '\n';
        } else if (code != TEXT_START) {
            pages.back() += character(code, words);
        }
    }
    return pages;
}

DecodedText decode_stream(const RomFile& rom, std::int64_t offset) {
    // Has to come before the interpreter, which would take the facility's code for an unknown text
    // command.
    if (const int first = rom.u8(offset); std::ranges::count(TEXT_SCRIPT_CODES, first)) {
        DecodedText script;
        script.ok = false;
        script.reason = refusals::TEXT_SCRIPT;
        script.command = first;
        return script;
    }
    TextContext context;
    context.generation = 1;
    context.words = &rom.words();
    context.ostrin = rom.id() == RomRegistry::OSTRIN;
    // The context keeps a pointer to the dump's words and this function a reference to the dump;
    // both are used only during the call below.
    context.far = [&rom](BankedAddress at) {
        // Addresses below BANK_SIZE lie in the fixed bank 0 whatever bank the command names. The
        // view stops at the end of the bank, so a text without a terminator cannot run on into the
        // next one.
        const int bank = at.address < RomFile::BANK_SIZE ? 0 : at.bank;
        const int begin = RomFile::linear(bank, at.address);
        const int end = std::min(RomFile::bank_end(bank), rom.size());
        return rom.view(begin, end - begin);
    };
    return Gen2TextStream::decode(rom.bytes(), offset, context);
}

Bytes encode(std::string_view text, const CartridgeWords& words) {
    return characters().encode(text, words);
}

// Negative sizes count as 0, so there are at least two rows of two codes, and front() and back()
// exist. An inside of 3 by 1 gives three rows of five: 79 7A 7A 7A 7B, 7C 7F 7F 7F 7C and 7D 7A 7A
// 7A 7E.
std::vector<Bytes> text_box_rows(Size inner) {
    const auto row = [&](int left, int middle, int right) {
        Bytes codes(static_cast<std::size_t>(std::max(inner.width, 0)) + 2,
                    static_cast<std::uint8_t>(middle));
        codes.front() = static_cast<std::uint8_t>(left);
        codes.back() = static_cast<std::uint8_t>(right);
        return codes;
    };
    std::vector<Bytes> rows(static_cast<std::size_t>(std::max(inner.height, 0)) + 2,
                            row(BOX_SIDE, SPACE, BOX_SIDE));
    rows.front() = row(BOX_TOP_LEFT, BOX_TOP, BOX_TOP_RIGHT);
    rows.back() = row(BOX_BOTTOM_LEFT, BOX_TOP, BOX_BOTTOM_RIGHT);
    return rows;
}

} // namespace tavrel::Gen1Text
