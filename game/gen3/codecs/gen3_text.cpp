/*
 * Turns the coded texts of a third-generation edition into readable strings and measures their
 * length in bytes. A table of 256 texts, built once, serves codes that need no look at what
 * follows; two flags, set from the game id, settle where editions differ. unit_width() holds the
 * rule for which bytes belong together, and both span() and decode() rely on it. They part over
 * broken units: span() gives up with -1, while decode() writes the byte as a single character or
 * marker and goes on.
 */
#include "game/gen3/codecs/gen3_text.h"

#include <array>

#include "game/core/text.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

/// Codes in a row that stand for one character each.
struct Run {
    int first;
    std::u32string_view characters;
};
// Each character takes the next code, so 0xB5 is ♂, the eleventh from 0xAB. The strings are of
// char32_t so that one element is one code. Codes in the gaps, such as 0x0A, keep a numeric
// marker.
constexpr Run RUNS[] = {
    {Gen3Text::UPPER_A, U"ABCDEFGHIJKLMNOPQRSTUVWXYZ"},
    {Gen3Text::LOWER_A, U"abcdefghijklmnopqrstuvwxyz"},
    {Gen3Text::DIGIT_0, U"0123456789"},
    {0x00, U" ÀÁÂÇÈÉÊËÌ"},
    {0x0B, U"ÎÏÒÓÔŒÙÚÛÑßàá"},
    {0x19, U"çèéêëì"},
    {0x20, U"îïòóôœùúûñºª"},
    {0x2D, U"&+"},
    {0x35, U"=;"},
    {0x51, U"¿¡"},
    {0x5A, U"Í%()"},
    {0x68, U"â"},
    {0x6F, U"í"},
    {0x79, U"↑↓←→"},
    {0x85, U"<>"},
    {0xAB, U"!?.-·…“”‘'♂♀¥,×/"},
    {0xEF, U"▶:ÄÖÜäöü"},
    {Gen3Text::NEWLINE, U"\n"},
};

struct Word {
    int code;
    std::string_view text;
};
constexpr Word WORDS[] = {
    {0x2C, "<SUPER_ER>"},      {0x34, "<LV>"},           {0x53, "<MR>"},
    {0x77, "<UNK_SPACER>"},    {0x84, "<SUPER_E>"},      {0xA0, "<SUPER_RE>"},
    {0xFA, "<PROMPT_SCROLL>"}, {0xFB, "<PROMPT_CLEAR>"},
};

/// Codes that are one word together.
struct WordTiles {
    std::string_view codes, text;
};
// 0x53 also has a text in WORDS, which holds when 0x54 does not follow.
constexpr WordTiles WORD_TILES[] = {
    {"\x53\x54", "<MRLK>"},
    {"\x55\x56\x57\x58\x59", "<VELLBLOCK>"},
};

constexpr std::string_view PLACEHOLDERS[] = {"UNKNOWN_STR", "PLAYER", "STR_VAR_1", "STR_VAR_2",
                                             "STR_VAR_3",   "KUN",    "RIVAL",     "VERSION"};
constexpr std::string_view TOLQUAY_PLACEHOLDERS[] = {"BRULAX",  "THALUNE",   "BRANDOR",
                                                     "TIDEMAR", "TERRAGANT", "MARLODON"};
constexpr int FIRST_TOLQUAY_PLACEHOLDER = 8, LAST_TOLQUAY_PLACEHOLDER = 13;

/// A control code; its arguments are single bytes or one word.
struct ControlCode {
    std::string_view name;
    int arguments = 0;
    bool is_word = false;
};
// The place in the table is the code after 0xFC, so entries cannot be moved. The last two, 23 and
// 24, lie beyond the count of the older editions.
constexpr ControlCode EXT_CTRL_CODES[] = {
    {"NAME_END"},
    {"COLOR", 1},
    {"HIGHLIGHT", 1},
    {"SHADOW", 1},
    {"COLOR_HIGHLIGHT_SHADOW", 3},
    {"PALETTE", 1},
    {"FONT", 1},
    {"RESET_FONT"},
    {"PAUSE", 1},
    {"PAUSE_UNTIL_PRESS"},
    {"WAIT_SE"},
    {"PLAY_BGM", 2, true},
    {"ESCAPE", 1},
    {"SHIFT_RIGHT", 1},
    {"SHIFT_DOWN", 1},
    {"FILL_WINDOW"},
    {"PLAY_SE", 2, true},
    {"CLEAR", 1},
    {"SKIP", 1},
    {"CLEAR_TO", 1},
    {"MIN_LETTER_SPACING", 1},
    {"JPN"},
    {"ENG"},
    {"PAUSE_MUSIC"},
    {"RESUME_MUSIC"},
};
constexpr int FP_EXT_CTRL_CODE_COUNT = 23;

constexpr int FIRST_ARGUMENT_CHARACTER = 0xF7;
constexpr std::string_view ARGUMENT_CHARACTERS[] = {"DYNAMIC", "KEYPAD_ICON", "EXTRA_SYMBOL"};

bool is_argument_character(int code) {
    return code >= FIRST_ARGUMENT_CHARACTER &&
           code < FIRST_ARGUMENT_CHARACTER + std::ssize(ARGUMENT_CHARACTERS);
}

// Each code first gets its number as text, such as <$0A>; runs and words then overwrite it, so no
// entry stays empty.
std::array<std::string, 256> make_characters() {
    std::array<std::string, 256> texts;
    for (std::size_t code = 0; code < texts.size(); ++code) {
        texts[code] = format_text("<$%02X>", static_cast<unsigned>(code));
    }
    for (const Run& run : RUNS) {
        auto text = texts.begin() + run.first;
        for (const char32_t c : run.characters) {
            *text++ = text_of_character(c);
        }
    }
    for (const Word& word : WORDS) {
        texts[static_cast<std::size_t>(word.code)] = word.text;
    }
    return texts;
}

/// Whether a code is a character whatever follows it: nearly all are.
constexpr bool stands_alone(int code) {
    // 0x53 and 0x55 fail because they may begin a word, 0xF7 and above because arguments may
    // follow; decode() looks closer at those.
    return code < FIRST_ARGUMENT_CHARACTER &&
           std::ranges::none_of(WORD_TILES, [&](const WordTiles& word) {
               return static_cast<std::uint8_t>(word.codes[0]) == code;
           });
}

// All codes of the word must be there; one cut off by the field's end is read code by code.
const WordTiles* word_at(ByteView data) {
    const auto found = std::ranges::find_if(WORD_TILES, [&](const WordTiles& word) {
        return text_of_bytes(data).starts_with(word.codes);
    });
    return found == std::end(WORD_TILES) ? nullptr : found;
}

} // namespace

Gen3Text::Gen3Text(std::string_view game_id)
    : older_engine_(game_id == RomRegistry::FALVIK || game_id == RomRegistry::PELLISK),
      swapped_parties_(game_id == RomRegistry::PELLISK || game_id == RomRegistry::THESSOL) {}

std::string_view Gen3Text::character(int code) {
    // Built at the first call and kept until the program ends, so the views handed out stay valid.
    // The cast below takes the low eight bits: 256 reads as 0.
    static const std::array<std::string, 256> CHARACTERS = make_characters();
    return CHARACTERS[static_cast<std::uint8_t>(code)];
}

int Gen3Text::unit_width(ByteView data, std::int64_t at) const {
    if (!fits(at, 1, data.size())) {
        return 0;
    }
    const ByteView unit = data.subspan(static_cast<std::size_t>(at));
    // The answer is 2 even if the second byte is missing, so callers must compare the width with
    // what is left.
    if (unit[0] == PLACEHOLDER || (!older_engine_ && is_argument_character(unit[0]))) {
        return 2;
    }
    if (unit[0] != EXT_CTRL_CODE) {
        return 1;
    }
    const int known = older_engine_ ? FP_EXT_CTRL_CODE_COUNT : std::ssize(EXT_CTRL_CODES);
    // FC 04 takes three arguments and gives 2 + 3 = 5. A missing or unknown code byte gives 0,
    // which also keeps the index within the table.
    return unit.size() < 2 || unit[1] >= known ? 0 : 2 + EXT_CTRL_CODES[unit[1]].arguments;
}

std::int64_t Gen3Text::span(ByteView data, std::int64_t offset, std::int64_t limit) const {
    if (!fits(offset, 0, data.size())) {
        return -1;
    }
    const auto size = static_cast<std::int64_t>(data.size());
    // Taking the smaller value before adding keeps a huge limit from overflowing. With a negative
    // limit the loop never runs and the result is -1.
    const std::int64_t end = offset + std::min(limit, size - offset);
    for (std::int64_t at = offset; at < end;) {
        if (data[static_cast<std::size_t>(at)] == EOS) {
            return at + 1 - offset;
        }
        const int width = unit_width(data, at);
        if (width == 0) {
            return -1;
        }
        // In FC 01 FF FF the first FF is skipped as the argument of COLOR and the second ends the
        // text, so the result is 4.
        at += width;
    }
    return -1;
}

std::string Gen3Text::decode(ByteView data, std::int64_t offset, std::int64_t length) const {
    if (!fits(offset, 0, data.size())) {
        return {};
    }
    ByteView field = data.subspan(static_cast<std::size_t>(offset));
    field = field.first(
        std::min(field.size(), static_cast<std::size_t>(std::max<std::int64_t>(length, 0))));
    std::string text;
    while (!field.empty() && field[0] != EOS) {
        std::size_t width = 1;
        if (stands_alone(field[0])) {
            text += character(field[0]);
        } else if (const WordTiles* word = word_at(field)) {
            text += word->text;
            width = word->codes.size();
        } else if (const int unit = unit_width(field, 0);
                   unit > 1 && static_cast<std::size_t>(unit) <= field.size()) {
            width = static_cast<std::size_t>(unit);
            text += marker(field.first(width));
        } else {
            text += character(field[0]); // also of a unit that is broken or cut off
        }
        field = field.subspan(width);
    }
    return text;
}

// The unit must be whole and as wide as unit_width() said, since the indexes are not checked again
// here.
std::string Gen3Text::marker(ByteView unit) const {
    const int code = unit[1];
    if (unit[0] == PLACEHOLDER) {
        if (code < FIRST_TOLQUAY_PLACEHOLDER) {
            return "<" + std::string(PLACEHOLDERS[code]) + ">";
        }
        if (code <= LAST_TOLQUAY_PLACEHOLDER) {
            const int name = code - FIRST_TOLQUAY_PLACEHOLDER;
            // The ^ 1 swaps the names within each pair: FD 08 is name 0, BRULAX, or name 1,
            // THALUNE, if the parties are swapped.
            return "<" + std::string(TOLQUAY_PLACEHOLDERS[swapped_parties_ ? name ^ 1 : name]) +
                   ">";
        }
        return format_text("<$FD %02X>", static_cast<unsigned>(code));
    }
    if (unit[0] != EXT_CTRL_CODE) {
        return "<" + std::string(ARGUMENT_CHARACTERS[unit[0] - FIRST_ARGUMENT_CHARACTER]) + " " +
               std::to_string(code) + ">";
    }
    const ControlCode& control = EXT_CTRL_CODES[code];
    std::string text = "<" + std::string(control.name);
    if (control.is_word) {
        // Low byte first: FC 0B 5E 01 reads as <PLAY_BGM 350>.
        text += " " + std::to_string(unit[2] | unit[3] << 8);
    } else {
        for (const std::uint8_t argument : unit.subspan(2)) {
            text += " " + std::to_string(argument);
        }
    }
    return text + ">";
}

} // namespace tavrel
