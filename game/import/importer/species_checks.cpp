/*
 * Tests whether the species tables begin where the layout says and have the right record size, by
 * the first and last name and by the number at the head of each base stats entry.
 */
#include "game/core/text.h"
#include "game/import/importer/layout_checks.h"
#include "game/import/layout/creature_offsets.h"
#include "game/import/text/gen2_text.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

Result verify_species_names(const RomFile& rom, const LayoutProfile& layout) {
    // Species 1 tests the start of the table, the last one the width of a name: a width one byte
    // too large would leave species 1 right and the last far off.
    const std::pair<int, std::string> known[] = {
        {1, layout.text("first_species", "THORNABEL")},
        {SPECIES_COUNT, layout.text("last_species", "THYRWEN")},
    };
    for (const auto& [species, expected] : known) {
        const std::string name =
            Gen2Text::decode_fixed(rom.bytes(), species_name_offset(layout, species), NAME_LENGTH);
        if (name != expected) {
            return Result::refusal(format_text("Species name table: expected %s, read %s.",
                                               expected.c_str(), name.c_str()));
        }
    }
    return {};
}

Result verify_base_stats(const RomFile& rom, const LayoutProfile& layout) {
    for (int species = 1; species <= SPECIES_COUNT; ++species) {
        const int number = rom.u8(base_stats_offset(layout, species));
        if (number != species) {
            return Result::refusal(
                format_text("Base stats entry %d claims to be %d.", species, number));
        }
    }
    return {};
}

} // namespace tavrel::Gen2Import
