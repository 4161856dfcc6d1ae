#include "platform/sdl_stream.h"

#include <SDL.h>
#include <dlfcn.h>
#include <pulse/error.h>
#include <pulse/simple.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <string_view>
#include <thread>
#include <utility>

namespace tavrel {

namespace {

constexpr int CAPACITY = static_cast<int>(SampleStream::RATE * SampleStream::BUFFER_SECONDS);
constexpr int DEVICE_SAMPLES = 512; // what the device takes at a time: a frame's worth at most

constexpr std::chrono::milliseconds LONGEST_GOODBYE(500);

/// A sound server keeps no more in hand than SDL asks for, which is what the device takes at a
/// time: any hurry elsewhere on the machine would click. Who has chosen otherwise keeps that. ALSA
/// reaches the same server, but fills a longer queue: with this reserve it would wait forever.
///
/// Only the environment tells the server's library. A name that came and went there would be a
/// danger to threads that read it; this one stays, and has a value only while a device is opened.
/// Programs that this one starts are told nothing.
char reserve[] = "PULSE_LATENCY_MSEC=\0\0";

void set_reserve(const char* milliseconds) {
    std::strcpy(std::strchr(reserve, '=') + 1, milliseconds);
}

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

/// SDL would crash in its beginning while PulseAudio has no sink.
bool is_pulse_without_sink() {
    const char* const driver = SDL_getenv("SDL_AUDIODRIVER");
    if (driver && !std::strstr(driver, "pulseaudio")) {
        return false;
    }
    const pa_sample_spec format{PA_SAMPLE_S16LE, SampleStream::RATE, 2};
    int error = 0;
    pa_simple* const stream = pa_simple_new(nullptr, "tavrel", PA_STREAM_PLAYBACK, nullptr,
                                            "tavrel", &format, nullptr, nullptr, &error);
    if (stream) {
        pa_simple_free(stream);
    }
    return !stream && error == PA_ERR_NOENTITY;
}

/// Not as a subsystem: the main thread counts those, for the pads.
bool begin_sound() {
    if (is_pulse_without_sink()) {
        SDL_SetError("PulseAudio has no sink");
        return false;
    }
    return SDL_AudioInit(nullptr) == 0;
}

} // namespace

SdlDevice::SdlDevice(Refused refused, std::chrono::milliseconds patience)
    : tell_refused_(std::move(refused)), patience_(patience) {
    const std::string name(reserve, std::strchr(reserve, '='));
    if (!std::getenv(name.c_str())) {
        putenv(reserve);
    }
}

/// A server that has stopped keeps its thread, and the program ends all the same.
SdlDevice::~SdlDevice() {
    const auto wait = [this] {
        if (asked_.valid()) {
            asked_.wait_for(LONGEST_GOODBYE);
        }
    };
    wait();
    if (answered()) {
        close();
        wait();
    }
}

void SdlDevice::play(SdlStream& stream) {
    if (!answered()) {
        return;
    }
    if (device_ == 0) {
        if (std::chrono::steady_clock::now() >= next_try_) {
            open();
        }
        return;
    }
    if (SDL_GetAudioDeviceStatus(device_) == SDL_AUDIO_STOPPED) { // pulled out
        close();
        return;
    }
    const Lock lock(device_);
    heard_.push_back(&stream);
    SDL_PauseAudioDevice(device_, 0);
}

/// Keeps the device: with a new one the next sound would come late.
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
    ask([wanted] {
        Answer answer;
        if (begin_sound()) {
            quieten_alsa();
            set_reserve(SDL_GetCurrentAudioDriver() == std::string_view("pulseaudio") ? "30" : "");
            answer.device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
            set_reserve("");
        }
        if (answer.device == 0) {
            answer.problem = SDL_GetError();
            SDL_AudioQuit(); // a sound server that starts later is found only by a new beginning
        }
        return answer;
    });
}

void SdlDevice::close() {
    if (device_ != 0) {
        SDL_PauseAudioDevice(device_, 1); // mixes no more
        ask([device = std::exchange(device_, 0)] {
            SDL_CloseAudioDevice(device);
            SDL_AudioQuit();
            return Answer();
        });
    }
    heard_.clear();
    next_try_ = {};
}

void SdlDevice::ask(std::function<Answer()> server) {
    std::packaged_task<Answer()> task(std::move(server));
    asked_ = task.get_future();
    std::thread(std::move(task)).detach();
}

/// Whether the server may be asked for something else.
bool SdlDevice::answered() {
    if (!asked_.valid()) {
        return true;
    }
    if (asked_.wait_for(std::chrono::seconds(0)) != std::future_status::ready) {
        return false;
    }
    const Answer answer = asked_.get();
    device_ = answer.device;
    if (device_ != 0) {
        told_ = false;
    } else if (!answer.problem.empty()) {
        next_try_ = std::chrono::steady_clock::now() + patience_;
        if (!std::exchange(told_, true) && tell_refused_) {
            tell_refused_(answer.problem);
        }
    }
    return true;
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
