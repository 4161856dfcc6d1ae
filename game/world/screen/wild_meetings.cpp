#include "game/world/screen/wild_meetings.h"

#include <algorithm>

#include "game/growth/held_item.h"
#include "game/world/overworld/dispatch.h"
#include "game/world/overworld/encounters.h"
#include "game/world/party_summary.h"
#include "game/world/screen/battle_door.h"
#include "game/world/screen/gates.h"
#include "game/world/screen/map_messages.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {
namespace {

/// The level below which a repel keeps creatures off. The first generation counts the first member
/// even if it has fainted.
int repel_level(const Overworld& world) {
    if (!world.party) {
        return -1;
    }
    const auto& members = world.party->members;
    const auto lead = std::find_if(members.begin(), members.end(), [&](const auto& member) {
        return world.gen1 || !member.fainted;
    });
    return lead == members.end() ? -1 : lead->level;
}

bool holds_cleanse_tag(const Overworld& world) {
    return world.party &&
           std::any_of(world.party->members.begin(), world.party->members.end(),
                       [&](const auto& member) {
                           return Gen2HeldItem::effect_of(world.data, member.held_item) ==
                                  Gen2HeldItem::CLEANSE_TAG;
                       });
}

} // namespace

bool meet_wild_on_step(WorldStage& stage) {
    const auto met = encounter_request(
        stage.world, stage.encounter_random,
        {.lead_level = repel_level(stage.world), .cleanse_tag = holds_cleanse_tag(stage.world)});
    return met && meet_wild(stage, *met);
}

void meet_wild_on_turn(WorldStage& stage) {
    if (objects_may_move(stage) && !script_busy(stage.world)) {
        meet_wild_on_step(stage);
    }
}

bool offer_repel_renewal(WorldStage& stage) {
    Gen2WorldState& state = *stage.world.state;
    if (!state.passing.repel_expired) {
        return false;
    }
    if (state.values().repel_steps > 0) {
        state.passing.repel_expired = false; // another one was used since
        return false;
    }
    if (overlay_open(stage) || stage.message.shown) {
        return false; // told later
    }
    state.passing.repel_expired = false;
    show_map_texts(stage, {"REPEL's effect\nwore off."});
    return true;
}

} // namespace tavrel
