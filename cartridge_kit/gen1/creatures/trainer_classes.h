#pragma once

#include <string>
#include <utility>
#include <vector>

#include "cartridge_kit/gen1/gen1_kit.h"

namespace tavrel {

/// A class of trainers, as country/first/trainers.txt tells it. Left as it is, it fills every
/// number without a class.
struct FirstTrainerClass {
    struct Party {
        int shared_level = 0;                     ///< 0: each has its own
        std::vector<std::pair<int, int>> members; ///< level and internal index
    };

    std::string name = "TOURIST", looks = "TOURIST";
    bool woman = false;
    int prize = 10;
    Bytes layers = {1}; ///< how it chooses its moves
    struct Habit {
        int first = 0x6693, third = 0x6729; ///< a routine; this one does nothing
    } habit{};
    std::vector<Party> parties;
};

/// All 47, class 1 first. Also makes their names known; creatures must have names by then.
std::vector<FirstTrainerClass> read_first_trainers(Gen1Kit& kit);

} // namespace tavrel
