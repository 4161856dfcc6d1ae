#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "game/core/ports/sample_stream.h"

namespace tavrel {

/// The system's default sound device. Where there is none, `refused` is told why.
class SdlStream : public SampleStream {
public:
    using Refused = std::function<void(const std::string& problem)>;

    explicit SdlStream(Refused refused = {}) : tell_refused_(std::move(refused)) {}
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
    bool had_one_ = false; // ... but one that is gone may come back
    std::uint64_t refused_at_ = 0;
    Refused tell_refused_;
};

} // namespace tavrel
