#pragma once

#include <vector>

#include "cartridge_kit/kit_cartridge.h"
#include "game/core/picture.h"

namespace tavrel {

/// The tiles of a screen by their numbers. Put in what must have a number of its own, then lay
/// whole pictures: what comes back is the map that shows them, and equal tiles share a number.
///
///     TileBook tiles(112);
///     tiles.put(16, bird);
///     const Bytes map = tiles.lay(kit, "diploma", page);
class TileBook {
public:
    explicit TileBook(int tiles) : tiles_(static_cast<std::size_t>(tiles)) {}

    /// A picture's tiles from a number on, row by row. Blocks of a sheet that is so many tiles wide
    /// go on below themselves.
    void put(int number, const PixelBuffer& picture, int sheet_columns = 0);

    /// The numbers for a picture, row by row. The cartridge fails if no room is left.
    Bytes lay(KitCartridge& kit, const PixelBuffer& picture);

    /// The same for two pictures that take turns: their numbers differ by one bit, except where
    /// both show tile 0.
    Bytes lay(KitCartridge& kit, const PixelBuffer& picture, const PixelBuffer& other, int bit);

    /// All tiles as the cartridge stores them.
    Bytes bytes(int bits = 2) const;

private:
    bool is_free(std::size_t number) const {
        return number < tiles_.size() && tiles_[number].pixels.empty();
    }

    std::vector<PixelBuffer> tiles_; ///< without pixels where a number is free
};

/// A part of a picture.
PixelBuffer cut(const PixelBuffer& picture, Rect part);

} // namespace tavrel
