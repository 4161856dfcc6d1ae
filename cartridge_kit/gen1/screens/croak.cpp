/*
 * Makes the companion's voice as a stream of single bits. Each croak is a square wave whose pitch
 * glides, chopped by a slower rattle, and a Tape packs the samples into bytes.
 */
#include "cartridge_kit/gen1/screens/croak.h"

#include <cmath>

namespace tavrel {

namespace {

// About 23,533, so a pause of 0.035 seconds takes 823 samples.
constexpr double SAMPLES_PER_SECOND = 394 * 59.7275;

class Tape {
public:
    void add(bool up) {
        if (samples_++ % 8 == 0) {
            bytes_.push_back(0);
        }
        // The earliest sample ends up in the highest bit, which is why take() has to fill the last
        // byte.
        bytes_.back() = static_cast<std::uint8_t>(bytes_.back() << 1 | int{up});
    }
    void add_silence(double seconds) {
        for (int left = static_cast<int>(seconds * SAMPLES_PER_SECOND); left > 0; --left) {
            add(false);
        }
    }
    Bytes take() {
        while (samples_ % 8 != 0) {
            add(false);
        }
        return std::move(bytes_);
    }

private:
    Bytes bytes_;
    int samples_ = 0;
};

double fraction(double number) {
    return number - std::floor(number);
}

/// The throat opens and shuts a few dozen times a second: that makes it a frog.
void add_croak(Tape& tape, const Croak& croak) {
    constexpr double RATTLE = 38, OPEN = 0.62;
    // No milliseconds means no samples, so the division in the loop is never by zero.
    const int samples = static_cast<int>(croak.milliseconds * SAMPLES_PER_SECOND / 1000);
    double swing = 0;
    for (int sample = 0; sample < samples; ++sample) {
        const double pitch = croak.from + (croak.to - croak.from) * double(sample) / samples;
        // Adding up the phase keeps the wave unbroken while the pitch changes.
        swing += pitch / SAMPLES_PER_SECOND;
        const bool open = fraction(sample * RATTLE / SAMPLES_PER_SECOND) < OPEN;
        tape.add(open && fraction(swing) < 0.5);
    }
}

} // namespace

Bytes croaked(std::span<const Croak> croaks) {
    constexpr double PAUSE = 0.035;
    Tape tape;
    for (const Croak& croak : croaks) {
        add_croak(tape, croak);
        tape.add_silence(PAUSE);
    }
    return tape.take();
}

} // namespace tavrel
