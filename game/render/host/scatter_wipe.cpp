#include "game/render/host/scatter_wipe.h"

namespace tavrel {

namespace {
constexpr int MOST_TRIES = 256;
} // namespace

bool ScatterWipe::advance_frame() {
    ++frame_;
    const int scattered = frame_ - 1; // the first frame only begins
    if (scattered > SCATTER_FRAMES) {
        cells_.fill({0, 0, COLUMNS, ROWS}, CELL_BLACK);
        return scattered <= SCATTER_FRAMES + 1 + DARK_FRAMES;
    }
    for (int i = 0; i < SCATTER_PER_FRAME && scattered > 0; ++i) {
        blacken_one();
    }
    return true;
}

/// Takes the first place drawn that is not black yet.
void ScatterWipe::blacken_one() {
    for (int attempt = 0; attempt < MOST_TRIES; ++attempt) {
        const int row = random_.between(0, ROWS - 1);
        const int column = random_.between(0, COLUMNS - 1);
        if (cells_.at(column, row) != CELL_BLACK) {
            cells_.set(column, row, CELL_BLACK);
            return;
        }
    }
}

} // namespace tavrel
