/*
 * Runs the steps of one map object and answers where it is, whether it shows and how it is drawn.
 * A step starts at once or joins queued_steps; tick_step() counts it down once a pass, and at its
 * end start_next_step() applies turns and changes until it finds something that takes time.
 * Emotes, idling and the bounce have counters of their own. Nothing here moves `cell`: callers set
 * it to the end of the queue, and the drawing offsets are worked back from there.
 */
#include "game/world/overworld/people/map_object.h"

#include <algorithm>
#include <cmath>

#include "game/core/random.h"
#include "game/gen2/script/movement.h"
#include "game/world/state/field_settings.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

using Object = Gen2WorldObject;

template <std::size_t N>
constexpr bool holds(const int (&list)[N], int number) {
    return std::ranges::find(list, number) != std::end(list);
}

/// These neither turn nor lift a leg when they move; some have no name here.
constexpr int FIXED_FACING_MOVEMENTS[] = {
    Object::MOVEMENT_STILL,
    Object::MOVEMENT_BIGDOLLSYM,
    Object::MOVEMENT_MIRELK,
    Object::MOVEMENT_BARKMIM,
    Object::MOVEMENT_SMASHABLE_ROCK,
    Object::MOVEMENT_STRENGTH_BOULDER,
    27,
    28,
    Object::MOVEMENT_BIGDOLLASYM,
    Object::MOVEMENT_BIGDOLL,
    34,
    35,
};

// The spinning kinds belong here too, though next_direction() has no way to walk for them.
constexpr int RESTLESS_MOVEMENTS[] = {
    Object::MOVEMENT_WANDER,          Object::MOVEMENT_SPINRANDOM_SLOW,
    Object::MOVEMENT_WALK_UP_DOWN,    Object::MOVEMENT_WALK_LEFT_RIGHT,
    Object::MOVEMENT_SPINRANDOM_FAST, Object::MOVEMENT_SPINCOUNTERCLOCKWISE,
    Object::MOVEMENT_SPINCLOCKWISE,   Object::MOVEMENT_SWIM_WANDER,
};

constexpr bool turns_round(int movement) {
    return movement == Object::MOVEMENT_SPINCOUNTERCLOCKWISE ||
           movement == Object::MOVEMENT_SPINCLOCKWISE;
}

} // namespace

Gen2WorldObject Gen2WorldObject::from_event(int index, const ObjectEvent& event,
                                            std::optional<Gen2WorldSprite> sprite) {
    Gen2WorldObject object;
    object.index = index;
    object.event = event;
    object.sprite = std::move(sprite);
    object.cell = event.cell;
    // Both flags start out alike from the movement, but are separate fields afterwards.
    object.fixed_facing = object.sliding = holds(FIXED_FACING_MOVEMENTS, event.movement);
    // Reads event.movement, so the event has to be in place. `active` is still false at the end;
    // the caller decides whether the object shows.
    object.restore_default_movement();
    return object;
}

int Gen2WorldObject::initial_facing() const {
    switch (event.movement) {
        case Object::MOVEMENT_FIXED_UP:
            return FACING_UP;
        case Object::MOVEMENT_FIXED_LEFT:
        case Object::MOVEMENT_SPINCOUNTERCLOCKWISE:
            return FACING_LEFT;
        case Object::MOVEMENT_FIXED_RIGHT:
        case Object::MOVEMENT_SPINCLOCKWISE:
            return FACING_RIGHT;
        default:
            return FACING_DOWN;
    }
}

void Gen2WorldObject::restore_default_movement() {
    facing = initial_facing();
    // Spinners hold their first facing for 16 passes; others may decide right away.
    idle_passes = turns_round(event.movement) ? SPIN_HOLD_PASSES : 0;
}

void Gen2WorldObject::carry_presentation_from(const Gen2WorldObject& previous) {
    // The facing lies outside ObjectPresentation and needs its own copy. It is kept only in the
    // middle of steps; an object at rest takes the facing of the fresh load.
    if (previous.is_stepping() || !previous.queued_steps.empty()) {
        facing = previous.facing;
    }
    // Copies the whole base part, including the queue, the emote and `deleted`. The cell is not
    // part of it and must already be where the copied steps end.
    static_cast<ObjectPresentation&>(*this) = previous;
}

bool Gen2WorldObject::is_big_object() const {
    return event.movement == MOVEMENT_BIGDOLLSYM || event.movement == MOVEMENT_BIGDOLLASYM ||
           event.movement == MOVEMENT_BIGDOLL;
}

int Gen2WorldObject::big_object_shape() const {
    switch (event.movement) {
        case MOVEMENT_BIGDOLLSYM:
            return Gen2WorldSprite::BIG_SHAPE_SYMMETRIC;
        case MOVEMENT_BIGDOLLASYM:
            return Gen2WorldSprite::BIG_SHAPE_ASYMMETRIC;
        case MOVEMENT_BIGDOLL:
            return Gen2WorldSprite::big_doll_shape(event.sprite);
        default:
            return Gen2WorldSprite::BIG_SHAPE_NONE;
    }
}

bool Gen2WorldObject::movement_advances() const {
    return holds(RESTLESS_MOVEMENTS, event.movement);
}

bool Gen2WorldObject::occupies(Cell place) const {
    if (!is_big_object()) {
        return place == cell;
    }
    // An object at (4, 6) covers columns 4 and 5 and rows 6 and 7.
    const Cell way = place - cell;
    return way.x >= 0 && way.x <= 1 && way.y >= 0 && way.y <= 1;
}

bool Gen2WorldObject::visible_at(int hour, int time_of_day) const {
    const int from = event.hour_1, to = event.hour_2;
    if (from < 0 && to < 0) {
        return true;
    }
    if (from < 0) { // a mask of times instead of hours
        // Times 2 and 3 share a bit: a mask of 5 shows the object at times 0, 2 and 3, but not at
        // 1.
        constexpr int TIME_MASKS[] = {1, 2, 4, 4};
        return (to & TIME_MASKS[std::clamp(time_of_day, 0, 3)]) != 0;
    }
    // Equal hours mean the whole day, even when the hour is unknown; with different ones a
    // negative hour hides the object.
    if (from == to || hour < 0) {
        return from == to;
    }
    // Both ends are included, and a span may run past midnight: from 20 to 5 holds at 22 and at 3,
    // but not at 12.
    return from < to ? hour >= from && hour <= to : hour >= from || hour <= to;
}

bool Gen2WorldObject::can_leave_to(Cell place) const {
    // Measured on each axis by itself: around (5, 5), radii of 2 and 0 allow columns 3 to 7 in row
    // 5 alone.
    const Cell way = place - event.cell;
    return std::abs(way.x) <= event.x_radius && std::abs(way.y) <= event.y_radius;
}

bool Gen2WorldObject::event_flag_active(const Gen2WorldState& state) const {
    return event.event_flag > 0 && state.is_event_flag_active(event.event_flag);
}

bool Gen2WorldObject::masked_hidden(const Gen2WorldState& state) const {
    // Gone while the toggle's state equals toggle_on; a negative index means that there is no
    // toggle.
    const bool toggled_away =
        event.toggle_index >= 0 && event.toggle_on == is_object_toggled(state, event.toggle_index);
    return toggled_away || event_flag_active(state);
}

bool Gen2WorldObject::trainer_flag_active(const Gen2WorldState& state) const {
    return event.trainer && state.is_event_flag_active(event.trainer->event_flag);
}

Cell Gen2WorldObject::next_direction(Random& random) const {
    switch (event.movement) {
        case MOVEMENT_WALK_UP_DOWN:
            return random.between(0, 1) == 0 ? UP : DOWN;
        case MOVEMENT_WALK_LEFT_RIGHT:
            return random.between(0, 1) == 0 ? LEFT : RIGHT;
        case MOVEMENT_WANDER:
        case MOVEMENT_SWIM_WANDER: {
            constexpr Cell ROUND[] = {UP, RIGHT, DOWN, LEFT};
            // One number is drawn for a walker; the kinds that fall to the default draw none, so
            // they leave the random sequence alone.
            return ROUND[random.between(0, 3)];
        }
        default:
            return NO_DIRECTION;
    }
}

bool Gen2WorldObject::takes_facing() const {
    // An object without a sprite counts as able to turn.
    return !fixed_facing && (!sprite || sprite->sprite_type != Gen2WorldSprite::TYPE_STILL);
}

void Gen2WorldObject::start_step(Cell direction, int passes) {
    queued_steps.clear();
    scripted_steps = false;
    // Neither the facing nor the cell changes here; both are up to the caller.
    begin_step({.direction = direction, .passes = passes, .sliding = sliding});
}

void Gen2WorldObject::queue_step(const QueuedStep& asked) {
    QueuedStep step = asked;
    step.passes = std::max(step.passes, 0);
    // The object's setting at the time of queueing replaces what was asked, so a later change of
    // `sliding` does not reach steps already in the queue.
    step.sliding = sliding;
    // Behind other steps even a bare turn has to wait, or it would show too early.
    if (is_stepping() || !queued_steps.empty()) {
        scripted_steps = true;
        queued_steps.push_back(step);
        return;
    }
    apply_direction(step.facing);
    take_change(step.change);
    // A bare turn or change is finished by now and does not mark the object as moved by a script.
    if (step.passes > 0 || step.direction != NO_DIRECTION) {
        scripted_steps = true;
        begin_step(step);
    }
}

void Gen2WorldObject::queue_wait(int length) {
    constexpr int LONGEST = 256;
    // A step without a direction: time passes, but the object stays in its cell.
    queue_step({.passes = length > 0 ? length : LONGEST});
}

void Gen2WorldObject::queue_tree_shake(int passes) {
    // The flag lets tick_step() change frames although the wait has no direction.
    weird_tree = true;
    queue_wait(passes);
}

void Gen2WorldObject::take_change(StepChange change) {
    switch (change) {
        case StepChange::NONE:
            return;
        case StepChange::SHOW_EMOTE:
        case StepChange::HIDE_EMOTE:
            // Keeps the bubble's id and sets no time limit, so a shown bubble stays until it is
            // hidden.
            return set_emote(emote, change == StepChange::SHOW_EMOTE);
        case StepChange::SHOW:
        case StepChange::HIDE:
        case StepChange::REMOVE:
            // `active` is set first because the next line reads it. Showing clears `deleted`,
            // hiding leaves it as it was, and removing sets it.
            active = change == StepChange::SHOW;
            deleted = change == StepChange::REMOVE || (deleted && !active);
            changed = change;
    }
}

void Gen2WorldObject::begin_step(const QueuedStep& step) {
    step_kind = step.kind;
    step_sliding = step.sliding || is_sliding(step.kind);
    step_jumping = step.jumping;
    step_direction = step.direction;
    step_total = step_remaining = std::max(step.passes, 0);
    // Waits do not count as begun, since nothing leaves a cell.
    step_began = step.direction != NO_DIRECTION;
}

bool Gen2WorldObject::tick_step() {
    if (!is_stepping()) {
        return false;
    }
    if (is_spinning(step_kind)) {
        spin_frame = Gen2WorldMovement::spin_advance(spin_frame);
    }
    // The frame changes every four passes: step_frame going from 3 to 4 turns frame 0 into 1. A
    // plain wait keeps the frame it has.
    if (weird_tree || (step_direction != NO_DIRECTION && !step_sliding)) {
        step_frame = (step_frame + 1) % 16;
        frame = step_frame / 4;
    } else if (step_sliding) {
        frame = 0;
    }
    // The next step is begun in the same pass that ends this one, so queued steps follow each
    // other without a pause.
    if (--step_remaining == 0) {
        if (weird_tree) {
            weird_tree = false;
            step_frame = frame = 0;
        }
        start_next_step();
    }
    return true;
}

void Gen2WorldObject::start_next_step() {
    // Turns and changes without passes are all taken within one pass, until an entry that moves or
    // waits is found.
    while (!queued_steps.empty()) {
        const QueuedStep next = queued_steps.front();
        queued_steps.pop_front();
        apply_direction(next.facing);
        take_change(next.change);
        if (next.passes > 0 || next.direction != NO_DIRECTION) {
            begin_step(next);
            return;
        }
    }
    // step_frame is kept, so the legs go on alternating: a walk of eight passes from 0 ends at 8,
    // and the next one begins with 9 / 4 = frame 2.
    scripted_steps = false;
    step_kind = StepKind::NONE;
    spin_frame = 0;
    frame = 0; // a fast step ends on one leg
}

bool Gen2WorldObject::tick_bounce() {
    if (event.movement != MOVEMENT_MIRELK) {
        return false;
    }
    step_frame = (step_frame + 1) % 16;
    // Eight passes down, eight up; true comes back only in the pass in which the facing flips.
    const int before = std::exchange(facing, step_frame < 8 ? FACING_DOWN : FACING_UP);
    return facing != before;
}

bool Gen2WorldObject::tick_idle() {
    if (idle_passes <= 0) {
        return false;
    }
    // The pass that brings the count to 0 still reports idling, so 16 passes hold the object for
    // exactly 16 calls.
    --idle_passes;
    return true;
}

void Gen2WorldObject::set_emote(int id, bool visible, int frames) {
    emote = id;
    emote_visible = visible;
    emote_remaining = visible ? std::max(frames, 0) : 0;
}

bool Gen2WorldObject::tick_emote() {
    // A count of 0 on a visible bubble means no limit, so it must not be counted below 0.
    if (!emote_visible || emote_remaining == 0) {
        return false;
    }
    // Set for one frame, the bubble goes at the first tick, and that tick alone returns true.
    emote_visible = --emote_remaining > 0;
    return !emote_visible;
}

int Gen2WorldObject::drawn_facing() const {
    // A spin is only drawn; `facing` stays untouched and shows again when the step ends.
    return is_stepping() && is_spinning(step_kind) ? Gen2WorldMovement::spin_facing(spin_frame)
                                                   : facing;
}

PointF Gen2WorldObject::step_offset_cells(double fraction) const {
    return step_behind_cells(queued_steps, step_direction, step_remaining, step_total, fraction);
}

Point Gen2WorldObject::step_offset(int cell_pixels, double fraction) const {
    const PointF offset = step_offset_cells(fraction);
    // Rounds to the nearest pixel, alike in both directions, where a plain cast would cut towards
    // 0.
    return {static_cast<int>(std::lround(offset.x * cell_pixels)),
            static_cast<int>(std::lround(offset.y * cell_pixels))};
}

int Gen2WorldObject::height_offset_pixels() const {
    return step_jumping && is_stepping() ? jump_offset_at(step_total - step_remaining, step_total)
                                         : 0;
}

std::optional<Gen2WorldObject::Span> Gen2WorldObject::step_span(double fraction) const {
    if (!is_stepping()) {
        return std::nullopt;
    }
    // Queued steps are already contained in `cell` and come off first. With the cell at (5, 8),
    // two steps of (0, 1) queued and a third under way, that one leads from (5, 5) to (5, 6).
    const Cell landing = cell - sum_of(queued_steps);
    return Span{landing - step_direction, landing,
                step_progress(step_remaining, step_total, fraction), step_kind};
}

int next_spin_facing(int movement, int facing) {
    // By the facing: down, up, left, right
    constexpr int COUNTERCLOCKWISE[] = {FACING_RIGHT, FACING_LEFT, FACING_DOWN, FACING_UP};
    constexpr int CLOCKWISE[] = {FACING_LEFT, FACING_RIGHT, FACING_UP, FACING_DOWN};
    // The facing is the index into the tables, so it is kept within them. Clockwise runs down,
    // left, up, right; any movement but MOVEMENT_SPINCLOCKWISE goes the other way.
    const int now = std::clamp(facing, FACING_DOWN, FACING_RIGHT);
    return movement == Object::MOVEMENT_SPINCLOCKWISE ? CLOCKWISE[now] : COUNTERCLOCKWISE[now];
}

} // namespace tavrel
