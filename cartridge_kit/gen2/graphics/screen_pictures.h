#pragma once

#include "cartridge_kit/gen2/gen2_kit.h"

namespace tavrel {

/// What the creature index, the pack and the PC are drawn with, each with the places that lie round
/// its pictures.
Gen2Topic::Function write_index_pictures, write_pack_pictures, write_pc_pictures;

} // namespace tavrel
