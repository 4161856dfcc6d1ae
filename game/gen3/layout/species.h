#pragma once

#include <string_view>

#include "game/gen3/layout/layout_profile.h"
#include "game/rom/rom_file.h"

/// Species of the third generation. The cartridge numbers them by an index of its own; everything
/// else in the program goes by the national number.
namespace tavrel::Gen3Layout {

inline constexpr int SPECIES_COUNT = 412; ///< indexes from 0, which is none
inline constexpr int NATIONAL_DEX_COUNT = 386;

/// Indexes of the species that have several looks.
inline constexpr int GLYVANE_SPECIES = 201, WOBRELLE = 308, NIMBREL = 385, SPIRALOR = 410;

inline constexpr int SPECIES_NAME_SIZE = 11;

/// Where things lie in a species' row.
inline constexpr int SPECIES_INFO_SIZE = 28;
inline constexpr int INFO_HP = 0, INFO_ATTACK = 1, INFO_DEFENSE = 2, INFO_SPEED = 3,
                     INFO_SP_ATTACK = 4, INFO_SP_DEFENSE = 5;
inline constexpr int INFO_TYPES = 6; ///< two
inline constexpr int INFO_CATCH_RATE = 8, INFO_EXP_YIELD = 9;
inline constexpr int INFO_EV_YIELD = 10; ///< a word: two bits a stat, from EV_YIELD_STATS
inline constexpr int INFO_ITEMS = 12;    ///< two words
inline constexpr int INFO_GENDER_RATIO = 16, INFO_EGG_CYCLES = 17, INFO_FRIENDSHIP = 18,
                     INFO_GROWTH_RATE = 19;
inline constexpr int INFO_EGG_GROUPS = 20, INFO_ABILITIES = 22; ///< two each
inline constexpr int INFO_SAFARI_FLEE_RATE = 24;
inline constexpr int INFO_COLOR = 25;    ///< the body's colour, and
inline constexpr int NO_FLIP_BIT = 0x80; ///< set for pictures that must not be mirrored
inline constexpr std::string_view EV_YIELD_STATS[] = {"hp",    "attack",    "defense",
                                                      "speed", "sp_attack", "sp_defense"};

/// A level-up list is a row of words, each a level above nine bits of a move.
inline constexpr int LEARNSET_END = 0xFFFF, LEARNSET_MAX = 32;
inline constexpr int LEARNSET_LEVEL_SHIFT = 9, LEARNSET_MOVE_MASK = 511;

/// Each species has five slots: method (0 for an empty one), parameter and target index.
inline constexpr int EVOS_PER_MON = 5, EVOLUTION_SIZE = 8;
inline constexpr int EVOLUTION_PARAMETER = 2, EVOLUTION_TARGET = 4;
inline constexpr int EVOLUTION_METHOD_LAST = 15;

/// An entry of the index: category, height, weight, a pointer for each page. The four numbers that
/// size its picture stand this far before its end.
inline constexpr int DEX_ENTRY_CATEGORY_SIZE = 12;
inline constexpr int DEX_ENTRY_HEIGHT = 12, DEX_ENTRY_WEIGHT = 14, DEX_ENTRY_DESCRIPTION = 16;
inline constexpr int DEX_ENTRY_SCALES_FROM_END = 10;

inline int species_info_offset(const LayoutProfile& layout, int species) {
    return layout.species_info + species * SPECIES_INFO_SIZE;
}
inline int species_name_offset(const LayoutProfile& layout, int species) {
    return layout.species_names + species * SPECIES_NAME_SIZE;
}
inline int evolution_offset(const LayoutProfile& layout, int species, int slot) {
    return layout.evolutions + (species * EVOS_PER_MON + slot) * EVOLUTION_SIZE;
}
inline int dex_entry_offset(const LayoutProfile& layout, int national) {
    return layout.dex_entries + national * layout.dex_entry_size;
}

/// The number of a species index in the national or the regional index; 0 for an index that is no
/// species.
int national_number(const RomFile& rom, const LayoutProfile& layout, int species);
int tolquay_number(const RomFile& rom, const LayoutProfile& layout, int species);

} // namespace tavrel::Gen3Layout
