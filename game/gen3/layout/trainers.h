#pragma once

#include <array>

namespace tavrel::Gen3Layout {

inline constexpr int TRAINER_SIZE = 40, TRAINER_NAME_SIZE = 12, TRAINER_CLASS_NAME_SIZE = 13;

/// What the members of a party carry, by the bits of its type, and so how long each is.
inline constexpr int PARTY_CUSTOM_MOVES = 1, PARTY_HELD_ITEM = 2;
inline constexpr std::array PARTY_STRIDES = {8, 16, 8, 16};
inline constexpr int TRAINER_PARTY_LIMIT = 6;

} // namespace tavrel::Gen3Layout
