#pragma once

#include <array>
#include <cstdint>

/// The characters from which names and mail are written in the second generation, and the format of
/// mail.
namespace tavrel::Gen2Layout {

/// Name tables: names in lower case, boxes in lower case, names in upper case, boxes in upper case.
/// A row holds a character in every other byte; the last row of a table shows its commands.
inline constexpr std::array NAME_INPUT_TABLE_ROWS = {5, 6, 5, 6};
inline constexpr int NAME_INPUT_ROW_BYTES = 17;
inline constexpr int NAME_INPUT_BLOCK_BYTES = 374; ///< all four
inline constexpr int NAME_INPUT_COLUMNS = 9;
inline constexpr int NAME_INPUT_COLUMN_STRIDE = 2;
inline constexpr int NAME_INPUT_LOWER_A = 160; ///< the first character of a table
inline constexpr int NAME_INPUT_UPPER_A = 128;

/// "UPPER  DEL   END " and "lower  DEL   END ".
inline constexpr std::array<std::uint8_t, NAME_INPUT_ROW_BYTES> NAME_INPUT_COMMAND_LOWER = {
    148, 143, 143, 132, 145, 127, 127, 131, 132, 139, 127, 127, 127, 132, 141, 131, 127};
inline constexpr std::array<std::uint8_t, NAME_INPUT_ROW_BYTES> NAME_INPUT_COMMAND_UPPER = {
    171, 174, 182, 164, 177, 127, 127, 131, 132, 139, 127, 127, 127, 132, 141, 131, 127};

/// Tiles around the tables: border and cursor before them, the markers of a free place after them.
inline constexpr int NAMING_BORDER_TILES = 1;
inline constexpr int NAMING_CURSOR_TILES = 2;
inline constexpr int NAMING_MARKER_TILES = 1;

/// Mail tables, built the same way: upper case first.
inline constexpr int MAIL_INPUT_TABLES = 2;
inline constexpr int MAIL_INPUT_TABLE_ROWS = 6;
inline constexpr int MAIL_INPUT_ROW_BYTES = 19;
inline constexpr int MAIL_INPUT_COLUMNS = 10;
inline constexpr int MAIL_INPUT_UPPER_A = 128;
inline constexpr int MAIL_INPUT_LOWER_A = 160;
inline constexpr std::array<std::uint8_t, MAIL_INPUT_ROW_BYTES> MAIL_INPUT_COMMAND_UPPER = {
    171, 174, 182, 164, 177, 127, 127, 131, 132, 139, 127, 127, 127, 132, 141, 131, 127, 127, 127};
inline constexpr std::array<std::uint8_t, MAIL_INPUT_ROW_BYTES> MAIL_INPUT_COMMAND_LOWER = {
    148, 143, 143, 132, 145, 127, 127, 131, 132, 139, 127, 127, 127, 132, 141, 131, 127, 127, 127};

/// A message of two lines and its author.
inline constexpr int MAIL_LINE_LENGTH = 16;
inline constexpr int MAIL_MSG_LENGTH = 2 * MAIL_LINE_LENGTH;
inline constexpr int MAIL_AUTHOR_LENGTH = 10;
inline constexpr int MAILBOX_CAPACITY = 10;

/// The items that are mail, and how each looks.
inline constexpr int MAIL_ITEM_COUNT = 10;
inline constexpr int MAIL_ITEM_END = 255;
inline constexpr int MAIL_PALETTE_COUNT = 10;
inline constexpr int MAIL_PALETTE_COLOURS = 4;
inline constexpr int MAIL_GFX_TILES = 170; ///< of one bit a pixel
inline constexpr int MAIL_GFX_BYTES = 1360;
inline constexpr int MAIL_ICON_TILES = 8;

} // namespace tavrel::Gen2Layout
