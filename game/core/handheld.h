#pragma once

namespace tavrel {

/// What is the same on every handheld and in every game.
inline constexpr double FRAMES_PER_SECOND = 59.7275;
inline constexpr int TILE = 8;       ///< pixels on each side
inline constexpr int MOVE_SLOTS = 4; ///< moves that a creature knows at most

} // namespace tavrel
