#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "game/world/rules/phone_rules.h"

namespace tavrel {

struct PhoneInfo;

/// The ringing before a call: two rings, each with its tone, the caller's name and an empty box.
/// Its owner advances it once a frame.
class Gen2WorldPhoneRing {
public:
    static constexpr int RING_COUNT = 2, WAITS_PER_RING = 3, WAIT_FRAMES = 20;
    static constexpr int RING_FRAMES = WAITS_PER_RING * WAIT_FRAMES;
    static constexpr int TOTAL_FRAMES = RING_COUNT * RING_FRAMES;

    enum class Phase { PRE_RING, RINGING, CALLER_NAME, CALLER_BOX };

    /// `lead` frames pass before the first ring.
    explicit Gen2WorldPhoneRing(int lead = 0) : lead_(std::max(lead, 0)) {}

    void advance_frame() { elapsed_ = std::min(elapsed_ + 1, total_frames()); }

    bool is_finished() const { return elapsed_ >= total_frames(); }

    /// The next frame begins a ring. The screen holds it there while the tone before still sounds.
    bool opens_ring() const;

    Phase phase() const;
    int ring() const; ///< 1 or 2, 0 before the first
    int elapsed_frames() const { return elapsed_; }
    int total_frames() const { return lead_ + TOTAL_FRAMES; }

    /// What stands in the caller's box, by character cells.
    std::vector<Gen2WorldPhone::NameRow> caller_box_text(const GameData& data,
                                                         const PhoneContact& contact) const;

    Record to_record() const; ///< for mods

private:
    int lead_;
    int elapsed_ = 0;
};

/// The end of every call: a click, and three times the silence after it.
namespace PhoneHangUp {

enum class Phase { CLICK, ELLIPSE, CLEAR };
inline constexpr int FRAMES = Gen2WorldPhone::HANG_UP_FRAMES;

Phase phase_at(int elapsed);

/// The line to show.
std::string line(const PhoneInfo& phone, Phase phase);

} // namespace PhoneHangUp
} // namespace tavrel
