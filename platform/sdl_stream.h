#pragma once

#include <cstdint>
#include <functional>
#include <future>
#include <memory>
#include <string>
#include <vector>

#include "game/core/ports/sample_stream.h"

namespace tavrel {

class SdlStream;

/// The system's default sound device. Where there is none, `refused` is told why.
///
/// Some systems lend it to a program only once, so that all streams play through this one.
class SdlDevice {
public:
    using Refused = std::function<void(const std::string& problem)>;

    explicit SdlDevice(Refused refused = {}) : tell_refused_(std::move(refused)) {}
    ~SdlDevice() { close(); }
    SdlDevice(const SdlDevice&) = delete;
    SdlDevice& operator=(const SdlDevice&) = delete;

private:
    friend class SdlStream;

    /// Whether the stream is heard from now on.
    bool play(SdlStream& stream);
    void silence(SdlStream& stream);
    bool plays(const SdlStream& stream) const;
    void close();
    bool closing() const;

    void open();
    void mix(std::span<StereoSample> out); // in SDL's own thread, which holds the device's lock

    std::uint32_t device_ = 0;
    std::vector<SdlStream*> heard_; // guarded by the device's lock, as the streams' queues are
    bool running_ = false;          // SDL's sound, not yet the device
    std::future<void> closing_;     // of the last device
    bool refused_ = false; // there is no device: asking again before close() would only cost time
    bool had_one_ = false; // ... but one that is gone may come back
    std::uint64_t refused_at_ = 0;
    Refused tell_refused_;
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
