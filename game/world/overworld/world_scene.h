#pragma once

#include "game/render/world/palettes.h"
#include "game/render/world/world_scene.h"

namespace tavrel {

struct Overworld;

/// What the running overworld shows now. It lives no longer than the world stays as it is. Actors
/// of mods are added by those who know them.
WorldScene world_scene(Overworld& world);

/// The same for any part of the map, without the player: a picture of a place.
WorldScene world_scene(Overworld& world, PointF corner, Size view);

/// The light on the map, before any fade.
Gen2WorldPalette::Light world_light(const Overworld& world);

} // namespace tavrel
