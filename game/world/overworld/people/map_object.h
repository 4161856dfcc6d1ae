#pragma once

#include <optional>

#include "game/core/picture.h"
#include "game/core/screen_frame.h"
#include "game/data/records/gen2_world_sprite.h"
#include "game/data/records/map_events.h"
#include "game/data/records/map_place.h"
#include "game/world/overworld/player/step.h"

namespace tavrel {

class Gen2WorldState;
class Random;

/// How a map's object moves about and is drawn right now. It outlives a reload of the map in place.
struct ObjectPresentation {
    int step_frame = 0; ///< 0 to 15, behind the walking frame and the bounce
    int frame = 0;      ///< walking frame, 0 to 3

    // The step under way
    Cell step_direction;                    ///< two cells for a hop
    int step_total = 0, step_remaining = 0; ///< passes
    StepKind step_kind = StepKind::NONE;
    bool step_jumping = false;
    bool step_sliding = false;
    bool step_began = false; ///< and no grass has rustled for it yet
    int spin_frame = 0;

    StepQueue queued_steps;
    bool scripted_steps = false; ///< a script moves the object

    /// What has become of it between its steps, until remember_step_change() has seen that.
    StepChange changed = StepChange::NONE;

    // What scripts set
    bool fixed_facing = false; ///< steps do not turn it
    bool sliding = false;      ///< steps show no walking frames
    bool frozen = false;       ///< held still while somebody else moves by script
    bool weird_tree = false;   ///< shakes until the step ends

    int idle_passes = 0; ///< before it may decide again

    int emote = -1; ///< the bubble above it
    bool emote_visible = false;
    int emote_remaining = 0; ///< frames; 0 while visible: until it is hidden

    bool deleted = false; ///< until the objects are loaded afresh or a script shows it again
};

/// An object of a map: a person, a creature, a ball, a boulder. The overworld decides where it
/// goes; the object answers questions about itself and counts its steps, one tick_step() a pass.
///
/// `cell` already holds where its last queued step ends; drawing takes off what is still to be
/// walked.
struct Gen2WorldObject : ObjectPresentation {
    // How it moves on its own, by the cartridge's numbers
    static constexpr int MOVEMENT_STILL = 1, MOVEMENT_WANDER = 2, MOVEMENT_SPINRANDOM_SLOW = 3,
                         MOVEMENT_WALK_UP_DOWN = 4, MOVEMENT_WALK_LEFT_RIGHT = 5,
                         MOVEMENT_FIXED_DOWN = 6, MOVEMENT_FIXED_UP = 7, MOVEMENT_FIXED_LEFT = 8,
                         MOVEMENT_FIXED_RIGHT = 9, MOVEMENT_SPINRANDOM_FAST = 10,
                         MOVEMENT_PLAYER = 11, MOVEMENT_FOLLOW = 19, MOVEMENT_SCRIPTED = 20,
                         MOVEMENT_BIGDOLLSYM = 21, MOVEMENT_MIRELK = 22, MOVEMENT_BARKMIM = 23,
                         MOVEMENT_SMASHABLE_ROCK = 24, MOVEMENT_STRENGTH_BOULDER = 25,
                         MOVEMENT_SPINCOUNTERCLOCKWISE = 30, MOVEMENT_SPINCLOCKWISE = 31,
                         MOVEMENT_BIGDOLLASYM = 32, MOVEMENT_BIGDOLL = 33,
                         MOVEMENT_SWIM_WANDER = 36;

    /// Where an object's index is asked for, these stand for the player and for nobody.
    static constexpr int PLAYER_INDEX = -1, NONE_INDEX = -2;

    static constexpr int SPIN_HOLD_PASSES = 16;

    int index = NONE_INDEX; ///< its row in the map
    ObjectEvent event;      ///< the row, its sprite replaced by the one that is shown
    std::optional<Gen2WorldSprite> sprite;

    Cell cell;
    int facing = FACING_DOWN;
    bool flag_hidden = false; ///< by its event flag or toggle
    bool active = false;      ///< there to be seen and met

    static Gen2WorldObject from_event(int index, const ObjectEvent& event,
                                      std::optional<Gen2WorldSprite> sprite);

    /// Back to how a map's load leaves it: its facing, and the time before the first turn.
    void restore_default_movement();

    /// Takes over how the same object was drawn before its map was reloaded in place.
    void carry_presentation_from(const Gen2WorldObject& previous);

    // What it is

    bool is_strength_boulder() const { return event.movement == MOVEMENT_STRENGTH_BOULDER; }
    bool is_smashable_rock() const { return event.movement == MOVEMENT_SMASHABLE_ROCK; }
    bool is_barkmim() const { return event.movement == MOVEMENT_BARKMIM; }
    bool is_swimming() const { return event.movement == MOVEMENT_SWIM_WANDER; }
    bool is_big_object() const; ///< covers two by two cells, `cell` being the top left
    int big_object_shape() const;
    bool movement_advances() const; ///< moves or turns by itself
    int initial_facing() const;

    bool occupies(Cell place) const;
    bool is_stepping() const { return step_remaining > 0; }
    Cell vacating_cell() const { return is_stepping() ? cell - step_direction : cell; }

    // Whether it is there

    bool visible_at(int hour, int time_of_day) const;

    /// Hidden by its event flag, of which 0 hides nobody, or by its toggle.
    bool masked_hidden(const Gen2WorldState& state) const;
    bool event_flag_active(const Gen2WorldState& state) const;

    /// A trainer who was beaten; here flag 0 counts.
    bool trainer_flag_active(const Gen2WorldState& state) const;

    // Where it may go

    /// Within its radii around the map's cell, wherever a script has put it since.
    bool can_leave_to(Cell place) const;
    Cell next_direction(Random& random) const; ///< NO_DIRECTION for who doesn't walk

    /// Whether it can look elsewhere when it is spoken to.
    bool takes_facing() const;
    void apply_direction(Cell direction) { facing = facing_of(direction, facing); }

    // Steps. Lengths are in passes.

    /// The overworld's own step: whatever was queued is dropped.
    void start_step(Cell direction, int passes);

    /// A script's step, behind those that are under way. A turn without passes is taken at once
    /// when there are none.
    void queue_step(const QueuedStep& step);
    void queue_wait(int length); ///< 0 waits 256 passes
    void queue_tree_shake(int passes);

    bool tick_step(); ///< false when it stands
    bool tick_bounce();
    bool tick_idle();
    void start_idle(int passes) { idle_passes = passes > 0 ? passes : 0; }

    void set_emote(int id, bool visible, int frames = 0);
    bool tick_emote(); ///< once a frame; true when the bubble went

    // How it is drawn. `fraction` is the share of the current pass that has gone by.

    int drawn_facing() const;
    PointF step_offset_cells(double fraction = 0) const;
    Point step_offset(int cell_pixels, double fraction = 0) const;
    int height_offset_pixels() const; ///< negative is up

    /// The step under way as mods see it.
    struct Span {
        Cell from, to;
        double progress = 0;
        StepKind kind = StepKind::NONE;
    };
    std::optional<Span> step_span(double fraction = 0) const;

private:
    void take_change(StepChange change);
    void begin_step(const QueuedStep& step);
    void start_next_step();
};

/// Somebody on a map around the current one. `offset` leads from the current map's first cell to
/// that of his map.
struct ConnectedObject {
    Gen2WorldObject object;
    Cell offset;
};

/// Where a spinning object looks next: counterclockwise or clockwise.
int next_spin_facing(int movement, int facing);

} // namespace tavrel
