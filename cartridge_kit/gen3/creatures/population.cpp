/*
 * Gathers the creatures under their own species numbers and translates such a number into that of
 * the index.
 */
#include "cartridge_kit/gen3/creatures/population.h"

namespace tavrel {

Population::Population(Gen3Kit& kit) : all(SPECIES, plain_creature()) {
    for (Creature& creature : read_creatures(kit)) {
        if (creature.number < SPECIES) { // up to 251 both numbers are the same
            // The name must be registered before the next line moves the creature away.
            kit.names.add("species", creature.name, creature.number);
            all[static_cast<std::size_t>(creature.number)] = std::move(creature);
        }
    }
}

// 277 becomes 277 - 277 + 251 + 1 = 252, while 252 to 276 give 0. By that sum 383 would be 358 and
// 411 would be 386, but they are swapped.
int Population::national(int species) {
    constexpr int LAST_OLD = 251, FIRST_NEW = 277;
    if (species <= LAST_OLD) {
        return species;
    }
    // Two have changed places.
    return species == 411         ? 358
           : species == 383       ? 386
           : species >= FIRST_NEW ? species - FIRST_NEW + LAST_OLD + 1
                                  : 0;
}

} // namespace tavrel
