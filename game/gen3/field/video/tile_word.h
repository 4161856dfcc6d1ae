#pragma once

#include "game/gen3/world/metatile.h"

namespace tavrel {

/// A place in a map of tiles as the handheld writes it: the tile, how it is mirrored, its colours.
struct Gen3TileWord {
    int word = 0;

    static constexpr Gen3TileWord of(const Gen3Metatile::Tile& tile) {
        return {tile.tile | (tile.flip_x ? 1 << 10 : 0) | (tile.flip_y ? 1 << 11 : 0) |
                tile.palette << 12};
    }
    constexpr int tile() const { return word & 1023; }
    constexpr bool h_flip() const { return (word & 1 << 10) != 0; }
    constexpr bool v_flip() const { return (word & 1 << 11) != 0; }
    constexpr int palette() const { return word >> 12; }
};

} // namespace tavrel
