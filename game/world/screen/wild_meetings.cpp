/*
 * Decides whether a step or a turn on the spot brings a wild creature, and tells when a repel has
 * worn off. Without a mod that shows creatures on the map, encounter_request draws the meeting;
 * with one, the creature on the player's cell is met and the draw is left to roamers. Both ways
 * end in meet_wild. The end of a repel is a flag in state.passing that stays set until it is told
 * or another repel is running.
 */
#include "game/world/screen/wild_meetings.h"

#include <algorithm>
#include <utility>

#include "game/core/mod_hooks.h"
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

// Any member's tag counts, fainted or not, wherever it stands in the party. Without a party there
// is none.
bool holds_cleanse_tag(const Overworld& world) {
    return world.party &&
           std::any_of(world.party->members.begin(), world.party->members.end(),
                       [&](const auto& member) {
                           return Gen2HeldItem::effect_of(world.data, member.held_item) ==
                                  Gen2HeldItem::CLEANSE_TAG;
                       });
}

bool meet_hidden(WorldStage& stage, bool roamers_only) {
    const auto met = encounter_request(
        stage.world, stage.encounter_random,
        {.lead_level = repel_level(stage.world), .cleanse_tag = holds_cleanse_tag(stage.world)});
    // With roamers_only the draw is still made in full, and any other creature that it brings is
    // thrown away.
    return met && (!roamers_only || met->source == EncounterSource::ROAMING) &&
           meet_wild(stage, *met);
}

/// Those that a mod shows on the map are met where they stand; only roamers hide still.
bool meet_shown(WorldStage& stage) {
    const Cell cell = stage.world.player.cell;
    const Record shown = stage.services.mods.meet_wild_creature(cell.x, cell.y);
    if (shown.empty()) {
        return !stage.world.gen1 && meet_hidden(stage, true);
    }
    // A cell whose terrain names no method counts as grass.
    EncounterRequest met{.method = terrain_at(stage.world, cell).value_or(EncounterMethod::GRASS),
                         .source = EncounterSource::MOD,
                         .species = small_int_of(shown, "species"),
                         .level = small_int_of(shown, "level"),
                         .dvs = small_int_of(shown, "dvs")};
    stamp_encounter(stage.world, met);
    return meet_wild(stage, met);
}

} // namespace

// The level of the member that leads, or -1 without one. If the first is fainted at level 12 and
// the second is awake at level 9, this gives 9, but 12 in the first generation, where fainting
// does not matter.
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

bool meet_wild_on_step(WorldStage& stage) {
    if (!stage.services.mods.shows_wild_creatures()) {
        return meet_hidden(stage, false);
    }
    // In the first generation this way never reaches encounter_request, so the repel's step is
    // counted here. That must come before the renewal is offered, or a repel that ends with this
    // step would be told late.
    count_gen1_repel_step(stage.world);
    return offer_repel_renewal(stage) || meet_shown(stage);
}

void meet_wild_on_turn(WorldStage& stage) {
    // Where creatures are shown on the map, a turn can bring only a roamer.
    if (objects_may_move(stage) && !script_busy(stage.world)) {
        meet_hidden(stage, stage.services.mods.shows_wild_creatures());
    }
}

// One step may ask this several times, as after_map_settled does; the flag makes sure that the
// text comes once.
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
