#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/battle/rules/battle.h"
#include "game/battle/rules/trainer_party.h"
#include "game/data/records/gen2_save_mon.h"
#include "game/data/records/map_place.h"

namespace tavrel {

class ModHooks;
struct BattleSetup;
struct EncounterRequest;

/// A battle that the world wants, whoever asks for it: the grass, a script, the link cable, a mod.
/// The battle's screen keeps it until the end.
struct BattleWish {
    enum class Kind { WILD, TRAINER, BATTLE_TOWER, LINK };

    Kind kind = Kind::WILD;
    int battle_type = BattleType::NORMAL;
    int gen1_type = 0;     ///< first generation: the cartridge's own type
    bool tutorial = false; ///< a lesson: the teacher's party fights if the player has none

    // Wild
    int species = 0, level = 0;
    std::optional<int> dvs, hp, status; ///< given ones are not rolled
    bool asleep = false;
    std::string method; ///< how it was met, for mods
    MapId map{-1, -1};
    int player_id = 0;          ///< decides how long a fish is
    int unlocked_glyvanes = -1; ///< a bit for each group of letters; -1 or 0 for all
    bool gen1_ghost = false;    ///< nobody can tell what it is
    std::string mod_tag;        ///< of the mod that put it there

    // Trainers; in the tower and over the cable the party comes along
    int trainer_class = 0, trainer_index = 0;
    TrainerPartyContext trainer_moves;
    std::vector<Gen2SaveMon> enemy_party;
    bool corvallo_cup = false; ///< first generation

    bool against_trainer() const { return kind != Kind::WILD; }
};

BattleWish wish_of(const EncounterRequest& encounter);
BattleWish wish_of(const BattleSetup& asked);

/// The individual values of a wild creature. Draws as often as the cartridge did.
int wild_dvs(const BattleWish& wish, Random& random, ModHooks* mods = nullptr);

/// What a wild creature holds, 0 for nothing.
int wild_held_item(const GameData& data, const BattleWish& wish, Random& random);

/// A wild creature as a mod proposes it. The reason of a refusal says what is wrong with it.
struct ModWild : Result {
    BattleWish wish;
};
ModWild mod_wild(const GameData& data, const Record& answer);

/// The number of the song that it begins with.
int battle_music(const BattleWish& wish, int landmark, int time_of_day, const GameData& data);

} // namespace tavrel
