#pragma once

#include "game/world/overworld/maps/connected_objects.h"

namespace tavrel {

struct Overworld;

/// The people and things of a map, made from its rows.

/// Loads those of the current map. With `carry` everybody goes on with what he was doing, and the
/// player keeps his emote; where somebody was moved to he stays either way.
void load_objects(Overworld& world, bool carry = false);

/// Another sprite for one of them, until the map is left; false for an object or a sprite that does
/// not exist.
bool set_object_sprite(Overworld& world, int index, int sprite);

/// The people and things of the maps around: `active` tells who is there now. Looked for once.
const std::vector<ConnectedObject>& connected_map_objects(Overworld& world);

/// The sprite to draw: some numbers stand for others, and some for whoever is in the day care.
int resolved_sprite(const Overworld& world, int sprite);

} // namespace tavrel
