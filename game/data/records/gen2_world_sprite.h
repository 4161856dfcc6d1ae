#pragma once

#include "game/core/record.h"

namespace tavrel {

/// One overworld sprite: a person, a thing, or a creature's menu icon that walks about.
struct Gen2WorldSprite {
    static constexpr int TYPE_WALKING = 1, TYPE_STANDING = 2, TYPE_STILL = 3, TYPE_MON_ICON = 4;
    static constexpr int TILE_BYTES = 16, MON_ICON_TILES = 8;

    int number = 0;
    int address = 0, bank = 0; ///< of its graphics in the cartridge
    int bytes = 0;             ///< their size
    int tiles = 0;
    int sprite_type = TYPE_STILL;
    int default_palette = 0;

    // Icons only.
    int icon_number = 0;
    bool animate_icon_frames = false; ///< walks with its second frame
    int icon_generation = 2;

    static Gen2WorldSprite from_cache(const Record& row);
    static Gen2WorldSprite from_mon_icon(int icon, int generation = 2);

    /// The menu icon that a sprite number from 128 to 162 stands for; 0 for others.
    static int mon_icon_for_sprite(int sprite);

    bool is_walking() const { return sprite_type == TYPE_WALKING; }
};

} // namespace tavrel
