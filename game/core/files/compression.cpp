#include "game/core/files/compression.h"

#include <zstd.h>

#include <memory>

namespace tavrel {

Bytes compress(ByteView bytes, int level) {
    // Making the tables anew costs more than a small frame, and an import writes hundreds of them.
    thread_local const std::unique_ptr<ZSTD_CCtx, std::size_t (*)(ZSTD_CCtx*)> context(
        ZSTD_createCCtx(), ZSTD_freeCCtx);
    // Most of the room stays untouched: filling it with zeros would take longer than a picture.
    const std::size_t room = ZSTD_compressBound(bytes.size());
    const auto frame = std::make_unique_for_overwrite<std::uint8_t[]>(room);
    const std::size_t size =
        ZSTD_compressCCtx(context.get(), frame.get(), room, bytes.data(), bytes.size(), level);
    return ZSTD_isError(size) ? Bytes() : Bytes(frame.get(), frame.get() + size);
}

std::optional<Bytes> decompress(ByteView frame, std::size_t limit) {
    const unsigned long long told = ZSTD_getFrameContentSize(frame.data(), frame.size());
    if (told == ZSTD_CONTENTSIZE_ERROR || (told != ZSTD_CONTENTSIZE_UNKNOWN && told > limit)) {
        return std::nullopt;
    }
    // A frame may lie about its size, so memory grows with what really comes out.
    const std::unique_ptr<ZSTD_DCtx, std::size_t (*)(ZSTD_DCtx*)> context(ZSTD_createDCtx(),
                                                                          ZSTD_freeDCtx);
    constexpr std::size_t STEP = std::size_t{1} << 20;
    const std::size_t first = told == ZSTD_CONTENTSIZE_UNKNOWN ? STEP : told;
    Bytes bytes(std::min(first, std::max(frame.size() * 64, STEP)) + 1);
    ZSTD_inBuffer in{frame.data(), frame.size(), 0};
    ZSTD_outBuffer out{bytes.data(), bytes.size(), 0};
    for (;;) {
        const std::size_t left = ZSTD_decompressStream(context.get(), &out, &in);
        if (ZSTD_isError(left) || out.pos > limit) {
            return std::nullopt;
        }
        if (left == 0) {
            bytes.resize(out.pos);
            return bytes;
        }
        if (out.pos < out.size) {
            return std::nullopt; // the frame ends before its content does
        }
        bytes.resize(std::min(bytes.size() * 2, limit + 1));
        out.dst = bytes.data();
        out.size = bytes.size();
    }
}

bool decompress_into(std::span<std::uint8_t> room, ByteView frame) {
    return ZSTD_decompress(room.data(), room.size(), frame.data(), frame.size()) == room.size();
}

} // namespace tavrel
