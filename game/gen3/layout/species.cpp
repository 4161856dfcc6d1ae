#include "game/gen3/layout/species.h"

namespace tavrel::Gen3Layout {
namespace {

/// The tables begin with the first species, without a row for none.
int number_in(const RomFile& rom, int table, int species) {
    return species > 0 && species < SPECIES_COUNT ? rom.u16le(table + 2 * (species - 1)) : 0;
}

} // namespace

int national_number(const RomFile& rom, const LayoutProfile& layout, int species) {
    return number_in(rom, layout.species_to_national, species);
}

int tolquay_number(const RomFile& rom, const LayoutProfile& layout, int species) {
    return number_in(rom, layout.species_to_tolquay, species);
}

} // namespace tavrel::Gen3Layout
