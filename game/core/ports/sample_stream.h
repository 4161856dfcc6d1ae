#pragma once

#include <span>

namespace tavrel {

/// One moment of sound, each side from -1 to 1.
struct StereoSample {
    float left = 0.0F;
    float right = 0.0F;
};

/// The platform's sound output: a short queue of samples that a device plays by itself.
///
/// The player tops the queue up once per display frame and never waits for it. All calls come from
/// one thread. A device that cannot be opened is one that never plays.
class SampleStream {
public:
    virtual ~SampleStream() = default;

    /// Lets the device run with an empty queue; does nothing while it plays. Opening it may take
    /// the system a while: a player with something to say asks in every display frame until it
    /// plays.
    virtual void start() = 0;

    /// Ends the sound at once; what is queued is dropped.
    virtual void stop() = 0;

    /// Gives the device up as if it were broken. The next start() asks the system for a new one.
    virtual void discard() = 0;

    virtual bool playing() const = 0;

    /// Samples that the queue can take now. The queue holds about BUFFER_SECONDS.
    virtual int room() const = 0;

    /// Queues samples, at most room() of them.
    virtual void push(std::span<const StereoSample> samples) = 0;

    static constexpr int RATE = 32768;
    static constexpr double BUFFER_SECONDS = 0.1;
};

} // namespace tavrel
