#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/sound/sound.h"
#include "game/data/game_topic.h"

namespace tavrel {

/// The cartridge's music, effects and cries, ready for the sound port. A sound that converts to
/// false does not exist.
class SoundData : GameTopic {
public:
    explicit SoundData(const GameData& data) : GameTopic(data) {}

    // By the second generation's numbers; in the first generation the sound that plays the same
    // role. Music 0 is silence.

    Sound music(int index) const;
    Sound effect(int index, bool waited = false) const; ///< waited for: see WAITED_EFFECT

    // By the cartridge's own numbers, whichever the generation.

    Sound own_effect(int number, bool waited = false) const;
    Sound own_music(int number, int bank) const; ///< only the first generation's lie in banks

    /// The cry of a species.
    Sound cry(int species) const;

    /// The music at a place in the cartridge.
    Sound music_at(int bank, int address) const;

    /// What the sound programs read. Made once; never null.
    const SharedSoundAssets& audio_assets() const;

    // First generation.

    /// Music or an effect of a bank by its own id. Bank -1 is for effects, which sound in whatever
    /// bank plays.
    Sound gen1_sound(int bank, int id) const;

    /// The other beginning of a song that a map's routine plays, with its frames of fading and
    /// silence before it.
    Sound gen1_alternate_music(std::string_view routine) const;
    Sound gen1_vell_flute() const;
    ByteView gen1_zumbrel_cry(int clip) const;

private:
    /// The sounds of each list, in its order.
    struct Lists {
        std::vector<Sound> music, effects, cries;
    };

    const Lists& lists() const;
    Sound gen1_silence(int bank) const;

    mutable SharedSoundAssets assets_;
    mutable std::optional<Lists> lists_;
};

} // namespace tavrel
