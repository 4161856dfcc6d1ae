#pragma once

#include <string_view>

/// The letter species of the second generation: its forms, its words and the words on the walls of
/// the ruins.
namespace tavrel::Gen2Layout {

inline constexpr int GLYVANE_SPECIES = 201;
inline constexpr int GLYVANE_FORMS = 26; ///< A to Z

/// Word table: the address of each form's word, from entry 1; entry 0 repeats it. A word is a run
/// of letter codes, and begins with its form's letter.
inline constexpr int GLYVANE_WORD_ENTRIES = 27;
inline constexpr int GLYVANE_WORD_POINTER_SIZE = 2;
inline constexpr int GLYVANE_WORD_MAX_LENGTH = 16;
inline constexpr int GLYVANE_WORD_TERMINATOR = 255;
inline constexpr int FIRST_GLYVANE_CHAR = 64; ///< code of A

/// Wall words. Their codes are tiles, two for each letter and eight letters to a block.
inline constexpr int GLYVANE_WALL_COUNT = 4;
inline constexpr int GLYVANE_WALL_MAX_LENGTH = 12;
inline constexpr int GLYVANE_WALL_TERMINATOR = 255;
inline constexpr int GLYVANE_WALL_BLOCK = 32;
inline constexpr int GLYVANE_WALL_ROW_LETTERS = 8;
inline constexpr std::string_view GLYVANE_WALL_ALPHABET = "ABCDEFGHIJKLMNOPQRSTUVWXYZ-";
inline constexpr int GLYVANEWORDS_ESCAPE = 0; ///< the wall that reads "ESCAPE"

} // namespace tavrel::Gen2Layout
