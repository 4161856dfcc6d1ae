#pragma once

#include "game/core/signal.h"
#include "game/world/state/change_set.h"
#include "game/world/state/link_session.h"
#include "game/world/state/mystery_gift.h"
#include "game/world/state/world_values.h"

namespace tavrel {

/// Belongs to one object: a copy of the object begins without listeners, and an object that is
/// assigned to keeps its own.
class OwnSignal : public Signal<> {
public:
    OwnSignal() = default;
    OwnSignal(const OwnSignal&) : OwnSignal() {}
    OwnSignal& operator=(const OwnSignal&) { return *this; }
};

/// The memory of one world, and the one voice that tells when it changes.
///
/// Anyone may read values(). What changes them goes through the operations here or in the headers
/// beside this one (steps.h, roamers.h, creature_records.h, field_settings.h, progress.h); each
/// raises `changed` once if anything is different, when everything has its new value. Scripts and
/// hosts collect their changes and commit them together.
///
/// Copies are cheap and independent.
class Gen2WorldState {
public:
    Gen2WorldState() = default;
    explicit Gen2WorldState(WorldValues values) : values_(std::move(values)) {}

    OwnSignal changed;

    const WorldValues& values() const { return values_; }

    /// Sets one value: `state.set(&WorldValues::used_flash, true)`. It is brought into its own
    /// bounds. Whether that changed it.
    template <typename Field, typename Value>
    bool set(Field WorldValues::*field, const Value& value) {
        return change([&](WorldValues& values) {
            const Field before = values.*field;
            values.*field = value;
            return !(before == values.*field);
        });
    }

    /// Lets a function work on the values; its answer says whether it changed any.
    template <typename Change>
    bool change(Change&& work) {
        const bool different = work(values_);
        if (different) {
            changed();
        }
        return different;
    }

    struct Commit : Result {
        bool changed = false; ///< whether anything is different now
    };

    /// All of the changes or, with a reason, none.
    Commit apply_changes(const ChangeSet& changes);

    /// Goes back to an earlier copy, in place. Listeners, the link and the live gift section stay,
    /// and hear of it even if nothing differs.
    void restore(const Gen2WorldState& earlier);

    // Flags. Negative numbers stand for no flag: never active, never set.

    bool is_event_flag_active(int flag) const { return values_.event_flags.contains(flag); }
    void set_event_flag(int flag, bool active = true);
    void clear_event_flag(int flag) { set_event_flag(flag, false); }

    bool is_engine_flag_active(int flag) const;
    void set_engine_flag(int flag, bool active = true);
    void clear_engine_flag(int flag) { set_engine_flag(flag, false); }

    int map_scene(MapId map) const { return values_.map_scenes.of(map); }

    // Belongings, which only a commit changes.

    int item_quantity(int item) const { return values_.items.of(item); }
    int pc_item_quantity(int item) const { return values_.pc_items.of(item); }
    int money(int account = WorldValues::YOUR_MONEY) const { return values_.money.of(account); }
    int coins() const { return values_.coins; }
    bool has_phone_contact(int contact) const { return values_.phone_contacts.contains(contact); }
    int script_memory(int address) const { return values_.script_memory.of(address); }
    bool fruit_tree_picked(int tree) const { return values_.picked_fruit_trees.contains(tree); }
    bool npc_trade_done(int trade) const { return values_.npc_trades.contains(trade); }

    bool has_seen_species(int species) const { return values_.seen_species.contains(species); }
    bool has_caught_species(int species) const { return values_.caught_species.contains(species); }

    /// What the save keeps elsewhere or not at all. Nobody is told when these change.

    const StateHabits* habits = &StateHabits::of_edition({});
    Gen2MysteryGift mystery_gift;
    Gen2LinkSession link_session;
    Gen2LinkTransport link_transport;
    Gen2BattleTower& battle_tower() { return values_.battle_tower; }

    /// Signs from one part of the game to another, gone once they are read.
    struct Passing {
        bool repel_expired = false;   ///< and the player has not been told
        bool battle_box_full = false; ///< by the last catch
        int owed_step_happiness = 0, owed_egg_steps = 0, owed_day_care_steps = 0;
    } passing;

private:
    WorldValues values_;
};

} // namespace tavrel
