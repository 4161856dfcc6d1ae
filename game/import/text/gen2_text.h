#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/rom/cartridge_words.h"

namespace tavrel {

class RomFile;

/// The second generation's character set: codes of cartridge strings to display text, and display
/// text to codes, so that it can be drawn with the cartridge's own font. Nothing here fails: a code
/// without text reads as "<E4>", and a character without a code is written as "?".
namespace Gen2Text {

inline constexpr int TERMINATOR = 0x50, SPACE = 0x7F, NEXT_LINE = 0x4E, FIRST_PRINTABLE = 0x80,
                     UNKNOWN = 0xE6, QUOTE_CODE = 0x72, QUOTE_END_CODE = 0x73, ELLIPSIS_CODE = 0x75,
                     UP_ARROW_CODE = 0x61, PHONE_CODE = 0x62, LEVEL_CODE = 0x6E, ID_CODE = 0x73,
                     NUMERO_CODE = 0x74, APOSTROPHE_CODE = 0xE0, MALE_CODE = 0xEF, DOT_CODE = 0xF2,
                     SLASH_CODE = 0xF3, FEMALE_CODE = 0xF5;

/// Both fonts share the codes, but these show the battle screen's glyphs in the second one.
inline constexpr int BATTLE_EXTRA_FIRST_CODE = 0x60, BATTLE_EXTRA_LAST_CODE = 0x78;
enum class Font { MAIN, BATTLE_EXTRA };
inline constexpr Font FONT_MAIN = Font::MAIN, FONT_BATTLE_EXTRA = Font::BATTLE_EXTRA;

std::string_view character(int code, Font font = FONT_MAIN,
                           const CartridgeWords& words = CartridgeWords::usual());

/// At most `limit` codes from the offset, up to a terminator or the end of the data. A dump says in
/// which words it speaks.
std::string decode(ByteView data, std::int64_t offset, std::int64_t limit,
                   const CartridgeWords& words = CartridgeWords::usual());
std::string decode(const RomFile& rom, std::int64_t offset, std::int64_t limit);

/// Strings stored one after another; fewer if the data ends before.
std::vector<std::string> decode_sequence(ByteView data, std::int64_t offset, int count,
                                         std::int64_t limit,
                                         const CartridgeWords& words = CartridgeWords::usual());
std::vector<std::string> decode_sequence(const RomFile& rom, std::int64_t offset, int count,
                                         std::int64_t limit);

/// The place after a string and its terminator. After a string of exactly `limit` codes the next
/// byte counts as its terminator, whatever it is.
std::int64_t terminated_end(ByteView data, std::int64_t offset, std::int64_t limit);

/// One code per cell on the screen, without a terminator. "#" is short for the series.
Bytes encode(std::string_view text, Font font = FONT_MAIN,
             const CartridgeWords& words = CartridgeWords::usual());
inline int encoded_length(std::string_view text, Font font = FONT_MAIN) {
    return static_cast<int>(encode(text, font).size());
}

} // namespace Gen2Text

} // namespace tavrel
