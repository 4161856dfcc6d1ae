#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/picture.h"
#include "game/core/record.h"
#include "game/gen1/layout/facility_texts.h"
#include "game/gen1/layout/layout_profile.h"
#include "game/rom/rom_file.h"

/// What several steps and checks of the first generation's import read, and how. Nothing fails:
/// what lies outside of the dump reads as 0, and what is malformed as empty.
namespace tavrel::Gen1Import {

using Gen1Layout::LayoutProfile;

/// Where a two-byte address leads: into the bank in which it stands itself, or into the fixed one.
int near_target(const RomFile& rom, int at);

// Texts

/// A box of text as it is displayed; empty for a negative offset and for what is no text.
std::string facility_text(const RomFile& rom, int offset);

/// All texts of a run by name. An edition without the run has empty ones.
Record facility_texts(const RomFile& rom, const LayoutProfile& layout,
                      const Gen1Layout::TextSlots& run);

/// One of the shared texts by its name, such as "card_key_fail". Its address leads into the bank of
/// whoever shows it.
std::string predef_text(const RomFile& rom, const LayoutProfile& layout, int bank,
                        std::string_view name);

/// A plain string of at most so many codes, whose rows become lines.
std::string text_rows(const RomFile& rom, int offset, int limit);

// Numbers

/// Two decimal digits a byte, the highest first.
int read_decimal(const RomFile& rom, int offset, int bytes);

/// The bytes before a stop byte, at most so many of them.
Bytes bytes_before(const RomFile& rom, int offset, int stop, int limit);

/// The same, but nothing if the stop byte does not come.
Bytes closed_list(const RomFile& rom, int offset, int stop, int limit);

/// The bytes before a 255, which ends at the latest where the bank does: nothing in that case.
Bytes byte_list(const RomFile& rom, int offset);

/// Rows of a fixed size, each a list of its bytes.
List byte_rows(const RomFile& rom, int offset, int count, int size);

/// Bytes or words as they are stored, and bytes with a sign.
List numbers_at(const RomFile& rom, int offset, int count);
List words_at(const RomFile& rom, int offset, int count);
List signed_numbers_at(const RomFile& rom, int offset, int count);

// Creatures and items

std::string read_type_name(const RomFile& rom, const LayoutProfile& layout, int type);

struct DexEntry {
    std::string category;
    int height = 0; ///< feet times 100, plus inches
    int weight = 0;
    std::vector<std::string> pages;
};
DexEntry read_dex_entry(const RomFile& rom, const LayoutProfile& layout, int index);

/// The names of all items and floors, from item 1; fewer if the dump ends before.
std::vector<std::string> read_item_names(const RomFile& rom, const LayoutProfile& layout);

// Colours

/// The four colours of a palette of the edition's own table, as they are stored.
List palette_row(const RomFile& rom, const LayoutProfile& layout, int palette);

/// The four palettes that a palette-set packet names.
List read_pal_packet(const RomFile& rom, const LayoutProfile& layout, int offset);

/// The rows of an attribute-block packet; none if it counts too many.
List read_attr_blocks(const RomFile& rom, int offset);

/// What the colour model shows in place of such a packet: palettes of rows of 32 cells. Only the
/// third edition has them.
Bytes read_bg_map_attributes(const RomFile& rom, const LayoutProfile& layout, int packet);

// Pictures made of tiles

/// Stored sprites: y, x, tile, attributes.
List read_oam_rows(const RomFile& rom, int offset, int count);

/// A picture of tile numbers, row by row.
struct TileIdList {
    Size size;
    Bytes ids;
};
TileIdList read_tile_id_list(const RomFile& rom, const LayoutProfile& layout, int row);

/// Framesets of animated objects through a table of addresses; none if any of them is malformed.
List read_animated_object_frames(const RomFile& rom, int table, int count);
List read_animated_object_oam(const RomFile& rom, int table, int count);

} // namespace tavrel::Gen1Import
