#pragma once

#include <memory>
#include <vector>

#include "game/gen3/field/points.h"
#include "game/gen3/field/request.h"
#include "game/gen3/field/video/sprite_anim.h"

namespace tavrel {

/// How the creature bobs that carries a surfing player.
enum class Gen3Bob { NONE, PLAYER_AND_MON, JUST_MON };

/// A field effect that belongs to an object: grass round its feet, a splash, a shadow, an icon over
/// its head. The object events step it, the object sprites draw it, and whoever started it may hold
/// on to it.
struct Gen3EffectSprite {
    enum class Kind {
        PLAIN,      ///< a shadow, an icon, or nothing that is drawn here
        MAP_EFFECT, ///< stands on the map
        GRASS       ///< the same, and looks whether there is still grass
    };

    Gen3Request request; ///< that announced it: effect, object, local_id, map, at
    Kind kind = Kind::PLAIN;
    int sprite_slot = -1;

    bool has_anim = false;
    Gen3SpriteAnim anim;
    const Gen3EffectGraphics* graphics = nullptr; ///< null if nothing is drawn from a template

    int passes = 0;        ///< frames so far
    int limit = -1;        ///< frames until it ends; -1 for none
    bool follow = false;   ///< ends with its object
    bool unlisted = false; ///< never ends by itself and does not count as running

    Point position; ///< its centre, to which the camera's sprite offset is added
    int priority = 0;
    int subpriority = 0;
    int palette = 0;
    int elevation = -1; ///< gives the subpriority anew in every frame, unless it is -1
    bool invisible = false;

    int y_offset = 0, y_velocity = 0;
    int shadow_size = 0;

    // What it last saw of its object.
    Cell last_cell{-1, -1};
    Point last_position, linked_position;

    // Grass: where it grows, and whether the object has gone.
    Cell cell;
    MapId map;
    bool moved = false;

    int timer = 0;
    bool blinking = false; ///< a track that fades

    // What the player rides on, or floats with.
    Gen3Bob bob = Gen3Bob::NONE;
    int velocity = 0, interval = 0, y2 = 0;
};

/// Shared by identity: a record stays good for who holds it, also when its effect has ended.
using Gen3EffectSprites = std::vector<std::shared_ptr<Gen3EffectSprite>>;

} // namespace tavrel
