#include "game/gen3/codecs/vka_lz.h"

namespace tavrel::VkaLz {

namespace {

constexpr int HEADER_BYTES = 4, SHORTEST_COPY = 3;

} // namespace

Bytes decompress(ByteView data, std::int64_t offset, std::size_t limit) {
    if (!fits(offset, HEADER_BYTES, data.size())) {
        return {};
    }
    ByteView input = data.subspan(static_cast<std::size_t>(offset));
    const std::size_t size = input[1] | std::size_t{input[2]} << 8 | std::size_t{input[3]} << 16;
    if (input[0] != TYPE || size == 0 || size > limit) {
        return {};
    }
    input = input.subspan(HEADER_BYTES);
    Bytes output;
    output.reserve(size + SHORTEST_COPY + 15);
    while (output.size() < size) {
        if (input.empty()) {
            return {};
        }
        const unsigned flags = input[0];
        input = input.subspan(1);
        for (unsigned bit = 0x80; bit != 0 && output.size() < size; bit >>= 1) {
            const bool is_copy = (flags & bit) != 0;
            if (input.size() < (is_copy ? 2U : 1U)) {
                return {};
            }
            if (!is_copy) {
                output.push_back(input[0]);
                input = input.subspan(1);
                continue;
            }
            const std::size_t length = (input[0] >> 4) + SHORTEST_COPY;
            const std::size_t distance = ((input[0] & 0x0FU) << 8 | input[1]) + 1;
            input = input.subspan(2);
            if (distance > output.size() || output.size() + length > limit) {
                return {};
            }
            for (std::size_t i = 0; i < length; ++i) {
                output.push_back(output[output.size() - distance]);
            }
        }
    }
    return output;
}

} // namespace tavrel::VkaLz
