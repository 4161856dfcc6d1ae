#pragma once

#include "game/data/graphics/palettes.h"
#include "game/render/world/world_scene.h"

namespace tavrel {

struct Overworld;

/// What the running overworld shows now. It lives no longer than the world stays as it is. Actors
/// of mods are added by those who know them. `reach`: pixels beyond the view in which people of the
/// maps around are wanted, too. `sway`: those by which lines of the ground may move sideways.
WorldScene world_scene(Overworld& world, int reach = 0, int sway = 0);

/// The whole map with all its people, but without the player.
WorldScene map_scene(Overworld& world);

/// The light on the map, before any fade.
Gen2WorldPalette::Light world_light(const Overworld& world);

} // namespace tavrel
