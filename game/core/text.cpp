/*
 * Decodes and encodes UTF-8 and offers the small text tools built on it. first_character does all
 * the decoding: the functions that walk by characters cut off as many bytes as it reports, never
 * fewer than one, so each walk ends. A broken byte counts as one character everywhere, which keeps
 * counts and positions in agreement even for broken texts. Splitting, trimming, marker filling and
 * the like work on plain bytes instead.
 */
#include "game/core/text.h"

#include <charconv>
#include <cstdarg>
#include <cstdint>
#include <cstdio>

namespace tavrel {

namespace {

constexpr char32_t REPLACEMENT = 0xFFFD;

struct Decoded {
    char32_t character;
    int bytes;
    // Tells a U+FFFD that really stands in the text from one given for a broken byte.
    bool sound;
};

/// The character at the front of a text that is not empty. A broken sequence gives one replacement
/// and is one byte long.
Decoded first_character(std::string_view text) {
    const auto byte = [&](std::size_t i) { return static_cast<std::uint8_t>(text[i]); };
    const std::uint8_t lead = byte(0);
    if (lead < 0x80) {
        return {lead, 1, true};
    }
    const int length = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
    // Below 0xC2 lie stray continuation bytes and leads that could only begin overlong forms;
    // above 0xF4 every character would exceed U+10FFFF. The size check keeps the loop below from
    // reading past the end.
    if (lead < 0xC2 || lead > 0xF4 || text.size() < static_cast<std::size_t>(length)) {
        return {REPLACEMENT, 1, false};
    }
    // Keeps the payload bits of the lead. For E2 82 AC the length is 3 and the mask 0x0F, leaving
    // 2; the next bytes make it 0x82 and then 0x20AC, the euro sign.
    char32_t character = lead & (0xFF >> (length + 1));
    for (int i = 1; i < length; ++i) {
        if ((byte(i) & 0xC0) != 0x80) {
            return {REPLACEMENT, 1, false};
        }
        character = (character << 6) | (byte(i) & 0x3F);
    }
    // Indexed by length: a smaller character would have fitted into fewer bytes. E0 80 80 decodes
    // to 0, below 0x800, and so is broken, as are surrogates and F4 90 80 80, which gives
    // 0x110000.
    constexpr char32_t SMALLEST[] = {0, 0, 0x80, 0x800, 0x10000};
    if (character < SMALLEST[length] || character > 0x10FFFF ||
        (character >= 0xD800 && character < 0xE000)) {
        return {REPLACEMENT, 1, false};
    }
    return {character, length, true};
}

void append(std::string& text, char32_t c) {
    // UTF-8 has no form for these values, so replacing them keeps the output sound for any input.
    if (c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) {
        c = REPLACEMENT;
    }
    if (c < 0x80) {
        text += static_cast<char>(c);
    } else if (c < 0x800) {
        text += static_cast<char>(0xC0 | (c >> 6));
        text += static_cast<char>(0x80 | (c & 0x3F));
    } else if (c < 0x10000) {
        text += static_cast<char>(0xE0 | (c >> 12));
        text += static_cast<char>(0x80 | ((c >> 6) & 0x3F));
        text += static_cast<char>(0x80 | (c & 0x3F));
    } else {
        text += static_cast<char>(0xF0 | (c >> 18));
        text += static_cast<char>(0x80 | ((c >> 12) & 0x3F));
        text += static_cast<char>(0x80 | ((c >> 6) & 0x3F));
        text += static_cast<char>(0x80 | (c & 0x3F));
    }
}

} // namespace

std::u32string characters_of(std::string_view text) {
    std::u32string characters;
    // A character takes at least one byte, so this is always enough.
    characters.reserve(text.size());
    while (!text.empty()) {
        const Decoded next = first_character(text);
        characters += next.character;
        text.remove_prefix(static_cast<std::size_t>(next.bytes));
    }
    return characters;
}

std::string text_of_characters(std::u32string_view characters) {
    std::string text;
    text.reserve(characters.size());
    for (const char32_t c : characters) {
        append(text, c);
    }
    return text;
}

std::string text_of_character(char32_t character) {
    return text_of_characters({&character, 1});
}

std::size_t character_count(std::string_view text) {
    std::size_t count = 0;
    for (; !text.empty(); ++count) {
        text.remove_prefix(static_cast<std::size_t>(first_character(text).bytes));
    }
    return count;
}

std::string first_characters(std::string_view text, std::size_t count) {
    std::string_view rest = text;
    for (; count > 0 && !rest.empty(); --count) {
        rest.remove_prefix(static_cast<std::size_t>(first_character(rest).bytes));
    }
    // What the walk has not cut off is left out. The bytes kept are unchanged, broken ones
    // included, and a text shorter than count comes back whole.
    return std::string(text.substr(0, text.size() - rest.size()));
}

bool is_sound_text(std::string_view text) {
    while (!text.empty()) {
        const Decoded next = first_character(text);
        if (!next.sound) {
            return false;
        }
        text.remove_prefix(static_cast<std::size_t>(next.bytes));
    }
    return true;
}

std::string sound_text(std::string_view text) {
    // A broken text goes through characters and back: "a", a stray FF and "b" become three
    // characters in five bytes.
    return is_sound_text(text) ? std::string(text) : text_of_characters(characters_of(text));
}

std::string fill_markers(std::string_view text, std::span<const Marker> markers) {
    std::string filled;
    filled.reserve(text.size());
    while (!text.empty()) {
        const Marker* found = nullptr;
        for (const Marker& marker : markers) {
            // An empty marker would match everywhere and remove nothing, so the loop would never
            // end.
            if (!marker.marker.empty() && text.starts_with(marker.marker)) {
                found = &marker;
                break;
            }
        }
        if (found) {
            filled += found->value;
            text.remove_prefix(found->marker.size());
        } else {
            filled += text.front();
            text.remove_prefix(1);
        }
    }
    return filled;
}

std::string format_text(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    va_list again;
    // Each pass uses up its argument list, and there are two: one measures, one writes.
    va_copy(again, arguments);
    const int length = std::vsnprintf(nullptr, 0, format, arguments);
    va_end(arguments);
    // A failed measurement is negative and counts as length 0.
    std::string text(static_cast<std::size_t>(std::max(length, 0)), '\0');
    std::vsnprintf(text.data(), text.size() + 1, format, again);
    va_end(again);
    return text;
}

std::vector<std::string> split_text(std::string_view text, char separator) {
    std::vector<std::string> parts;
    for (;;) {
        const std::size_t end = text.find(separator);
        // Empty parts are kept: "a,,b" gives three parts, and an empty text gives one empty part.
        parts.emplace_back(text.substr(0, end));
        if (end == std::string_view::npos) {
            return parts;
        }
        text.remove_prefix(end + 1);
    }
}

std::string join_texts(std::span<const std::string> texts, std::string_view separator) {
    std::string joined;
    for (std::size_t i = 0; i < texts.size(); ++i) {
        if (i > 0) {
            joined += separator;
        }
        joined += texts[i];
    }
    return joined;
}

std::string trimmed(std::string_view text) {
    constexpr std::string_view BLANKS = " \t\r\n\v\f";
    const std::size_t from = text.find_first_not_of(BLANKS);
    if (from == std::string_view::npos) {
        return {};
    }
    // Some character is not blank here, so the second search must succeed. For " ab " it finds 2,
    // from is 1, and the length is 2.
    return std::string(text.substr(from, text.find_last_not_of(BLANKS) - from + 1));
}

std::string lower_case(std::string_view ascii) {
    std::string lower(ascii);
    for (char& c : lower) {
        // Bytes of longer UTF-8 characters are 0x80 or above and pass unchanged.
        if (c >= 'A' && c <= 'Z') {
            c = static_cast<char>(c - 'A' + 'a');
        }
    }
    return lower;
}

std::int64_t number_of_text(std::string_view text, std::int64_t fallback) {
    std::int64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be used up, so "12a", " 12", "+12", an empty text and a number beyond 64
    // bits all give the fallback, while "-5" is read.
    return error == std::errc{} && end == text.data() + text.size() ? number : fallback;
}

} // namespace tavrel
