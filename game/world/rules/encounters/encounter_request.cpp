/*
 * Turns the two encounter enums into their text names, taking the enumerator's value as the index
 * into a list, so each list has to keep the order and length of its enum.
 */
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

} // namespace tavrel
