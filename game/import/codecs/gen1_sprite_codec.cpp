/*
 * Unpacks and packs pictures of two bit planes, each stored as runs of zero pairs in turn with
 * runs of other pairs. Reading goes from BitReader through read_plane() into a Plane; then the row
 * differences are summed and, depending on the mode, one plane is combined with the other.
 * encode_pic() takes these steps backwards through BitWriter. Both sides must agree on the order
 * of pairs, the run lengths and the mode bits.
 */
#include "game/import/codecs/gen1_sprite_codec.h"

#include <array>

namespace tavrel {

namespace {

constexpr int PASSES = 4; ///< stripes of two pixels in a tile column
// A tile has eight rows, and a plane has one byte for each of them.
constexpr std::size_t MAX_PLANE = Gen1SpriteCodec::MAX_TILES * Gen1SpriteCodec::MAX_TILES * 8;

constexpr bool is_size(int tiles) {
    return tiles >= 1 && tiles <= Gen1SpriteCodec::MAX_TILES;
}

/// The bits of one colour bit for all pixels. Byte `column * height + y` holds eight pixels.
struct Plane {
    // Must start as zeros: read_plane() skips zero pairs and only sets bits in the others.
    std::array<std::uint8_t, MAX_PLANE> bytes{};
    int columns = 0, height = 0;

    int size() const { return columns * height; }
    int pairs() const { return size() * PASSES; }

    std::uint8_t& at(int column, int y) {
        return bytes[static_cast<std::size_t>(column * height + y)];
    }

    /// The place of a pair: down the first stripe of the first column, then its second stripe...
    std::uint8_t& byte_of_pair(int pair) {
        const int stripe = pair / height;
        return at(stripe / PASSES, pair % height);
    }
    int shift_of_pair(int pair) const { return 6 - 2 * (pair / height % PASSES); }

    int pair(int number) { return byte_of_pair(number) >> shift_of_pair(number) & 3; }

    /// Pairs from this one to the end of its stripe lie in one byte after the other.
    int pairs_in_stripe(int from) const { return height - from % height; }

    /// Turns differences along each row back into pixels. Rows run through all tile columns.
    void sum_rows() {
        for (int y = 0; y < height; ++y) {
            int last = 0;
            for (int column = 0; column < columns; ++column) {
                int pixels = at(column, y);
                // After the three shifts each bit is the XOR of itself and all bits to its left:
                // 0x40 becomes 0x7F.
                pixels ^= pixels >> 1;
                pixels ^= pixels >> 2;
                pixels ^= pixels >> 4;
                // The last pixel of the column to the left carries on into this one: if it was
                // set, all eight pixels turn over.
                pixels ^= last ? 0xFF : 0;
                at(column, y) = static_cast<std::uint8_t>(pixels);
                last = pixels & 1;
            }
        }
    }

    /// The opposite of sum_rows().
    void subtract_rows() {
        for (int y = 0; y < height; ++y) {
            int last = 0;
            for (int column = 0; column < columns; ++column) {
                const int pixels = at(column, y);
                // Each pixel is compared with its left neighbour, across the column border too:
                // 0x7F after a clear pixel becomes 0x40. The old pixels are kept in a variable,
                // since the next column needs their last bit.
                at(column, y) = static_cast<std::uint8_t>(pixels ^ (pixels >> 1 | last << 7));
                last = pixels & 1;
            }
        }
    }

    // Both planes must have the same size. XOR undoes itself, so decoding and encoding share this.
    void combine(const Plane& other) {
        for (int i = 0; i < size(); ++i) {
            bytes[static_cast<std::size_t>(i)] ^= other.bytes[static_cast<std::size_t>(i)];
        }
    }
};

// Reads bits from the highest of each byte down. Once broken it stays so, which lets callers read
// on and ask at the end.
class BitReader {
public:
    BitReader(ByteView data, std::size_t offset) : data_(data), byte_(offset) {}

    int bit() {
        if (byte_ >= data_.size()) {
            // The zeros given past the end also stop the loops of the callers, since a zero closes
            // a length prefix and a zero pair closes a run.
            broken_ = true;
            return 0;
        }
        const int bit = data_[byte_] >> (7 - used_) & 1;
        if (++used_ == 8) {
            used_ = 0;
            ++byte_;
        }
        return bit;
    }
    int bits(int count) {
        int value = 0;
        while (count-- > 0) {
            value = value << 1 | bit();
        }
        return value;
    }
    int two_bits() {
        // The short way below needs both bits in one byte; a pair that starts at the last bit of a
        // byte is read bit by bit.
        if (used_ > 6 || byte_ >= data_.size()) {
            return bits(2);
        }
        const int value = data_[byte_] >> (6 - used_) & 3;
        used_ = (used_ + 2) % 8;
        byte_ += used_ == 0;
        return value;
    }
    void fail() { broken_ = true; }
    bool broken() const { return broken_; }

    /// Just past the last byte of which a bit was read.
    std::size_t end() const { return byte_ + (used_ > 0 ? 1 : 0); }

private:
    ByteView data_;
    std::size_t byte_;
    int used_ = 0;
    bool broken_ = false;
};

// Ones closed by a zero tell how many bits follow, and each width starts where the one before
// ended: "00" is 1, "01" is 2, "1000" is 3 and "1011" is 6.
int read_run_length(BitReader& in) {
    int bits = 1;
    while (in.bit()) {
        // Bounds the shifts below when the data is broken and has ones without end.
        if (++bits > Gen1SpriteCodec::MAX_RUN_BITS) {
            in.fail();
            return 0;
        }
    }
    return in.bits(bits) + (1 << bits) - 1;
}

void read_plane(BitReader& in, Plane& plane) {
    // The first bit tells the kind of the first run; after that the two kinds take turns.
    bool zeros = in.bit() == 0;
    for (int pair = 0; pair < plane.pairs() && !in.broken(); zeros = !zeros) {
        if (zeros) {
            pair += read_run_length(in);
            continue;
        }
        // The zero pair that ends a run is not a pixel pair, so the place does not move for it. A
        // run that fills the plane ends without one.
        for (int value = 1; value != 0 && pair < plane.pairs();) {
            // Within a stripe the shift is the same and the bytes are neighbours, so the place is
            // worked out once per stripe and not for each pair.
            std::uint8_t* byte = &plane.byte_of_pair(pair);
            const int shift = plane.shift_of_pair(pair), end = pair + plane.pairs_in_stripe(pair);
            while (pair < end && (value = in.two_bits()) != 0) {
                *byte++ |= static_cast<std::uint8_t>(value << shift);
                ++pair;
            }
        }
    }
}

class BitWriter {
public:
    void bits(unsigned value, int count) {
        while (count-- > 0) {
            // A byte is added only when a bit needs it, so size() has no empty byte at the end.
            if (used_ == 0) {
                bytes_.push_back(0);
            }
            bytes_.back() |= static_cast<std::uint8_t>((value >> count & 1) << (7 - used_));
            used_ = (used_ + 1) % 8;
        }
    }
    Bytes take() { return std::move(bytes_); }
    std::size_t size() const { return bytes_.size(); }

private:
    Bytes bytes_;
    int used_ = 0;
};

// The length must be at least 1. The loop finds the smallest width whose highest length, 2 for one
// bit, 6 for two and 14 for three, is enough. A length of 3 gives the prefix "10" and then "00".
void write_run_length(BitWriter& out, int length) {
    int bits = 1;
    while (length > (2 << bits) - 2) {
        ++bits;
    }
    out.bits((1U << bits) - 2, bits); // ones, closed by a zero
    out.bits(static_cast<unsigned>(length - ((1 << bits) - 1)), bits);
}

void write_plane(BitWriter& out, Plane& plane) {
    const int pairs = plane.pairs();
    out.bits(plane.pair(0) != 0, 1);
    for (int pair = 0; pair < pairs;) {
        int end = pair;
        if (plane.pair(pair) == 0) {
            while (end < pairs && plane.pair(end) == 0) {
                ++end;
            }
            write_run_length(out, end - pair);
        } else {
            while (end < pairs && plane.pair(end) != 0) {
                out.bits(static_cast<unsigned>(plane.pair(end++)), 2);
            }
            // At the end of the plane the reader stops by count and would take a closing pair for
            // the bits that follow.
            if (end < pairs) {
                out.bits(0, 2);
            }
        }
        pair = end;
    }
}

Plane blank_plane(int columns, int rows) {
    Plane plane;
    plane.columns = columns;
    plane.height = rows * 8;
    return plane;
}

} // namespace

Bytes Gen1SpriteCodec::decompress(ByteView data, std::int64_t offset, bool flipped) {
    *this = {};
    // Set ahead, so that each early return below leaves the failure standing.
    failed_ = true;
    if (!fits(offset, 1, data.size())) {
        return {};
    }
    const auto start = static_cast<std::size_t>(offset);
    columns_ = data[start] >> 4;
    rows_ = data[start] & 0xF;
    if (!is_size(columns_) || !is_size(rows_)) {
        return {};
    }
    Plane planes[2] = {blank_plane(columns_, rows_), blank_plane(columns_, rows_)};
    BitReader in(data, start + 1);
    // Tells which plane was stored first. The tiles are still put together from planes[0] and
    // planes[1] in that order.
    const int order = in.bit();
    Plane &first = planes[order], &other = planes[1 - order];
    read_plane(in, first);
    // "0" is MODE_DELTA, "10" is MODE_XOR and "11" is MODE_DELTA_XOR.
    const int mode = in.bit() == 0 ? MODE_DELTA : in.bit() == 0 ? MODE_XOR : MODE_DELTA_XOR;
    read_plane(in, other);
    if (in.broken()) {
        return {};
    }
    failed_ = false;
    // Counts the size byte and a last byte that was read only in part.
    consumed_ = static_cast<int>(in.end() - start);

    // Must come before combine(), which needs the finished pixels of the first plane.
    first.sum_rows();
    if (mode != MODE_XOR) {
        other.sum_rows();
    }
    if (mode != MODE_DELTA) {
        other.combine(first);
    }
    Bytes tiles;
    tiles.reserve(static_cast<std::size_t>(first.size()) * 2);
    for (int i = 0; i < first.size(); ++i) {
        for (const Plane& plane : planes) {
            int pixels = plane.bytes[static_cast<std::size_t>(i)];
            if (flipped) {
                // Halves, then pairs, then single bits change places: 0x12 becomes 0x48. Only
                // pixels within a byte are mirrored; the columns keep their order.
                pixels = (pixels & 0x0F) << 4 | (pixels & 0xF0) >> 4;
                pixels = (pixels & 0x33) << 2 | (pixels & 0xCC) >> 2;
                pixels = (pixels & 0x55) << 1 | (pixels & 0xAA) >> 1;
            }
            tiles.push_back(static_cast<std::uint8_t>(pixels));
        }
    }
    return tiles;
}

// Tries both plane orders with all three modes and keeps the shortest result; of equal ones the
// first wins.
Bytes encode_pic(ByteView tiles, int columns, int rows) {
    if (!is_size(columns) || !is_size(rows)) {
        return {};
    }
    Plane planes[2] = {blank_plane(columns, rows), blank_plane(columns, rows)};
    // Even bytes go to plane 0 and odd ones to plane 1. If there are too few tiles, the rest stays
    // zero.
    for (std::size_t i = 0; i < tiles.size() && i / 2 < MAX_PLANE; ++i) {
        planes[i % 2].bytes[i / 2] = tiles[i];
    }
    Bytes best;
    for (int order = 0; order < 2; ++order) {
        for (const int mode : {Gen1SpriteCodec::MODE_DELTA, Gen1SpriteCodec::MODE_XOR,
                               Gen1SpriteCodec::MODE_DELTA_XOR}) {
            // Fresh copies, because each try changes its planes.
            Plane first = planes[order], other = planes[1 - order];
            if (mode != Gen1SpriteCodec::MODE_DELTA) {
                // Done while the first plane still holds pixels, as the decoder combines after
                // summing.
                other.combine(first);
            }
            if (mode != Gen1SpriteCodec::MODE_XOR) {
                other.subtract_rows();
            }
            first.subtract_rows();

            BitWriter out;
            out.bits(static_cast<unsigned>(columns << 4 | rows), 8);
            out.bits(static_cast<unsigned>(order), 1);
            write_plane(out, first);
            if (mode == Gen1SpriteCodec::MODE_DELTA) {
                out.bits(0, 1);
            } else {
                out.bits(mode == Gen1SpriteCodec::MODE_XOR ? 0b10 : 0b11, 2);
            }
            write_plane(out, other);
            if (best.empty() || out.size() < best.size()) {
                best = out.take();
            }
        }
    }
    return best;
}

} // namespace tavrel
