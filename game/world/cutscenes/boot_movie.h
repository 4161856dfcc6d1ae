#pragma once

#include <memory>
#include <span>

#include "game/core/picture.h"

namespace tavrel {

class GameData;
class SoundPort;

/// A film between a cartridge's notice and its title.
class BootMovie {
public:
    virtual ~BootMovie() = default;

    virtual void advance_frame(SoundPort& sound) = 0;
    virtual bool finished() const = 0;
    virtual void cancel() = 0; ///< the player wants to go on

    virtual Picture picture() = 0;
};

/// How each film is made, in their order. A film that a cartridge lacks is null and skipped.
using MakeBootMovie = std::unique_ptr<BootMovie> (*)(const GameData&);
std::span<const MakeBootMovie> boot_movies();

} // namespace tavrel
