#pragma once

#include <span>

#include "game/battle/rules/battle_event.h"
#include "game/growth/party.h"

namespace tavrel {

class Random;

/// When second-generation trainers use their items, and what those do.
namespace Gen2AIItems {

/// The item to use now, or 0. `flags` tell how the trainer deals with items.
int choose(const BattleMon& user, std::span<const int> items, int flags, Random& random);

/// Only a trainer whose strongest is fighting spends items.
bool is_highest_level(const Party& party);

ItemEffect apply(BattleMon& user, int item);

/// Its sound plays before the line that tells of it.
bool sound_comes_first(int item);

} // namespace Gen2AIItems

} // namespace tavrel
