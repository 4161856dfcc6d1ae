#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>

namespace tavrel {

/// A block of the third generation's maps: two layers of two by two tiles.
struct Gen3Metatile {
    struct Tile {
        int tile = 0, palette = 0;
        bool flip_x = false, flip_y = false;
        bool operator==(const Tile&) const = default;
    };
    std::array<Tile, 8> tiles;   ///< the lower layer, then the upper one
    std::int64_t attributes = 0; ///< the raw word
    int behavior = 0, layer_type = 0;
};

struct Gen3Tileset;

namespace Gen3World {

/// The metatile number at which a map's secondary tileset begins; tiles split there too.
int primary_tile_count(std::string_view game_id);

/// Nothing for a number that the tileset does not cover.
std::optional<Gen3Metatile> metatile(const Gen3Tileset& tileset, int number);

/// The raw attribute word, or -1.
std::int64_t metatile_attributes(const Gen3Tileset& tileset, int number);

/// What an attribute word of so many bytes says.
int behavior(std::int64_t attributes, int attribute_size);
int layer_type(std::int64_t attributes, int attribute_size);

} // namespace Gen3World

} // namespace tavrel
