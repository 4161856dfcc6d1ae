#pragma once

#include "game/core/bounded.h"

namespace tavrel {

/// How much is seen of half transparent sprites and of what lies behind them, each from 0 to 16.
/// Changes come one step at a time, now on this side, now on that.
class Gen3SpriteShares {
public:
    struct Shares {
        int sprite = 0, behind = 0;
        bool operator==(const Shares&) const = default;
    };

    void set(Shares shares) {
        now_ = target_ = shares;
        show();
    }

    /// A step every `delay` + 1 frames.
    void approach(Shares target, int delay) {
        target_ = target;
        delay_ = delay;
        frames_ = steps_ = 0;
    }
    void stay() { set(now_); }

    /// One frame; whether the target is reached.
    bool step();

    /// As the screen takes them. hide() holds until the next change.
    int word() const { return word_; }
    void hide() { word_ = 0; }

private:
    void show() { word_ = now_.sprite | now_.behind << 8; }

    Shares now_, target_;
    Byte delay_, frames_, steps_;
    int word_ = 0;
};

} // namespace tavrel
