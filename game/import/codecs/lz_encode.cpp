/*
 * Packs bytes greedily into the commands that Gen2Lz expands. At each position the encoder weighs
 * fills and copies and writes the one that saves most, or leaves the byte to a literal run, which
 * is written once the next command or the end is reached. Candidates for copies come from two hash
 * chains of earlier runs, one read forward and one backward. They are fed only with bytes already
 * passed, so a source always lies before its target. The finished block is moved out, so an
 * encoder serves for one call.
 */
#include <algorithm>
#include <array>
#include <vector>

#include "game/import/codecs/gen2_lz.h"

namespace tavrel {

namespace {

/// One way to produce the next bytes.
struct Command {
    Gen2Lz::Op op = Gen2Lz::LITERAL;
    int length = 0;
    int source = 0; ///< for the three copies

    /// Bytes that the command takes in the block.
    int cost(int position) const {
        const int head = length > Gen2Lz::MAX_SHORT_LENGTH ? 2 : 1;
        switch (op) {
            case Gen2Lz::ZERO:
                return head;
            case Gen2Lz::ITERATE:
                return head + 1;
            case Gen2Lz::ALTERNATE:
                return head + 2;
            default:
                // The limit of 128 has to match the one in write(), or commands are chosen by
                // wrong sizes.
                return head + (position - source <= 128 ? 1 : 2);
        }
    }
    int saving(int position) const { return length - cost(position); }
};

/// Remembers where each run of three bytes has begun, newest first.
class Places {
public:
    static constexpr int RUN = 3;
    // Bounds the work where one chain holds very many places, as in long repeats. Older places
    // then go unseen, which can cost size but not correctness.
    static constexpr int MAX_TRIES = 64;

    explicit Places(std::size_t size) : earlier_(size, -1) { newest_.fill(-1); }

    // Folds three bytes into 12 bits, the index range of `newest_`. Different runs may share a
    // key; this does no harm, since run_length() compares the bytes themselves.
    static unsigned key(int a, int b, int c) {
        return static_cast<unsigned>((a * 0x9E5 ^ b * 0x6D ^ c * 0x1A3) & 0xFFF);
    }
    // Puts the place at the head of its chain. A place may be entered only once in each table,
    // because a second entry would overwrite its link to the older ones.
    void add(unsigned key, int place) {
        earlier_[static_cast<std::size_t>(place)] = newest_[key];
        newest_[key] = place;
    }
    int newest(unsigned key) const { return newest_[key]; }
    int earlier(int place) const { return earlier_[static_cast<std::size_t>(place)]; }

private:
    std::array<int, 0x1000> newest_;
    std::vector<int> earlier_;
};

class Encoder {
public:
    explicit Encoder(ByteView bytes)
        : bytes_(bytes),
          size_(static_cast<int>(bytes.size())),
          forward_(bytes.size()),
          backward_(bytes.size()) {}

    Bytes encode() {
        int literal_start = 0, position = 0;
        while (position < size_) {
            const Command best = best_at(position);
            if (best.length == 0) {
                // No command pays here, so the byte joins the run that began at `literal_start`.
                remember(position++);
                continue;
            }
            // Waiting literals go first, since their bytes come before those of the command.
            write_literals(literal_start, position);
            write(best, position);
            // Bytes within a command are entered too, so that later copies can start in the middle
            // of it.
            for (int i = 0; i < best.length; ++i) {
                remember(position++);
            }
            literal_start = position;
        }
        write_literals(literal_start, position);
        block_.push_back(Gen2Lz::TERMINATOR);
        return std::move(block_);
    }

private:
    int at(int place) const { return bytes_[static_cast<std::size_t>(place)]; }

    static int flipped(int value) {
        int result = 0;
        for (int bit = 0; bit < 8; ++bit) {
            result |= (value >> bit & 1) << (7 - bit);
        }
        return result;
    }

    /// How far the bytes from `position` are as `expected(i)` says.
    template <typename Expected>
    int run_length(int position, int limit, Expected expected) const {
        // Keeps the comparison inside the input and the length within what a long head can state.
        limit = std::min({limit, size_ - position, Gen2Lz::MAX_LENGTH});
        int length = 0;
        while (length < limit && at(position + length) == expected(length)) {
            ++length;
        }
        return length;
    }

    /// The command that saves most, or one without length if literal bytes are as good.
    Command best_at(int position) const {
        Command best;
        int best_saving = 1; // the next literal run needs a head of its own
        const auto offer = [&](const Command& command) {
            // Three zeros cost one byte as ZERO and save 2, so they are taken; two save only 1 and
            // stay literal. On equal savings the command offered first stays.
            if (command.length > 0 && command.saving(position) > best_saving) {
                best = command;
                best_saving = command.saving(position);
            }
        };
        const int first = at(position);
        const int second = position + 1 < size_ ? at(position + 1) : first;
        offer({Gen2Lz::ZERO, run_length(position, size_, [](int) { return 0; })});
        offer({Gen2Lz::ITERATE, run_length(position, size_, [&](int) { return first; })});
        offer({Gen2Lz::ALTERNATE,
               run_length(position, size_, [&](int i) { return i & 1 ? second : first; })});
        // With fewer than three bytes left there is no key to look up, so only the fills compete.
        if (position + Places::RUN > size_) {
            return best;
        }
        const int third = at(position + 2);
        const auto try_places = [&](const Places& places, unsigned key, auto match) {
            int place = places.newest(key);
            for (int i = 0; i < Places::MAX_TRIES && place >= 0; ++i) {
                offer(match(place));
                place = places.earlier(place);
            }
        };
        // The match may run on past `position`: in abcabcabc at position 3, source 0 gives length
        // 6, and the decoder reads back bytes that the same command has written.
        try_places(forward_, Places::key(first, second, third), [&](int place) {
            return Command{Gen2Lz::REPEAT,
                           run_length(position, size_, [&](int i) { return at(place + i); }),
                           place};
        });
        // Mirroring twice restores a byte, so the places wanted are those that hold the mirrored
        // bytes of the input.
        try_places(
            forward_, Places::key(flipped(first), flipped(second), flipped(third)), [&](int place) {
                return Command{
                    Gen2Lz::FLIPPED,
                    run_length(position, size_, [&](int i) { return flipped(at(place + i)); }),
                    place};
            });
        try_places(backward_, Places::key(first, second, third), [&](int place) {
            return Command{Gen2Lz::REVERSED,
                           run_length(position, place + 1, [&](int i) { return at(place - i); }),
                           place};
        });
        return best;
    }

    /// Makes the run that ends or begins at a finished position known. Runs forward are entered
    /// once their last byte is finished too, so that no copy starts in the future.
    void remember(int position) {
        if (position < Places::RUN - 1) {
            return;
        }
        const int start = position - Places::RUN + 1;
        forward_.add(Places::key(at(start), at(start + 1), at(position)), start);
        // For bytes a, b, c the key is that of c, b, a and the place is that of c, where a
        // reversed copy starts reading.
        backward_.add(Places::key(at(position), at(start + 1), at(start)), position);
    }

    // ITERATE over 45 bytes has the count 44 and gets the head 0xE4 0x2C. As `op` stays below
    // LONG, no first byte exceeds 0xFB, so none is mistaken for the terminator.
    void write_head(Gen2Lz::Op op, int length) {
        const int count = length - 1;
        if (length <= Gen2Lz::MAX_SHORT_LENGTH) {
            block_.push_back(static_cast<std::uint8_t>(op << 5 | count));
        } else {
            block_.push_back(static_cast<std::uint8_t>(Gen2Lz::LONG << 5 | op << 2 | count >> 8));
            block_.push_back(static_cast<std::uint8_t>(count));
        }
    }

    // Splits what one head cannot state: 1500 bytes become runs of 1024 and 476. An empty range
    // writes nothing.
    void write_literals(int from, int to) {
        while (from < to) {
            const int length = std::min(to - from, Gen2Lz::MAX_LENGTH);
            write_head(Gen2Lz::LITERAL, length);
            block_.insert(block_.end(), bytes_.begin() + from, bytes_.begin() + from + length);
            from += length;
        }
    }

    void write(const Command& command, int position) {
        write_head(command.op, command.length);
        switch (command.op) {
            case Gen2Lz::ZERO:
                break;
            case Gen2Lz::ITERATE:
                block_.push_back(static_cast<std::uint8_t>(at(position)));
                break;
            case Gen2Lz::ALTERNATE:
                block_.push_back(static_cast<std::uint8_t>(at(position)));
                // Exists for certain, since ALTERNATE is chosen only from five bytes on.
                block_.push_back(static_cast<std::uint8_t>(at(position + 1)));
                break;
            default:
                if (const int back = position - command.source; back <= 128) {
                    // A source 3 bytes back is stored as 0x82, which the decoder turns into size -
                    // 2 - 1.
                    block_.push_back(static_cast<std::uint8_t>(0x80 | (back - 1)));
                } else {
                    // The high byte goes first and its top bit must be clear, as that bit marks
                    // the short form. Input within MAX_OUTPUT keeps every source below 0x8000.
                    block_.push_back(static_cast<std::uint8_t>(command.source >> 8));
                    block_.push_back(static_cast<std::uint8_t>(command.source));
                }
        }
    }

    ByteView bytes_;
    int size_;
    Places forward_, backward_;
    Bytes block_;
};

} // namespace

// Empty input gives the terminator alone.
Bytes lz_encode(ByteView bytes) {
    return Encoder(bytes).encode();
}

} // namespace tavrel
