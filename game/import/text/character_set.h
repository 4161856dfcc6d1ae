#pragma once

#include <array>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/rom/cartridge_words.h"

namespace tavrel {

/// The characters of one cartridge font: a byte stands for a character, a ligature or a word, and
/// 0x50 ends every string.
///
/// Built once per font from its tables; Gen1Text and Gen2Text hold the finished ones. Two codes
/// stand for words that each edition has its own of.
class CharacterSet {
public:
    static constexpr std::uint8_t TERMINATOR = 0x50;
    static constexpr std::uint8_t UNKNOWN = 0xE6; ///< "?", written for what the font cannot draw

    /// Codes in a row that stand for one character each.
    struct Run {
        int first;
        std::u32string_view characters;
    };
    struct Word {
        int code;
        std::string_view text;
    };

    /// Codes that no table names read as "<" and two upper-case hexadecimal digits and ">".
    CharacterSet(std::span<const Run> runs, std::span<const Word> words);

    /// Other texts, or none, for codes of a range.
    void replace(int first, int last, std::span<const Word> words);

    /// From here on encode() may write these codes. Of two codes with the same text it writes the
    /// one allowed first. Texts of more than two characters have no single code.
    void allow(int first, int last);

    /// A text that is written as several codes, or that is too long for allow(). What is added
    /// first is tried first, and all of them before single codes. SERIES_CODE is spelled out.
    void spell(std::string_view text, std::initializer_list<int> codes);

    std::string_view character(int code, const CartridgeWords& words) const {
        const std::string_view word = words.of_code(code);
        return word.empty() ? std::string_view(texts_[static_cast<std::uint8_t>(code)]) : word;
    }

    /// At most `limit` codes from the offset, up to a terminator or the end of the data.
    std::string decode(ByteView data, std::int64_t offset, std::int64_t limit,
                       const CartridgeWords& words) const;

    /// Strings stored one after another; fewer if the data ends before.
    std::vector<std::string> decode_sequence(ByteView data, std::int64_t offset, int count,
                                             std::int64_t limit, const CartridgeWords& words) const;

    /// Codes without a terminator, one for each cell. "#" is short for the series.
    Bytes encode(std::string_view text, const CartridgeWords& words) const;

    /// The place after a string and its terminator. After a string of exactly `limit` codes the
    /// next byte counts as its terminator, whatever it is.
    static std::int64_t terminated_end(ByteView data, std::int64_t offset, std::int64_t limit);

private:
    void write(std::string_view text, std::string_view series, Bytes& codes) const;

    struct Spelling {
        std::string text;
        Bytes codes;
    };

    std::array<std::string, 256> texts_;

    // For encode(). Most characters are found by their only byte; the others, and whatever is
    // longer than one character, stand in a short list.
    std::array<std::uint8_t, 256> codes_; ///< of single bytes
    std::vector<Spelling> spellings_;
    std::array<bool, 256> begins_spelling_{};
};

} // namespace tavrel
