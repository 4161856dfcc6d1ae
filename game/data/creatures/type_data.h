#pragma once

#include <boost/container/small_vector.hpp>

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "game/core/record.h"
#include "game/data/game_topic.h"
#include "game/data/row_table.h"
#include "game/gen2/layout/creatures/types.h"

namespace tavrel {

struct Type {
    int number = -1; ///< -1: there is no such type
    std::string name;
    bool special = false; ///< first and third generation: its moves hit by the special stats
};

/// An ability of the third generation.
struct Ability {
    int number = -1; ///< -1: there is no such ability
    std::string name, description;
};

/// The types of one creature, which has two.
using TypeNumbers = boost::container::small_vector<int, 2>;

/// Types, how they meet, and the third generation's abilities. Types have the cartridge's numbers,
/// from 0; those that mods define count from 256.
///
/// Multipliers are in tenths: 0, 5, 10 and 20 for one type, down to 2 and up to 40 for two.
class TypeData : GameTopic {
public:
    explicit TypeData(const GameData& data);

    const Type& type(int number) const { return types_[number]; }
    SharedRecord type_record(int number) const; ///< as mods and files see it
    int type_count() const;                     ///< the highest number, plus one; without mods'
    bool type_is_physical(int number) const;
    std::vector<int> mod_type_numbers() const;

    const Ability& ability(int number) const { return abilities_[number]; }
    int ability_count() const;

    /// One attacking type against one defending type. With `foresight` an immunity that it sees
    /// through counts as 10.
    int type_matchup(int attacking, int defending, bool foresight = false) const;

    /// All of a creature's types together. The chart's order decides which is reckoned first, and a
    /// type that stands twice counts once.
    int type_effectiveness(int attacking, std::span<const int> defending,
                           bool foresight = false) const;

    /// The defending types that have a row in the chart, in the chart's order.
    TypeNumbers matched_defending_types(int attacking, std::span<const int> defending) const;

    /// Those first, then the others in their own order, each once.
    TypeNumbers ordered_defending_types(int attacking, std::span<const int> defending) const;

    /// The multiplier of the last matched type, 10 without one: what the first generation tells the
    /// player.
    int last_matched_multiplier(int attacking, std::span<const int> defending) const;

    /// The chart's first row that matches, whatever mods say, or -1: what the first generation's
    /// trainers go by.
    int first_matchup(int attacking, std::span<const int> defending) const;

private:
    struct Matchup {
        int place = -1; ///< of the pair's first row in the chart; -1: it has none
        int printed = Gen2Layout::MATCHUP_EFFECTIVE;    ///< what the chart says
        int multiplier = Gen2Layout::MATCHUP_EFFECTIVE; ///< what counts, with the changes of mods
        int seen = Gen2Layout::MATCHUP_EFFECTIVE;       ///< the same under Foresight
    };

    /// The cartridges' own types, which battles ask for, lie side by side.
    static constexpr int CARTRIDGE_TYPES = 32;
    struct Chart {
        std::array<Matchup, CARTRIDGE_TYPES * CARTRIDGE_TYPES> own;
        std::unordered_map<std::int64_t, Matchup> other;

        const Matchup& at(int attacking, int defending) const;
        Matchup& place_for(std::int64_t attacking, std::int64_t defending);
    };

    /// Made anew when mods have changed something.
    const Chart& chart() const;

    RowTable<Type> types_;
    RowTable<Ability> abilities_;
    mutable Chart chart_;
    mutable std::pair<int, std::int64_t> chart_stamp_{-1, -1};
};

} // namespace tavrel
