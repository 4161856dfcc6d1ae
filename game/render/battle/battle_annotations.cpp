/*
 * Checks what a mod wants to write and paints the accepted notes onto pages as large as the
 * screen. validated turns a record into a BattleNote with either 64 shades or a text, and draw
 * relies on that: an empty text means a tile. The filled cells behind notes go onto a page of
 * their own, from draw_field.
 */
#include "game/render/battle/battle_annotations.h"

#include <algorithm>

#include "game/render/picture/told_pixels.h"

namespace tavrel::Gen2BattleAnnotations {

namespace {

constexpr int BYTES_1BPP = TILE, PIXELS_INDEXED = TILE * TILE, MAX_INDEX = 3;

/// The 64 shades of a tile; empty for what is none.
Bytes shades_of(const List& tile) {
    // The number of entries alone tells the two forms apart.
    const bool plain = tile.size() == BYTES_1BPP;
    if (!plain && tile.size() != PIXELS_INDEXED) {
        return {};
    }
    Bytes shades;
    for (const Value& value : tile) {
        // The fallback of -1 fails the range check below, and one bad entry refuses the whole
        // tile.
        const std::int64_t byte = as_int(value, -1);
        if (byte < 0 || byte > (plain ? 255 : MAX_INDEX)) {
            return {};
        }
        if (!plain) {
            shades.push_back(static_cast<std::uint8_t>(byte));
            continue;
        }
        // The highest bit is the leftmost pixel: 129 becomes 3, 0, 0, 0, 0, 0, 0, 3.
        for (int bit = TILE - 1; bit >= 0; --bit) {
            shades.push_back(byte >> bit & 1 ? MAX_INDEX : 0);
        }
    }
    return shades;
}

Checked refusal(const char* reason) {
    return {Result::failure(reason), {}};
}

} // namespace

Checked validated(const Record& placement) {
    const List& at = list_of(placement, "at");
    if (at.size() != 2 || !at[0].is_number() || !at[1].is_number()) {
        return refusal("no_cell");
    }
    BattleNote note{.cell = {as_small_int(at[0]), as_small_int(at[1])},
                    .field = flag_of(placement, "field")};
    if (note.cell.x < 0 || note.cell.x >= COLUMNS || note.cell.y < 0 || note.cell.y >= ROWS) {
        return refusal("off_grid");
    }
    // A tile wins over a text in the same record. It leaves the width as BattleNote sets it.
    if (has(placement, "tile")) {
        note.shades = shades_of(told_pixels(placement, "tile"));
        return note.shades.empty() ? refusal("bad_tile") : Checked{{}, note};
    }
    note.text = text_of(placement, "text");
    if (note.text.empty()) {
        return refusal("empty_text");
    }
    // The room reaches from the cell to the right edge, 5 cells at x = 15. The width counts what
    // fit keeps of the text, and draw_field later fills that many cells.
    note.width = static_cast<int>(Gen2Font::fit(note.text, COLUMNS - note.cell.x).size());
    return note.width == 0 ? refusal("text_does_not_fit") : Checked{{}, note};
}

PixelBuffer draw(const Gen2Font& font, std::span<const BattleNote> notes) {
    PixelBuffer screen(COLUMNS * TILE, ROWS * TILE);
    for (const BattleNote& note : notes) {
        const Point corner{note.cell.x * TILE, note.cell.y * TILE};
        if (note.text.empty()) {
            PixelBuffer tile(TILE, TILE);
            // The buffer is TILE by TILE, so this needs the 64 entries that shades_of ensures.
            tile.pixels = note.shades;
            screen.blit(tile, corner.x, corner.y);
        } else {
            font.draw_text(note.text, screen, corner, Gen2Text::FONT_MAIN, COLUMNS - note.cell.x);
        }
    }
    return screen;
}

PixelBuffer draw_field(std::span<const BattleNote> notes) {
    PixelBuffer screen(COLUMNS * TILE, ROWS * TILE);
    for (const BattleNote& note : notes) {
        if (note.field) {
            screen.fill({note.cell.x * TILE, note.cell.y * TILE, note.width * TILE, TILE},
                        MAX_INDEX);
        }
    }
    return screen;
}

} // namespace tavrel::Gen2BattleAnnotations
