#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "game/core/record.h"
#include "game/data/game_topic.h"

namespace tavrel {

/// Types, how they meet, and the third generation's abilities. Types have the cartridge's numbers,
/// from 0; those that mods define count from 256.
///
/// Multipliers are in tenths: 0, 5, 10 and 20 for one type, down to 2 and up to 40 for two.
class TypeData : GameTopic {
public:
    int type_count() const;
    std::string type_name(int number) const;
    bool type_is_physical(int number) const;
    std::vector<int> mod_type_numbers() const;

    int ability_count() const;
    const Record& ability(int index) const;

    /// One attacking type against one defending type. With `foresight` an immunity that it sees
    /// through counts as 10.
    int type_matchup(int attacking, int defending, bool foresight = false) const;

    /// All of a creature's types together. The chart's order decides which is reckoned first, and a
    /// type that stands twice counts once.
    int type_effectiveness(int attacking, std::span<const int> defending,
                           bool foresight = false) const;

    /// The defending types that have a row in the chart, in the chart's order.
    std::vector<int> matched_defending_types(int attacking, std::span<const int> defending) const;

    /// Those first, then the others in their own order, each once.
    std::vector<int> ordered_defending_types(int attacking, std::span<const int> defending) const;

    /// The multiplier of the last matched type, 10 without one: what the first generation tells the
    /// player.
    int last_matched_multiplier(int attacking, std::span<const int> defending) const;

    /// The chart's first row that matches, whatever mods say, or -1: what the first generation's
    /// trainers go by.
    int first_matchup(int attacking, std::span<const int> defending) const;

protected:
    explicit TypeData(const GameData& data) : GameTopic(data) {}
    ~TypeData() = default;

private:
    struct Matchup {
        int place = 0;       ///< of the pair's first row in the chart
        int printed = 10;    ///< what the chart says
        int multiplier = 10; ///< what counts, with the changes of mods
        int seen = 10;       ///< the same under Foresight
        bool in_chart = false;
    };
    using Chart = std::unordered_map<std::int64_t, Matchup>;

    /// All pairs that differ from 10, made anew when mods have changed something.
    const Chart& chart() const;
    const Matchup& matchup(int attacking, int defending) const;

    mutable Chart chart_;
    mutable std::pair<int, std::int64_t> chart_stamp_{-1, -1};
};

} // namespace tavrel
