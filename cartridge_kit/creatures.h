#pragma once

#include <array>
#include <string>
#include <vector>

#include "cartridge_kit/kit_cartridge.h"
#include "game/core/picture.h"

namespace tavrel {

/// One of those who live in our country, as country/creatures.txt tells it. Types have the numbers
/// that cartridges of both 8-bit generations share.
struct Creature {
    struct Change {
        std::string into;
        std::string how; ///< "level", "traded", "happy", "item", or "strong", "tough" and "even"
        int level = 0;
        std::string time; ///< for "happy": "day", "night" or empty
        std::string item; ///< for "item"
    };
    struct Lesson {
        int level = 0;
        std::string move;
    };

    int number = 0;
    std::string name, kind;
    std::string cry; ///< a file below sound/cries; empty: any
    std::array<int, 2> types{};
    int feet = 0, inches = 0, tenths = 0; ///< its height, and its weight in tenths of a pound
    std::array<int, 6> stats{}; ///< in the order of the file, with the special defence last
    int catch_rate = 120;
    int picture_tiles = 5;          ///< side of its front picture
    std::array<Color, 4> colours{}; ///< the normal pair, then the shiny one
    std::vector<Change> changes;
    std::vector<Lesson> lessons;
    std::array<std::string, 2> pages;
};

/// All of them by number. Whatever cannot be read fails the cartridge.
std::vector<Creature> read_creatures(KitCartridge& kit);

/// The one creature that fills every other number.
const Creature& plain_creature();

} // namespace tavrel
