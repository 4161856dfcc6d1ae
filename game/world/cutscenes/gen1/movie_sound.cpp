/*
 * Sends each sound two ways: to the port, which is heard, and to a driver of its own, which keeps
 * the time. effect_plays() asks only the driver, so a scene waits equally long whatever the port
 * does. advance_frame() has to run once a frame for that clock to go on.
 */
#include "game/world/cutscenes/gen1/movie_sound.h"

#include "game/data/game_data.h"
#include "game/data/world/sound_data.h"
#include "game/gen1/layout/field/companion.h"

namespace tavrel {

MovieSound::MovieSound(const GameData& data) : data_(data) {
    driver_.set_assets(data.sounds().audio_assets());
    driver_.audio_rom_bank = driver_.saved_rom_bank = BANK;
}

void MovieSound::play_music(int id, int bank) {
    driver_.play_music(bank, id);
    port_->play(data_.sounds().gen1_sound(bank, id));
}

void MovieSound::stop_music() {
    driver_.play_sound(Gen1SoundEngine::SFX_STOP_ALL_MUSIC);
    port_->stop_all();
}

void MovieSound::play_effect(int id) {
    driver_.play_sound(id);
    // The id is looked up in the bank the driver is in at this moment, so the driver goes first.
    port_->play(data_.sounds().gen1_sound(driver_.audio_rom_bank, id));
}

void MovieSound::play_cry(int species) {
    constexpr int USUAL_LENGTH = 128;
    const Sound cry = data_.sounds().cry(species);
    if (cry) {
        // The modifiers must be set before the driver starts the cry. A species without one leaves
        // the driver alone.
        driver_.frequency_modifier = static_cast<std::uint8_t>(cry.cry_pitch.value_or(0));
        driver_.tempo_modifier = static_cast<std::uint8_t>(cry.cry_length.value_or(USUAL_LENGTH));
        driver_.play_sound(cry.sound_id);
    }
    port_->play(cry);
}

int MovieSound::clip_frames(int index) const {
    return Gen1Layout::zumbrel_cry_frames(
        static_cast<int>(data_.sounds().gen1_zumbrel_cry(index).size()));
}

void MovieSound::play_clip(int index) {
    clip_ = data_.sounds().gen1_zumbrel_cry(index);
    clip_lead_ = Gen1Layout::ZUMBREL_CRY_LEAD_FRAMES;
    // The lead is part of the whole length: of 100 frames with a lead of 10, 90 are left.
    clip_left_ = clip_frames(index) - clip_lead_;
    port_->play_zumbrel_clip(clip_);
}

void MovieSound::advance_frame() {
    if (clip_lead_ > 0) {
        if (--clip_lead_ == 0) {
            driver_.begin_zumbrel_clip(Bytes(clip_.begin(), clip_.end()));
        }
    } else if (clip_left_ > 0) { // the driver stands still, and the music with it
        if (--clip_left_ == 0) {
            driver_.end_zumbrel_clip();
        }
        return;
    }
    driver_.fade_out_audio();
    driver_.update_music();
}

} // namespace tavrel
