/*
 * Expands a stream of single bytes and of copies from what is already written, with a flag byte
 * ahead of up to eight such units. The declared size is checked against the limit before the
 * output is allocated, and each unit against the input that is left. A failure gives an empty
 * result, never a partial one.
 */
#include "game/gen3/codecs/vka_lz.h"

#include <algorithm>
#include <cstring>

namespace tavrel::VkaLz {

namespace {

constexpr int HEADER_BYTES = 4, UNITS = 8;
constexpr std::size_t SHORTEST_COPY = 3, LONGEST_COPY = SHORTEST_COPY + 15;

} // namespace

Bytes decompress(ByteView data, std::int64_t offset, std::size_t limit) {
    if (!fits(offset, HEADER_BYTES, data.size())) {
        return {};
    }
    const std::uint8_t* input = data.data() + offset;
    const std::uint8_t* const input_end = data.data() + data.size();
    const std::size_t size = input[1] | std::size_t{input[2]} << 8 | std::size_t{input[3]} << 16;
    if (input[0] != TYPE || size == 0 || size > limit) {
        return {};
    }
    input += HEADER_BYTES;
    Bytes output(size + 2 * LONGEST_COPY); // for the last copy, which may go beyond the size
    std::uint8_t* const start = output.data();
    std::size_t done = 0;
    while (done < size) {
        if (input == input_end) {
            return {};
        }
        const unsigned flags = *input++;
        // Takes eight plain bytes at once, but only if that many are both wanted and present;
        // otherwise the loop below goes byte by byte.
        if (flags == 0 && size - done >= UNITS && input_end - input >= UNITS) {
            std::copy_n(input, UNITS, start + done);
            input += UNITS;
            done += UNITS;
            continue;
        }
        for (unsigned bit = 0x80; bit != 0 && done < size; bit >>= 1) {
            const bool is_copy = (flags & bit) != 0;
            if (input_end - input < (is_copy ? 2 : 1)) {
                return {};
            }
            if (!is_copy) {
                start[done++] = *input++;
                continue;
            }
            // The bytes 20 03 mean a length of 2 + 3 = 5 and a distance of 3 + 1 = 4.
            const std::size_t length = (input[0] >> 4) + SHORTEST_COPY;
            const std::size_t distance = ((input[0] & 0x0FU) << 8 | input[1]) + 1;
            input += 2;
            // A copy cannot reach back before the first byte. The limit applies to the whole copy,
            // so a stream that declares an allowed size can still fail on its last one.
            if (distance > done || done + length > limit) {
                return {};
            }
            std::uint8_t* const to = start + done;
            const std::uint8_t* const from = to - distance;
            // From 18 bytes apart, source and target cannot overlap. What is written beyond the
            // length is overwritten by later units or dropped by resize().
            if (distance >= LONGEST_COPY) {
                std::memcpy(to, from, LONGEST_COPY); // there is room for more than asked
            } else if (distance == 1) {
                std::memset(to, *from, LONGEST_COPY);
            } else {
                // What is copied may itself have just been copied.
                for (std::size_t i = 0; i < length; ++i) {
                    to[i] = from[i];
                }
            }
            done += length;
        }
    }
    output.resize(done);
    return output;
}

} // namespace tavrel::VkaLz
