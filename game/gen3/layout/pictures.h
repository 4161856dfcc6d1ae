#pragma once

/// Pictures of creatures and trainers: tables of rows by species index or picture number.
namespace tavrel::Gen3Layout {

inline constexpr int PIC_TABLE_COUNT = 440; ///< rows of each of the creatures' tables
inline constexpr int PIC_ENTRY_SIZE = 8;    ///< of a picture or a palette: pointer, size, tag
inline constexpr int PIC_TILES = 8;         ///< a picture is eight by eight tiles
inline constexpr int PIC_BYTES = 2048;      ///< one frame, unpacked
inline constexpr int PALETTE_BYTES = 32;
inline constexpr int SHINY_TAG_BASE = 500; ///< added to the index in a shiny palette's tag

/// The letter species has its first form in its own row, the others in rows past the last species.
inline constexpr int GLYVANE_B = 413, GLYVANE_FORMS = 28;

} // namespace tavrel::Gen3Layout
