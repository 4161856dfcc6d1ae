#pragma once

#include <string>

#include "game/core/bytes.h"
#include "game/core/picture.h"

namespace tavrel {

/// A text or a tile that a mod writes over a battle's picture.
struct BattleNote {
    Point cell;
    int width = 1;      ///< cells
    std::string text;   ///< empty: a tile
    Bytes shades;       ///< of the tile
    bool field = false; ///< on a white field
    bool operator==(const BattleNote&) const = default;
};

} // namespace tavrel
