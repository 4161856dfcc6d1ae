/*
 * Checks a ChangeSet and writes it into WorldValues, and also turns one into a Record. Two tables
 * of rows, one for maps of numbers and one for single numbers, drive both tasks, so one new row is
 * checked, merged and stored alike. merge_changes() writes while it checks and stops at the first
 * refusal, with no way back, so it needs values that can be thrown away. Later steps build on
 * earlier ones: orders need the new quantities, flag bits need the new bytes, and a fishing swarm
 * must come after a swarm.
 */
#include "game/world/state/change_set.h"

#include "game/core/bytes.h"
#include "game/core/stored_form.h"
#include "game/gen2/layout/world/services.h"
#include "game/world/state/engine_flags.h"

namespace tavrel {

namespace {

// As an upper limit this lets every int pass, since none is greater.
constexpr int UNBOUNDED = std::numeric_limits<int>::max();
constexpr int FRUIT_TREES = Gen2Layout::FRUIT_TREE_COUNT;

/// One table of changes: which numbers and values it may hold, and the names of its refusals.
struct TableRow {
    std::string_view key;
    int lowest, highest; ///< numbers
    int most_value;
    const char* bad_entry;
    // Compared after merging, so a set that empties one place and fills another still fits a full
    // table.
    int capacity = UNBOUNDED; ///< of the values once they are changed
    const char* over_capacity = "";

    bool (*fits)(const ChangeSet&, const TableRow&);
    int (*merge)(const ChangeSet&, WorldValues&); ///< how many entries there are now
    Value (*stored)(const ChangeSet&);            ///< null for no changes
};

// The two members are template arguments, so the lambdas capture nothing and become plain function
// pointers. That keeps one row type for maps of int and of bool, and lets the table be constexpr.
template <auto CHANGES, auto FIELD>
constexpr TableRow table(TableRow row) {
    row.fits = [](const ChangeSet& changes, const TableRow& limits) {
        return std::ranges::all_of(changes.*CHANGES, [&](const auto& entry) {
            // A bool becomes 0 or 1 here, so that flags and quantities share one comparison.
            const int value = entry.value;
            return entry.number >= limits.lowest && entry.number <= limits.highest && value >= 0 &&
                   value <= limits.most_value;
        });
    };
    // Overwrites entry by entry and checks nothing, so fits() has to be asked first.
    row.merge = [](const ChangeSet& changes, WorldValues& values) {
        for (const auto& entry : changes.*CHANGES) {
            (values.*FIELD).set(entry.number, entry.value);
        }
        return (values.*FIELD).size();
    };
    // No entries give a null Value rather than an empty Record, which is how to_record() knows to
    // leave the key out.
    row.stored = [](const ChangeSet& changes) {
        Record numbers;
        for (const auto& entry : changes.*CHANGES) {
            numbers.emplace(std::to_string(entry.number), entry.value);
        }
        return numbers.empty() ? Value() : Value(std::move(numbers));
    };
    return row;
}

using C = ChangeSet;
using V = WorldValues;

// Rows are merged in this order, and the first that fails names the refusal. Script memory takes
// addresses from 1 and values up to 255, so a value of 256 is refused with invalid_script_memory;
// fruit tree 0 is refused too, because trees count from 1.
constexpr TableRow TABLES[] = {
    table<&C::items, &V::items>({"items", 1, UNBOUNDED, UNBOUNDED, "invalid_item_quantity"}),
    table<&C::pc_items, &V::pc_items>({"pc_items", 1, UNBOUNDED, UNBOUNDED,
                                       "invalid_pc_item_quantity", V::PC_ITEM_CAPACITY,
                                       "pc_item_capacity"}),
    table<&C::engine_flags, &V::engine_flags>(
        {"engine_flags", 0, UNBOUNDED, 1, "invalid_engine_flag"}),
    table<&C::money, &V::money>({"money", 0, UNBOUNDED, UNBOUNDED, "invalid_money_balance"}),
    table<&C::phone_contacts, &V::phone_contacts>(
        {"phone_contacts", 0, UNBOUNDED, 1, "invalid_phone_contact", V::PHONE_CONTACT_CAPACITY,
         "phone_contact_capacity"}),
    table<&C::fruit_trees, &V::picked_fruit_trees>(
        {"fruit_trees", 1, FRUIT_TREES, 1, "invalid_fruit_trees"}),
    table<&C::npc_trades, &V::npc_trades>({"npc_trades", 0, UNBOUNDED, 1, "invalid_npc_trade"}),
    table<&C::seen_species, &V::seen_species>(
        {"seen_species", 1, UNBOUNDED, 1, "invalid_seen_species"}),
    table<&C::caught_species, &V::caught_species>(
        {"caught_species", 1, UNBOUNDED, 1, "invalid_caught_species"}),
    table<&C::script_memory, &V::script_memory>({"script_memory", 1, UNBOUNDED, 255,
                                                 "invalid_script_memory", V::SCRIPT_MEMORY_CAPACITY,
                                                 "script_memory_capacity"}),
};

/// One number: it must lie from 0 to the highest that its field can hold.
struct NumberRow {
    std::string_view key;
    const char* refusal;
    std::optional<int> ChangeSet::*change;
    int highest;
    void (*store)(WorldValues&, int);
};

// The limit is the HIGH of the field's own type, so changing the range of a field in WorldValues
// changes the check with it.
template <auto FIELD>
constexpr NumberRow number(std::string_view key, const char* refusal,
                           std::optional<int> ChangeSet::*change) {
    using Field = std::remove_reference_t<decltype(std::declval<WorldValues>().*FIELD)>;
    return {key, refusal, change, Field::HIGH,
            [](WorldValues& values, int value) { values.*FIELD = value; }};
}

constexpr NumberRow NUMBERS[] = {
    number<&V::beat_tarsel>("beat_tarsel", "invalid_beat_tarsel", &C::beat_tarsel),
    number<&V::starter_species>("starter_species", "invalid_starter_species", &C::starter_species),
    number<&V::bc_ball_stage>("bc_ball_stage", "invalid_bc_ball_stage", &C::bc_ball_stage),
    number<&V::bc_ball_wait>("bc_ball_wait", "invalid_bc_ball_wait", &C::bc_ball_wait),
    number<&V::coins>("coins", "invalid_coins", &C::coins),
    number<&V::phone_receive_cycle>("phone_receive_cycle", "invalid_phone_receive_cycle",
                                    &C::phone_receive_cycle),
    number<&V::phone_receive_minutes>("phone_receive_minutes", "invalid_phone_receive_minutes",
                                      &C::phone_receive_minutes),
    number<&V::pending_special_phone_call>(
        "pending_special_phone_call", "invalid_special_phone_call", &C::pending_special_phone_call),
    number<&V::repel_steps>("repel_steps", "invalid_repel_steps", &C::repel_steps),
    number<&V::registered_item>("registered_item", "invalid_registered_item", &C::registered_item),
    number<&V::pruvin_nutrelle_quantity>("pruvin_nutrelle_quantity",
                                         "invalid_pruvin_nutrelle_quantity",
                                         &C::pruvin_nutrelle_quantity),
    number<&V::miravo_card_balance>("miravo_card_balance", "invalid_miravo_card_balance",
                                    &C::miravo_card_balance),
    number<&V::mom_savings_flags>("mom_savings_flags", "invalid_mom_savings_flags",
                                  &C::mom_savings_flags),
    number<&V::jarrik_break_timer>("jarrik_break_timer", "invalid_jarrik_break_timer",
                                   &C::jarrik_break_timer),
    number<&V::lucky_number_days_left>("lucky_number_days_left", "invalid_lucky_number_timer",
                                       &C::lucky_number_days_left),
    number<&V::lucky_id_number>("lucky_id_number", "invalid_lucky_id_number", &C::lucky_id_number),
    number<&V::lucky_number_day>("lucky_number_day", "invalid_lucky_number_day",
                                 &C::lucky_number_day),
};

// An inactive swarm may carry any map, since an empty MapId is stored in its place. The kind must
// be valid even then, because it is the index into swarm_maps.
Result merge_swarm(WorldValues& values, const SwarmChange& swarm) {
    if (swarm.active && (swarm.map.group < 0 || swarm.map.number < 0)) {
        return Result::failure("invalid_swarm_map");
    }
    if (swarm.kind != SWARM_DRILBUN && swarm.kind != SWARM_WHIZZET) {
        return Result::failure("invalid_swarm_kind");
    }
    values.swarm_maps[swarm.kind] = swarm.active ? swarm.map : MapId{};
    // Any accepted swarm change ends the fishing swarm. One that the same set asks for survives,
    // as merge_changes() writes it afterwards.
    values.fishing_swarm_species = 0;
    return {};
}

/// The flags that are bits of bytes go there instead.
void move_byte_flags(WorldValues& values, const ChangeSet& changes) {
    for (const auto& [number, active] : changes.engine_flags) {
        if (const ByteFlag* flag = byte_flag_of(number)) {
            flag->write(values, active);
            // The table merge has already put the flag among the others; clearing it there leaves
            // the byte as the one place that holds it.
            values.engine_flags.set(number, false);
        }
    }
}

} // namespace

Record SwarmChange::to_record() const {
    return {
        {"active", active}, {"kind", kind}, {"map_group", map.group}, {"map_number", map.number}};
}

Record ChangeSet::to_record() const {
    Record flags;
    for (const auto& [number, active] : event_flags) {
        flags.emplace(std::to_string(number), active);
    }
    Record runtime;
    for (const TableRow& row : TABLES) {
        if (Value numbers = row.stored(*this); !numbers.is_null()) {
            runtime.emplace(row.key, std::move(numbers));
        }
    }
    // Tests whether the optional is set, not its value, so a change to 0 is stored as well.
    const auto add = [&](std::string_view key, const auto& change) {
        if (change) {
            runtime.emplace(key, to_stored(*change));
        }
    };
    add("item_order", item_order);
    add("pc_item_order", pc_item_order);
    for (const NumberRow& row : NUMBERS) {
        add(row.key, this->*row.change);
    }
    add("just_battled", just_battled);
    if (swarm) {
        runtime.emplace("swarm", swarm->to_record());
    }
    add("fishing_swarm_species", fishing_swarm_species);
    add("best_flundrel", best_flundrel);
    return {{"flags", std::move(flags)},
            {"scenes", scenes.to_record()},
            {"runtime", std::move(runtime)}};
}

Result merge_changes(WorldValues& values, const ChangeSet& changes, const StateHabits& habits) {
    for (const auto& [number, active] : changes.event_flags) {
        if (number < 0) {
            return Result::failure("invalid_event_flag");
        }
        values.event_flags.set(number, active);
    }
    for (const auto& [map, scene] : changes.scenes) {
        if (scene < 0) {
            return Result::failure("invalid_scene");
        }
        values.map_scenes.set(map, scene);
    }
    for (const TableRow& row : TABLES) {
        if (!row.fits(changes, row)) {
            return Result::failure(row.bad_entry);
        }
        if (row.merge(changes, values) > row.capacity) {
            return Result::failure(row.over_capacity);
        }
    }
    // Runs after the tables, so a caught species ends up seen even if the same set marks it
    // unseen. A change to not caught leaves the seen mark alone.
    for (const auto& [species, caught] : changes.caught_species) {
        if (caught) {
            values.seen_species.set(species);
        }
    }
    // The order is applied to the new quantities, so it has to account for items that this set
    // adds or takes away.
    if (changes.item_order && !values.items.reorder(*changes.item_order)) {
        return Result::failure("invalid_item_order");
    }
    if (changes.pc_item_order && !values.pc_items.reorder(*changes.pc_item_order)) {
        return Result::failure("invalid_pc_item_order");
    }
    for (const NumberRow& row : NUMBERS) {
        if (const auto& change = changes.*row.change) {
            // Numbers out of range are refused here, so store() can assign without a check.
            if (*change < 0 || *change > row.highest) {
                return Result::failure(row.refusal);
            }
            row.store(values, *change);
        }
    }
    values.just_battled = changes.just_battled.value_or(values.just_battled);
    // Comes after the single numbers because those may replace a whole byte. With
    // mom_savings_flags set to 0 and flag 9 turned on in one set, the byte is cleared first and
    // then gets MOM_ACTIVE; the other way round the flag would be lost.
    if (habits.engine_flags_share_bytes) {
        move_byte_flags(values, changes);
    }
    if (changes.swarm) {
        if (Result merged = merge_swarm(values, *changes.swarm); !merged) {
            return merged;
        }
    }
    if (const auto& fish = changes.fishing_swarm_species) {
        if (!WorldValues::is_fishing_swarm(*fish)) {
            return Result::failure("invalid_fishing_swarm_species");
        }
        values.fishing_swarm_species = *fish;
    }
    if (changes.best_flundrel) {
        values.best_flundrel = *changes.best_flundrel;
    }
    return {};
}

} // namespace tavrel
