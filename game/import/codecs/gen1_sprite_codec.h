#pragma once

#include <cstdint>

#include "game/core/bytes.h"

namespace tavrel {

/// Expands the pictures of first-generation cartridges into tiles, column by column, as
/// VellTiles::decode_pic() takes them.
///
/// A picture is two bit planes, each packed in runs and stored as differences along its rows. Make
/// one object and use it for many pictures.
class Gen1SpriteCodec {
public:
    static constexpr int MAX_TILES = 7; ///< a side
    static constexpr int MAX_RUN_BITS = 16;

    /// How the planes were changed before they were packed; numbered by the bits that say so.
    enum Mode { MODE_DELTA, MODE_XOR, MODE_DELTA_XOR };

    /// The tiles of the picture at the offset; empty if it is broken. `flipped` mirrors every tile
    /// on its place: to mirror the whole picture, draw its tile columns in reverse order too.
    Bytes decompress(ByteView data, std::int64_t offset, bool flipped = false);

    bool failed() const { return failed_; }

    /// Size in tiles as the picture states it.
    int columns() const { return columns_; }
    int rows() const { return rows_; }

    /// Bytes that the last sound picture took, to the last one of which any bit was read.
    int consumed() const { return consumed_; }

private:
    bool failed_ = false;
    int columns_ = 0, rows_ = 0, consumed_ = 0;
};

/// The shortest picture that expands to these tiles: `columns` times `rows` of them in column
/// order, each side 1 to Gen1SpriteCodec::MAX_TILES, or the picture is empty.
Bytes encode_pic(ByteView tiles, int columns, int rows);

} // namespace tavrel
