/*
 * Decides whether a step or a turn brings a wild creature, and tells the player when a repel has
 * run out. Without a mod that shows creatures, a random request is rolled. With one, the mod is
 * asked who stands on the player's cell, and the roll is left to roamers. On that second way the
 * repel comes first, and its notice takes the place of a meeting. The notice waits in
 * state.passing.repel_expired until nothing else is on the screen.
 */
#include "game/world/screen/battles/wild_meetings.h"

#include <algorithm>
#include <memory>
#include <string>
#include <utility>

#include "game/core/mod_hooks.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/growth/held_item.h"
#include "game/growth/item_roles.h"
#include "game/world/hosts/item_use.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/talks/script_talk.h"
#include "game/world/overworld/encounters/encounters.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/screen/battles/battle_door.h"
#include "game/world/screen/battles/fight_habits.h"
#include "game/world/screen/map/gates.h"
#include "game/world/screen/map/map_messages.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/player/player_menus.h"
#include "game/world/screen/world_mods.h"
#include "game/world/screen/world_stage.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/state_habits.h"

namespace tavrel {
namespace {

bool holds_cleanse_tag(const Overworld& world) {
    // One holder anywhere in the party is enough, even a fainted one; without a party nobody holds
    // it.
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
    // With roamers_only, an ordinary creature that the roll brings up is dropped and nothing is
    // met.
    return met && (!roamers_only || met->source == EncounterSource::ROAMING) &&
           meet_wild(stage, *met);
}

/// Those that a mod shows on the map are met where they stand; only roamers hide still.
bool meet_shown(WorldStage& stage) {
    const Cell cell = stage.world.player.cell;
    const Record shown = stage.services.mods.of<WorldMods>().meet_wild_creature(cell.x, cell.y);
    if (shown.empty()) {
        return StateHabits::of(stage.data).creatures_roam && meet_hidden(stage, true);
    }
    // A creature may be shown on a cell without encounter terrain; it is then met as if in grass.
    EncounterRequest met{.method = terrain_at(stage.world, cell).value_or(EncounterMethod::GRASS),
                         .source = EncounterSource::MOD,
                         .species = small_int_of(shown, "species"),
                         .level = small_int_of(shown, "level"),
                         .dvs = small_int_of(shown, "dvs")};
    stamp_encounter(stage.world, met);
    return meet_wild(stage, met);
}

/// A mod may name a repel in the bag that goes on where one has ended; 0 for none.
int repel_of_mods(const WorldStage& stage) {
    // Both are keyed by the item number as text. Five pieces of item 20, if that is a repel of
    // amount 100, give inventory 20: 5 and repels 20: 100. Without a repel in the bag the mod is
    // not asked at all.
    Record inventory, repels;
    for (const auto& [item, count] : stage.world.state->values().items) {
        const std::string key = std::to_string(item);
        inventory[key] = count;
        if (const ItemRole& role = item_role(stage.data, item);
            role.kind == ItemRole::Kind::REPEL) {
            repels[key] = role.amount;
        }
    }
    return repels.empty() ? 0
                          : stage.services.mods.of<WorldMods>().repel_renewal_item(
                                {{"inventory", inventory}, {"repels", repels}});
}

void ask_for_another_repel(WorldStage& stage, int item) {
    const std::string& name = stage.data.items().item(item).name;
    // Shared by the two callbacks, which run after this function has returned. It starts as no, so
    // a talk that closes without an answer uses nothing up.
    const auto agreed = std::make_shared<bool>(false);
    auto opened = open_talk(menu_world(stage));
    // Taken before opened is moved away, because the question is put into the menu only after the
    // service has it.
    MenuScreen& menu = *opened;
    open_service(stage, std::move(opened), [&stage, agreed, item] {
        if (*agreed) {
            // A repel that can't be used leaves only a note; the party is refreshed either way.
            if (const ItemUse used = use_item(host_of(stage), item); !used) {
                stage.note("No other repel: " + used.reason + " " + used.detail);
            }
            refresh_party(stage);
        }
    });
    menu.open<MenuQuestion>("REPEL wore off!\nUse a " + (name.empty() ? "REPEL" : name) + "?",
                            [&menu, agreed](bool yes) {
                                *agreed = yes;
                                // The answer must be stored before the talk ends, since the
                                // closing callback reads it.
                                menu.leave();
                            });
}

} // namespace

int repel_level(const Overworld& world) {
    if (!world.party) {
        // No creature's level is below -1, so a repel keeps none off. The same goes for a party in
        // which nobody counts.
        return -1;
    }
    const auto& members = world.party->members;
    const bool any = FightHabits::of(world.data).fainted_lead_repels;
    // With a fainted lead of level 30 and a healthy second of level 12, the first generation takes
    // 30 and the second 12.
    const auto lead = std::find_if(members.begin(), members.end(),
                                   [any](const auto& member) { return any || !member.fainted; });
    return lead == members.end() ? -1 : lead->level;
}

bool meet_wild_on_step(WorldStage& stage) {
    if (!stage.services.mods.of<WorldMods>().shows_wild_creatures()) {
        return meet_hidden(stage, false);
    }
    // The step is counted before the check for renewal, so that the check sees the repel as it is
    // after this step.
    count_gen1_repel_step(stage.world);
    return offer_repel_renewal(stage) || meet_shown(stage);
}

void meet_wild_on_turn(WorldStage& stage) {
    // Turning brings nobody while the map stands still or a script runs. If a mod shows the
    // creatures, only roamers can come of it.
    if (objects_may_move(stage) && !script_busy(stage.world)) {
        meet_hidden(stage, stage.services.mods.of<WorldMods>().shows_wild_creatures());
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
    // The mark stays set on this way out, so a later call tries again.
    if (overlay_open(stage) || stage.message.shown) {
        return false; // told later
    }
    // Cleared before either notice opens, which is what makes it appear only once.
    state.passing.repel_expired = false;
    // The offer needs both an item named by the mod and a save; otherwise the plain text is shown.
    if (const int item = repel_of_mods(stage); item > 0 && stage.save()) {
        ask_for_another_repel(stage, item);
    } else {
        show_map_texts(stage, {"REPEL's effect\nwore off."});
    }
    return true;
}

} // namespace tavrel
