#pragma once

#include <cstdint>

#include "game/audio/sample_stream.h"

namespace tavrel {

/// The system's default sound device.
class SdlStream : public SampleStream {
public:
    SdlStream() = default;
    ~SdlStream() override { discard(); }
    SdlStream(const SdlStream&) = delete;
    SdlStream& operator=(const SdlStream&) = delete;

    void start() override;
    void stop() override;
    void discard() override;
    bool playing() const override;
    int room() const override;
    void push(std::span<const StereoSample> samples) override;

private:
    void open();

    std::uint32_t device_ = 0;
    bool running_ = false; // SDL's sound, not yet the device
    bool refused_ = false; // there is no device: asking again before discard() would only cost time
};

} // namespace tavrel
