#include "platform/sdl_stream.h"

#include <SDL.h>
#include <dlfcn.h>

#include <algorithm>
#include <thread>

namespace tavrel {

namespace {

constexpr int CAPACITY = static_cast<int>(SampleStream::RATE * SampleStream::BUFFER_SECONDS);
constexpr int DEVICE_SAMPLES = 512; // what the device takes at a time: a frame's worth at most

/// A sound server keeps no more in hand than SDL asks for, which is what the device takes at a
/// time: any hurry elsewhere on the machine would click. Who has chosen otherwise keeps that, and
/// programs that this one starts have a choice of their own.
class Reserve {
public:
    Reserve() { setenv(NAME, "30", 0); }
    ~Reserve() {
        if (!chosen_) {
            unsetenv(NAME);
        }
    }

private:
    static constexpr const char* NAME = "PULSE_LATENCY_MSEC";
    const bool chosen_ = getenv(NAME) != nullptr;
};

/// Keeps the device's own thread from what it shares with this one.
class Lock {
public:
    explicit Lock(SDL_AudioDeviceID device) : device_(device) { SDL_LockAudioDevice(device_); }
    ~Lock() { SDL_UnlockAudioDevice(device_); }
    Lock(const Lock&) = delete;
    Lock& operator=(const Lock&) = delete;

private:
    const SDL_AudioDeviceID device_;
};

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

bool SdlDevice::play(SdlStream& stream) {
    constexpr int PATIENCE_MS = 3000;
    if (refused_ && (!had_one_ || SDL_GetTicks64() - refused_at_ < PATIENCE_MS)) {
        return false;
    }
    if (SDL_GetAudioDeviceStatus(device_) == SDL_AUDIO_STOPPED) { // none yet, or pulled out
        close();
        if (closing()) {
            return false;
        }
        open();
    }
    if (device_ != 0) {
        const Lock lock(device_);
        heard_.push_back(&stream);
    }
    SDL_PauseAudioDevice(device_, 0);
    return device_ != 0;
}

/// Keeps the device: closing it would hold the caller up for several frames.
void SdlDevice::silence(SdlStream& stream) {
    const Lock lock(device_);
    std::erase(heard_, &stream);
    if (heard_.empty()) {
        SDL_PauseAudioDevice(device_, 1);
    }
}

bool SdlDevice::plays(const SdlStream& stream) const {
    return SDL_GetAudioDeviceStatus(device_) == SDL_AUDIO_PLAYING &&
           std::ranges::find(heard_, &stream) != heard_.end();
}

void SdlDevice::open() {
    SDL_SetMainReady();
    running_ = running_ || SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
    SDL_AudioSpec wanted{};
    wanted.freq = SampleStream::RATE;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = DEVICE_SAMPLES;
    wanted.userdata = this;
    wanted.callback = [](void* device, Uint8* out, int size) {
        static_cast<SdlDevice*>(device)->mix(
            {reinterpret_cast<StereoSample*>(out),
             static_cast<std::size_t>(size) / sizeof(StereoSample)});
    };
    quieten_alsa();
    const Reserve reserve;
    device_ = running_ ? SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0) : 0;
    if (device_ == 0 && tell_refused_) {
        tell_refused_(SDL_GetError());
    }
    refused_ = device_ == 0;
    refused_at_ = SDL_GetTicks64();
    had_one_ = had_one_ || !refused_;
}

/// SDL waits for the device's thread, and that one for a sound server that may have stopped taking
/// anything: the game must go on meanwhile.
void SdlDevice::close() {
    if (device_ != 0) {
        SDL_PauseAudioDevice(device_, 1); // mixes no more
        std::packaged_task<void()> task([device = device_] { SDL_CloseAudioDevice(device); });
        closing_ = task.get_future();
        std::thread(std::move(task)).detach();
        closing_.wait_for(std::chrono::milliseconds(200));
        device_ = 0;
    }
    heard_.clear();
    refused_ = false;
    if (running_ && !closing()) {
        SDL_QuitSubSystem(SDL_INIT_AUDIO); // a sound server that has restarted is found again
        running_ = false;
    }
}

bool SdlDevice::closing() const {
    return closing_.valid() &&
           closing_.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

void SdlDevice::mix(std::span<StereoSample> out) {
    std::ranges::fill(out, StereoSample());
    for (SdlStream* const stream : heard_) {
        std::vector<StereoSample>& queue = stream->queue_;
        const std::size_t count = std::min(out.size(), queue.size());
        for (std::size_t i = 0; i < count; ++i) {
            out[i].left += queue[i].left;
            out[i].right += queue[i].right;
        }
        queue.erase(queue.begin(), queue.begin() + static_cast<std::ptrdiff_t>(count));
    }
    for (StereoSample& sample : out) {
        sample.left = std::clamp(sample.left, -1.0F, 1.0F);
        sample.right = std::clamp(sample.right, -1.0F, 1.0F);
    }
}

void SdlStream::start() {
    if (!playing()) {
        stop();
        device_->play(*this);
    }
}

void SdlStream::stop() {
    device_->silence(*this);
    queue_.clear();
}

void SdlStream::discard() {
    device_->close();
    queue_.clear();
}

bool SdlStream::playing() const {
    return device_->plays(*this);
}

int SdlStream::room() const {
    if (!playing()) {
        return 0;
    }
    const Lock lock(device_->device_);
    return std::max(CAPACITY - static_cast<int>(queue_.size()), 0);
}

void SdlStream::push(std::span<const StereoSample> samples) {
    const auto fitting =
        static_cast<std::ptrdiff_t>(std::min(samples.size(), static_cast<std::size_t>(room())));
    const Lock lock(device_->device_);
    queue_.insert(queue_.end(), samples.begin(), samples.begin() + fitting);
}

} // namespace tavrel
