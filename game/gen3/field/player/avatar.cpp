/*
 * Moves the player's object according to the keys, the ground and the way of travelling. A frame's
 * step first lets the ground carry the player, then waits until the held movement is over, and
 * then passes the keys to the bike or to walking. What the rest of the game has to do is returned
 * as requests. The body is shared by the parts for ground, bike, collisions and tasks, and its
 * running state links one frame to the next. Scripts and field moves bring the player to a stand
 * before they take over.
 */
#include "game/gen3/field/player/avatar.h"

#include "game/gen3/field/objects/collisions.h"

namespace tavrel {

using namespace Gen3Player;

namespace {

/// The flag that says whether the player has learnt to run.
constexpr int running_flag(Gen3Group group) {
    return group == Gen3Group::FP ? 2144 : group == Gen3Group::HAWE ? 2095 : 2240;
}

constexpr int INDOOR_MAP = 8; ///< where nobody runs or rides in Falvik and Pellisk

/// Whether a movement leads nowhere, seen from outside: looking, waiting, steps on the spot.
bool is_stationary(const Gen3ActionRow* row) {
    using Motion = Gen3ActionRow::Motion;
    // An ANIM row counts only if it has a family; without one it is treated as a movement that
    // leads somewhere. No row at all is not stationary either.
    return row && (row->motion == Motion::FACE || row->motion == Motion::DELAY ||
                   row->motion == Motion::IN_PLACE || (row->motion == Motion::ANIM && row->family));
}

} // namespace

Gen3Avatar::Gen3Avatar(Gen3ObjectEvents& objects, int slot, int gender)
    : body_(objects, slot, gender) {}

// Gives null for a wrong gender or direction, and also when no slot can be had for the object. The
// cell is counted with the grid's border, which is taken off for the template. The object begins
// on foot; other ways to travel come through change_to.
std::unique_ptr<Gen3Avatar> Gen3Avatar::open(Gen3ObjectEvents& objects, Cell at,
                                             Gen3Direction direction, int gender) {
    if (gender < 0 || gender > 1 || direction > EAST) {
        return nullptr;
    }
    Gen3ObjectTemplate from;
    from.local_id = Gen3Object::PLAYER;
    from.movement_type = Gen3MovementTypes::PLAYER;
    from.cell = at - Gen3MapGrid::CORNER;
    from.graphics_id = Gen3PlayerBody::graphics(objects.group(), Gen3PlayerState::ON_FOOT, gender);
    const int slot = objects.spawn(from, objects.camera().map_id());
    if (slot < 0) {
        return nullptr;
    }
    std::unique_ptr<Gen3Avatar> avatar(new Gen3Avatar(objects, slot, gender));
    avatar->object().is_player = true;
    Gen3ObjectEvents::set_direction(avatar->object(), direction);
    Gen3Collisions::update_elevation(objects.stage(), avatar->object()); // a step may come at once
    return avatar;
}

// Makes a new avatar for another place and leaves this one as it is. The gender and the bike's
// challenge come along. Facing and way of travelling do so too, unless the player arrives afoot:
// then it faces south and walks. Null if it could not be opened.
std::unique_ptr<Gen3Avatar> Gen3Avatar::arrive(Gen3ObjectEvents& objects, Cell at,
                                               bool afoot) const {
    std::unique_ptr<Gen3Avatar> next =
        open(objects, at, afoot ? SOUTH : body_.object().facing, body_.gender);
    if (next) {
        next->bike_.challenge() = bike_.challenge();
        next->change_to(afoot ? Gen3PlayerState::ON_FOOT : body_.travel.by);
        next->track_camera();
    }
    return next;
}

// A frame.

void Gen3Avatar::update_tile_state() {
    // Sorts the held movement by whether it is still running and whether it leads anywhere. A
    // running step is TRANSITION and a finished one CENTER. A finished movement on the spot is
    // CENTER only after a turn, which is why the running state is asked as well.
    const Gen3Object& player = object();
    if (!Gen3ObjectEvents::is_overridden(player)) {
        tile_state_ = Tile::NOT_MOVING;
        return;
    }
    const bool stationary = is_stationary(gen3_action_row(body_.group, player.movement_action));
    if (Gen3ObjectEvents::held_status(player) == Gen3Held::RUNNING) {
        tile_state_ = stationary ? Tile::NOT_MOVING : Tile::TRANSITION;
    } else {
        tile_state_ = stationary && body_.running != Running::TURN_DIRECTION ? Tile::NOT_MOVING
                                                                             : Tile::CENTER;
    }
}

Gen3Requests Gen3Avatar::step(Gen3Direction direction, int new_keys, int held_keys) {
    Gen3Requests requests;
    // A blocked step does not even let the spinning go on. In both cases the bike does not see
    // this frame's keys.
    if (body_.prevent_step || ground_.spin_on(requests)) {
        return requests;
    }
    bike_.watch(held_keys);
    // Besides answering, this clears a finished movement, so nothing after it finds an old one
    // still held.
    if (!is_free(direction)) {
        return requests;
    }
    clear_movement();
    // The mark left by the tasks is used once and reset. It can only set settled, not clear it;
    // that happens below, as soon as the player is moving.
    body_.travel.settled |= std::exchange(tasks_.settles_next, false);
    // Ground that moves the player takes the frame, and the keys are not looked at.
    if (!ground_.step(requests)) {
        if (body_.on_bike()) {
            bike_.move(direction, new_keys, held_keys, requests);
        } else {
            walk(direction, (held_keys & Gen3Key::B) != 0, requests);
        }
    }
    if (body_.running == Running::MOVING) {
        body_.travel.settled = false;
    }
    return requests;
}

Gen3Requests Gen3Avatar::step_movement_tasks() {
    Gen3Requests requests;
    tasks_.step(requests);
    return requests;
}

/// A movement has to end before the next, but for a bump: who turns away from the wall goes at
/// once.
bool Gen3Avatar::is_free(Gen3Direction direction) {
    Gen3Object& player = object();
    if (Gen3ObjectEvents::clear_held_if_finished(player) != Gen3Held::RUNNING) {
        return true;
    }
    // The four directions of an action follow one another, with south first, so a bump is any
    // action from this one to three after it.
    const int bump = gen3_action(body_.group, Gen3Action::STEP_SLOW, SOUTH);
    const bool bumps = player.movement_action >= bump && player.movement_action < bump + 4;
    // Who keeps pressing towards the wall waits for the bump to end. In Thessol this holds only
    // while the way is still blocked; once it is open, the bump is cut short.
    const bool goes_on = direction == player.movement_direction &&
                         (body_.group != Gen3Group::THESSOL || collisions_.is_blocked(direction));
    if (!bumps || direction == NOWHERE || goes_on) {
        return false;
    }
    Gen3ObjectEvents::clear_held(player);
    return true;
}

void Gen3Avatar::clear_movement() {
    Gen3Object& player = object();
    player.inanimate = player.disable_anim = player.facing_locked = false;
    body_.travel.dashing = false;
}

// On foot and on the water.

void Gen3Avatar::walk(Gen3Direction direction, bool hurries, Gen3Requests& requests) {
    Gen3Object& player = object();
    // Without a direction the player stands. The running state is reset here, so the next key that
    // points elsewhere turns the player first instead of moving it at once.
    if (direction == NOWHERE) {
        body_.running = Running::NOT_MOVING;
        body_.face(player.facing);
        return;
    }
    // From a stand, a new direction only turns the player in this frame. Who is already moving
    // goes round the corner without this pause.
    if (direction != player.movement_direction && body_.running != Running::MOVING) {
        body_.running = Running::TURN_DIRECTION;
        body_.act(Gen3Action::STEP_FAST, direction, Gen3Copied::FACE);
        return;
    }
    body_.running = Running::MOVING;
    const Gen3Collision collision = collisions_.enter(direction, requests);
    // In Hawe a stair warp of this kind just turns the player towards it. Elsewhere it goes on to
    // run_into, like the other collisions.
    if (collision == Gen3Collision::DIRECTIONAL_STAIR_WARP && body_.group == Gen3Group::HAWE) {
        body_.face(direction);
        return;
    }
    if (collision != Gen3Collision::NONE) {
        collisions_.run_into(collision, direction, Gen3Action::STEP_SLOW, requests);
        return;
    }
    // Surfing keeps this pace whatever the B button or stairs say. On land, rock stairs slow both
    // walking and running.
    Gen3Action pace = Gen3Action::WALK_FAST;
    if (body_.travel.by != Gen3PlayerState::SURFING) {
        const bool stairs = body_.on_rock_stairs(direction);
        body_.travel.dashing = hurries && may_run();
        pace = body_.travel.dashing ? (stairs ? Gen3Action::RUN_SLOW : Gen3Action::RUN)
                                    : (stairs ? Gen3Action::WALK_SLOW : Gen3Action::WALK);
    }
    body_.act(pace, direction, Gen3Copied::WALK);
}

// Running needs the flag, ground that allows it and a map that allows it. FP judges the map by its
// type, the others by its own setting.
bool Gen3Avatar::may_run() const {
    const Gen3Map& map = body_.objects.camera().map();
    return body_.travel.by != Gen3PlayerState::UNDERWATER &&
           body_.events().flag_get(running_flag(body_.group)) &&
           !body_.refuses_running(body_.object().current_behavior) &&
           (body_.group == Gen3Group::FP ? map.type != INDOOR_MAP : map.allow_running);
}

bool Gen3Avatar::accepts_field_buttons() const {
    return tile_state_ != Tile::TRANSITION && bike_.speed() != Gen3Speed::FASTEST && !is_carried();
}

bool Gen3Avatar::on_forced_tile() const {
    return Gen3MovingGround::moves(body_.behavior_here(), body_.group);
}

// Scripts hold it still.

void Gen3Avatar::freeze_for_script() {
    // A step between two cells is left to finish, so the player is not stopped off the grid. This
    // relies on the tile state from the last update.
    if (tile_state_ != Tile::TRANSITION && !bike_.on_bumpy_slope()) {
        Gen3ObjectEvents::clear_held(object());
        body_.act_alone(Gen3Action::FACE, object().facing);
    }
}

void Gen3Avatar::stop_for_script() {
    clear_movement();
    Gen3ObjectEvents::set_direction(object(), object().facing);
    if (body_.on_bike()) {
        bike_.rise_on_bumpy_slope();
        bike_.stop();
    }
}

// Ways to travel.

void Gen3Avatar::change_to(Gen3PlayerState state) {
    const bool hawe = body_.group == Gen3Group::HAWE;
    // Hawe has no diving. Surfing while already surfing is ignored there, so that a second blob is
    // not started.
    if (hawe && (state == Gen3PlayerState::UNDERWATER ||
                 (state == Gen3PlayerState::SURFING && body_.travel.by == state))) {
        return;
    }
    // Replaced before anything uses it, so that the looks and the stored way of travelling agree.
    if (hawe && state == Gen3PlayerState::TRICK_BIKE) {
        state = Gen3PlayerState::FAST_BIKE;
    }
    Gen3Object& player = object();
    body_.look_like(state);
    Gen3ObjectEvents::turn(player, player.movement_direction);
    // Has to be set before the branches below, which ask the body whether it is on a bike.
    body_.travel.by = state;
    if (state == Gen3PlayerState::SURFING) {
        player.field_effect_sprite = body_.objects.start_surf_blob(player, player.current);
        body_.bob(Gen3Bob::PLAYER_AND_MON);
    } else if (state == Gen3PlayerState::UNDERWATER) {
        player.field_effect_sprite = body_.objects.start_underwater_bob(player);
    } else if (body_.on_bike()) {
        bike_.get_on();
        ground_.stop_spinning();
        bike_.rise_on_bumpy_slope();
    }
}

bool Gen3Avatar::may_get_on_bike() const {
    const Gen3Map& map = body_.objects.camera().map();
    return body_.travel.by == Gen3PlayerState::ON_FOOT &&
           !body_.refuses_running(body_.behavior_here()) &&
           (body_.group == Gen3Group::FP ? map.type != INDOOR_MAP : map.allow_cycling);
}

bool Gen3Avatar::may_get_off_bike() const {
    return body_.on_bike() && !bike_.on_bumpy_slope();
}

// Whether the player gets off is read first, because change_to alters the answer. When getting
// off, the bike passed in is ignored.
Gen3Requests Gen3Avatar::get_on_off(Gen3PlayerState bike) {
    const bool gets_off = body_.on_bike();
    end_bump();
    change_to(gets_off ? Gen3PlayerState::ON_FOOT : bike);
    return {{gets_off ? Gen3Request::Kind::SPECIAL_MAP_MUSIC : Gen3Request::Kind::CYCLING_MUSIC}};
}

/// Whatever comes next need not wait for it. Who does nothing loses no frame.
void Gen3Avatar::end_bump() {
    // A step between two cells is still not cut off, since freeze_for_script leaves it alone.
    if (Gen3ObjectEvents::held_status(object()) == Gen3Held::RUNNING) {
        freeze_for_script();
    }
}

/// Or its pose would count as one more step.
void Gen3Avatar::stand_still() {
    // The held movement is ended before the direction is set and the bike stopped. The running
    // state comes last, so the next step begins from a stand.
    end_bump();
    stop_for_script();
    body_.running = Running::NOT_MOVING;
}

Gen3Requests Gen3Avatar::surf(const Gen3Helper& helper) {
    Gen3Requests requests;
    stand_still();
    tasks_.surf(helper, requests);
    return requests;
}

// The player is brought to a stand even if the move is then refused.
bool Gen3Avatar::use_move(int effect, const Gen3Helper& helper) {
    stand_still();
    return tasks_.use_move(effect, helper);
}

void Gen3Avatar::climb_waterfall(const Gen3Helper& helper) {
    stand_still();
    tasks_.climb_waterfall(helper);
}

} // namespace tavrel
