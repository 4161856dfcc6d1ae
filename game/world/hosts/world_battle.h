#pragma once

#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "game/battle/rules/prize.h"
#include "game/world/hosts/battle_wish.h"
#include "game/world/hosts/host_world.h"
#include "game/world/script/battle_request.h"

namespace tavrel {

/// Battles of the world: how they begin, and what they leave in the save.

/// The reason of a failure: NOBODY_CAN_FIGHT, "invalid_trainer"...
struct PreparedBattle : Result {
    static constexpr const char* NOBODY_CAN_FIGHT = "missing_player_party";

    BattleWish wish; ///< with what the world added
    std::unique_ptr<Battle> battle;
};

/// Whether a loss there is for good: in play's own battles of a run with one catch per area, but
/// not in the tower, over the cable or in a lesson. Battle::losses_last tells it to the rules.
bool losses_last(const Gen2Rules& rules, const BattleWish& wish);

/// The battle with all that the world knows of it; it draws from the host's source of chance. A
/// world without a save fights with a party of its own.
PreparedBattle prepare_battle(const HostWorld& host, BattleWish wish);

/// A party for whoever has none: species in a row, from CreatureHabits::stand_in on.
std::optional<Party> fallback_party(const GameData& data, const Gen2Rules& rules, int species = 0,
                                    int level = 5, int size = 2);

/// What the player has earned.
struct Earnings {
    int wallet = 0, mom = 0;
    int prize_shown = 0; ///< 0: no prize
    PrizeMoney::Line prize_line = PrizeMoney::Line::KEPT_IT_ALL;
    int pay_day = 0; ///< coins that lay about

    bool any() const { return wallet > 0 || mom > 0; }
};

/// A catch counts as won, too.
Earnings earnings(const Battle& battle, const Gen2WorldState& state, bool won, bool caught = false);

/// Adds the money to a world. commit_battle() does so for the world in the save; the one that is
/// played gets it when the battle has closed.
void credit(Gen2WorldState& state, const Earnings& earned);

/// Keeps the party as the battle left it, and the money. A save without a slot stays as it is.
Result commit_battle(const HostWorld& host, const Battle& battle, const Earnings& earned);

/// The enemy who was on the field, as it really is.
struct EnemyLeft {
    int species = 0, hp = 0, dvs = 0, level = 0, status = 0;
};
EnemyLeft enemy_left(const Battle& battle);

/// How a battle ended, for the overworld and for mods.
struct BattleReport : Result {
    BattleOutcome outcome = BattleOutcome::CANCELLED;
    BattleWish wish;
    bool save_written = false;
    bool roamers_move = false;
    EnemyLeft enemy;
    Earnings earned;
    std::optional<int> gen1_result;         ///< first generation, as gen1_result_of() has them
    std::vector<int> evolvable;             ///< battlers that have grown, if the player won
    int player_active = 0;                  ///< the species on the field then
    std::optional<BattleRecovery> recovery; ///< if the player lost
};

/// Ends a battle that a mod fought in the screen's place. `levels_before` are the battlers'.
BattleReport end_taken_over_battle(const HostWorld& host, Battle& battle, const BattleWish& wish,
                                   BattleOutcome outcome, std::span<const int> levels_before);

/// What mods hear of the end; empty if it failed.
Record ended_event(const BattleReport& report, MapId map);

} // namespace tavrel
