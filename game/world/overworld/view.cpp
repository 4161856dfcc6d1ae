/*
 * Turns the player's cell and the step under way into what is drawn: the corner of the view, the
 * player's place in the picture, his walk frame, facing and height. The player's cell is already
 * the end of the whole queued walk, so the functions work backwards from it to find where he is
 * seen. They only read the world and keep nothing between calls.
 */
#include "game/world/overworld/view.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/data/records/gen2_world_map.h"
#include "game/gen2/script/movement.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/player/player_steps.h"

namespace tavrel {

namespace {

bool falls(const Overworld& world) {
    return world.step.in_progress() && world.step.kind == StepKind::SKYFALL;
}

int passes_spent(const Overworld& world) {
    return world.step.total - world.step.remaining;
}

} // namespace

Cell map_size_cells(const Overworld& world) {
    return {world.map->collision_width, world.map->collision_height};
}

Cell visible_origin_cell(const Overworld& world) {
    // Rounds to whole blocks of two cells before taking off the player's place on the screen: at x
    // 7 he is in block 3, so the corner is 3 * 2 - 4 = 2, while the exact one is 7 - 4 = 3.
    return block_of(world.player.cell) * 2 - PLAYER_VIEW_CELL;
}

Cell visible_screen_origin_cell(const Overworld& world) {
    return world.player.cell - PLAYER_VIEW_CELL;
}

Point view_surround_offset(const Overworld& world) {
    // Half of the extra size goes on each side: a picture 240 pixels wide begins (240 - 160) / 2 =
    // 40 pixels earlier.
    return {block_of(world.view_pixels.width - VIEW_PIXELS.width),
            block_of(world.view_pixels.height - VIEW_PIXELS.height)};
}

PointF view_origin_subpixel(const Overworld& world) {
    const PointF origin = visible_origin_cells(world);
    const Point around = view_surround_offset(world);
    return {origin.x * CELL_PIXELS - around.x, origin.y * CELL_PIXELS - around.y};
}

PointF player_position_cells(const Overworld& world) {
    const PlayerStep& step = world.step;
    const PointF behind = step_behind_cells(step.queue, step.direction, step.remaining, step.total,
                                            world.pass_fraction);
    return {world.player.cell.x + behind.x, world.player.cell.y + behind.y};
}

PointF visible_origin_cells(const Overworld& world) {
    const PointF player = player_position_cells(world);
    return {player.x - PLAYER_VIEW_CELL.x, player.y - PLAYER_VIEW_CELL.y};
}

Point player_view_pixel(const Overworld& world) {
    const Point around = view_surround_offset(world);
    return {PLAYER_VIEW_PIXEL.x + around.x, PLAYER_VIEW_PIXEL.y + around.y};
}

std::optional<StepSpan> player_step_span(const Overworld& world) {
    const PlayerStep& step = world.step;
    if (!step.in_progress()) {
        return {};
    }
    // The end of this one step, which is not the player's cell while more steps are queued.
    const Cell landing = reached_cell(world);
    return StepSpan{landing - step.direction, landing,
                    step_progress(step.remaining, step.total, world.pass_fraction), step.kind};
}

std::vector<Cell> player_walk_cells(const Overworld& world) {
    std::vector<Cell> cells;
    if (!world.step.in_progress()) {
        return cells;
    }
    // Undoes the queue from its last step, then the current step. At (5, 5), with one step right
    // under way and another queued, this gives (4, 5) and (3, 5). A path that crosses itself lists
    // a cell once, and the final cell is left out.
    Cell cell = world.player.cell;
    const auto back = [&](Cell direction) {
        cell -= direction;
        if (cell != world.player.cell &&
            std::find(cells.begin(), cells.end(), cell) == cells.end()) {
            cells.push_back(cell);
        }
    };
    for (auto step = world.step.queue.rbegin(); step != world.step.queue.rend(); ++step) {
        back(step->direction);
    }
    back(world.step.direction);
    return cells;
}

int player_walk_frame(const Overworld& world) {
    const PlayerStep& step = world.step;
    const bool still = !step.in_progress() || step.direction == NO_DIRECTION ||
                       world.first.walk.spinning || step.sliding;
    return still ? 0 : step.walk_counter / 4;
}

int player_drawn_facing(const Overworld& world) {
    const Gen1Walk& walk = world.first.walk;
    if (world.step.in_progress() && is_spinning(world.step.kind)) {
        return Gen2WorldMovement::spin_facing(world.step.spin_frame);
    }
    if (walk.spinning) {
        return walk.spin_facing;
    }
    const bool just_turned =
        walk.turn_shown >= 0 && world.frame_number < walk.turn_frame + FRAMES_PER_OVERWORLD_PASS;
    return just_turned ? walk.turn_shown : world.player.facing;
}

int player_jump_offset(const Overworld& world) {
    if (falls(world)) {
        // Counts from 1 in the first visible pass. With a height of 96, pass 1 gives floor(96 *
        // sin(pi / 32)) - 96 = -87, pass 8 gives -29 and pass 16 lands on 0. While he is hidden
        // the offset is simply 0.
        const int fallen = passes_spent(world) - SKYFALL_HIDDEN_PASSES + 1;
        const int height = SKYFALL_HEIGHT + view_surround_offset(world).y; // from above the picture
        const double share = std::sin(fallen * std::numbers::pi / (2 * SKYFALL_FALL_PASSES));
        return fallen <= 0 ? 0 : static_cast<int>(std::floor(height * share)) - height;
    }
    return world.step.jumping ? jump_offset_at(passes_spent(world), world.step.total) : 0;
}

bool player_skyfall_hidden(const Overworld& world) {
    return falls(world) && passes_spent(world) < SKYFALL_HIDDEN_PASSES;
}

} // namespace tavrel
