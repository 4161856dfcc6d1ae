/*
 * Feeds hand-built cartridge bytes to the tileset and world palette readers and checks what comes
 * back. TilesetDump fills a blank dump with one tileset record, its packed graphics and a minimal
 * animation program, and sets up the layout so that the reader finds them. A test changes bytes or
 * layout first and reads afterwards, since read() takes the bytes as they stand at that moment.
 * The palette test uses only the blank dump and its layout, and calls a reader of its own.
 */
#include <gtest/gtest.h>

#include "game/gen2/importer/world/tileset_reader.h"
#include "game/import/codecs/gen2_lz.h"

namespace tavrel::Gen2Import {
namespace {

constexpr int TOWER = 0x4645, WHIRLPOOL = 0x4678, WATER = 0x4402, DONE = 0x42FB;

/// One tileset of one block, with its program in bank 63.
struct TilesetDump {
    Bytes bytes = Bytes(64 * RomFile::BANK_SIZE);
    Gen2Layout::LayoutProfile layout;

    // RECORD and GRAPHICS are offsets into the dump, the others CPU addresses that need
    // RomFile::linear(63, ...) first. GRAPHICS is bank 2 at address 0x4000, that is 2 * 0x4000 =
    // 0x8000.
    static constexpr int RECORD = 0x100, GRAPHICS = 0x8000, PROGRAM = 0x4000, TARGET = 0x4800,
                         TOWER_FRAMES = 0x5000, WHIRLPOOL_FRAMES = 0x6000;

    TilesetDump() {
        layout.tilesets = RECORD;
        layout.tileset_block_counts = {1};
        layout.tileset_palette_bank = 1;
        layout.world_animation_functions = {
            {TOWER, "tower"}, {WHIRLPOOL, "whirlpool"}, {WATER, "water"}, {DONE, "done"}};
        layout.world_animation_done = DONE;
        layout.world_animation_assets.tower = {LayoutNumber(RomFile::linear(63, TOWER_FRAMES)),
                                               LayoutNumber(800)};
        layout.world_animation_assets.whirlpool = {
            LayoutNumber(RomFile::linear(63, WHIRLPOOL_FRAMES)), LayoutNumber(256)};
        // Fifteen bytes, with addresses low byte first. Bank 2 and 0x4000 lead to GRAPHICS, and
        // the 0x4000 at byte 9 is PROGRAM, which carries no bank because programs are read from
        // bank 63.
        put(RECORD, {2, 0x00, 0x40, 1, 0x00, 0x41, 1, 0x00, 0x42, 0x00, 0x40, 0, 0, 0x00, 0x43});
        draw(96);
        put_words(RomFile::linear(63, PROGRAM), {0, DONE});
    }

    // Overwrites in place and never grows the dump, so the data has to fit behind at.
    void put(int at, const Bytes& data) { std::ranges::copy(data, bytes.begin() + at); }
    void put_words(int at, std::initializer_list<int> words) {
        for (const int word : words) {
            // The low byte goes first, and the cast drops the rest of the word: 0x4645 is stored
            // as 0x45, 0x46.
            put(at, {static_cast<std::uint8_t>(word), static_cast<std::uint8_t>(word >> 8)});
            at += 2;
        }
    }
    /// So many tiles full of ink.
    void draw(std::size_t tiles) { put(GRAPHICS, lz_encode(Bytes(tiles * 16, 0xFF))); }

    TilesetRead read() const { return read_tileset(RomFile::from_bytes(bytes), layout, 0); }

    // A command is two words, the parameter and then the function. The program is replaced by one
    // such command and the done command, which ends it. A failed read is only reported by
    // EXPECT_TRUE, since the ASSERT macros cannot be used in a function that returns a value.
    Record first_command(int parameter, int function) {
        put_words(RomFile::linear(63, PROGRAM), {parameter, function, 0, DONE});
        const TilesetRead tileset = read();
        EXPECT_TRUE(tileset.ok) << tileset.message;
        return as_record(list_of(tileset.row, "animation_commands").at(0));
    }
};

TEST(TilesetReader, TakesTheSecondRunOfTilesWholeOrNotAtAll) {
    struct Case {
        std::size_t tiles;
        int in_second_run;
    };
    // The first run takes 96 tiles and the second another 96, which land at tiles 128 to 223. With
    // 191 tiles the second run is one short, so even tile 128 stays blank; with 192 it is
    // complete.
    for (const Case& c : {Case{96, 0}, {191, 0}, {192, 3}}) {
        SCOPED_TRACE(c.tiles);
        TilesetDump dump;
        dump.draw(c.tiles);
        const TilesetRead tileset = dump.read();
        ASSERT_TRUE(tileset.ok) << tileset.message;
        // The tiles lie side by side in one strip, so tile * 8 is the first pixel of a tile in the
        // top row: 760 for tile 95.
        const auto shade = [&](std::size_t tile) { return tileset.pixels.pixels.at(tile * 8); };
        EXPECT_EQ(shade(95), 3);
        EXPECT_EQ(shade(96), 0); // letters lie between the runs
        EXPECT_EQ(shade(127), 0);
        EXPECT_EQ(shade(128), c.in_second_run);
        EXPECT_EQ(shade(223), c.in_second_run);
    }
}

TEST(TilesetReader, FindsWhatAProgramMoves) {
    struct Case {
        const char* what;
        int function, place, frames, tile, group;
    };
    constexpr int TOWERS = TilesetDump::TOWER_FRAMES, POOLS = TilesetDump::WHIRLPOOL_FRAMES;
    // A tile is (place - 0x9000) / 16, so 0x9140 gives 20 and 0x9FF0 gives 255. A group is the
    // distance from the start of the frames divided by 80 bytes for towers, ten groups in 800
    // bytes, or by 64 for whirlpools, four in 256. Either one becomes -1 by itself when it does
    // not divide evenly or is out of range.
    const Case cases[] = {
        {"the first floor of a tower", TOWER, 0x9000, TOWERS, 0, 0},
        {"the last one", TOWER, 0x9140, TOWERS + 9 * 80, 20, 9},
        {"behind the last one", TOWER, 0x9140, TOWERS + 800, 20, -1},
        {"before the first one", TOWER, 0x9140, TOWERS - 80, 20, -1},
        {"the middle of a group", TOWER, 0x9140, TOWERS + 40, 20, -1},
        {"a whirlpool's groups are smaller", WHIRLPOOL, 0x9320, POOLS + 3 * 64, 50, 3},
        {"no tile begins there", WHIRLPOOL, 0x9328, POOLS, -1, 0},
        {"the last tile of video memory", TOWER, 0x9FF0, TOWERS, 255, 0},
        {"behind it", TOWER, 0xA000, TOWERS, -1, 0},
        {"before the first tile", TOWER, 0x8FF0, TOWERS, -1, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        TilesetDump dump;
        // The command's parameter points at these two words, first the place in video memory, then
        // the frames.
        dump.put_words(RomFile::linear(63, TilesetDump::TARGET), {c.place, c.frames});
        const Record command = dump.first_command(TilesetDump::TARGET, c.function);
        EXPECT_EQ(int_of(command, "tile"), c.tile);
        EXPECT_EQ(int_of(command, "asset_index"), c.group);
    }
    // Water names its tile itself.
    const Record water = TilesetDump().first_command(0x9140, WATER);
    EXPECT_EQ(int_of(water, "tile"), 20);
    // The key is left out altogether here, unlike the -1 of a tower that matches no group.
    EXPECT_FALSE(has(water, "asset_index"));
}

TEST(WorldPalettes, PutTheMansionsInOrder) {
    constexpr int SETS = 0x1000, MANSION = 0x2000, YELLOW = 0x3000, COLOURS = 4;
    TilesetDump dump;
    dump.layout.world_palette_offset = SETS;
    dump.layout.special_map_palettes.assign(5, LayoutNumber(SETS));
    dump.layout.special_map_palettes.emplace_back(MANSION);
    dump.layout.mansion_palette_yellow = YELLOW;
    // Only the first colour of each palette is set, to the palette's own number, so the result
    // shows where each one came from. Palette 6 lies at 0x2000 + 6 * 8 = 0x2030.
    for (int palette = 0; palette < 9; ++palette) {
        dump.put_words(MANSION + palette * 2 * COLOURS, {palette});
    }
    dump.put_words(YELLOW, {99});
    const WorldTableRead read = read_world_palettes(RomFile::from_bytes(dump.bytes), dump.layout);
    ASSERT_TRUE(read.ok) << read.message;
    const List& palettes = as_list(read.rows);
    ASSERT_EQ(palettes.size(), 90u);
    std::vector<int> first_colours;
    // The mansion is the last special map and fills the last eight of the 90 palettes.
    for (std::size_t palette = 82; palette < 90; ++palette) {
        first_colours.push_back(as_small_int(as_list(palettes[palette]).at(0)));
    }
    // Slot 3 takes palette 6, slot 4 the yellow one marked 99, slot 6 palette 8 and slot 7 palette
    // 7. Palettes 3 and 4 of the mansion's table do not appear.
    EXPECT_EQ(first_colours, (std::vector{0, 1, 2, 6, 99, 5, 8, 7}));
}

} // namespace
} // namespace tavrel::Gen2Import
