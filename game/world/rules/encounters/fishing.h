#pragma once

#include <array>
#include <optional>
#include <string_view>

#include "game/world/rules/encounters/encounter_request.h"

namespace tavrel {

class GameData;
class Random;
struct FishingGroup;

/// What bites among the fish of a group.
std::optional<EncounterRequest> resolve_fishing(const GameData& data, const FishingGroup& group,
                                                EncounterMethod rod, int time_of_day,
                                                Random& random, bool forced = false);

inline constexpr std::array FISHING_RODS = {EncounterMethod::OLD_ROD, EncounterMethod::GOOD_ROD,
                                            EncounterMethod::SUPER_ROD};

/// One cast of the rod: it decides at once what bites, and the player learns it button by button.
class Gen2WorldFishing {
public:
    enum class State { IDLE, CASTING, BITE };

    State state() const { return state_; }
    bool is_busy() const { return state_ != State::IDLE; }

    /// Throws the line with what resolve_fishing() found; false while another cast is under way.
    /// `no_fish` says that nothing lives there at all.
    bool begin(std::optional<EncounterRequest> encounter, bool no_fish = false);

    enum class Step { NOT_STARTED, NO_FISH, NO_BITE, BITE, BATTLE };
    struct Outcome {
        Step step = Step::NOT_STARTED;
        std::optional<EncounterRequest> encounter; ///< BITE and BATTLE
    };
    Outcome advance();

    void cancel() { *this = {}; }

private:
    State state_ = State::IDLE;
    std::optional<EncounterRequest> encounter_;
    bool no_fish_ = false;
};

} // namespace tavrel
