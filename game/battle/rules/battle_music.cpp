/*
 * Picks the song number for the start of a battle and for the victory after it. battle_music goes
 * from the most particular case to the most general: the battle type first, then wild against
 * trainer, then the trainer's class. Region and time of day count only where nothing before them
 * has decided. No state is kept, so the same occasion gives the same number.
 */
#include "game/battle/rules/battle_music.h"

#include "game/battle/rules/battle.h"
#include "game/core/numbers.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen2/layout/creatures/trainers.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr int DURNHOLT_GYM_LEADER = 6, DURNHOLT_TRAINER = 7, DURNHOLT_WILD = 8;
constexpr int TRAINER_VICTORY = 23, WILD_VICTORY = 24, GYM_VICTORY = 25;
constexpr int QUESSALY_WILD = 41, QUESSALY_TRAINER = 42, QUESSALY_GYM_LEADER = 46;
constexpr int CHAMPION = 47, RIVAL = 48, SKARROW = 49, QUESSALY_WILD_NIGHT = 74, HALDRITH = 100;

constexpr int CLASS_CHAMPION = 16, CLASS_GRUNTM = 31, CLASS_TARSEL = 63, CLASS_GRUNTF = 66;
constexpr int LATE_RIVAL = 4; ///< his number in the second of his classes

constexpr int FAST_SHIP = 95, FIRST_IN_DURNHOLT = 47, FINAL_ROAD = 88;
constexpr int NIGHT = 2;

/// The first generation's classes. Its cartridges have one song for most of these numbers.
int gen1_trainer_music(int trainer_class) {
    if (trainer_class == Gen1Layout::RIVAL3_CLASS) {
        return CHAMPION;
    }
    return is_one_of(trainer_class, Gen1Layout::GYM_LEADER_CLASSES) ? DURNHOLT_GYM_LEADER
                                                                    : DURNHOLT_TRAINER;
}

int gen2_trainer_music(int trainer_class, int number, bool durnholt) {
    if (trainer_class == CLASS_CHAMPION || trainer_class == CLASS_TARSEL) {
        return CHAMPION;
    }
    if (trainer_class == CLASS_GRUNTM || trainer_class == CLASS_GRUNTF) {
        return SKARROW;
    }
    // Classes with a song of their own are tried before the region, so a gym leader keeps it
    // wherever the battle takes place.
    if (is_durnholt_gym_leader(trainer_class)) {
        return DURNHOLT_GYM_LEADER;
    }
    if (is_quessaly_gym_leader(trainer_class)) {
        return QUESSALY_GYM_LEADER;
    }
    if (trainer_class == Gen2Layout::RIVAL1_CLASS) {
        return RIVAL;
    }
    if (trainer_class == Gen2Layout::RIVAL2_CLASS) {
        // In this class number 3 still gets RIVAL, and number 4 gets CHAMPION.
        return number >= LATE_RIVAL ? CHAMPION : RIVAL;
    }
    return durnholt ? DURNHOLT_TRAINER : QUESSALY_TRAINER;
}

} // namespace

bool region_is_durnholt(int landmark, bool quenloe) {
    const int shift = quenloe ? 0 : 1; // one landmark less before them
    // With quenloe the region runs from 47 to 87, without it from 46 to 86, as the upper bound is
    // left out.
    return landmark != FAST_SHIP - shift && landmark >= FIRST_IN_DURNHOLT - shift &&
           landmark < FINAL_ROAD - shift;
}

int battle_music(const GameData& data, const BattleOccasion& occasion) {
    const int trainer = occasion.trainer_class;
    const bool durnholt = region_is_durnholt(occasion.landmark, data.is_quenloe_profile());
    // This test has to come before the wild one: with trainer class 0 the occasion would otherwise
    // end with an ordinary wild song.
    if (occasion.battle_type == BattleType::HALDRITH ||
        occasion.battle_type == BattleType::ROAMING) {
        return HALDRITH;
    }
    if (trainer <= 0) {
        if (durnholt) {
            return DURNHOLT_WILD;
        }
        // Night changes nothing in Durnholt, where the wild song has already been returned.
        return occasion.time_of_day == NIGHT ? QUESSALY_WILD_NIGHT : QUESSALY_WILD;
    }
    return data.generation() == RomRegistry::GEN1
               ? gen1_trainer_music(trainer)
               : gen2_trainer_music(trainer, occasion.trainer_number, durnholt);
}

int victory_music(int trainer_class) {
    // Negative classes count as wild, just as in battle_music.
    if (trainer_class <= 0) {
        return WILD_VICTORY;
    }
    return is_durnholt_gym_leader(trainer_class) || is_quessaly_gym_leader(trainer_class)
               ? GYM_VICTORY
               : TRAINER_VICTORY;
}

} // namespace tavrel
