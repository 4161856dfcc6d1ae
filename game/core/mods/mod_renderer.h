#pragma once

#include <functional>
#include <string_view>

#include "game/core/record.h"
#include "game/core/screen_frame.h"

namespace tavrel {

/// The program's own picture, for renderers that only add something to it. That of the overworld
/// comes in pieces, too, for those that put it together anew.
struct OwnPicture {
    /// Seen from afar, each pixel of it stands for `side` x `side` of the map's.
    int side = 1;

    std::function<Picture()> whole;
    std::function<Picture()> ground = {}; ///< the map with nobody on it

    /// Puts a row of the draw list, counted from 1, onto another picture, as if the whole one had
    /// its corner at a point there.
    std::function<void(int row, Picture& onto, Point corner)> put_row = {};
};

/// Draws the overworld or a battle in the program's place.
///
/// Tell it what it should know, in the order of the frame, and take its picture when somebody looks
/// and something has changed.
class ModRenderer {
public:
    virtual ~ModRenderer() = default;

    /// Whether it draws the handheld's 160 x 144 pixels, not the window's own.
    virtual bool uses_hardware_viewport() const = 0;

    /// Calls an operation with plain values: "refresh", "set_time_of_day", "set_fade". Null for one
    /// that it does not offer.
    virtual Value tell(std::string_view operation, const List& arguments = {}) = 0;
    virtual bool offers(std::string_view operation) const = 0;

    /// How much of the text box's field covers the picture, from 0 to 1.
    double interface_opacity();

    /// A picture of that size, each pixel of it as large as in the program's own; null if it draws
    /// nothing.
    virtual SharedPicture draw(Size size, const OwnPicture& built_in) = 0;
};

} // namespace tavrel
