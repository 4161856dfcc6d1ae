#pragma once

#include <optional>
#include <string>

#include "game/save/save_data.h"

namespace tavrel {

class Clock;
class GameData;
class ModHooks;
class Random;

/// The record of a new game, with the world as it is before the first step. The opening adds what
/// it asks the player, and then the game is saved. Nothing for an unfit name or slot.
std::optional<Gen2SaveData> create_new_game(const GameData& data, int slot,
                                            const std::string& player_name, Random& random,
                                            std::vector<Gen2SaveData::RunMod> mods = {});

/// Where only a player and his party are known, as after the import of a battery save, all else
/// begins like a new game, by the computer's clock.
void begin_story(Gen2SaveData& save, const GameData& data, const Clock& clock);

/// As a run remembers them, by id.
std::vector<Gen2SaveData::RunMod> mods_in_use(const ModHooks& mods);

/// A game with two creatures, in which the world can be tried out without a save.
std::optional<Gen2SaveData> create_development_save(const GameData& data, int slot,
                                                    const Gen2Rules& rules);

/// Older saves of the first generation know only the cartridge's own number of the player's first
/// creature.
void repair_gen1_starter(Gen2SaveData& save, const GameData& data);

} // namespace tavrel
