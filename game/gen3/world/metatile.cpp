/*
 * Decodes the raw bytes of a tileset into blocks that a map can draw and test. Both lookups go
 * through entry_of, which finds a block's two records, and word_of, which joins their bytes into
 * numbers. The width of the attribute word, 2 or 4 bytes, then decides which bits behavior and
 * layer_type read.
 */
#include "game/gen3/world/metatile.h"

#include <algorithm>

#include "game/gen3/gen3_group.h"
#include "game/gen3/world/tileset.h"

namespace tavrel {

namespace {

constexpr int METATILE_BYTES = 16;

/// The definition and the attribute word of a metatile; empty where the tileset does not cover it.
struct Entry {
    ByteView definition, attributes;
};

Entry entry_of(const Gen3Tileset& tileset, int number) {
    // Widened to 64 bits, so that neither this subtraction nor the products below can overflow.
    const std::int64_t index = std::int64_t{number} - tileset.metatile_offset;
    const std::int64_t size = tileset.attribute_size;
    if (index < 0 || (size != 2 && size != 4)) {
        return {};
    }
    const std::int64_t count = std::max(0, tileset.metatile_count);
    // Numbers past the count go on in the tails, counted from their start: with offset 512 and
    // count 100, number 615 has index 103 and is place 3 of the tail.
    const bool tail = index >= count;
    const std::int64_t place = tail ? index - count : index;
    const ByteView definitions = tail ? tileset.metatile_tail : tileset.metatiles;
    const ByteView attributes = tail ? tileset.attribute_tail : tileset.attributes;
    // Both records must fit or neither is returned, so callers need to test only one of them.
    if (!fits(place * METATILE_BYTES, METATILE_BYTES, definitions.size()) ||
        !fits(place * size, size, attributes.size())) {
        return {};
    }
    return {
        definitions.subspan(static_cast<std::size_t>(place * METATILE_BYTES), METATILE_BYTES),
        attributes.subspan(static_cast<std::size_t>(place * size), static_cast<std::size_t>(size))};
}

std::int64_t word_of(ByteView bytes) {
    std::int64_t word = 0;
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        // The lowest byte comes first: 0x34, 0x12 gives 0x1234. Even a full four-byte word stays
        // positive in 64 bits, which leaves -1 free to mean "none".
        word |= std::int64_t{bytes[i]} << 8 * i;
    }
    return word;
}

} // namespace

int Gen3World::primary_tile_count(std::string_view game_id) {
    return gen3_group(game_id) == Gen3Group::HAWE ? 640 : 512;
}

std::int64_t Gen3World::metatile_attributes(const Gen3Tileset& tileset, int number) {
    const ByteView attributes = entry_of(tileset, number).attributes;
    return attributes.empty() ? -1 : word_of(attributes);
}

std::optional<Gen3Metatile> Gen3World::metatile(const Gen3Tileset& tileset, int number) {
    const Entry entry = entry_of(tileset, number);
    if (entry.definition.empty()) {
        return std::nullopt;
    }
    Gen3Metatile metatile;
    for (std::size_t i = 0; i < metatile.tiles.size(); ++i) {
        const std::int64_t word = word_of(entry.definition.subspan(2 * i, 2));
        // Tile in bits 0 to 9, flips in 10 and 11, palette in 12 to 15: 0x5C03 is tile 3 in
        // palette 5, flipped both ways.
        metatile.tiles[i] = {static_cast<int>(word & 0x3FF), static_cast<int>(word >> 12),
                             (word & 0x400) != 0, (word & 0x800) != 0};
    }
    const int size = static_cast<int>(entry.attributes.size());
    metatile.attributes = word_of(entry.attributes);
    metatile.behavior = behavior(metatile.attributes, size);
    metatile.layer_type = layer_type(metatile.attributes, size);
    return metatile;
}

int Gen3World::behavior(std::int64_t attributes, int attribute_size) {
    return static_cast<int>(attributes & (attribute_size == 4 ? 0x1FF : 0xFF));
}

int Gen3World::layer_type(std::int64_t attributes, int attribute_size) {
    // Bits 29 and 30 of a wide word, the top four bits of a narrow one: 0x20000000 and 0x1000 both
    // give 1.
    return static_cast<int>(attribute_size == 4 ? attributes >> 29 & 3 : attributes >> 12 & 15);
}

} // namespace tavrel
