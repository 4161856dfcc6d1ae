#pragma once

#include <memory>
#include <vector>

#include "game/gen3/field/objects/actions.h"
#include "game/gen3/field/objects/collision.h"
#include "game/gen3/field/objects/object_sprites.h"
#include "game/gen3/field/objects/object_stage.h"
#include "game/gen3/field/runner.h"

namespace tavrel {

/// What an object is doing under somebody's orders.
enum class Gen3Held { RUNNING, FINISHED, NONE };

/// The objects of the field's map: makes them from templates as they come into view, moves them
/// frame by frame, and shows what their feet do to the ground.
///
/// Who wants an object to do something gives it movements, one after another:
///
///     if (objects.clear_held_if_finished(object) != Gen3Held::RUNNING) {
///         objects.hold(object, gen3_action(group, Gen3Action::WALK, NORTH));
///     }
///
/// A finished movement stays with its object until it is cleared: the object keeps still and takes
/// no other. Its own movements rest as long.
class Gen3ObjectEvents {
public:
    /// For the camera's map. Without a palette store it makes its own.
    Gen3ObjectEvents(std::shared_ptr<Gen3FieldCamera> camera, std::shared_ptr<Gen3EventData> events,
                     std::shared_ptr<Gen3Palette> palette = nullptr);
    ~Gen3ObjectEvents();

    Gen3ObjectStage& stage() { return stage_; }
    Gen3FieldCamera& camera() { return *stage_.camera; }
    Gen3EventData& events() { return *stage_.events; }
    Gen3ObjectSprites& sprites() { return sprites_; }
    Gen3Group group() const { return stage_.group; }
    Gen3FieldRunners runners;

    /// One frame of everything here. Dashing players are seen by more trainers; objects that copy
    /// the player begin while it is between two cells.
    Gen3Requests step_movements(bool player_dashing = false, bool player_centered = false);

    // Objects come and go.

    void load_templates();
    void spawn_in_view();

    /// Once after each cell that the camera has gone; before it cross_seam(), if that led into
    /// another map.
    void follow_camera();
    void cross_seam();

    /// The slot, or -1: the object is there already, there is no room, or it is not wanted now.
    int spawn(const Gen3ObjectTemplate& from, MapId map);

    /// Takes it away for good: it hides until its flag is cleared.
    void remove(int local_id, MapId map);

    // Finding them. -1 and null for none.

    Gen3Object& object(int slot) { return stage_.objects[static_cast<std::size_t>(slot)]; }
    Gen3Object* by_identity(int local_id, MapId map) { return stage_.by_identity(local_id, map); }
    int at_position(Cell cell, int elevation = -1) const; ///< -1 and 0 for any elevation
    const Gen3ObjectTemplate* template_by_id(int local_id, MapId map) const;

    // Movements that somebody gives.

    /// False if the object is busy, away, or does not know the movement.
    bool hold(Gen3Object& object, int action);

    /// The same, but a finished movement makes room first.
    bool hold_next(Gen3Object& object, int action);

    static Gen3Held held_status(const Gen3Object& object);
    static void clear_held(Gen3Object& object);
    static Gen3Held clear_held_if_finished(Gen3Object& object); ///< what it was before

    /// Whether a movement is with the object, its own or one that was given, even a finished one.
    static bool is_overridden(const Gen3Object& object) {
        return object.single_movement_active || object.held_movement_active;
    }

    /// A frozen object does nothing by itself; one in mid-step finishes it first. False for one
    /// that holds a movement or is frozen already.
    static bool freeze(Gen3Object& object);
    static void unfreeze(Gen3Object& object);
    void freeze_except_player(int slot = -1); ///< nor the object in that slot
    void unfreeze_all();

    // Changing them.

    void set_graphics_id(Gen3Object& object, int graphics_id);
    static void set_direction(Gen3Object& object, Gen3Direction direction);
    static void turn(Gen3Object& object, Gen3Direction direction); ///< and shows it at once
    static void move_to_map_coords(Gen3Object& object, Cell cell); ///< a grid cell

    // Their templates, for as long as the map is loaded. Cells here are the map's own.

    void set_template_movement_type(int local_id, int type);
    void set_template_coords(int local_id, Cell cell);
    void override_template_movement_type(const Gen3Object& object, int type);
    void override_template_coords(const Gen3Object& object); ///< to where it stands
    static void set_trainer_movement_type(Gen3Object& object, int type);

    // What is in the way.

    Gen3Collision collision_at(const Gen3Object& object, Cell cell, Gen3Direction direction) const;

    /// All that is in the way at once: bit 0 for OUTSIDE_RANGE to bit 3 for OBJECT_EVENT.
    int collision_flags_at(const Gen3Object& object, Cell cell, Gen3Direction direction) const;

    /// After a boulder has been pushed: it may fall into a hole or set something off.
    Gen3Requests boulder_landing(const Gen3Object& boulder);

    // Effects of objects. Null where there is no sprite slot or no picture.

    using Effect = std::shared_ptr<Gen3EffectSprite>;

    static constexpr int ICON_FRAMES = 61; ///< the limit of icons

    /// `limit` is a number of frames, or -1; `follow` ends the effect with its object.
    Effect start_effect_sprite(const Gen3Object& object, int effect, int limit, bool follow,
                               Gen3Requests& requests);
    Effect start_surf_blob(const Gen3Object& player, Cell cell);
    Effect start_underwater_bob(const Gen3Object& player);
    void destroy_effect_sprite(const Effect& effect);

    /// Whether an effect is running, in whatever way.
    bool field_effect_active(int effect) const;

    // Berry trees.

    bool berry_tree_sparkling(int local_id, MapId map);
    void mark_berry_tree_picked(int local_id, MapId map);

    /// What the player sees grows on.
    void allow_seen_berry_growth();

private:
    struct Parts;

    void step(Gen3Object& object);
    void step_held(Gen3Object& object);
    void deactivate(Gen3Object& object);
    int template_count() const;
    Gen3ObjectTemplate* own_template(int local_id);
    bool is_unwanted(const Gen3ObjectTemplate& from, const Cell* clone_at);

    Gen3ObjectStage stage_;
    Gen3ObjectSprites sprites_{stage_};
    std::unique_ptr<Parts> parts_;
};

} // namespace tavrel
