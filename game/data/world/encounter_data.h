#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/record.h"
#include "game/data/game_topic.h"
#include "game/data/records/map_place.h"
#include "game/data/row_table.h"

namespace tavrel {

enum class ContentKind;

struct WildMon {
    int level = 0, species = 0;
    bool operator==(const WildMon&) const = default;
};

/// Tables of the first two generations.
enum class WildMethod {
    GRASS,
    SURF,
    SWARM_GRASS,
    SWARM_WATER,
};

/// What lives on a map. Only the second generation's grass differs by time of day: morning 0, day
/// 1, and night 2, which later times count as.
struct WildTable {
    MapId map;          ///< {-1, -1}: there is no such table
    std::string region; ///< "quessaly" or "durnholt"; empty in the first generation and in swarms
    std::vector<int> rates; ///< of 256: one, or one for each time
    std::vector<std::vector<WildMon>> slots;

    int rate_at(int time_of_day) const;
    const std::vector<WildMon>& slots_at(int time_of_day) const;
    bool holds(int species) const; ///< at any time

    explicit operator bool() const { return map.number >= 0; }
};

/// What may bite. The first entry whose threshold a roll does not pass is taken.
struct FishingSlot {
    int threshold = -1; ///< -1: this table of the first generation has none
    WildMon mon;
    int time_group = -1; ///< if not -1, the creature stands in this FishingTimeGroup
};
struct FishingGroup {
    int number = 0;                               ///< 0: there is no such group
    int chance = 0;                               ///< of 256; second generation
    std::array<std::vector<FishingSlot>, 3> rods; ///< second generation: old, good, super
    std::vector<FishingSlot> slots;               ///< first generation
};
struct FishingTimeGroup {
    WildMon day, night;
};

/// A map that roamers visit, and where they can go from there.
struct RoamingMap {
    MapId map;
    std::vector<MapId> connections; ///< one to four
};
struct RoamingMon {
    WildMon mon;
    MapId map; ///< where it begins
};

struct TreeMon {
    int percent = 0;
    WildMon mon;
};
struct TreemonSet {
    int number = -1; ///< -1: there is no such set
    std::vector<TreeMon> common, rare;
};

struct ContestBug {
    int percent = 0, species = 0;
    int min_level = 1, max_level = 1;
};
struct BugContestant {
    struct Showing {
        int species = 0, score = 0;
    };
    int trainer_class = 0, trainer = 0;
    std::vector<Showing> showings; ///< one of them is drawn
};

/// Which wild creatures live where. Mods may change every table except those of maps that roamers
/// visit and of contestants, but cannot give a map a table that it lacks.
class EncounterData : GameTopic {
public:
    explicit EncounterData(const GameData& data);

    const WildTable& wild_table(WildMethod method, MapId map) const;

    /// The maps that have such a table, in the cartridge's order.
    const std::vector<MapId>& wild_maps(WildMethod method) const;

    // Fishing groups count from 1. Two more stand for the first generation's rods that catch the
    // same everywhere.

    static constexpr int GEN1_OLD_ROD_GROUP = 256, GEN1_GOOD_ROD_GROUP = 257;

    const FishingGroup& fishing_group(int group) const { return fishing_groups_[group]; }
    const FishingTimeGroup& fishing_time_group(int index) const { return time_groups_[index]; }
    int gen1_fishing_group_of(int map) const;

    const std::vector<RoamingMap>& roaming_maps() const;
    std::vector<RoamingMon> roaming_mons() const;

    // Trees and rocks. Sets count from 0.

    int treemon_set_for_map(MapId map, bool rock = false) const;
    const TreemonSet& treemon_set(int set) const { return treemon_sets_[set]; }

    /// Species that sleep in trees in the morning (0), by day (1) or later.
    std::vector<int> asleep_treemons(int time_of_day) const;

    std::vector<ContestBug> contest_bugs() const;
    const std::vector<BugContestant>& bug_contestants() const;

    /// Third generation: "land", "surf" or "water", "rock_smash", "old_rod", "good_rod" and
    /// "super_rod", some in several variants.
    const Record& gen3_encounter(std::string_view method, MapId map, int variant = 0) const;
    int gen3_variant_count(std::string_view method, MapId map) const;

private:
    const Record& section() const;
    SharedRecord wild_record(std::int64_t number) const;
    SharedRecord fishing_record(std::int64_t group) const;
    SharedRecord list_record(ContentKind kind, const List& list, std::int64_t index) const;

    RowTable<WildTable> wild_tables_; ///< by method, group and map in one number
    RowTable<FishingGroup> fishing_groups_;
    RowTable<FishingTimeGroup> time_groups_;
    RowTable<TreemonSet> treemon_sets_;
    mutable std::array<std::optional<std::vector<MapId>>, 4> wild_maps_;
    mutable std::optional<std::vector<RoamingMap>> roaming_maps_;
    mutable std::optional<std::vector<BugContestant>> contestants_;
};

} // namespace tavrel
