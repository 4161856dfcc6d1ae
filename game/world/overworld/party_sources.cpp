/*
 * Finds out who can use a move outside battle, from the party summary and the items in the state.
 * A party member goes before an item, and the badge is a separate question that
 * field_move_source() does not ask; item_field_move_offers() combines both.
 */
#include "game/world/overworld/party_sources.h"

#include "game/core/mod_hooks.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/world/overworld/field/field_habits.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/overworld_mods.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/rules/field/field_moves.h"
#include "game/world/rules/pack/machines.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_state.h"

namespace tavrel {

void set_party_summary(Overworld& world, PartySummary summary) {
    // The companion comes first, since `starter` refers into the summary, which is moved away
    // below.
    if (world.companion) {
        const PartySummary::Companion& starter = summary.companion;
        world.companion->set_party(starter.alive, starter.surfing, starter.ailing, starter.asleep);
    }
    world.party = std::make_shared<const PartySummary>(std::move(summary));
}

int party_slot_with_move(const Overworld& world, int move) {
    return world.party ? world.party->slot_with_move(move) : -1;
}

int item_field_move_source(const Overworld& world, int move) {
    if (!Gen2WorldFieldMove::is_hm_field_move(move)) {
        return 0;
    }
    const bool machines = world.mods->of<OverworldMods>().allows_item_field_move(move);
    for (const auto& [item, count] : world.state->values().items) {
        // An item counts if it carries the move itself or, where mods allow it, if it is the
        // hidden machine that teaches it. The first match wins.
        if (world.data.items().item(item).field_move == move ||
            (machines && Gen2WorldTMHM::is_hm(world.data, item) &&
             Gen2WorldTMHM::move_for_item(world.data, item) == move)) {
            return item;
        }
    }
    return 0;
}

FieldMoveSource field_move_source(const Overworld& world, int move) {
    if (const int slot = party_slot_with_move(world, move); slot >= 0) {
        return {FieldMoveSource::PARTY, move, slot, 0};
    }
    // Item 0 stands for none and so fails the test.
    if (const int item = item_field_move_source(world, move)) {
        return {FieldMoveSource::ITEM, move, -1, item};
    }
    return {};
}

bool has_field_move_badge(const Overworld& world, int move) {
    const int badge = world.field.badge_for_move(move);
    // A negative badge means that the move needs none.
    return badge < 0 || world.state->is_engine_flag_active(badge_flag(badge, world.quenloe));
}

std::vector<FieldMoveOffer> item_field_move_offers(const Overworld& world) {
    std::vector<FieldMoveOffer> offers;
    for (const int move : Gen2WorldFieldMove::hm_field_moves()) {
        const FieldMoveSource source = field_move_source(world, move);
        // A move that a party member knows has the source PARTY and is thus left out.
        if (source.kind == FieldMoveSource::ITEM && has_field_move_badge(world, move)) {
            offers.push_back({move, source.item});
        }
    }
    return offers;
}

} // namespace tavrel
