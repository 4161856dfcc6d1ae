/*
 * Builds the manifest's record of health bar palettes: a row of color words from the dump under
 * the name the layout gives it.
 */
#include "game/gen1/layout/palettes.h"

#include "game/gen1/importer/import_steps.h"
#include "game/gen1/importer/readers.h"

namespace tavrel::Gen1Import {

Value read_bar_palettes(const RomFile& rom, const LayoutProfile& layout) {
    Record palettes;
    for (const auto& [palette, name] : Gen1Layout::HP_BAR_PALETTES) {
        palettes[name] = palette_row(rom, layout, palette);
    }
    return palettes;
}

} // namespace tavrel::Gen1Import
