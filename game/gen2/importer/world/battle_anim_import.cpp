/*
 * Checks and imports the battle animations. read_battle_anims gathers scripts, objects, framesets,
 * OAM sets, sheets and the sine table in one go, and the check is that same read. The import then
 * unpacks the graphics sheet by sheet and writes each as pixel indices. The section that describes
 * the tables is written last, so a failed sheet ends the step before it.
 */
#include "game/core/text.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/importer/world/battle_anim_reader.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// The row describes where the table came from; its bytes go into the collector that all tables of
// the section share.
Record table_row(const BattleAnimTable& table, SectionBytes& bytes) {
    Record row{{"bank", table.bank},
               {"address", table.address},
               {"table", table.table},
               {"count", table.count}};
    bytes.put(row, table.bytes);
    return row;
}

void write_anims(Gen2Job& job, const BattleAnimsRead& anims) {
    SectionBytes bytes;
    Record section;
    section["scripts"] = table_row(anims.scripts, bytes);
    section["objects"] = table_row(anims.objects, bytes);
    section["framesets"] = table_row(anims.framesets, bytes);
    section["oam_sets"] = table_row(anims.oam_sets, bytes);
    List sheets;
    // The list holds all the sheets read, so an index here is the sheet number, also for entries
    // outside the range that is unpacked.
    for (const BattleAnimSheet& sheet : anims.sheets) {
        sheets.push_back(Record{{"tiles", sheet.tiles},
                                {"bank", sheet.at.bank},
                                {"address", sheet.at.address},
                                {"sheet", is_anim_sheet(static_cast<int>(sheets.size()))}});
    }
    section["object_gfx"] = std::move(sheets);
    Record sine;
    bytes.put(sine, anims.sine);
    section["sine"] = std::move(sine);
    job.write_section(RomCache::BATTLE_ANIMS, std::move(section), std::move(bytes),
                      "battle animation data");
}

} // namespace

Result verify_battle_anims(const RomFile& rom, const LayoutProfile& layout) {
    // What was read also carries its outcome, so only that is passed on and the data is dropped.
    return read_battle_anims(rom, layout);
}

// A coroutine that holds the job by reference, so the job must live until the step has finished.
LongStep import_battle_anims(Gen2Job& job) {
    const BattleAnimsRead anims = read_battle_anims(job.rom, job.layout);
    if (!anims.ok) {
        job.fail(anims);
        co_return;
    }
    Gen2Lz lz;
    int tiles = 0;
    // Both ends are included, which is why the sheet count below adds 1: sheets 1 to 3 would count
    // as 3.
    for (int number = BATTLE_ANIM_GFX_FIRST_SHEET; number <= BATTLE_ANIM_GFX_LAST_SHEET; ++number) {
        const BattleAnimSheet& sheet = anims.sheets[static_cast<std::size_t>(number)];
        const Bytes unpacked = lz.decompress(job.rom.bytes(), RomFile::linear(sheet.at));
        const int needed = sheet.tiles * VellTiles::TILE_BYTES;
        // Only too few bytes are refused. Bytes beyond the needed ones are left unused, as the
        // decoder is told the number of tiles.
        if (lz.failed() || std::ssize(unpacked) < needed) {
            job.fail(
                format_text("Battle animation graphics %d decompressed to %zu bytes, short of %d.",
                            number, unpacked.size(), needed));
            co_return;
        }
        if (!job.write_indices(RomCache::battle_anim_gfx(number),
                               VellTiles::decode_2bpp_strip(unpacked, 0, sheet.tiles).pixels,
                               "battle animation graphics")) {
            co_return;
        }
        tiles += sheet.tiles;
        // Hands control back between sheets, so the long unpacking does not run in one piece.
        co_await job.pause();
    }
    job.count("battle_anim_script_count", anims.scripts.count);
    job.count("battle_anim_object_count", anims.objects.count);
    job.count("battle_anim_frameset_count", anims.framesets.count);
    job.count("battle_anim_oam_set_count", anims.oam_sets.count);
    job.count("battle_anim_gfx.sheets",
              BATTLE_ANIM_GFX_LAST_SHEET - BATTLE_ANIM_GFX_FIRST_SHEET + 1);
    job.count("battle_anim_gfx.tiles", tiles);
    write_anims(job, anims);
}

} // namespace tavrel::Gen2Import
