// Codecs against plain copying of what they produce, so that the figures mean the same everywhere.

#include <benchmark/benchmark.h>

#include <algorithm>

#include "bench/compare.h"
#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/core/random.h"
#include "game/gen2/importer/screens/section_reader.h"
#include "game/gen2/layout/creatures/creature_offsets.h"
#include "game/gen2/layout/layouts.h"
#include "game/gen2/layout/screens/cutscenes.h"
#include "game/import/codecs/gen1_sprite_codec.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {
namespace {

/// A picture with outlines, flat areas and some shading, as creatures are drawn.
PixelBuffer drawing(int columns, int rows) {
    // The fixed seed gives the same drawing in every run, without which the figures could not be
    // compared.
    Random random(7);
    PixelBuffer picture(columns * 8, rows * 8);
    // The number of blobs grows with the area: 7 by 7 tiles get 24, and 32 by 32 get 512. Later
    // ones cover earlier ones.
    for (int blob = columns * rows / 2; blob > 0; --blob) {
        const int x = random.between(0, picture.width), y = random.between(0, picture.height);
        const int radius = random.between(3, 12), shade = random.between(0, 2);
        for (int dy = -radius; dy <= radius; ++dy) {
            for (int dx = -radius; dx <= radius; ++dx) {
                const int square = dx * dx + dy * dy;
                if (square <= radius * radius) {
                    // The outline is the outermost ring: with a radius of 5, squares of 17 to 25
                    // belong to it, and 16 and less to the inside.
                    const bool edge = square > (radius - 1) * (radius - 1);
                    // Right of the middle, every second pixel is one shade further on, like a
                    // chessboard.
                    const bool shaded = dx > 2 && (dx + dy) % 2 == 0;
                    // Circles may reach over the picture's borders, so `set` has to put up with
                    // places outside.
                    picture.set(x + dx, y + dy,
                                static_cast<std::uint8_t>(edge     ? 3
                                                          : shaded ? shade + 1
                                                                   : shade));
                }
            }
        }
    }
    return picture;
}

/// A compressed block, with something behind it as in a dump.
struct Block {
    // The order matters: members are initialised as they are declared, so `packed` is encoded from
    // the bytes before `expanded` takes them away.
    Bytes packed, expanded;

    explicit Block(Bytes bytes) : packed(lz_encode(bytes)), expanded(std::move(bytes)) {
        // The decoder has to find the end of the block by itself, as the data goes on behind it.
        packed.resize(packed.size() + 64);
    }
};

/// The cartridge's creatures from both sides, without those that look alike.
std::vector<Block> creatures(const RomFile& rom, const Gen2Layout::LayoutProfile& layout) {
    std::vector<Block> blocks;
    Gen2Lz codec;
    for (int species = 1; species <= Gen2Layout::SPECIES_COUNT; ++species) {
        for (const bool back : {false, true}) {
            // The bank in the pointer table is not used as it stands: fix_pic_bank turns it into
            // the one that the offset is reckoned from.
            const BankedAddress at =
                rom.far_pointer(Gen2Layout::pic_pointer_offset(layout, species, back));
            Bytes tiles = codec.decompress(
                rom.bytes(),
                RomFile::linear(Gen2Layout::fix_pic_bank(layout, at.bank), at.address));
            // Leaves out what could not be expanded and any picture equal to one already
            // collected, so a species whose two sides are equal gives one block.
            if (!codec.failed() && std::ranges::count(blocks, tiles, &Block::expanded) == 0) {
                // Block packs the tiles anew with lz_encode. What is timed later is that encoding,
                // not the bytes that lie in the dump.
                blocks.emplace_back(std::move(tiles));
            }
        }
    }
    return blocks;
}

/// The sheets and maps of its opening movie.
std::vector<Block> movie(const RomFile& rom, const Gen2Layout::LayoutProfile& layout) {
    std::vector<Block> blocks;
    for (const auto& [name, bytes] :
         Gen2Import::read_section(rom, layout.intro_movie.section, Gen2Layout::INTRO_SECTION)) {
        blocks.emplace_back(bytes);
    }
    return blocks;
}

using BlocksOf = std::vector<Block>(const RomFile&, const Gen2Layout::LayoutProfile&);

/// An import expands each block once, so all take turns here and none comes twice: the processor
/// soon knows the commands of a single one by heart.
void lz(benchmark::State& state, BlocksOf* blocks_of) {
    Gen2Kit kit("quenloe");
    // Each topic writes its part into the kit, so all have to be done before the dump is composed.
    for (const Gen2Topic& topic : gen2_topics()) {
        topic.write(kit);
    }
    const RomFile rom = RomFile::from_bytes(kit.compose().dump, kit.id());
    const std::vector<Block> blocks = blocks_of(rom, kit.layout);
    state.counters["blocks"] = static_cast<double>(blocks.size());
    Gen2Lz codec;
    // One run goes through all blocks once, and 64 such rounds make a measurement. Expanding them
    // may take 13 times as long as copying the expanded bytes.
    compare(
        state, 13, 64,
        [&] {
            for (const Block& block : blocks) {
                benchmark::DoNotOptimize(codec.decompress(block.packed, 0));
            }
        },
        [&] {
            for (const Block& block : blocks) {
                benchmark::DoNotOptimize(Bytes(block.expanded));
            }
        });
}
BENCHMARK_CAPTURE(lz, creatures, creatures);
BENCHMARK_CAPTURE(lz, movie, movie);

void gen1_picture(benchmark::State& state) {
    const Bytes tiles = VellTiles::encode_tiles(drawing(7, 7), VellTiles::TileOrder::COLUMNS);
    // Packed once, before the timing: 7 by 7 tiles, or 56 by 56 pixels. The yardstick copies the
    // tiles as they were before packing.
    const Bytes picture = encode_pic(tiles, 7, 7);
    Gen1SpriteCodec codec;
    compare(
        state, 1000, 64, [&] { benchmark::DoNotOptimize(codec.decompress(picture, 0)); },
        [&] { benchmark::DoNotOptimize(Bytes(tiles)); });
}
BENCHMARK(gen1_picture);

void tiles(benchmark::State& state) {
    const PixelBuffer picture = drawing(32, 32);
    const Bytes data = VellTiles::encode_tiles(picture, VellTiles::TileOrder::COLUMNS);
    // The size is handed over with the data, here 32 by 32 tiles or 65,536 pixels, and the
    // yardstick copies a picture of the same size.
    compare(
        state, 18, 64, [&] { benchmark::DoNotOptimize(VellTiles::decode_pic(data, 32, 32)); },
        [&] { benchmark::DoNotOptimize(PixelBuffer(picture)); });
}
BENCHMARK(tiles);

} // namespace
} // namespace tavrel
