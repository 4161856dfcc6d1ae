#pragma once

#include <span>

#include "game/core/bytes.h"

namespace tavrel {

/// A croak glides from one pitch to another, in hertz.
struct Croak {
    int from = 0, to = 0, milliseconds = 0;
};

/// Croaks one after the other as the companion's voice is stored: eight samples a byte, each either
/// up or down.
Bytes croaked(std::span<const Croak> croaks);

} // namespace tavrel
