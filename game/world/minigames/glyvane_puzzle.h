#pragma once

#include <array>
#include <span>
#include <vector>

#include "game/input/button.h"
#include "game/render/page/games/glyvane_pages.h"

namespace tavrel {

class Random;

/// The rules of the ruins' puzzle: sixteen pieces of a picture lie on the frame round an empty
/// field, and the player carries them into place one by one.
class Gen2GlyvanePuzzle {
public:
    static constexpr int CELLS = GlyvanePuzzleView::SIDE * GlyvanePuzzleView::SIDE;
    static constexpr int PIECES = 16;

    explicit Gen2GlyvanePuzzle(Random& random);

    /// What is heard in a step, one sound after the other. No button counts until they have ended
    /// if the step waits for them.
    struct Step {
        std::vector<int> sounds;
        bool waits = false;
    };

    /// One frame. A direction that is held goes on after a while, and so it does with each new
    /// press of any button.
    Step advance(Button pressed, std::span<const Button> held);

    /// The piece that belongs into a cell; 0 for the frame.
    static int solved_piece_at(int cell);

    bool finished() const { return finished_; } ///< solved, or given up with START
    bool solved() const { return solved_; }

    /// The board as it looks in a frame: the cursor blinks.
    GlyvanePuzzleView view(int frame) const;

private:
    Step press_a();
    bool complete() const;
    int& piece_under_cursor() { return pieces_[static_cast<std::size_t>(cursor_)]; }

    std::array<int, CELLS> pieces_{};
    int cursor_ = 0;
    int held_piece_ = 0;
    int repeat_delay_ = 0;      ///< frames
    bool picture_done_ = false; ///< A or B ends the puzzle
    bool solved_ = false, finished_ = false;
};

} // namespace tavrel
