/*
 * Works off a queue of steps in order, each of which may wait for a sound, for sprites or for a
 * fade before its call is made.
 */
#include "game/world/screen/map/field_tail.h"

#include <utility>

#include "game/world/screen/world_stage.h"

namespace tavrel {
namespace {

bool waits(WorldStage& stage, TailStep& step) {
    switch (step.wait) {
        case TailStep::Wait::EFFECT:
            return stage.services.sound.still_waiting(step.watch);
        case TailStep::Wait::SPRITES:
            return stage.effects.sprites_active();
        case TailStep::Wait::FADE:
            return stage.script_fade.running();
        case TailStep::Wait::NOTHING:
            break;
    }
    return false;
}

} // namespace

void add_to_tail(WorldStage& stage, TailStep::Wait wait, Then call) {
    stage.tail.push_back({wait, std::move(call)});
}

void advance_tail(WorldStage& stage) {
    while (!stage.tail.empty() && !waits(stage, stage.tail.front())) {
        // Taken out and removed before it runs, since the call may add steps itself. Those are
        // reached in this same pass if nothing makes them wait.
        const Then call = std::move(stage.tail.front().call);
        stage.tail.pop_front();
        if (call) {
            call();
        }
    }
}

} // namespace tavrel
