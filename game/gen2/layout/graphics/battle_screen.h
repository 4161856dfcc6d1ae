#pragma once

#include <array>
#include <cstdint>
#include <string_view>

/// What the second generation's battle screen is made of: status boxes, bars, colours and
/// animations. Colours are words of 15 bits; those given here are what every dump must hold.
namespace tavrel::Gen2Layout {

inline constexpr int BATTLE_FONT_TILES = 32;
inline constexpr int BATTLE_FONT_FIRST_CODE = 96;
inline constexpr int ENEMY_HUD_TILES = 4;  ///< of one bit a pixel
inline constexpr int PLAYER_HUD_TILES = 6; ///< of one bit a pixel
inline constexpr int EXP_BAR_TILES = 9;
inline constexpr int BALL_ICON_TILES = 4;

/// Bars. A tile of the fuller level has two more pixels of ink; the empty one carries the frame.
inline constexpr int HP_BAR_FIRST_TILE = 2; ///< in the battle font
inline constexpr int HP_BAR_LEVELS = 9;
inline constexpr int HP_BAR_PIXELS = 48;
inline constexpr int EXP_BAR_LEVELS = 7;
inline constexpr int BAR_STEP_PIXELS = 2;

/// So many pixels of an HP bar must be lit for green and for yellow.
inline constexpr int HP_GREEN_PIXELS = 24;
inline constexpr int HP_YELLOW_PIXELS = 10;

inline constexpr auto BAR_PALETTE_NAMES =
    std::to_array<std::string_view>({"hp_green", "hp_yellow", "hp_red", "exp"});
inline constexpr std::array<std::array<int, 2>, 4> BAR_PALETTES = {{
    {0x3F5E, 0x02E0},
    {0x3F5E, 0x02BF},
    {0x3F5E, 0x001F},
    {0x3F5E, 0x7E24},
}};

/// Object palettes. The first two belong to the creatures and are not stored.
inline constexpr int BATTLE_OBJECT_PALETTE_COLORS = 4;
inline constexpr int BATTLE_OBJECT_PALETTE_FIRST_STORED = 2;
inline constexpr int BATTLE_OBJECT_PALETTES_STORED = 6;
inline constexpr int BATTLE_OBJECT_PALETTE_COUNT =
    BATTLE_OBJECT_PALETTE_FIRST_STORED + BATTLE_OBJECT_PALETTES_STORED;
inline constexpr auto BATTLE_OBJECT_PALETTE_NAMES =
    std::to_array<std::string_view>({"gray", "yellow", "red", "green", "blue", "brown"});
inline constexpr std::array<std::array<int, BATTLE_OBJECT_PALETTE_COLORS>,
                            BATTLE_OBJECT_PALETTES_STORED>
    BATTLE_OBJECT_PALETTES = {{
        {0x7FFF, 0x6739, 0x35AD, 0x0000},
        {0x7FFF, 0x1FFF, 0x061F, 0x0000},
        {0x7FFF, 0x627F, 0x195E, 0x0000},
        {0x7FFF, 0x072C, 0x01C5, 0x0000},
        {0x7FFF, 0x7D88, 0x7C81, 0x0000},
        {0x7FFF, 0x1E58, 0x0DF4, 0x0000},
    }};

/// The wipe into a battle.
inline constexpr int BATTLE_TRANSITION_TILES = 2;
inline constexpr auto TRANSITION_PALETTE_NAMES = std::to_array<std::string_view>({"day", "dark"});
inline constexpr int TRANSITION_PALETTE_COLORS = 4;

/// A creature that has made itself small: one tile, a byte of lit pixels per row.
inline constexpr int MINIMIZE_TILES = 1;
inline constexpr std::array<std::uint8_t, 8> MINIMIZE_PIC_ROWS = {
    0b00000000, 0b00000000, 0b00011000, 0b00111100, 0b01111110, 0b00111100, 0b00100100, 0b00000000};

/// Players from behind. The last demonstrates how to catch.
inline constexpr int PLAYER_BACKPIC_TILES = 6; ///< side of a picture in tiles
inline constexpr auto PLAYER_BACKPICS = std::to_array<std::string_view>({"tovan", "nerra", "dude"});

/// Entries 0 and 1 of the trainers' palettes.
inline constexpr auto PLAYER_PALETTE_NAMES = std::to_array<std::string_view>({"tovan", "nerra"});

/// Battle animations: scripts move objects, objects show framesets, framesets show sets of sprites.
inline constexpr int BATTLE_ANIM_SCRIPT_COUNT = 278;
inline constexpr int BATTLE_ANIM_OBJECT_COUNT = 188;
inline constexpr int BATTLE_ANIM_OBJECT_SIZE = 6;
inline constexpr int BATTLE_ANIM_FRAMESET_COUNT = 185;
inline constexpr int BATTLE_ANIM_OAM_SET_COUNT = 216;
inline constexpr int BATTLE_ANIM_OAM_SET_SIZE = 4;
inline constexpr int BATTLE_ANIM_OAM_SPRITE_SIZE = 4;
inline constexpr int BATTLE_ANIM_GFX_COUNT = 42;
inline constexpr int BATTLE_ANIM_GFX_SIZE = 4;
inline constexpr int BATTLE_ANIM_GFX_FIRST_SHEET = 1;
inline constexpr int BATTLE_ANIM_GFX_LAST_SHEET = 39;

/// The others stand for parts of the creatures' own pictures.
constexpr bool is_anim_sheet(int gfx) {
    return gfx >= BATTLE_ANIM_GFX_FIRST_SHEET && gfx <= BATTLE_ANIM_GFX_LAST_SHEET;
}

/// Half a wave in 32 steps, 256 high; a word each in the dump.
inline constexpr int BATTLE_ANIM_SINE_SAMPLES = 32;
inline constexpr int BATTLE_ANIM_SINE_BYTES = 64;
inline constexpr std::array<int, BATTLE_ANIM_SINE_SAMPLES> BATTLE_ANIM_SINE_WAVE = {
    0,   25,  50,  74,  98,  121, 142, 162, 181, 198, 213, 226, 237, 245, 251, 255,
    256, 255, 251, 245, 237, 226, 213, 198, 181, 162, 142, 121, 98,  74,  50,  25};

} // namespace tavrel::Gen2Layout
