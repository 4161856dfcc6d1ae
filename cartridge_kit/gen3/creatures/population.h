#pragma once

#include <vector>

#include "cartridge_kit/creatures.h"
#include "cartridge_kit/gen3/gen3_kit.h"

namespace tavrel {

/// Species have a number of their own in the cartridge's tables and one in the index: here are all
/// that a table holds, by their own number. Most are the plain creature.
struct Population {
    static constexpr int SPECIES = 412;

    explicit Population(Gen3Kit& kit);

    const Creature& at(int species) const { return all[static_cast<std::size_t>(species)]; }

    /// The number in the index; 0 for those between the generations, which are nobody.
    static int national(int species);

    std::vector<Creature> all;
};

} // namespace tavrel
