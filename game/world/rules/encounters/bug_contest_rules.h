#pragma once

#include <optional>
#include <span>
#include <vector>

#include "game/world/rules/encounters/wild_encounters.h"
#include "game/world/state/world_records.h"

namespace tavrel {

/// The bug-catching contest of the second generation: what is met in the park, what a catch is
/// worth, who wins.
namespace Gen2WorldBugContest {

inline constexpr int BALLS = 20, MINUTES = 20;
inline constexpr int PLAYER_ID = 1; ///< the others are their index plus 2
inline constexpr int NUM_CONTESTANTS = 10, CONTESTANTS_WITHDRAWN = 5;

/// Uses the music, the tag, the repel and `forced` of the conditions.
std::optional<EncounterRequest> resolve(const GameData& data, bool long_grass,
                                        const Gen2WorldEncounter::Conditions& conditions,
                                        Random& random);
std::vector<Gen2WorldEncounter::Slot> active_slots(const GameData& data);

int score(const ContestMon& mon);

struct Placing {
    int id = 0, species = 0, score = 0;
    bool operator==(const Placing&) const = default;
};
struct Judgement {
    std::vector<Placing> placings; ///< the best three, the best first
    int player_place = 0;          ///< 1 to 3, or 0
};

/// Whoever enters later wins a tie, and the player enters last.
Judgement judge(const GameData& data, int species, int score, const std::vector<int>& withdrawn,
                Random& random);

/// Contestants who stay away, by their index.
std::vector<int> select_withdrawn(Random& random);

/// Negative once the time is up, and without a start.
int seconds_remaining(const std::optional<ContestStart>& start, const ContestStart& now);
int minutes_remaining(const std::optional<ContestStart>& start, const ContestStart& now);

} // namespace Gen2WorldBugContest
} // namespace tavrel
