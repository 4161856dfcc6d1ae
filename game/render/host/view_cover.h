#pragma once

#include <functional>
#include <vector>

#include "game/core/screen_frame.h"

namespace tavrel {

/// Closes over the whole view, has something rebuilt in the dark, and opens again.
class ViewCover {
public:
    using Rebuild = std::function<void()>;

    /// Starts closing. What a running cover still had to rebuild is rebuilt first.
    void play(Rebuild rebuild);

    bool active() const { return !closing_.empty(); }

    /// One handheld frame.
    void advance_frame();

    /// Ends it at once, rebuilding what is still to do.
    void settle();

    /// The black cells over an area, from the bottom up.
    void add_layers(std::vector<Layer>& layers, Size area) const;

private:
    void rebuild();

    std::vector<PixelBuffer> closing_; ///< the cells frame by frame; empty while it is away
    std::size_t shown_ = 0;
    bool opening_ = false;
    Rebuild rebuild_;
    std::uint64_t plays_ = 0; ///< each scatters in another way
    SharedPicture black_ = share(Picture(1, 1, pixel_of(BLACK)));
};

} // namespace tavrel
