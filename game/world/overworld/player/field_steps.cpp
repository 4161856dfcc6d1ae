/*
 * Does the counting that goes by steps and by frames: steps on foot and on the bicycle, emotes
 * that run out, and grass that rustles. The step counts are kept in the world state. Moves leave a
 * mark on the player's step and on each object's, and the search for rustling grass uses these
 * marks up, so a step is reported at most once.
 */
#include "game/world/overworld/player/field_steps.h"

#include <algorithm>
#include <utility>

#include "game/data/records/gen2_world_map.h"
#include "game/world/overworld/encounters/encounter_habits.h"
#include "game/world/overworld/events/phone_calls.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/player/walk_habits.h"
#include "game/world/rules/field/collision.h"
#include "game/world/rules/phone_rules.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/steps.h"
#include "game/world/state/world_state.h"

namespace tavrel {

bool count_step(Overworld& world) {
    // While a special call is ready the second half is not reached, and the step is not counted.
    return !special_phone_call_ready(world) &&
           count_step(*world.state, !world.wild.meetings_spend_repels);
}

void count_committed_step(Overworld& world) {
    if (world.walking.steps_count_at_once) {
        count_step(world);
    }
}

bool count_bike_step(Overworld& world) {
    const int flag = engine_flag(ENGINE_BIKE_SHOP_CALL, world.quenloe);
    const bool armed =
        world.player.mode == MovementMode::BIKE && world.state->is_engine_flag_active(flag);
    // Called for unarmed steps as well; the flag only goes when the call is really due, so until
    // then the shop stays armed.
    if (!do_bike_step(*world.state, armed, Gen2WorldPhone::map_has_phone_service(*world.map))) {
        return false;
    }
    world.state->clear_engine_flag(flag); // the shop phones only once
    return true;
}

bool advance_emotes_frame(Overworld& world) {
    bool ended = world.player_object->tick_emote();
    for (Gen2WorldObject& object : world.objects) {
        // The tick stands before `ended` on purpose: the other way round, the first emote to end
        // would keep the rest from being counted.
        ended = object.tick_emote() || ended;
    }
    return (world.companion && world.companion->tick_emote()) || ended;
}

std::vector<GrassRustle> take_grass_rustles(Overworld& world) {
    std::vector<GrassRustle> rustles;
    const auto step_into = [&](int index, Cell cell, int total) {
        if (Gen2WorldCollision::is_grass(gen2_code_at(world, cell))) {
            // One pass less than the step: 8 passes rustle for 7, and a total of 0 stays 0.
            rustles.push_back({index, cell, std::max(total - 1, 0)});
        }
    };
    if (std::exchange(world.step.began, false)) {
        step_into(Gen2WorldObject::PLAYER_INDEX, world.player.cell, world.step.total);
    }
    for (Gen2WorldObject& object : world.objects) {
        // The mark is cleared before the other questions, so an inactive or deleted object loses
        // it without a rustle.
        if (std::exchange(object.step_began, false) && object.active && !object.deleted) {
            step_into(object.index, object.cell, object.step_total);
        }
    }
    return rustles;
}

} // namespace tavrel
