#pragma once

#include "game/data/records/map_place.h"

/// Places where the third generation's field has rules of its own.
namespace tavrel::Gen3Places {

/// Vudavaz Erezez, where a shy creature hides in the grass. Only Thessol has it.
inline constexpr MapId ISLE{26, 57};
inline constexpr int ISLE_CREATURE = 1; ///< its local id
inline constexpr int ISLE_CREATURE_GRAPHICS = 229;

/// Thessol: the floors of the Virido Dudezed and of the Dizazer Adar, by their layouts.
constexpr bool is_virido_floor(int layout_id) {
    return layout_id == 361 || layout_id == 378;
}
constexpr bool is_dizazer_floor(int layout_id) {
    return layout_id >= 415 && layout_id <= 418;
}

/// Under the open sky.
constexpr bool is_outdoors(int map_type) {
    return map_type == 1 || map_type == 2 || map_type == 3 || map_type == 5 || map_type == 6;
}

/// Where everybody dives.
constexpr bool is_underwater(int map_type) {
    return map_type == 5;
}

} // namespace tavrel::Gen3Places
