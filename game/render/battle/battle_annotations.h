#pragma once

#include <span>
#include <string>
#include <vector>

#include "game/core/result.h"
#include "game/data/records/battle_note.h"
#include "game/render/text/font.h"

namespace tavrel {

namespace Gen2BattleAnnotations {

inline constexpr int COLUMNS = 20, ROWS = 18;

/// Reads what a mod wants to write: "at", a cell [x, y], with "tile" (8 bytes of one bit a pixel,
/// or 64 shades) or "text", and perhaps "field". Refuses with "no_cell", "off_grid", "bad_tile",
/// "empty_text" or "text_does_not_fit".
struct Checked : Result {
    BattleNote note;
};
Checked validated(const Record& placement);

/// Shades for the whole screen, 0 being clear.
PixelBuffer draw(const Gen2Font& font, std::span<const BattleNote> notes);

/// The cells of those that stand on a field, in shade 3.
PixelBuffer draw_field(std::span<const BattleNote> notes);

} // namespace Gen2BattleAnnotations

} // namespace tavrel
