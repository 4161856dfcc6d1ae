#pragma once

#include <optional>

#include "game/core/picture.h"

namespace tavrel {

class GameData;

/// The notice with which the second generation starts; nothing for a cartridge without one.
std::optional<Picture> copyright_picture(const GameData& data);

} // namespace tavrel
