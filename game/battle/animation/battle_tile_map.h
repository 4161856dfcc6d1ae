#pragma once

#include <array>

#include "game/battle/rules/side.h"
#include "game/core/bytes.h"

namespace tavrel {

struct TileCell {
    int x = 0, y = 0;
    bool operator==(const TileCell&) const = default;
};

/// The battle's background: which tile stands in each of 20 by 18 cells.
///
/// Both battlers' pictures are cut from it, so whoever moves tiles moves, melts or hides a picture.
/// The enemy's picture has the tiles from 0 and stands at the top right, the player's has those
/// from 49 and stands at the left. Tiles count down each column of a picture.
class BattleTileMap {
public:
    static constexpr int COLUMNS = 20, ROWS = 18;
    static constexpr int BLANK = 127;
    static constexpr int PLAYER_TILES = 49;

    using Cell = TileCell;

    /// Where a battler's picture stands. The first generation's player side is as large as the
    /// enemy's.
    struct Box {
        Cell at;
        int side = 0; ///< in cells
        int tiles = 0;
    };
    static Box box(Side side, bool large_back);

    BattleTileMap() { tiles_.fill(BLANK); }

    /// With both pictures in their places.
    static BattleTileMap with_battlers(bool large_back);

    /// Blank outside.
    int at(int x, int y) const { return holds(x, y) ? tiles_[index(x, y)] : BLANK; }

    /// Ignored outside.
    void set(int x, int y, int tile) {
        if (holds(x, y)) {
            tiles_[index(x, y)] = static_cast<std::uint8_t>(tile);
        }
    }

    void clear(Cell at, int columns, int rows);

    void stamp(Side side, bool large_back, Cell shift = {});
    void clear_battler(Side side, bool large_back, Cell shift = {});

    /// Takes over one battler's cells from another map.
    void copy_battler(const BattleTileMap& source, Side side, bool large_back);

    // Pictures that move, a step with every call.

    /// Whoever fainted sinks by a row, into the lower edge of its place.
    static constexpr int FAINT_STEPS = 7, FAINT_STEP_FRAMES = 2;
    void faint_step(Side side);

    /// Off the screen, sideways.
    static constexpr int ENEMY_SLIDE_STEPS = 8, PLAYER_SLIDE_STEPS = 9, SLIDE_STEP_FRAMES = 2;
    void slide_step(Side side);

    /// Pushes half of a picture together.
    void squish_step(Side side, bool large_back, bool rightward);

    /// The first generation's battlers grow out of their ball and shrink back: a picture of some of
    /// its columns and rows.
    struct SizeStep {
        int size = 0;   ///< in cells
        int frames = 0; ///< to wait after it
        Cell at;        ///< within the box
    };
    static constexpr std::array<SizeStep, 4> SEND_OUT_STEPS = {
        {{0, 3, {3, 6}}, {3, 4, {2, 4}}, {5, 5, {1, 2}}, {7, 0, {0, 0}}}};
    static constexpr std::array<SizeStep, 3> RETREAT_STEPS = {
        {{5, 4, {2, 2}}, {3, 3, {3, 4}}, {0, 0, {0, 0}}}};
    void send_out_step(Side side, const SizeStep& step, bool trainer_battle);
    void retreat_step(const SizeStep& step);

    /// Makes room for the trainers' status.
    void clear_intro_box();

    /// The first columns of the enemy's place appear at the right edge: its trainer comes back.
    void result_trainer_step(int columns);

    bool operator==(const BattleTileMap&) const = default;

private:
    static bool holds(int x, int y) { return x >= 0 && x < COLUMNS && y >= 0 && y < ROWS; }
    static std::size_t index(int x, int y) { return static_cast<std::size_t>(y * COLUMNS + x); }
    void shrunk(const Box& box, const SizeStep& step);

    std::array<std::uint8_t, COLUMNS * ROWS> tiles_;
};

} // namespace tavrel
