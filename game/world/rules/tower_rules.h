#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/numbers.h"
#include "game/data/records/gen2_save_mon.h"
#include "game/world/state/party_summary.h"

namespace tavrel {

class GameData;
class Random;
struct Gen2BattleTower;

/// The battle tower of the third second-generation edition: who may enter, who waits there, what
/// they say and what can be won.
namespace TowerRules {

inline constexpr int PRE_HALL_OF_FAME_GROUPS = 4;

/// Levels up to ten times the group may enter.
constexpr int group_level(int group) {
    return group * 10;
}

/// The names of the texts that say what is wrong with a party; none if it may enter.
std::vector<std::string_view> rule_failures(const PartySummary& party);

/// The first member whose level is too high for a group; the first that is too strong for its
/// level. -1 for none.
int level_check(const PartySummary& party, int group);
int ubers_check(const PartySummary& party, int group);

struct Opponent {
    int trainer = 0, trainer_class = 0;
    std::string name;
    std::vector<Gen2SaveMon> mons;
};

/// Draws the next opponent and notes him in the tower's record. Nobody without the cartridge's
/// tables.
std::optional<Opponent> load_opponent(const GameData& data, Gen2BattleTower& tower, Random& random);

int class_sprite(const GameData& data, int trainer_class);

/// What a trainer says. Words at the end of a battle belong to the greeting, so the line is
/// remembered.
enum LineKind { GREETING, LOSS, WIN };
struct Line {
    int index = 0;
    std::string text;
};
Line trainer_line(const GameData& data, int trainer_class, LineKind kind, int remembered,
                  Random& random);

/// Carries out what the tower's scripts ask of its record; -1 if there is no answer. `pocket` holds
/// the items of the item pocket.
int act(Gen2BattleTower& tower, int action, const PartySummary& party, const Counts& pocket,
        Random& random);

} // namespace TowerRules

} // namespace tavrel
