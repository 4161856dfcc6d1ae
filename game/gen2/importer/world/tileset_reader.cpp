/*
 * Reads what a map is drawn with: tilesets with their block tables and animation programs, the
 * world palettes, the animation pictures and the roofs. read_tileset follows the pointers of one
 * record, unpacks its graphics and gathers its tables into a row, while the other three readers
 * each return one list or record for the whole cartridge. Table ranges are tested before they are
 * read, and a failure comes back as an empty result that carries a message.
 */
#include "game/gen2/importer/world/tileset_reader.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/gen2/importer/graphics/palette_reader.h"
#include "game/gen2/layout/world/world_offsets.h"
#include "game/import/cache/rom_cache.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// Where the record of a tileset holds its pointers.
constexpr int GRAPHICS_AT = 0, META_AT = 3, COLLISION_AT = 6, ANIMATION_AT = 9, PALETTE_MAP_AT = 13;

constexpr int PALETTE_COLOURS = 4, PALETTE_BYTES = 2 * PALETTE_COLOURS;
// Most special maps have eight palettes of their own; the mansion has one more stored behind its
// eight.
constexpr int SPECIAL_PALETTES = 8, MANSION_PALETTES = 9;

// Builds a failed result of the wanted type. Only its Result part is set, and the other members
// stay as default construction leaves them. Callers have to name the type, as it cannot be deduced
// from the message.
template <typename Read>
Read refused(std::string message) {
    Read read;
    static_cast<Result&>(read) = Result::refusal(std::move(message));
    return read;
}

/// Tiles that are copied to video memory have their numbers there; -1 for any other place.
int tile_at(int address) {
    // END is exclusive, and an address inside a tile does not count. At sixteen bytes a tile,
    // 0x9000 is tile 0 and 0x97F0 is tile 127, while 0x9008 and 0xA000 give -1.
    constexpr int FIRST = 0x9000, END = 0xA000;
    return address >= FIRST && address < END && address % VellTiles::TILE_BYTES == 0
               ? (address - FIRST) / VellTiles::TILE_BYTES
               : -1;
}

/// Tower floors and whirlpools show several tiles, each from a group of frames of its own.
struct GroupedAsset {
    // The operation must be spelled as in the profile's table of animation functions, since it is
    // matched by text. The member pointer picks the asset, and group_bytes is the distance from
    // one group to the next.
    std::string_view operation;
    AnimationAsset LayoutProfile::WorldAnimationAssets::*asset;
    int group_bytes;
};
constexpr GroupedAsset GROUPED_ASSETS[] = {
    {"tower", &LayoutProfile::WorldAnimationAssets::tower, 80},
    {"whirlpool", &LayoutProfile::WorldAnimationAssets::whirlpool, 64},
};
// Operations whose parameter is itself the address of a tile. The grouped ones are left out
// because their parameter leads to a pair of addresses instead.
constexpr std::string_view TILE_OPERATIONS[] = {
    "water", "fountain", "scroll_horizontal", "scroll_vertical", "read_buffer", "write_buffer"};

// Gives the number of the group that starts at this address, or -1 if the address is outside the
// asset or inside a group. With groups of 64 bytes, a distance of 128 is group 2 and a distance of
// 100 gives -1.
int group_at(const AnimationAsset& asset, int group_bytes, int address) {
    const int distance = RomFile::linear(WORLD_ANIMATION_BANK, address) - asset.offset;
    return distance < 0 || distance >= asset.bytes || distance % group_bytes != 0
               ? -1
               : distance / group_bytes;
}

/// The program by which a tileset's tiles move, with its last command.
Result read_animation(const RomFile& rom, const LayoutProfile& layout, int address, int tileset,
                      List& commands) {
    // A target is two addresses of two bytes: the tile to change, then the frames to take it from.
    constexpr int TARGET_BYTES = 4;
    const int start = RomFile::linear(WORLD_ANIMATION_BANK, address);
    // The table stores no length, so the limit keeps a program without an end from running on
    // through the cartridge.
    for (int i = 0; i < WORLD_ANIMATION_MAX_COMMANDS; ++i) {
        const int at = start + i * WORLD_ANIMATION_COMMAND_BYTES;
        if (!rom.in_bounds(at, WORLD_ANIMATION_COMMAND_BYTES)) {
            return Result::refusal(
                format_text("Tileset %d animation table is truncated.", tileset));
        }
        // Each command is a parameter followed by the address of the function that uses it.
        const int parameter = rom.u16le(at), function = rom.u16le(at + 2);
        // Only functions listed in the profile are accepted. The closing function has to be listed
        // as well, because this lookup comes before the test for the end.
        const auto operation = layout.world_animation_functions.find(function);
        if (operation == layout.world_animation_functions.end()) {
            return Result::refusal(format_text("Tileset %d uses unknown animation function $%04X.",
                                               tileset, static_cast<unsigned>(function)));
        }
        Record command{
            {"parameter", parameter}, {"function", function}, {"operation", operation->second}};
        if (std::ranges::count(TILE_OPERATIONS, operation->second) > 0) {
            // Holds -1 when the parameter does not name a tile in video memory; this is recorded,
            // not refused.
            command["tile"] = tile_at(parameter);
        }
        for (const GroupedAsset& grouped : GROUPED_ASSETS) {
            if (grouped.operation != operation->second) {
                continue;
            }
            // For a grouped operation the parameter is an address in the animation bank, where the
            // pair of addresses stands.
            const int target = RomFile::linear(WORLD_ANIMATION_BANK, parameter);
            if (!rom.in_bounds(target, TARGET_BYTES)) {
                return Result::refusal(
                    format_text("Tileset %d animation target is outside the cartridge.", tileset));
            }
            command["tile"] = tile_at(rom.u16le(target));
            command["asset_index"] = group_at(layout.world_animation_assets.*grouped.asset,
                                              grouped.group_bytes, rom.u16le(target + 2));
        }
        commands.push_back(std::move(command));
        // Tested after the command is stored, so the list includes the closing command. One that
        // stands in the last permitted place is still accepted.
        if (function == layout.world_animation_done) {
            return {};
        }
    }
    return Result::refusal(format_text("Tileset %d animation table has no terminator.", tileset));
}

/// Both runs of tiles in their slots; half a second run counts as none.
PixelBuffer tile_slots(ByteView graphics) {
    constexpr int RUN_BYTES = TILESET_BLOCK_TILES * VellTiles::TILE_BYTES;
    // One row of tiles, wide enough for every slot, whether or not the graphics fill them all.
    PixelBuffer strip(TILESET_TILE_COUNT * VellTiles::TILE_WIDTH, VellTiles::TILE_HEIGHT);
    // Copies one run into the strip. In the graphics the runs follow each other directly, but in
    // the strip they start TILESET_BLOCK_STRIDE slots apart, so the source and the target use
    // different steps.
    const auto place = [&](int run) {
        strip.blit(VellTiles::decode_2bpp_strip(graphics, run * RUN_BYTES, TILESET_BLOCK_TILES),
                   run * TILESET_BLOCK_STRIDE * VellTiles::TILE_WIDTH, 0);
    };
    // The first run is placed without a test, since read_tileset has already refused graphics
    // shorter than one run.
    place(0);
    if (graphics.size() >= 2 * RUN_BYTES) {
        place(1);
    }
    return strip;
}

List palette_at(const RomFile& rom, int offset) {
    return read_colours(rom, offset, PALETTE_COLOURS);
}

} // namespace

TilesetRead read_tileset(const RomFile& rom, const LayoutProfile& layout, int number) {
    constexpr int GRAPHICS_BYTES = TILESET_BLOCK_TILES * VellTiles::TILE_BYTES;
    const auto refusal = [](std::string message) {
        return refused<TilesetRead>(std::move(message));
    };
    const int record = tileset_offset(layout, number);
    if (!rom.in_bounds(record, TILESET_RECORD_SIZE)) {
        return refusal(format_text("Tileset %d record is outside the ROM.", number));
    }
    // These three pointers carry their own bank. A target below zero marks a pointer that leads
    // nowhere usable, and the three are tested together.
    const int graphics_at = rom.target(rom.far_pointer(record + GRAPHICS_AT));
    const int meta_at = rom.target(rom.far_pointer(record + META_AT));
    const int collision_at = rom.target(rom.far_pointer(record + COLLISION_AT));
    if (graphics_at < 0 || meta_at < 0 || collision_at < 0) {
        return refusal(format_text("Tileset %d has an invalid far pointer.", number));
    }
    const Bytes graphics = Gen2Lz().decompress(rom.bytes(), graphics_at);
    // The unpacked size is known only after decompression. One full run is required, and a second
    // is optional.
    if (graphics.size() < GRAPHICS_BYTES) {
        return refusal(
            format_text("Tileset %d graphics decoded to %zu bytes, expected at least %d.", number,
                        graphics.size(), GRAPHICS_BYTES));
    }
    TilesetRead tileset;
    // The count comes from the layout rather than from the record, and it fixes the length of both
    // block tables below.
    tileset.block_count = tileset_block_count(layout, number);
    const int meta_bytes = tileset.block_count * TILESET_META_BYTES_PER_BLOCK;
    const int collision_bytes = tileset.block_count * TILESET_COLLISION_BYTES_PER_BLOCK;
    if (!rom.in_bounds(meta_at, meta_bytes) || !rom.in_bounds(collision_at, collision_bytes)) {
        return refusal(
            format_text("Tileset %d tables are shorter than their verified layout.", number));
    }
    tileset.collision = rom.view(collision_at, collision_bytes);
    // The palette map and the animation are stored as addresses without a bank. The bank of the
    // first comes from the profile, that of the second is a constant.
    const int palette_map = rom.u16le(record + PALETTE_MAP_AT);
    const int palette_map_at = RomFile::linear(layout.tileset_palette_bank, palette_map);
    // A negative bank is refused first, before the offset worked out from it is considered.
    if (layout.tileset_palette_bank < 0 ||
        !rom.in_bounds(palette_map_at, WORLD_PALETTE_MAP_BYTES)) {
        return refusal(format_text("Tileset %d palette map is outside the cartridge.", number));
    }
    const int animation = rom.u16le(record + ANIMATION_AT);
    List commands;
    // The commands are collected in a list of their own, so a program that breaks off half way
    // leaves nothing behind in the result.
    if (Result read = read_animation(rom, layout, animation, number, commands); !read.ok) {
        return refusal(std::move(read.message));
    }
    // The tile count is that of all slots, to match the strip, even when the graphics hold a
    // single run. The two pointers are kept as the raw addresses from the record.
    tileset.row = {{"number", number},
                   {"block_count", tileset.block_count},
                   {"tile_count", TILESET_TILE_COUNT},
                   {"meta", number_list(rom.view(meta_at, meta_bytes))},
                   {"collision", number_list(tileset.collision)},
                   {"animation_pointer", animation},
                   {"palette_map_pointer", palette_map},
                   {"palette_map", number_list(rom.view(palette_map_at, WORLD_PALETTE_MAP_BYTES))},
                   {"animation_commands", std::move(commands)}};
    tileset.pixels = tile_slots(graphics);
    return tileset;
}

WorldTableRead read_world_palettes(const RomFile& rom, const LayoutProfile& layout) {
    // One flat list: first the shared world palettes, then eight for each special map in the
    // profile's order. Special map i therefore starts at WORLD_PALETTE_GROUP_COUNT + 8 * i.
    List palettes;
    const auto add = [&](int offset, int count) {
        for (int i = 0; i < count; ++i) {
            palettes.push_back(palette_at(rom, offset + i * PALETTE_BYTES));
        }
    };
    if (!rom.in_bounds(layout.world_palette_offset, WORLD_PALETTE_GROUP_COUNT * PALETTE_BYTES)) {
        return refused<WorldTableRead>("Overworld palette data is outside the cartridge.");
    }
    add(layout.world_palette_offset, WORLD_PALETTE_GROUP_COUNT);
    for (std::size_t i = 0; i < layout.special_map_palettes.size(); ++i) {
        const int offset = layout.special_map_palettes[i];
        // The two lists run in parallel, so the order of the offsets in the profile must follow
        // that of SPECIAL_PALETTE_TILESETS.
        const bool mansion = SPECIAL_PALETTE_TILESETS.at(i) == SPECIAL_PALETTE_MANSION;
        // The mansion needs nine palettes, or 72 bytes, where the others need 64.
        if (!rom.in_bounds(offset,
                           (mansion ? MANSION_PALETTES : SPECIAL_PALETTES) * PALETTE_BYTES)) {
            return refused<WorldTableRead>("A special map palette is outside the cartridge.");
        }
        // Remembers where this map's palettes begin, so the changes for the mansion reach its own
        // eight and not those added earlier.
        const std::size_t first = palettes.size();
        add(offset, SPECIAL_PALETTES);
        if (mansion) {
            if (!rom.in_bounds(layout.mansion_palette_yellow, PALETTE_BYTES)) {
                return refused<WorldTableRead>(
                    "The mansion's yellow palette is outside the cartridge.");
            }
            palettes[first + PAL_BG_YELLOW] = palette_at(rom, layout.mansion_palette_yellow);
            // Water takes the palette that was read into the roof slot. This must happen before
            // the next statement, which overwrites that slot with the ninth palette, 64 bytes
            // after the first.
            palettes[first + PAL_BG_WATER] = palettes[first + PAL_BG_ROOF];
            palettes[first + PAL_BG_ROOF] =
                palette_at(rom, offset + SPECIAL_PALETTES * PALETTE_BYTES);
        }
    }
    return {Result(), std::move(palettes)};
}

WorldTableRead read_animation_assets(const RomFile& rom, const LayoutProfile& layout) {
    // Keyed by asset name, with the bytes kept as stored and not decoded to pixels.
    Record assets;
    for (const auto& [name, asset] : animation_assets(layout)) {
        if (!rom.in_bounds(asset.offset, asset.bytes)) {
            // The name is copied into a string because the format needs text that ends in a zero
            // byte; the copy lives until the call is done.
            return refused<WorldTableRead>(
                format_text("Overworld animation asset %s is outside the cartridge.",
                            std::string(name).c_str()));
        }
        assets[name] = number_list(rom.view(asset.offset, asset.bytes));
    }
    return {Result(), std::move(assets)};
}

WorldTableRead read_roofs(const RomFile& rom, const LayoutProfile& layout) {
    // All three tables are tested before anything is read, so the loops below need no tests of
    // their own.
    if (!rom.in_bounds(layout.map_group_roofs, MAP_GROUP_ROOF_COUNT)) {
        return refused<WorldTableRead>("The map group roof table is outside the cartridge.");
    }
    if (!rom.in_bounds(layout.roof_tiles, ROOF_COUNT * ROOF_TILE_BYTES)) {
        return refused<WorldTableRead>("The roof tiles are outside the cartridge.");
    }
    if (!rom.in_bounds(layout.roof_palettes, MAP_GROUP_ROOF_COUNT * PALETTE_BYTES)) {
        return refused<WorldTableRead>("The roof palettes are outside the cartridge.");
    }
    List tiles, palettes;
    // Each roof becomes one list of pixels, decoded from a strip of ROOF_TILES tiles.
    for (int roof = 0; roof < ROOF_COUNT; ++roof) {
        const PixelBuffer strip = VellTiles::decode_2bpp_strip(
            rom.bytes(), layout.roof_tiles + roof * ROOF_TILE_BYTES, ROOF_TILES);
        tiles.push_back(number_list(strip.pixels));
    }
    // Palettes belong to map groups, not to roofs, so two groups that share a roof can still
    // colour it differently.
    for (int group = 0; group < MAP_GROUP_ROOF_COUNT; ++group) {
        palettes.push_back(palette_at(rom, layout.roof_palettes + group * PALETTE_BYTES));
    }
    // The tiles are indexed by roof, while the groups and the palettes are both indexed by map
    // group.
    return {Result(),
            Record{{"groups", number_list(rom.view(layout.map_group_roofs, MAP_GROUP_ROOF_COUNT))},
                   {"tiles", std::move(tiles)},
                   {"palettes", std::move(palettes)}}};
}

} // namespace tavrel::Gen2Import
