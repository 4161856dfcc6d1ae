/*
 * Computes how a cartridge hops, stretches and fades, from two independent clocks: one for
 * hovering, one for the current leap. advance() moves the clocks and tells whether there is
 * something new to draw, while pose() only reads them. A leap ends in land(), which runs its
 * callback, when its time is up or when play() begins another.
 */
#include "game/launcher/shelf/cartridge_motion.h"

#include <QEasingCurve>
#include <algorithm>
#include <utility>

namespace tavrel {

namespace {

using Leap = CartridgeMotion::Leap;

// In pixels; negative is upwards.
constexpr double HOVER_HOP = -8;
constexpr double HOVER_SECONDS = 0.18;

// The values index the arrays in pose(), so another part needs a place in both of them.
enum class Part { HOP_PIXELS, HOP_HEIGHTS, WIDE, HIGH, PICTURE };

/// One part of the pose on its way from a value to another. Before its time it holds the first,
/// afterwards the last, until a later row of the same part takes over.
struct Move {
    Leap leap;
    Part part;
    double begins, lasts; // seconds
    double from, to;
    QEasingCurve::Type curve;
};

// clang-format off
constexpr Move MOVES[] = {
    // It drops in from above, gives way at the bottom and swings out.
    {Leap::INSERT, Part::PICTURE,     0,    0.09, 0,    1,    QEasingCurve::Linear},
    {Leap::INSERT, Part::HOP_HEIGHTS, 0,    0.24, -0.7, 0,    QEasingCurve::InQuad},
    {Leap::INSERT, Part::WIDE,        0.24, 0.06, 1.04, 1.07, QEasingCurve::Linear},
    {Leap::INSERT, Part::HIGH,        0.24, 0.06, 1.04, 0.93, QEasingCurve::Linear},
    {Leap::INSERT, Part::WIDE,        0.3,  0.34, 1.07, 1,    QEasingCurve::OutElastic},
    {Leap::INSERT, Part::HIGH,        0.3,  0.34, 0.93, 1,    QEasingCurve::OutElastic},

    // It is pressed in and snaps back.
    {Leap::START,  Part::HOP_PIXELS,  0,    0.13, 0,    14,   QEasingCurve::Linear},
    {Leap::START,  Part::WIDE,        0,    0.13, 1,    1.03, QEasingCurve::Linear},
    {Leap::START,  Part::HIGH,        0,    0.13, 1,    0.94, QEasingCurve::Linear},
    {Leap::START,  Part::HOP_PIXELS,  0.13, 0.3,  14,   0,    QEasingCurve::OutBack},
    {Leap::START,  Part::WIDE,        0.13, 0.3,  1.03, 1,    QEasingCurve::Linear},
    {Leap::START,  Part::HIGH,        0.13, 0.3,  0.94, 1,    QEasingCurve::Linear},

    {Leap::EJECT,  Part::HOP_HEIGHTS, 0,    0.24, 0,    -0.6, QEasingCurve::Linear},
    {Leap::EJECT,  Part::PICTURE,     0,    0.24, 1,    0,    QEasingCurve::Linear},
};
// clang-format on

double length_of(Leap leap) {
    // The latest end counts: INSERT takes 0.3 + 0.34 = 0.64 seconds.
    double end = 0;
    for (const Move& move : MOVES) {
        end = move.leap == leap ? std::max(end, move.begins + move.lasts) : end;
    }
    return end;
}

// Only the time is clamped. OutBack and OutElastic still overshoot their target on the way.
double eased(QEasingCurve::Type curve, double share) {
    return QEasingCurve(curve).valueForProgress(std::clamp(share, 0.0, 1.0));
}

} // namespace

void CartridgeMotion::set_hovered(bool hovered) {
    const double to = hovered ? 1 : 0;
    // Repeated calls with the same state do not restart the clock. A change of mind sets out from
    // the current height, so nothing jumps.
    if (to != hover_to_) {
        hover_from_ = hover_;
        hover_to_ = to;
        hover_elapsed_ = 0;
    }
}

void CartridgeMotion::play(Leap leap, std::function<void()> landed) {
    // The callback of a leap that is cut short still runs, before the new leap is set up.
    land();
    leap_ = leap;
    landed_ = std::move(landed);
    elapsed_ = 0;
}

void CartridgeMotion::land() {
    leap_ = Leap::NONE;
    // Emptied before the call, so that a callback may itself call play() without being run twice
    // or losing the new callback.
    if (const std::function<void()> landed = std::exchange(landed_, nullptr)) {
        landed();
    }
}

bool CartridgeMotion::advance(double seconds) {
    const bool hovering = hover_ != hover_to_;
    if (hovering) {
        hover_elapsed_ += seconds;
        const double share = eased(QEasingCurve::OutCubic, hover_elapsed_ / HOVER_SECONDS);
        // The exact target is taken at the end, since a rounded value might never compare equal
        // and hovering would not stop.
        hover_ = share >= 1 ? hover_to_ : hover_from_ + (hover_to_ - hover_from_) * share;
    }
    if (leap_ == Leap::NONE) {
        return hovering;
    }
    elapsed_ += seconds;
    if (elapsed_ >= length_of(leap_)) {
        land();
    }
    // True for the step that lands as well, so that the pose after it gets drawn.
    return true;
}

CartridgeMotion::Pose CartridgeMotion::pose(double height) const {
    Pose pose{.hop = HOVER_HOP * hover_};
    bool seen[5] = {};
    // The pose at rest, in the order of Part: no hop, full size, picture visible.
    double values[5] = {0, 0, 1, 1, 1};
    for (const Move& move : MOVES) {
        const int part = static_cast<int>(move.part);
        // The first row of a part holds its start value even before its time; later rows take over
        // once they begin, so a part's rows must stand in order of time. INSERT is 1.04 wide from
        // the start, and at 0.4 seconds the second row is on its way from 1.07 to 1.
        if (move.leap == leap_ && (!seen[part] || elapsed_ >= move.begins)) {
            seen[part] = true;
            values[part] = move.from + (move.to - move.from) *
                                           eased(move.curve, (elapsed_ - move.begins) / move.lasts);
        }
    }
    pose.hop += values[static_cast<int>(Part::HOP_PIXELS)] +
                values[static_cast<int>(Part::HOP_HEIGHTS)] * height;
    pose.wide = values[static_cast<int>(Part::WIDE)];
    pose.high = values[static_cast<int>(Part::HIGH)];
    pose.picture = values[static_cast<int>(Part::PICTURE)];
    return pose;
}

} // namespace tavrel
