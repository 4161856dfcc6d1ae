#pragma once

namespace tavrel {

/// How many coins a player can have.
inline constexpr int MAX_COINS = 9999;

} // namespace tavrel
