#pragma once

#include <string_view>

#include "game/gen2/layout/creatures/creatures.h"
#include "game/gen2/layout/creatures/glyvane.h"
#include "game/gen2/layout/creatures/trainers.h"
#include "game/gen2/layout/creatures/types.h"

/// Sizes and numbers that follow from a format alone, without any profile.
namespace tavrel::Gen2Layout {

/// Bytes that a trainer's creature has behind its level and species.
constexpr int trainer_mon_extra_size(int kind) {
    const bool item = kind == TRAINER_MON_ITEM || kind == TRAINER_MON_ITEM_MOVES;
    const bool moves = kind == TRAINER_MON_MOVES || kind == TRAINER_MON_ITEM_MOVES;
    return (item ? 1 : 0) + (moves ? TRAINER_MON_MOVE_COUNT : 0);
}

/// Bytes of one evolution.
constexpr int evolution_size(int method) {
    return method == EVOLVE_STAT ? 4 : 3;
}

/// Whether the type chart may name the type.
constexpr bool is_matchup_type(int type) {
    return (type >= 0 && type <= PHYSICAL_TYPES_END) ||
           (type >= SPECIAL_TYPES_START && type < TYPE_COUNT);
}

/// Bytes of the bitmask that says which tiles an animation frame replaces, by the picture's side in
/// tiles; 0 for a side that no picture has.
constexpr int pic_anim_bitmask_bytes(int side) {
    return side >= 5 && side <= 7 ? (side * side + 7) / 8 : 0;
}

/// The place of a front picture's tile in the box of 7 x 7 that all pictures are drawn in. Both
/// count column by column. A smaller picture stands on the box's floor, one column in; its extra
/// animation tiles follow the box.
constexpr int pic_anim_box_tile(int tile, int side) {
    constexpr int BOX = FRONTPIC_MAX_TILES;
    if (side <= 0 || side >= BOX) {
        return tile;
    }
    if (tile >= side * side) {
        return tile + BOX * BOX - side * side;
    }
    return (tile / side + 1) * BOX + tile % side + BOX - side;
}

/// The letter that a code on the ruins' walls begins, or nothing: a letter takes two codes.
constexpr std::string_view glyvane_wall_letter(int code) {
    const int column = code % GLYVANE_WALL_BLOCK / 2;
    if (code < 0 || code % 2 != 0 || column >= GLYVANE_WALL_ROW_LETTERS) {
        return {};
    }
    const int index = code / GLYVANE_WALL_BLOCK * GLYVANE_WALL_ROW_LETTERS + column;
    return index < static_cast<int>(GLYVANE_WALL_ALPHABET.size())
               ? GLYVANE_WALL_ALPHABET.substr(static_cast<std::size_t>(index), 1)
               : std::string_view();
}

} // namespace tavrel::Gen2Layout
