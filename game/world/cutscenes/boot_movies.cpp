#include "game/world/cutscenes/boot_movie.h"

namespace tavrel {

/// The studio's film and the openings take their places here as they are built.
std::span<const MakeBootMovie> boot_movies() {
    return {};
}

} // namespace tavrel
