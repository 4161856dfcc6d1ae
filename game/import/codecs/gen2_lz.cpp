/*
 * Expands a block by reading commands that either bring their own bytes or copy from output
 * written earlier in the same block. decompress() splits each command's head, checks its input and
 * its source, then leaves the writing to helpers that work in whole steps and may run past the
 * stated length. The margins around the buffer are what lets those helpers go without bounds
 * checks. The buffer belongs to the object and is used again for each block, so two calls must not
 * share one object at the same time; the caller gets a copy.
 */
#include "game/import/codecs/gen2_lz.h"

#include <array>
#include <cstring>

namespace tavrel {

namespace {

constexpr int LONG_OFFSET_MASK = 0x80;

/// Everything is written in steps of this size, since a loop over a few bytes costs more than they
/// do. The surplus is overwritten by the next command.
constexpr int STEP = 16;

/// Room in front of the output for steps that read backwards, and behind it for surplus.
constexpr int MARGIN = 2 * STEP;

using Step = std::array<std::uint8_t, STEP>;

// Mirrors the bits within each of the eight bytes by swapping halves, then pairs, then neighbours:
// 0x01 becomes 0x10, 0x40 and at last 0x80. A single byte passed in comes back in the low byte.
constexpr std::uint64_t flip_bits(std::uint64_t bytes) {
    bytes = (bytes & 0x0F0F0F0F0F0F0F0F) << 4 | (bytes >> 4 & 0x0F0F0F0F0F0F0F0F);
    bytes = (bytes & 0x3333333333333333) << 2 | (bytes >> 2 & 0x3333333333333333);
    return (bytes & 0x5555555555555555) << 1 | (bytes >> 1 & 0x5555555555555555);
}

constexpr std::uint64_t reverse_bytes(std::uint64_t bytes) {
    bytes = (bytes & 0x00FF00FF00FF00FF) << 8 | (bytes >> 8 & 0x00FF00FF00FF00FF);
    bytes = (bytes & 0x0000FFFF0000FFFF) << 16 | (bytes >> 16 & 0x0000FFFF0000FFFF);
    return bytes << 32 | bytes >> 32;
}

// The pattern has an even size, so every step starts on `even` again and the two values never lose
// their turn.
inline void fill(std::uint8_t* to, int even, int odd, int length) {
    Step pattern;
    for (int i = 0; i < STEP; i += 2) {
        pattern[static_cast<std::size_t>(i)] = static_cast<std::uint8_t>(even);
        pattern[static_cast<std::size_t>(i) + 1] = static_cast<std::uint8_t>(odd);
    }
    int i = 0;
    do { // most commands are short: two steps without a question
        std::memcpy(to + i, pattern.data(), STEP);
        std::memcpy(to + i + STEP, pattern.data(), STEP);
        i += 2 * STEP;
    } while (i < length);
}

inline void copy(std::uint8_t* to, const std::uint8_t* from, int length) {
    int i = 0;
    do {
        std::memcpy(to + i, from + i, STEP);
        std::memcpy(to + i + STEP, from + i + STEP, STEP);
        i += 2 * STEP;
    } while (i < length);
}

/// Copies forward, byte after byte: what was just written may be read again.
inline void copy_forward(std::uint8_t* to, const std::uint8_t* from, int length) {
    const int distance = static_cast<int>(to - from);
    if (distance >= STEP) {
        copy(to, from, length);
        return;
    }
    for (int i = 0; i < STEP; ++i) {
        to[i] = from[i];
    }
    if (length > STEP) { // the bytes repeat, so those of an earlier round will do
        // Enough whole rounds to reach at least one step back: at distance 3 these are 6 rounds or
        // 18 bytes. The source is then far enough behind for full steps, yet still at the same
        // point of the repeating pattern.
        const int rounds = (STEP + distance - 1) / distance;
        copy(to + STEP, to + STEP - rounds * distance, length - STEP);
    }
}

/// Copies words of eight bytes, two without a question, and changes each on the way. The next word
/// to read lies `stride` bytes on.
template <typename Change>
inline void copy_words(std::uint8_t* to, const std::uint8_t* from, int stride, int length,
                       Change change) {
    constexpr int WORD = 8;
    const auto copy_word = [&] {
        std::uint64_t word;
        std::memcpy(&word, from, WORD);
        word = change(word);
        std::memcpy(to, &word, WORD);
        from += stride;
        to += WORD;
    };
    for (int i = 0; i < length; i += 2 * WORD) {
        copy_word();
        copy_word();
    }
}

inline void copy_flipped(std::uint8_t* to, const std::uint8_t* from, int length) {
    if (to - from >= 8) {
        copy_words(to, from, 8, length, flip_bits);
        return;
    }
    // Closer than a word, the loop must read bytes it has just written: at distance 1 the output
    // swings between a byte and its mirror image.
    for (int i = 0; i < length; ++i) {
        to[i] = static_cast<std::uint8_t>(flip_bits(from[i]));
    }
}

inline void copy_backwards(std::uint8_t* to, const std::uint8_t* from, int length) {
    // The word that ends at `from` is turned round, so from[0] is written first and from[-7] last.
    // With source 0 this reads up to 15 bytes before the output, which the front margin takes in.
    copy_words(to, from - 7, -8, length, reverse_bytes);
}

} // namespace

// A command may begin when MAX_OUTPUT bytes are already there, so a whole long command and its
// surplus must fit behind them.
Gen2Lz::Gen2Lz()
    : output_(std::make_unique<std::uint8_t[]>(MARGIN + MAX_OUTPUT + MAX_LENGTH + MARGIN)) {}

Bytes Gen2Lz::decompress(ByteView data, std::int64_t offset) {
    // Holds for every early return; only the terminator clears it.
    failed_ = true;
    consumed_ = 0;
    if (!fits(offset, 1, data.size())) {
        return {};
    }
    const std::uint8_t* const start = data.data() + offset;
    const std::uint8_t* const end = data.data() + data.size();
    const std::uint8_t* in = start;
    std::uint8_t* const output = output_.get() + MARGIN;
    int size = 0;

    while (in < end) {
        const int command = *in++;
        // Must come before the head is split, or 0xFF would pass for a long command.
        if (command == TERMINATOR) {
            failed_ = false;
            consumed_ = static_cast<int>(in - start);
            return Bytes(output, output + size);
        }
        int op = command >> 5;
        int length = (command & 0x1F) + 1;
        if (op == LONG) {
            if (in == end) {
                return {};
            }
            // The bytes 0xE4 0x2C give op 1, ITERATE, and the length 0x2C + 1 = 45.
            op = command >> 2 & 7;
            length = ((command & 3) << 8 | *in++) + 1;
        }
        std::uint8_t* const out = output + size;
        const auto left = end - in;

        if (op < REPEAT) {
            // For ITERATE and ALTERNATE the op number is also the count of bytes they read, 1 and
            // 2.
            if (left < (op == LITERAL ? length : op == ZERO ? 0 : op)) {
                return {};
            }
            switch (op) {
                case LITERAL:
                    // copy() reads in rounds of 32 bytes, so near the end of the data the exact
                    // length is taken instead.
                    if (left >= length + MARGIN) {
                        copy(out, in, length);
                    } else {
                        std::memcpy(out, in, static_cast<std::size_t>(length));
                    }
                    in += length;
                    break;
                case ITERATE:
                    fill(out, in[0], in[0], length);
                    in += 1;
                    break;
                case ALTERNATE:
                    fill(out, in[0], in[1], length);
                    in += 2;
                    break;
                default:
                    fill(out, 0, 0, length);
            }
        } else {
            if (left < 1) {
                return {};
            }
            int source = *in++;
            if (source & LONG_OFFSET_MASK) {
                // 0x80 is the byte written last, 0xFF the one 128 back.
                source = size - (source & ~LONG_OFFSET_MASK) - 1;
            } else if (in == end) {
                return {};
            } else {
                source = source << 8 | *in++;
            }
            // A copy may run on into its own output but has to begin in what is written, so none
            // can open a block. A reversed one must not pass the first byte.
            if (source < 0 || source >= size || (op == REVERSED && source < length - 1)) {
                return {};
            }
            const std::uint8_t* const from = output + source;
            if (op == FLIPPED) {
                copy_flipped(out, from, length);
            } else if (op == REVERSED) {
                copy_backwards(out, from, length);
            } else { // also a long command that names LONG again
                copy_forward(out, from, length);
            }
        }
        size += length;
        if (size > MAX_OUTPUT) {
            return {};
        }
    }
    return {};
}

} // namespace tavrel
