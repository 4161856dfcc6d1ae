#pragma once

#include <array>
#include <string>
#include <vector>

#include "cartridge_kit/kit_cartridge.h"

namespace tavrel {

/// What is good against what, as country/types.txt tells it.
struct TypeChart {
    static constexpr int TYPES = 28, BIRD = 6;

    struct Row {
        int attacker, defender, tenths;
    };
    std::array<std::string, TYPES> names; ///< "???" for numbers without a type
    std::vector<int> numbers;             ///< of the types, in the file's order
    std::vector<Row> rows;
    std::vector<Row> seen_through; ///< that no longer hold for a foe who was looked at closely
};

TypeChart read_type_chart(KitCartridge& kit);

} // namespace tavrel
