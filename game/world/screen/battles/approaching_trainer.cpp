/*
 * Walks a trainer up to the player while a script waits. start_trainer_approach plans the path and
 * puts it into stage.approach; advance_trainer_approach then works through surprise, delay and
 * steps, a frame at a time. Success and failure both end in finish, which clears that state and
 * answers the script's request.
 */
#include "game/world/screen/battles/approaching_trainer.h"

#include <utility>

#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/trainer_approach.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/requests.h"
#include "game/world/script/script_result.h"

namespace tavrel {
namespace {

/// Whatever went wrong, the script hears of it and the map moves on.
void finish(WorldStage& stage, const Result& outcome) {
    // Cleared before the script goes on: if its results start another approach, clearing later
    // would wipe that one.
    stage.approach = {};
    show_script_results(
        stage, complete_runtime_request(
                   stage.world, outcome ? RuntimeAnswer()
                                        : RuntimeAnswer::failure(outcome.reason, outcome.detail)));
}

// True while the script still waits for this very trainer, not merely for some approach.
bool is_awaited(const WorldStage& stage) {
    const RuntimeRequest* request = pending_runtime_request(stage.world);
    const auto* approach = request ? request->as<requests::TrainerApproach>() : nullptr;
    return approach && approach->object_index == stage.approach.object_index;
}

} // namespace

void start_trainer_approach(WorldStage& stage, const requests::TrainerApproach& request) {
    // This is the overworld's function of the same name, which only plans; a failed plan goes
    // straight back to the script.
    TrainerApproach plan = start_trainer_approach(stage.world, request.object_index,
                                                  request.direction, request.distance);
    if (!plan) {
        finish(stage, plan);
        return;
    }
    stage.approach = {.object_index = plan.object_index,
                      .path = std::move(plan.path),
                      .emote_frames = TRAINER_SHOCK_FRAMES};
    stage.redraw = true;
}

void advance_trainer_approach(WorldStage& stage) {
    ApproachingTrainer& approach = stage.approach;
    if (!approach.active()) {
        return;
    }
    if (!is_awaited(stage)) {
        approach = {}; // it ended with its map
        return;
    }
    if (approach.emote_frames > 0) {
        --approach.emote_frames;
        return;
    }
    if (approach.delay > 0) {
        --approach.delay;
        return;
    }
    // The two waits above count down without regard to this flag; the walk needs it.
    if (!stage.pass.now) {
        return;
    }
    if (approach.object_index >= std::ssize(stage.world.objects)) {
        finish(stage, Result::failure("invalid_trainer_object"));
        return;
    }
    Gen2WorldObject& trainer = stage.world.objects[static_cast<std::size_t>(approach.object_index)];
    stage.redraw = stage.pass.moved = true;
    // A step under way is finished before the next is taken from the path.
    if (trainer.is_stepping()) {
        trainer.tick_step();
        return;
    }
    if (approach.next < approach.path.size()) {
        const Result step = advance_trainer_approach_step(stage.world, approach.object_index,
                                                          approach.path[approach.next++]);
        if (!step) {
            finish(stage, step);
        }
        return;
    }
    // Reached when the path is used up and the last step has ended, so the trainer stands still.
    finish(stage, finish_trainer_approach(stage.world, approach.object_index));
}

} // namespace tavrel
