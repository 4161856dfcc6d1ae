/*
 * Puts battlers' pictures on the background's tile map, takes them off again and slides them out,
 * over several frames. resize() walks through a list of steps, while hiding and removing count
 * their own frames, and battler_object() hands rows of a picture to an object. After a change to
 * the map the routines let a few frames pass before they go on or end. Placing, clearing and
 * sliding also update the battler's own fields, so that these agree with the tiles.
 */
#include "game/battle/animation/bg_routine.h"

namespace tavrel::BgRoutines {

namespace {

constexpr int COPY_FRAMES = 4; ///< while a changed picture reaches the screen

/// A battler's picture at one of three sizes, the largest first: some of its columns and rows.
struct PictureSize {
    // Top left cell of the square on the map.
    BattleTileMap::Cell at;
    // Serves for columns and rows alike, so a picture is square at any size.
    std::span<const int> kept;
};
constexpr int ALL[] = {0, 1, 2, 3, 4, 5, 6}, FIVE[] = {0, 1, 3, 5, 6}, FOUR[] = {0, 2, 3, 5};
constexpr int THREE[] = {0, 3, 6}, TWO[] = {0, 5};
// The three squares share their bottom row: the enemy's end in row 6 (from 0 with 7 rows, 2 with 5
// and 4 with 3), the player's in row 11. A larger square covers the smaller ones, which
// enter_mon() relies on.
constexpr PictureSize ENEMY_SIZES[] = {{{12, 0}, ALL}, {{13, 2}, FIVE}, {{14, 4}, THREE}};
// {ALL, 6} is a span of the first six entries, 0 to 5.
constexpr PictureSize PLAYER_SIZES[] = {{{2, 6}, {ALL, 6}}, {{3, 8}, FOUR}, {{4, 10}, TWO}};

const PictureSize& size_of(Side side, int size) {
    return side == Side::ENEMY ? ENEMY_SIZES[size] : PLAYER_SIZES[size];
}

void place_picture(BgStep& s, Side side, int number) {
    const PictureSize& size = size_of(side, number);
    const BattleTileMap::Box box = BattleTileMap::box(side, false);
    const int cells = static_cast<int>(size.kept.size());
    for (int row = 0; row < cells; ++row) {
        for (int column = 0; column < cells; ++column) {
            // Tiles are numbered down the columns, so one column counts box.side tiles. With a
            // side of 7, column 1 and row 2 of THREE take tile 3 * 7 + 6 = 27 of the picture.
            s.screen.map.set(size.at.x + column, size.at.y + row,
                             box.tiles + size.kept[static_cast<std::size_t>(column)] * box.side +
                                 size.kept[static_cast<std::size_t>(row)]);
        }
    }
    s.screen.battlers[side].visible = true;
    s.screen.battlers[side].scale = static_cast<double>(cells) / box.side;
}

// Empties just the square of that size, so the number must be the one placed last; a smaller one
// would leave a rim of tiles.
void clear_picture(BgStep& s, Side side, int number) {
    const PictureSize& size = size_of(side, number);
    const int cells = static_cast<int>(size.kept.size());
    s.screen.map.clear(size.at, cells, cells);
    s.screen.battlers[side].visible = false;
}

/// What a picture goes through as it grows or shrinks. Only clearing takes no time.
struct Resize {
    enum Step { PLACE, CLEAR, WAIT } step;
    int size = 0;
};

void resize(BgStep& s, std::span<const Resize> steps) {
    AnimBgEffect& effect = s.effect;
    // The counting below runs 1, 2, 3, 0 and does not reach 4, so this stage has to be set from
    // outside.
    if (effect.stage == COPY_FRAMES) {
        effect.end();
        return;
    }
    if (effect.stage != 0) {
        effect.stage = (effect.stage + 1) % COPY_FRAMES;
        return;
    }
    const Side side = s.side();
    // A PLACE or WAIT takes four frames, with the one it happens in. A CLEAR goes straight on to
    // the next step, so that one size can replace another within a frame.
    while (effect.param < steps.size()) {
        const Resize& step = steps[effect.param++];
        if (step.step == Resize::CLEAR) {
            clear_picture(s, side, step.size);
            continue;
        }
        if (step.step == Resize::PLACE) {
            place_picture(s, side, step.size);
        }
        effect.stage = 1;
        return;
    }
    effect.end();
}

/// Lifts rows of a picture out of the background and into an object that animations can move.
void battler_object(BgStep& s, int rows) {
    constexpr int FEET = 184, HEAD = 185; // one row of them; with two rows 2 more
    AnimBgEffect& effect = s.effect;
    const Side side = s.side();
    const BattleTileMap::Box box = BattleTileMap::box(side, false);
    if (effect.stage == 0 && s.scene.off_field[side]) {
        s.stage.objects.skip_index(); // so that later ones keep their numbers
        effect.end();
    } else if (effect.stage == 0) {
        effect.stage = 1;
        const bool player = side == Side::PLAYER;
        s.stage.objects.start(s.stage.tables, s.stage.tiles,
                              (player ? HEAD : FEET) + (rows == 2 ? 2 : 0), player ? 48 : 132, 64,
                              0);
    } else if (effect.stage == 1) {
        effect.stage = 2;
        // The rows leave the map one frame after the object has started. The player loses the top
        // rows and the enemy the bottom ones: with 2 rows of 7 these begin at row 5.
        const int top = side == Side::PLAYER ? 0 : box.side - rows;
        s.screen.map.clear({box.at.x, box.at.y + top}, box.side, rows);
    } else if (effect.stage++ == 5) {
        effect.end();
    }
}

} // namespace

void end(BgStep& s) {
    s.effect.end();
}

void hide_mon(BgStep& s) {
    if (s.effect.stage == 0) {
        clear_picture(s, s.side(), 0);
    }
    // The test sees the stage before it is raised, so the effect takes five calls, with stages 0
    // to 4.
    if (s.effect.stage++ == COPY_FRAMES) {
        s.effect.end();
    }
}

void show_mon(BgStep& s) {
    static constexpr Resize STEPS[] = {{Resize::PLACE, 0}};
    if (s.scene.off_field[s.side()]) {
        s.effect.end();
    } else {
        resize(s, STEPS);
    }
}

void enter_mon(BgStep& s) {
    // Growing needs no CLEAR, since each size covers the one before.
    static constexpr Resize STEPS[] = {{Resize::PLACE, 2}, {Resize::PLACE, 1}, {Resize::PLACE, 0}};
    resize(s, STEPS);
}

void return_mon(BgStep& s) {
    // Shrinking has to clear the old size, or its rim would stay around the smaller one. The WAIT
    // gives the last CLEAR its four frames before the effect ends.
    static constexpr Resize STEPS[] = {{Resize::PLACE, 0}, {Resize::CLEAR, 0}, {Resize::PLACE, 1},
                                       {Resize::CLEAR, 1}, {Resize::PLACE, 2}, {Resize::CLEAR, 2},
                                       {Resize::WAIT}};
    resize(s, STEPS);
}

void battler_obj_1row(BgStep& s) {
    battler_object(s, 1);
}

void battler_obj_2row(BgStep& s) {
    battler_object(s, 2);
}

void remove_mon(BgStep& s) {
    AnimBgEffect& effect = s.effect;
    if (effect.stage == 0) {
        // Asked before turn is overwritten, because side() would misread the new value.
        const bool player = s.side() == Side::PLAYER;
        effect.stage = 1;
        effect.turn = player ? 1 : 0; // from now on the side itself
        // The number of shifts still to come, one column each. Eight columns take part on either
        // side, so after eight shifts they hold nothing of what they began with.
        effect.param = player ? 9 : 8;
        return;
    }
    if (effect.stage > 1) {
        // Stages 2 to 4 are waits, so a shift comes every fourth frame, and the effect ends after
        // the wait that follows the last one.
        if (effect.stage++ == COPY_FRAMES) {
            effect.stage = 1;
            if (effect.param == 0) {
                effect.end();
            }
        }
        return;
    }
    const Side side = effect.turn == 0 ? Side::ENEMY : Side::PLAYER;
    BattleTileMap& map = s.screen.map;
    if (side == Side::ENEMY) {
        for (int row = 0; row <= 6; ++row) {
            // Runs from the screen's edge inwards, so that each cell reads its neighbour before
            // that is overwritten. The other way round, column 11 would be smeared over the whole
            // row at once. The player's loop is the mirror image and draws on column 8.
            for (int column = 19; column >= 12; --column) {
                map.set(column, row, map.at(column - 1, row));
            }
        }
    } else {
        for (int row = 6; row <= 11; ++row) {
            for (int column = 0; column <= 7; ++column) {
                map.set(column, row, map.at(column + 1, row));
            }
        }
    }
    effect.stage = 2;
    --effect.param;
    s.screen.battlers[side].visible = effect.param != 0;
    // A cell is 8 pixels wide, so the battler's shift keeps pace with the tiles.
    s.screen.battlers[side].shift.x += side == Side::ENEMY ? 8 : -8;
}

} // namespace tavrel::BgRoutines
