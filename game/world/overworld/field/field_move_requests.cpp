/*
 * Decides whether a field move can be used where the player stands, and what it would do.
 * request_field_move() fills in the faced cell and its block, then calls the planner that the
 * MOVES table holds for the move and the game's generation. A planner returns null and completes
 * the plan, or returns the reason for refusing; it changes nothing in the world itself. Only an
 * accepted plan goes into the world's slot for the move, where it waits until a completion takes
 * it out.
 */
#include "game/world/overworld/field/field_move_requests.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>

#include "game/data/game_data.h"
#include "game/data/graphics/palettes.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/records/gen2_world_sprite.h"
#include "game/data/records/gen2_world_tileset.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/field_rules.h"
#include "game/gen1/layout/maps.h"
#include "game/rom/rom_registry.h"
#include "game/world/overworld/field/field_habits.h"
#include "game/world/overworld/ground/blocks.h"
#include "game/world/overworld/ground/gen1_collision.h"
#include "game/world/overworld/ground/gen1_tiles.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/overworld/player/bicycle.h"
#include "game/world/rules/field/collision.h"
#include "game/world/rules/field/field_moves.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

using namespace Gen2WorldFieldMove;

/// The refusal, or null for a plan that can be carried out.
using Refusal = const char*;

// Asks for the move before the badge, so whoever lacks both gets "move_not_known".
Refusal unknown_or_no_badge(const Overworld& world, int move) {
    return !field_move_source(world, move)      ? "move_not_known"
           : !has_field_move_badge(world, move) ? refusals::BADGE_REQUIRED
                                                : nullptr;
}

// `nothing` is the caller's refusal for a block that has no replacement; the plan is left
// untouched then.
Refusal plan_block(FieldMovePlan& plan, const std::optional<BlockReplacement>& replacement,
                   Refusal nothing) {
    if (!replacement) {
        return nothing;
    }
    plan.block = replacement->block;
    plan.animation = replacement->animation;
    return nullptr;
}

// Asks for the badge alone, not for a party member with the move; plan_cut() wants both.
Refusal plan_gen1_cut(Overworld& world, FieldMovePlan& plan, int) {
    if (!has_field_move_badge(world, MOVE_CUT)) {
        return refusals::BADGE_REQUIRED;
    }
    const int tile = Gen1Layout::cut_tile(world.map->tileset, gen1_tile_drawn_at(world, plan.cell));
    if (tile < 0 || !cell_in_bounds(world, plan.cell)) {
        return refusals::NOTHING_TO_CUT;
    }
    // Should the swap be negative, replace_block() later takes it as no block and leaves the map
    // alone.
    plan.block = Gen1Layout::cut_block_swap(block_at(world, plan.block_cell));
    plan.animation = tile == Gen1Layout::CUT_GRASS_TILE ? CutAnimation::GRASS : CutAnimation::TREE;
    return nullptr;
}

Refusal plan_cut(Overworld& world, FieldMovePlan& plan, int) {
    if (const Refusal refusal = unknown_or_no_badge(world, MOVE_CUT)) {
        return refusal;
    }
    constexpr Refusal NOTHING = refusals::NOTHING_TO_CUT;
    // Two conditions have to hold: the cell's collision is cuttable, and the tileset has a
    // replacement for the block around it.
    return cuttable(collision_code_at(world, plan.cell))
               ? plan_block(plan,
                            cut_replacement(world.map->tileset, block_at(world, plan.block_cell),
                                            world.quenloe),
                            NOTHING)
               : NOTHING;
}

// One request serves both directions: on land it plans getting onto the water, while surfing it
// plans getting off.
Refusal plan_gen1_surf(Overworld& world, FieldMovePlan& plan, int) {
    plan.direction = facing_direction(world);
    if (!has_field_move_badge(world, MOVE_SURF)) {
        return refusals::BADGE_REQUIRED;
    }
    if (always_on_bike(world)) {
        return refusals::CYCLING_IS_FUN;
    }
    const auto moved = [&](int event) { return world.state->is_event_flag_active(event); };
    constexpr Cell STAIRS{Gen1Layout::BRINMERE_B4F_STAIRS.x, Gen1Layout::BRINMERE_B4F_STAIRS.y};
    // Applies to this one cell of this one map, and only until all the boulder events are set.
    if (world.map->number == Gen1Layout::BRINMERE_ISLANDS_B4F && world.player.cell == STAIRS &&
        !std::all_of(Gen1Layout::BRINMERE_BOULDER_EVENTS.begin(),
                     Gen1Layout::BRINMERE_BOULDER_EVENTS.end(), moved)) {
        return refusals::CURRENT_TOO_FAST; // two boulders calm it
    }
    const int faced = gen1_tile_drawn_at(world, plan.cell);
    // Compares the tile underfoot with the faced one; a blocked pair rules out getting on as well
    // as getting off.
    const bool edge_blocked = Gen2WorldCollision::gen1_pair_blocked(
        world.map->tileset, gen1_tile_drawn_at(world, world.player.cell), faced, true);
    if (world.player.mode == MovementMode::SURF) {
        // Landing needs a passable cell inside the map with no object on it.
        if (!cell_in_bounds(world, plan.cell) || object_at(world, plan.cell) || edge_blocked ||
            !world.tileset->tile_passable(faced)) {
            return refusals::NO_PLACE_TO_GET_OFF;
        }
        plan.mode = MovementMode::WALK;
        plan.sprite = Gen2WorldSprite::player_normal_sprite(world.player.female);
        return nullptr;
    }
    // The plan's mode keeps its default, SURF, which set_off() then gives to the player.
    plan.sprite = world.field.surf_sprite;
    return collision_permission_at(world, plan.cell) != Gen2WorldCollision::WATER_TILE ||
                   edge_blocked
               ? refusals::CANNOT_SURF
               : nullptr;
}

Refusal plan_surf(Overworld& world, FieldMovePlan& plan, int species) {
    plan.direction = facing_direction(world);
    // The badge comes before the move here, the reverse of unknown_or_no_badge(): whoever lacks
    // both gets "badge_required".
    if (!has_field_move_badge(world, MOVE_SURF)) {
        return refusals::BADGE_REQUIRED;
    }
    if (!field_move_source(world, MOVE_SURF)) {
        return "move_not_known";
    }
    if (always_on_bike(world)) {
        return refusals::CANNOT_SURF;
    }
    // Unlike plan_gen1_surf(), this never plans a landing.
    if (world.player.mode == MovementMode::SURF) {
        return refusals::ALREADY_SURFING;
    }
    plan.sprite = world.field.surf_sprite_with(species);
    // An object on the water refuses the move only if world.quenloe is set.
    return collision_permission_at(world, plan.cell) != Gen2WorldCollision::WATER_TILE ||
                   step_blocked_from(world, world.player.cell, plan.direction) ||
                   (world.quenloe && object_at(world, plan.cell))
               ? refusals::CANNOT_SURF
               : nullptr;
}

Refusal plan_whirlpool(Overworld& world, FieldMovePlan& plan, int) {
    if (const Refusal refusal = unknown_or_no_badge(world, MOVE_WHIRLPOOL)) {
        return refusal;
    }
    constexpr Refusal NOTHING = "nothing_to_whirlpool";
    return whirlpool_tile(gen2_code_at(world, plan.cell))
               ? plan_block(
                     plan,
                     whirlpool_replacement(world.map->tileset, block_at(world, plan.block_cell)),
                     NOTHING)
               : NOTHING;
}

Refusal plan_waterfall(Overworld& world, FieldMovePlan& plan, int) {
    if (const Refusal refusal = unknown_or_no_badge(world, MOVE_WATERFALL)) {
        return refusal;
    }
    // climb() goes upwards whatever the facing, so any other facing has to be refused here. The
    // height isn't planned; climb() counts it at completion.
    return world.player.facing != FACING_UP                  ? "wrong_facing"
           : !waterfall_tile(gen2_code_at(world, plan.cell)) ? "nothing_to_climb"
                                                             : nullptr;
}

Refusal plan_flash(Overworld& world, FieldMovePlan& plan, int) {
    if (const Refusal refusal = unknown_or_no_badge(world, MOVE_FLASH)) {
        return refusal;
    }
    // Looked up before the darkness test, since the move is accepted for the wall even on a map
    // that is lit. Anywhere but in that chamber this is -1.
    plan.wall_event = glyvane_wall_event(world, EVENT_WALL_OPENED_IN_PTERASK_CHAMBER);
    if (world.field.flash_always_works || plan.wall_event >= 0) {
        return nullptr;
    }
    // A map that isn't dark gives "not_dark" even when used_flash is set.
    return !Gen2WorldPalette::is_dark(world.map->palette) ? "not_dark"
           : world.state->values().used_flash             ? "already_lit"
                                                          : nullptr;
}

// No badge is needed, only a party member that knows the move.
Refusal plan_headbutt(Overworld& world, FieldMovePlan& plan, int) {
    return party_slot_with_move(world, MOVE_HEADBUTT) < 0   ? "move_not_known"
           : !headbutt_tile(gen2_code_at(world, plan.cell)) ? "nothing_to_headbutt"
                                                            : nullptr;
}

Refusal plan_rock_smash(Overworld& world, FieldMovePlan& plan, int) {
    if (party_slot_with_move(world, MOVE_ROCK_SMASH) < 0) {
        return "move_not_known";
    }
    // Replaces the cell that request_field_move() filled in, as objects are looked for at a facing
    // cell of their own.
    plan.cell = object_facing_cell(world);
    const Gen2WorldObject* rock = object_at(world, plan.cell);
    if (!rock || !rock->is_smashable_rock()) {
        return "nothing_to_smash";
    }
    plan.object_index = rock->index;
    return nullptr;
}

// Checks the badge only; whether anybody knows the move is left to the caller. The faced cell
// plays no part.
Refusal plan_strength(Overworld& world, FieldMovePlan& plan, int species) {
    plan.species = species;
    return has_field_move_badge(world, MOVE_STRENGTH) ? nullptr : refusals::BADGE_REQUIRED;
}

using Plan = Refusal (*)(Overworld& world, FieldMovePlan& plan, int species);

/// In the order of FieldMove.
struct Row {
    std::string_view name;
    Plan first_generation, second_generation;
};
// row_of() uses the enum's value as the index, so the rows must keep the order of FieldMove:
// WATERFALL is 4 and has to find the fifth row.
constexpr Row MOVES[] = {
    {"cut", plan_gen1_cut, plan_cut},
    {"surf", plan_gen1_surf, plan_surf},
    {"whirlpool", plan_whirlpool, plan_whirlpool},
    {"strength", plan_strength, plan_strength},
    {"waterfall", plan_waterfall, plan_waterfall},
    {"flash", plan_flash, plan_flash},
    {"headbutt", plan_headbutt, plan_headbutt},
    {"rock_smash", plan_rock_smash, plan_rock_smash},
};
// Catches a missing or surplus row, but not two rows that have changed places.
static_assert(std::size(MOVES) == FIELD_MOVE_COUNT);

const Row& row_of(FieldMove move) {
    return MOVES[static_cast<int>(move)];
}

} // namespace

std::string_view name_of(FieldMove move) {
    return row_of(move).name;
}

FieldMoveRequest request_field_move(Overworld& world, FieldMove move, int species) {
    const Row& row = row_of(move);
    // A reference into the world, so that the assignment further down fills the slot itself.
    std::optional<FieldMovePlan>& pending = pending_field_move(world, move);
    // A waiting plan isn't overwritten: a second request for surf gets "surf_in_progress" and the
    // first plan stays.
    if (pending) {
        return {Result::failure(std::string(row.name) + "_in_progress"), move, {}};
    }
    FieldMovePlan plan;
    plan.cell = facing_cell(world);
    plan.block_cell = block_of(plan.cell);
    const Plan make_plan =
        world.data.generation() == RomRegistry::GEN1 ? row.first_generation : row.second_generation;
    // The refused plan is returned as far as it was filled in, but not stored, so there is nothing
    // to complete.
    if (const Refusal refusal = make_plan(world, plan, species)) {
        return {Result::failure(refusal), move, plan};
    }
    pending = plan;
    return {Result::success(), move, plan};
}

// Requests fill this slot and completions empty it, both through the reference.
std::optional<FieldMovePlan>& pending_field_move(Overworld& world, FieldMove move) {
    return world.field_moves[static_cast<int>(move)];
}

int glyvane_wall_event(const Overworld& world, int event) {
    struct Chamber {
        int event;
        MapId map;
    };
    constexpr Chamber CHAMBERS[] = {
        {EVENT_WALL_OPENED_IN_DOMELISK_CHAMBER, {3, 24}},
        {EVENT_WALL_OPENED_IN_PTERASK_CHAMBER, {3, 26}},
    };
    // Event and map have to match in the same row: 807 on map {3, 24} returns 807, while 809 there
    // returns -1. Without chambers in the ruins the answer is -1 everywhere.
    const bool here =
        world.field.ruins_have_chambers &&
        std::any_of(std::begin(CHAMBERS), std::end(CHAMBERS), [&](const Chamber& chamber) {
            return chamber.event == event && chamber.map == world.map->id();
        });
    return here ? event : -1;
}

} // namespace tavrel
