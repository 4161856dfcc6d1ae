#pragma once

#include <optional>
#include <vector>

#include "game/core/numbers.h"
#include "game/core/result.h"
#include "game/world/state/state_habits.h"
#include "game/world/state/world_values.h"

namespace tavrel {

struct SwarmChange {
    bool active = true;
    int kind = SWARM_DRILBUN;
    MapId map;

    Record to_record() const;
    bool operator==(const SwarmChange&) const = default;
};

/// What a script, a host or a screen wants to change in the world, all at once or not at all.
///
/// Every value is the new one, never a difference: a quantity of 0 takes the item away. Whoever
/// collects changes reads through the set first: `changes.coins.value_or(world.coins)`.
/// Gen2WorldState::apply_changes() commits it.
struct ChangeSet {
    NumberMap<bool> event_flags;
    MapScenes scenes;

    NumberMap<int> items, pc_items;
    NumberMap<int> money;         ///< by account
    NumberMap<int> script_memory; ///< bytes by address
    NumberMap<bool> engine_flags, phone_contacts, fruit_trees, npc_trades;
    NumberMap<bool> seen_species, caught_species; ///< a caught one is also seen

    std::optional<int> beat_tarsel, starter_species, bc_ball_stage, bc_ball_wait;
    std::optional<int> coins;
    std::optional<int> phone_receive_cycle, phone_receive_minutes, pending_special_phone_call;
    std::optional<int> repel_steps, registered_item;
    std::optional<int> pruvin_nutrelle_quantity, miravo_card_balance, mom_savings_flags;
    std::optional<int> jarrik_break_timer;
    std::optional<int> lucky_number_days_left, lucky_id_number, lucky_number_day;
    std::optional<bool> just_battled;

    std::optional<SwarmChange> swarm;
    std::optional<int> fishing_swarm_species; ///< 0 for none
    std::optional<BestFlundrel> best_flundrel;

    /// All items of the pack or the PC, in the order that they get.
    std::optional<std::vector<int>> item_order, pc_item_order;

    bool empty() const { return *this == ChangeSet{}; }

    /// "flags", "scenes" and "runtime", the last with what is set.
    Record to_record() const;
    bool operator==(const ChangeSet&) const = default;
};

/// Makes the changes, or refuses them all: then the reason says why and the values are spoilt.
Result merge_changes(WorldValues& values, const ChangeSet& changes, const StateHabits& habits);

} // namespace tavrel
