#pragma once

#include <functional>
#include <memory>

#include "game/core/picture.h"
#include "game/world/cutscenes/movie.h"

namespace tavrel {

class GameData;

/// A movie between a cartridge's notice and its title, and how to draw it.
struct BootFilm {
    std::unique_ptr<Movie> movie; ///< null: the cartridge has none
    std::function<Picture()> picture;
};

BootFilm studio_film(const GameData& data);
BootFilm opening_film(const GameData& data);

} // namespace tavrel
