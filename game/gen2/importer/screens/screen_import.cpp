/*
 * Reads the pack's tile map and colours into a record, and writes the Velldex and PC tiles as
 * sheets through the job. A negative graphics offset marks a screen as absent, and then the record
 * is empty or no sheet is written.
 */
#include "game/gen2/importer/graphics/palette_reader.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/importer/screens/packed_sheets.h"
#include "game/gen2/layout/screens/screen_offsets.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

// Tiles are not part of this record; it holds the name cells as numbers and both colour sets.
Value read_pack(const RomFile& rom, const LayoutProfile& layout) {
    const LayoutProfile::Pack& pack = layout.pack;
    if (pack.menu_gfx < 0) {
        return Record();
    }
    constexpr int COLOURS = PACK_PALETTES * PACK_PALETTE_COLORS;
    return Record{
        {"pocket_names", number_list(rom.view(pack.pocket_names, PACK_NAME_CELLS))},
        {"palettes", read_colours(rom, pack.palettes, COLOURS)},
        {"female_palettes", read_colours(rom, pack.female_palettes, COLOURS)},
    };
}

void import_velldex_sheets(Gen2Job& job) {
    const LayoutProfile::Velldex& velldex = job.layout.velldex;
    if (velldex.gfx >= 0) {
        const PackedSheet sheets[] = {
            {"velldex", velldex.gfx, VELLDEX_TILES},
            {"velldex_drummock", velldex.drummock, VELLDEX_DRUMMOCK_TILES},
            {"velldex_question_mark", velldex.question_mark, VELLDEX_QUESTION_MARK_TILES},
        };
        // The three go as one group, so one that does not unpack keeps the other two from being
        // written.
        write_packed_sheets(job, sheets);
    }
}

void import_pc_sheets(Gen2Job& job) {
    const LayoutProfile::Pc& pc = job.layout.pc;
    const PackedSheet select[] = {{"pc_select", pc.select_gfx, PC_SELECT_TILES}};
    // The mail tiles are uncompressed and cannot go through the packed group, so they wait for its
    // answer: pc_mail is written only after pc_select has been.
    if (pc.select_gfx >= 0 && write_packed_sheets(job, select)) {
        job.write_sheet("pc_mail",
                        VellTiles::decode_2bpp_strip(job.rom.bytes(), pc.mail_gfx, PC_MAIL_TILES));
    }
}

} // namespace tavrel::Gen2Import
