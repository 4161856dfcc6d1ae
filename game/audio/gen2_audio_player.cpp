/*
 * Directs each request to the driver of the right generation and keeps music_ in step with what
 * plays. use() picks the driver from the sound's assets before anything is played or looked up,
 * and later calls that name no sound go to the driver chosen last. Clips need no assets and always
 * go to the first-generation driver.
 */
#include "game/audio/gen2_audio_player.h"

#include "game/core/sound/gen1_sfx.h"
#include "game/data/cartridge_habits.h"
#include "game/data/game_data.h"
#include "game/data/world/sound_data.h"

namespace tavrel {
namespace {

SoundResult unavailable() {
    SoundResult result;
    result.ok = false;
    result.reason = "audio_data_unavailable";
    return result;
}

} // namespace

/// The driver of the assets' generation takes over.
void Gen2AudioPlayer::use(const SharedSoundAssets& assets) {
    // Missing assets select the second-generation driver.
    if (assets && assets->generation == 1) {
        driver_ = &gen1_;
    } else {
        gen1_.drop_clip(); // only its own driver would ever bring it to its end
        driver_ = &gen2_;
    }
    driver_->set_assets(assets);
}

SoundResult Gen2AudioPlayer::play(const Sound& sound) {
    if (!sound) {
        return unavailable();
    }
    use(sound.assets);
    return driver_->play(sound);
}

void Gen2AudioPlayer::play_text_sound(int id, bool cry, const GameData* data) {
    if (data == nullptr) {
        return;
    }
    const SoundData& sounds = data->sounds();
    if (cry) {
        play(sounds.cry(id));
    } else if (id == Gen1Sfx::SFX_SWAP && CartridgeHabits::of(*data).sounds_lie_in_banks) {
        // Where the swap sound lies in one bank, that bank is named; -1 names none.
        const bool ostrin = sounds.audio_assets()->ostrin;
        play_gen1_forget_swap(sounds.gen1_sound(ostrin ? Gen1SoundEngine::GENERAL_BANK : -1, id));
    } else {
        play(sounds.own_effect(id));
    }
}

void Gen2AudioPlayer::play_gen1_forget_swap(const Sound& sound) {
    if (!sound.assets || !sound.assets->ostrin) {
        play(sound);
    } else if (sound) {
        use(sound.assets);
        gen1_.play_forget_swap();
    }
}

SoundResult Gen2AudioPlayer::play_zumbrel_clip(ByteView clip) {
    if (clip.empty()) {
        return unavailable();
    }
    driver_ = &gen1_;
    return gen1_.play_clip(clip);
}

bool Gen2AudioPlayer::fade_out(int frames) {
    const bool ended = driver_->fade_out(frames);
    if (ended) {
        music_.reset();
    }
    return ended;
}

bool Gen2AudioPlayer::fade_to(const Sound& music, int frames) {
    if (!music) {
        return false;
    }
    use(music.assets);
    const auto place = driver_->place_of(music);
    // Music that is already current is left alone, so asking for it again does not restart it.
    if (!place || (music_ && music_->is(music, *place))) {
        return false;
    }
    // With nothing sounding there is nothing to fade, so the music starts at once.
    if (!driver_->can_fade_to_music(frames) || !driver_->any_channel_active()) {
        return play(music).played;
    }
    start_output();
    driver_->fade_to(music, frames);
    // The new music counts as current from the fade's first frame, which makes a repeated request
    // return false above.
    music_ = PlayingMusic{music, *place};
    return true;
}

void Gen2AudioPlayer::stop_all() {
    // Both drivers are stopped, not just the chosen one, because a clip can outlast a change of
    // driver.
    gen1_.drop_clip();
    gen2_.stop_all();
    gen1_.stop_all();
    music_.reset();
    if (stream_) {
        stream_->stop();
    }
}

void Gen2AudioPlayer::hold_low_volume(bool low) {
    // Letting go sets full volume, not the level from before.
    driver_->set_volume(low ? LOW_VOLUME : Gen2SoundEngine::MAX_VOLUME);
}

} // namespace tavrel
