#pragma once

#include <array>
#include <string_view>

#include "game/gen1/layout/layout_profile.h"
#include "game/gen1/layout/species.h"
#include "game/rom/rom_file.h"

/// Where the records of the first generation lie, from a profile. Numbers count as their tables do;
/// none is checked, since reading outside a dump gives 0.
namespace tavrel::Gen1Layout {

/// The offset of an address while a bank is switched in. The fixed bank is always there.
constexpr int banked(int bank, int address) {
    return RomFile::linear(address < RomFile::BANK_SIZE ? 0 : bank, address);
}

/// The way back: where the processor sees an offset while its bank is switched in.
constexpr int address_of(int offset) {
    return offset < RomFile::BANK_SIZE ? offset : RomFile::BANK_SIZE + offset % RomFile::BANK_SIZE;
}

// By internal index of a species, from 1
int species_name_offset(const LayoutProfile& layout, int index);
int cry_offset(const LayoutProfile& layout, int index);

// In the order of the creature index, from 1; a palette also for 0
int base_stats_offset(const LayoutProfile& layout, int dex);
int mon_palette_offset(const LayoutProfile& layout, int dex);

// From 1
int move_offset(const LayoutProfile& layout, int move);
int item_price_offset(const LayoutProfile& layout, int item);
int sprite_offset(const LayoutProfile& layout, int number);

// From 0
int color_palette_offset(const LayoutProfile& layout, int palette);
int tileset_offset(const LayoutProfile& layout, int number);
int map_song_offset(const LayoutProfile& layout, int map);

// By character code
int font_glyph_offset(const LayoutProfile& layout, int code);
int text_box_glyph_offset(const LayoutProfile& layout, int code);

// Through tables of the dump
int trainer_pic_offset(const RomFile& rom, const LayoutProfile& layout, int trainer_class);
int map_bank(const RomFile& rom, const LayoutProfile& layout, int map);
int map_header_offset(const RomFile& rom, const LayoutProfile& layout, int map);

/// What a row of a table of addresses leads to, such as `type_names` with `type_names_bank`; rows
/// from 0.
int pointer_target(const RomFile& rom, const LayoutProfile& layout, LayoutNumber Places::*table,
                   LayoutNumber Places::*bank, int row);

/// The internal index of every species in index order; 0 for none. Entry 0 is no species.
std::array<int, SPECIES_COUNT + 1> index_of_dex(const RomFile& rom, const LayoutProfile& layout);

/// The way back; 0 for an index that is no species.
int dex_of_index(const RomFile& rom, const LayoutProfile& layout, int index);

/// The bank of a species' pictures, by internal index.
int pic_bank(const LayoutProfile& layout, int index);

/// Handheld frames that pass while a picture of so many tiles and compressed bytes is loaded.
int pic_load_frames(int tiles, int bytes);
inline constexpr int PIC_UNCOMPRESS_TILE_THOUSANDTHS = 415;
inline constexpr int PIC_UNCOMPRESS_BYTE_THOUSANDTHS = 30;
inline constexpr int PIC_UNCOMPRESS_BASE_THOUSANDTHS = 2000;
inline constexpr int PIC_LOAD_COPY_FRAMES = 9;
inline constexpr int PIC_BACK_COPY_FRAMES = 6; ///< between two pictures of an evolution

} // namespace tavrel::Gen1Layout
