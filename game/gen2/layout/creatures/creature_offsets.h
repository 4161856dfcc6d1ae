#pragma once

#include "game/gen2/layout/creatures/creatures.h"
#include "game/gen2/layout/creatures/glyvane.h"
#include "game/gen2/layout/creatures/types.h"
#include "game/gen2/layout/layout_profile.h"
#include "game/rom/rom_file.h"

/// Where the records of creatures, moves and types lie. Everything here answers ABSENT where the
/// edition lacks the table. A pointer that stands in a table is an address in the table's own bank.
namespace tavrel::Gen2Layout {

// Species and moves count from 1.
inline int species_name_offset(const LayoutProfile& layout, int species) {
    return record_offset(layout.species_names, species - 1, NAME_LENGTH);
}
inline int base_stats_offset(const LayoutProfile& layout, int species) {
    return record_offset(layout.base_stats, species - 1, BASE_STATS_SIZE);
}
inline int move_data_offset(const LayoutProfile& layout, int move) {
    return record_offset(layout.move_data, move - 1, MOVE_DATA_SIZE);
}

/// Pointer to the evolutions and the learnset.
inline int evos_attacks_pointer_offset(const LayoutProfile& layout, int species) {
    return record_offset(layout.evos_attacks, species - 1, EVOS_ATTACKS_POINTER_SIZE);
}
inline int egg_move_pointer_offset(const LayoutProfile& layout, int species) {
    return record_offset(layout.egg_move_pointers, species - 1, EGG_MOVE_POINTER_SIZE);
}

/// Two pairs of colours, the shiny one last; entry 0 exists.
inline int palette_offset(const LayoutProfile& layout, int species) {
    return record_offset(layout.palettes, species, 8);
}

/// Pointer to a type's name; type 0 exists.
inline int type_name_pointer_offset(const LayoutProfile& layout, int type) {
    return record_offset(layout.type_names, type, TYPE_POINTER_SIZE);
}

// Three-byte pointers to the front and back pictures; their banks go through fix_pic_bank(). Letter
// forms count from 0.
inline int pic_pointer_offset(const LayoutProfile& layout, int species, bool back) {
    return record_offset(layout.pic_pointers, (species - 1) * 2 + (back ? 1 : 0), PIC_POINTER_SIZE);
}
inline int glyvane_pic_pointer_offset(const LayoutProfile& layout, int form, bool back) {
    return record_offset(layout.glyvane_pic_pointers, form * 2 + (back ? 1 : 0), PIC_POINTER_SIZE);
}

/// Whether front pictures move when their creature appears.
inline bool has_pic_anim(const LayoutProfile& layout) {
    return layout.pic_anim.scripts >= 0;
}

// An index entry lies at the address that stands at dex_entry_pointer_offset(), in a bank that it
// shares with 64 species. No species, no bank.
inline int dex_entry_pointer_offset(const LayoutProfile& layout, int species) {
    return record_offset(layout.velldex.entry_pointers, species - 1, DEX_ENTRY_POINTER_SIZE);
}
int dex_entry_bank(const LayoutProfile& layout, int species);
int dex_entry_offset(const LayoutProfile& layout, int species, int address);

/// The word of an entry of the letter species' table, 0 to 26.
int glyvane_word_offset(const RomFile& rom, const LayoutProfile& layout, int entry);

} // namespace tavrel::Gen2Layout
