/*
 * Makes sprite records, from a stored row or for a menu icon, and finds the tile at which a
 * frame's picture starts. Both makers set the type and the tile count, from which
 * frame_tile_offset decides which frames there are to choose from. Mirroring is not part of the
 * offset; frame_is_mirrored tells it separately.
 */
#include "game/data/records/gen2_world_sprite.h"

#include "game/gen2/layout/world/sprites.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

static_assert(Gen2WorldSprite::TILE_BYTES == VellTiles::TILE_BYTES &&
              Gen2WorldSprite::MON_ICON_TILES == Gen2Layout::MON_ICON_TILES);

Gen2WorldSprite Gen2WorldSprite::from_cache(const Record& row) {
    Gen2WorldSprite sprite;
    sprite.number = small_int_of(row, "number");
    sprite.address = small_int_of(row, "address");
    sprite.bank = small_int_of(row, "bank");
    sprite.bytes = small_int_of(row, "bytes");
    // Without a count of its own the size decides, so 192 bytes make 12 tiles; bytes has to be
    // read first.
    sprite.tiles = small_int_of(row, "tiles", sprite.bytes / TILE_BYTES);
    sprite.sprite_type = small_int_of(row, "type", TYPE_STILL);
    sprite.default_palette = small_int_of(row, "palette");
    return sprite;
}

Gen2WorldSprite Gen2WorldSprite::from_mon_icon(int icon, bool is_half) {
    Gen2WorldSprite sprite;
    sprite.number = icon;
    sprite.icon_number = icon;
    sprite.tiles = MON_ICON_TILES;
    sprite.bytes = MON_ICON_TILES * TILE_BYTES;
    sprite.sprite_type = TYPE_MON_ICON;
    sprite.icon_is_half = is_half;
    return sprite;
}

int Gen2WorldSprite::mon_icon_for_sprite(int sprite) {
    constexpr int FIRST = 128;
    constexpr std::uint8_t ICONS[] = {25, 26, 15, 24, 17, 10, 12, 31, 6,  21, 9,  30,
                                      3,  1,  4,  9,  23, 14, 5,  22, 2,  18, 19, 11,
                                      29, 16, 27, 20, 13, 8,  7,  32, 35, 34, 33};
    // The table has 35 entries: 128 gives the first, 25, and 162 the last, 33.
    return sprite < FIRST || sprite >= FIRST + std::ssize(ICONS) ? 0 : ICONS[sprite - FIRST];
}

int Gen2WorldSprite::frame_tile_offset(int facing, int frame) const {
    constexpr int FRAME_TILES = 4, STANDING_TILES = 3 * FRAME_TILES;
    if (sprite_type == TYPE_MON_ICON) {
        // The second picture serves for facing up, and for steps only where animate_icon_frames is
        // set.
        const bool second = facing == FACING_UP || (animate_icon_frames && is_walking_frame(frame));
        return second && tiles >= MON_ICON_TILES ? FRAME_TILES : 0;
    }
    if (tiles <= FRAME_TILES || sprite_type == TYPE_STILL) {
        return 0;
    }
    const int row = std::clamp(facing, FACING_DOWN, FACING_LEFT); // right is left
    // Standing frames fill the first 12 tiles and stepping frames the next 12, so a sprite with
    // fewer than 24 keeps its standing picture while it walks. With 24, row 1 in step starts at 4
    // + 12 = 16.
    const bool steps = is_walking_frame(frame) && tiles >= 2 * STANDING_TILES;
    return row * FRAME_TILES + (steps ? STANDING_TILES : 0);
}

} // namespace tavrel
