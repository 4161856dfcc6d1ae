#pragma once

#include <array>
#include <string_view>

#include "game/core/record.h"
#include "game/gen1/layout/layout_profile.h"
#include "game/gen1/layout/maps.h"
#include "game/gen1/layout/rows.h"

/// What happens on the first generation's maps: trainers who see the player, lessons in catching,
/// walks that a script leads.
namespace tavrel::Gen1Layout {

/// Trainer header, as map scripts point to it: where each part lies. The range stands in the high
/// nibble of its byte; texts are addresses (2).
inline constexpr int TRAINER_HEADER_SIZE = 12;
inline constexpr int TRAINER_RANGE_SHIFT = 4;
struct TrainerHeader {
    int flag_bit, range, flag_address, before, after, end;
};
inline constexpr TrainerHeader TRAINER_HEADER_AT = {0, 1, 2, 4, 6, 8};

/// Opponents from this number on are trainer classes, those below it species.
inline constexpr int OPPONENT_ID_OFFSET = 200;

/// The rival goes by the name that the player gave him, and no music announces him.
inline constexpr int RIVAL3_CLASS = 43; ///< the last time
inline constexpr std::array RIVAL_CLASSES = {RIVAL1_CLASS, 42, RIVAL3_CLASS};

/// What announces a trainer: the first song for classes of the evil list, the second for those of
/// the female list, else the third.
inline constexpr int MEET_TRAINER_MUSIC_BANK = 31;
inline constexpr std::array MEET_TRAINER_MUSIC_KEYS = {&Places::meet_evil_trainer_music,
                                                       &Places::meet_female_trainer_music,
                                                       &Places::meet_male_trainer_music};

/// Whose song is that of a leader.
inline constexpr std::array GYM_LEADER_CLASSES = {34, 35, 36, 37, 38, 39, 40, 29};

/// A species of the third edition that forgets, with this class, what is effective against what.
inline constexpr int FROSTINE_CLASS = 44;
inline constexpr int FLOEMAR_DEX = 87;

/// Battles with a type of their own, and who fights in the player's place.
inline constexpr int BATTLE_TYPE_OLD_MAN = 1;
inline constexpr int BATTLE_TYPE_SAFARI = 2;
inline constexpr int BATTLE_TYPE_ZUMBREL = 4;
struct BattleType {
    int raw;
    int shared; ///< the battle type of the shared engine
    std::string_view tutor;
};
inline constexpr std::array<BattleType, 3> BATTLE_TYPES = {{
    {BATTLE_TYPE_OLD_MAN, 3, "old_man"},
    {BATTLE_TYPE_SAFARI, 13, ""},
    {BATTLE_TYPE_ZUMBREL, 3, "prof_hollick"},
}};

/// What a script's battle carries for a battle-type byte: "battle_type" and "gen1_battle_type", and
/// for a lesson that it is one and cannot be lost. Empty for other bytes.
Record battle_type_values(int raw);

/// Lessons in catching: who gives them, in CartridgeWords, with how many balls.
struct TutorName {
    std::string_view tutor, name;
};
inline constexpr std::array<TutorName, 2> TUTOR_NAMES = {{
    {"old_man", "<TEACHER>"},
    {"prof_hollick", "PROF.<PROFESSOR>"},
}};
inline constexpr int TUTOR_BALLS = 50;
inline constexpr int TUTOR_BALLS_OSTRIN = 1;

/// The tutor's hand: it waits in the menu, holds DOWN, chooses; waits in the pack, chooses.
struct TutorFrames {
    int menu, down, pack;
};
inline constexpr TutorFrames TUTOR_FRAMES = {80, 50, 80};
inline constexpr TutorFrames TUTOR_FRAMES_OSTRIN = {20, 20, 20};

/// In the third edition the old man misses once this event has happened.
inline constexpr int INITIAL_CATCH_TRAINING_EVENT = 47;

/// Pictures from behind, as far as the edition has them.
struct Backpic {
    std::string_view name;
    LayoutNumber Places::*place;
};
inline constexpr std::array<Backpic, 3> PLAYER_BACKPICS = {{
    {"player", &Places::pic_player_back},
    {"old_man", &Places::pic_old_man_back},
    {"prof_hollick", &Places::pic_prof_hollick_back},
}};

/// How far an object may wander: its distance from where it began is counted from the origin, and
/// must not fall below the floor when it goes down or sideways.
inline constexpr int OBJECT_WALK_ORIGIN = 8;
inline constexpr int OBJECT_WALK_FLOOR = 5;

/// Walks that a map's script leads: lists of buttons for the player, of movements for the object.
inline constexpr int OSSARD_CITY = 2;
inline constexpr int MOVEMENT_SCRIPT_BRISBY = 1;
inline constexpr int MOVEMENT_SCRIPT_MUSEUM = 2;
inline constexpr int MOVEMENT_SCRIPT_GYM = 3;
struct MovementScript {
    int map, table;
    LayoutNumber Places::*player;
    LayoutNumber Places::*object;
};
inline constexpr std::array<MovementScript, 3> MOVEMENT_SCRIPT_LISTS = {{
    {BRISBY_TOWN, MOVEMENT_SCRIPT_BRISBY, &Places::rle_brisby_player, &Places::rle_brisby_object},
    {OSSARD_CITY, MOVEMENT_SCRIPT_MUSEUM, &Places::rle_museum_player, &Places::rle_museum_object},
    {OSSARD_CITY, MOVEMENT_SCRIPT_GYM, &Places::rle_gym_player, &Places::rle_gym_object},
}};
inline constexpr int BRISBY_PATH_LEFT_COLUMN = 10; ///< both first walk left to it

/// How the city's guides come to the player: y, x, address of buttons (2); rows by table.
inline constexpr Keyed<int> OSSARD_GUY_ROWS[] = {{MOVEMENT_SCRIPT_MUSEUM, 4},
                                                 {MOVEMENT_SCRIPT_GYM, 5}};
inline constexpr int OSSARD_GUY_ROW_SIZE = 4;

inline constexpr int GUARD_DRINK_MAX = 8; ///< drinks that a thirsty guard accepts
inline constexpr int BADGE_COUNT = 8;
inline constexpr int BADGE_NAME_MAX = 13;

/// The professor's aide.
inline constexpr int HOLLICKS_AIDE_GOT_ITEM = 1; ///< the outcome that goes on with "got"

} // namespace tavrel::Gen1Layout
