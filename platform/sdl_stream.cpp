#include "platform/sdl_stream.h"

#include <SDL.h>
#include <dlfcn.h>

#include <algorithm>

namespace tavrel {

namespace {
constexpr int CAPACITY = static_cast<int>(SampleStream::RATE * SampleStream::BUFFER_SECONDS);
constexpr int DEVICE_SAMPLES = 512; // what the device takes at a time: a frame's worth at most

void keep_quiet(const char*, int, const char*, int, const char*, ...) {}

/// The system's sound library would print a page about a missing device to the terminal. It is
/// there only if SDL has loaded it.
void quieten_alsa() {
    using SetHandler = int (*)(decltype(&keep_quiet));
    void* const set = dlsym(RTLD_DEFAULT, "snd_lib_error_set_handler");
    if (set) {
        reinterpret_cast<SetHandler>(set)(keep_quiet);
    }
}
} // namespace

void SdlStream::start() {
    constexpr int PATIENCE_MS = 3000;
    if (refused_ && (!had_one_ || SDL_GetTicks64() - refused_at_ < PATIENCE_MS)) {
        return;
    }
    if (SDL_GetAudioDeviceStatus(device_) == SDL_AUDIO_STOPPED) { // none yet, or pulled out
        discard();
        open();
    }
    SDL_PauseAudioDevice(device_, 0);
}

void SdlStream::open() {
    SDL_SetMainReady();
    running_ = running_ || SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
    SDL_AudioSpec wanted{};
    wanted.freq = RATE;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = DEVICE_SAMPLES;
    quieten_alsa();
    device_ = running_ ? SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0) : 0;
    if (device_ == 0 && tell_refused_) {
        tell_refused_(SDL_GetError());
    }
    refused_ = device_ == 0;
    refused_at_ = SDL_GetTicks64();
    had_one_ = had_one_ || !refused_;
}

/// Keeps the device: closing it would hold the caller up for several frames.
void SdlStream::stop() {
    SDL_PauseAudioDevice(device_, 1);
    SDL_ClearQueuedAudio(device_);
}

void SdlStream::discard() {
    if (device_ != 0) {
        SDL_CloseAudioDevice(device_);
        device_ = 0;
    }
    refused_ = false;
    if (running_) {
        SDL_QuitSubSystem(SDL_INIT_AUDIO); // a sound server that has restarted is found again
        running_ = false;
    }
}

bool SdlStream::playing() const {
    return SDL_GetAudioDeviceStatus(device_) == SDL_AUDIO_PLAYING;
}

int SdlStream::room() const {
    if (!playing()) {
        return 0;
    }
    const auto queued = SDL_GetQueuedAudioSize(device_) / sizeof(StereoSample);
    return std::max(CAPACITY - static_cast<int>(queued), 0);
}

void SdlStream::push(std::span<const StereoSample> samples) {
    const std::size_t fitting = std::min(samples.size(), static_cast<std::size_t>(room()));
    if (fitting > 0) {
        SDL_QueueAudio(device_, samples.data(),
                       static_cast<Uint32>(fitting * sizeof(StereoSample)));
    }
}

} // namespace tavrel
