#include "game/audio/gen2_audio_player.h"

#include <array>
#include <utility>

#include "game/audio/sound_registers.h"
#include "game/core/sound/gen1_sfx.h"
#include "game/data/game_data.h"
#include "game/data/world/sound_data.h"

namespace tavrel {
namespace {

constexpr std::string_view UNAVAILABLE = "audio_data_unavailable";
constexpr std::string_view UNPLAYABLE = "audio_record_unplayable";
constexpr int CLIP_LEAD_FRAMES = 3;
constexpr int DEFAULT_CRY_LENGTH = 128;

bool is_music(SoundKind kind) {
    return kind == SoundKind::MUSIC || kind == SoundKind::BATTLE_MUSIC;
}

SoundResult failure(std::string_view reason) {
    SoundResult result;
    result.ok = false;
    result.reason = reason;
    return result;
}

SoundResult started(SoundKind kind, int index, int bank, int address) {
    SoundResult result;
    result.played = true;
    result.ready = true;
    result.kind = kind;
    result.index = index;
    result.bank = bank;
    result.address = address;
    return result;
}

SoundResult silenced() {
    SoundResult result;
    result.played = true;
    result.stopped = true;
    return result;
}

SoundResult continued() {
    SoundResult result;
    result.continued = true;
    return result;
}

} // namespace

bool Gen2AudioPlayer::Music::is(const Sound& other, int other_place) const {
    const SharedSoundAssets &own = sound.assets, &others = other.assets;
    return sound.bank == other.bank && place == other_place && own && others &&
           (own == others || own->cartridge == others->cartridge);
}

/// The driver of the assets' generation takes over.
void Gen2AudioPlayer::use(const SharedSoundAssets& assets) {
    if (assets && assets->generation == 1) {
        generation_ = 1;
        gen1_.set_assets(assets);
    } else {
        drop_clip(); // only the first generation's frames would ever bring it to its end
        generation_ = 2;
        gen2_.set_assets(assets);
    }
}

SoundResult Gen2AudioPlayer::play(const Sound& sound) {
    if (!sound) {
        return failure(UNAVAILABLE);
    }
    use(sound.assets);
    return gen1_in_use() ? play_gen1(sound) : play_gen2(sound);
}

SoundResult Gen2AudioPlayer::play_gen2(const Sound& sound) {
    if (is_music(sound.kind)) {
        if (sound.index != 0 && !sound.restart && music_ && music_->is(sound, sound.address)) {
            return continued();
        }
        gen2_.init_sound();
        music_.reset();
        if (sound.index == 0) {
            return silenced();
        }
    }
    start_output();
    if (!start_gen2(sound)) {
        if (is_music(sound.kind) || sound.kind == SoundKind::CRY ||
            sound.kind == SoundKind::STEREO_EFFECT) {
            return failure(UNPLAYABLE);
        }
        SoundResult result;
        result.refused = true;
        return result;
    }
    if (is_music(sound.kind)) {
        music_ = Music{sound, sound.address};
    }
    return started(sound.kind, sound.index, sound.bank, sound.address);
}

bool Gen2AudioPlayer::start_gen2(const Sound& sound) {
    const auto mask = static_cast<std::uint8_t>(sound.track_mask);
    switch (sound.kind) {
        case SoundKind::MUSIC:
        case SoundKind::BATTLE_MUSIC:
            return gen2_.play_music(sound);
        case SoundKind::CRY:
            gen2_.cry_tracks = mask;
            gen2_.stereo_panning_mask = mask != 0 ? 1 : 0;
            return gen2_.play_cry(sound);
        case SoundKind::STEREO_EFFECT:
            gen2_.stereo_panning_mask = mask;
            return gen2_.play_stereo_sfx(sound);
        case SoundKind::WAITED_EFFECT:
            return gen2_.play_sfx_gated(sound, true);
        case SoundKind::EFFECT:
        case SoundKind::FLUTE:
            break;
    }
    return gen2_.play_sfx_gated(sound);
}

SoundResult Gen2AudioPlayer::play_gen1(const Sound& sound) {
    const int id = sound.sound_id;
    if (id <= 0) {
        return failure(UNPLAYABLE);
    }
    if (id == Gen1SoundEngine::SFX_STOP_ALL_MUSIC) {
        gen1_.play_sound(id);
        music_.reset();
        return silenced();
    }
    const int header =
        Gen1SoundEngine::HEADER_TABLE_ADDRESS + id * Gen1SoundEngine::HEADER_ENTRY_SIZE;
    if (is_music(sound.kind)) {
        if (!sound.restart && sound.pointers.empty() && music_ && music_->is(sound, id)) {
            return continued();
        }
        start_output();
        if (sound.kind == SoundKind::BATTLE_MUSIC) {
            gen1_.low_health_alarm = 0;
            gen1_alarm_held_.reset();
            gen1_.play_sound(Gen1SoundEngine::SFX_STOP_ALL_MUSIC);
            music_.reset();
        }
        if (!gen1_.play_music(sound.bank, id)) {
            return failure(UNPLAYABLE);
        }
        if (std::exchange(gen1_bank_restore_, std::nullopt)) {
            gen1_.mute_audio_and_pause_music = 0; // new music has a bank of its own
        }
        gen1_.overwrite_channel_pointers(sound.pointers);
        music_ = Music{sound, id};
        return started(SoundKind::MUSIC, id, sound.bank, header);
    }
    if (sound.cry_pitch) {
        gen1_.frequency_modifier = static_cast<std::uint8_t>(*sound.cry_pitch);
        gen1_.tempo_modifier =
            static_cast<std::uint8_t>(sound.cry_length.value_or(DEFAULT_CRY_LENGTH));
    }
    if (sound.kind == SoundKind::CRY) {
        park_gen1_alarm();
    }
    start_output();
    if (sound.kind == SoundKind::FLUTE) {
        gen1_.play_vell_flute_in_battle(sound.channels);
    } else {
        gen1_.play_sound(id);
    }
    return started(sound.kind, id, sound.bank, header);
}

void Gen2AudioPlayer::play_text_sound(int id, bool cry, const GameData* data) {
    if (data == nullptr) {
        return;
    }
    const SoundData& sounds = data->sounds();
    if (cry) {
        play(sounds.cry(id));
    } else if (data->generation() != 1) {
        play(sounds.effect(id));
    } else if (id == Gen1Sfx::SFX_SWAP) {
        const bool ostrin = sounds.audio_assets()->ostrin;
        play_gen1_forget_swap(sounds.gen1_sound(ostrin ? Gen1SoundEngine::GENERAL_BANK : -1, id));
    } else {
        play(sounds.gen1_sound(-1, id));
    }
}

SoundResult Gen2AudioPlayer::play_zumbrel_clip(ByteView clip) {
    if (clip.empty()) {
        return failure(UNAVAILABLE);
    }
    generation_ = 1;
    start_output();
    drop_clip(); // the new one must not take the old one's wave for that of the music
    clip_ = Clip{Bytes(clip.begin(), clip.end()), CLIP_LEAD_FRAMES};
    constexpr std::size_t STEP = Gen1SoundEngine::CLIP_BITS_PER_FRAME;
    SoundResult result;
    result.played = true;
    result.frames = CLIP_LEAD_FRAMES + static_cast<int>((clip.size() * 8 + STEP - 1) / STEP);
    return result;
}

void Gen2AudioPlayer::drop_clip() {
    if (clip_ && clip_->begun) {
        gen1_.end_zumbrel_clip();
        apu_.start_pcm({}, 1);
    }
    clip_.reset();
}

void Gen2AudioPlayer::play_gen1_forget_swap(const Sound& sound) {
    if (!sound.assets || !sound.assets->ostrin) {
        play(sound);
        return;
    }
    if (!sound) {
        return;
    }
    use(sound.assets);
    start_output();
    if (!gen1_bank_restore_) {
        gen1_bank_restore_ = gen1_.audio_rom_bank;
    }
    gen1_.mute_audio_and_pause_music = 1;
    gen1_.audio_rom_bank = Gen1SoundEngine::GENERAL_BANK;
    gen1_.saved_rom_bank = Gen1SoundEngine::GENERAL_BANK;
    gen1_.play_sound(Gen1Sfx::SFX_SWAP);
}

bool Gen2AudioPlayer::fade_out(int frames) {
    if (gen1_in_use()) {
        if (!gen1_.any_channel_active()) {
            return false;
        }
        if (frames <= 0) {
            gen1_.play_sound(Gen1SoundEngine::SFX_STOP_ALL_MUSIC);
        } else {
            gen1_.start_fade(frames, Gen1SoundEngine::SFX_STOP_ALL_MUSIC, gen1_.audio_rom_bank);
        }
    } else if (frames > 0) {
        gen2_.start_fade(frames);
    } else {
        if (!gen2_.any_channel_active()) {
            return false;
        }
        gen2_.init_sound();
    }
    music_.reset();
    return true;
}

bool Gen2AudioPlayer::fade_to(const Sound& music, int frames) {
    if (!music) {
        return false;
    }
    use(music.assets);
    const int place = gen1_in_use() ? music.sound_id : music.address;
    if ((music_ && music_->is(music, place)) || (gen1_in_use() && place <= 0)) {
        return false;
    }
    // The second generation cannot fade over such a length: its next music would never come.
    const bool no_fade = !gen1_in_use() && (frames & Gen2SoundEngine::MAX_FADE_FRAMES) == 0;
    if (no_fade || !any_channel_active()) {
        return play(music).played;
    }
    start_output();
    if (gen1_in_use()) {
        gen1_.start_fade(frames, place, music.bank);
    } else {
        gen2_.start_fade(frames, music);
    }
    music_ = Music{music, place};
    return true;
}

void Gen2AudioPlayer::stop_effects() {
    if (gen1_in_use()) {
        gen1_.stop_sfx();
    } else {
        gen2_.sfx_channels_off();
    }
}

void Gen2AudioPlayer::stop_all() {
    drop_clip();
    gen2_.init_sound();
    gen1_.play_sound(Gen1SoundEngine::SFX_STOP_ALL_MUSIC);
    gen1_alarm_held_.reset();
    music_.reset();
    if (stream_) {
        stream_->stop();
    }
}

bool Gen2AudioPlayer::any_channel_active() const {
    return gen1_in_use() ? gen1_.any_channel_active() : gen2_.any_channel_active();
}

bool Gen2AudioPlayer::music_playing() const {
    return gen1_in_use() ? gen1_.music_channels_active() : gen2_.music_channels_active();
}

bool Gen2AudioPlayer::effect_playing() const {
    return clip_ || (gen1_in_use() ? gen1_.sound_to_finish() : gen2_.sfx_active());
}

void Gen2AudioPlayer::hold_low_volume(bool low) {
    set_master_volume(low ? LOW_VOLUME : Gen2SoundEngine::MAX_VOLUME);
}

void Gen2AudioPlayer::set_master_volume(int level) {
    if (gen1_in_use()) {
        apu_.write(registers::NR50, level);
        gen1_.no_audio_fade_out = level != Gen1SoundEngine::MAX_VOLUME;
    } else {
        gen2_.set_volume(level);
    }
}

bool Gen2AudioPlayer::low_health_alarm() const {
    const int alarm = gen1_in_use() ? gen1_.low_health_alarm : gen2_.low_health_alarm;
    return (alarm & Gen1SoundEngine::LOW_HEALTH_ALARM) != 0;
}

void Gen2AudioPlayer::set_low_health_alarm(bool on) {
    if (!gen1_in_use()) {
        gen2_.low_health_alarm =
            on ? gen2_.low_health_alarm | 1 << Gen2SoundEngine::DANGER_ON_BIT : 0;
        return;
    }
    std::uint8_t& alarm = gen1_alarm_held_ ? *gen1_alarm_held_ : gen1_.low_health_alarm;
    if (on) {
        alarm |= Gen1SoundEngine::LOW_HEALTH_ALARM;
    } else {
        const bool sounds = (alarm & Gen1SoundEngine::LOW_HEALTH_ALARM) != 0;
        alarm = sounds ? Gen1SoundEngine::DISABLE_LOW_HEALTH_ALARM : 0;
    }
}

/// In the third edition the alarm would keep a cry from its first slot.
void Gen2AudioPlayer::park_gen1_alarm() {
    const SharedSoundAssets& assets = gen1_.assets();
    if (assets && assets->ostrin && !gen1_alarm_held_) {
        gen1_alarm_held_ = std::exchange(gen1_.low_health_alarm, 0);
    }
}

void Gen2AudioPlayer::set_gen1_music_paused(bool paused) {
    if (gen1_in_use()) {
        gen1_.mute_audio_and_pause_music = paused ? 1 : 0;
    }
}

} // namespace tavrel
