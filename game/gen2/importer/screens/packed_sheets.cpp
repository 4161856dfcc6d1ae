/*
 * Unpacks a group of compressed tile strips in one pass and writes them in a second, so that a
 * strip that comes out short stops the job before any sheet is written.
 */
#include "game/gen2/importer/screens/packed_sheets.h"

#include <vector>

#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel::Gen2Import {

bool write_packed_sheets(Gen2Job& job, std::span<const PackedSheet> sheets) {
    Gen2Lz lz;
    std::vector<PixelBuffer> strips;
    for (const PackedSheet& sheet : sheets) {
        const Bytes tiles = lz.decompress(job.rom.bytes(), sheet.offset);
        // Only a short result is refused; a longer one is cut to sheet.tiles.
        if (tiles.size() < static_cast<std::size_t>(sheet.tiles * VellTiles::TILE_BYTES)) {
            job.wonder("The tiles of " + std::string(sheet.name) + " cannot be read");
            return false;
        }
        strips.push_back(VellTiles::decode_2bpp_strip(tiles, 0, sheet.tiles));
    }
    for (std::size_t i = 0; i < strips.size(); ++i) {
        job.write_sheet(sheets[i].name, strips[i]);
    }
    return true;
}

} // namespace tavrel::Gen2Import
