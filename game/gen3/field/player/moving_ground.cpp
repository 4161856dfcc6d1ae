/*
 * Moves a player whose cell has a row in the table below. step() looks the row up, carry() turns
 * its kind into a movement or a mat task, and push() tests the way ahead before it gives the
 * movement. travel.forced tells that the ground did the last step, and let_go() goes by it when it
 * takes back the locks. Spinning outlasts its cell: spin_ keeps the row, so that spin_on() can go
 * on pushing across cells that have none.
 */
#include "game/gen3/field/player/moving_ground.h"

#include <algorithm>
#include <array>

#include "game/gen3/world/behaviors.h"

namespace tavrel {

namespace {

enum class Kind { SLIP, WALK, CURRENT, SLIDE, SPIN, JUMP, TURN, MUD };
enum class Where { ANYWHERE, TOLQUAY, HAWE };

/// Counts as moving ground, though it moves nobody.
constexpr int TOLQUAY_STILL = 210;

} // namespace

struct Gen3MovingGround::Row {
    int behavior;
    Kind kind;
    Gen3Direction direction = NOWHERE;
    Where where = Where::ANYWHERE;
};

const Gen3MovingGround::Row* Gen3MovingGround::row_of(int behavior, Gen3Group group) {
    static constexpr Row ROWS[] = {
        {72, Kind::SLIP},
        {Gen3Behavior::TOLQUAY_ICE, Kind::SLIP, NOWHERE, Where::TOLQUAY},
        {Gen3Behavior::HAWE_ICE, Kind::SLIP, NOWHERE, Where::HAWE},
        {64, Kind::WALK, EAST},
        {65, Kind::WALK, WEST},
        {66, Kind::WALK, NORTH},
        {67, Kind::WALK, SOUTH},
        {68, Kind::SLIDE, EAST},
        {69, Kind::SLIDE, WEST},
        {70, Kind::SLIDE, NORTH},
        {71, Kind::SLIDE, SOUTH},
        {80, Kind::CURRENT, EAST},
        {81, Kind::CURRENT, WEST},
        {82, Kind::CURRENT, NORTH},
        {83, Kind::CURRENT, SOUTH},
        {Gen3Behavior::WATERFALL, Kind::CURRENT, SOUTH},
        {84, Kind::SPIN, EAST, Where::HAWE},
        {85, Kind::SPIN, WEST, Where::HAWE},
        {86, Kind::SPIN, NORTH, Where::HAWE},
        {87, Kind::SPIN, SOUTH, Where::HAWE},
        {187, Kind::JUMP, NOWHERE, Where::TOLQUAY},
        {188, Kind::TURN, NOWHERE, Where::TOLQUAY},
        {208, Kind::MUD, SOUTH, Where::TOLQUAY},
    };
    // The edition whose rows don't count here. For a group other than HAWE that is Where::HAWE, so
    // behavior 84 finds no row there, while 64, valid ANYWHERE, is found in both.
    const Where other = group == Gen3Group::HAWE ? Where::TOLQUAY : Where::HAWE;
    const auto row = std::ranges::find_if(ROWS, [=](const Row& candidate) {
        return candidate.behavior == behavior && candidate.where != other;
    });
    return row == std::end(ROWS) ? nullptr : row;
}

bool Gen3MovingGround::moves(int behavior, Gen3Group group) {
    return row_of(behavior, group) || (is_tolquay(group) && behavior == TOLQUAY_STILL);
}

bool Gen3MovingGround::step(Gen3Requests& requests) {
    const Row* const row = row_of(body_.object().current_behavior, body_.group);
    if (!row || body_.travel.settled) {
        let_go();
        return false;
    }
    // Other moving ground ends a spin, so spin_ is either null or a SPIN row, as spin_on() needs.
    // The rows are static, so the pointer stays valid.
    spin_ = row->kind == Kind::SPIN ? row : nullptr;
    return carry(*row, requests);
}

bool Gen3MovingGround::carry(const Row& row, Gen3Requests& requests) {
    Gen3Object& player = body_.object();
    switch (row.kind) {
        case Kind::SLIP:
            player.disable_anim = true;
            return push(Gen3Action::WALK_FAST, player.movement_direction, requests);
        case Kind::WALK:
            return push(Gen3Action::WALK, row.direction, requests);
        case Kind::CURRENT:
            return push(Gen3Action::RIDE_CURRENT, row.direction, requests);
        case Kind::SLIDE:
            player.disable_anim = player.facing_locked = true;
            return push(Gen3Action::WALK_FAST, row.direction, requests);
        case Kind::SPIN:
            requests.push_back(Gen3Request::sound("m_razor_wind2"));
            return push(Gen3Action::SPIN, row.direction, requests);
        case Kind::JUMP:
            // The mat tasks move the player themselves, without push(), so travel.forced is not
            // set here.
            tasks_.jump_on_mat(requests);
            return true;
        case Kind::TURN:
            tasks_.spin_on_mat(requests);
            return true;
        case Kind::MUD:
            break;
    }
    // Only a bike at its fastest gets up.
    if (player.movement_direction == NORTH && bike_.speed() == Gen3Speed::FASTEST) {
        return false;
    }
    player.facing_locked = true;
    const bool carried = push(Gen3Action::WALK_FAST, row.direction, requests);
    if (carried) { // at the foot the bike is left alone, or it would never finish a turn
        bike_.stop();
    }
    return carried;
}

bool Gen3MovingGround::push(Gen3Action action, Gen3Direction direction, Gen3Requests& requests) {
    const Gen3Collision collision = collisions_.enter(direction, requests);
    // Set before let_go(), which does nothing without it: carry() may just have locked the facing
    // or the animation, and a blocked player must get both back.
    body_.travel.forced = true;
    if (collision != Gen3Collision::NONE) {
        let_go();
        // In this range of the enum something has already begun in place of the step, such as a
        // ledge jump or a boulder rolling, so the ground has still taken it.
        if (collision < Gen3Collision::STOP_SURFING || collision > Gen3Collision::PUSHED_BOULDER) {
            return false; // before a closed gate, too: it would hold the player for ever
        }
        if (collision == Gen3Collision::LEDGE_JUMP) {
            body_.jump_ledge(direction, requests);
        }
        // let_go() has just cleared it, but this step still counts as the ground's.
        body_.travel.forced = true;
    } else {
        body_.act(action, direction,
                  action == Gen3Action::SPIN ? Gen3Copied::WALK_FAST : Gen3Copied::WALK);
    }
    body_.running = Gen3Player::Running::MOVING;
    return true;
}

bool Gen3MovingGround::spin_on(Gen3Requests& requests) {
    Gen3Object& player = body_.object();
    if (!spins()) {
        return false;
    }
    const Gen3Held held = Gen3ObjectEvents::held_status(player);
    if (held == Gen3Held::RUNNING) {
        return true;
    }
    if (held == Gen3Held::NONE) { // something else has had the player since
        let_go();
        return false;
    }
    if (player.current_behavior == Gen3Behavior::HAWE_STOP_SPINNING) {
        return false;
    }
    const Row* const here = row_of(player.current_behavior, body_.group);
    // A new arrow takes over the direction: begun on 84, the spin goes east over ordinary cells
    // until 86 turns it north.
    if (here && here->kind == Kind::SPIN) {
        spin_ = here;
    }
    // act() ignores a player who is still overridden, so the finished movement has to go before
    // the next is given.
    Gen3ObjectEvents::clear_held(player);
    // The answer is not needed: if the way is blocked, push() has let go, and spins() is false
    // from then on.
    carry(*spin_, requests);
    return true;
}

void Gen3MovingGround::let_go() {
    if (body_.travel.forced) {
        Gen3Object& player = body_.object();
        player.facing_locked = false;
        player.enable_anim = true;
        Gen3ObjectEvents::set_direction(player, player.facing);
        body_.travel.forced = false;
    }
}

} // namespace tavrel
