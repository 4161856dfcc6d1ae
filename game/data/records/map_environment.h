#pragma once

namespace tavrel {

/// What a map of the second generation is, as its header says.
namespace MapEnvironment {

inline constexpr int TOWN = 1, ROUTE = 2, INDOOR = 3, CAVE = 4, ENVIRONMENT_5 = 5, GATE = 6,
                     DUNGEON = 7;

/// Under the open sky.
constexpr bool is_open(int environment) {
    return environment == TOWN || environment == ROUTE;
}

} // namespace MapEnvironment
} // namespace tavrel
