/*
 * Serves the ENCOUNTERS section as typed tables of wild, fishing, roaming, tree and contest
 * creatures. Rows found by number go through tables().overlaid under their content kind before
 * they are converted, while the lists of maps and contestants are read from the section directly.
 * The constructor gives each of its tables one function that finds a record and one that converts
 * it. Map lists and contestants are built at the first request and kept; roaming and contest
 * creatures are built anew on each call.
 */
#include "game/data/world/encounter_data.h"

#include <algorithm>
#include <charconv>

#include "game/core/text.h"
#include "game/data/cartridge_habits.h"
#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/reading.h"
#include "game/gen1/layout/field/wild.h"

namespace tavrel {

namespace {

constexpr int TIMES = 3;

/// By WildMethod, which is also how mods number them.
constexpr std::string_view TABLES[] = {"grass", "water", "swarm_grass", "swarm_water"};

constexpr std::string_view ASLEEP_LISTS[] = {"morn", "day", "nite"};

std::string key_of(MapId map) {
    return format_text("%d:%d", map.group, map.number);
}

// Reads back what key_of writes: "3:12" gives group 3 and number 12. from_chars leaves its target
// alone on failure, so a part that cannot be read keeps MapId's default. The test against end
// keeps ptr + 1 from pointing past the text.
MapId map_of_key(std::string_view key) {
    MapId map;
    const char* const end = key.data() + key.size();
    const auto colon = std::from_chars(key.data(), end, map.group);
    if (colon.ec == std::errc() && colon.ptr != end) {
        std::from_chars(colon.ptr + 1, end, map.number);
    }
    return map;
}

MapId map_of(const Record& row) {
    // -1 stands for a missing field, which therefore cannot pass for group or map 0.
    return {small_int_of(row, "map_group", -1), small_int_of(row, "map_number", -1)};
}

WildMon mon_of(const Record& row) {
    return {small_int_of(row, "level"), small_int_of(row, "species")};
}

std::vector<WildMon> mons_of(const List& rows) {
    std::vector<WildMon> mons;
    for (const Value& row : rows) {
        mons.push_back(mon_of(as_record(row)));
    }
    return mons;
}

std::vector<FishingSlot> fishing_slots(const List& rows) {
    std::vector<FishingSlot> slots;
    for (const Value& entry : rows) {
        const Record& row = as_record(entry);
        slots.push_back(
            {small_int_of(row, "threshold", -1), mon_of(row), small_int_of(row, "time_group", -1)});
    }
    return slots;
}

std::vector<TreeMon> tree_mons(const List& rows) {
    std::vector<TreeMon> mons;
    for (const Value& entry : rows) {
        mons.push_back({small_int_of(as_record(entry), "percent"), mon_of(as_record(entry))});
    }
    return mons;
}

WildTable wild_table_of(const Record& row, std::int64_t number, bool keep_hours) {
    WildTable table;
    // Undoes the packing of wild_table: 66309 is method 1, group 3, map 5.
    table.map = {static_cast<int>(number >> 8 & 0xFF), static_cast<int>(number & 0xFF)};
    table.region = text_of(row, "region");
    const List& slots = list_of(row, "slots");
    // One rate and one list serve all hours, as at_time reads the single entry for whatever time
    // is asked. Water has no times even where grass does.
    if (!keep_hours || TABLES[number >> 16].ends_with("water")) {
        table.rates = {small_int_of(row, "rate")};
        table.slots = {mons_of(slots)};
        return table;
    }
    table.rates = numbers_of(row, "rates");
    // Missing rates become 0 and extra ones are cut, so that rates and slots both have one entry
    // for each time.
    table.rates.resize(TIMES);
    for (int time = 0; time < TIMES; ++time) {
        table.slots.push_back(mons_of(as_list(value_at(slots, time))));
    }
    return table;
}

FishingGroup fishing_group_of(const Record& row, std::int64_t number) {
    FishingGroup group{static_cast<int>(number), small_int_of(row, "chance"), {}, {}};
    for (std::size_t rod = 0; rod < group.rods.size(); ++rod) {
        group.rods[rod] =
            fishing_slots(as_list(value_at(list_of(row, "rods"), static_cast<std::int64_t>(rod))));
    }
    group.slots = fishing_slots(list_of(row, "slots"));
    return group;
}

/// The entry for a time; later times read the last.
template <typename Row>
const Row& at_time(const std::vector<Row>& rows, int time_of_day) {
    // Static, because a reference to it is returned. For rates it is 0, for slots an empty list.
    static const Row NONE{};
    return rows.empty() ? NONE
                        : rows[std::clamp(time_of_day, 0, static_cast<int>(rows.size()) - 1)];
}

} // namespace

int WildTable::rate_at(int time_of_day) const {
    return at_time(rates, time_of_day);
}

const std::vector<WildMon>& WildTable::slots_at(int time_of_day) const {
    return at_time(slots, time_of_day);
}

bool WildTable::holds(int species) const {
    // Looks through the lists of all times, so a species that appears at one of them is enough.
    return std::ranges::any_of(slots, [species](const std::vector<WildMon>& mons) {
        return std::ranges::find(mons, species, &WildMon::species) != mons.end();
    });
}

// The lambdas capture this, so they are good only while the object lives at the same address.
EncounterData::EncounterData(const GameData& data)
    : GameTopic(data),
      wild_tables_(
          tables(), [this](std::int64_t number) { return wild_record(number); },
          [this](const Record& row, std::int64_t number) {
              return wild_table_of(row, number, habits().wild_creatures_keep_hours);
          }),
      fishing_groups_(
          tables(), [this](std::int64_t group) { return fishing_record(group); }, fishing_group_of),
      time_groups_(
          tables(),
          [this](std::int64_t index) {
              return list_record(ContentKind::FISHING_TIME,
                                 list_of(record_of(section(), "fishing"), "time_groups"), index);
          },
          [](const Record& row, std::int64_t) {
              return FishingTimeGroup{mon_of(record_of(row, "day")),
                                      mon_of(record_of(row, "night"))};
          }),
      treemon_sets_(
          tables(),
          [this](std::int64_t index) {
              return list_record(ContentKind::TREEMON,
                                 list_of(record_of(section(), "treemons"), "sets"), index);
          },
          [](const Record& row, std::int64_t index) {
              return TreemonSet{static_cast<int>(index), tree_mons(list_of(row, "common")),
                                tree_mons(list_of(row, "rare"))};
          }) {}

const Record& EncounterData::section() const {
    return tables().record(Section::ENCOUNTERS);
}

// The overlay is keyed by the place in the list, counted from 0, so reordering a list changes
// which row an overlay meets.
SharedRecord EncounterData::list_record(ContentKind kind, const List& list,
                                        std::int64_t index) const {
    return tables().overlaid(kind, index,
                             tables().share(Section::ENCOUNTERS, record_at(list, index)));
}

SharedRecord EncounterData::wild_record(std::int64_t number) const {
    // The part above the low 16 bits has to be a WildMethod, since it indexes TABLES.
    const auto method = static_cast<std::size_t>(number >> 16);
    const MapId map{static_cast<int>(number >> 8 & 0xFF), static_cast<int>(number & 0xFF)};
    const SharedRecord row = tables().share(
        Section::ENCOUNTERS, record_of(record_of(section(), TABLES[method]), key_of(map)));
    return tables().overlaid(ContentKind::ENCOUNTER, number, row);
}

const WildTable& EncounterData::wild_table(WildMethod method, MapId map) const {
    static const WildTable NONE;
    // A value above 255 would run into the next field of the packed number: group 0, map 256 would
    // read as group 1, map 0.
    const bool fits_a_byte =
        map.group >= 0 && map.group <= 0xFF && map.number >= 0 && map.number <= 0xFF;
    return fits_a_byte && !habits().maps_are_field_data
               ? wild_tables_[static_cast<std::int64_t>(method) << 16 | map.group << 8 | map.number]
               : NONE;
}

const std::vector<MapId>& EncounterData::wild_maps(WildMethod method) const {
    auto& maps = wild_maps_[static_cast<std::size_t>(method)];
    if (!maps) {
        maps.emplace();
        // Only the keys are needed for the list; the rows themselves are read by wild_record.
        for (const auto& [key, row] :
             record_of(section(), TABLES[static_cast<std::size_t>(method)])) {
            maps->push_back(map_of_key(key));
        }
    }
    return *maps;
}

SharedRecord EncounterData::fishing_record(std::int64_t group) const {
    // Groups count from 1, so group 1 is row 0 of the list and anything lower has no row. The
    // overlay below keeps the group's own number.
    if (group < 1) {
        return no_row();
    }
    if (group != GEN1_OLD_ROD_GROUP && group != GEN1_GOOD_ROD_GROUP) {
        const List& groups = list_of(record_of(section(), "fishing"), "groups");
        return tables().overlaid(ContentKind::FISHING, group,
                                 tables().share(Section::ENCOUNTERS, record_at(groups, group - 1)));
    }
    if (!habits().simple_rods_fish_anywhere) {
        return no_row();
    }
    // These two groups do not read the list. Their slots come from the layout and are put into a
    // record, so that overlay and conversion work as for the others. It holds "slots" alone;
    // fishing_group_of finds no rods in it unless an overlay brings them.
    List slots;
    for (const auto& slot :
         Gen1Layout::rod_slots(group == GEN1_OLD_ROD_GROUP ? "old_rod" : "good_rod")) {
        slots.push_back(Record{{"level", slot.level}, {"species", slot.dex}});
    }
    return tables().overlaid(ContentKind::FISHING, group,
                             std::make_shared<const Record>(Record{{"slots", std::move(slots)}}));
}

int EncounterData::gen1_fishing_group_of(int map) const {
    // The record's keys are map numbers written as text.
    return small_int_of(record_of(record_of(section(), "fishing"), "maps"), std::to_string(map));
}

const std::vector<RoamingMap>& EncounterData::roaming_maps() const {
    if (!roaming_maps_) {
        roaming_maps_.emplace();
        for (const Value& entry : list_of(record_of(section(), "roaming"), "maps")) {
            // The reference holds through the inner loop, which grows connections and not
            // roaming_maps_; the next emplace_back may move the entries.
            RoamingMap& map = roaming_maps_->emplace_back(RoamingMap{map_of(as_record(entry)), {}});
            for (const Value& neighbour : list_of(as_record(entry), "connections")) {
                map.connections.push_back(map_of(as_record(neighbour)));
            }
        }
    }
    return *roaming_maps_;
}

std::vector<RoamingMon> EncounterData::roaming_mons() const {
    const List& rows = list_of(record_of(section(), "roaming"), "mons");
    std::vector<RoamingMon> mons;
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const SharedRecord row =
            list_record(ContentKind::ROAMING, rows, static_cast<std::int64_t>(i));
        mons.push_back({mon_of(*row), map_of(*row)});
    }
    return mons;
}

int EncounterData::treemon_set_for_map(MapId map, bool rock) const {
    for (const Value& entry :
         list_of(record_of(section(), "treemons"), rock ? "rock_maps" : "tree_maps")) {
        // The first matching row wins. A map that is not listed gets 0, the same answer as from a
        // row that names set 0.
        if (map_of(as_record(entry)) == map) {
            return small_int_of(as_record(entry), "set");
        }
    }
    return 0;
}

std::vector<int> EncounterData::asleep_treemons(int time_of_day) const {
    // The clamp keeps the index within the three lists: a time of 5 reads "nite".
    return numbers_of(record_of(record_of(section(), "treemons"), "asleep"),
                      ASLEEP_LISTS[std::clamp(time_of_day, 0, TIMES - 1)]);
}

std::vector<ContestBug> EncounterData::contest_bugs() const {
    const List& rows = list_of(record_of(section(), "bug_contest"), "mons");
    std::vector<ContestBug> bugs;
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const SharedRecord row =
            list_record(ContentKind::BUG_CONTEST, rows, static_cast<std::int64_t>(i));
        // The range never runs backwards: a minimum of 10 without a maximum gives 10 to 10, and so
        // does 10 with a maximum of 8.
        const int lowest = small_int_of(*row, "min_level", 1);
        bugs.push_back({small_int_of(*row, "percent"), small_int_of(*row, "species"), lowest,
                        std::max(small_int_of(*row, "max_level", lowest), lowest)});
    }
    return bugs;
}

const std::vector<BugContestant>& EncounterData::bug_contestants() const {
    if (!contestants_) {
        contestants_.emplace();
        for (const Value& entry : list_of(record_of(section(), "bug_contest"), "contestants")) {
            const Record& row = as_record(entry);
            // The reference points into the vector, so the showings are filled in before the next
            // contestant is added.
            BugContestant& contestant = contestants_->emplace_back(BugContestant{
                small_int_of(row, "trainer_class"), small_int_of(row, "trainer"), {}});
            for (const Value& placing : list_of(row, "placings")) {
                contestant.showings.push_back({small_int_of(as_record(placing), "species"),
                                               small_int_of(as_record(placing), "score")});
            }
        }
    }
    return *contestants_;
}

const Record& EncounterData::gen3_encounter(std::string_view method, MapId map, int variant) const {
    // "surf" reads the "water" table, while other methods name their table themselves. A map's key
    // leads to a list, in which variant is the index.
    const Record& table = record_of(section(), method == "surf" ? "water" : method);
    return record_at(list_of(table, key_of(map)), variant);
}

int EncounterData::gen3_variant_count(std::string_view method, MapId map) const {
    // Picks the table as gen3_encounter does. The two must agree, so that variants from 0 to one
    // below this count are the rows found there.
    const Record& table = record_of(section(), method == "surf" ? "water" : method);
    return static_cast<int>(list_of(table, key_of(map)).size());
}

} // namespace tavrel
