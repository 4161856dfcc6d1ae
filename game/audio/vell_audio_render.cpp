/*
 * Renders one sound to samples in memory and can save samples as a wave file. The sound's
 * generation picks the driver, which starts the sound on a chip made for that call; run then steps
 * the driver once a frame and gathers what the chip plays. Chip and engine end with the call, so
 * they carry nothing over to the next sound. A sound that can't start comes back as a failure with
 * a reason and no samples.
 */
#include "game/audio/vell_audio_render.h"

#include <algorithm>
#include <limits>

#include "game/audio/gen1_sound_engine.h"
#include "game/audio/gen2_sound_engine.h"
#include "game/audio/vell_apu.h"
#include "game/core/files/files.h"

namespace tavrel::VellAudioRender {
namespace {

constexpr int CHANNELS = 2;
constexpr int SAMPLE_BYTES = 2;
constexpr int DEFAULT_CRY_LENGTH = 128;

RenderedSound failure(const char* reason) {
    RenderedSound sound;
    sound.ok = false;
    sound.reason = reason;
    return sound;
}

// The step runs before the block is taken, so what the driver writes in a frame is heard in that
// same frame. A count below one becomes one; 60 frames give 60 * 548 * 2 = 65760 values.
template <typename Step>
RenderedSound run(VellApu& apu, int frames, Step step) {
    RenderedSound sound;
    sound.frames = std::max(1, frames);
    sound.pcm.reserve(static_cast<std::size_t>(sound.frames) * VellApu::SAMPLES_PER_FRAME *
                      CHANNELS);
    for (int frame = 0; frame < sound.frames; ++frame) {
        apu.trace_frame = frame;
        step();
        const auto block = apu.render_frame_pcm();
        sound.pcm.insert(sound.pcm.end(), block.begin(), block.end());
    }
    for (const std::string& line : apu.trace_lines) {
        sound.trace += line + '\n';
    }
    return sound;
}

bool start(Gen2SoundEngine& engine, const Sound& sound) {
    switch (sound.kind) {
        case SoundKind::CRY:
            return engine.play_cry(sound);
        case SoundKind::STEREO_EFFECT:
            // The mask has to be in place before the call that starts the effect.
            engine.stereo_panning_mask = static_cast<std::uint8_t>(sound.track_mask);
            return engine.play_stereo_sfx(sound);
        case SoundKind::MUSIC:
        case SoundKind::BATTLE_MUSIC:
            return engine.play_music(sound);
        case SoundKind::EFFECT:
        case SoundKind::WAITED_EFFECT:
        case SoundKind::FLUTE:
            break;
    }
    return engine.play_sfx(sound);
}

// Lowest byte first, as wave files want it: 44 in four bytes is 44, 0, 0, 0.
void put(Bytes& out, std::uint32_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) {
        out.push_back(static_cast<std::uint8_t>(value >> (8 * i)));
    }
}

void put(Bytes& out, std::string_view name) {
    out.insert(out.end(), name.begin(), name.end());
}

RenderedSound render_gen1(const Sound& sound, int frames, bool trace) {
    VellApu apu;
    Gen1SoundEngine engine(apu);
    engine.set_assets(sound.assets);
    const int bank = sound.bank > 0 ? sound.bank : Gen1SoundEngine::GENERAL_BANK;
    if (!engine.bank_is_registered(bank) || sound.sound_id <= 0) {
        return failure("audio_record_unplayable");
    }
    engine.audio_rom_bank = bank;
    // The stop goes out before tracing is switched on, so its writes stay out of the trace. The
    // modifiers below must be set before the sound itself starts.
    engine.play_sound(Gen1SoundEngine::SFX_STOP_ALL_MUSIC);
    engine.frequency_modifier = static_cast<std::uint8_t>(sound.cry_pitch.value_or(0));
    engine.tempo_modifier =
        static_cast<std::uint8_t>(sound.cry_length.value_or(DEFAULT_CRY_LENGTH));
    apu.tracing = trace;
    engine.play_sound(sound.sound_id);
    return run(apu, frames, [&engine] { engine.update_music(); });
}

} // namespace

RenderedSound render(const Sound& sound, int frames, const Settings& settings) {
    if (!sound) {
        return failure("audio_data_unavailable");
    }
    if (sound.assets && sound.assets->generation == 1) {
        return render_gen1(sound, frames, settings.trace);
    }
    VellApu apu;
    Gen2SoundEngine engine(apu);
    engine.stereo = settings.stereo;
    engine.set_assets(sound.assets);
    apu.tracing = settings.trace;
    engine.init_sound();
    if (!start(engine, sound)) {
        return failure("audio_record_unplayable");
    }
    return run(apu, frames, [&engine] { engine.update_sound(); });
}

Result write_wav(const std::filesystem::path& path, std::span<const std::int32_t> pcm) {
    constexpr std::uint32_t HEADER_SIZE = 44;
    // The file's sizes are 32-bit fields, so header and data together must fit in one: at most
    // 2147483625 samples.
    if (pcm.size() > (std::numeric_limits<std::uint32_t>::max() - HEADER_SIZE) / SAMPLE_BYTES) {
        return Result::failure("too_large", text_of_path(path));
    }
    const auto size = static_cast<std::uint32_t>(pcm.size() * SAMPLE_BYTES);
    Bytes out;
    out.reserve(HEADER_SIZE + size);
    put(out, "RIFF");
    // Counts only what follows this field, so the first eight bytes are left out: 1000 samples
    // give 36 + 2000 = 2036.
    put(out, HEADER_SIZE - 8 + size, 4);
    put(out, "WAVEfmt ");
    put(out, 16, 4); // length of this block
    put(out, 1, 2);  // whole numbers
    put(out, CHANNELS, 2);
    put(out, VellApu::SAMPLE_RATE, 4);
    put(out, VellApu::SAMPLE_RATE * CHANNELS * SAMPLE_BYTES, 4);
    put(out, CHANNELS * SAMPLE_BYTES, 2);
    put(out, 8 * SAMPLE_BYTES, 2);
    put(out, "data");
    put(out, size, 4);
    for (const std::int32_t sample : pcm) {
        // Rendered samples may pass full scale; without the clamp 40000 would wrap to -25536.
        put(out, static_cast<std::uint32_t>(std::clamp(sample, -32768, 32767)), SAMPLE_BYTES);
    }
    return write_file(path, out);
}

} // namespace tavrel::VellAudioRender
