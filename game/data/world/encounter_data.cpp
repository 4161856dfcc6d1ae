#include "game/data/world/encounter_data.h"

#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/reading.h"
#include "game/gen1/layout/field/wild.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

std::string_view table_of(std::string_view method) {
    return method == "surf" ? "water" : method;
}

std::string_view asleep_list(int time_of_day) {
    return time_of_day < 1 ? "morn" : time_of_day == 1 ? "day" : "nite";
}

} // namespace

const Value& EncounterData::entry(std::string_view method, int group, int number) const {
    return value_of(record_of(tables().record(Section::ENCOUNTERS), table_of(method)),
                    format_text("%d:%d", group, number));
}

SharedRecord EncounterData::world_encounter(std::string_view method, int group, int number,
                                            int variant) const {
    const Value& stored = entry(method, group, number);
    if (data_.generation() == RomRegistry::GEN3) {
        return tables().share(Section::ENCOUNTERS, record_at(as_list(stored), variant));
    }
    if (variant != 0) {
        return no_row();
    }
    return tables().overlaid(ContentKind::ENCOUNTER,
                             Gen2ContentOverlay::encounter_number(method, group, number),
                             tables().share(Section::ENCOUNTERS, as_record(stored)));
}

int EncounterData::world_encounter_variant_count(std::string_view method, int group,
                                                 int number) const {
    const Value& stored = entry(method, group, number);
    return data_.generation() == RomRegistry::GEN3 ? static_cast<int>(as_list(stored).size())
                                                   : stored.is_object();
}

int EncounterData::world_encounter_count(std::string_view method) const {
    return static_cast<int>(
        record_of(tables().record(Section::ENCOUNTERS), table_of(method)).size());
}

std::vector<SharedRecord> EncounterData::world_encounter_region_rows(
    std::string_view method, std::string_view region) const {
    std::vector<SharedRecord> rows;
    for (const auto& [key, stored] :
         record_of(tables().record(Section::ENCOUNTERS), table_of(method))) {
        const Record& row = as_record(stored);
        if (!has(row, "region") || text_of(row, "region") != region) {
            continue;
        }
        const std::vector<std::string> place = split_text(key, ':');
        const int group = static_cast<int>(number_of_text(place[0]));
        const int number = place.size() > 1 ? static_cast<int>(number_of_text(place[1])) : -1;
        rows.push_back(tables().overlaid(
            ContentKind::ENCOUNTER, Gen2ContentOverlay::encounter_number(method, group, number),
            tables().share(Section::ENCOUNTERS, row)));
    }
    return rows;
}

int EncounterData::world_fishing_group_count() const {
    return static_cast<int>(
        list_of(record_of(tables().record(Section::ENCOUNTERS), "fishing"), "groups").size());
}

SharedRecord EncounterData::world_fishing_group(int group) const {
    if (group < 1) {
        return no_row();
    }
    if (group == GEN1_OLD_ROD_GROUP || group == GEN1_GOOD_ROD_GROUP) {
        if (data_.generation() != RomRegistry::GEN1) {
            return no_row();
        }
        List slots;
        for (const auto& slot :
             Gen1Layout::rod_slots(group == GEN1_OLD_ROD_GROUP ? "old_rod" : "good_rod")) {
            slots.push_back(Record{{"level", slot.level}, {"species", slot.dex}});
        }
        return tables().overlaid(
            ContentKind::FISHING, group,
            std::make_shared<const Record>(Record{{"slots", std::move(slots)}}));
    }
    const List& groups =
        list_of(record_of(tables().record(Section::ENCOUNTERS), "fishing"), "groups");
    return tables().overlaid(
        ContentKind::FISHING, group,
        tables().share(Section::ENCOUNTERS, record_at(groups, std::int64_t{group} - 1)));
}

int EncounterData::world_fishing_map(int map) const {
    const Record& fishing = record_of(tables().record(Section::ENCOUNTERS), "fishing");
    return small_int_of(record_of(fishing, "maps"), std::to_string(map));
}

std::vector<SharedRecord> EncounterData::rows(ContentKind kind, const List& list) const {
    std::vector<SharedRecord> rows;
    rows.reserve(list.size());
    for (const Value& entry : list) {
        rows.push_back(tables().overlaid(kind, static_cast<std::int64_t>(rows.size()),
                                         tables().share(Section::ENCOUNTERS, as_record(entry))));
    }
    return rows;
}

std::vector<SharedRecord> EncounterData::world_fishing_time_groups() const {
    return rows(ContentKind::FISHING_TIME,
                list_of(record_of(tables().record(Section::ENCOUNTERS), "fishing"), "time_groups"));
}

const List& EncounterData::world_roaming_maps() const {
    return list_of(record_of(tables().record(Section::ENCOUNTERS), "roaming"), "maps");
}

std::vector<SharedRecord> EncounterData::world_roaming_mons() const {
    return rows(ContentKind::ROAMING,
                list_of(record_of(tables().record(Section::ENCOUNTERS), "roaming"), "mons"));
}

int EncounterData::treemon_set_for_map(int group, int number, bool rock) const {
    const Record& treemons = record_of(tables().record(Section::ENCOUNTERS), "treemons");
    for (const Value& entry : list_of(treemons, rock ? "rock_maps" : "tree_maps")) {
        const Record& row = as_record(entry);
        if (int_of(row, "map_group", -1) == group && int_of(row, "map_number", -1) == number) {
            return small_int_of(row, "set");
        }
    }
    return 0;
}

int EncounterData::treemon_set_count() const {
    return static_cast<int>(
        list_of(record_of(tables().record(Section::ENCOUNTERS), "treemons"), "sets").size());
}

SharedRecord EncounterData::treemon_set(int index) const {
    const List& sets = list_of(record_of(tables().record(Section::ENCOUNTERS), "treemons"), "sets");
    return tables().overlaid(ContentKind::TREEMON, index,
                             tables().share(Section::ENCOUNTERS, record_at(sets, index)));
}

std::vector<int> EncounterData::asleep_treemons(int time_of_day) const {
    const Record& treemons = record_of(tables().record(Section::ENCOUNTERS), "treemons");
    return numbers_of(record_of(treemons, "asleep"), asleep_list(time_of_day));
}

std::vector<SharedRecord> EncounterData::bug_contest_mons() const {
    return rows(ContentKind::BUG_CONTEST,
                list_of(record_of(tables().record(Section::ENCOUNTERS), "bug_contest"), "mons"));
}

const List& EncounterData::bug_contestants() const {
    return list_of(record_of(tables().record(Section::ENCOUNTERS), "bug_contest"), "contestants");
}

} // namespace tavrel
