#pragma once

#include <array>
#include <cstdint>

#include "game/core/picture.h"
#include "game/gen1/layout/maps.h"

/// What happens on the first generation's maps besides walking: healing machine, emotes, dust,
/// cutting, flying, fades, the ship. Times are frames. "Sprite table" coordinates stand 8 pixels
/// right of the screen's and 16 below; palette registers hold four shades, the lowest bits first.
namespace tavrel::Gen1Layout {

/// Healing machine. Dumps are recognised by the first bytes of the sheet and by the sprites behind
/// it: y, x, tile and attributes each.
inline constexpr int HEAL_MACHINE_SIZE = 32;
inline constexpr std::array<std::uint8_t, 8> HEAL_MACHINE_BYTES = {0, 0, 0, 0, 126, 0, 126, 0};
inline constexpr int HEAL_MACHINE_VTILE = 124;
inline constexpr int HEAL_MACHINE_OAM_SIZE = 4;
inline constexpr int HEAL_MACHINE_OAM_XFLIP = 32;

struct HealMachineSprite {
    int y, x, tile;
    bool mirrored;
};
inline constexpr std::array<HealMachineSprite, 7> HEAL_MACHINE_OAM = {{
    {36, 52, 124, false},
    {43, 48, 125, false},
    {43, 56, 125, true},
    {48, 48, 125, false},
    {48, 56, 125, true},
    {53, 48, 125, false},
    {53, 56, 125, true},
}};
inline constexpr int HEAL_MACHINE_OBP1 = 224;
inline constexpr int HEAL_MACHINE_OBP1_FLASH = 40; ///< turned over at every other flash

/// Emotes. Further sheets follow the first, which alone is checked.
inline constexpr int EMOTE_TILES = 4;
inline constexpr int SHOCK_EMOTE_SIZE = 64;
inline constexpr std::array<std::uint8_t, 8> SHOCK_EMOTE_BYTES = {31, 0, 63, 31, 127, 32, 255, 65};
inline constexpr int SHOCK_EMOTE_VTILE = 248;

/// Smoke.
inline constexpr int SMOKE_SIZE = 16;
inline constexpr std::array<std::uint8_t, 8> SMOKE_BYTES = {0, 24, 26, 102, 4, 66, 11, 129};
inline constexpr int SMOKE_VTILE = 124;

/// Dust of a pushed boulder. It drifts by facing: down, up, left, right.
inline constexpr int BOULDER_DUST_STEPS = 8;
inline constexpr int BOULDER_DUST_STEP_FRAMES = 3;
inline constexpr int BOULDER_DUST_OBP1 = 228;
inline constexpr int BOULDER_DUST_OBP1_FLASH = 100;
inline constexpr std::array<Point, 4> BOULDER_DUST_DRIFT = {{{0, -1}, {0, 1}, {1, 0}, {-1, 0}}};

/// Cutting, placed from the player by facing. The pieces of a tree fly apart once, leaves twice in
/// each pass.
inline constexpr std::array<Point, 4> CUT_ANIMATION_OFFSETS = {
    {{8, 36}, {8, 4}, {-8, 20}, {24, 20}}};
inline constexpr std::array CUT_TREE_TILES = {45, 46, 61, 62};
inline constexpr int CUT_TREE_FRAMES = 8;
inline constexpr std::array CUT_TREE_SPREAD = {1, 1, -1, -1}; ///< pixels a frame, sideways
inline constexpr int CUT_LEAF_ANIM_TILE = 6;
inline constexpr int CUT_GRASS_PASSES = 2;
inline constexpr int CUT_GRASS_SPREAD_FRAMES = 8;
inline constexpr std::array CUT_GRASS_SPREAD = {1, 2, -2, -1};
inline constexpr int CUT_GRASS_DROP = 2; ///< pixels, after each pass

/// How long cutting takes.
constexpr int cut_animation_frames(bool grass) {
    return grass ? CUT_GRASS_PASSES * 2 * CUT_GRASS_SPREAD_FRAMES : CUT_TREE_FRAMES;
}

/// A script that changes a block in sight costs this wait. Sight reaches over the map's edge.
inline constexpr int REDRAW_MAP_VIEW_FRAMES = 9;
inline constexpr int MAP_BORDER_BLOCKS = 3;

/// Warp pads and holes, by the tile below the player.
inline constexpr int STANDING_ON_WARP_PAD = 1;
inline constexpr int STANDING_ON_HOLE = 2;
struct WarpPadTile {
    int tileset, tile, kind;
};
inline constexpr std::array<WarpPadTile, 4> WARP_PAD_HOLE_TILES = {{
    {TILESET_FACILITY, 32, STANDING_ON_WARP_PAD},
    {TILESET_FACILITY, 17, STANDING_ON_HOLE},
    {17, 34, STANDING_ON_HOLE},
    {16, 85, STANDING_ON_WARP_PAD},
}};

/// Flying: the bird's way in, and the two legs of its way out, in pixels of the screen.
inline constexpr int SPRITE_BIRD = 9;
inline constexpr Point PLAYER_SPRITE_PIXELS = {64, 60};
inline constexpr std::array<Point, 12> FLY_ENTER_COORDS = {{
    {5, 152},
    {15, 144},
    {24, 136},
    {32, 128},
    {39, 120},
    {45, 112},
    {50, 104},
    {54, 96},
    {57, 88},
    {59, 80},
    {60, 72},
    {60, 64},
}};
inline constexpr std::array<Point, 12> FLY_EXIT_COORDS_1 = {{
    {60, 72},
    {60, 80},
    {59, 88},
    {58, 96},
    {57, 104},
    {55, 112},
    {55, 120},
    {51, 128},
    {48, 136},
    {45, 144},
    {42, 152},
    {39, 160},
}};
inline constexpr std::array<Point, 11> FLY_EXIT_COORDS_2 = {{
    {26, 144},
    {25, 128},
    {23, 112},
    {21, 96},
    {18, 80},
    {15, 64},
    {12, 48},
    {9, 32},
    {5, 16},
    {0, 0},
    {240, 0},
}};

/// Fades from black to white: three registers in each row, background and both object palettes.
inline constexpr std::array FADE_PALS = {
    // clang-format off
    255, 255, 255,
    254, 254, 248,
    249, 228, 228,
    228, 208, 224,
    228, 208, 224,
    144, 128, 144,
    64,  64,  64,
    0,   0,   0,
    // clang-format on
};
inline constexpr int FADE_PAL_ROW = 3;        ///< entries of a row
inline constexpr int FADE_PAL_BACKGROUND = 0; ///< its registers
inline constexpr int FADE_PAL_OBJECT = 1;
inline constexpr int FADE_PAL_BASE = 9; ///< the entry without a fade

/// The ship leaves: the horn, a band of the screen that drifts away, water, the horn again.
inline constexpr int SS_CALEDRA_LEAD_FRAMES = 123;
inline constexpr int SS_CALEDRA_COLUMNS = 8;
inline constexpr int SS_CALEDRA_DRIFTS = 16;
inline constexpr int SS_CALEDRA_DRIFT_FRAMES = 8;
inline constexpr int SS_CALEDRA_ERASE_FRAMES = 2;
inline constexpr int SS_CALEDRA_TAIL_FRAMES = 120;
inline constexpr int SS_CALEDRA_BAND_TOP = 80;
inline constexpr int SS_CALEDRA_BAND_BOTTOM = 128;
inline constexpr int SS_CALEDRA_WATER_TILE = 20;
inline constexpr Point SS_CALEDRA_ERASE_AT = {5, 2}; ///< in blocks
inline constexpr int SS_CALEDRA_ERASE_BLOCKS = 5;
inline constexpr int SS_CALEDRA_WATER_BLOCK = 13;

/// Its smoke: each puff starts further left and drifts right; sprite table.
inline constexpr int SS_CALEDRA_SMOKE_START_X = 88;
inline constexpr int SS_CALEDRA_SMOKE_STEP = 16;
inline constexpr int SS_CALEDRA_SMOKE_DRIFT = 2;
inline constexpr int SS_CALEDRA_SMOKE_Y = 100;

/// Spinners: while they turn, every other frame shows these tiles of the arrow sheet in place of
/// the tileset's own.
struct SpinnerTile {
    int tile, arrow;
};
struct SpinnerTileset {
    int tileset;
    std::array<SpinnerTile, 4> tiles;
};
inline constexpr int SPINNER_ANIM_TILES = 4;
inline constexpr std::array<SpinnerTileset, 2> SPINNER_ARROW_TILES = {{
    {TILESET_FACILITY, {{{32, 0}, {33, 1}, {48, 2}, {49, 3}}}},
    {TILESET_GYM, {{{60, 1}, {61, 3}, {76, 0}, {77, 2}}}},
}};
inline constexpr std::array SPINNER_NEXT_FACING = {2, 3, 1, 0}; ///< by facing

/// An elevator shakes the screen.
inline constexpr int ELEVATOR_SHAKE_PASSES = 100;
inline constexpr int ELEVATOR_SHAKE_STEP = 2;
inline constexpr int ELEVATOR_SHAKE_FRAMES = ELEVATOR_SHAKE_PASSES * ELEVATOR_SHAKE_STEP;

} // namespace tavrel::Gen1Layout
