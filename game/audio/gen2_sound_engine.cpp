/*
 * Starts and stops the channels that update_sound() later plays. A request finds its bank with
 * source_of(), then load_header() resets each channel named in the record's header, points it at
 * its program and lets the caller's function switch it on. Cries put the volume aside in
 * last_volume and raise it, so whatever ends or replaces one goes through end_cry() while the
 * cry's channel is still on. Both noise channels share one drum stream, which new music stops.
 */
#include "game/audio/gen2_sound_engine.h"

#include <algorithm>

#include "game/audio/sound_registers.h"
#include "game/audio/vell_apu.h"

namespace tavrel {

using namespace registers;

namespace {

constexpr int FIRST_EFFECT = Gen2SoundEngine::NUM_MUSIC_CHANNELS;

} // namespace

void Gen2SoundEngine::init_sound() {
    apu_.write(NR50, 0);
    apu_.write(NR51, 0);
    apu_.write(NR52, 0x80);
    for (int voice = SQUARE_1; voice <= NOISE; ++voice) {
        clear_voice(voice);
    }
    // A fresh Channel has tempo 256, which load_channel() relies on; channels at rest get 0
    // instead.
    for (Channel& channel : channels) {
        channel = {};
        channel.tempo = 0;
    }
    last_volume = 0;
    sound_output = 0;
    sfx_priority = 0;
    pitch_sweep_value_ = 0;
    low_health_alarm = 0;
    music_fade_ = 0;
    music_fade_count_ = 0;
    music_fade_record_ = {};
    music_fade_sounds_.reset();
    cry_pitch_ = 0;
    cry_length_ = 0;
    cry_tracks = 0;
    stereo_panning_mask = 0;
    cur_sfx = 0;
    stop_drum();
    music_drumkit_ = 0;
    sfx_drumkit_ = 0;
    // Only the stored value changes: NR50 stays 0 until update_sound() writes it, which
    // music_playing allows from here on.
    volume = MAX_VOLUME;
    music_playing = true;
}

// Empty when the bank is negative, no assets are set or the cartridge lacks the bank. The Source
// shares ownership of the assets, because its program pointer leads into them.
std::optional<Gen2SoundEngine::Source> Gen2SoundEngine::source_of(const Sound& record) const {
    const SoundBank* const program =
        record.bank >= 0 && sounds_ ? sounds_->bank(record.bank) : nullptr;
    if (program == nullptr) {
        return std::nullopt;
    }
    return Source{std::max(0, record.index), record.bank, sounds_, program};
}

// Reads a three-byte entry: the channel in the low three bits, then the program's address, low
// byte first. The bytes 05 00 40 give channel 5 and address 0x4000.
int Gen2SoundEngine::load_channel(int address, const Source& source) {
    const int index = source.program->at(address) & 7;
    // The reset below wipes the cry flag by which end_cry() knows that a volume waits to be
    // restored, so this must come first.
    if (index == FIRST_EFFECT) {
        end_cry();
    }
    Channel& loaded = channels[static_cast<std::size_t>(index)];
    // The note duration becomes 0, so the channel reads its first command at the next update.
    loaded = {};
    loaded.note_length = 1;
    loaded.music_id = source.music_id;
    loaded.music_bank = source.music_bank;
    loaded.music_address = static_cast<std::uint16_t>(source.program->at(address + 1) |
                                                      source.program->at(address + 2) << 8);
    loaded.sounds = source.sounds;
    loaded.program = source.program;
    return index;
}

// The top two bits of the first byte hold the channel count less one: 0xC0 gives 3 + 1 = 4
// entries. That byte is also the first entry's channel byte, which is why load_channel() masks it.
// The start function runs after loading, since loading would erase the flags it sets.
template <typename Start>
void Gen2SoundEngine::load_header(const Sound& record, const Source& source, Start start) {
    const int address = std::max(0, record.address);
    const int count = (source.program->at(address) >> 6) + 1;
    for (int entry = 0; entry < count; ++entry) {
        start(load_channel(address + 3 * entry, source));
    }
}

void Gen2SoundEngine::start_channel(int index) {
    Channel& started = channels[static_cast<std::size_t>(index)];
    // One bit per side: channel 6 has voice 2, so 0x11 << 2 gives 0x44.
    started.tracks = default_tracks(index);
    started.channel_on = true;
}

void Gen2SoundEngine::clear_voice(int voice) {
    const int block = VOICE_BLOCKS[voice];
    apu_.write(block, 0);
    apu_.write(block + 1, 0);
    // For the square and noise voices 8 is an envelope of volume zero that keeps the converter
    // powered; the restart bit below then makes the voice take it up.
    apu_.write(block + 2, 8);
    apu_.write(block + 3, 0);
    apu_.write(block + 4, 0x80);
}

void Gen2SoundEngine::stop_drum() {
    drum_address_ = 0;
    drum_delay_ = 0;
    drum_sounds_.reset();
}

bool Gen2SoundEngine::play_music(const Sound& record) {
    const auto source = source_of(record);
    if (!source) {
        return false;
    }
    load_header(record, *source, [this](int index) { start_channel(index); });
    // The stream may still be reading drums of the music before.
    stop_drum();
    music_drumkit_ = 0;
    music_playing = true;
    return true;
}

bool Gen2SoundEngine::play_sfx_gated(const Sound& record, bool after_wait) {
    const int id = std::max(0, record.index);
    // Lower numbers win and equal ones restart: while 20 runs, 35 is refused but 20 and 12 start.
    // cur_sfx can outlast its effect, hence the check that one is active.
    if (!after_wait && sfx_active() && cur_sfx < id) {
        return false;
    }
    cur_sfx = id;
    return play_sfx(record);
}

bool Gen2SoundEngine::play_sfx(const Sound& record) {
    const auto source = source_of(record);
    if (!source) {
        return false;
    }
    // Must precede the loop, which turns off the channel that end_cry() looks at.
    end_cry();
    for (int index = FIRST_EFFECT; index < NUM_CHANNELS; ++index) {
        Channel& running = channels[static_cast<std::size_t>(index)];
        if (running.channel_on) {
            running.channel_on = false;
            silence_effect(voice_of(index));
        }
    }
    load_header(record, *source, [this](int index) {
        channels[static_cast<std::size_t>(index)].sfx = true;
        start_channel(index);
    });
    music_playing = true;
    // Music goes on beneath an effect, where a cry would make it rest.
    sfx_priority = 0;
    return true;
}

/// Unlike clear_voice() this leaves the registers before the length alone, but ends a sweep.
void Gen2SoundEngine::silence_effect(int voice) {
    const int block = VOICE_BLOCKS[voice];
    if (voice == WAVE) {
        apu_.write(block, 0);
    }
    apu_.write(block + 1, 0);
    apu_.write(block + 2, 8);
    apu_.write(block + 3, 0);
    apu_.write(block + 4, 0x80);
    if (voice == SQUARE_1) {
        pitch_sweep_value_ = 0;
        apu_.write(NR10, 0);
    } else if (voice == NOISE) {
        // The next noise channel would otherwise go on with the ended effect's drums.
        drum_address_ = 0;
    }
}

// Without stereo this is play_sfx() and ends the other effects. In stereo only the channels in the
// header are replaced.
bool Gen2SoundEngine::play_stereo_sfx(const Sound& record) {
    if (!stereo) {
        return play_sfx(record);
    }
    const auto source = source_of(record);
    if (!source) {
        return false;
    }
    load_header(record, *source, [this](int index) {
        Channel& started = channels[static_cast<std::size_t>(index)];
        started.sfx = true;
        // Channel 5 has 0x22, so a mask of 0xF0 leaves 0x20, a single side.
        started.tracks = default_tracks(index) & stereo_panning_mask;
        started.channel_on = true;
    });
    music_playing = true;
    return true;
}

bool Gen2SoundEngine::play_cry(const Sound& record) {
    const auto source = source_of(record);
    if (!source) {
        return false;
    }
    // A record without its own pitch or length takes the values of the cry before it, or 0 after
    // init_sound().
    cry_pitch_ = record.cry_pitch.value_or(cry_pitch_);
    cry_length_ = record.cry_length.value_or(cry_length_);
    load_header(record, *source, [this](int index) {
        Channel& started = channels[static_cast<std::size_t>(index)];
        started.cry = true;
        started.pitch_offset_enabled = true;
        // bend_note() adds this in 16 bits, so a negative pitch lowers the frequency by wrapping:
        // 0x0700 + 0xFFFE gives 0x06FE.
        started.pitch_offset = static_cast<std::uint16_t>(cry_pitch_);
        // The noise channel keeps the default tempo of 256.
        if (voice_of(index) != NOISE) {
            started.tempo = static_cast<std::uint16_t>(cry_length_);
        }
        start_channel(index);
        // Comes after start_channel(), which sets the tracks to both sides.
        if (stereo && stereo_panning_mask != 0) {
            started.tracks &= cry_tracks;
        }
    });
    // Zero means that nothing is put aside. A volume already waiting must not be replaced by the
    // raised one.
    if (last_volume == 0) {
        last_volume = volume;
        volume = MAX_VOLUME;
    }
    sfx_priority = 1;
    music_playing = true;
    return true;
}

// Only the first effect channel is asked, so it alone decides when a cry is over.
bool Gen2SoundEngine::cry_sounds() const {
    const Channel& first = channels[FIRST_EFFECT];
    return first.channel_on && first.cry;
}

/// The volume from before a cry returns, whether it has come to its end or is cut short.
void Gen2SoundEngine::end_cry() {
    if (cry_sounds()) {
        // With 0x55 put aside, volume falls from 0x77 to 0x55, and the 0 left behind lets the next
        // cry save anew.
        volume = std::exchange(last_volume, 0);
        sfx_priority = 0;
    }
}

// During a cry the level goes to last_volume, from where end_cry() fetches it.
void Gen2SoundEngine::set_volume(int level) {
    const bool later = cry_sounds();
    last_volume = static_cast<std::uint8_t>(later ? level : 0);
    volume = later ? volume : static_cast<std::uint8_t>(level);
}

void Gen2SoundEngine::sfx_channels_off() {
    end_cry();
    for (int index = FIRST_EFFECT; index < NUM_CHANNELS; ++index) {
        Channel& freed = channels[static_cast<std::size_t>(index)];
        freed.channel_on = false;
        freed.subroutine = false;
        freed.looping = false;
        freed.sfx = false;
        freed.noise = false;
        freed.cry = false;
    }
    pitch_sweep_value_ = 0;
}

// Replaces a fade under way. The assets are kept along with the record, so the next music comes
// from the cartridge set now even if another is set meanwhile.
void Gen2SoundEngine::start_fade(int frames, const Sound& next) {
    music_fade_ = frames & MAX_FADE_FRAMES;
    music_fade_count_ = 0;
    music_fade_record_ = next;
    music_fade_sounds_ = sounds_;
}

bool Gen2SoundEngine::music_channels_active() const {
    return std::any_of(channels.begin(), channels.begin() + FIRST_EFFECT,
                       [](const Channel& channel) { return channel.channel_on; });
}

bool Gen2SoundEngine::sfx_active() const {
    return std::any_of(channels.begin() + FIRST_EFFECT, channels.end(),
                       [](const Channel& channel) { return channel.channel_on; });
}

// With 8 frames and volume 0x77 the first update lowers to 0x66 and each later step comes 9
// updates on. Volume 0 is reached at update 55, and at 64 the engine is reset and the next music
// starts.
void Gen2SoundEngine::step_fade() {
    if (music_fade_ == 0) {
        return;
    }
    if (music_fade_count_ != 0) {
        --music_fade_count_;
        return;
    }
    music_fade_count_ = music_fade_;
    // The lower side's level is taken for both sides.
    int level = volume & 7;
    if (level != 0) {
        --level;
        volume = static_cast<std::uint8_t>(level << 4 | level);
        return;
    }
    // Moved out first, because init_sound() clears both.
    const Sound next = std::move(music_fade_record_);
    const SharedSoundAssets sounds = std::move(music_fade_sounds_);
    init_sound();
    if (next) {
        set_assets(sounds);
        play_music(next);
    }
}

} // namespace tavrel
