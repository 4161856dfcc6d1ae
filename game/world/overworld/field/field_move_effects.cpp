/*
 * Carries out the field moves that request_field_move() has accepted. A completion takes the plan
 * out of the world's slot for that move and acts on it: it swaps a map block, puts the player on
 * or off the water, climbs a waterfall, lights a cave or raises the strength flag. Headbutt and
 * rock smash have functions of their own, as they lead to an encounter request and a script. The
 * slot is emptied before the work starts, so a completion that fails needs a new request.
 */
#include <string>
#include <utility>

#include "game/battle/rules/battle_type.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/gen1/layout/script/memory.h"
#include "game/gen2/script/movement.h"
#include "game/world/overworld/encounters/encounters.h"
#include "game/world/overworld/field/field_habits.h"
#include "game/world/overworld/field/field_move_requests.h"
#include "game/world/overworld/ground/blocks.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/maps/map_entry.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/rules/encounters/tree_encounters.h"
#include "game/world/rules/field/field_moves.h"
#include "game/world/script/script_result.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

// Shared by complete_field_move(), which raises the flag, and strength_active(), which reads it,
// so that both mean the same one.
int strength_flag(const Overworld& world) {
    return engine_flag(world.field.strength_flag, world.quenloe);
}

// A plan without a block, -1, counts as done and leaves the map as it is.
Result replace_block(Overworld& world, const FieldMovePlan& plan) {
    return plan.block < 0 ? Result::success() : change_block(world, plan.block_cell, plan.block);
}

// Works both ways: SURF takes the player onto the water, WALK back to land, which a companion is
// told of.
void set_off(Overworld& world, const FieldMovePlan& plan) {
    Player& player = world.player;
    player.mode = plan.mode;
    if (world.companion && plan.mode == MovementMode::WALK) {
        world.companion->on_surf_ended();
    }
    // Sprite, cell and mode are already those of the destination when the music and the step are
    // started.
    player.sprite = plan.sprite;
    player.cell = plan.cell;
    apply_map_music(world);
    start_player_step(world, plan.direction, STEP_PASSES_NPC_WALK, false, StepKind::SLOW_STEP);
}

/// Climbs to the first cell above the waterfall; the cells climbed.
int climb(Overworld& world) {
    Player& player = world.player;
    Cell top = player.cell;
    int steps = 0;
    // Moves before it looks, as the player stands below the fall. From row 10, with waterfall on
    // rows 9 to 7, it stops on row 6 after 4 steps. Row 0 is the limit; starting there gives 0
    // steps.
    do {
        if (top.y == 0) {
            break;
        }
        top += UP;
        ++steps;
    } while (Gen2WorldFieldMove::waterfall_tile(gen2_code_at(world, top)));
    if (steps == 0) {
        return 0;
    }
    // The cell changes to the top at once; one step for each cell climbed is queued after that.
    player.cell = top;
    player.facing = FACING_UP;
    for (int i = 0; i < steps; ++i) {
        queue_player_step(world, UP, STEP_PASSES_FAST, false, UP, StepKind::TURN_WATERFALL);
    }
    // Holds the world by reference, so the world has to outlive it; spin_frame is read when this
    // runs, not now.
    world.step.tail = [&world] {
        world.player.facing = Gen2WorldMovement::spin_facing(world.step.spin_frame);
        apply_map_setup_player_state(world);
    };
    return steps;
}

void light(Overworld& world, const FieldMovePlan& plan) {
    // Where caves fade, the offset is the darkness: it is cleared, and used_flash is set only if
    // it wasn't 0 already. The wall event plays no part here.
    if (world.field.caves_fade) {
        if (std::exchange(world.first.palette_offset, 0) != 0) {
            world.state->set(&WorldValues::used_flash, true);
        }
        return;
    }
    // Set even if the plan was accepted for its wall alone, on a map that isn't dark.
    world.state->set(&WorldValues::used_flash, true);
    if (plan.wall_event >= 0) {
        world.state->set_event_flag(plan.wall_event);
    }
}

/// A completion without a request.
Result nothing_pending(FieldMove move) {
    return Result::failure("no_pending_" + std::string(name_of(move)));
}

} // namespace

FieldMoveEffect complete_field_move(Overworld& world, FieldMove move) {
    const auto plan = std::exchange(pending_field_move(world, move), std::nullopt);
    if (!plan) {
        return {nothing_pending(move), move, {}};
    }
    FieldMoveEffect effect{{}, move, *plan};
    switch (move) {
        case FieldMove::CUT:
        case FieldMove::WHIRLPOOL:
            // Assigns the Result part only, so that move and plan stay in the effect.
            static_cast<Result&>(effect) = replace_block(world, *plan);
            break;
        case FieldMove::SURF:
            set_off(world, *plan);
            break;
        case FieldMove::WATERFALL:
            effect.steps = climb(world);
            if (effect.steps == 0) {
                static_cast<Result&>(effect) = Result::failure("climb_did_not_finish");
            }
            break;
        case FieldMove::FLASH:
            light(world, *plan);
            break;
        case FieldMove::STRENGTH:
            world.state->set_engine_flag(strength_flag(world));
            break;
        case FieldMove::HEADBUTT:
        case FieldMove::ROCK_SMASH:
            break; // they have completions of their own
    }
    return effect;
}

HeadbuttEffect complete_headbutt(Overworld& world, Random& random) {
    const auto plan = std::exchange(pending_field_move(world, FieldMove::HEADBUTT), std::nullopt);
    if (!plan) {
        return {nothing_pending(FieldMove::HEADBUTT), {}, {}};
    }
    if (world.player.id < 0) {
        return {Result::failure("missing_player_id"), {}, {}}; // every trainer has trees of his own
    }
    const Cell tree = plan->cell;
    HeadbuttEffect effect{{}, tree, {}};
    const auto find = Gen2WorldTreemon::tree_encounter(world.data, world.map->id(), tree,
                                                       world.player.id, random);
    // A tree without a find is still a success, only with no encounter.
    if (find) {
        EncounterRequest encounter;
        encounter.method = EncounterMethod::HEADBUTT;
        encounter.source = EncounterSource::TREE;
        encounter.battle_type = BattleType::TREE;
        encounter.species = find->species;
        encounter.level = find->level;
        encounter.encounter_roll = find->encounter_roll;
        encounter.slot_roll = find->slot_roll;
        encounter.facing_cell = tree;
        encounter.asleep =
            Gen2WorldTreemon::starts_asleep(world.data, find->species, world.object_time_of_day);
        stamp_encounter(world, encounter);
        effect.encounter = std::move(encounter);
    }
    return effect;
}

bool strength_active(const Overworld& world) {
    return world.state->is_engine_flag_active(strength_flag(world));
}

// Without a waiting plan this returns empty results rather than a failure. The rock is named by
// the cell and index noted at the request.
ScriptResults smash_rock_from_menu(Overworld& world) {
    const auto plan = std::exchange(pending_field_move(world, FieldMove::ROCK_SMASH), std::nullopt);
    if (!plan) {
        return {};
    }
    ScriptRequest request;
    request.kind = ScriptKind::ROCK_SMASH_USED;
    request.map = world.map->id();
    request.bank = world.map->events.bank;
    request.cell = plan->cell;
    request.object_index = plan->object_index;
    return run_script(world, std::move(request));
}

} // namespace tavrel
