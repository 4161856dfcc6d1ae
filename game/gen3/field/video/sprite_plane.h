#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "game/gen3/field/video/sprite_part.h"

namespace tavrel {

/// What the sprites show at each pixel of a picture, before it is known what lies in front of them.
/// The foremost sprite in the list owns a pixel, whatever the priorities of those behind it.
class Gen3SpritePlane {
public:
    struct Dot {
        std::uint8_t color = 0; ///< palette and index; 0 for nothing
        std::uint8_t priority = 0;
        bool blend = false;
    };

    /// The first part is in front.
    Gen3SpritePlane(Size size, std::span<const Gen3SpritePart> parts);

    /// Whether there can be anything in a row of the picture.
    bool has_row(int y) const { return used_rows_[static_cast<std::size_t>(y)]; }
    std::span<const Dot> row(int y) const {
        const auto width = static_cast<std::size_t>(width_);
        return std::span(dots_).subspan(static_cast<std::size_t>(y) * width, width);
    }

private:
    void draw(const Gen3SpritePart& part);
    void draw_turned(const Gen3SpritePart& part);
    void put(const Gen3SpritePart& part, int x, int y, int index);

    int width_, height_;
    std::vector<Dot> dots_;
    std::vector<bool> used_rows_;
};

} // namespace tavrel
