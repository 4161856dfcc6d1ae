/*
 * Brings the diploma, the trade border, the gift screen and the printer's messages into the
 * import. The import functions draw tiles as sheets of the job, while the read functions return
 * the matching maps, palettes, tables and texts as values. The two kinds share no state: each call
 * reads the cartridge anew through link_reader. Where a reader yields nothing, no sheet is written
 * and the value is an empty record.
 */
#include "game/gen2/importer/graphics/palette_reader.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/importer/screens/link_reader.h"
#include "game/gen2/layout/graphics/predef_palettes.h"
#include "game/gen2/layout/screens/link_screens.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// Without tiles no sheet is written at all, rather than an empty one. The tile count is a whole
// division, so bytes at the end that do not fill a tile are left out.
void write_strip(Gen2Job& job, std::string_view name, const Bytes& tiles) {
    if (!tiles.empty()) {
        job.write_sheet(name,
                        VellTiles::decode_2bpp_strip(
                            tiles, 0, static_cast<int>(tiles.size()) / VellTiles::TILE_BYTES));
    }
}

// Looks the row up with find because art that failed to read has no rows. The empty bytes then
// make write_strip do nothing.
Bytes tiles_of(const SectionData& art) {
    const auto tiles = art.find("tiles");
    return tiles == art.end() ? Bytes() : tiles->second;
}

} // namespace

void import_diploma_sheet(Gen2Job& job) {
    write_strip(job, "diploma", tiles_of(read_diploma_art(job.rom, job.layout)));
}

void import_link_border_sheet(Gen2Job& job) {
    write_strip(job, "link_border", tiles_of(read_border_art(job.rom, job.layout)));
}

void import_mystery_gift_sheet(Gen2Job& job) {
    write_strip(job, "mystery_gift", read_gift_tiles(job.rom, job.layout));
}

/// An address in work memory.
Value read_other_player_link_mode(const RomFile&, const LayoutProfile& layout) {
    return int{layout.other_player_link_mode};
}

Value read_diploma(const RomFile& rom, const LayoutProfile& layout) {
    const SectionData art = read_diploma_art(rom, layout);
    List palette = read_predef_palette(rom, layout, PREDEFPAL_DIPLOMA);
    // This has to come before the pages are taken out, as empty art has none. A diploma without
    // its palette is dropped as well.
    if (art.empty() || palette.empty()) {
        return Record();
    }
    return Record{{"page1", number_list(art.at("page1"))},
                  {"page2", number_list(art.at("page2"))},
                  {"palette", std::move(palette)}};
}

Value read_mystery_gift(const RomFile& rom, const LayoutProfile& layout) {
    const LayoutProfile::MysteryGift& gift = layout.mystery_gift;
    // Only the graphics pin decides here whether there is a block. The other offsets are used as
    // they stand; verify_mystery_gift is what tests them.
    if (gift.gfx < 0) {
        return Record();
    }
    return Record{
        {"tiles", number_list(read_gift_tiles(rom, layout))},
        {"palette", read_colours(rom, gift.palette, gift.palettes * MYSTERY_GIFT_PALETTE_COLORS)},
        {"prompt", read_gift_prompt(rom, layout)},
        {"items", number_list(rom.view(gift.items, MYSTERY_GIFT_TABLE_ROWS))},
        {"decos", number_list(rom.view(gift.decos, MYSTERY_GIFT_TABLE_ROWS))}};
}

Value read_link_border(const RomFile& rom, const LayoutProfile& layout) {
    const SectionData art = read_border_art(rom, layout);
    if (art.empty()) {
        return Record();
    }
    // The record holds just the number of tiles; their pixels go into the sheet that
    // import_link_border_sheet writes.
    Record border{{"tiles", tiles_of(art).size() / VellTiles::TILE_BYTES}};
    // Going by the names of the rows, not by what the art holds, keeps the pixel bytes under
    // "tiles" from being listed as a map. Where an edition has no maps, the lookups find nothing
    // and the count stands alone.
    for (const SectionRow& map : LINK_TRADE_ROWS) {
        if (const auto codes = art.find(map.name); codes != art.end()) {
            border[map.name] = number_list(codes->second);
        }
    }
    return border;
}

Value read_printer_strings(const RomFile& rom, const LayoutProfile& layout) {
    return read_printer_texts(rom, layout);
}

} // namespace tavrel::Gen2Import
