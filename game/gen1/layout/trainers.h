#pragma once

#include <array>
#include <string_view>

#include "game/gen1/layout/rows.h"

/// Trainers of the first generation: classes, parties, moves that parties do not tell, and how they
/// fight.
namespace tavrel::Gen1Layout {

inline constexpr int TRAINER_CLASS_COUNT = 47; ///< numbered from 1
inline constexpr int TRAINER_PIC_SIZE = 5;     ///< address (2), reward in decimal digits

/// Party: a level and species (internal indexes) up to a 0, or this byte and a level for each.
inline constexpr int TRAINER_PARTY_LEVELS = 255;

/// What a class considers when it chooses a move: layers up to a 0.
inline constexpr int TRAINER_AI_LAYER_COUNT = 4;
inline constexpr int TRAINER_AI_ROW_SIZE = 3; ///< how often it acts, address of its routine (2)

/// Routines by address. The third edition has its own for three of them.
struct TrainerAiRoutine {
    int first;
    std::string_view name;
    int third;
    std::string_view third_name;
};
inline constexpr std::array<TrainerAiRoutine, 19> TRAINER_AI_ROUTINES = {{
    // clang-format off
    {0x65E9, "juggler",       0x667F, "juggler"},
    {0x65EF, "blackbelt",     0x6685, "blackbelt"},
    {0x65F5, "marvosso",      0x668B, "marvosso"},
    {0x65FB, "cooltrainer_m", 0x6691, "cooltrainer_m"},
    {0x6601, "cooltrainer_f", 0x6697, "cooltrainer_f"},
    {0x6614, "granik",        0x66AA, "granik"},
    {0x661C, "ondrea",        0x66B2, "ondrea"},
    {0x6622, "lt_voltrane",   0x66B8, "lt_voltrane"},
    {0x6628, "petalyn",       0x66BE, "petalyn"},
    {0x6634, "shenro",        0x66CA, "shenro_ostrin"},
    {0x663A, "cindral",       0x66D0, "cindral_ostrin"},
    {0x6640, "kethra",        0x66DC, "kethra_ostrin"},
    {0x664C, "rival2",        0x66E2, "rival2"},
    {0x6658, "rival3",        0x66EE, "rival3"},
    {0x6664, "frostine",      0x66FA, "frostine"},
    {0x6670, "hargan",        0x6706, "hargan"},
    {0x6676, "wraithe",       0x670C, "wraithe"},
    {0x6687, "scalorn",       0x671D, "scalorn"},
    {0x6693, "generic",       0x6729, "generic"},
    // clang-format on
}};

/// Moves of gym leaders (member less one, move), in their order; they replace the third move.
inline constexpr int LONE_MOVE_COUNT = 8;
inline constexpr int LONE_MOVE_SIZE = 2;
inline constexpr int SPECIAL_MOVE_SLOT = 3;

/// Moves of other classes (class, move) for their fifth member.
inline constexpr int TEAM_MOVE_END = 255;
inline constexpr int TEAM_MOVE_MEMBER = 5;

/// The rival at the end: one move for his first member, one for his last by what he started with.
inline constexpr int CHAMPION_BIRD_MEMBER = 1;
inline constexpr int CHAMPION_BIRD_MOVE = 143;
inline constexpr int CHAMPION_STARTER_MEMBER = 6;
inline constexpr Keyed<int> CHAMPION_STARTER_MOVES[] = {
    {153, 72}, {176, 126}, {0, 59}, // anything else
};

/// Pictures: sides in tiles.
inline constexpr int TRAINER_PIC_TILES = 7;
inline constexpr int FRONTPIC_MAX_TILES = 7;
inline constexpr int BACKPIC_TILES = 4;

} // namespace tavrel::Gen1Layout
