/*
 * Keeps the board of a picture puzzle and moves it on with calls of advance(). Each cell, like the
 * hand, holds a piece number or 0, and press_a() swaps the two, so no piece is lost or doubled.
 * Once complete() holds, the board only waits for A or B, which sets solved_ and finished_
 * together.
 */
#include "game/world/minigames/glyvane_puzzle.h"

#include <algorithm>
#include <utility>

#include "game/core/random.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/input/vell_button.h"

namespace tavrel {
namespace {

constexpr int SIDE = GlyvanePuzzleView::SIDE, LAST = SIDE - 1,
              PIECES_ACROSS = GlyvanePuzzleView::PIECES_ACROSS;
// One cell of the frame for each of the sixteen pieces; 31 to 34 are left out, where the box lies.
constexpr int START_CELLS[] = {0, 1, 2, 3, 4, 5, 6, 11, 12, 17, 18, 23, 24, 29, 30, 35};
constexpr int BOX_LEFT = 30, BOX_RIGHT = 35; ///< beside the box in the bottom row
constexpr int REPEAT_DELAY_FRAMES = 15, REPEAT_RATE_FRAMES = 5;
constexpr int BLINK_MASK = 16;

/// Where a direction leads from a cell: past the box, but never onto it.
int step_from(int cell, Button direction) {
    const int x = cell % SIDE, y = cell / SIDE;
    switch (direction) {
        case Button::UP:
            return y > 0 ? cell - SIDE : cell;
        case Button::DOWN:
            // Above the box only the outer columns lead down: cell 24 goes to 30, while 25 stays
            // 25.
            return y < LAST - 1 || (y == LAST - 1 && (x == 0 || x == LAST)) ? cell + SIDE : cell;
        case Button::LEFT:
            return cell == BOX_RIGHT ? BOX_LEFT : x > 0 ? cell - 1 : cell;
        case Button::RIGHT:
            return cell == BOX_LEFT ? BOX_RIGHT : x < LAST ? cell + 1 : cell;
        default:
            return cell;
    }
}

} // namespace

Gen2GlyvanePuzzle::Gen2GlyvanePuzzle(Random& random) {
    std::vector<int> free(std::begin(START_CELLS), std::end(START_CELLS));
    for (int piece = 1; piece <= PIECES; ++piece) {
        const int last = static_cast<int>(free.size()) - 1;
        // A used cell is erased below, so no two pieces share one. With a single cell left nothing
        // is rolled.
        const auto place = free.begin() + (last > 0 ? random.between(0, last) : 0);
        pieces_[static_cast<std::size_t>(*place)] = piece;
        free.erase(place);
    }
}

int Gen2GlyvanePuzzle::solved_piece_at(int cell) {
    // Cell 7 gives piece 1 and cell 28 gives 3 * 4 + 3 + 1 = 16, while cell 6 has x = -1 and gives
    // 0.
    const int x = cell % SIDE - 1, y = cell / SIDE - 1;
    const bool inside = cell >= 0 && x >= 0 && y >= 0 && x < PIECES_ACROSS && y < PIECES_ACROSS;
    return inside ? y * PIECES_ACROSS + x + 1 : 0;
}

Gen2GlyvanePuzzle::Step Gen2GlyvanePuzzle::advance(Button pressed, std::span<const Button> held) {
    if (finished_) {
        return {};
    }
    if (picture_done_) {
        solved_ = finished_ = pressed == Button::A || pressed == Button::B;
        return {};
    }
    // A press acts at once, and a held direction moves again 15 frames later and then every 5. The
    // delay never falls below 0, because at 0 it is refilled before it is counted down.
    const bool acts = pressed != Button::NONE || repeat_delay_ == 0;
    if (acts) {
        repeat_delay_ = pressed != Button::NONE ? REPEAT_DELAY_FRAMES : REPEAT_RATE_FRAMES;
    }
    --repeat_delay_;
    if (pressed == Button::START) {
        finished_ = true;
        return {};
    }
    if (pressed == Button::A) {
        return press_a();
    }
    const auto* const direction = std::ranges::find_if(VellButton::DIRECTIONS, [&](Button button) {
        return pressed == button || std::ranges::count(held, button) > 0;
    });
    if (!acts || direction == VellButton::DIRECTIONS.end()) {
        return {};
    }
    const int next = step_from(cursor_, *direction);
    if (std::exchange(cursor_, next) == next) {
        return {};
    }
    return {{held_piece_ > 0 ? Gen2Sfx::SFX_MOVE_PUZZLE_PIECE : Gen2Sfx::SFX_POUND}};
}

Gen2GlyvanePuzzle::Step Gen2GlyvanePuzzle::press_a() {
    // Refused when hand and cell are both empty or both full. Otherwise exactly one of them is 0,
    // and the swap takes or places a piece.
    if ((held_piece_ == 0) == (piece_under_cursor() == 0)) {
        return {{Gen2Sfx::SFX_WRONG}, true};
    }
    std::swap(held_piece_, piece_under_cursor());
    if (held_piece_ > 0) {
        return {{Gen2Sfx::SFX_MEGA_KICK}, true};
    }
    picture_done_ = complete();
    Step placed{{Gen2Sfx::SFX_PLACE_PUZZLE_PIECE_DOWN}, true};
    if (picture_done_) {
        placed.sounds.push_back(Gen2Sfx::SFX_1ST_PLACE);
    }
    return placed;
}

bool Gen2GlyvanePuzzle::complete() const {
    for (int cell = 0; cell < CELLS; ++cell) {
        if (pieces_[static_cast<std::size_t>(cell)] != solved_piece_at(cell)) {
            return false;
        }
    }
    return true;
}

// With an empty hand the cursor is hidden in frames 0 to 15 and shown in 16 to 31, and so on; a
// held piece keeps it steady.
GlyvanePuzzleView Gen2GlyvanePuzzle::view(int frame) const {
    return {.pieces = pieces_,
            .cursor = cursor_,
            .held = held_piece_,
            .cursor_visible = !picture_done_ && (held_piece_ > 0 || (frame & BLINK_MASK) != 0),
            .box_text_visible = !picture_done_};
}

} // namespace tavrel
