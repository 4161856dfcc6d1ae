#pragma once

#include "game/render/world/palettes.h"
#include "game/render/world/world_scene.h"

namespace tavrel {

struct Overworld;

/// What the running overworld shows now. It lives no longer than the world stays as it is. Actors
/// of mods are added by those who know them.
WorldScene world_scene(Overworld& world);

/// The whole map with all its people, but without the player.
WorldScene map_scene(Overworld& world);

/// The light on the map, before any fade.
Gen2WorldPalette::Light world_light(const Overworld& world);

} // namespace tavrel
