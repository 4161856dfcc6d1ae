#pragma once

#include "cartridge_kit/gen1/gen1_kit.h"
#include "cartridge_kit/gen2/screens/screen_art.h"

namespace tavrel::Gen1Topics {

/// Tiles that screens know by the number of their list: three poses of a fighter, a handheld and a
/// cable.
struct TileList {
    int number, columns, rows;
    Bytes tiles;
};

// The parts of write_movies(), in the order in which they are seen.

/// The legal notice, which comes again in the credits, the studio's star, and the fight.
void write_notice(Gen1Kit& kit, const ScreenArt& art);
void write_splash(Gen1Kit& kit, const ScreenArt& art);
void write_fight(Gen1Kit& kit, const ScreenArt& art, std::vector<TileList>& lists);

void write_title(Gen1Kit& kit, const ScreenArt& art);
void write_trade_movie(Gen1Kit& kit, const ScreenArt& art, std::vector<TileList>& lists);
void write_credits(Gen1Kit& kit);

/// What the third edition has in place of the fight and the guests of the title.
void write_third_movie(Gen1Kit& kit, const ScreenArt& art);
void write_third_title(Gen1Kit& kit, const ScreenArt& art);

PixelBuffer copyright_sign();

void place_tile_lists(Gen1Kit& kit, std::vector<TileList> lists);

} // namespace tavrel::Gen1Topics
