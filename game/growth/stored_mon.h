#pragma once

#include <string>

#include "game/data/records/gen2_save_mon.h"

namespace tavrel {

class GameData;

/// What the cartridge makes of a creature that lies in a save.

/// Its nickname, or else the name of its species.
std::string display_name(const Gen2SaveMon& mon, const GameData& data);

/// The name of its species; nobody knows what is in an egg.
std::string species_name(const Gen2SaveMon& mon, const GameData& data);

/// Reckons its stats from species, DVs, training and level.
void calc_stats(Gen2SaveMon& mon, const GameData& data);

/// The stats with which it fights. Training counts from its next level on, and at once for whoever
/// comes out of a box.
StatValues stats_in_battle(const Gen2SaveMon& mon, const GameData& data);

int max_hp(const Gen2SaveMon& mon, const GameData& data);
int max_pp(const Gen2SaveMon& mon, const GameData& data, int slot); ///< 0 beyond the four slots

/// Puts a move into one of the four slots, with full PP and no PP ups.
void set_move(Gen2SaveMon& mon, const GameData& data, int slot, int move);

/// Whether it has to be healed before it fights again. No egg has.
bool has_fainted(const Gen2SaveMon& mon);

/// Full health, no ailment, all PP. An egg stays as it is.
void heal(Gen2SaveMon& mon, const GameData& data);

/// What changes when it is put into a box; where boxes heal, it gets its PP, too.
void deposited(Gen2SaveMon& mon, const GameData& data);

/// What changes whenever it leaves or enters a box.
void boxed(Gen2SaveMon& mon, const GameData& data);

/// The catching rate that a creature of this species keeps; 0 where none does.
int kept_catch_rate(const GameData& data, int species);

} // namespace tavrel
