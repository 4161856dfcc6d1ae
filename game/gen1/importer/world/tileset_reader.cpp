/*
 * Reads the tilesets out of the ROM one after another, stopping at the first whose record,
 * pointers or passable tiles are refused. A Place turns a record's bank and pointers into ROM
 * offsets, which the checks and the readers of graphics and blocks share. Each tileset becomes a
 * Record of plain values, its decoded pixels and a view of its block bytes. The extents are
 * compared with one another only after the last one is read, so a caller must look at the result
 * before using the tilesets gathered.
 */
#include "game/gen1/importer/world/tileset_reader.h"

#include "game/core/text.h"
#include "game/gen1/importer/readers.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/hidden_objects.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/tilesets.h"
#include "game/gen1/translator/translator.h"
#include "game/import/cache/rom_cache.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

constexpr int GRAPHICS_BYTES = TILESET_TILE_COUNT * VellTiles::TILE_BYTES;
constexpr int LONGEST_LIST = 256;

List tiles_listed(const RomFile& rom, int offset) {
    return number_list(bytes_before(rom, offset, TILESET_LIST_END, LONGEST_LIST));
}

/// The tiles that can be read, with what they say.
Record read_bookshelves(ScriptTranslator& translator, int tileset) {
    const RomFile& rom = translator.rom;
    Record shelves;
    // Rows for other tilesets are passed over, so the walk goes on to the end mark, or to the end
    // of the ROM where no mark comes.
    for (int row = translator.layout.bookshelf_tiles;
         rom.in_bounds(row, BOOKSHELF_ROW_SIZE) && rom.u8(row) != HIDDEN_EVENT_END;
         row += BOOKSHELF_ROW_SIZE) {
        if (rom.u8(row) == tileset) {
            const NodeList nodes = translator.shared_text(RomFile::bank_of(row), rom.u8(row + 2));
            if (!nodes.empty()) {
                // The key is the number of the tile, so a later row for the same tile replaces an
                // earlier one.
                shelves[std::to_string(rom.u8(row + 1))] = to_list(nodes);
            }
        }
    }
    return shelves;
}

/// Where a tileset's record leads.
struct Place {
    int bank, graphics, blocks, end;

    Place(const RomFile& rom, const LayoutProfile& layout, int number) {
        const int record = tileset_offset(layout, number);
        // Both pointers are addresses in the bank that the record names. The end is exclusive,
        // with sixteen bytes to a block: 10 blocks from 0x8200 end at 0x82A0.
        bank = rom.u8(record);
        blocks = RomFile::linear(bank, rom.u16le(record + 1));
        graphics = RomFile::linear(bank, rom.u16le(record + 3));
        end = blocks +
              tileset_blocks(layout.id)[static_cast<std::size_t>(number)] * TILESET_BLOCK_TILES;
    }
};

Result check_tileset(const RomFile& rom, const LayoutProfile& layout, int number,
                     const Place& place) {
    const int record = tileset_offset(layout, number);
    const int count = tileset_blocks(layout.id)[static_cast<std::size_t>(number)];
    if (!rom.in_bounds(record, TILESET_RECORD_SIZE)) {
        return Result::refusal(format_text("Tileset %d record is outside the ROM.", number));
    }
    // Graphics come first and blocks after them in the same bank, so the distance between the two
    // addresses is the room for graphics: 0x4000 and 0x4600 leave 1536 bytes.
    const int between = rom.u16le(record + 1) - rom.u16le(record + 3);
    if (between < 1 || between > GRAPHICS_BYTES) {
        return Result::refusal(format_text(
            "Tileset %d keeps %d bytes between its graphics and its blocks.", number, between));
    }
    if (place.end > RomFile::bank_end(place.bank)) {
        return Result::refusal(format_text("Tileset %d's %d blocks run past bank $%02X.", number,
                                           count, static_cast<unsigned>(place.bank)));
    }
    // An end inside the bank can still lie beyond a ROM that is shorter than its bank numbers
    // claim.
    return rom.in_bounds(place.blocks, place.end - place.blocks)
               ? Result()
               : Result::refusal(format_text("Tileset %d's blocks are outside the ROM.", number));
}

/// The numbers of blocks are ours: wrong ones would read a neighbour's graphics.
Result check_block_counts(const RomFile& rom, const LayoutProfile& layout) {
    std::vector<Place> places;
    for (int number = 0; number < tileset_count(layout.id); ++number) {
        places.emplace_back(rom, layout, number);
    }
    for (int number = 0; const Place& place : places) {
        int limit = RomFile::bank_end(place.bank);
        for (const Place& other : places) {
            // The nearest graphics above these blocks in the same bank set the limit: with others
            // at 0x8C00 and 0xA000, blocks from 0x8600 have room for 96. A tileset's own graphics
            // lie below its blocks, as check_tileset has made sure, and so never count here.
            if (other.bank == place.bank && other.graphics > place.blocks) {
                limit = std::min(limit, other.graphics);
            }
        }
        if (place.end > limit) {
            return Result::refusal(
                format_text("Tileset %d's %d blocks reach $%05X, past $%05X.", number,
                            (place.end - place.blocks) / TILESET_BLOCK_TILES,
                            static_cast<unsigned>(place.end), static_cast<unsigned>(limit)));
        }
        ++number;
    }
    return {};
}

/// Graphics that the bank cuts short end in blank tiles.
Bytes read_graphics(const RomFile& rom, const Place& place) {
    const int length = std::min(GRAPHICS_BYTES, RomFile::bank_end(place.bank) - place.graphics);
    Bytes graphics = rom.slice(place.graphics, length);
    // The decoder is asked for a full set of tiles, so a short slice is first filled up with
    // zeros.
    graphics.resize(GRAPHICS_BYTES);
    return VellTiles::decode_2bpp_strip(graphics, 0, TILESET_TILE_COUNT).pixels;
}

} // namespace

TilesetsRead read_tilesets(ScriptTranslator& translator) {
    const RomFile& rom = translator.rom;
    const LayoutProfile& layout = translator.layout;
    TilesetsRead read;
    // The base part of what is returned: assigning to it sets the verdict and leaves the tilesets
    // alone.
    Result& result = read;
    const List water = tiles_listed(rom, layout.water_tilesets);
    for (int number = 0; number < tileset_count(layout.id); ++number) {
        const Place place(rom, layout, number);
        if (result = check_tileset(rom, layout, number, place); !result.ok) {
            return read;
        }
        const int record = tileset_offset(layout, number);
        // The list lies in the bank that the layout names for collisions, not in the tileset's
        // own.
        const List passable = tiles_listed(
            rom, RomFile::linear(layout.tileset_collision_bank, rom.u16le(record + 5)));
        if (passable.empty()) {
            result = Result::refusal(format_text("Tileset %d has no passable tiles.", number));
            return read;
        }
        // This stays a view of the ROM, which must outlive the tilesets; the row holds the same
        // bytes as numbers.
        const ByteView meta = rom.view(place.blocks, place.end - place.blocks);
        const int blocks = static_cast<int>(meta.size()) / TILESET_BLOCK_TILES;
        Record row{{"number", number},
                   {"block_count", blocks},
                   {"tile_count", TILESET_TILE_COUNT},
                   {"meta", number_list(meta)},
                   {"passable_tiles", passable},
                   {"counter_tiles", numbers_at(rom, record + 7, TILESET_COUNTER_TILES)},
                   {"grass_tile", rom.u8(record + 10)},
                   {"animation", rom.u8(record + 11)},
                   {"bookshelves", read_bookshelves(translator, number)},
                   {"water", std::ranges::count(water, Value(number)) > 0}};
        read.tilesets.push_back({std::move(row), read_graphics(rom, place), meta, blocks});
    }
    // Comes last because it builds a Place for every tileset, and the loop has by now checked each
    // record.
    result = check_block_counts(rom, layout);
    return read;
}

} // namespace tavrel::Gen1Import
