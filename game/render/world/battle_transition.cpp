/*
 * Plays the change from overworld to battle as a list of steps, each a method, and keeps what is
 * to be seen in wipe_ for others to draw. Ways picks the list from the odds; advance_frame runs
 * the current step once a frame, unless delay_ is still counting down. A step hands over through
 * next, or ends it all through finish, which blackens every cell. The steps share counter_ and
 * count from 0, so whoever hands over must leave it at 0.
 */
#include "game/render/world/battle_transition.h"

#include <algorithm>
#include <numeric>
#include <utility>

namespace tavrel {
namespace {

constexpr int COLUMNS = BattleWipe::COLUMNS, ROWS = BattleWipe::ROWS, CELLS = COLUMNS * ROWS;

constexpr int FLASH_ORDERS[] = {249, 254, 255, 254, 249, 228, 144, 64, 0, 64, 144, 228};

} // namespace

/// A wedge of black between the middle of the screen and its edge: runs of cells, each run shifted
/// towards the middle.
struct Gen2BattleTransition::Wedge {
    // draw relies on this order: odd values lie on the right, those from LOWER_LEFT on below.
    enum Quadrant { UPPER_LEFT, UPPER_RIGHT, LOWER_LEFT, LOWER_RIGHT };
    // shape counts from 1; x and y are where the first run starts, at the outer end of the wedge.
    int quadrant, shape, x, y;
};

namespace {

/// By the wedge: run, shift, run, ... and -1.
constexpr int WEDGES[][18] = {
    {2, 3, 5, 4, 9, -1},
    {1, 1, 2, 2, 4, 2, 4, 2, 3, -1},
    {2, 1, 3, 1, 4, 1, 4, 1, 4, 1, 3, 1, 2, 1, 1, 1, 1, -1},
    {4, 1, 4, 0, 3, 1, 3, 0, 2, 1, 2, 0, 1, -1},
    {4, 0, 3, 0, 3, 0, 2, 0, 2, 0, 1, 0, 1, 0, 1, -1},
};

} // namespace

/// The steps of each way, and the wedges that two of them share.
struct Gen2BattleTransition::Ways {
    using T = Gen2BattleTransition;

    // flash stands here three times to run three times. The last step of a list calls finish
    // instead of next, so step_ stays within the list.
    static constexpr Step WAVY[] = {&T::init,  &T::draw_ball,       &T::next,
                                    &T::flash, &T::flash,           &T::flash,
                                    &T::next,  &T::clear_the_scene, &T::wave};
    static constexpr Step ZOOM[] = {&T::init,  &T::draw_ball, &T::next, &T::flash,
                                    &T::flash, &T::flash,     &T::next, &T::zoom};
    static constexpr Step SPIN[] = {&T::init,  &T::draw_ball,       &T::next,
                                    &T::flash, &T::flash,           &T::flash,
                                    &T::next,  &T::clear_the_scene, &T::spin};
    static constexpr Step SCATTER[] = {&T::init,  &T::draw_ball, &T::next, &T::flash,
                                       &T::flash, &T::flash,     &T::next, &T::scatter};

    static constexpr Step DOUBLE_CIRCLE[] = {&T::gen1_init, &T::gen1_flash, &T::gen1_double_circle};
    static constexpr Step CIRCLE[] = {&T::gen1_init, &T::gen1_flash, &T::gen1_circle};
    static constexpr Step SPIRAL_IN[] = {&T::gen1_init, &T::gen1_spiral_in};
    static constexpr Step SPIRAL_OUT[] = {&T::gen1_init, &T::gen1_spiral_out};
    static constexpr Step STRIPES[] = {&T::gen1_init, &T::gen1_stripes};
    static constexpr Step SQUEEZE[] = {&T::gen1_init, &T::gen1_squeeze};

    // A trainer does not count here as in gen1_of; he only adds the ball.
    static std::span<const Step> of(const Odds& odds) {
        if (odds.stronger) {
            return odds.cave ? std::span<const Step>(ZOOM) : SCATTER;
        }
        return odds.cave ? std::span<const Step>(WAVY) : SPIN;
    }
    static std::span<const Step> gen1_of(const Odds& odds) {
        if (odds.cave) {
            return odds.trainer ? std::span<const Step>(SQUEEZE) : STRIPES;
        }
        if (odds.trainer) {
            return odds.stronger ? std::span<const Step>(SPIRAL_OUT) : SPIRAL_IN;
        }
        return odds.stronger ? std::span<const Step>(CIRCLE) : DOUBLE_CIRCLE;
    }

    // Clockwise from the left edge, five shapes to a quadrant; spin draws them in this order.
    static constexpr Wedge ROUND[] = {
        {Wedge::UPPER_LEFT, 1, 1, 6},    {Wedge::UPPER_LEFT, 2, 0, 3},
        {Wedge::UPPER_LEFT, 3, 1, 0},    {Wedge::UPPER_LEFT, 4, 5, 0},
        {Wedge::UPPER_LEFT, 5, 9, 0},    {Wedge::UPPER_RIGHT, 5, 10, 0},
        {Wedge::UPPER_RIGHT, 4, 14, 0},  {Wedge::UPPER_RIGHT, 3, 18, 0},
        {Wedge::UPPER_RIGHT, 2, 19, 3},  {Wedge::UPPER_RIGHT, 1, 18, 6},
        {Wedge::LOWER_RIGHT, 1, 18, 11}, {Wedge::LOWER_RIGHT, 2, 19, 14},
        {Wedge::LOWER_RIGHT, 3, 18, 17}, {Wedge::LOWER_RIGHT, 4, 14, 17},
        {Wedge::LOWER_RIGHT, 5, 10, 17}, {Wedge::LOWER_LEFT, 5, 9, 17},
        {Wedge::LOWER_LEFT, 4, 5, 17},   {Wedge::LOWER_LEFT, 3, 1, 17},
        {Wedge::LOWER_LEFT, 2, 0, 14},   {Wedge::LOWER_LEFT, 1, 1, 11},
    };

    /// The first generation goes the other way round: the upper half, then the lower one.
    static constexpr int HALF = 10;
    // Half 0 runs from entry 9 down to 0, half 1 from 19 down to 10.
    static const Wedge& gen1_wedge(int half, int number) {
        return ROUND[half == 0 ? HALF - 1 - number : 2 * HALF - 1 - number];
    }
};

struct Gen2BattleTransition::End {
    int rest_frames;
    int order; ///< of the colours; all cells are black
};
constinit const Gen2BattleTransition::End Gen2BattleTransition::GEN1_END = {
    .rest_frames = 0,
    .order = 255,
};
constinit const Gen2BattleTransition::End Gen2BattleTransition::GEN2_END = {
    .rest_frames = 4,
    .order = Gen2WorldPalette::FADE_IDENTITY,
};

Gen2BattleTransition::Gen2BattleTransition(const Odds& odds, std::span<const Step> way,
                                           const End& end)
    : way_(way), end_(&end), odds_(odds) {
    wipe_.cells.assign(CELLS, BattleWipe::NONE);
}

Gen2BattleTransition::Gen2BattleTransition(const Odds& odds, Ball ball, Random& random, Wave wave)
    : Gen2BattleTransition(odds, Ways::of(odds), GEN2_END) {
    ball_ = std::move(ball);
    wave_ = wave;
    // Only scatter() reads it. first_generation leaves it empty, so its lists must not name that
    // step.
    scatter_.emplace(random);
    // Taken from ball_, since ball has been moved from.
    wipe_.tile = ball_.tile;
}

Gen2BattleTransition Gen2BattleTransition::first_generation(const Odds& odds) {
    return {odds, Ways::gen1_of(odds), GEN1_END};
}

// rest(2) in a step makes it last three frames: the one it ran in and two that only count down.
// finished_ is set before the final rest, so this goes on returning true until that has run out as
// well.
bool Gen2BattleTransition::advance_frame() {
    if (delay_ > 0) {
        if (--delay_ == 0 && std::exchange(next_pending_, false)) {
            ++step_;
        }
        return true;
    }
    if (finished_) {
        return false;
    }
    (this->*way_[step_])();
    return true;
}

// While a rest is pending the step changes only when it ends, in advance_frame.
void Gen2BattleTransition::next() {
    if (delay_ > 0) {
        next_pending_ = true;
    } else {
        ++step_;
    }
}

// The ending adds its own rest: the finish(3) of spin waits 3 + 4 = 7 frames.
void Gen2BattleTransition::finish(int frames) {
    rest(frames + end_->rest_frames);
    finished_ = true;
    wipe_.figures = BattleWipe::NOBODY;
    wipe_.order = end_->order;
    wipe_.line_offsets.clear();
    wipe_.cells.assign(CELLS, BattleWipe::BLACK);
}

void Gen2BattleTransition::blacken(int index) {
    if (index >= 0 && index < CELLS) {
        wipe_.cells[static_cast<std::size_t>(index)] = BattleWipe::BLACK;
    }
}

// Both coordinates are tested, for x = COLUMNS would otherwise blacken the start of the next row.
void Gen2BattleTransition::blacken(int x, int y) {
    if (x >= 0 && x < COLUMNS && y >= 0 && y < ROWS) {
        blacken(y * COLUMNS + x);
    }
}

// Shape 1 at (1, 6) in the upper left blackens x 1 to 0, shifts by 3 to x 4 and blackens 4 to 0 on
// row 7, then by 4 to x 8 and blackens 8 to 0 on row 8, where -1 ends it. Right and lower wedges
// are mirrored.
void Gen2BattleTransition::draw(const Wedge& wedge) {
    const bool right = wedge.quadrant % 2 != 0, lower = wedge.quadrant >= Wedge::LOWER_LEFT;
    const int* list = WEDGES[wedge.shape - 1];
    for (int x = wedge.x, y = wedge.y; true; y += lower ? -1 : 1) {
        for (int run = 0; run < *list; ++run) {
            blacken(right ? x + run : x - run, y);
        }
        const int shift = *++list;
        if (shift < 0) {
            return;
        }
        x += right ? -shift : shift;
        ++list;
    }
}

// The second generation

void Gen2BattleTransition::init() {
    rest(19);
    next();
}

void Gen2BattleTransition::draw_ball() {
    constexpr std::uint16_t BALL[] = {960,   4080,  15420, 12300, 24582, 25542, 50739, 64575,
                                      64575, 50739, 25542, 24582, 12300, 15420, 4080,  960};
    constexpr int SIDE = 16, LEFT_COLUMN = 2, TOP_ROW = 1;
    if (odds_.trainer) {
        for (int cell = 0; cell < SIDE * SIDE; ++cell) {
            const int x = cell % SIDE, y = cell / SIDE;
            // The highest bit is the leftmost cell.
            if ((BALL[y] >> (SIDE - 1 - x) & 1) != 0) {
                wipe_.cells[static_cast<std::size_t>((y + TOP_ROW) * COLUMNS + x + LEFT_COLUMN)] =
                    BattleWipe::SQUARE;
            }
        }
        wipe_.palette = ball_.palette;
        rest(3);
    }
    next();
}

void Gen2BattleTransition::flash() {
    const auto order = static_cast<std::size_t>(counter_++ / 2);
    // The counter goes up to 24, two frames to each of the twelve orders; the next call restores
    // the colours and moves on. In darkness that happens at once.
    if (odds_.darkness || order >= std::size(FLASH_ORDERS)) {
        counter_ = 0;
        wipe_.order = Gen2WorldPalette::FADE_IDENTITY;
        next();
    } else {
        wipe_.order = FLASH_ORDERS[order];
    }
}

// zoom and scatter have no such step in their lists and set the figures themselves.
void Gen2BattleTransition::clear_the_scene() {
    wipe_.figures = BattleWipe::BATTLERS;
    next();
}

/// The lines of the map sway, further with every step.
void Gen2BattleTransition::wave() {
    // counter_ is how far the lines sway and grows by 0, 1, 2 and so on: 0, 0, 1, 3, 6 up to 91,
    // then 105 ends it. That makes 15 swings, one for each entry of FRAMES.
    constexpr int SWAYING = 96, LINES = Wave::TURN / 2;
    constexpr int FRAMES[] = {2, 2, 2, 2, 2, 3, 3, 3, 3, 3, 3, 3, 3, 4, 3};
    if (counter_ >= SWAYING) {
        finish();
        return;
    }
    wipe_.line_offsets.resize(LINES);
    for (int line = 0; line < LINES; ++line) {
        // 2 * line spreads one whole turn over the lines.
        wipe_.line_offsets[static_cast<std::size_t>(line)] = wave_.signed_sine(2 * line, counter_);
    }
    counter_ += swing_;
    rest(FRAMES[std::min<std::size_t>(static_cast<std::size_t>(swing_++), std::size(FRAMES) - 1)] -
         1);
}

void Gen2BattleTransition::zoom() {
    // Box 1 covers x 8 to 11 and y 8 to 9, box 9 covers x 0 to 19 and y 0 to 17, the whole screen.
    constexpr int BOXES = 9, BOX_FRAMES = 4;
    wipe_.figures = BattleWipe::BATTLERS;
    if (counter_ == BOXES) {
        finish();
        return;
    }
    ++counter_;
    for (int y = BOXES - counter_; y < BOXES + counter_; ++y) {
        for (int x = BOXES - counter_; x < BOXES + counter_ + 2; ++x) {
            blacken(x, y);
        }
    }
    rest(BOX_FRAMES - 1);
}

void Gen2BattleTransition::spin() {
    if (counter_ == static_cast<int>(std::size(Ways::ROUND))) {
        finish(3);
        return;
    }
    draw(Ways::ROUND[counter_++]);
    rest(2);
}

void Gen2BattleTransition::scatter() {
    wipe_.figures = BattleWipe::BATTLERS;
    scatter_->advance_frame();
    for (int index = 0; index < CELLS; ++index) { // the ball stays until it is covered
        if (scatter_->cells().pixels[static_cast<std::size_t>(index)] == ScatterWipe::CELL_BLACK) {
            blacken(index);
        }
    }
    if (counter_++ > ScatterWipe::SCATTER_FRAMES) {
        finish(3);
    }
}

// The first generation

void Gen2BattleTransition::gen1_init() {
    wipe_.figures = BattleWipe::BATTLERS;
    rest(8);
    next();
}

void Gen2BattleTransition::gen1_flash() {
    // Three rounds of 24 frames in one step.
    constexpr int FRAMES = 72;
    wipe_.order = FLASH_ORDERS[static_cast<std::size_t>(counter_ / 2) % std::size(FLASH_ORDERS)];
    if (++counter_ == FRAMES) {
        counter_ = 0;
        next();
    }
}

void Gen2BattleTransition::gen1_circle() {
    if (counter_ == 2 * Ways::HALF) {
        finish();
        return;
    }
    // Step 13 is number 3 of half 1, entry 16.
    draw(Ways::gen1_wedge(counter_ / Ways::HALF, counter_ % Ways::HALF));
    ++counter_;
    rest(2);
}

void Gen2BattleTransition::gen1_double_circle() {
    if (counter_ == Ways::HALF) {
        finish();
        return;
    }
    // Two opposite wedges at once, so it takes half as long as gen1_circle.
    draw(Ways::gen1_wedge(0, counter_));
    draw(Ways::gen1_wedge(1, counter_));
    ++counter_;
    rest(2);
}

/// Every other line fills from one side, the lines between them from the other.
void Gen2BattleTransition::gen1_stripes() {
    // Against a stronger foe the lines are columns and fill over the rows, otherwise they are rows
    // and fill over the columns.
    const int count = odds_.stronger ? ROWS : COLUMNS;
    if (counter_ == count) {
        finish();
        return;
    }
    const int there = counter_, back = count - 1 - counter_;
    for (int line = 0; line < (odds_.stronger ? COLUMNS : ROWS); ++line) {
        const int place = line % 2 == 0 ? there : back;
        if (odds_.stronger) {
            blacken(line, place);
        } else {
            blacken(place, line);
        }
    }
    ++counter_;
    rest(2);
}

void Gen2BattleTransition::gen1_spiral_in() {
    constexpr int DOWN_STEP = COLUMNS, RIGHT_STEP = 1, CELLS_PER_STEP = 7;
    if (counter_++ == 0) {
        // With 18 rows the arms are 17 down, 19 right, 17 up, 18 left, 16 down and so on inwards.
        // They sum to 359 cells of 360, and finish blackens the last.
        arms_.push_back({DOWN_STEP, ROWS - 1});
        for (int length = ROWS; true;) {
            arms_.push_back({RIGHT_STEP, ++length});
            arms_.push_back({-DOWN_STEP, length -= 2});
            arms_.push_back({-RIGHT_STEP, ++length});
            length -= 2;
            if (length <= 0) {
                break;
            }
            arms_.push_back({DOWN_STEP, length});
        }
        // Built from the outside in, but used up from the back.
        std::ranges::reverse(arms_);
    }
    for (int cell = 0; cell < CELLS_PER_STEP; ++cell) {
        while (!arms_.empty() && arms_.back().length == 0) {
            arms_.pop_back();
        }
        if (arms_.empty()) {
            finish();
            return;
        }
        blacken(cursor_);
        cursor_ += arms_.back().step;
        --arms_.back().length;
    }
    rest(2);
}

void Gen2BattleTransition::gen1_spiral_out() {
    constexpr int FRAMES = 120, CELLS_PER_FRAME = 3, START = 10 * COLUMNS + 10;
    constexpr struct {
        int turn, straight;
    } STEPS[] = {{-1, -COLUMNS}, {COLUMNS, -1}, {1, COLUMNS}, {-COLUMNS, 1}};
    if (counter_ == 0) {
        cursor_ = START;
        direction_ = 3;
    }
    if (counter_++ == FRAMES) {
        finish();
        return;
    }
    for (int cell = 0; cell < CELLS_PER_FRAME; ++cell) {
        // Turns as soon as the cell on that side is free, otherwise goes straight on along the
        // black ones. From (10, 10) that gives (10, 9), (9, 9), (9, 10), (10, 10), then (11, 10).
        // Indices off the screen count as free, and blacken ignores them.
        const int turned = cursor_ + STEPS[direction_].turn;
        const bool taken = turned >= 0 && turned < CELLS &&
                           wipe_.cells[static_cast<std::size_t>(turned)] == BattleWipe::BLACK;
        if (taken) {
            cursor_ += STEPS[direction_].straight;
        } else {
            cursor_ = turned;
            direction_ = (direction_ + 1) % 4;
        }
        blacken(cursor_);
    }
}

/// The picture closes towards the middle or parts from it, a line at a time.
void Gen2BattleTransition::gen1_squeeze() {
    constexpr int PASSES = 9, PASS_FRAMES = 6, END_FRAMES = 10, BLACK_SOURCE = -1;
    const bool parts = odds_.stronger;
    std::vector<int>& sources = wipe_.sources;
    // sources tells for each cell which cell of the picture it shows; at first its own.
    if (sources.empty()) {
        sources.resize(CELLS);
        std::iota(sources.begin(), sources.end(), 0);
    }
    if (counter_++ == PASSES) {
        finish(END_FRAMES);
        return;
    }
    const auto cell = [&](bool rows, int line, int place) -> int& {
        return sources[static_cast<std::size_t>(rows ? line * COLUMNS + place
                                                     : place * COLUMNS + line)];
    };
    // Moves lines by one, from the line next to `to` up to the one that turns black.
    const auto move = [&](bool rows, int to, int step, int copies) {
        // Starting at `to`, each line is read before it is overwritten. When closing, row 8 takes
        // row 7, row 7 takes row 6, down to row 1, and row 0 turns black. Nine passes thus blacken
        // the nine rows of each half.
        const int places = rows ? COLUMNS : ROWS;
        for (; copies > 0; --copies, to += step) {
            for (int place = 0; place < places; ++place) {
                cell(rows, to, place) = cell(rows, to + step, place);
            }
        }
        for (int place = 0; place < places; ++place) {
            cell(rows, to, place) = BLACK_SOURCE;
        }
    };
    constexpr int ROW_COPIES = ROWS / 2 - 1, COLUMN_COPIES = COLUMNS / 2 - 1;
    move(true, parts ? ROWS - 1 : ROWS / 2 - 1, -1, ROW_COPIES);
    move(true, parts ? 0 : ROWS / 2, 1, ROW_COPIES);
    move(false, parts ? COLUMNS - 1 : COLUMNS / 2 - 1, -1, COLUMN_COPIES);
    move(false, parts ? 0 : COLUMNS / 2, 1, COLUMN_COPIES);
    for (int index = 0; index < CELLS; ++index) {
        wipe_.cells[static_cast<std::size_t>(index)] =
            sources[static_cast<std::size_t>(index)] < 0 ? BattleWipe::BLACK : BattleWipe::NONE;
    }
    rest(PASS_FRAMES - 1);
}

} // namespace tavrel
