/*
 * Picks the player's picture and colours in one of three ways, according to the generation and the
 * profile of the game data; only the last way takes notice of whether the player is female.
 */
#include "game/render/picture/player_portrait.h"

#include "game/core/handheld.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/tile_strip.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

PlayerPortrait player_portrait(const GameData& data, bool female) {
    constexpr int PLAYER_CLASS = 12, SIDE = Gen2PicImage::FRONTPIC_TILES;
    const PictureData& pictures = data.pictures();
    if (data.generation() == RomRegistry::GEN1) {
        return {pictures.picture_pixels(pictures.player_frontpic()), {}};
    }
    if (!data.is_quenloe_profile()) {
        return {pictures.picture_pixels(pictures.trainer_pic(PLAYER_CLASS)),
                data.trainers().trainer_class(PLAYER_CLASS).palette};
    }
    const TileStrip tiles(
        pictures.tile_indices(female ? "intro_player_female" : "intro_player_male"), SIDE * SIDE);
    PlayerPortrait portrait{{}, data.palettes().card_palette(female ? 1 : 0)};
    // Without tiles the shades stay an empty buffer, while the colours are still handed over.
    if (tiles.tiles > 0) {
        portrait.shades = PixelBuffer(SIDE * TILE, SIDE * TILE);
        for (int tile = 0; tile < SIDE * SIDE; ++tile) {
            // These tiles are laid row by row, unlike the column order of the front picture's box:
            // tile 9 goes to column 2, row 1.
            tiles.draw(tile, portrait.shades, {tile % SIDE * TILE, tile / SIDE * TILE});
        }
    }
    return portrait;
}

} // namespace tavrel
