#pragma once

#include <string>
#include <vector>

#include "cartridge_kit/gen3/gen3_kit.h"
#include "game/core/picture.h"

namespace tavrel {

/// What moves in every land: pictures of 16 by 16, shown one after another.
struct LandMotion {
    std::vector<PixelBuffer> water, waterfall; ///< eight and four
    std::vector<PixelBuffer> flower;           ///< four
};

/// The first of the four tiles that the program changes for each of them.
struct MovingTiles {
    int water, waterfall, flower;
};
MovingTiles moving_tiles(const Gen3Kit& kit);

/// The routine that a tileset names to have its tiles moved.
inline const std::string GENERAL_MOTION = "@tileset_anims.routines.General";

/// Puts in the routines and the tables of all of the edition's moving tilesets; those that our
/// country has no use for show nothing.
void write_motion(Gen3Kit& kit, const LandMotion& motion);

} // namespace tavrel
