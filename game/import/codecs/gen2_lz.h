#pragma once

#include <cstdint>
#include <memory>

#include "game/core/bytes.h"

namespace tavrel {

/// Expands the compressed blocks in which second-generation cartridges keep most of their graphics.
///
/// A block is a row of commands, closed by 0xFF. Make one object and use it for many blocks:
///
///     const Bytes tiles = lz.decompress(rom.bytes(), offset);
///     if (!lz.failed()) { next = offset + lz.consumed(); }
class Gen2Lz {
public:
    /// What a command does; numbered as it is stored.
    enum Op { LITERAL, ITERATE, ALTERNATE, ZERO, REPEAT, FLIPPED, REVERSED, LONG };

    static constexpr int TERMINATOR = 0xFF;
    static constexpr int MAX_SHORT_LENGTH = 32;
    static constexpr int MAX_LENGTH = 1024;  ///< of one long command
    static constexpr int MAX_OUTPUT = 16384; ///< a block that grows beyond it is broken

    Gen2Lz();

    /// The block that starts at the offset; empty if it is broken anywhere.
    Bytes decompress(ByteView data, std::int64_t offset);

    bool failed() const { return failed_; }

    /// Bytes that the last block took, with its closing one; 0 after a failure.
    int consumed() const { return consumed_; }

private:
    std::unique_ptr<std::uint8_t[]> output_;
    bool failed_ = false;
    int consumed_ = 0;
};

/// A block that expands to these bytes: at most Gen2Lz::MAX_OUTPUT of them, or it cannot be read
/// again.
Bytes lz_encode(ByteView bytes);

} // namespace tavrel
