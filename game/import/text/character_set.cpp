/*
 * Translates between cartridge codes and UTF-8 with two separate sets of tables. Reading looks a
 * code up in texts_; writing tries the spellings first and then the code of a single byte. A set
 * is built in steps: the constructor and replace() fix the texts, then allow() and spell() open
 * codes for writing. allow() copies the texts as they are at that moment, so a replace() after it
 * would not change what encode() writes.
 */
#include "game/import/text/character_set.h"

#include <algorithm>

#include "game/core/text.h"

namespace tavrel {

namespace {

std::string code_in_brackets(int code) {
    return format_text("<%02X>", static_cast<unsigned>(code));
}

} // namespace

// Starts with no code writable and each code in brackets. Runs are laid over the words, so a run
// wins where both name a code. A run must end by 0xFF, since nothing here checks its length.
CharacterSet::CharacterSet(std::span<const Run> runs, std::span<const Word> words) {
    codes_.fill(UNKNOWN);
    replace(0x00, 0xFF, words);
    for (const Run& run : runs) {
        auto text = texts_.begin() + run.first;
        for (const char32_t c : run.characters) {
            *text++ = text_of_character(c);
        }
    }
}

// Codes of the range that no word names fall back to brackets, even if they had a text before.
void CharacterSet::replace(int first, int last, std::span<const Word> words) {
    for (int code = first; code <= last; ++code) {
        texts_[static_cast<std::size_t>(code)] = code_in_brackets(code);
    }
    for (const Word& word : words) {
        texts_[static_cast<std::size_t>(word.code)] = word.text;
    }
}

void CharacterSet::allow(int first, int last) {
    for (int code = first; code <= last; ++code) {
        const std::string_view text = texts_[static_cast<std::uint8_t>(code)];
        // One byte means ASCII, which indexes codes_ directly. Longer texts, such as "é" with its
        // two bytes or "'d", become spellings; empty ones have no first byte to be found by.
        if (text.size() == 1) {
            std::uint8_t& written = codes_[static_cast<std::uint8_t>(text[0])];
            written = written == UNKNOWN ? static_cast<std::uint8_t>(code) : written;
        } else if (character_count(text) <= 2 && !text.empty()) {
            spell(text, {code});
        }
    }
}

// The text must not be empty: its first byte is the index that lets write() skip the search for
// most characters.
void CharacterSet::spell(std::string_view text, std::initializer_list<int> codes) {
    spellings_.push_back({std::string(text), Bytes(codes.begin(), codes.end())});
    begins_spelling_[static_cast<std::uint8_t>(text[0])] = true;
}

std::string CharacterSet::decode(ByteView data, std::int64_t offset, std::int64_t limit,
                                 const CartridgeWords& words) const {
    std::string text;
    for (std::int64_t i = 0; i < limit && fits(offset, i + 1, data.size()); ++i) {
        const std::uint8_t code = data[static_cast<std::size_t>(offset + i)];
        if (code == TERMINATOR) {
            break;
        }
        text += character(code, words);
    }
    return text;
}

std::vector<std::string> CharacterSet::decode_sequence(ByteView data, std::int64_t offset,
                                                       int count, std::int64_t limit,
                                                       const CartridgeWords& words) const {
    std::vector<std::string> texts;
    for (int i = 0; i < count && fits(offset, 1, data.size()); ++i) {
        texts.push_back(decode(data, offset, limit, words));
        // Follows the terminator, not the decoded length, because one code may read as several
        // characters or none.
        offset = terminated_end(data, offset, limit);
    }
    return texts;
}

Bytes CharacterSet::encode(std::string_view text, const CartridgeWords& words) const {
    Bytes codes;
    codes.reserve(text.size());
    write(text, words.series, codes);
    return codes;
}

void CharacterSet::write(std::string_view text, std::string_view series, Bytes& codes) const {
    while (!text.empty()) {
        const auto byte = static_cast<std::uint8_t>(text[0]);
        if (begins_spelling_[byte]) {
            const auto spelling = std::ranges::find_if(
                spellings_, [&](const Spelling& s) { return text.starts_with(s.text); });
            if (spelling != spellings_.end()) {
                if (spelling->codes == Bytes{CartridgeWords::SERIES_CODE}) {
                    // The series is itself written as text. It is passed on without a series of
                    // its own, so a "#" inside it adds nothing and the recursion ends there.
                    write(series, {}, codes);
                } else {
                    codes.insert(codes.end(), spelling->codes.begin(), spelling->codes.end());
                }
                text.remove_prefix(spelling->text.size());
                continue;
            }
        }
        // Bytes of 0x80 and above have no entry but UNKNOWN, so a character of several bytes that
        // has no spelling gives one "?" and not one for each byte.
        codes.push_back(codes_[byte]);
        do {
            text.remove_prefix(1);
        } while (!text.empty() && (text[0] & 0xC0) == 0x80); // the rest of the same character
    }
}

// From offset 10 with limit 5, a terminator at 12 gives 13, and none at all gives 16. If the data
// ends first the result lies one past its end, which decode_sequence tests before it reads on.
std::int64_t CharacterSet::terminated_end(ByteView data, std::int64_t offset, std::int64_t limit) {
    std::int64_t scanned = 0;
    while (scanned < limit && fits(offset, scanned + 1, data.size()) &&
           data[static_cast<std::size_t>(offset + scanned)] != TERMINATOR) {
        ++scanned;
    }
    return offset + scanned + 1;
}

} // namespace tavrel
