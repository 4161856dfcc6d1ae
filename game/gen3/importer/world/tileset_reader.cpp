/*
 * Reads one tileset from its header: it checks the flags and pointers, works out how many
 * metatiles and tiles there are and gathers the bytes as runs beside a row whose matching keys are
 * still null. TilesetRead::stored fills those keys later, so the dump must outlive the read, while
 * unpacked tiles are held by the read itself. A tileset that moves also goes through
 * read_tileset_anim. The first part that does not fit refuses the whole tileset.
 */
#include "game/gen3/importer/world/tileset_reader.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/gen3/codecs/vka_lz.h"
#include "game/gen3/codecs/vka_tiles.h"
#include "game/gen3/layout/pictures.h"
#include "game/gen3/layout/pointers.h"
#include "game/gen3/world/metatile.h"

namespace tavrel::Gen3Import {

using namespace Gen3Layout;

namespace {

constexpr int TILES_IN_ALL = 1024;
constexpr int METATILE_BYTES = 16;

// Where the header of a tileset holds its pointers. The last two have changed places in Hadrune and
// Wenthal.
constexpr int COMPRESSED_AT = 0, SECONDARY_AT = 1, TILES_AT = 4, PALETTES_AT = 8, METATILES_AT = 12;
constexpr int ATTRIBUTES_AT = 16, ROUTINE_AT = 20;

/// How a group of editions divides the palettes between a map's two tilesets.
struct Division {
    int attribute_size;
    // A primary tileset has the palettes from 0 up to the first number, a secondary one those from
    // there up to the second: for Hawe 0 to 6 and 7 to 12.
    int primary_palettes, palettes;
};
constexpr Division division_of(Gen3Group group) {
    return group == Gen3Group::HAWE ? Division{4, 7, 13}
           : group == Gen3Group::FP ? Division{2, 6, 12}
                                    : Division{2, 6, 13};
}

TilesetRead refused(int offset, const char* what) {
    return {Result::refusal(format_text("The tileset at %d has no valid %s.", offset, what))};
}

/// So many bytes, or what the dump still has of them.
ByteView up_to(const RomFile& rom, int offset, int length) {
    return rom.view(offset, std::min(length, rom.size() - offset));
}

} // namespace

TilesetRead read_tileset(const RomFile& rom, const LayoutProfile& layout, int offset) {
    const int compressed = rom.u8(offset + COMPRESSED_AT),
              secondary = rom.u8(offset + SECONDARY_AT);
    if (compressed > 1 || secondary > 1) {
        return refused(offset, "kind");
    }
    const bool is_hawe = layout.group == Gen3Group::HAWE;
    const Division division = division_of(layout.group);
    const int split = Gen3World::primary_tile_count(layout.id);
    const int first = secondary != 0 ? split : 0;
    const int capacity = secondary != 0 ? TILES_IN_ALL - split : split;

    // The attributes follow the metatiles; the distance says how many there are.
    const int metatiles = read_pointer(rom, offset + METATILES_AT, METATILE_BYTES, 2);
    const int attributes = read_pointer(rom, offset + (is_hawe ? ROUTINE_AT : ATTRIBUTES_AT),
                                        division.attribute_size, division.attribute_size);
    const int distance = attributes - metatiles;
    // 5120 bytes between the two pointers make 320 metatiles. Pointers in the wrong order give a
    // count below 1, which the test below refuses.
    const int count = distance / METATILE_BYTES;
    const int attribute_bytes = count * division.attribute_size;
    if (metatiles < 0 || attributes < 0 || distance % METATILE_BYTES != 0 || count < 1 ||
        count > capacity || !rom.in_bounds(attributes, attribute_bytes)) {
        return refused(offset, "metatiles");
    }

    TilesetRead read;
    const int tiles = read_pointer(rom, offset + TILES_AT, POINTER_SIZE);
    // Plain tiles are taken at full capacity, as no count is read for them; a packed set may turn
    // out smaller.
    ByteView tile_bytes = rom.view(tiles, capacity * VkaTiles::TILE_BYTES);
    if (compressed != 0) {
        // The upper 24 bits of the first word are taken as the unpacked length. One that is not
        // made of whole tiles leaves no bytes, and the count below then refuses the tileset.
        const bool is_whole = (rom.u32le(tiles) >> 8) % VkaTiles::TILE_BYTES == 0;
        read.unpacked = share(is_whole ? VkaLz::decompress(rom.bytes(), tiles) : Bytes());
        tile_bytes = *read.unpacked;
    }
    const int tile_count = static_cast<int>(tile_bytes.size()) / VkaTiles::TILE_BYTES;
    if (tile_count < 1 || static_cast<int>(tile_bytes.size()) > capacity * VkaTiles::TILE_BYTES) {
        return refused(offset, "tiles");
    }

    const int first_palette = secondary != 0 ? division.primary_palettes : 0;
    const int end_palette = secondary != 0 ? division.palettes : division.primary_palettes;
    // The table starts at palette 0 for a secondary tileset too, so it must reach as far as
    // end_palette although only the tileset's own share is stored.
    const int palettes = read_pointer(rom, offset + PALETTES_AT, end_palette * PALETTE_BYTES);
    if (palettes < 0) {
        return refused(offset, "palettes");
    }

    int routine = 0;
    Record animation;
    if (const std::uint32_t address = rom.u32le(offset + (is_hawe ? ATTRIBUTES_AT : ROUTINE_AT));
        address != 0) {
        // Bit 0 has to be set, as in the address of Thumb code, and is cleared to get the place. A
        // null address leaves an empty animation and a routine of 0.
        routine = rom_offset(address & ~1U);
        if (address % 2 == 0 || !rom.in_bounds(routine, 2)) {
            return refused(offset, "animation");
        }
        TilesetAnimRead moving = read_tileset_anim(rom, layout, routine);
        if (!moving) {
            return {moving};
        }
        animation = std::move(moving.row);
        read.frames = std::move(moving.frames);
    }

    read.secondary = secondary != 0;
    read.row = {{"compressed", compressed != 0},
                {"secondary", secondary != 0},
                {"tile_offset", first},
                {"tile_count", tile_count},
                {"metatile_offset", first},
                {"metatile_count", count},
                {"attribute_size", division.attribute_size},
                {"tiles", nullptr},
                {"metatiles", nullptr},
                {"attributes", nullptr},
                {"metatile_tail", nullptr},
                {"attribute_tail", nullptr},
                {"animation", std::move(animation)},
                {"palette_offset", first_palette},
                {"palette_count", end_palette - first_palette},
                {"callback_offset", routine},
                {"palettes", nullptr}};
    // The tails hold what lies where numbers from count up to capacity would be looked up. The
    // first metatile too many would begin where the attributes do: with room for 640 and 600
    // present, its tail is 40 * 16 = 640 bytes from there, or less at the end of the dump.
    read.runs = {
        {"tiles", tile_bytes},
        {"metatiles", rom.view(metatiles, distance)},
        {"attributes", rom.view(attributes, attribute_bytes)},
        {"metatile_tail", up_to(rom, attributes, (capacity - count) * METATILE_BYTES)},
        {"attribute_tail",
         up_to(rom, attributes + attribute_bytes, (capacity - count) * division.attribute_size)},
        {"palettes", rom.view(palettes + first_palette * PALETTE_BYTES,
                              (end_palette - first_palette) * PALETTE_BYTES)},
    };
    return read;
}

Record TilesetRead::stored(SectionBytes& bytes) const {
    Record whole = row;
    for (const auto& [key, run] : runs) {
        whole[key] = stored_run(bytes, run);
    }
    // A tileset that stands still has the key too, with an empty record, and gets no frames.
    if (Record& animation = whole["animation"].as_object(); !animation.empty()) {
        animation["frames"] = frames.stored(bytes);
    }
    return whole;
}

} // namespace tavrel::Gen3Import
