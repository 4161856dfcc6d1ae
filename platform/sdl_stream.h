#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <future>
#include <memory>
#include <string>
#include <vector>

#include "game/core/ports/sample_stream.h"

namespace tavrel {

class SdlStream;

/// The system's default sound device. Where there is none, `refused` is told why, once, and the
/// system is asked again each time that `patience` has passed.
///
/// Some systems lend it to a program only once, so that all streams play through this one. No other
/// may play in this process.
///
/// A sound server may take its time, or stop without a word. What it is asked for is done by a
/// thread of its own, and meanwhile the game goes on without sound.
class SdlDevice {
public:
    using Refused = std::function<void(const std::string& problem)>;

    /// Adds to the environment, which is safe only before other threads read it.
    explicit SdlDevice(Refused refused = {},
                       std::chrono::milliseconds patience = std::chrono::seconds(3));
    ~SdlDevice();
    SdlDevice(const SdlDevice&) = delete;
    SdlDevice& operator=(const SdlDevice&) = delete;

private:
    friend class SdlStream;

    struct Answer {
        std::uint32_t device = 0;
        std::string problem; ///< why there is none, although one was wanted
    };

    /// The stream is heard from now on. Where there is no device it is not, but one is asked for.
    void play(SdlStream& stream);
    void silence(SdlStream& stream);
    bool plays(const SdlStream& stream) const;
    void close();

    void open();
    void ask(std::function<Answer()> server);
    bool answered();
    void mix(std::span<StereoSample> out); // in SDL's own thread, which holds the device's lock

    std::uint32_t device_ = 0;      // none while the server is being asked
    std::vector<SdlStream*> heard_; // guarded by the device's lock, as the streams' queues are
    std::future<Answer> asked_;
    std::chrono::steady_clock::time_point next_try_;
    bool told_ = false; // why there is no sound
    const Refused tell_refused_;
    const std::chrono::milliseconds patience_;
};

/// What one player says through the device.
class SdlStream : public SampleStream {
public:
    explicit SdlStream(std::shared_ptr<SdlDevice> device) : device_(std::move(device)) {}
    ~SdlStream() override { stop(); }
    SdlStream(const SdlStream&) = delete;
    SdlStream& operator=(const SdlStream&) = delete;

    void start() override;
    void stop() override;
    void discard() override; ///< the other streams start anew as well
    bool playing() const override;
    int room() const override;
    void push(std::span<const StereoSample> samples) override;

private:
    friend class SdlDevice;

    std::shared_ptr<SdlDevice> device_;
    std::vector<StereoSample> queue_;
};

} // namespace tavrel
