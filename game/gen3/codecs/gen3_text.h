#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "game/core/bytes.h"

namespace tavrel {

/// Reads the texts of an edition of the third generation.
///
/// A text is a row of units: characters of one byte, placeholders that the cartridge fills in,
/// control codes with arguments. An end byte among arguments is an argument. Whatever is no
/// character reads as a marker such as <PLAYER> or <COLOR 3>.
class Gen3Text {
public:
    static constexpr int EOS = 0xFF, NEWLINE = 0xFE, PLACEHOLDER = 0xFD, EXT_CTRL_CODE = 0xFC;
    static constexpr int UPPER_A = 0xBB, LOWER_A = 0xD5, LETTERS = 26;
    static constexpr int DIGIT_0 = 0xA1, DIGITS = 10;

    explicit Gen3Text(std::string_view game_id);

    /// The text of a code that stands alone.
    static std::string_view character(int code);

    /// The bytes from the offset up to and with the end byte, or -1 if it does not come within the
    /// limit, or if a unit before it is broken.
    std::int64_t span(ByteView data, std::int64_t offset, std::int64_t limit) const;
    bool ends_within(ByteView data, std::int64_t offset, std::int64_t limit) const {
        return span(data, offset, limit) > 0;
    }

    /// A field of so many bytes, up to its end byte if it has one.
    std::string decode(ByteView data, std::int64_t offset, std::int64_t length) const;

    /// Bytes of the unit at an offset; 0 for a control code that the edition does not know.
    int unit_width(ByteView data, std::int64_t at) const;

private:
    std::string marker(ByteView unit) const;

    bool older_engine_;    ///< of the first two editions, which lack a few codes
    bool swapped_parties_; ///< names the two gangs, their leaders and legends in the other order
};

} // namespace tavrel
