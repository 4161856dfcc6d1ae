/*
 * Turns record numbers into offsets in a dump, mostly as a table's start from the profile plus the
 * row times the row size. Tables that count from 1 have 1 taken off first, so record 1 lies at the
 * table's start. Where a row holds only an address, the word is read from the dump and joined with
 * its bank by RomFile::linear.
 */
#include "game/gen1/layout/offsets.h"

#include "game/gen1/layout/field/sprites.h"
#include "game/gen1/layout/font.h"
#include "game/gen1/layout/items.h"
#include "game/gen1/layout/maps.h"
#include "game/gen1/layout/moves.h"
#include "game/gen1/layout/palettes.h"
#include "game/gen1/layout/tilesets.h"
#include "game/gen1/layout/trainers.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel::Gen1Layout {

int species_name_offset(const LayoutProfile& layout, int index) {
    return layout.species_names + (index - 1) * NAME_LENGTH;
}

int cry_offset(const LayoutProfile& layout, int index) {
    return layout.cries + (index - 1) * CRY_SIZE;
}

// The last species can have a record away from the table; if the profile gives no place for it, it
// is row SPECIES_COUNT - 1 like the others.
int base_stats_offset(const LayoutProfile& layout, int dex) {
    return dex == SPECIES_COUNT && layout.quibb_base_stats > 0
               ? layout.quibb_base_stats
               : layout.base_stats + (dex - 1) * BASE_STATS_SIZE;
}

// Nothing is taken off dex here, because row 0 is the palette for 0.
int mon_palette_offset(const LayoutProfile& layout, int dex) {
    return layout.mon_palettes + dex;
}

int move_offset(const LayoutProfile& layout, int move) {
    return layout.moves + (move - 1) * MOVE_DATA_SIZE;
}

int item_price_offset(const LayoutProfile& layout, int item) {
    return layout.item_prices + (item - 1) * ITEM_PRICE_SIZE;
}

int sprite_offset(const LayoutProfile& layout, int number) {
    return layout.overworld_sprites + (number - 1) * SPRITE_RECORD_SIZE;
}

int color_palette_offset(const LayoutProfile& layout, int palette) {
    const int table =
        layout.cvk_base_palettes > 0 ? layout.cvk_base_palettes : layout.super_palettes;
    return table + palette * SUPER_PALETTE_BYTES;
}

int tileset_offset(const LayoutProfile& layout, int number) {
    return layout.tilesets + number * TILESET_RECORD_SIZE;
}

int map_song_offset(const LayoutProfile& layout, int map) {
    return layout.map_songs + map * MAP_SONG_SIZE;
}

int font_glyph_offset(const LayoutProfile& layout, int code) {
    return layout.font + (code - FONT_FIRST_CODE) * VellTiles::TILE_1BPP_BYTES;
}

int text_box_glyph_offset(const LayoutProfile& layout, int code) {
    return layout.text_box + (code - FONT_EXTRA_FIRST_CODE) * VellTiles::TILE_BYTES;
}

int trainer_pic_offset(const RomFile& rom, const LayoutProfile& layout, int trainer_class) {
    const int address = rom.u16le(layout.trainer_pics + (trainer_class - 1) * TRAINER_PIC_SIZE);
    return RomFile::linear(layout.trainer_pics_bank, address);
}

int map_bank(const RomFile& rom, const LayoutProfile& layout, int map) {
    return rom.u8(layout.map_header_banks + map);
}

// Bank and address come from two parallel tables, both indexed by map.
int map_header_offset(const RomFile& rom, const LayoutProfile& layout, int map) {
    return RomFile::linear(map_bank(rom, layout, map),
                           rom.u16le(layout.map_headers + map * POINTER_SIZE));
}

int pointer_target(const RomFile& rom, const LayoutProfile& layout, LayoutNumber Places::*table,
                   LayoutNumber Places::*bank, int row) {
    return RomFile::linear(layout.*bank, rom.u16le(layout.*table + row * POINTER_SIZE));
}

std::array<int, SPECIES_COUNT + 1> index_of_dex(const RomFile& rom, const LayoutProfile& layout) {
    std::array<int, SPECIES_COUNT + 1> indexes{};
    for (int index = 1; index <= INDEX_COUNT; ++index) {
        const int dex = dex_of_index(rom, layout, index);
        // Keeps the write inside the array and drops indexes that are no species. If two indexes
        // share a number, the later one wins.
        if (dex >= 1 && dex <= SPECIES_COUNT) {
            indexes[static_cast<std::size_t>(dex)] = index;
        }
    }
    return indexes;
}

int dex_of_index(const RomFile& rom, const LayoutProfile& layout, int index) {
    return index < 1 || index > INDEX_COUNT ? 0 : rom.u8(layout.dex_order + index - 1);
}

int pic_bank(const LayoutProfile& layout, int index) {
    if (index == PIC_INDEX_QUIBB && layout.pic_quibb_bank > 0) {
        return layout.pic_quibb_bank;
    }
    // Both exceptions must come before the search, which would give these indexes the bank of
    // their range.
    if (index == PIC_INDEX_FOSSIL_DOMELISKAR) {
        return PIC_BANK_FOSSIL_DOMELISKAR;
    }
    // Finds the first threshold above index, so an index equal to a threshold already belongs to
    // the next bank. Past the last threshold the position equals their count, so PIC_BANKS needs
    // one entry more.
    const auto threshold = std::ranges::upper_bound(PIC_BANK_THRESHOLDS, index);
    return PIC_BANKS[static_cast<std::size_t>(threshold - PIC_BANK_THRESHOLDS.begin())];
}

int pic_load_frames(int tiles, int bytes) {
    // Thousandths are summed before the division, so fractions add up: 49 tiles and 430 bytes give
    // 20335 + 12900 + 2000 = 35235, hence 35 + 9 = 44 frames.
    return (tiles * PIC_UNCOMPRESS_TILE_THOUSANDTHS + bytes * PIC_UNCOMPRESS_BYTE_THOUSANDTHS +
            PIC_UNCOMPRESS_BASE_THOUSANDTHS) /
               1000 +
           PIC_LOAD_COPY_FRAMES;
}

} // namespace tavrel::Gen1Layout
