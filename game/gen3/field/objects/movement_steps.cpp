/*
 * Drives objects that move by themselves, one frame at a time. The movement type picks a small
 * state machine, whose place is kept in the object's movement_state; state 0 begins it and clears
 * what was held before. A state hands an action to the object with give, and later calls run it
 * with advance until it ends and the next state follows. Types that walk set a direction and ask
 * for collisions before they give a walk. Copiers take their cue from the player's action, and
 * berry trees from the stage of their tree.
 */
#include "game/gen3/field/objects/movement_steps.h"

#include <algorithm>
#include <array>
#include <cstdlib>

#include "game/core/numbers.h"
#include "game/gen3/field/events/berry_trees.h"
#include "game/gen3/field/objects/collisions.h"
#include "game/gen3/field/objects/isle_creature.h"
#include "game/gen3/field/objects/movement_types.h"
#include "game/gen3/field/objects/object_events.h"
#include "game/gen3/world/behaviors.h"
#include "game/gen3/world/effects.h"

namespace tavrel {

namespace {

constexpr Gen3Direction ALL[] = {SOUTH, NORTH, WEST, EAST};

/// Where objects of a type look or walk; 2 or 4 directions, one of them drawn by chance.
std::span<const Gen3Direction> directions_of(int type) {
    // Static, because the span that is returned must outlive the call.
    static constexpr Gen3Direction PAIRS[][2] = {{SOUTH, NORTH}, {WEST, EAST},  {NORTH, WEST},
                                                 {NORTH, EAST},  {SOUTH, WEST}, {SOUTH, EAST}};
    // A direction that is named twice is twice as likely: the first row gives SOUTH half of the
    // time. Padding to four entries also keeps the length a power of two, which any_of needs.
    static constexpr Gen3Direction FOURS[][4] = {{NORTH, SOUTH, WEST, SOUTH},
                                                 {SOUTH, NORTH, EAST, SOUTH},
                                                 {NORTH, WEST, EAST, NORTH},
                                                 {WEST, EAST, SOUTH, SOUTH}};
    if (type >= 13 && type <= 18) {
        return PAIRS[type - 13];
    }
    if (type >= 19 && type <= 22) {
        return FOURS[type - 19];
    }
    if (type >= 3 && type <= 6) {
        // Types 3 and 4 share the first pair, 5 and 6 the second.
        return PAIRS[type <= 4 ? 0 : 1];
    }
    return ALL;
}

constexpr int FIRST_ROUTE = 29, LAST_ROUTE = 52;
// Indexed by type less FIRST_ROUTE. The fourth way of a route is the one that brings the object
// home.
constexpr Gen3Direction ROUTES[][4] = {
    {NORTH, EAST, WEST, SOUTH}, {EAST, WEST, SOUTH, NORTH}, {SOUTH, NORTH, EAST, WEST},
    {WEST, SOUTH, NORTH, EAST}, {NORTH, WEST, EAST, SOUTH}, {WEST, EAST, SOUTH, NORTH},
    {SOUTH, NORTH, WEST, EAST}, {EAST, SOUTH, NORTH, WEST}, {WEST, NORTH, SOUTH, EAST},
    {NORTH, SOUTH, EAST, WEST}, {EAST, WEST, NORTH, SOUTH}, {SOUTH, EAST, WEST, NORTH},
    {EAST, NORTH, SOUTH, WEST}, {NORTH, SOUTH, WEST, EAST}, {WEST, EAST, NORTH, SOUTH},
    {SOUTH, WEST, EAST, NORTH}, {NORTH, WEST, SOUTH, EAST}, {SOUTH, EAST, NORTH, WEST},
    {WEST, SOUTH, EAST, NORTH}, {EAST, NORTH, WEST, SOUTH}, {NORTH, EAST, SOUTH, WEST},
    {SOUTH, WEST, NORTH, EAST}, {WEST, NORTH, EAST, SOUTH}, {EAST, SOUTH, WEST, NORTH},
};
static_assert(std::size(ROUTES) == LAST_ROUTE - FIRST_ROUTE + 1);

/// Which way a copier goes: first how the player's way lies to how the player stood when it was
/// first seen, then the same seen from how the copier stands.
constexpr Gen3Direction RELATIVE[4][4] = {{NORTH, SOUTH, EAST, WEST},
                                          {SOUTH, NORTH, WEST, EAST},
                                          {WEST, EAST, NORTH, SOUTH},
                                          {EAST, WEST, SOUTH, NORTH}};
// Example: the player was first seen facing SOUTH and goes SOUTH. RELATIVE answers NORTH, meaning
// straight ahead, and for a copier that stood facing SOUTH this table turns it back into SOUTH.
constexpr Gen3Direction ABSOLUTE[4][4] = {{NORTH, SOUTH, EAST, WEST},
                                          {SOUTH, NORTH, WEST, EAST},
                                          {EAST, WEST, SOUTH, NORTH},
                                          {WEST, EAST, NORTH, SOUTH}};

constexpr Gen3Direction looked_up(const Gen3Direction (&table)[4][4], Gen3Direction row,
                                  Gen3Direction column) {
    // A direction that is not straight would index outside the table, so it gives NOWHERE. The
    // inner lookup may do so, and the outer one then passes it on.
    return is_straight(row) && is_straight(column) ? table[row - SOUTH][column - SOUTH] : NOWHERE;
}

/// What a copier does after the player, by the kind of the player's movement.
constexpr Gen3Action COPIED[] = {
    Gen3Action::FACE,          Gen3Action::FACE,        Gen3Action::WALK,
    Gen3Action::WALK_FAST,     Gen3Action::WALK_FASTER, Gen3Action::SLIDE,
    Gen3Action::JUMP_IN_PLACE, Gen3Action::JUMP,        Gen3Action::JUMP_FAR};
constexpr int FIRST_ON_GRASS = 59, LAST_ON_GRASS = 62;

constexpr int ROTATION_PAUSE = 48;

/// The next way that a type 23 (sunwise) or 24 (the other way round) turns to.
constexpr Gen3Direction turned(int type, Gen3Direction facing) {
    constexpr Gen3Direction ONE[] = {SOUTH, EAST, WEST, SOUTH, NORTH},
                            OTHER[] = {SOUTH, WEST, EAST, NORTH, SOUTH};
    // Other facings are folded into NOWHERE to stay within the five entries.
    const Gen3Direction from = is_straight(facing) ? facing : NOWHERE;
    return type == 23 ? ONE[from] : OTHER[from];
}

// A berry tree that changes blinks, first as it was, then as it is.
constexpr int BLINK_FRAMES = 64, BERRIES_ANIM = Gen3BerryTrees::BERRIES - 1;

} // namespace

void Gen3MovementSteps::set_up(Gen3Object& object) {
    Gen3Disguises::set_up(object, stage_.slot_of(object), requests_);
    // The flags make this a one-time step per object, so set_up can be called again without
    // reloading the tree or resetting a buried object's priority.
    if (is_berry_tree(object) && !object.berry_initialized) {
        object.berry_initialized = true;
        take_berry_graphics(object);
    } else if (object.movement_type == Gen3MovementTypes::BURIED && !object.buried_initialized) {
        object.buried_initialized = true;
        object.fixed_priority = true;
    }
}

void Gen3MovementSteps::step(Gen3Object& object) {
    const int type = object.movement_type;
    const bool tolquay = is_tolquay(stage_.group);
    // Types that match no branch are left alone, so whatever action they hold is not advanced
    // here.
    if (type == 1 || (type >= 13 && type <= 22)) {
        look_around(object);
    } else if (type >= 2 && type <= 6) {
        wander(object);
    } else if ((type >= 7 && type <= 10) || type == Gen3MovementTypes::INVISIBLE) {
        stand(object);
    } else if (is_berry_tree(object)) {
        grow(object);
    } else if (type == 23 || type == 24) {
        rotate(object);
    } else if (type >= 25 && type <= LAST_ROUTE) {
        patrol(object);
    } else if ((type >= 53 && type <= 56) || (type >= FIRST_ON_GRASS && type <= LAST_ON_GRASS)) {
        copy_player(object);
    } else if (Gen3MovementTypes::is_disguise(type) || type == Gen3MovementTypes::BURIED) {
        start_over(object);
    } else if ((type >= 64 && type <= 75) || (tolquay && type >= 77 && type <= 80)) {
        walk_in_place(object);
    }
}

void Gen3MovementSteps::start_over(Gen3Object& object) {
    Gen3ObjectEvents::clear_held(object);
    object.single_movement_active = false;
}

void Gen3MovementSteps::give(Gen3Object& object, int action) {
    object.movement_action = action;
    // Both counters restart with the action; left over from the last one, they would start the new
    // action in its middle.
    object.movement_frame = object.action_step = 0;
}

bool Gen3MovementSteps::advance(Gen3Object& object) {
    if (!actions_.advance(object)) {
        return false;
    }
    // An action of -1 means that none is held. The caller sees true once, on the frame in which
    // the action ends.
    give(object, -1);
    return true;
}

void Gen3MovementSteps::face(Gen3Object& object) {
    give(object, gen3_action(stage_.group, Gen3Action::FACE, object.facing));
}

void Gen3MovementSteps::choose_delay(Gen3Object& object) {
    // Types below 15 wait 32, 64, 96 or 128 frames; later ones wait 32, 48, 64 or 80.
    const int unit = object.movement_type < 15 ? 32 : 16;
    object.movement_delay = 32 + (stage_.events->random.next() & 3) * unit;
}

/// Whether the wait is over.
bool Gen3MovementSteps::wait(Gen3Object& object) {
    // Counts down before it compares, so a delay of 32 is over on the 32nd call. The delay must be
    // set above zero beforehand.
    object.movement_delay = object.movement_delay - 1;
    return object.movement_delay == 0;
}

Gen3Collision Gen3MovementSteps::ahead(const Gen3Object& object) const {
    // Looks along movement_direction, so set_direction has to come before this call.
    const Gen3Direction direction = object.movement_direction;
    return Gen3Collisions::at(stage_, object, next_cell(object.current, direction), direction);
}

Gen3Direction Gen3MovementSteps::any_of(std::span<const Gen3Direction> directions) {
    const auto chance = static_cast<std::size_t>(stage_.events->random.next());
    // The mask replaces a remainder and reaches each entry only if the length is a power of two: 4
    // directions use mask 3, 2 use mask 1.
    return directions[chance & (directions.size() - 1)];
}

/// Trainers hear a player who dashes past.
bool Gen3MovementSteps::is_close(const Gen3Object& trainer) const {
    if (!player_dashing || (trainer.trainer_type != 1 && trainer.trainer_type != 3)) {
        return false;
    }
    const Gen3Object* const player = stage_.player();
    // The range is a square, tested on each axis by itself. A true answer also guarantees that
    // there is a player.
    return player && std::abs(player->current.x - trainer.current.x) <= trainer.trainer_range &&
           std::abs(player->current.y - trainer.current.y) <= trainer.trainer_range;
}

Gen3Direction Gen3MovementSteps::toward_player(const Gen3Object& trainer,
                                               std::span<const Gen3Direction> allowed) const {
    // Reads the player without a check, so is_close must have answered true first.
    const Cell way = stage_.player()->current - trainer.current;
    const Gen3Direction across = way.x < 0 ? WEST : EAST, along = way.y < 0 ? NORTH : SOUTH;
    const bool is_beside = std::abs(way.x) > std::abs(way.y);
    // The longer axis is preferred, and a tie goes to the vertical one. For an offset of 3,-1 the
    // order is EAST, NORTH; a trainer who may look only SOUTH or NORTH therefore turns NORTH.
    for (const Gen3Direction direction :
         {is_beside ? across : along, is_beside ? along : across, NORTH}) {
        if (std::ranges::count(allowed, direction) > 0) {
            return direction;
        }
    }
    return SOUTH;
}

void Gen3MovementSteps::look_around(Gen3Object& object) {
    enum { BEGIN, FACE, FACING, WAITING };
    int& state = object.movement_state;
    if (state == WAITING) {
        // The wait is counted down before closeness is considered, so the timer runs on each frame
        // spent here. A dashing player cuts the pause short.
        const bool is_over = wait(object), close = is_close(object);
        if (!is_over && !close) {
            return;
        }
        const auto directions = directions_of(object.movement_type);
        Gen3ObjectEvents::set_direction(
            object, close ? toward_player(object, directions) : any_of(directions));
        // The steps below follow in the same frame, so no frame is lost between the choice of a
        // direction and the turn.
        state = FACE;
    }
    if (state == BEGIN) {
        start_over(object);
        state = FACE;
    }
    if (state == FACE) {
        face(object);
        state = FACING;
    }
    if (advance(object)) {
        choose_delay(object);
        object.single_movement_active = false;
        state = WAITING;
    }
}

void Gen3MovementSteps::wander(Gen3Object& object) {
    enum { BEGIN, FACE, FACING, WAITING, CHOOSE, WALKING = 6 };
    int& state = object.movement_state;
    // Goes on through states that need no time and returns where an action or a pause needs
    // another frame.
    for (;;) {
        switch (state) {
            case BEGIN:
                start_over(object);
                state = FACE;
                break;
            case FACE:
                face(object);
                state = FACING;
                break;
            case FACING:
                if (!advance(object)) {
                    return;
                }
                choose_delay(object);
                state = WAITING;
                break;
            case WAITING:
                if (!wait(object)) {
                    return;
                }
                state = CHOOSE;
                break;
            case CHOOSE:
                Gen3ObjectEvents::set_direction(object,
                                                any_of(directions_of(object.movement_type)));
                // Whatever stands in the way, the object still turns to the new direction, then
                // pauses and draws again instead of walking.
                if (ahead(object) != Gen3Collision::NONE) {
                    state = FACE;
                    break;
                }
                give(object,
                     gen3_action(stage_.group, Gen3Action::WALK, object.movement_direction));
                object.single_movement_active = true;
                state = WALKING;
                break;
            default:
                if (advance(object)) {
                    object.single_movement_active = false;
                    state = FACE;
                }
                return;
        }
    }
}

void Gen3MovementSteps::rotate(Gen3Object& object) {
    enum { BEGIN, FACING, WAITING, TURN };
    int& state = object.movement_state;
    if (state == WAITING) {
        const bool is_over = wait(object);
        if (is_over || is_close(object)) {
            state = TURN;
        }
        // The turn waits for the next frame, even when the pause is over.
        return;
    }
    if (state == TURN) {
        // Closeness is asked again because the player may have moved or stopped dashing since the
        // last frame.
        Gen3ObjectEvents::set_direction(object, is_close(object)
                                                    ? toward_player(object, ALL)
                                                    : turned(object.movement_type, object.facing));
        state = BEGIN;
    }
    if (state == BEGIN) {
        start_over(object);
        face(object);
        state = FACING;
    }
    if (advance(object)) {
        object.movement_delay = ROTATION_PAUSE;
        state = WAITING;
    }
}

void Gen3MovementSteps::patrol(Gen3Object& object) {
    enum { BEGIN, CHOOSE, WALKING };
    int& state = object.movement_state;
    if (state == BEGIN) {
        start_over(object);
        state = CHOOSE;
    }
    // A choice covers one cell. After each walk the route is looked at again from the new
    // position.
    if (state == CHOOSE) {
        object.movement_type < FIRST_ROUTE ? go_back_and_forth(object) : follow_route(object);
        const bool blocked = ahead(object) != Gen3Collision::NONE;
        // The route may just have turned the object, so the collision is asked for the final
        // direction. If that way is blocked the object steps on the spot and tries again
        // afterwards.
        give(object, blocked
                         ? gen3_action(stage_.group, Gen3Action::STEP, object.facing)
                         : gen3_action(stage_.group, Gen3Action::WALK, object.movement_direction));
        object.single_movement_active = true;
        state = WALKING;
    }
    if (advance(object)) {
        object.single_movement_active = false;
        state = CHOOSE;
    }
}

void Gen3MovementSteps::go_back_and_forth(Gen3Object& object) const {
    const auto turn_back = [&] {
        Gen3ObjectEvents::set_direction(object, opposite(object.movement_direction));
    };
    // Zero means on the way out, anything else on the way back.
    int& index = object.direction_sequence_index;
    const Gen3Direction out = stage_.initial_facing(object.movement_type);
    Gen3ObjectEvents::set_direction(object, index == 0 ? out : opposite(out));
    // Home again: the direction was just set to the way back, so turning it round gives the way
    // out.
    if (index != 0 && object.current == object.initial) {
        index = 0;
        turn_back();
    }
    // Only the edge of the object's range ends a leg. Other obstacles leave the index alone, and
    // patrol waits in front of them.
    if (ahead(object) == Gen3Collision::OUTSIDE_RANGE) {
        index = Byte(index + 1);
        turn_back();
    }
}

void Gen3MovementSteps::follow_route(Gen3Object& object) const {
    const auto& route = ROUTES[object.movement_type - FIRST_ROUTE];
    // Clamped because the index goes straight into a route of four ways.
    int index = std::clamp(object.direction_sequence_index, 0, 3);
    // The way back is the leg that ends level with the start instead of at the edge of the range.
    // NORTH, EAST, WEST, SOUTH uses index 2: WEST stops at the starting column, then SOUTH leads
    // home. EAST, WEST, SOUTH, NORTH uses index 1, as its second leg already undoes the first.
    const int way_back = route[0] == opposite(route[1]) ? 1 : 2;
    if (index == way_back) {
        const bool on_row = route[way_back] == SOUTH || route[way_back] == NORTH;
        if (on_row ? object.current.y == object.initial.y : object.current.x == object.initial.x) {
            ++index;
        }
    }
    // Tested after the step above, so an object that gets to index 3 while already at home begins
    // a new round at once.
    if (index == 3 && object.current == object.initial) {
        index = 0;
    }
    Gen3ObjectEvents::set_direction(object, route[index]);
    if (ahead(object) == Gen3Collision::OUTSIDE_RANGE) {
        index = std::min(index + 1, 3); // the last way has no other behind it
        Gen3ObjectEvents::set_direction(object, route[index]);
    }
    object.direction_sequence_index = index;
}

void Gen3MovementSteps::copy_player(Gen3Object& object) {
    enum { BEGIN, WATCHING, MOVING };
    int& state = object.movement_state;
    if (state != MOVING) {
        const Gen3Object* const player = stage_.player();
        if (!player) {
            return;
        }
        if (state == BEGIN) {
            start_over(object);
            // Here the index holds the player's facing at first sight, not a place in a route. It
            // is set once, and later copies are measured against it.
            if (object.direction_sequence_index == 0) {
                object.direction_sequence_index = player->facing;
            }
            state = WATCHING;
        }
        const int copied = player->player_copyable_movement;
        // Nothing is copied while the player holds no action. The bounds also protect COPIED,
        // which copy indexes with this number.
        if (player->movement_action < 0 || player_centered || copied < Gen3Copied::FACE ||
            copied > Gen3Copied::JUMP_FAR) {
            return;
        }
        copy(object, *player);
        object.single_movement_active = true;
        state = MOVING;
    }
    // Once the copy has begun it runs to its end without looking at the player.
    if (advance(object)) {
        object.single_movement_active = false;
        state = WATCHING;
    }
}

void Gen3MovementSteps::copy(Gen3Object& object, const Gen3Object& player) {
    const int copied = player.player_copyable_movement;
    const Gen3Direction first_seen = gen3_direction(object.direction_sequence_index);
    Gen3Direction direction = looked_up(ABSOLUTE, stage_.initial_facing(object.movement_type),
                                        looked_up(RELATIVE, first_seen, player.movement_direction));
    Gen3Action action = COPIED[copied];
    if (copied == Gen3Copied::WALK && stage_.is_isle_creature(object)) {
        const Gen3Direction flight = flight_of_isle_creature(stage_, player);
        direction = flight == NOWHERE ? direction : flight;
        // With no flight the creature merely faces the way that the tables gave.
        action = flight == NOWHERE ? Gen3Action::FACE : action;
    }
    // Facing and jumping in place stay in the cell and need no target.
    if (action != Gen3Action::FACE && action != Gen3Action::JUMP_IN_PLACE) {
        Cell target = next_cell(object.current, direction);
        if (action == Gen3Action::JUMP_FAR) {
            // A far jump covers two cells, and the tests below look at the cell where it lands,
            // not at the one it crosses.
            target = next_cell(target, direction);
        }
        const bool needs_grass = object.movement_type >= FIRST_ON_GRASS;
        if (Gen3Collisions::at(stage_, object, target, direction) != Gen3Collision::NONE ||
            (needs_grass && !Gen3Behavior::is_grass(stage_.behavior_at(target), stage_.group))) {
            // A blocked copier still turns in its direction, because only the action is replaced.
            action = Gen3Action::FACE;
        }
    }
    give(object, gen3_action(stage_.group, action, direction));
}

void Gen3MovementSteps::stand(Gen3Object& object) {
    enum { BEGIN, FACING, STANDING };
    int& state = object.movement_state;
    if (state == BEGIN) {
        start_over(object);
        face(object);
        // An object that was hidden before stays hidden, whatever its type.
        object.invisible = object.invisible || object.movement_type == Gen3MovementTypes::INVISIBLE;
        state = FACING;
    }
    if (state == FACING && advance(object)) {
        state = STANDING;
    }
    if (state == STANDING) {
        object.single_movement_active = false;
    }
}

void Gen3MovementSteps::walk_in_place(Gen3Object& object) {
    constexpr Gen3Action STEPS[] = {Gen3Action::STEP, Gen3Action::STEP_FAST,
                                    Gen3Action::STEP_FASTER, Gen3Action::STEP_SLOW};
    enum { BEGIN, STEPPING };
    if (object.movement_state == BEGIN) {
        start_over(object);
        // Four types share a pace: 64 to 67 give 0, 72 to 75 give 2. Types 77 to 79 give 3, and 80
        // would give 4, which the limit brings down to the last entry.
        const int pace = std::min((object.movement_type - 64) / 4, 3);
        give(object, gen3_action(stage_.group, STEPS[pace], object.facing));
        object.movement_state = STEPPING;
    }
    if (advance(object)) {
        object.movement_state = BEGIN;
    }
}

bool Gen3MovementSteps::is_berry_tree(const Gen3Object& object) const {
    return is_tolquay(stage_.group) && object.movement_type == Gen3MovementTypes::BERRY_TREE;
}

void Gen3MovementSteps::take_berry_graphics(Gen3Object& object) {
    // For a berry tree trainer_range holds the number of the tree.
    const Gen3BerryTrees::Tree tree = stage_.events->berries->tree(object.trainer_range);
    if (tree.stage == Gen3BerryTrees::EMPTY) {
        object.invisible = true;
        return;
    }
    const Gen3Berry& known = stage_.data.berry(tree.berry);
    // A berry that does not exist is shown as berry 1.
    const Gen3Berry& berry = known.exists ? known : stage_.data.berry(1);
    const auto stage = static_cast<std::size_t>(tree.stage - 1);
    // Leaves the object as it is when the berry has no picture or palette for this stage, before
    // anything has been changed.
    if (stage >= berry.graphics.size() || stage >= berry.palettes.size()) {
        return;
    }
    looks_.change(object, berry.graphics[stage]);
    // The program is copied before its images are replaced, so that other objects with the same
    // graphics keep theirs.
    auto program = std::make_shared<Gen3SpriteProgram>(*stage_.graphics_of(object).program);
    program->images = berry.images;
    object.anim.use(std::move(program));
    // Set after the change of graphics, so that the berry's palette is the one that stands. The
    // mask keeps the low four bits: 18 becomes 2.
    object.palette_num = berry.palettes[stage] & 15;
    object.anim.start(tree.stage - 1);
}

void Gen3MovementSteps::grow(Gen3Object& object) {
    enum { BEGIN, STANDING, CHANGE, BLINKING_OLD, BLINKING_NEW };
    const auto sparkle = [&] {
        effects_.start(object, Gen3Effect::BERRY_SPARKLE, -1, false, requests_);
    };
    int& state = object.movement_state;
    for (;;) {
        switch (state) {
            case BEGIN: {
                start_over(object);
                const int stage = stage_.events->berries->tree(object.trainer_range).stage;
                object.invisible = stage == Gen3BerryTrees::EMPTY;
                if (stage == Gen3BerryTrees::EMPTY) {
                    // The berry animation still being set tells that the tree bore fruit until
                    // now. Resetting the number to 0 makes the sparkle happen once instead of on
                    // each frame.
                    if (!object.berry_just_picked && object.anim.anim_num == BERRIES_ANIM) {
                        sparkle(); // somebody else has picked it
                        object.anim.anim_num = 0;
                    }
                    return;
                }
                // The animation number records the stage last shown, so a difference means that
                // the tree has changed and has to blink.
                if (object.anim.anim_num != stage - 1) {
                    state = CHANGE;
                    break;
                }
                take_berry_graphics(object);
                give(object, gen3_action(stage_.group, Gen3Action::RESTART_ANIM));
                state = STANDING;
                object.movement_delay = 1;
                break;
            }
            case STANDING:
                if (!advance(object)) {
                    return;
                }
                // Back to BEGIN within the same call, where the stage of the tree is compared
                // again.
                state = BEGIN;
                object.movement_delay = 0;
                break;
            case CHANGE:
                object.single_movement_active = object.berry_sparkling = true;
                sparkle();
                object.movement_delay = 0;
                state = BLINKING_OLD;
                break;
            default:
                object.movement_delay = object.movement_delay + 1;
                // Two frames hidden, two shown: counts 2 and 3 hide the tree, 4 and 5 show it. The
                // last count, 65, leaves it visible.
                object.invisible = (object.movement_delay & 2) != 0;
                object.anim.paused = true;
                if (object.movement_delay <= BLINK_FRAMES) {
                    return;
                }
                object.movement_delay = 0;
                if (state == BLINKING_OLD) {
                    // The new look is taken between the two rounds of blinking. It also moves the
                    // animation number on to the new stage, so that BEGIN finds no further change.
                    take_berry_graphics(object);
                    state = BLINKING_NEW;
                } else {
                    object.berry_sparkling = false;
                    state = BEGIN;
                }
                return;
        }
    }
}

} // namespace tavrel
