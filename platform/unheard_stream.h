#pragma once

#include <algorithm>

#include "game/core/ports/sample_stream.h"
#include "game/core/signal.h"

namespace tavrel {

/// The sound of a hidden window. Nobody hears it, but it takes its time: that of the pictures,
/// however fast they follow each other, so that whatever waits for a sound waits as long as ever.
class UnheardStream : public SampleStream {
public:
    /// `ticked` tells the seconds of each picture.
    explicit UnheardStream(Signal<double>& ticked)
        : ticking_(ticked.connect([this](double seconds) {
              queued_ = playing_ ? std::max(0.0, queued_ - seconds * RATE) : queued_;
          })) {}

    void start() override { playing_ = true; }
    void stop() override {
        playing_ = false;
        queued_ = 0;
    }
    void discard() override { stop(); }
    bool playing() const override { return playing_; }
    int room() const override {
        return playing_ ? static_cast<int>(RATE * BUFFER_SECONDS - queued_) : 0;
    }
    void push(std::span<const StereoSample> samples) override {
        queued_ += std::min(static_cast<int>(samples.size()), room());
    }

private:
    bool playing_ = false;
    double queued_ = 0;
    Connection ticking_;
};

} // namespace tavrel
