#pragma once

#include "game/data/records/map_place.h"

namespace tavrel {

struct Ground;
struct Overworld;

/// What lies on a cell in the first generation, by its tiles; -1 for none.

/// The lower left tile of a cell, which decides where one can walk and where grass is drawn; beyond
/// the edge that of the border.
int gen1_tile_drawn_at(const Ground& ground, Cell cell);

/// The lower right one, which decides what lives there.
int gen1_encounter_tile_at(const Ground& ground, Cell cell);

/// The tile that the handheld's screen shows in a column and row.
int gen1_screen_tile(Overworld& world, int column, int row);

/// Whether a step there may bring a meeting: not onto doors, warps and a map's last column and row.
bool gen1_encounter_step_open(const Ground& ground, Cell cell);

/// How often something wild appears on a cell; 0 for never.
int gen1_encounter_rate_at(const Ground& ground, Cell cell);

/// Grass hides the feet of whoever stands there. Any generation.
bool in_grass(const Ground& ground, Cell cell);

} // namespace tavrel
