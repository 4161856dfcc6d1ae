/*
 * Holds the names and scripted lengths of the step kinds, and works out from the passes left where
 * a walker is drawn and how high a jump is. Everything here is computed from the arguments and
 * constant tables, so no state is kept between calls.
 */
#include "game/world/overworld/player/step.h"

#include <algorithm>
#include <cmath>

namespace tavrel {

namespace {

struct KindRow {
    StepKind kind;
    std::string_view name;
    int scripted_passes; ///< for each cell
};
constexpr KindRow KINDS[] = {
    {StepKind::NONE, "", 0},
    {StepKind::TURN, "turn", 0},
    {StepKind::SLOW_STEP, "slow_step", 16},
    {StepKind::STEP, "step", 8},
    {StepKind::BIG_STEP, "big_step", 4},
    {StepKind::SLOW_SLIDE_STEP, "slow_slide_step", 16},
    {StepKind::SLIDE_STEP, "slide_step", 8},
    {StepKind::FAST_SLIDE_STEP, "fast_slide_step", 4},
    {StepKind::TURN_AWAY, "turn_away", 16},
    {StepKind::TURN_IN, "turn_in", 8},
    {StepKind::TURN_WATERFALL, "turn_waterfall", 4},
    {StepKind::SLOW_JUMP_STEP, "slow_jump_step", 16},
    {StepKind::JUMP_STEP, "jump_step", 8},
    {StepKind::FAST_JUMP_STEP, "fast_jump_step", 4},
    {StepKind::STEP_DIG, "step_dig", 0},
    {StepKind::SKYFALL, "skyfall", 0},
};
// row_of uses the kind's value as index, so the rows must stand in the order of the enum. This
// checks their number, not their order.
static_assert(std::size(KINDS) == static_cast<int>(StepKind::SKYFALL) + 1);

constexpr int JUMP_OFFSETS[] = {-4,  -6,  -8, -10, -11, -12, -12, -12,
                                -11, -10, -9, -8,  -6,  -4,  0,   0};

const KindRow& row_of(StepKind kind) {
    return KINDS[static_cast<int>(kind)];
}

} // namespace

std::string_view name_of(StepKind kind) {
    return row_of(kind).name;
}

StepKind step_kind_of(std::string_view name) {
    const auto row = std::ranges::find(KINDS, name, &KindRow::name);
    return row == std::end(KINDS) ? StepKind::NONE : row->kind;
}

int scripted_step_passes(StepKind kind) {
    return row_of(kind).scripted_passes;
}

Cell sum_of(const StepQueue& queue) {
    Cell sum;
    for (const QueuedStep& step : queue) {
        sum += step.direction;
    }
    return sum;
}

double step_progress(int remaining, int total, double fraction) {
    // With 4 of 8 passes left and a fraction of 0.5, this gives 1 - 3.5 / 8 = 0.5625. Without a
    // step it is 0, not 1.
    return remaining <= 0 || total <= 0 ? 0 : 1 - std::max(remaining - fraction, 0.0) / total;
}

PointF step_behind_cells(const StepQueue& queue, Cell direction, int remaining, int total,
                         double fraction) {
    const Cell queued = sum_of(queue);
    const double left =
        remaining > 0 && total > 0 ? std::max(remaining - fraction, 0.0) / total : 0.0;
    // With 4 of 8 passes left in direction (1, 0) and one more such step queued, x is -1 - 0.5 =
    // -1.5.
    return {-queued.x - direction.x * left, -queued.y - direction.y * left};
}

int jump_offset_for(double progress) {
    constexpr int LAST = static_cast<int>(std::size(JUMP_OFFSETS)) - 1;
    const double place = std::clamp(progress, 0.0, 1.0) * std::size(JUMP_OFFSETS);
    // Half way gives place 8 and an offset of -11. A progress of 1 gives place 16, past the table,
    // hence the limit to the last entry.
    return JUMP_OFFSETS[std::min(static_cast<int>(place), LAST)];
}

int jump_offset_at(int spent, int total) {
    return total <= 0 ? 0 : jump_offset_for(static_cast<double>(spent) / total);
}

} // namespace tavrel
