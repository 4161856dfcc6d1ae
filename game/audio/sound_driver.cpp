/*
 * Tells whether two requests mean the same music, and builds the results that drivers hand back.
 */
#include "game/audio/sound_driver.h"

namespace tavrel {

// A sound without assets matches nothing, not even another without them. Assets held in two
// separate objects still match if their cartridge is the same.
bool PlayingMusic::is(const Sound& other, int other_place) const {
    const SharedSoundAssets &own = sound.assets, &others = other.assets;
    return sound.bank == other.bank && place == other_place && own && others &&
           (own == others || own->cartridge == others->cartridge);
}

// Compares with the record that Output refers to, so a change there counts at once. A sound
// without a place is never taken as playing.
bool SoundDriver::plays_already(const Sound& music) const {
    const auto place = place_of(music);
    return place && output_.music && output_.music->is(music, *place);
}

SoundResult SoundDriver::failure(std::string_view reason) {
    SoundResult result;
    result.ok = false;
    result.reason = reason;
    return result;
}

SoundResult SoundDriver::started(SoundKind kind, int index, int bank, int address) {
    SoundResult result;
    result.played = true;
    result.ready = true;
    result.kind = kind;
    result.index = index;
    result.bank = bank;
    result.address = address;
    return result;
}

SoundResult SoundDriver::silenced() {
    SoundResult result;
    result.played = true;
    result.stopped = true;
    return result;
}

SoundResult SoundDriver::continued() {
    SoundResult result;
    result.continued = true;
    return result;
}

} // namespace tavrel
