#pragma once

#include <optional>
#include <vector>

#include "game/core/screen_frame.h"

namespace tavrel {

/// Where one cartridge stands at this moment.
struct CartridgePlace {
    RectF area;         ///< on the stage
    double slot = 0;    ///< places from the middle: negative to the left, fractional while moving
    double opacity = 0; ///< 0: not shown at all
    int layer = 0;      ///< higher ones are drawn over lower ones

    bool in_the_middle() const { return slot > -0.5 && slot < 0.5; }
    bool operator==(const CartridgePlace&) const = default;
};

/// How the shelf turns: a ring of cartridges with the selected one large in the middle.
///
/// Keys select(); a pointer grabs, drags and lets go, which either taps a cartridge or turns the
/// shelf. advance() lets time pass. Nothing here knows what stands on the shelf.
class ShelfMotion {
public:
    static constexpr double ASPECT = 1058.0 / 1201.0; ///< width by height of every cartridge's box
    static constexpr double TAP = 6;                  ///< pixels that a tap may wander
    static constexpr double MIN_HEIGHT = 130;         ///< of the cartridge in the middle

    explicit ShelfMotion(int count = 0, int selected = 0);

    void set_stage(SizeF stage);

    int count() const { return count_; }
    int selected() const { return selected_; }
    double distance_to(int index) const; ///< the shorter way round, from the middle

    /// Brings a cartridge to the middle the shorter way round; any number counts round the ring.
    /// Whether another one is selected now.
    bool select(int index, bool animated = true);

    // A pointer, by its place on the stage.

    void grab(double x);
    void drag(double x);
    bool grabbed() const { return grabbed_; }

    /// The cartridge that was tapped, or nothing if the shelf was turned or no cartridge hit. Where
    /// the shelf comes to rest may be another selection: compare selected() before and after.
    std::optional<int> let_go(PointF at);

    /// The pointer was taken away: there is no tap.
    void drop();

    /// The topmost cartridge there.
    std::optional<int> cartridge_at(PointF at) const;

    /// Lets a slide go on; whether anything has moved.
    bool advance(double seconds);
    bool sliding() const { return slide_.has_value(); }

    /// Of the cartridge in the middle, when it rests there.
    SizeF middle_size() const;

    /// In the order of the cartridges; empty while the stage has no size.
    std::vector<CartridgePlace> places() const;

    /// The index that stands in the middle; it leaves 0..count when the ring is turned past its
    /// ends.
    double scroll() const { return scroll_; }

private:
    struct Slide {
        double from = 0, to = 0, elapsed = 0;
    };

    double stride() const;
    void slide_to(double scroll);
    void settle();

    int count_, selected_;
    SizeF stage_;
    double scroll_;
    std::optional<Slide> slide_;
    bool grabbed_ = false;
    double grab_scroll_ = 0, grab_x_ = 0, last_x_ = 0, travel_ = 0;
};

} // namespace tavrel
