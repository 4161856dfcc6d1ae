#pragma once

namespace tavrel {

/// Numbers with a meaning of their own in the cartridges' lists of map events.
namespace Gen3EventFormat {

inline constexpr int CLONE = 255;       ///< kind of an object borrowed from another map
inline constexpr int SECRET_BASE = 8;   ///< kind of a background event
inline constexpr int DYNAMIC_MAP = 127; ///< group and number of a warp that leads back
inline constexpr int NO_MAP = 255;      ///< likewise, of one that leads nowhere

inline constexpr int MOVEMENT_END = 254; ///< ends a list of movements

} // namespace Gen3EventFormat

} // namespace tavrel
