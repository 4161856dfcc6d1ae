#pragma once

#include <array>
#include <cstdint>

#include "game/core/bounded.h"
#include "game/data/world/gen3_field_data.h"
#include "game/gen3/field/events/random.h"

namespace tavrel {

/// The berry trees of a game: what grows on each, how far it is and for how long it was cared for.
/// Only advance_minutes() lets time pass. Trees are numbered from 0; others do not exist.
class Gen3BerryTrees {
public:
    static constexpr int COUNT = 128;

    enum Stage { EMPTY, PLANTED, SPROUTED, TALLER, FLOWERING, BERRIES };

    struct Tree {
        int berry = 0; ///< 0 for none
        int stage = EMPTY;
        bool stop_growth = false; ///< until the player has seen it
        int minutes = 0;          ///< until the next stage
        int yield = 0;
        int regrowth = 0; ///< how often it has grown back
        int watered = 0;  ///< a bit for each stage from PLANTED on
        bool operator==(const Tree&) const = default;
    };

    /// Both have to outlive the trees.
    Gen3BerryTrees(const Gen3FieldData& data, Gen3Random& random) : data_(data), random_(random) {}

    Tree tree(int number) const; ///< an empty one beyond the last

    void plant(int number, int berry, int stage, bool growth_enabled = true);
    void remove(int number);
    void allow_growth(int number);

    /// Whether the tree took the water.
    bool water(int number);

    void advance_minutes(int minutes);

private:
    bool exists(int number) const { return number >= 0 && number < COUNT; }
    const Gen3Berry& berry_of(const Tree& tree) const;
    bool grow(Tree& tree);
    int yield_of(const Tree& tree);

    const Gen3FieldData& data_;
    Gen3Random& random_;
    std::array<Tree, COUNT> trees_;
};

} // namespace tavrel
