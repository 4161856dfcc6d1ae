#pragma once

#include <string_view>
#include <vector>

#include "game/core/record.h"
#include "game/data/game_topic.h"
#include "game/data/overlay/content_overlay.h"

namespace tavrel {

/// Which wild creatures live where. Mods may change every table that is handed out as a shared
/// record, but cannot give a map a table that it lacks.
///
/// Methods are "grass", "surf", "swarm_grass" and "swarm_water"; "water" is what "surf" reads,
/// without the changes of mods. In the third generation "land", "surf" or "water", "rock_smash",
/// "old_rod", "good_rod" and "super_rod", some in several variants.
class EncounterData : GameTopic {
public:
    explicit EncounterData(const GameData& data) : GameTopic(data) {}

    SharedRecord world_encounter(std::string_view method, int group, int number,
                                 int variant = 0) const;
    int world_encounter_variant_count(std::string_view method, int group, int number) const;
    int world_encounter_count(std::string_view method) const;

    /// The tables of a region, "quessaly" or "durnholt".
    std::vector<SharedRecord> world_encounter_region_rows(std::string_view method,
                                                          std::string_view region) const;

    /// Groups that stand for the first generation's rods, which catch the same everywhere.
    static constexpr int GEN1_OLD_ROD_GROUP = 256, GEN1_GOOD_ROD_GROUP = 257;

    int world_fishing_group_count() const;
    SharedRecord world_fishing_group(int group) const; ///< groups count from 1
    int world_fishing_map(int map) const;              ///< first generation: the group of a map
    std::vector<SharedRecord> world_fishing_time_groups() const;

    const List& world_roaming_maps() const;
    std::vector<SharedRecord> world_roaming_mons() const;

    int treemon_set_for_map(int group, int number, bool rock = false) const;
    int treemon_set_count() const;
    SharedRecord treemon_set(int index) const;

    /// Species that sleep in trees in the morning (0), by day (1) or later.
    std::vector<int> asleep_treemons(int time_of_day) const;

    std::vector<SharedRecord> bug_contest_mons() const;
    const List& bug_contestants() const;

private:
    const Value& entry(std::string_view method, int group, int number) const;
    std::vector<SharedRecord> rows(ContentKind kind, const List& list) const;
};

} // namespace tavrel
