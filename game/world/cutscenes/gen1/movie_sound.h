#pragma once

#include "game/audio/gen1_sound_engine.h"
#include "game/audio/vell_apu.h"
#include "game/core/sound/sound_port.h"

namespace tavrel {

class GameData;

/// The sound of a first-generation movie. What is to be heard goes to the sound port; a driver of
/// its own runs beside it, so that scenes which wait for a sound take as long with the sound off.
class MovieSound {
public:
    explicit MovieSound(const GameData& data);

    /// Who is heard from now on.
    void set_port(SoundPort& port) { port_ = &port; }

    void play_music(int id, int bank = BANK);
    void stop_music();
    void play_effect(int id);
    void play_cry(int species);
    void play_clip(int index); ///< a recorded cry of the companion
    int clip_frames(int index) const;

    bool effect_plays() const { return driver_.sound_to_finish(); }

    void advance_frame();

private:
    static constexpr int BANK = 31;

    const GameData& data_;
    SilentPort silence_;
    SoundPort* port_ = &silence_;
    VellApu chip_;
    Gen1SoundEngine driver_{chip_};

    ByteView clip_;
    int clip_lead_ = 0, clip_left_ = 0; ///< frames before it begins, and then of it
};

} // namespace tavrel
