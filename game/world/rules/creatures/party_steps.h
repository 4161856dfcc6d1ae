#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/world/rules/creatures/caught_data.h"

namespace tavrel {

class Gen2SaveData;
class Gen2WorldState;
class Random;

/// What walking and time do to the party: eggs, poison, friendship, and the creatures' virus. All
/// of it changes the save at once.

bool party_has_fit_mon(const Gen2SaveData& save);

/// Each walked half cycle pleases everybody. Who is happier now.
std::vector<int> apply_step_happiness(Gen2SaveData& save, int times = 1);

/// The first egg that is due, or -1.
int apply_egg_steps(Gen2SaveData& save, int times = 1);

struct PoisonPass {
    std::vector<int> damaged, fainted; ///< places in the party
    bool sfx = false;                  ///< it is heard
    std::vector<std::string> texts;    ///< one for each who fainted
    bool whiteout = false;             ///< nobody can go on
};
PoisonPass apply_poison_step(const GameData& data, Gen2SaveData& save);

std::string poison_faint_text(std::string_view name);
std::string whited_out_text(std::string_view player_name);

// Hatching

struct Hatched {
    int party_index = -1, species = 0, level = 0;
    std::string nickname;
    int dvs = 0;
    bool shiny = false;
};

/// Nothing for a member that is no egg or not due. The species counts as caught.
std::optional<Hatched> hatch_egg(const GameData& data, Gen2WorldState& state, Gen2SaveData& save,
                                 int party_index, CaughtData caught);

// The virus: a strain, and the days for which it can still spread.

struct AfterBattle {
    int berry_juice_index = -1; ///< whose berry has turned
    int vellrus_index = -1;     ///< who has just caught the virus
};

/// After a battle that was won, or a catch.
AfterBattle give_vellrus_and_convert_berries(const GameData& data, const Gen2WorldState& state,
                                             Gen2SaveData& save, Random& random);

/// Whether anybody carried it.
bool apply_vellrus_tick(Gen2SaveData& save, int days);

} // namespace tavrel
