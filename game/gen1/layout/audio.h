#pragma once

#include <array>
#include <optional>
#include <span>
#include <string_view>

#include "game/gen1/layout/rows.h"

/// Where the first generation keeps its sound, and which of its sounds plays when the shared
/// engine, which counts as the second generation does, asks for one.
namespace tavrel::Gen1Layout {

/// Audio banks, numbered from 0: where each lies in the dump. Every one opens with its own table of
/// headers; sound n begins at the n-th, counted from 1.
inline constexpr std::array AUDIO_BANK_ROM = {2, 8, 31, 32};
inline constexpr int AUDIO_BANK_COUNT_TARSEL_MIRAVO = 3;
inline constexpr int AUDIO_BANK_COUNT_OSTRIN = 4;
inline constexpr int AUDIO_HEADER_TABLE = 0x4000; ///< its address
inline constexpr int AUDIO_HEADER_ENTRY_SIZE = 3; ///< one channel
inline constexpr std::array AUDIO_RECORD_COUNT_TARSEL_MIRAVO = {115, 126, 121};
inline constexpr std::array AUDIO_RECORD_COUNT_OSTRIN = {115, 126, 121, 74};
inline constexpr std::array AUDIO_MAX_SFX_ID = {185, 233, 194, 152}; ///< above it is music

/// Cries are effects of the first bank, three channels each.
inline constexpr int AUDIO_CRY_COUNT = 38;
inline constexpr int AUDIO_CRY_FIRST_ID = 20;

/// Address of the wave instruments' table: in every bank, or in the third edition in the first
/// only.
inline constexpr int AUDIO_WAVE_POINTERS_TARSEL_MIRAVO = 0x4361;
inline constexpr int AUDIO_WAVE_POINTERS_OSTRIN = 0x5A16;

/// Songs by name. The three victories lie in the same bank of the dump.
inline constexpr int MUSIC_MRLK_HEALED = 232;
inline constexpr int MUSIC_DEFEATED_TRAINER = 246;
inline constexpr int MUSIC_DEFEATED_WILD_MON = 249;
inline constexpr int MUSIC_DEFEATED_GYM_LEADER = 252;
inline constexpr int VICTORY_MUSIC_BANK = 8;

/// The sides on which each of eight channels may sound, a row for each earphone setting of the
/// third edition.
inline constexpr std::array OSTRIN_ENABLE_MASKS = {
    // clang-format off
    0x11, 0x22, 0x44, 0x88, 0x11, 0x22, 0x44, 0x88,
    0x01, 0x20, 0x44, 0x88, 0x11, 0x22, 0x44, 0x88,
    0x01, 0x20, 0x04, 0x80, 0x01, 0x20, 0x04, 0x80,
    0x01, 0x02, 0x40, 0x80, 0x01, 0x02, 0x40, 0x80,
    // clang-format on
};

/// Effects by the number that the engine asks for. One number may name different effects in
/// different banks; whoever asks finds the record.
inline constexpr Keyed<int> SFX_ROLES[] = {
    {0, 134},   // the index's fanfare
    {1, 134},   // item
    {2, 154},   // caught
    {4, 141},   // potion
    {5, 142},   // full heal
    {8, 144},   // text
    {11, 151},  // poison
    {13, 153},  // PC on
    {14, 154},  // PC off
    {15, 155},  // PC choice
    {18, 158},  // dowsing
    {19, 173},  // warp
    {21, 144},  // index mode
    {22, 162},  // ledge
    {24, 164},  // fly
    {25, 165},  // wrong
    {27, 168},  // strength
    {31, 173},  // door
    {32, 174},  // switch
    {34, 178},  // purchase
    {35, 181},  // out of a building
    {36, 180},  // bump
    {37, 182},  // save
    {40, 145},  // ball thrown
    {41, 147},  // ball opens
    {43, 151},  // run
    {94, 233},  // somebody shines
    {98, 157},  // pocket
    {140, 140}, // experience
    {164, 137}, // evolved
    {171, 167}, // not very effective
    {172, 166}, // damage
    {173, 176}, // super effective
    {182, 140}, // experience full
};

/// Those that must come from one bank, whichever plays the music.
inline constexpr Keyed<int> SFX_BANKS[] = {
    {25, 2}, // wrong
    {94, 8}, // somebody shines
};

struct Song {
    int bank; ///< of the dump
    int id;
    bool operator==(const Song&) const = default;
};

/// Songs by the number that the engine asks for.
inline constexpr Keyed<Song> MUSIC_ROLES[] = {
    {1, {31, 195}},  // title
    {6, {8, 234}},   // gym leader
    {7, {8, 237}},   // trainer
    {8, {8, 240}},   // wild
    {13, {2, 232}},  // healed
    {18, {31, 217}}, // game corner
    {19, {31, 210}}, // bicycle
    {20, {31, 202}}, // hall of fame
    {33, {31, 214}}, // surf
    {34, {2, 229}},  // evolution
    {36, {31, 199}}, // credits
    {41, {8, 240}},  // wild
    {42, {8, 237}},  // trainer
    {43, {31, 205}}, // route
    {46, {8, 234}},  // gym leader
    {47, {8, 243}},  // champion
    {48, {8, 237}},  // rival
    {49, {8, 237}},  // team
    {74, {8, 240}},  // wild by night
};

// By edition. Every id but the third edition's gets the answer of the first two.
int audio_bank_count(std::string_view id);
std::span<const int> audio_record_counts(std::string_view id);

/// 0 where an audio bank has no table of wave instruments.
int audio_wave_pointers(std::string_view id, int index);

/// The effect for a number of the shared engine; -1 for silence.
constexpr int sfx_role(int number) {
    return value_for(SFX_ROLES, number, -1);
}

/// The bank that an effect must come from, or -1: that of the music playing has it.
constexpr int sfx_bank(int number) {
    return value_for(SFX_BANKS, number, -1);
}

/// The song for a number of the shared engine; nothing for silence.
std::optional<Song> music_role(int track);

} // namespace tavrel::Gen1Layout
