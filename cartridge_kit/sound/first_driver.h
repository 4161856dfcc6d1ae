#pragma once

#include "cartridge_kit/sound/instruments.h"
#include "cartridge_kit/sound/sound_program.h"

namespace tavrel {

/// The same sound for cartridges of the first generation, whose driver reads other bytes. A fanfare
/// goes without its drums, and nothing is panned: that driver pans all voices at once.
SoundProgram for_first_driver(const SoundProgram& sound, const Instruments& instruments);

/// The drums of all kits as effects of their own, as that driver has them. The first is number 1.
std::vector<ChannelProgram> first_driver_drums(const Instruments& instruments);

} // namespace tavrel
