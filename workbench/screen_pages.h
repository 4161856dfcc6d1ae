#pragma once

#include <vector>

#include "game/core/picture.h"

namespace tavrel {
class GameData;
}

namespace tavrel::workbench {

/// The START menu, services, stats, cards, maps, ruins and films, one picture each.
std::vector<Picture> screen_pages(const GameData& data);

} // namespace tavrel::workbench
