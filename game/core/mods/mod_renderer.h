#pragma once

#include <functional>
#include <string_view>

#include "game/core/record.h"
#include "game/core/screen_frame.h"

namespace tavrel {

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

    /// Null if it draws nothing. `built_in` makes the program's own picture, for those who only add
    /// something to it.
    virtual SharedPicture draw(Size size, const std::function<Picture()>& built_in) = 0;
};

} // namespace tavrel
