// Runs a fuzz target without libFuzzer: over its seeds and a fixed row of broken copies of them, so
// that a fault found once is found each time. Files named on the command line are read instead.

#include <cstdio>

#include "game/core/files/files.h"
#include "game/core/random.h"
#include "tests/fuzz/fuzz.h"

namespace tavrel {
namespace {

#ifndef FUZZ_INPUTS
// The build may define another count, for a shorter or longer run.
#define FUZZ_INPUTS 20000
#endif
constexpr int INPUTS = FUZZ_INPUTS;
// Insertions and copied pieces make inputs grow, so damage() cuts them to 65536 bytes.
constexpr std::size_t LONGEST_INPUT = 1 << 16;

// Gives 0 for empty bytes, since a remainder by zero is undefined. Otherwise the place is that of
// an existing byte.
std::size_t place_in(const Bytes& bytes, Random& random) {
    return bytes.empty() ? 0 : random.draw() % bytes.size();
}

// Makes one random change: flips a bit, sets an edge value, inserts a byte, erases or doubles a
// stretch, or joins the input's head to a seed's tail. The input may be empty, so the cases that
// write to a byte check first.
void damage(Bytes& input, const std::vector<Bytes>& seeds, Random& random) {
    constexpr std::uint8_t EDGES[] = {0x00, 0x01, 0x50, 0x7F, 0x80, 0xFE, 0xFF};
    const auto at = static_cast<std::ptrdiff_t>(place_in(input, random));
    const auto other = static_cast<std::ptrdiff_t>(place_in(input, random));
    switch (random.between(0, 5)) {
        case 0:
            if (!input.empty()) {
                input[static_cast<std::size_t>(at)] ^=
                    static_cast<std::uint8_t>(1 << random.between(0, 7));
            }
            break;
        case 1:
            if (!input.empty()) {
                input[static_cast<std::size_t>(at)] =
                    EDGES[random.between(0, std::size(EDGES) - 1)];
            }
            break;
        case 2:
            input.insert(input.begin() + at, static_cast<std::uint8_t>(random.byte()));
            break;
        case 3:
            // The two places come in either order. With 7 and 2, bytes 2 to 6 go; with equal
            // places nothing does.
            input.erase(input.begin() + std::min(at, other), input.begin() + std::max(at, other));
            break;
        case 4: {
            // The piece is copied first, because a vector must not insert a range of its own
            // elements.
            const Bytes piece(input.begin() + std::min(at, other),
                              input.begin() + std::max(at, other));
            input.insert(input.begin() + at, piece.begin(), piece.end());
            break;
        }
        default: {
            const Bytes& seed = seeds[random.draw() % seeds.size()];
            const auto from = static_cast<std::ptrdiff_t>(place_in(seed, random));
            // With at = 3 and from = 5, the first three bytes are kept and the seed's bytes from
            // index 5 on follow.
            input.resize(static_cast<std::size_t>(at));
            input.insert(input.end(), seed.begin() + from, seed.end());
        }
    }
    input.resize(std::min(input.size(), LONGEST_INPUT));
}

int run(int argc, char** argv) {
    for (int i = 1; i < argc; ++i) {
        const auto input = read_file(path_of(argv[i]));
        if (!input) {
            std::fprintf(stderr, "%s cannot be read\n", argv[i]);
            return 1;
        }
        LLVMFuzzerTestOneInput(input->data(), input->size());
    }
    if (argc > 1) {
        return 0;
    }
    const std::vector<Bytes> seeds = fuzz_seeds();
    // The remainders by seeds.size() below and in damage() need at least one seed.
    demand(!seeds.empty());
    for (const Bytes& seed : seeds) {
        LLVMFuzzerTestOneInput(seed.data(), seed.size());
    }
    // The fixed start makes each run draw the same changes in the same order.
    Random random(1);
    for (int i = 0; i < INPUTS; ++i) {
        Bytes input = seeds[static_cast<std::size_t>(i) % seeds.size()];
        // One to six changes pile up on a fresh copy of a seed, and the seeds take turns.
        for (int changes = random.between(1, 6); changes > 0; --changes) {
            damage(input, seeds, random);
        }
        input.shrink_to_fit(); // so that a read past the end is seen
        LLVMFuzzerTestOneInput(input.data(), input.size());
    }
    return 0;
}

} // namespace
} // namespace tavrel

int main(int argc, char** argv) {
    return tavrel::run(argc, argv);
}
