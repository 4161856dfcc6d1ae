#include "cartridge_kit/sound/creature_voice.h"

#include <algorithm>
#include <cmath>

#include "game/gen1/layout/audio.h"

namespace tavrel {
namespace {

constexpr int TOP = 2048; ///< of the chip's pitches, which lie the closer the higher they are

/// Doublings of its height from two feet on.
double size_of(const Creature& creature) {
    const int inches = std::clamp(creature.feet * 12 + creature.inches, 4, 100);
    return std::log2(inches / 24.0);
}

/// Raises a cry by a factor, measured at its highest note: nothing may pass either end.
int raised(const ComposedSound& cry, double factor) {
    const auto pitch = static_cast<int>(std::lround((TOP - cry.highest) * (1 - 1 / factor)));
    return std::max(pitch, -cry.lowest);
}

CreatureVoice voice(const Creature& creature, const CountrySounds& sounds, int cries,
                    double middle) {
    // Two of one size and kind are still two.
    const double own = 1 + 0.03 * (creature.number % 5 - 2);
    const double size = size_of(creature);
    CreatureVoice voice;
    voice.cry = creature.cry.empty() ? creature.number % cries
                                     : sounds.cry_numbers.number_of(creature.cry, cries);
    if (voice.cry >= 0) {
        const ComposedSound& cry = sounds.cries.at(sounds.cry_numbers.name_of(voice.cry));
        voice.pitch = raised(cry, middle * own * std::exp2(-0.3 * size));
        voice.length = static_cast<int>(std::lround(256 * std::exp2(0.25 * size)));
    }
    return voice;
}

} // namespace

CreatureVoice voice_of(const Creature& creature, const CountrySounds& sounds, int cries) {
    return voice(creature, sounds, cries, 1);
}

CreatureVoice first_voice_of(const Creature& creature, const CountrySounds& sounds) {
    CreatureVoice first = voice(creature, sounds, Gen1Layout::AUDIO_CRY_COUNT, 1.3);
    first.pitch = std::clamp(first.pitch, 0, 0xFF);
    first.length = std::clamp(first.length - 128, 0, 0xFF);
    return first;
}

} // namespace tavrel
