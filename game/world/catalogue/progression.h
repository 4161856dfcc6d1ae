#pragma once

#include <map>
#include <memory>
#include <vector>

#include "game/core/record.h"

namespace tavrel {

class GameData;

/// Items and badges that a player is taken to hold from the start.
struct HeldThings {
    std::vector<int> items, badges;
};

/// What can be said of a proposed placement.
struct PlacementVerdict {
    bool ok = false;
    std::string reason;   ///< "missing_catalog" or "unreachable_check"
    int reached = 0;      ///< checks of any kind
    int critical = 0;     ///< badges, and HMs whose moves open ways
    SharedRecord missing; ///< the first critical check that nobody can get, or that gives no more
    Record requirement;   ///< what it lacks; or the badge or item that is nowhere any more
    Record to_record() const;
};

/// Plays a cartridge from the beginning as far as anybody can, without a world: walks where the
/// known moves lead, takes every check that can be taken, lets scripts change what they change.
/// Thereby it tells whether a mod may place things as it wants to.
///
/// Making one reads the whole cartridge; keep it and ask it often. What it is asked changes neither
/// the game nor what other mods placed.
class Gen2WorldProgression {
public:
    using Patches = std::map<std::int64_t, Record>; ///< fields of rows of the catalogue

    /// The library of the data must live longer.
    explicit Gen2WorldProgression(const GameData& data);
    ~Gen2WorldProgression();

    /// Whether a new game still leads to every badge and every HM that opens a way.
    PlacementVerdict validate(const Patches& patches = {}) const;

    /// The checks that can be had, by number.
    std::vector<std::int64_t> reachable(const Patches& patches = {},
                                        const HeldThings& held = {}) const;

private:
    struct Plan;
    class Run;

    std::unique_ptr<const Plan> plan_; ///< null without a catalogue
};

} // namespace tavrel
