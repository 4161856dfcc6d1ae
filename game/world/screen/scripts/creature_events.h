#pragma once

#include <vector>

#include "game/growth/evolution.h"
#include "game/world/rules/creatures/party_steps.h"
#include "game/world/screen/screen_state.h"

namespace tavrel {

struct TradeScene;
struct WorldStage;
namespace requests {
struct ContestMon;
struct Diploma;
struct Gift;
struct Nickname;
struct PartyPrint;
struct Printer;
struct RivalName;
} // namespace requests

/// What happens to creatures before the player's eyes, each on a screen over the map.

/// Members of the party evolve, unless the player stops them, and learn what they can then. Without
/// plans `after` follows at once.
void show_evolutions(WorldStage& stage, std::vector<EvolutionPlan> plans, Then after);

/// The same for one that a trade has brought. It has evolved already, and only learns what it had
/// no room for.
void show_trade_evolution(WorldStage& stage, const TradeScene& trade, Then after);

/// Eggs have hatched.
void show_hatching(WorldStage& stage, std::vector<Hatched> hatched);

// Names that a waiting script wants. False if nobody is asked.

bool name_gift(WorldStage& stage, const requests::Gift& gift);
bool name_contest_mon(WorldStage& stage, const requests::ContestMon& asked);
bool name_rival(WorldStage& stage, const requests::RivalName& rival);
bool name_member(WorldStage& stage, const requests::Nickname& asked);

/// The diploma for a whole index, for the script that waits. False where there is none.
bool show_diploma(WorldStage& stage, const requests::Diploma& asked);
bool print_member(WorldStage& stage, const requests::PartyPrint& photo);
bool show_print(WorldStage& stage, const requests::Printer& print);

} // namespace tavrel
