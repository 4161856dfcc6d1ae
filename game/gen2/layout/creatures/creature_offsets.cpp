/*
 * Finds index entries and letter words through the banks they lie in, answering ABSENT for a
 * species or entry out of range.
 */
#include "game/gen2/layout/creatures/creature_offsets.h"

namespace tavrel::Gen2Layout {

int dex_entry_bank(const LayoutProfile& layout, int species) {
    const auto& banks = layout.velldex.entry_banks;
    // Species 64 gives 63 / 64 = 0 and species 65 gives 1. Species 0 needs its own case, as -1 /
    // 64 rounds to 0 and would pass for the first group.
    const int group = species > 0 ? (species - 1) / DEX_ENTRY_BANK_SPECIES : -1;
    return fits(group, 1, banks.size()) ? banks[static_cast<std::size_t>(group)] : ABSENT;
}

int dex_entry_offset(const LayoutProfile& layout, int species, int address) {
    const int bank = dex_entry_bank(layout, species);
    return bank < 0 ? ABSENT : RomFile::linear(bank, address);
}

int glyvane_word_offset(const RomFile& rom, const LayoutProfile& layout, int entry) {
    const int table = layout.glyvane_words;
    if (entry < 0 || entry >= GLYVANE_WORD_ENTRIES ||
        !rom.in_bounds(table, GLYVANE_WORD_ENTRIES * GLYVANE_WORD_POINTER_SIZE)) {
        return ABSENT;
    }
    return RomFile::linear(RomFile::bank_of(table),
                           rom.u16le(table + entry * GLYVANE_WORD_POINTER_SIZE));
}

} // namespace tavrel::Gen2Layout
