#pragma once

#include "game/world/hosts/host_world.h"
#include "game/world/rules/creatures/catch_rules.h"

namespace tavrel {

/// Balls thrown in wild battles. A throw decides, spends the ball, puts a catch into the save and
/// marks the creature index: all of it or nothing. A refused throw spends nothing.
namespace Capture {

struct Thrown : Result, CatchRules::Outcome {
    int ball = 0;
    int quantity = 0;   ///< balls of the kind that are left
    int species = 0;    ///< that was recorded for the catch
    bool known = false; ///< it had been caught before
    Gen2SaveData::Place place;
    bool box_full = false; ///< the catch has filled it
    bool tutorial = false; ///< only shown: nothing is kept
};

/// `thrown.safari_catch_rate` of 0 or more takes a safari ball. `tutorial_lands`: the ball of a
/// lesson catches.
Thrown capture_wild(const HostWorld& host, const BattleMon& wild, const CatchRules::Throw& thrown,
                    bool tutorial_lands = true);

/// In the bug-catching contest. The first catch is held at once; of another the player chooses, and
/// the world's contest_mon takes `mon` if he wants it.
struct ContestThrown : Result, CatchRules::Outcome {
    int quantity = 0;
    ContestMon mon;
    ContestMon held;    ///< the catch before; species 0 for none
    bool known = false; ///< the species had been caught before
};
ContestThrown capture_contest(const HostWorld& host, const BattleMon& wild);

/// Names a catch after the battle.
Result name_captured_mon(const HostWorld& host, const Gen2SaveData::Place& place,
                         const std::string& nickname);

/// Also in a save that is unsound otherwise. In a run that is written at once the disk knows the
/// new name before anything can happen to its bearer.
Result rename_party_mon(const HostWorld& host, int party_index, const std::string& nickname);

/// The rest of the party waits outside the contest: the species of the first who does, or 0.
int contest_drop_off_mons(Gen2SaveData& save);

/// How many came back. Whoever no longer fits into the party goes into a box.
int contest_return_mons(Gen2SaveData& save, const GameData& data);

} // namespace Capture

} // namespace tavrel
