/*
 * Decodes the interface's sounds from WAV resources and mixes them into a sample stream. The first
 * play() opens the stream and reads the sounds; later calls put a sound into a voice, and tick()
 * turns the voices into samples. A voice points into sounds_, so that map must not lose entries
 * while something sounds. Nothing is heard until a tick has followed the opening of the stream.
 */
#include "game/launcher/look/launcher_audio.h"

#include <QFile>
#include <cmath>

#include "game/launcher/kit/launcher_kit.h"

namespace tavrel {

namespace {

constexpr const char* SOUNDS[] = {"hover", "click", "insert", "eject", "power", "error"};
constexpr int AHEAD = SampleStream::RATE / 25; // queued while something sounds: 40 ms
constexpr int PATIENCE_TICKS = 30;

// Goes from the last byte to the first, so the bytes 34 12 give 0x1234. The caller makes sure that
// `count` bytes are there.
std::uint32_t little_endian(ByteView bytes, std::size_t at, int count) {
    std::uint32_t value = 0;
    for (int i = count - 1; i >= 0; --i) {
        value = value << 8 | bytes[at + static_cast<std::size_t>(i)];
    }
    return value;
}

bool names(ByteView bytes, std::size_t at, std::string_view tag) {
    return std::equal(tag.begin(), tag.end(), bytes.begin() + static_cast<std::ptrdiff_t>(at));
}

} // namespace

// Walks the chunks of the file and skips those it does not know. The "fmt " chunk has to come
// before "data": samples whose form has not been confirmed are passed over, and the result is
// empty.
std::vector<float> read_interface_sound(ByteView file) {
    constexpr std::size_t HEADER = 12, CHUNK_HEADER = 8;
    if (file.size() < HEADER || !names(file, 0, "RIFF") || !names(file, 8, "WAVE")) {
        return {};
    }
    bool known = false;
    for (std::size_t at = HEADER; at + CHUNK_HEADER <= file.size();) {
        const std::size_t body = at + CHUNK_HEADER;
        // A chunk that claims more than the file holds is cut to what is left, so no read below
        // goes past the end.
        const std::size_t size =
            std::min<std::size_t>(little_endian(file, at + 4, 4), file.size() - body);
        // The last field read lies at bytes 14 and 15, hence at least 16.
        if (names(file, at, "fmt ") && size >= 16) {
            // Format 1 is plain PCM; then come one channel, the rate and 16 bits a sample.
            known = little_endian(file, body, 2) == 1 && little_endian(file, body + 2, 2) == 1 &&
                    little_endian(file, body + 4, 4) == SampleStream::RATE &&
                    little_endian(file, body + 14, 2) == 16;
        } else if (names(file, at, "data") && known) {
            std::vector<float> samples(size / 2);
            for (std::size_t i = 0; i < samples.size(); ++i) {
                // The cast to 16 signed bits brings back the sign: 0xFFFF is -1, not 65535.
                // Dividing by 32768 maps -32768 to exactly -1.
                samples[i] = static_cast<float>(
                                 static_cast<std::int16_t>(little_endian(file, body + i * 2, 2))) /
                             32768.0F;
            }
            return samples;
        }
        // RIFF pads chunks to an even length: a body of 5 bytes takes up 6.
        at = body + size + size % 2;
    }
    return {};
}

Gen2LauncherAudio::Gen2LauncherAudio(const Gen2Options& options, Log& log, OpenStream open_stream)
    : options_(options), log_(log), open_stream_(std::move(open_stream)) {}

void Gen2LauncherAudio::read_sounds() {
    for (const char* const name : SOUNDS) {
        QFile file(QString(":/assets/launcher/sfx/%1.wav").arg(name));
        const QByteArray bytes = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
        Samples samples =
            read_interface_sound({reinterpret_cast<const std::uint8_t*>(bytes.constData()),
                                  static_cast<std::size_t>(bytes.size())});
        // A missing file and one of the wrong form both end here. The name stays out of the map,
        // and play() then passes over it.
        if (samples.empty()) {
            log_.warning("launcher", std::string("There is no sound \"") + name + "\".");
        } else {
            sounds_[name] = std::move(samples);
        }
    }
}

Gen2LauncherAudio* Gen2LauncherAudio::create(QQmlEngine* engine, QJSEngine*) {
    return LauncherKit::lend(LauncherKit::of(*engine).sounds());
}

void Gen2LauncherAudio::play(const QString& name) {
    // If the device does not open, stream_ stays null and the next request tries again.
    if (!stream_) {
        stream_ = open_stream_ ? open_stream_() : nullptr;
        capacity_ = stream_ ? stream_->room() : 0;
        if (sounds_.empty()) {
            read_sounds();
        }
        return;
    }
    const auto sound = sounds_.find(name);
    // awake_ is set by the first tick after the opening, which keeps the other requests of that
    // moment silent.
    if (!awake_ || muted_ || sound == sounds_.end() || options_.sfx_volume <= 0) {
        return;
    }
    const double volume = std::min(options_.sfx_volume, Gen2Options::MAX_VOLUME);
    voices_[static_cast<std::size_t>(next_)] = {
        &sound->second, 0, static_cast<float>(volume / Gen2Options::MAX_VOLUME)};
    // Voices are taken in turn, whether or not the one reached has ended; after the last comes the
    // first again.
    next_ = (next_ + 1) % VOICES;
}

void Gen2LauncherAudio::tick() {
    if (!stream_) {
        return;
    }
    awake_ = true;
    const auto sounding = [](const Voice& voice) { return voice.sound != nullptr; };
    if (std::none_of(voices_.begin(), voices_.end(), sounding)) {
        return;
    }
    stream_->start();
    const int room = stream_->room();
    // The largest room seen stands for an empty queue, so capacity_ - room is what is still
    // queued.
    capacity_ = std::max(capacity_, room);
    // A short queue, so that the next press is heard at once.
    const int count = std::min(room, AHEAD - (capacity_ - room));
    if (count <= 0) {
        // The 31st tick in a row without room drops all voices.
        if (++unheard_ticks_ > PATIENCE_TICKS) {
            voices_ = {}; // a click that comes late would only surprise
            unheard_ticks_ = 0;
        }
        return;
    }
    unheard_ticks_ = 0;
    std::vector<StereoSample> mix(static_cast<std::size_t>(count));
    // The sounds have one channel, so they are summed in `left` alone; a voice that reaches its
    // end frees itself in the middle of the mix.
    for (Voice& voice : voices_) {
        for (std::size_t i = 0; voice.sound && i < mix.size(); ++i) {
            mix[i].left += (*voice.sound)[voice.at] * voice.gain;
            if (++voice.at >= voice.sound->size()) {
                voice.sound = nullptr;
            }
        }
    }
    // Limited after the summing, not voice by voice: 0.7 and 0.6 give 1.3, which becomes 1. Then
    // the right side gets its copy.
    for (StereoSample& sample : mix) {
        sample.left = sample.right = std::clamp(sample.left, -1.0F, 1.0F);
    }
    stream_->push(mix);
}

} // namespace tavrel
