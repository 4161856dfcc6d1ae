#pragma once

#include <vector>

#include "game/gen3/field/video/sprite_part.h"

namespace tavrel {

/// What the field's sprites need to know of the weather, which shares their slots and palettes.
class Gen3WeatherView {
public:
    virtual ~Gen3WeatherView() = default;

    /// Colours a sprite palette that has just been loaded.
    virtual void update_sprite_palette(int slot) = 0;

    virtual bool holds_sprite_slot(int slot) const = 0;
    virtual bool draws_with_palette(int slot) const = 0;

    struct Entry {
        int sprite_slot = -1;
        Gen3SpriteEntry sprite;
    };
    virtual std::vector<Entry> sprites() const = 0;
};

} // namespace tavrel
