/*
 * Refuses a cartridge whose two shrink pictures do not lie where the layout says, by unpacking
 * each one and comparing its length with that of a full picture.
 */
#include "game/core/text.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/layout/graphics/font.h"
#include "game/gen2/layout/graphics/sheets.h"
#include "game/import/codecs/gen2_lz.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

Result verify_shrink_pics(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int BYTES = SHRINK_PIC_TILES * TILE_BYTES_2BPP;
    Gen2Lz lz;
    for (const auto& [name, offset] :
         {std::pair("first", layout.shrink_pics.first), {"second", layout.shrink_pics.second}}) {
        if (!rom.in_bounds(offset)) {
            return Result::refusal(format_text("Shrink pic %s is outside the cartridge.", name));
        }
        // Only the length is compared, and exactly, so a result that is too long is refused like
        // one that is too short.
        const int size = static_cast<int>(lz.decompress(rom.bytes(), offset).size());
        if (size != BYTES) {
            return Result::refusal(format_text("Shrink pic %s decompressed to %d bytes, wanted %d.",
                                               name, size, BYTES));
        }
    }
    return {};
}

} // namespace tavrel::Gen2Import
