#pragma once

#include <cstdint>

#include "game/core/picture.h"

namespace tavrel {

/// How the cartridges store sprites, their animations and their palettes.
namespace Gen3SpriteFormat {

/// Pixels by shape (square, wide, tall, none) and size code.
inline constexpr Size SIZES[4][4] = {{{8, 8}, {16, 16}, {32, 32}, {64, 64}},
                                     {{16, 8}, {32, 8}, {32, 16}, {64, 32}},
                                     {{8, 16}, {8, 32}, {16, 32}, {32, 64}},
                                     {}};

/// By the shadow size of the object that casts it.
inline constexpr Size SHADOW_SIZES[4] = {{8, 8}, {16, 8}, {32, 8}, {64, 32}};

inline constexpr int SUBSPRITE_TABLES = 6; ///< of each object that is drawn in parts
inline constexpr int SUBSPRITE_LIMIT = 32; ///< parts in one of them

/// The low 16 bits of a command of a frame animation, if it shows no image.
inline constexpr int LOOP = 65533, JUMP = 65534, END = 65535;
inline constexpr int SEQUENCE_LIMIT = 64; ///< commands in a sequence

/// The first word of a command of a rotating and scaling animation, if it is no step of it.
inline constexpr int AFFINE_LOOP = 32765, AFFINE_JUMP = 32766, AFFINE_END = 32767;
inline constexpr int AFFINE_SEQUENCE_LIMIT = 256;

/// Sets of object palettes; only the first two are ever used.
inline constexpr int PALETTE_SETS = 4, USED_PALETTE_SETS = 2;
inline constexpr int PALETTES_IN_SET = 10;

/// The two palette slots whose colours change with who is shown.
inline constexpr int PLAYER_PALETTE = 0, SPECIAL_PALETTE = 10;

inline constexpr int NO_PALETTE_TAG = 4607;   ///< of objects and reflections
inline constexpr int NO_TEMPLATE_TAG = 65535; ///< of sprite templates

} // namespace Gen3SpriteFormat

} // namespace tavrel
