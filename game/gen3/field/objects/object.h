#pragma once

#include <array>
#include <memory>
#include <optional>

#include "game/core/bounded.h"
#include "game/gen3/field/objects/effect_sprite.h"
#include "game/gen3/field/points.h"
#include "game/gen3/field/video/affine_anim.h"
#include "game/gen3/field/video/sprite_anim.h"

namespace tavrel {

/// A person, a creature or a thing on the third generation's field, the player included: where it
/// stands, where it goes, what it is doing and how it is drawn. Cells are grid cells.
///
/// It has a slot of the object events for as long as it is active. Hold the slot, not a reference,
/// across anything that may spawn another one.
struct Gen3Object {
    static constexpr int PLAYER = 255; ///< the player's local id

    bool active = false;
    bool is_player = false;
    bool tracked_by_camera = false;

    // Who it is: no two active objects have the same local id and map.
    Byte local_id{PLAYER};
    MapId map{255, 255};
    Byte graphics_id;
    int movement_type = 0;
    Byte trainer_type;
    Byte trainer_range; ///< how far a trainer sees, or the number of a berry tree

    // Where it is. During a step it stands on `current`, where it goes, and still takes up
    // `previous`.
    Cell initial, current, previous;
    Cell movement_range; ///< from `initial`; 0 is no limit on that axis
    int current_elevation = 0;
    int previous_elevation = 0; ///< the last that was not 0: it decides how the object is drawn
    Gen3Direction facing = NOWHERE;
    Gen3Direction movement_direction = NOWHERE; ///< of the last movement that was asked for
    Gen3Direction previous_movement_direction = NOWHERE;
    Byte current_behavior, previous_behavior; ///< of the two cells: see Gen3Behavior

    bool facing_locked = false; ///< it looks the same way wherever it goes
    bool invisible = false;
    bool frozen = false;           ///< does nothing by itself
    bool freeze_when_idle = false; ///< as soon as the step is over that it is in
    bool inanimate = false;        ///< steps do not change its picture
    bool fixed_priority = false;
    bool disable_jump_landing_effect = false;
    bool hide_reflection = false;
    bool disable_anim = false; ///< its animation stops at the end of this frame
    bool enable_anim = false;  ///< and goes on at the start of the next

    // What belongs to it on the ground.
    bool trigger_ground_effects = true;
    bool has_shadow = false, has_reflection = false;
    bool in_short_grass = false, in_flowing_water = false, in_sand_pile = false,
         in_hot_springs = false;

    // A movement by its number: one that its type has chosen, or one that somebody has given it.
    // See Gen3ObjectEvents.
    int movement_action = -1;
    int movement_frame = 0, action_step = 0;
    bool single_movement_active = false;
    bool held_movement_active = false, held_movement_finished = false;
    bool held_action_done = false; ///< its frames are over, but it still holds the object
    bool has_orders = false;       ///< a script has moved it since it came: see Gen3ScriptMovements
    std::array<int, 8> sprite_data{};

    // What its movement type is about.
    int movement_state = 0;
    int direction_sequence_index = 0;
    Word movement_delay;
    int player_copyable_movement = 0; ///< the player's: what copying objects do after it

    // How it is drawn.
    Point pixel_position;
    int x2 = 0, jump_y = 0;               ///< added to it
    std::optional<Point> screen_position; ///< stands there, wherever the camera is
    Gen3SpriteAnim anim;
    Gen3AffineAnim affine;
    int affine_anim = -1; ///< its sequence; -1 for none
    bool affine_anim_paused = false;
    bool anim_paused_backup = false, affine_anim_paused_backup = false;
    int priority = 2;
    Byte subpriority;
    int palette_num = 0;
    int subsprite_table = 0;
    bool subsprites = false; ///< it is drawn in parts
    bool off_screen = false;
    bool sprite_invisible = false; ///< hidden or off screen

    bool buried_initialized = false;
    bool berry_initialized = false, berry_sparkling = false, berry_just_picked = false;

    /// Something to hide behind, shown by an effect.
    struct Disguise {
        bool spawned = false;
        int effect = 0;
        int state = 0, frame = 0;
        bool ready = false; ///< can be thrown off
    };
    Disguise disguise;

    /// The player's: what it rides on, or floats with.
    std::shared_ptr<Gen3EffectSprite> field_effect_sprite;
};

} // namespace tavrel
