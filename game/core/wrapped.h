#pragma once

#include <concepts>

namespace tavrel {

/// A number's place within a range that goes round: the remainder that is never negative.
template <std::signed_integral Number>
constexpr int wrapped(Number number, int range) {
    const Number rest = number % range;
    return static_cast<int>(rest < 0 ? rest + range : rest);
}

} // namespace tavrel
