/*
 * Turns sound requests into calls on the first-generation engine and steps that engine once a
 * frame. play() sorts a request into stop, music or effect, and advance_frame() then lets the
 * engine fade, sound the alarm and read its programs, in that order. A cry may borrow the alarm
 * byte and the swap sound borrows the current bank; advance_frame() gives both back once no
 * awaited effect is left. A recorded clip goes first: while it sounds, step_clip() ends the frame
 * before the engine is reached.
 */
#include "game/audio/gen1_sound_driver.h"

#include "game/audio/sound_registers.h"
#include "game/audio/vell_apu.h"
#include "game/core/sound/gen1_sfx.h"

namespace tavrel {

namespace {

constexpr int STOP = Gen1SoundEngine::SFX_STOP_ALL_MUSIC;
constexpr int CLIP_LEAD_FRAMES = 3;
constexpr int DEFAULT_CRY_LENGTH = 128;

constexpr int header_of(int id) {
    return Gen1SoundEngine::HEADER_TABLE_ADDRESS + id * Gen1SoundEngine::HEADER_ENTRY_SIZE;
}

} // namespace

std::optional<int> Gen1SoundDriver::place_of(const Sound& music) const {
    return music.sound_id > 0 ? std::optional(music.sound_id) : std::nullopt;
}

SoundResult Gen1SoundDriver::play(const Sound& sound) {
    const int id = sound.sound_id;
    if (id <= 0) {
        return failure(UNPLAYABLE);
    }
    if (id == STOP) {
        engine.play_sound(id);
        output_.music.reset();
        return silenced();
    }
    if (is_music(sound.kind)) {
        return play_music(sound);
    }
    // A sound without a pitch leaves both modifiers as they are; a pitch without a length gets
    // 128, the engine's own starting value.
    if (sound.cry_pitch) {
        engine.frequency_modifier = static_cast<std::uint8_t>(*sound.cry_pitch);
        engine.tempo_modifier =
            static_cast<std::uint8_t>(sound.cry_length.value_or(DEFAULT_CRY_LENGTH));
    }
    if (sound.kind == SoundKind::CRY) {
        park_alarm();
    }
    output_.start();
    if (sound.kind == SoundKind::FLUTE) {
        engine.play_vell_flute_in_battle(sound.channels);
    } else {
        engine.play_effect(sound.bank, id, sound.kind == SoundKind::WAITED_EFFECT);
    }
    return started(sound.kind, id, sound.bank, header_of(id));
}

SoundResult Gen1SoundDriver::play_music(const Sound& sound) {
    const int id = sound.sound_id;
    if (!sound.restart && sound.pointers.empty() && plays_already(sound)) {
        return continued();
    }
    output_.start();
    if (sound.kind == SoundKind::BATTLE_MUSIC) {
        engine.low_health_alarm = 0;
        alarm_held_.reset();
        engine.play_sound(STOP);
        output_.music.reset();
    }
    if (!engine.play_music(sound.bank, id)) {
        return failure(UNPLAYABLE);
    }
    // Without this, advance_frame() would put the old bank back over the new music's once the swap
    // sound ends.
    if (std::exchange(bank_restore_, std::nullopt)) {
        engine.mute_audio_and_pause_music = 0; // new music has a bank of its own
    }
    engine.overwrite_channel_pointers(sound.pointers);
    output_.music = PlayingMusic{sound, id};
    return started(SoundKind::MUSIC, id, sound.bank, header_of(id));
}

void Gen1SoundDriver::play_forget_swap() {
    output_.start();
    // A second swap during the first would otherwise store GENERAL_BANK as the music's bank.
    if (!bank_restore_) {
        bank_restore_ = engine.audio_rom_bank;
    }
    engine.mute_audio_and_pause_music = 1;
    engine.audio_rom_bank = Gen1SoundEngine::GENERAL_BANK;
    engine.saved_rom_bank = Gen1SoundEngine::GENERAL_BANK;
    engine.play_sound(Gen1Sfx::SFX_SWAP);
}

bool Gen1SoundDriver::fade_out(int frames) {
    if (!engine.any_channel_active()) {
        return false;
    }
    if (frames <= 0) {
        engine.play_sound(STOP);
    } else {
        engine.start_fade(frames, STOP, engine.audio_rom_bank);
    }
    return true;
}

void Gen1SoundDriver::fade_to(const Sound& music, int frames) {
    engine.start_fade(frames, music.sound_id, music.bank);
}

void Gen1SoundDriver::stop_all() {
    engine.play_sound(STOP);
    alarm_held_.reset();
}

void Gen1SoundDriver::pause_music(bool paused) {
    engine.mute_audio_and_pause_music = paused ? 1 : 0;
}

void Gen1SoundDriver::set_volume(int level) {
    output_.apu.write(registers::NR50, level);
    // fade_out_audio() writes MAX_VOLUME in each frame without a fade, so a lowered level needs
    // this flag to last.
    engine.no_audio_fade_out = level != Gen1SoundEngine::MAX_VOLUME;
}

bool Gen1SoundDriver::low_health_alarm() const {
    return (engine.low_health_alarm & Gen1SoundEngine::LOW_HEALTH_ALARM) != 0;
}

void Gen1SoundDriver::set_low_health_alarm(bool on) {
    std::uint8_t& alarm = alarm_held_ ? *alarm_held_ : engine.low_health_alarm;
    if (on) {
        alarm |= Gen1SoundEngine::LOW_HEALTH_ALARM;
    } else {
        // A sounding alarm gets the end mark instead of 0, so that do_low_health_alarm() can still
        // free its slot and silence the voice.
        const bool sounds = (alarm & Gen1SoundEngine::LOW_HEALTH_ALARM) != 0;
        alarm = sounds ? Gen1SoundEngine::DISABLE_LOW_HEALTH_ALARM : 0;
    }
}

/// In the third edition the alarm would keep a cry from its first slot.
void Gen1SoundDriver::park_alarm() {
    const SharedSoundAssets& assets = engine.assets();
    // A second cry during the first must not park again: it would store the 0 left in the engine
    // and lose the alarm.
    if (assets && assets->ostrin && !alarm_held_) {
        alarm_held_ = std::exchange(engine.low_health_alarm, 0);
    }
}

void Gen1SoundDriver::advance_frame() {
    if (step_clip()) {
        return;
    }
    engine.fade_out_audio();
    engine.do_low_health_alarm();
    // The tempo changes just before the first three voices read their next notes together, so they
    // stay in step. The request is kept and applies again at each such point.
    if (tempo_request >= 0 && engine.music_notes_ending()) {
        engine.music_tempo = static_cast<std::uint16_t>(tempo_request);
    }
    engine.update_music();
    if (engine.sound_to_finish()) {
        return;
    }
    if (alarm_held_) {
        engine.low_health_alarm = *std::exchange(alarm_held_, std::nullopt);
    }
    if (bank_restore_) {
        engine.audio_rom_bank = *std::exchange(bank_restore_, std::nullopt);
        engine.saved_rom_bank = engine.audio_rom_bank;
        engine.mute_audio_and_pause_music = 0;
    }
}

SoundResult Gen1SoundDriver::play_clip(ByteView clip) {
    output_.start();
    drop_clip(); // the new one must not take the old one's wave for that of the music
    clip_ = Clip{Bytes(clip.begin(), clip.end()), CLIP_LEAD_FRAMES};
    constexpr std::size_t STEP = Gen1SoundEngine::CLIP_BITS_PER_FRAME;
    SoundResult result;
    result.played = true;
    // Rounds up: one bit more than a full STEP counts as another frame. An empty clip gives the 3
    // lead frames alone.
    result.frames = CLIP_LEAD_FRAMES + static_cast<int>((clip.size() * 8 + STEP - 1) / STEP);
    return result;
}

void Gen1SoundDriver::drop_clip() {
    // Before it has begun, a clip has saved no wave or volume, so there is nothing to hand back.
    if (clip_ && clip_->begun) {
        engine.end_zumbrel_clip();
        output_.apu.start_pcm({}, 1);
    }
    clip_.reset();
}

/// Whether a clip sounds, which keeps the engine still.
bool Gen1SoundDriver::step_clip() {
    if (!clip_) {
        return false;
    }
    // With a lead of 3, the first three calls let the engine run and the fourth starts the clip.
    if (clip_->lead > 0) {
        --clip_->lead;
        return false;
    }
    if (!clip_->begun) {
        clip_->begun = true;
        engine.begin_zumbrel_clip(std::move(clip_->bits));
        return true;
    }
    output_.apu.advance_pcm_frame();
    if (output_.apu.pcm_active()) {
        return true;
    }
    // The clip has run out; returning false lets the engine step in this same frame.
    engine.end_zumbrel_clip();
    clip_.reset();
    return false;
}

} // namespace tavrel
