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

/// Which palettes a screen has, and which parts of it have which.
void write_screen_colours(Gen1Kit& kit);

/// Four palettes by their numbers, as the television adapter takes them.
KitBlock palette_packet(std::initializer_list<int> palettes);

/// Rectangles of cells by their corners, and the palette of each.
struct ColourArea {
    int palette, left, top, right, bottom;
};
KitBlock area_packet(std::initializer_list<ColourArea> areas);

void place_tile_lists(Gen1Kit& kit, std::vector<TileList> lists);

} // namespace tavrel::Gen1Topics
