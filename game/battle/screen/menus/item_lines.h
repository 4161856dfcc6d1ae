#pragma once

#include <string>

#include "game/battle/rules/battle_event.h"

namespace tavrel {

/// What a medicine has done to a member, as the player reads it; empty if that needs no words.
std::string item_line(const GameData& data, int item, const std::string& name,
                      const ItemEffect& effect);

} // namespace tavrel
