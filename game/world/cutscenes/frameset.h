#pragma once

#include <span>

#include "game/render/page/cells/cell_map.h"

namespace tavrel {

/// A figure that an actor shows, for so many frames and one more.
struct FigureFrame {
    int figure = 0, frames = 0;
    TileFlips flips{};
};

/// Figures that follow one another.
struct Frameset {
    enum class End { STAY, RESTART, DELETE }; ///< what comes after the last one
    std::span<const FigureFrame> frames;
    End end = End::STAY;
};

/// Where an actor is in its frameset.
struct FramesetPlace {
    int frame = -1; ///< -1: it shows nothing yet
    int left = 0;   ///< frames for which it stays
    FigureFrame shown{};

    /// False when the actor is to be deleted.
    bool advance(const Frameset& set) {
        if (left > 0) {
            --left;
            return true;
        }
        const int last = static_cast<int>(set.frames.size()) - 1;
        if (frame < last) {
            ++frame;
        } else if (set.end == Frameset::End::DELETE) {
            return false;
        } else {
            frame = set.end == Frameset::End::RESTART && last >= 0 ? 0 : last;
        }
        if (frame >= 0) {
            shown = set.frames[static_cast<std::size_t>(frame)];
            left = shown.frames;
        }
        return true;
    }
};

} // namespace tavrel
