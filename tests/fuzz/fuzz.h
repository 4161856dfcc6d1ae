#pragma once

#include <cstddef>
#include <cstdint>
#include <cstdlib>
#include <vector>

#include "game/core/bytes.h"

/// Reads one input, however broken, and returns 0. Each file in this folder defines it, and
/// fuzz_seeds() too: a few sound inputs, whose broken copies reach further than chance does.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size);

namespace tavrel {

std::vector<Bytes> fuzz_seeds();

/// Ends the program where the sanitizers would see nothing wrong.
inline void demand(bool holds) {
    if (!holds) {
        std::abort();
    }
}

} // namespace tavrel
