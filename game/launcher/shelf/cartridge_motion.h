#pragma once

#include <functional>

namespace tavrel {

/// How one cartridge leaps: up a little under the pointer, into the shelf after an import, down and
/// back before a game starts, out of the shelf when its cache is deleted.
class CartridgeMotion {
public:
    enum class Leap { NONE, INSERT, START, EJECT };

    /// What the leaps do to a cartridge that rests at its place.
    struct Pose {
        double hop = 0;            ///< pixels down
        double wide = 1, high = 1; ///< scale about the centre
        double picture = 1;        ///< opacity
        bool operator==(const Pose&) const = default;
    };

    void set_hovered(bool hovered);

    /// Starts a leap in place of one still under way, which ends at once. `landed` hears of the
    /// end.
    void play(Leap leap, std::function<void()> landed = {});
    Leap playing() const { return leap_; }

    /// Lets time pass; whether the pose may have changed.
    bool advance(double seconds);

    /// For a cartridge of that height.
    Pose pose(double height) const;

private:
    void land();

    Leap leap_ = Leap::NONE;
    std::function<void()> landed_;
    double elapsed_ = 0;
    double hover_ = 0; ///< 0 at rest, 1 all the way up
    double hover_from_ = 0, hover_to_ = 0, hover_elapsed_ = 0;
};

} // namespace tavrel
