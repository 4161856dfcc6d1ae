#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/picture.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/rom/cartridge_words.h"

namespace tavrel {

namespace refusals {
inline constexpr char TEXT_SCRIPT[] = "text_script";
} // namespace refusals

class RomFile;

/// The first generation's character set, close to the second's but with other codes for accents and
/// ligatures, a row of bold letters, and control codes that print words. As there, nothing fails.
namespace Gen1Text {

inline constexpr int TERMINATOR = 0x50, SPACE = 0x7F, PAGE = 0x49, NEXT_LINE = 0x4E, LINE = 0x4F,
                     PARAGRAPH = 0x51, DEX_END = 0x5F, TEXT_START = 0x00, TEXT_FAR = 0x17,
                     FIRST_PRINTABLE = 0x80, UNKNOWN = 0xE6, ELLIPSIS_CODE = 0x75;

/// The frame of a text box. The top edge is also the bottom one.
inline constexpr int BOX_TOP_LEFT = 0x79, BOX_TOP = 0x7A, BOX_TOP_RIGHT = 0x7B, BOX_SIDE = 0x7C,
                     BOX_BOTTOM_LEFT = 0x7D, BOX_BOTTOM_RIGHT = 0x7E;

inline constexpr int ARROW_UP = 0xED;   ///< "▶", the menu cursor
inline constexpr int ARROW_DOWN = 0xEE; ///< "▼"

/// Codes that print a word or steer the text. Words in angle brackets are marks: whoever prints
/// them puts a name or a line break in their place. 0x54 and 0x5E stand for the edition's own
/// words.
struct ControlCharacter {
    int code;
    std::string_view word;
};
inline constexpr ControlCharacter CONTROL_CHARACTERS[] = {
    {0x49, "<PAGE>"}, {0x4A, "<MRLK>"}, {0x4B, "<CONT>"},   {0x4C, "<SCROLL>"}, {0x4E, "<NEXT>"},
    {0x4F, "<LINE>"}, {0x51, "<PARA>"}, {0x52, "<PLAYER>"}, {0x53, "<RIVAL>"},  {0x55, "<CONT>"},
    {0x56, "……"},     {0x57, "<DONE>"}, {0x58, "<PROMPT>"}, {0x59, "<TARGET>"}, {0x5A, "<USER>"},
    {0x5B, "PC"},     {0x5C, "TM"},     {0x5D, "TRAINER"},  {0x5F, "<DEXEND>"},
};

std::string_view character(int code, const CartridgeWords& words = CartridgeWords::usual());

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

/// The pages of an index entry, at least one.
std::vector<std::string> decode_dex_pages(ByteView data, std::int64_t offset, std::int64_t limit,
                                          const CartridgeWords& words = CartridgeWords::usual());

/// Running text at an offset of a dump. Some map texts are no text but start a facility, such as a
/// shop: those fail with "text_script" and the facility's code as the command.
DecodedText decode_stream(const RomFile& rom, std::int64_t offset);

/// One code per cell on the screen, without a terminator. "#" is short for the series.
Bytes encode(std::string_view text, const CartridgeWords& words = CartridgeWords::usual());
inline int encoded_length(std::string_view text) {
    return static_cast<int>(encode(text).size());
}

/// The rows of a framed box around an inside of so many codes.
std::vector<Bytes> text_box_rows(Size inner);

} // namespace Gen1Text

} // namespace tavrel
