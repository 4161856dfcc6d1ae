#pragma once

#include <vector>

#include "game/gen3/field/video/sprite_part.h"

namespace tavrel {

/// How the whole screen goes dark or bright, or comes back. Numbered as scripts do it.
enum class Gen3ScreenFade { FROM_BLACK, TO_BLACK, FROM_WHITE, TO_WHITE };

/// What the field's sprites need to know of the weather, which shares their slots and palettes.
class Gen3WeatherView {
public:
    virtual ~Gen3WeatherView() = default;

    /// Fades the screen from how the weather colours it, or to that.
    virtual void fade_screen(Gen3ScreenFade fade, int delay = 0) = 0;

    /// Keeps its hands off one sprite palette, until it gets it back.
    virtual void preserve_sprite_palette(int slot) = 0;
    virtual void reset_preserved() = 0;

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
