/*
 * Draws and moves the battlers' pictures by rewriting tile numbers in the map. box() says where a
 * picture stands and which tiles it has, and nearly everything else works on that square. The
 * moving steps shift what is in the map already, so they build on the call before, while stamp()
 * and shrunk() write the tiles afresh. Cells off the screen need no care, because set() ignores
 * them and at() reads them as blank.
 */
#include "game/battle/animation/battle_tile_map.h"

#include <algorithm>
#include <span>

namespace tavrel {

namespace {

constexpr int SENT_BALL = 77; ///< the ball on the ground, the next one in trainer battles

/// Which columns and rows of seven are left of a smaller picture.
std::span<const int> kept_lines(int size) {
    static constexpr int FIVE[] = {0, 1, 3, 5, 6}, THREE[] = {0, 3, 6};
    return size == 5 ? std::span<const int>(FIVE) : THREE;
}

} // namespace

BattleTileMap::Box BattleTileMap::box(Side side, bool large_back) {
    if (side == Side::ENEMY) {
        return {{12, 0}, 7, 0};
    }
    // Both boxes of the player end at row 11, so the small one lies wholly within the large one.
    return large_back ? Box{{1, 5}, 7, PLAYER_TILES} : Box{{2, 6}, 6, PLAYER_TILES};
}

BattleTileMap BattleTileMap::with_battlers(bool large_back) {
    BattleTileMap map;
    for (const Side side : SIDES) {
        map.stamp(side, large_back);
    }
    return map;
}

void BattleTileMap::clear(Cell at, int columns, int rows) {
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            set(at.x + column, at.y + row, BLANK);
        }
    }
}

void BattleTileMap::stamp(Side side, bool large_back, Cell shift) {
    const Box place = box(side, large_back);
    // Up and down it stays within its box: what lies beyond are the status boxes.
    const int first = std::max(0, -shift.y), end = place.side - std::max(0, shift.y);
    for (int column = 0; column < place.side; ++column) {
        for (int row = first; row < end; ++row) {
            set(place.at.x + shift.x + column, place.at.y + shift.y + row,
                place.tiles + column * place.side + row);
        }
    }
}

void BattleTileMap::clear_battler(Side side, bool large_back, Cell shift) {
    const Box place = box(side, large_back);
    // The whole shifted square is blanked, also the rows that stamp() would have left out.
    clear({place.at.x + shift.x, place.at.y + shift.y}, place.side, place.side);
}

void BattleTileMap::copy_battler(const BattleTileMap& source, Side side, bool large_back) {
    const Box place = box(side, large_back);
    for (int row = place.at.y; row < place.at.y + place.side; ++row) {
        for (int column = place.at.x; column < place.at.x + place.side; ++column) {
            set(column, row, source.at(column, row));
        }
    }
}

void BattleTileMap::faint_step(Side side) {
    // The large box serves for both sizes of back picture, since it contains the small one.
    const Box place = box(side, true);
    // From the bottom up, so that each row is read before it is overwritten. Seven steps empty a
    // box of seven rows.
    for (int row = place.at.y + place.side - 1; row >= place.at.y; --row) {
        for (int column = place.at.x; column < place.at.x + place.side; ++column) {
            set(column, row, row == place.at.y ? BLANK : at(column, row - 1));
        }
    }
}

void BattleTileMap::slide_step(Side side) {
    const Box place = box(side, true);
    for (int row = place.at.y; row < place.at.y + place.side; ++row) {
        if (side == Side::ENEMY) {
            // The column nearest the edge goes first, or one column would be smeared over all.
            // Column 11 is outside the picture and supplies what follows it; after eight steps
            // column 12 has passed 19.
            for (int column = 18; column >= 11; --column) {
                set(column + 1, row, at(column, row));
            }
        } else {
            for (int column = 0; column < 9; ++column) {
                set(column, row, at(column + 1, row));
            }
        }
    }
}

void BattleTileMap::squish_step(Side side, bool large_back, bool rightward) {
    const Box place = box(side, large_back);
    const int step = rightward ? 1 : -1;
    const int edge = place.at.x + (rightward ? 0 : 6);
    for (int row = place.at.y; row < place.at.y + place.side; ++row) {
        // Three columns move towards the middle one, which is overwritten. For the enemy and
        // rightward, 14 goes to 15, 13 to 14 and 12 to 13, then 12 is blanked; a third step leaves
        // that half empty.
        for (int column = edge + 2 * step; column != edge - step; column -= step) {
            set(column + step, row, at(column, row));
        }
        set(edge, row, BLANK);
    }
}

void BattleTileMap::shrunk(const Box& place, const SizeStep& step) {
    const std::span<const int> kept = kept_lines(step.size);
    for (int column = 0; column < step.size; ++column) {
        // At size 3 the enemy's cell in column 1, row 2 shows column 3, row 6 of the full picture:
        // tile 3 * 7 + 6 = 27.
        for (int row = 0; row < step.size; ++row) {
            set(place.at.x + step.at.x + column, place.at.y + step.at.y + row,
                place.tiles + kept[static_cast<std::size_t>(column)] * place.side +
                    kept[static_cast<std::size_t>(row)]);
        }
    }
}

void BattleTileMap::send_out_step(Side side, const SizeStep& step, bool trainer_battle) {
    const Box place = box(side, true);
    if (step.size == 0) {
        set(place.at.x + step.at.x, place.at.y + step.at.y, SENT_BALL + (trainer_battle ? 1 : 0));
    } else if (step.size >= place.side) {
        // Each size in SEND_OUT_STEPS covers all cells of the one before, the ball included, so
        // nothing has to be cleared in between.
        stamp(side, true);
    } else {
        shrunk(place, step);
    }
}

void BattleTileMap::retreat_step(const SizeStep& step) {
    // A smaller picture does not cover the larger one, so the box is emptied first. The last step
    // has size 0 and leaves it empty.
    clear_battler(Side::PLAYER, true);
    shrunk(box(Side::PLAYER, true), step);
}

void BattleTileMap::clear_intro_box() {
    clear({1, 5}, 7, 3);
}

void BattleTileMap::result_trainer_step(int columns) {
    // All columns are written anew at each call. With 2, column 18 gets tiles 0 to 6 and column 19
    // tiles 7 to 13, so the picture moves in from the right.
    for (int column = 0; column < columns; ++column) {
        for (int row = 0; row < 7; ++row) {
            set(COLUMNS - columns + column, row, column * 7 + row);
        }
    }
}

} // namespace tavrel
