#pragma once

#include "game/gen2/layout/graphics/battle_screen.h"
#include "game/gen2/layout/graphics/font.h"
#include "game/gen2/layout/graphics/predef_palettes.h"
#include "game/gen2/layout/graphics/sheets.h"
#include "game/gen2/layout/layout_profile.h"
#include "game/gen2/layout/screens/cutscenes.h"
#include "game/gen2/layout/screens/town_map.h"
#include "game/gen2/layout/texts/text_entry.h"
#include "game/rom/rom_file.h"

/// Where the tiles, tables and palettes of screens lie. Many of them have no place of their own in
/// a profile: they lie a known number of tiles before or behind something else. Everything here
/// answers ABSENT where the edition lacks the thing.
namespace tavrel::Gen2Layout {

// Text boxes
inline int font_offset(const LayoutProfile& layout) {
    return layout.font;
}
inline int font_extra_offset(const LayoutProfile& layout) {
    return record_offset(layout.font, -FONT_EXTRA_TILES, TILE_BYTES_2BPP);
}
inline int frame_offset(const LayoutProfile& layout, int frame) {
    return record_offset(layout.frames, frame, FRAME_TILES * TILE_BYTES_1BPP);
}

// Battle and summary: a pair of colours for each bar; four colours and a tint for each page
inline int stats_tiles_offset(const LayoutProfile& layout) {
    return record_offset(layout.enemy_hud, -STATS_TILES, TILE_BYTES_2BPP);
}
inline int bar_palette_offset(const LayoutProfile& layout, int index) {
    return record_offset(layout.bar_palettes, index, 4);
}
inline int stats_page_palette_offset(const LayoutProfile& layout, int page) {
    return record_offset(layout.stats_screen_palettes, page, STATS_PAGE_PALETTE_COLORS * 2);
}
inline int stats_page_tint_offset(const LayoutProfile& layout, int page) {
    return record_offset(layout.stats_screen_palettes, STATS_PAGE_TINTS_OFFSET / 2 + page, 2);
}

// Naming and mail: tables of characters, and the tiles round them
int name_input_table_offset(const LayoutProfile& layout, int table); ///< 0 to 3
inline int mail_input_table_offset(const LayoutProfile& layout, int table) {
    return record_offset(layout.mail.input_chars, table,
                         MAIL_INPUT_TABLE_ROWS * MAIL_INPUT_ROW_BYTES);
}
inline int naming_border_offset(const LayoutProfile& layout) {
    return record_offset(layout.name_input_chars, -NAMING_BORDER_TILES - NAMING_CURSOR_TILES,
                         TILE_BYTES_2BPP);
}
inline int naming_cursor_offset(const LayoutProfile& layout) {
    return record_offset(layout.name_input_chars, -NAMING_CURSOR_TILES, TILE_BYTES_2BPP);
}
inline int naming_middle_line_offset(const LayoutProfile& layout) {
    return record_offset(layout.name_input_chars, 1, NAME_INPUT_BLOCK_BYTES + TILE_BYTES_1BPP);
}
inline int naming_under_line_offset(const LayoutProfile& layout) {
    return record_offset(naming_middle_line_offset(layout), 1, TILE_BYTES_1BPP);
}

/// The pictures of the pockets, behind the menu's tiles.
inline int pack_gfx_offset(const LayoutProfile& layout) {
    return record_offset(layout.pack.menu_gfx, PACK_MENU_TILES, TILE_BYTES_2BPP);
}

// Behind the second region's map
inline int dex_nest_icon_offset(const LayoutProfile& layout) {
    return record_offset(layout.town_map.durnholt, 1, TOWN_MAP_REGION_BYTES);
}
inline int fly_map_label_offset(const LayoutProfile& layout) {
    return record_offset(dex_nest_icon_offset(layout), 1, TILE_BYTES_2BPP);
}

// Credits: the creatures' tiles, and the strings by number
inline int credits_mon_gfx_offset(const LayoutProfile& layout) {
    return record_offset(layout.credits.gfx, CREDITS_BORDER_TILES, TILE_BYTES_2BPP);
}
int credits_mon_tiles(const LayoutProfile& layout); ///< how many
int credits_string_offset(const RomFile& rom, const LayoutProfile& layout, int index);

} // namespace tavrel::Gen2Layout
