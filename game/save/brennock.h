#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/core/bounded.h"
#include "game/core/record.h"
#include "game/core/short_text.h"
#include "game/data/records/gen2_save_mon.h"
#include "game/growth/experience.h"

namespace tavrel {

class GameData;
class Gen2SaveData;

/// The record of a run in which each area gives one catch and a fainted creature is gone for good.
/// Empty in every other run. An area is the landmark of the map.
struct Gen2Brennock {
    static constexpr int MAX_GRAVEYARD = 36;
    static constexpr const char *ENDED_WIPED = "wiped", *CAUSE_BATTLE = "battle",
                                *CAUSE_POISON = "poison";

    /// The first creature that was met in an area.
    struct Area {
        Natural species;
        bool caught = false;

        static void fields(auto& self, auto&& field) {
            field("species", self.species);
            field("caught", self.caught);
        }
        bool operator==(const Area&) const = default;
    };

    struct Grave {
        Natural species;
        ShortText<Gen2SaveMon::MAX_NICKNAME> nickname;
        Clamped<1, Gen2Experience::MAX_LEVEL> level;
        std::string cause = CAUSE_BATTLE;
        Natural landmark;

        static void fields(auto& self, auto&& field) {
            field("species", self.species);
            field("nickname", self.nickname);
            field("level", self.level);
            field("cause", self.cause);
            field("landmark", self.landmark);
        }
        bool operator==(const Grave&) const = default;
    };

    struct End {
        std::string reason = ENDED_WIPED;
        Natural landmark, day; ///< the day of the week

        static void fields(auto& self, auto&& field) {
            field("reason", self.reason);
            field("landmark", self.landmark);
            field("day", self.day);
        }
        bool operator==(const End&) const = default;
    };

    std::map<int, Area> areas;
    std::vector<Grave> graveyard; ///< the latest losses, the oldest of them first
    std::optional<End> ended;

    bool run_over() const { return ended.has_value(); }
    void end_run(int landmark, int day); ///< once and for all

    // A negative landmark counts as 0, but cannot be claimed.

    bool area_spent(int landmark) const;

    /// False if the area had its encounter.
    bool claim_area(int landmark, int species);
    void note_caught(int landmark);

    /// Moves the fainted members of the save's party to its graveyard; eggs stay. The new graves.
    static std::vector<Grave> reap(Gen2SaveData& save, const std::string& cause, int landmark);

    /// Does that to a save that goes to the disk in the middle of a battle, which itself still
    /// counts the places of its party. With the last one the run is over, unless a contest runs.
    /// False if nobody has fainted.
    static bool bury_fallen(Gen2SaveData& save, const GameData& data);

    // What the player reads.

    static std::string grave_name(const GameData& data, const Grave& grave);
    static std::string death_text(const std::string& name);
    static std::string run_over_text(const std::string& player_name);
    static std::string area_spent_text(const std::string& area_name);

    Record to_record() const; ///< empty where there is nothing to tell
    static Gen2Brennock from_record(const Value& stored);
    bool operator==(const Gen2Brennock&) const = default;
};

} // namespace tavrel
