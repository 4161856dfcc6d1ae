/*
 * Brings a trainer who has seen the player up to him, step by step. A plan is worked out first,
 * with start, target and a list of directions; the caller then hands those directions back one at
 * a time and ends with the call that makes both look at each other. Nothing is kept between the
 * calls except what they write into world.objects, so each checks its object index again before
 * touching a trainer.
 */
#include "game/world/overworld/people/trainer_approach.h"

#include <cstdlib>

#include "game/data/records/gen2_world_map.h"
#include "game/import/layout/shared_content.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_passes.h"

namespace tavrel {

namespace {

Result check(const Overworld& world, int index) {
    return index >= 0 && index < static_cast<int>(world.objects.size())
               ? Result::success()
               : Result::failure("invalid_trainer_object");
}

// The index is tested first because the type is looked up in world.objects at the end.
Result check(const Overworld& world, int index, Cell direction) {
    Result known = check(world, index);
    if (!known) {
        return known;
    }
    if (facing_of(direction) < 0) {
        return Result::failure("invalid_trainer_direction");
    }
    return world.objects[index].event.object_type == SharedContent::OBJECTTYPE_TRAINER
               ? Result::success()
               : Result::failure("not_a_trainer");
}

} // namespace

// From (2,5) to (5,4) the way is (3,-1): RIGHT three times, then UP once. If both ways are as long
// he goes across first; the same cell gives an empty path.
std::vector<Cell> trainer_approach_path(Cell start, Cell target) {
    const Cell way = target - start;
    std::vector<Cell> path;
    const auto across = [&] { path.insert(path.end(), std::abs(way.x), way.x > 0 ? RIGHT : LEFT); };
    const auto along = [&] { path.insert(path.end(), std::abs(way.y), way.y > 0 ? DOWN : UP); };
    if (std::abs(way.x) >= std::abs(way.y)) {
        across();
        along();
    } else {
        along();
        across();
    }
    return path;
}

TrainerApproach trainer_approach_plan(const Overworld& world, int object_index, Cell direction,
                                      int distance) {
    TrainerApproach plan{check(world, object_index, direction), object_index};
    if (plan.ok) {
        plan.start = world.objects[object_index].cell;
        // The goal is the cell just before the player. A trainer at (4,4) looking right at a
        // player at (8,4) gets (7,4) and three steps. The distance only decides whether he walks
        // at all.
        plan.target = distance <= 1 ? plan.start : world.player.cell - direction;
        plan.path = trainer_approach_path(plan.start, plan.target);
    }
    return plan;
}

TrainerApproach start_trainer_approach(Overworld& world, int object_index, Cell direction,
                                       int distance) {
    TrainerApproach plan = trainer_approach_plan(world, object_index, direction, distance);
    if (plan.ok) {
        world.objects[object_index].set_emote(TRAINER_SHOCK_EMOTE, true, TRAINER_SHOCK_FRAMES);
    }
    return plan;
}

Result advance_trainer_approach_step(Overworld& world, int object_index, Cell direction) {
    Result possible = check(world, object_index, direction);
    if (!possible) {
        return possible;
    }
    Gen2WorldObject& trainer = world.objects[object_index];
    if (!trainer.fixed_facing) {
        trainer.apply_direction(direction);
    }
    // Only the edge of the map stops him; ground and people are not asked.
    if (!cell_in_bounds(world, trainer.cell + direction)) {
        return Result::failure("movement_blocked");
    }
    // The cell is the goal from now on, while the step there is still to be shown. The position is
    // remembered last, so that it holds the new cell.
    trainer.cell += direction;
    trainer.start_step(direction, STEP_PASSES_WALK);
    remember_object_position(world, trainer);
    return Result::success();
}

Result finish_trainer_approach(Overworld& world, int object_index) {
    Result known = check(world, object_index);
    if (!known) {
        return known;
    }
    Gen2WorldObject& trainer = world.objects[object_index];
    trainer.set_emote(TRAINER_SHOCK_EMOTE, false);
    if (trainer.takes_facing()) {
        trainer.facing = facing_toward(trainer.cell, world.player.cell);
    }
    remember_object_position(world, trainer);
    world.player.facing = facing_toward(world.player.cell, trainer.cell);
    return Result::success();
}

// From (3,3) to (5,5) both ways are 2 and the answer is FACING_DOWN, as it is for the same cell.
int facing_toward(Cell from, Cell to) {
    const Cell way = to - from;
    if (std::abs(way.x) > std::abs(way.y)) {
        return way.x > 0 ? FACING_RIGHT : FACING_LEFT;
    }
    return way.y < 0 ? FACING_UP : FACING_DOWN;
}

} // namespace tavrel
