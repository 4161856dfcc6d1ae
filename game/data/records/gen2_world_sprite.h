#pragma once

#include "game/core/record.h"
#include "game/data/records/map_place.h"

namespace tavrel {

/// One overworld sprite: a person, a thing, or a creature's menu icon that walks about.
struct Gen2WorldSprite {
    static constexpr int TYPE_WALKING = 1, TYPE_STANDING = 2, TYPE_STILL = 3, TYPE_MON_ICON = 4;
    static constexpr int TILE_BYTES = 16, MON_ICON_TILES = 8;

    // Sprites that rules name
    static constexpr int SPRITE_PLAYER = 1, SPRITE_PLAYER_BIKE = 2;
    static constexpr int SPRITE_NERRA = 96, SPRITE_NERRA_BIKE = 97;
    static constexpr int SPRITE_SURF = 83, SPRITE_SURFING_ZUMBREL = 52;
    static constexpr int SPRITE_PUPNAP = 60; ///< on which the first generation surfs
    static constexpr int SPRITE_ZUMBREL_FOLLOWER = 61;
    static constexpr int PAL_NPC_RED = 8, PAL_NPC_BLUE = 9; ///< of the boy and the girl

    /// How a doll of two by two cells is put together: from a mirrored half or a whole picture.
    static constexpr int BIG_SHAPE_NONE = 0, BIG_SHAPE_SYMMETRIC = 1, BIG_SHAPE_ASYMMETRIC = 2;

    int number = 0;
    int address = 0, bank = 0; ///< of its graphics in the cartridge
    int bytes = 0;             ///< their size
    int tiles = 0;
    int sprite_type = TYPE_STILL;
    int default_palette = 0;

    // Icons only.
    int icon_number = 0;
    bool animate_icon_frames = false; ///< walks with its second frame
    bool icon_is_half = false;        ///< as most of the first generation, and mirrored

    static Gen2WorldSprite from_cache(const Record& row);
    static Gen2WorldSprite from_mon_icon(int icon, bool is_half = false);

    /// The menu icon that a sprite number from 128 to 162 stands for; 0 for others.
    static int mon_icon_for_sprite(int sprite);

    /// The girl's and the boy's sprites.
    static constexpr int player_normal_sprite(bool female) {
        return female ? SPRITE_NERRA : SPRITE_PLAYER;
    }
    static constexpr int player_bike_sprite(bool female) {
        return female ? SPRITE_NERRA_BIKE : SPRITE_PLAYER_BIKE;
    }

    static constexpr int player_palette(bool female) { return female ? PAL_NPC_BLUE : PAL_NPC_RED; }

    static constexpr int big_doll_shape(int sprite) {
        return sprite == 51 || sprite == 71 ? BIG_SHAPE_SYMMETRIC : BIG_SHAPE_ASYMMETRIC;
    }

    bool is_walking() const { return sprite_type == TYPE_WALKING; }

    // Frames are 16 x 16 pixels of four tiles. 0 and 2 stand, 1 and 3 step with the one foot and
    // the other; what lies beyond counts as the nearest.

    static constexpr bool is_walking_frame(int frame) { return frame == 1 || frame >= 3; }

    /// Who looks right is who looks left, mirrored; so is the other foot seen from front and back.
    static constexpr bool frame_is_mirrored(int facing, int frame) {
        return facing == FACING_RIGHT ||
               (frame >= 3 && (facing == FACING_DOWN || facing == FACING_UP));
    }

    /// The first of the frame's tiles.
    int frame_tile_offset(int facing, int frame) const;
};

} // namespace tavrel
