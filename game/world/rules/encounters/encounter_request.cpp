#include "game/world/rules/encounters/encounter_request.h"

namespace tavrel {

std::string_view name_of(EncounterMethod method) {
    constexpr std::string_view NAMES[] = {"grass",     "surf",     "old_rod",   "good_rod",
                                          "super_rod", "headbutt", "rock_smash"};
    return NAMES[static_cast<int>(method)];
}

std::string_view name_of(EncounterSource source) {
    constexpr std::string_view NAMES[] = {"normal",      "swarm", "roaming", "fishing",
                                          "bug_contest", "tree",  "rock",    "mod"};
    return NAMES[static_cast<int>(source)];
}

Record EncounterRequest::battle_values() const {
    Record values{{"kind", "wild"}, {"mirelk", species}, {"level", level}};
    const std::pair<std::string_view, const std::optional<int>*> some[] = {
        {"battle_type", &battle_type}, {"hp", &hp}, {"dvs", &dvs}, {"status", &status}};
    for (const auto& [key, value] : some) {
        if (*value) {
            values[key] = **value;
        }
    }
    if (!mod_tag.empty()) {
        values["mod_tag"] = mod_tag;
    }
    values["asleep"] = asleep;
    values["map_group"] = map.group;
    values["map_number"] = map.number;
    values["player_id"] = player_id;
    return values;
}

Record EncounterRequest::to_record() const {
    Record record{
        {"kind", "wild_encounter_requested"},
        {"method", name_of(method)},
        {"source", name_of(source)},
        {"slot", slot},
        {"mirelk", species},
        {"level", level},
        {"rate", rate},
        {"encounter_roll", encounter_roll},
        {"forced", forced},
        {"map", List{map.group, map.number}},
        {"cell", List{cell.x, cell.y}},
        {"movement", name_of(movement)},
        {"fish_group", fish_group},
    };
    if (is_rod(method)) {
        record["slot_roll"] = slot_roll;
        record["time_group"] = time_group;
        record["selected_fish_group"] = selected_fish_group;
        record["facing"] = facing;
    } else if (source == EncounterSource::TREE) {
        record["slot_roll"] = slot_roll;
        record["treemon_set"] = tree_set;
        record["score"] = tree_score;
        record["asleep"] = asleep;
    } else {
        record["level_roll"] = level_roll;
        record["roaming_roll"] = roaming_roll;
        record["roaming_index"] = roaming_index;
    }
    if (is_rod(method) || source == EncounterSource::TREE) {
        record["facing_cell"] = List{facing_cell.x, facing_cell.y};
    }
    record["values"] = battle_values();
    return record;
}

} // namespace tavrel
