#include "game/core/files/compression.h"

#include <zstd.h>

#include <memory>

namespace tavrel {

Bytes compress(ByteView bytes, int level) {
    // Making the tables anew costs more than a small frame, and an import writes hundreds of them.
    thread_local const std::unique_ptr<ZSTD_CCtx, std::size_t (*)(ZSTD_CCtx*)> context(
        ZSTD_createCCtx(), ZSTD_freeCCtx);
    Bytes frame(ZSTD_compressBound(bytes.size()));
    const std::size_t size = ZSTD_compressCCtx(context.get(), frame.data(), frame.size(),
                                               bytes.data(), bytes.size(), level);
    frame.resize(ZSTD_isError(size) ? 0 : size);
    return frame;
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

} // namespace tavrel
