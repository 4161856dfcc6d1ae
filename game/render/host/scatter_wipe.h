#pragma once

#include "game/core/picture.h"
#include "game/core/random.h"

namespace tavrel {

/// Blackens the screen cell by cell in random places: one frame to begin, sixteen that scatter, one
/// that blackens the rest, and a short rest in the dark.
class ScatterWipe {
public:
    static constexpr int COLUMNS = 20, ROWS = 18;
    static constexpr std::uint8_t CELL_NONE = 0, CELL_BLACK = 2;
    static constexpr int SCATTER_FRAMES = 16, SCATTER_PER_FRAME = 12;
    static constexpr int DARK_FRAMES = 7;

    explicit ScatterWipe(Random& random) : random_(random) {}

    /// False once it has ended and rested.
    bool advance_frame();

    /// One cell a pixel.
    const PixelBuffer& cells() const { return cells_; }

private:
    void blacken_one();

    Random& random_;
    PixelBuffer cells_{COLUMNS, ROWS, CELL_NONE};
    int frame_ = 0;
};

} // namespace tavrel
