#pragma once

#include <vector>

#include "game/data/records/map_place.h"

namespace tavrel {

struct Ground;

/// The ground as it is drawn: beyond the edge lie the next maps and the border, where ground.h sees
/// nothing but walls. For tools and mods that look at a map as a whole.

int drawn_code_at(const Ground& ground, Cell cell);
int drawn_permission_at(const Ground& ground, Cell cell);
bool is_door_at(const Ground& ground, Cell cell);

/// The directions in which one hops off a cell: down, up, left, right.
std::vector<Cell> ledge_hops_at(const Ground& ground, Cell cell);

} // namespace tavrel
