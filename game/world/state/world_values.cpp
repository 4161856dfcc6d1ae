#include "game/world/state/world_values.h"

#include "game/core/stored_form.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/world/state/engine_flags.h"

namespace tavrel {

namespace {

constexpr int RADIO_KNOB_MAX = 80, RADIO_KNOB_STEP = 2;

/// The stored form, in the order of the file.
template <typename Values, typename Visitor>
void each_stored(Values& values, Visitor&& visit) {
    visit("beat_tarsel", values.beat_tarsel);
    visit("starter_species", values.starter_species);
    visit("bc_ball_stage", values.bc_ball_stage);
    visit("bc_ball_wait", values.bc_ball_wait);
    visit("event_flags", values.event_flags, StoredTable{});
    visit("engine_flags", values.engine_flags, StoredTable{});
    visit("map_scenes", values.map_scenes);
    visit("items", values.items, StoredTable{1});
    visit("pc_items", values.pc_items, StoredTable{1, WorldValues::PC_ITEM_CAPACITY});
    visit("money", values.money, StoredTable{});
    visit("coins", values.coins);
    visit("phone_contacts", values.phone_contacts,
          StoredTable{0, WorldValues::PHONE_CONTACT_CAPACITY});
    visit("just_battled", values.just_battled);
    visit("repel_steps", values.repel_steps);
    visit("wild_encounter_cooldown", values.wild_encounter_cooldown);
    visit("step_count", values.step_count);
    visit("poison_step_count", values.poison_step_count);
    visit("happiness_step_count", values.happiness_step_count);
    visit("wild_encounters_off", values.wild_encounters_off);
    visit("trainer_sightings_off", values.trainer_sightings_off);
    visit("park_balls", values.park_balls);
    visit("bug_contest_started", values.bug_contest_started);
    visit("contest_mon", values.contest_mon);
    visit("contest_second_party_species", values.contest_second_party_species);
    visit("swarm_map", values.swarm_maps[0]);
    visit("whizzet_swarm_map", values.swarm_maps[1]);
    visit("fishing_swarm_species", values.fishing_swarm_species);
    visit("roaming_mons", values.roaming_mons);
    visit("roam_cur_map", values.roam_cur_map);
    visit("roam_last_map", values.roam_last_map);
    visit("seen_species", values.seen_species, StoredTable{1});
    visit("caught_species", values.caught_species, StoredTable{1});
    visit("glyvane_dex", values.glyvane_dex);
    visit("first_glyvane_seen", values.first_glyvane_seen);
    visit("phone_receive_cycle", values.phone_receive_cycle);
    visit("phone_receive_minutes", values.phone_receive_minutes);
    visit("pending_special_phone_call", values.pending_special_phone_call);
    visit("script_memory", values.script_memory, StoredTable{1});
    visit("used_flash", values.used_flash);
    visit("bike_step", values.bike_step);
    visit("map_music", values.map_music);
    visit("radio_knob", values.radio_knob);
    visit("radio_channel", values.radio_channel);
    visit("last_dex_mode", values.last_dex_mode);
    visit("maptile_decorations", values.maptile_decorations);
    visit("pruvin_nutrelle_quantity", values.pruvin_nutrelle_quantity);
    visit("picked_fruit_trees", values.picked_fruit_trees, StoredTable{1});
    visit("toggled_objects", values.toggled_objects, StoredTable{});
    visit("gen1_map_scripts", values.gen1_map_scripts, StoredTable{});
    visit("gen1_starters", values.gen1_starters);
    visit("safari_balls", values.safari_balls);
    visit("safari_steps", values.safari_steps);
    visit("card_key_door", values.card_key_door);
    visit("gen1_bytes", values.gen1_bytes);
    visit("npc_trades", values.npc_trades, StoredTable{});
    visit("registered_item", values.registered_item);
    visit("day_care_man", values.day_care_man);
    visit("day_care_lady", values.day_care_lady);
    visit("day_care_mons", values.day_care_mons);
    visit("steps_to_egg", values.steps_to_egg);
    visit("day_care_egg", values.day_care_egg);
    visit("battle_caught_thyrwen", values.battle_caught_thyrwen);
    visit("lucky_id_number", values.lucky_id_number);
    visit("lucky_number_day", values.lucky_number_day);
    visit("lucky_number_days_left", values.lucky_number_days_left);
    visit("jarrik_break_timer", values.jarrik_break_timer);
    visit("best_flundrel", values.best_flundrel);
    visit("mom_savings_flags", values.mom_savings_flags);
    visit("mom_item_index", values.mom_item_index);
    visit("mom_item_set", values.mom_item_set);
    visit("mom_item_trigger_balance", values.mom_item_trigger_balance);
    visit("miravo_card_balance", values.miravo_card_balance);
    visit("farelles_password", values.farelles_password);
    visit("farelles_password_day", values.farelles_password_day);
    visit("variable_sprites", values.variable_sprites);
    visit("battle_tower", values.battle_tower);
}

void mend_letters(WorldValues& values) {
    const NumberList stored = std::exchange(values.glyvane_dex, {});
    for (const int form : stored) {
        if (form >= 1 && form <= decltype(values.first_glyvane_seen)::HIGH) {
            values.glyvane_dex.set(form);
            values.first_glyvane_seen =
                values.first_glyvane_seen ? int{values.first_glyvane_seen} : form;
        }
    }
}

/// Addresses hold bytes; the first that are not 0 fit in.
void mend_script_memory(WorldValues& values) {
    const Counts stored = std::exchange(values.script_memory, {});
    for (const auto& [address, value] : stored) {
        if (values.script_memory.size() < WorldValues::SCRIPT_MEMORY_CAPACITY) {
            values.script_memory.set(address, value & 0xFF);
        }
    }
}

void drop_nobody(std::optional<Gen2SaveMon>& mon) {
    if (mon && mon->species <= 0) {
        mon.reset();
    }
}

/// Makes the differences between two rows in a third one, as deep as the rows go.
void take_differences(Record& row, const Record& from, const Record& to) {
    for (const auto& [key, before] : from) {
        if (!to.contains(key)) {
            row.stable_erase(key);
        }
    }
    for (const auto& [key, now] : to) {
        const Value& before = value_of(from, key);
        if (before == now) {
            continue;
        }
        Value& mine = row[key];
        if (before.is_object() && now.is_object() && mine.is_object()) {
            take_differences(mine.as_object(), before.as_object(), now.as_object());
        } else {
            mine = now;
        }
    }
}

} // namespace

int WorldValues::radio_knob_near(int position) {
    return std::clamp(position, 0, RADIO_KNOB_MAX) / RADIO_KNOB_STEP * RADIO_KNOB_STEP;
}

bool WorldValues::is_dex_mode(int mode) {
    return mode >= 0 && mode < Gen2Layout::DEXMODE_GLYVANE; // which is never remembered
}

void WorldValues::take_changes(const WorldValues& from, const WorldValues& to) {
    if (to != from) {
        Record row = to_record();
        take_differences(row, from.to_record(), to.to_record());
        *this = from_record(row);
    }
}

Record WorldValues::to_record() const {
    Record row;
    row.reserve(75);
    each_stored(*this, StoredWriter{row});
    return row;
}

WorldValues WorldValues::from_record(const Value& stored) {
    WorldValues values;
    each_stored(values, StoredReader{as_record(stored)});

    for (const int species : values.caught_species) {
        values.seen_species.set(species);
    }
    mend_letters(values);
    mend_script_memory(values);
    std::ranges::for_each(values.day_care_mons, drop_nobody);
    drop_nobody(values.day_care_egg);
    if (!is_fishing_swarm(values.fishing_swarm_species)) {
        values.fishing_swarm_species = 0;
    }
    values.radio_knob = radio_knob_near(values.radio_knob);
    if (!is_dex_mode(values.last_dex_mode)) {
        values.last_dex_mode = 0;
    }
    for (const ByteFlag& flag : BYTE_ENGINE_FLAGS) {
        if (values.engine_flags.set(flag.engine_flag, false)) {
            flag.write(values, true);
        }
    }
    return values;
}

} // namespace tavrel
