#pragma once

#include "cartridge_kit/creatures.h"
#include "cartridge_kit/sound/country_sounds.h"

namespace tavrel {

/// How a creature cries: with the voice that the country gives it, higher and quicker the smaller
/// it is.
struct CreatureVoice {
    int cry = 0;    ///< -1 if nobody has composed it
    int pitch = 0;  ///< added to each note as the chip counts it
    int length = 0; ///< 256: as composed
};

CreatureVoice voice_of(const Creature& creature, const CountrySounds& sounds, int cries);

/// The first generation can only raise a pitch, and holds a length of 128 for as composed.
CreatureVoice first_voice_of(const Creature& creature, const CountrySounds& sounds);

} // namespace tavrel
