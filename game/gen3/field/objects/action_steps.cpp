/*
 * Carries an object through its current numbered action, one frame a call. The number picks a row
 * from the action tables; on movement_frame 0 the row's set-up is applied (direction, cells and
 * animation, then flags and effects), and in the same call a handler for the row's motion takes
 * its first step. Handlers return true on the frame that ends the action. They keep their progress
 * in sprite_data and in movement_frame and action_step, which have to be 0 when an action begins.
 * Hovering is separate: an action just adds or removes an entry in a list, and a call of its own
 * moves the entries.
 */
#include "game/gen3/field/objects/action_steps.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <span>

#include "game/core/numbers.h"
#include "game/gen3/field/objects/movement_types.h"
#include "game/gen3/field/objects/object_events.h"
#include "game/gen3/world/effects.h"

namespace tavrel {

namespace {

using Row = Gen3ActionRow;
using Motion = Row::Motion;

// Sequences of objects' graphics; each stands for four, by direction.
constexpr int WALK_ANIM = 4, WALK_FAST_ANIM = 8, WALK_FASTER_ANIM = 12, SLIDE_ANIM = 16,
              RUN_ANIM = 20, SPECIAL_ANIM = 20, SPIN_ANIM = 24, WHEELIE_ANIM = 36;
constexpr int BREAK_ANIM = 1;

/// How fast an object walks: the pixels of its frames, which go round, and how many frames take it
/// over a cell.
struct PaceRow {
    // Only the first pattern entries are read; the rest pad the array. Over all its frames a pace
    // adds up to 16 pixels, one cell: {1, 1, 0} in 23 frames gives seven rounds of 2 and then 1 +
    // 1. Any other sum would leave the object beside its cell, since walk does not snap it at the
    // end.
    std::array<int, 10> pixels;
    int pattern, frames;
    // The usual sequence at this pace; a row's step_base takes its place.
    int step_anim;
};
// Indexed by a walking row's parameter, so the order has to match the pace constants of
// Gen3ActionRow.
constexpr PaceRow PACES[] = {
    {{1, 0}, 2, 31, WALK_ANIM},    {{1}, 1, 16, WALK_ANIM},
    {{2}, 1, 8, WALK_FAST_ANIM},   {{2, 3, 3, 2, 3, 3}, 6, 6, WALK_FAST_ANIM},
    {{4}, 1, 4, WALK_FASTER_ANIM}, {{8}, 1, 2, SLIDE_ANIM},
    {{1, 1, 0}, 3, 23, WALK_ANIM}, {{0, 0, 0, 0, 0, 0, 0, 0, 0, 1}, 10, 160, WALK_ANIM},
    {{1, 2}, 2, 11, RUN_ANIM},     {{2}, 1, 8, RUN_ANIM},
};

struct JumpRow {
    int distance; ///< in cells
    // Which row of ARCS gives the height.
    int arc;
    // A special jump shows a sequence of its own and moves a pixel every second frame.
    bool shadow = true, special = false, wheelie = false;
};
// Indexed by a jumping row's parameter, in the order of the names on the right.
constexpr JumpRow JUMPS[] = {
    {2, 0},                    // FAR
    {1, 0, false, true},       // SPECIAL
    {1, 2},                    // JUMP
    {0, 0},                    // IN_PLACE
    {0, 2},                    // TURN
    {0, 1, true, false, true}, // HOP_IN_PLACE
    {1, 1, true, false, true}, // HOP
    {2, 0, true, false, true}, // TRICK_FAR
};

// Jumps over two cells and special ones hold a step for two frames, 32 in all; the others take 16.
constexpr int ARC_STEPS = 16;
// Offsets for jump_y, negative being up. The arcs end on 0, so the object is down before its last
// frame.
constexpr int ARCS[3][ARC_STEPS] = {
    {-4, -6, -8, -10, -11, -12, -12, -12, -11, -10, -9, -8, -6, -4, 0, 0},
    {0, -2, -3, -4, -5, -6, -6, -6, -5, -5, -4, -3, -2, 0, 0, 0},
    {-2, -4, -6, -8, -9, -10, -10, -10, -9, -8, -6, -5, -3, -2, 0, 0},
};

/// A quarter of the figure eight, in pixels a frame.
constexpr int EIGHT_STEPS = 72;
// One quarter; fly_figure_8 reads it forwards or backwards and turns the sign of x to make all
// four.
constexpr int EIGHT_X[EIGHT_STEPS] = {1, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 1, 2, 2, 1, 2, 2, 1,
                                      2, 2, 1, 2, 1, 1, 2, 1, 1, 2, 1, 1, 2, 1, 1, 2, 1, 1,
                                      1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 0, 1, 1, 1, 0, 1,
                                      1, 0, 1, 0, 1, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0};
constexpr int EIGHT_Y[EIGHT_STEPS] = {
    0, 0, 1,  0, 0, 1,  0, 0, 1,  0, 1,  1,  0, 1,  1,  0, 1,  1,  0,  1,  1,  0,  1,  1,
    0, 0, 1,  0, 0, 1,  0, 0, 1,  0, 0,  0,  0, 0,  0,  0, 0,  0,  0,  0,  0,  0,  0,  0,
    0, 0, -1, 0, 0, -1, 0, 0, -1, 0, -1, -1, 0, -1, -1, 0, -1, -1, -1, -1, -1, -1, -1, -2};

constexpr int BLINK_FRAMES = 32;
// FLIGHT has to be a multiple of FLIGHT_SPEED, because fly tests for the exact end height: 160 / 8
// is 20 frames.
constexpr int FLIGHT = 160, FLIGHT_SPEED = 8;
constexpr int MOST_LOCKED = 16;

// The direction is the index, so it must lie in 0 to 8. Directions 5 to 8 share the pictures of 1
// to 4.
constexpr int spin_offset(Gen3Direction direction) {
    constexpr int OFFSETS[] = {0, 0, 1, 2, 3, 0, 1, 2, 3};
    return OFFSETS[direction];
}

// The frames are those of an IN_PLACE row: 8 and 4 have quicker sequences, 16 and 32 share the
// walking one.
constexpr int step_anim_in_place(int frames) {
    return frames == 8 ? WALK_FAST_ANIM : frames == 4 ? WALK_FASTER_ANIM : WALK_ANIM;
}

constexpr bool stops_its_anim(Motion motion) {
    return motion == Motion::FACE || motion == Motion::WALK || motion == Motion::IN_PLACE ||
           motion == Motion::JUMP || motion == Motion::ANIM || motion == Motion::FIGURE_8;
}

} // namespace

const Row* Gen3ActionSteps::row_of(const Gen3Object& object) const {
    return gen3_action_row(stage_.group, object.movement_action);
}

// A number without a row in this group counts as done at once, so an object cannot get stuck on
// it.
bool Gen3ActionSteps::advance(Gen3Object& object) {
    const Row* const row = row_of(object);
    if (!row) {
        return true;
    }
    // Read before the frame is counted. ANIM and START_ANIM need it below: their sequence has only
    // just started, so its end is not asked for in this call.
    const bool first = object.movement_frame == 0;
    if (first) {
        start(object, *row);
        start_state(object, *row);
    }
    // These four count movement_frame themselves, because they use the count before it grows.
    switch (row->motion) {
        case Motion::WALK:
            return walk(object, *row);
        case Motion::JUMP:
            return jump(object, *row);
        case Motion::IN_PLACE:
            return step_in_place(object, row->parameter);
        case Motion::FIGURE_8:
            return fly_figure_8(object);
        default:
            break;
    }
    // The rest share this count. A delay of 1 is therefore done in its first call, one of 16 in
    // its sixteenth.
    ++object.movement_frame;
    switch (row->motion) {
        case Motion::DELAY:
            return object.movement_frame == row->parameter;
        case Motion::ANIM:
            return !first && object.anim.ended();
        case Motion::REVEAL:
            return reveal(object);
        case Motion::OBSTACLE:
            return break_obstacle(object);
        case Motion::FLY:
            return fly(object, row->parameter == Row::FLY_DOWN);
        case Motion::START_ANIM:
            return !first && play(object, *row);
        case Motion::LEVITATE:
            return change_levitation(object, row->parameter);
        // Faces, locks, flags and icons did their work in the set-up and take one frame.
        default:
            return true;
    }
}

// A finished START_ANIM goes on: a shake keeps swinging, and what play returns no longer matters.
// Fast and gliding rows are left out of the pause, so their pictures run on.
void Gen3ActionSteps::keep_still(Gen3Object& object) {
    const Row* const row = row_of(object);
    if (!row) {
        return;
    }
    if (row->motion == Motion::START_ANIM) {
        play(object, *row);
    } else if (stops_its_anim(row->motion) && !row->fast && !row->glide) {
        object.anim.paused = true;
    }
}

void Gen3ActionSteps::start(Gen3Object& object, const Row& row) {
    // Has to come before set_direction: it compares the row's direction with the facing from
    // before and restarts the sequence on a turn. An object that goes on the same way keeps its
    // place in the animation.
    if (((row.motion == Motion::FACE && row.fast) || row.glide) && object.facing != row.direction) {
        object.anim.start(anim_offset(row.direction));
        if (row.fast) {
            object.anim.animate();
        }
    }
    // ANIM rows are left to start_anim, which also finds a direction for those without one.
    if (row.direction != NOWHERE && row.motion != Motion::ANIM) {
        Gen3ObjectEvents::set_direction(object, row.direction);
    }

    // Wheelies show where the wheel points, all else where the object looks.
    const auto steps = [&](int usual) {
        // A negative step_base means that the row has none. A spin with facing 4 gives 24 + 3 =
        // 27.
        const int base = row.step_base >= 0 ? row.step_base : usual;
        return base + (base == SPIN_ANIM      ? spin_offset(object.facing)
                       : base == WHEELIE_ANIM ? anim_offset(row.direction)
                                              : anim_offset(object.facing));
    };
    switch (row.motion) {
        case Motion::FACE:
            object.previous = object.current;
            if (!row.fast) {
                object.anim.paused = true;
                set_step_anim(object, steps(WALK_ANIM), false);
            }
            break;
        case Motion::WALK:
            // Comes first because it starts the row's own sequence, if there is one, and decides
            // whether the animation runs. The step sequence is then taken up where the row has
            // none of its own and does not glide.
            start_walk(object, row);
            if (row.anim < 0 && !row.glide) {
                set_step_anim(object, steps(PACES[row.parameter].step_anim), true);
                // A spin begins at the front of its sequence in each cell instead of at a foot.
                if (row.step_base == SPIN_ANIM) {
                    object.anim.seek(0);
                }
            }
            break;
        case Motion::JUMP:
            start_jump(object, row);
            // Special jumps and wheelies have chosen their sequence in start_jump.
            if (!JUMPS[row.parameter].special && !JUMPS[row.parameter].wheelie) {
                set_step_anim(object, steps(WALK_ANIM), true);
            }
            break;
        case Motion::IN_PLACE: {
            const int base = row.step_base >= 0 ? row.step_base : step_anim_in_place(row.parameter);
            object.anim.paused = false;
            // Goes by the row's direction even where the facing is another.
            set_step_anim(object, base + anim_offset(row.direction), true);
            break;
        }
        case Motion::LOCK:
        case Motion::UNLOCK:
            object.facing_locked = row.motion == Motion::LOCK;
            break;
        case Motion::ANIM:
            start_anim(object, row);
            break;
        case Motion::START_ANIM:
            object.anim.start(row.parameter);
            object.anim.paused = false;
            object.disable_anim = false;
            // play keeps its pause, hops, angle and state in 4 to 7; what another action left
            // there would start it in the middle.
            std::fill(object.sprite_data.begin() + 4, object.sprite_data.end(), 0);
            break;
        default:
            break;
    }
}

// RUNNING_ANIM starts the present sequence afresh. Family rows add the direction to their first
// sequence, while single rows name the sequence itself, so 20 stays 20 there. A row without a
// direction uses the one the object moves in.
void Gen3ActionSteps::start_anim(Gen3Object& object, const Row& row) {
    const Gen3Direction direction =
        row.direction != NOWHERE ? row.direction : object.movement_direction;
    const int sequence = row.parameter == Row::RUNNING_ANIM
                             ? int{object.anim.anim_num}
                             : row.parameter + (row.family ? anim_offset(direction) : 0);
    object.anim.set_and_start(sequence, 0);
    Gen3ObjectEvents::set_direction(object, direction);
}

// Switches the sequence without starting it over, so that the legs carry on from the last step.
// Inanimate objects keep the picture they have.
void Gen3ActionSteps::set_step_anim(Gen3Object& object, int sequence, bool alternating) {
    if (object.inanimate) {
        return;
    }
    Gen3SpriteAnim& anim = object.anim;
    anim.anim_num = sequence;
    // Asked after anim_num is set, because the positions belong to the new sequence.
    const std::vector<int>& feet = anim.step_positions();
    const int now = anim.cmd_index();
    // Too few positions for a walk: an alternating step goes on from the same command, a standing
    // one changes nothing more.
    if (feet.size() < 4) {
        if (alternating) {
            anim.seek(now);
        }
    } else if (alternating) {
        // A step that begins on position 0 goes to 3 and one on 1 goes to 2, so steps that follow
        // one another use both feet. From elsewhere the sequence just goes on.
        anim.seek(now == feet[0] ? feet[3] : now == feet[1] ? feet[2] : now);
    } else {
        // Standing snaps to one of the first two positions: a command up to feet[0] goes there, a
        // later one to feet[1].
        anim.seek(now <= feet[0] ? feet[0] : feet[1]);
    }
}

void Gen3ActionSteps::start_state(Gen3Object& object, const Row& row) {
    switch (row.motion) {
        case Motion::CONTEXT_FACE:
            face_somebody(object, row.parameter);
            break;
        case Motion::SET_FLAG:
            set_flag(object, row);
            break;
        case Motion::EMOTE:
            // The icon runs on by itself for ICON_FRAMES; the action is done in this frame.
            effects_.start(object, row.parameter, Gen3ObjectEvents::ICON_FRAMES, true, requests_);
            break;
        case Motion::REVEAL:
            // A buried object is only put on a list here, and reveal then returns false until
            // somebody else ends the action. Types neither buried nor disguised get nothing and
            // finish at once.
            if (object.movement_type == Gen3MovementTypes::BURIED) {
                stage_.buried_reveals.push_back(stage_.slot_of(object));
            } else if (Gen3MovementTypes::is_disguise(object.movement_type)) {
                Gen3Disguises::start_reveal(object);
            }
            break;
        case Motion::AFFINE:
            set_affine(object, row.parameter != 0);
            break;
        case Motion::LOCK_ANIM:
            row.parameter != 0 ? lock_anim(object) : unlock_anim(object);
            break;
        default:
            break;
    }
}

void Gen3ActionSteps::face_somebody(Gen3Object& object, int whom) {
    Gen3Direction direction = stage_.initial_facing(object.movement_type);
    if (whom != Row::ORIGINAL) {
        const Gen3Object* const player = stage_.player();
        // Without a player nothing changes; the animation is not paused either.
        if (!player) {
            return;
        }
        const Cell way = player->current - object.current;
        // The column decides first: (-3, 5) gives WEST, (0, -2) gives NORTH. On the same cell, (0,
        // 0), it is SOUTH.
        direction = way.x != 0 ? (way.x < 0 ? WEST : EAST) : way.y < 0 ? NORTH : SOUTH;
        if (whom == Row::AWAY_PLAYER) {
            direction = opposite(direction);
        }
    }
    Gen3ObjectEvents::set_direction(object, direction);
    object.previous = object.current;
    set_step_anim(object, WALK_ANIM + anim_offset(object.facing), false);
    object.anim.paused = true;
}

void Gen3ActionSteps::set_flag(Gen3Object& object, const Row& row) {
    switch (row.parameter) {
        case Row::LANDING_EFFECT:
            object.disable_jump_landing_effect = row.value;
            break;
        case Row::INVISIBLE:
            object.invisible = row.value;
            break;
        case Row::FIXED_PRIORITY:
            object.fixed_priority = row.value;
            break;
        case Row::INANIMATE:
            // Clearing the flag falls back to the graphics, so it cannot bring to life what has
            // inanimate ones.
            object.inanimate = row.value || stage_.graphics_of(object).inanimate;
            break;
        default:
            object.hide_reflection = row.value;
            break;
    }
}

// Turning it on starts sequence 0 but holds it paused; a walk with an affine sequence lets it run.
// Off stores -1, which no such walk matches, so the next one does not take its sequence for the
// running one.
void Gen3ActionSteps::set_affine(Gen3Object& object, bool on) {
    object.anim.affine = on;
    object.affine_anim = on ? 0 : -1;
    object.affine_anim_paused = on;
    if (on) {
        object.affine.start(0);
        object.subsprites = false;
    }
}

// The cell left behind is given up before the ground runs its STEP_END.
void Gen3ActionSteps::finish_step(Gen3Object& object, bool landing) {
    object.previous = object.current;
    ground_.run(object, Moment::STEP_END, {.covering = true, .landing = landing});
}

void Gen3ActionSteps::start_walk(Gen3Object& object, const Row& row) {
    // The object takes the new cell on the first frame and its pixels follow; previous holds the
    // cell it leaves until finish_step. Whoever reads current during the step sees the goal.
    object.previous = object.current;
    object.current = next_cell(object.current, row.direction);
    // Locked objects glide, except at the SLOW pace, where the animation runs even for them.
    object.anim.paused = row.parameter != Row::SLOW && is_locked(object);
    if (row.anim >= 0) {
        object.anim.start(row.anim + anim_offset(object.facing));
        object.anim.seek(0);
    }
    if (row.affine >= 0) {
        object.affine_anim_paused = false;
        // The same sequence as before goes on from where the last step paused it.
        if (object.affine_anim != row.affine) {
            row.affine == 0 ? object.affine.start(0) : object.affine.change(row.affine);
            object.affine_anim = row.affine;
        }
    }
    ground_.run(object, Moment::STEP_BEGIN);
}

bool Gen3ActionSteps::walk(Gen3Object& object, const Row& row) {
    const PaceRow& pace = PACES[row.parameter];
    // A glide advances its animation here and does not pause it at the end, so the pictures run on
    // from cell to cell.
    if (row.glide) {
        object.anim.animate();
    }
    const int pixels = pace.pixels[static_cast<std::size_t>(object.movement_frame % pace.pattern)];
    const Cell way = step_of(row.direction) * pixels;
    object.pixel_position = object.pixel_position + Point{way.x, way.y};
    if (++object.movement_frame < pace.frames) {
        return false;
    }
    finish_step(object, false);
    if (!row.glide) {
        object.anim.paused = true;
    }
    if (row.affine >= 0) {
        object.affine_anim_paused = true;
    }
    return true;
}

bool Gen3ActionSteps::step_in_place(Gen3Object& object, int frames) {
    if (frames == 32 && object.movement_frame % 2 != 0) {
        object.anim.wait_longer(); // half as fast
    }
    if (++object.movement_frame < frames) {
        return false;
    }
    object.anim.paused = true;
    return true;
}

void Gen3ActionSteps::start_jump(Gen3Object& object, const Row& row) {
    const JumpRow& shape = JUMPS[row.parameter];
    object.previous = object.current;
    // A jump over two cells takes just the first one here; jump enters the second halfway.
    if (shape.distance > 0) {
        object.current = next_cell(object.current, row.direction);
    }
    object.anim.paused = false;
    const int sequence = SPECIAL_ANIM + anim_offset(row.direction);
    if (shape.special) {
        // A special jump starts its sequence over; a wheelie that already shows it keeps its
        // place.
        object.anim.start(sequence);
    } else if (shape.wheelie) {
        object.anim.start_if_different(sequence);
    }
    // The flag keeps a second shadow from being started while one is there.
    if (shape.shadow && !object.has_shadow) {
        object.has_shadow = true;
        effects_.start(object, Gen3Effect::SHADOW, -1, true, requests_);
    }
    ground_.run(object, Moment::STEP_BEGIN, {.covering = false});
}

bool Gen3ActionSteps::jump(Gen3Object& object, const Row& row) {
    const JumpRow& shape = JUMPS[row.parameter];
    const bool slow = shape.distance == 2 || shape.special;
    const int frames = slow ? 2 * ARC_STEPS : ARC_STEPS;
    // A pixel a frame: 32 frames make two cells, 16 make one. A special jump has 32 frames for one
    // cell and so moves on even frames.
    if (shape.distance > 0 && (!shape.special || object.movement_frame % 2 == 0)) {
        const Cell way = step_of(object.movement_direction);
        object.pixel_position = object.pixel_position + Point{way.x, way.y};
    }
    // Slow jumps halve the frame, so 31 reads entry 15. Read before the count grows; afterwards
    // the last frame would reach past the arc.
    object.jump_y = ARCS[shape.arc][object.movement_frame >> (slow ? 1 : 0)];
    ++object.movement_frame;
    // After 16 of 32 frames a far jump has covered its first cell and enters the second, so both
    // get their STEP_BEGIN. A turning jump swaps its direction after 8 of 16.
    if (object.movement_frame == frames / 2) {
        if (shape.distance == 2) {
            object.previous = object.current;
            object.current = next_cell(object.current, object.movement_direction);
            ground_.run(object, Moment::STEP_BEGIN, {.covering = false});
        } else if (row.parameter == Row::TURN) {
            Gen3ObjectEvents::set_direction(object, opposite(object.movement_direction));
            set_step_anim(object, WALK_ANIM + anim_offset(object.facing), false);
        }
    }
    if (object.movement_frame < frames) {
        return false;
    }
    object.jump_y = 0;
    finish_step(object, !shape.special && !object.disable_jump_landing_effect);
    // A special jump started no shadow and so ends none.
    if (!shape.special) {
        object.has_shadow = false;
    }
    return true;
}

bool Gen3ActionSteps::fly_figure_8(Gen3Object& object) {
    int &place = object.sprite_data[6], &quarter = object.sprite_data[7];
    // sprite_data may still hold what another action left, so the first frame clears both
    // counters.
    if (object.movement_frame++ == 0) {
        place = quarter = 0;
        object.anim.paused = false;
    }
    // Odd quarters read the tables from the back: place 0 takes entry 71. With x added in quarters
    // 0 and 3 and taken away in 1 and 2, the sideways moves cancel out over 4 * 72 = 288 frames.
    const bool back = quarter % 2 != 0;
    const int entry = back ? EIGHT_STEPS - 1 - place : place;
    object.x2 += quarter == 0 || quarter == 3 ? EIGHT_X[entry] : -EIGHT_X[entry];
    object.jump_y += EIGHT_Y[entry];
    if (++place < EIGHT_STEPS) {
        return false;
    }
    place = 0;
    if (++quarter < 4) {
        return false;
    }
    object.x2 = object.jump_y = 0;
    finish_step(object, false);
    object.anim.paused = true;
    return true;
}

bool Gen3ActionSteps::break_obstacle(Gen3Object& object) {
    int& frames = object.sprite_data[3];
    // The break plays to its end, then the object blinks for 32 frames and stays hidden; the call
    // after that reports the end.
    switch (object.action_step) {
        case 0:
            object.anim.set_and_start(BREAK_ANIM, 0);
            ++object.action_step;
            return false;
        case 1:
            if (object.anim.ended()) {
                frames = BLINK_FRAMES;
                ++object.action_step;
            }
            return false;
        case 2:
            object.invisible = !object.invisible;
            if (--frames == 0) {
                // An even number of toggles gives back the state from before, so the object is
                // hidden explicitly.
                object.invisible = true;
                ++object.action_step;
            }
            return false;
        default:
            return true;
    }
}

// Up goes from 0 to -160 and leaves the object there; down starts at -160 and ends at 0. The first
// call just places the object and the last just reports, so it takes 1 + 20 + 1 calls.
bool Gen3ActionSteps::fly(Gen3Object& object, bool down) {
    switch (object.action_step) {
        case 0:
            object.jump_y = down ? -FLIGHT : 0;
            ++object.action_step;
            return false;
        case 1:
            object.jump_y += down ? FLIGHT_SPEED : -FLIGHT_SPEED;
            if (object.jump_y == (down ? 0 : -FLIGHT)) {
                ++object.action_step;
            }
            return false;
        default:
            return true;
    }
}

bool Gen3ActionSteps::play(Gen3Object& object, const Row& row) {
    int &pause = object.sprite_data[4], &hops = object.sprite_data[5],
        &angle = object.sprite_data[6], &state = object.sprite_data[7];
    if (row.mode == Row::PLAY) {
        return object.anim.ended();
    }
    if (row.mode == Row::SHAKE) {
        // Adds 4 a frame in a byte: after 64 frames 256 wraps to 0, where the sine and so x2 are
        // back at 0 too.
        state = Byte(state + 4);
        object.x2 = sine256(state) >> 7;
        return state == 0;
    }
    // The values matter: the count of hops is stored as the state, so the first hop leads to PAUSE
    // and the second to REST.
    enum { HOP, PAUSE, REST };
    switch (state) {
        case HOP:
            // The thirteenth frame gives 130, past the half circle, and ends the hop at height 0.
            angle += 10;
            if (angle > 127) {
                angle = 0;
                state = ++hops;
                object.anim.start(0);
                object.anim.paused = false;
            }
            object.jump_y = -(3 * sine256(angle) >> 7);
            object.single_movement_active = object.jump_y != 0;
            return false;
        case PAUSE:
            // On the 17th frame the row's own sequence starts again for the second hop.
            if (++pause > 16) {
                pause = 0;
                object.anim.start(row.parameter);
                state = HOP;
            } else {
                object.single_movement_active = false;
            }
            return false;
        default:
            object.single_movement_active = false;
            // The 81st frame ends the action. The state stays REST, so further calls from
            // keep_still do not start another hop.
            if (++pause <= 80) {
                return false;
            }
            pause = 0;
            return true;
    }
}

bool Gen3ActionSteps::reveal(Gen3Object& object) {
    if (object.movement_type == Gen3MovementTypes::BURIED) {
        return false; // whoever shows how it comes out ends this
    }
    return !Gen3MovementTypes::is_disguise(object.movement_type) ||
           Gen3Disguises::update_reveal(object);
}

bool Gen3ActionSteps::change_levitation(Gen3Object& object, int what) {
    const int slot = stage_.slot_of(object);
    // Waits until the hover comes through height 0, so the object does not jump there; then it
    // goes on as a stop.
    if (what == Row::LEVITATE_WAIT && object.jump_y != 0) {
        return false;
    }
    // Done for a start too: a second entry for the same slot would move the object twice.
    std::erase_if(levitations_, [=](const Levitation& task) { return task.slot == slot; });
    if (what == Row::LEVITATE_START) {
        levitations_.push_back({slot, object.local_id});
    } else {
        object.jump_y = 0;
    }
    return true;
}

void Gen3ActionSteps::levitate() {
    // A slot may hold another object by now; the local id tells them apart, so the newcomer does
    // not inherit the hover.
    std::erase_if(levitations_, [this](const Levitation& task) {
        const Gen3Object& object = stage_.objects[static_cast<std::size_t>(task.slot)];
        return !object.active || object.local_id != task.local_id;
    });
    for (Levitation& task : levitations_) {
        // From 0 the height goes to -1 at timer 0, then by 1 each fourth frame to 3 at timer 16,
        // and back to -1 at 32. The turn comes after the move in the same frame, so the first
        // stretch is a single step.
        if (task.timer % 4 == 0) {
            stage_.objects[static_cast<std::size_t>(task.slot)].jump_y += task.delta;
        }
        if (task.timer % 16 == 0) {
            task.delta = -task.delta;
        }
        task.timer = Word(task.timer + 1);
    }
}

bool Gen3ActionSteps::is_locked(const Gen3Object& object) const {
    return is_one_of(object.local_id, locked_);
}

void Gen3ActionSteps::lock_anim(Gen3Object& object) {
    // Nothing changes for an object already listed or when the list is full. The flags have to go
    // with an entry, because unlock_anim takes them back just for those listed.
    if (is_locked(object) || locked_.size() == MOST_LOCKED) {
        return;
    }
    locked_.push_back(object.local_id);
    object.inanimate = true;
    object.facing_locked = true;
}

void Gen3ActionSteps::unlock_anim(Gen3Object& object) {
    // An object that is not listed keeps its flags, which may have been set in another way.
    if (std::erase(locked_, int{object.local_id}) > 0) {
        object.inanimate = stage_.graphics_of(object).inanimate;
        object.facing_locked = false;
        object.anim.paused = false;
    }
}

} // namespace tavrel
