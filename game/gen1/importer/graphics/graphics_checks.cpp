/*
 * Tests whether the layout's places for font, text box, battle tiles and battle animations lead to
 * the graphics expected there. Each check first makes sure that its main tables lie within the
 * dump and then compares single tiles or bytes with known ones, so a refusal can tell a place past
 * the end from a place that holds something else. The first mismatch ends a check, and an empty
 * Result means that it passed.
 */
#include "game/core/text.h"
#include "game/gen1/importer/layout_checks.h"
#include "game/gen1/layout/battle_animation.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/font.h"
#include "game/gen1/layout/offsets.h"
#include "game/import/codecs/tile_rows.h"
#include "game/import/codecs/vell_tiles.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

constexpr int SOLID_ROW = 0xFF; ///< no letter fills a whole row

// The last argument is the number of bits for a pixel: 1 for the font, 2 for the text box.
TileRows glyph(const RomFile& rom, const LayoutProfile& layout, int code) {
    return tile_rows(rom.bytes(), font_glyph_offset(layout, code), 1);
}

} // namespace

Result verify_font(const RomFile& rom, const LayoutProfile& layout) {
    const ByteView font = rom.view(layout.font, FONT_TILES * VellTiles::TILE_1BPP_BYTES);
    // The view is empty if the whole font does not fit in the dump; the glyphs below are read only
    // after this.
    if (font.empty()) {
        return Result::refusal("FontGraphics runs past the end of the dump.");
    }
    // Runs include both ends. Codes in these must show ink and codes in the blank runs must not; a
    // font read one tile off tends to break one of the two rules.
    for (const auto& [first, last] : FONT_INK_RUNS) {
        for (int code = first; code <= last; ++code) {
            if (is_blank(glyph(rom, layout, code))) {
                return Result::refusal(format_text("FontGraphics: code $%02X (%s) has no glyph.",
                                                   static_cast<unsigned>(code),
                                                   std::string(Gen1Text::character(code)).c_str()));
            }
        }
    }
    for (const auto& [first, last] : FONT_BLANK_RUNS) {
        for (int code = first; code <= last; ++code) {
            if (!is_blank(glyph(rom, layout, code))) {
                return Result::refusal(
                    format_text("FontGraphics: code $%02X has a glyph but no character.",
                                static_cast<unsigned>(code)));
            }
        }
    }
    // With one bit for a pixel each byte is a row of eight, so a byte of $FF anywhere is a full
    // row.
    const auto solid = std::ranges::find(font, SOLID_ROW);
    return solid == font.end()
               ? Result()
               : Result::refusal(format_text("FontGraphics: solid row at byte %d; not font data.",
                                             static_cast<int>(solid - font.begin())));
}

Result verify_text_box(const RomFile& rom, const LayoutProfile& layout) {
    if (!rom.in_bounds(layout.text_box, FONT_EXTRA_TILES * VellTiles::TILE_BYTES)) {
        return Result::refusal("TextBoxGraphics runs past the end of the dump.");
    }
    const auto tile = [&](int code) {
        return tile_rows(rom.bytes(), text_box_glyph_offset(layout, code), 2);
    };
    // The space is the last code of the range and the only one that has to be blank.
    for (int code = FONT_EXTRA_FIRST_CODE; code <= SPACE_CODE; ++code) {
        const bool blank = is_blank(tile(code));
        // Refuses both mistakes at once: a drawn space, and a blank tile under any other code.
        if (blank != (code == SPACE_CODE)) {
            return Result::refusal(format_text("TextBoxGraphics: code $%02X is %s.",
                                               static_cast<unsigned>(code),
                                               blank ? "blank" : "drawn"));
        }
    }
    const TileRows side = tile(FRAME_VERTICAL_CODE);
    // Each row of the side border must be the same, so all rows are counted, not just the first.
    return std::ranges::count(side, FRAME_VERTICAL_ROW) == std::ssize(side)
               ? Result()
               : Result::refusal(
                     format_text("TextBoxGraphics: $%02X is not the border's own column.",
                                 static_cast<unsigned>(FRAME_VERTICAL_CODE)));
}

Result verify_battle_tiles(const RomFile& rom, const LayoutProfile& layout) {
    // Ties each sheet to its place in the layout and to its tile size, as the battle font has two
    // bits for a pixel and the two HUD sheets have one.
    struct Sheet {
        const char* name;
        LayoutNumber Places::*place;
        int tiles, tile_bytes;
    };
    constexpr int TWO_BITS = VellTiles::TILE_BYTES, ONE_BIT = VellTiles::TILE_1BPP_BYTES;
    constexpr Sheet SHEETS[] = {
        {"battle_font", &Places::battle_font, BATTLE_FONT_TILES, TWO_BITS},
        {"battle_hud_1", &Places::battle_hud_1, BATTLE_HUD_1_TILES, ONE_BIT},
        {"battle_hud_2", &Places::battle_hud_2, BATTLE_HUD_2_TILES, ONE_BIT},
    };
    // All sheets are measured before a tile is taken from one of them.
    for (const auto& [name, place, tiles, tile_bytes] : SHEETS) {
        if (!rom.in_bounds(layout.*place, std::int64_t{tiles} * tile_bytes)) {
            return Result::refusal(format_text("%s runs past the end of the dump.", name));
        }
    }
    // A tile lies as many tiles into its sheet as its code lies above the sheet's first: with 16
    // bytes a tile, the third code starts at byte 32.
    const int bar = layout.battle_font + (HP_BAR_EMPTY_CODE - BATTLE_FONT_FIRST_CODE) * TWO_BITS;
    if (tile_rows(rom.bytes(), bar, 2) != HP_BAR_EMPTY_ROWS) {
        return Result::refusal(format_text("HpBarAndStatusGraphics: $%02X is not the empty bar.",
                                           static_cast<unsigned>(HP_BAR_EMPTY_CODE)));
    }
    // The same sum with 8 bytes a tile, since this sheet has one bit for a pixel.
    const int edge = layout.battle_hud_2 + (HUD_BOTTOM_CODE - BATTLE_HUD_2_FIRST_CODE) * ONE_BIT;
    if (tile_rows(rom.bytes(), edge, 1) != HUD_BOTTOM_ROWS) {
        return Result::refusal(format_text("BattleHudTiles3: $%02X is not the panel's edge.",
                                           static_cast<unsigned>(HUD_BOTTOM_CODE)));
    }
    // The sprite is compared byte by byte, so that the refusal can name the row that differs.
    for (int row = 0; const int known : MINIMIZED_MON_ROWS) {
        if (const int read = rom.u8(layout.minimized_mon_sprite + row); read != known) {
            return Result::refusal(format_text("MinimizedMonSprite: row %d is $%02X.", row,
                                               static_cast<unsigned>(read)));
        }
        ++row;
    }
    return {};
}

Result verify_battle_anims(const RomFile& rom, const LayoutProfile& layout) {
    // The first move: one row, then the end.
    constexpr std::uint8_t FIRST_ANIMATION[] = {8, 0, 1, 255}, FIRST_COORDS[] = {16, 104};
    // Addresses are taken within ANIM_BANK. Lengths are compared too, so a view that comes back
    // empty does not match.
    const auto holds = [&rom](int address, std::span<const std::uint8_t> known) {
        return std::ranges::equal(rom.view(banked(ANIM_BANK, address), std::ssize(known)), known);
    };
    const int table = banked(ANIM_BANK, layout.attack_anims);
    // The number of animations depends on the edition, and each has a pointer of two bytes.
    if (!rom.in_bounds(table, anim_count(layout.id) * 2)) {
        return Result::refusal("AttackAnimationPointers runs past the end of the dump.");
    }
    // The table holds addresses, not data, so entry 0 is followed to the animation itself.
    if (!holds(rom.u16le(table), FIRST_ANIMATION)) {
        return Result::refusal("AttackAnimationPointers: entry 0 is not POUND's animation.");
    }
    return holds(layout.base_coords, FIRST_COORDS)
               ? Result()
               : Result::refusal("FrameBlockBaseCoords: row 0 is not BASECOORD_00.");
}

} // namespace tavrel::Gen1Import
