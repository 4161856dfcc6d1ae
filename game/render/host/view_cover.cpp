/*
 * Plays a wipe recorded beforehand, forwards to close and backwards to open, and runs a callback
 * at the turning point. play() records the cells frame by frame, advance_frame() moves an index
 * through them, and add_layers() turns the indexed cells into black rectangles. The recording also
 * tells whether a cover is active, so settle() ends it by emptying the recording.
 */
#include "game/render/host/view_cover.h"

#include <cmath>
#include <utility>

#include "game/render/host/scatter_wipe.h"

namespace tavrel {

void ViewCover::play(Rebuild rebuild_in_the_dark) {
    rebuild();
    rebuild_ = std::move(rebuild_in_the_dark);
    Random random(++plays_);
    ScatterWipe wipe(random);
    closing_.clear();
    do {
        // The first cells are stored before the wipe advances, so the recording has at least one
        // entry and the cover counts as active.
        closing_.push_back(wipe.cells());
    } while (wipe.advance_frame());
    shown_ = 0;
    opening_ = false;
}

// With three recorded pictures the index goes 0, 1, 2, stays at 2 for the frame that rebuilds,
// then goes 1, 0, and the next call settles.
void ViewCover::advance_frame() {
    if (!active()) {
        return;
    }
    if (opening_) {
        if (shown_ == 0) {
            settle();
        } else {
            --shown_;
        }
    } else if (shown_ + 1 < closing_.size()) {
        ++shown_;
    } else {
        opening_ = true;
        rebuild();
    }
}

void ViewCover::settle() {
    closing_.clear();
    rebuild();
}

void ViewCover::rebuild() {
    // The callback is taken out before it runs, so it runs once even if it calls play() or
    // settle() itself.
    if (const Rebuild call = std::exchange(rebuild_, nullptr)) {
        call();
    }
}

void ViewCover::add_layers(std::vector<Layer>& layers, Size area) const {
    if (!active()) {
        return;
    }
    const PixelBuffer& cells = closing_[shown_];
    const double width = double(area.width) / cells.width,
                 height = double(area.height) / cells.height;
    for (int row = 0; row < cells.height; ++row) {
        for (int column = 0; column < cells.width; ++column) {
            const int first = column;
            while (cells.at(column, row) != ScatterWipe::CELL_NONE) {
                ++column;
            }
            if (column == first) {
                continue;
            }
            // A run of cells is one rectangle, of whole pixels: nothing shines through where two
            // meet.
            const double left = std::floor(first * width), top = std::floor(row * height);
            // At 2.5 pixels a cell, a run of cells 1 and 2 reaches from floor(2.5) = 2 to
            // ceil(7.5) = 8 and is 6 wide.
            layers.push_back(Layer::solid(black_, {left, top, std::ceil(column * width) - left,
                                                   std::ceil((row + 1) * height) - top}));
        }
    }
}

} // namespace tavrel
