/*
 * Interprets a script of moves, one pass at a time. Each move has two halves that run side by
 * side: go() shifts the ground position, and show() picks the picture and the height above it.
 * advance() loads the next move when the last has ended, then adds both halves up into the body's
 * pixels.
 */
#include "game/world/gen1/companion/companion_movement.h"

#include <cmath>
#include <numbers>

namespace tavrel {

using namespace Gen1Layout;

namespace {

/// All ways by number: the four facings, then the diagonals.
constexpr Cell WAYS[] = {DOWN, UP, LEFT, RIGHT, {-1, 1}, {1, 1}, {-1, -1}, {1, -1}};

/// Aside, by where it looks: to its left and right, ahead to both sides, back to both sides.
constexpr int ASIDE[][4] = {{3, 2, 0, 1}, {2, 3, 1, 0}, {5, 6, 4, 7},
                            {4, 7, 6, 5}, {7, 4, 5, 6}, {6, 5, 7, 4}};

} // namespace

void CompanionMovement::start(Bytes script, bool refresh) {
    script_ = std::move(script);
    at_ = 0;
    refresh_ = refresh;
    // Marking the move as ended makes the next advance() load the first one. Ground, height and
    // seen facing stay as the last script left them.
    running_ = ended_ = true;
    shadow_ = false;
}

bool CompanionMovement::advance(CompanionBody& body) {
    if (ended_) {
        running_ = running_ && load();
        in_grass_ = body.in_grass;
    }
    if (!running_) {
        return false;
    }
    shadow_ = false;
    go(body);
    show(body);
    body.pixel = {ground_.x, ground_.y + offset_};
    // A shadow takes the grass away while it jumps; the end of the move restores what was there at
    // its start.
    body.in_grass = ended_ ? in_grass_ : body.in_grass && !shadow_;
    return true;
}

int CompanionMovement::next_byte() {
    // A script that breaks off without an end code ends here all the same.
    return at_ < script_.size() ? script_[at_++] : ZUMBREL_MOVEMENT_END;
}

bool CompanionMovement::load() {
    const auto move = companion_move(next_byte());
    if (!move) {
        return false;
    }
    move_ = *move;
    // The bytes follow the code in this order, the way's before the look's, and only where the
    // move asks for them.
    for (int* parameter : {&move_.way_parameter, &move_.look_parameter}) {
        if (*parameter == CompanionMove::FROM_SCRIPT) {
            *parameter = next_byte();
        }
    }
    way_passes_ = look_passes_ = 0;
    ended_ = false;
    return true;
}

void CompanionMovement::go(CompanionBody& body) {
    const int way = move_.way, facing = body.facing;
    // The low five bits are the passes less one, the next two the pixels less one: 39 gives 8
    // passes of 2 pixels, 16 in all.
    const int passes = (move_.way_parameter & 31) + 1;
    const int pixels = ((move_.way_parameter >> 5) & 3) + 1;
    if (way == WAY_ANCHOR) {
        ground_ = body.pixel;
        offset_ = 0;
        ended_ = true;
        return;
    }
    if (way >= WAY_FACE) {
        body.facing = way - WAY_FACE;
        ended_ = true;
        return;
    }
    ended_ = ++way_passes_ >= passes;
    if (way == WAY_WAIT) {
        return;
    }
    Cell direction;
    if (way >= WAY_STEP) {
        const int number = way - WAY_STEP;
        // A diagonal step has no facing of its own and keeps the old one.
        if (number <= FACING_RIGHT) {
            body.facing = number;
        }
        direction = WAYS[number];
        // The cell changes with the last pass, whereas the pixels move in every one.
        if (ended_) {
            body.cell += direction;
        }
    } else if (way >= WAY_ASIDE) {
        direction = WAYS[ASIDE[way - WAY_ASIDE][facing]];
    } else {
        direction = way == WAY_BACK ? -WAYS[facing] : WAYS[facing];
    }
    ground_ = {ground_.x + direction.x * pixels, ground_.y + direction.y * pixels};
}

void CompanionMovement::show(CompanionBody& body) {
    constexpr int WALK_PASSES = 4, CLOCKWISE_BIT = 64;
    const int look = move_.look;
    const bool jumps = look == LOOK_JUMP_ON || look == LOOK_JUMP_AHEAD;
    if (look == LOOK_STAND || look == LOOK_WALK_AHEAD || look == LOOK_JUMP_AHEAD ||
        look == LOOK_FLOAT) {
        // Turning looks change seen_ alone, so the ways that depend on the facing keep their
        // direction while it spins.
        seen_ = body.facing;
    }
    if (jumps || look == LOOK_FLOAT) {
        offset_ = wave();
        shadow_ = jumps && offset_ != 0;
    } else {
        look_passes_ = (look_passes_ + 1) % ((move_.look_parameter & 15) + 1);
    }
    // In a jump look_passes_ holds the phase of the wave instead of a count, so the legs do not
    // wait for it.
    const bool due = jumps || look_passes_ == 0, turns = look >= LOOK_TURN && look < LOOK_STAND_ON;
    const bool walks = jumps || look == LOOK_WALK_ON || look == LOOK_WALK_AHEAD;
    if (look == LOOK_STAND) {
        body.stand_still();
    } else if (walks && due) {
        body.walk_on(WALK_PASSES);
    } else if (turns && due) {
        seen_ = quarter_turn(
            seen_, look == LOOK_CLOCKWISE ||
                       (look == LOOK_TURN && (move_.look_parameter & CLOCKWISE_BIT) != 0));
    }
    body.look = {seen_, walks ? body.frame : 0, false};
}

/// How far a jump has led below the ground: up and back again, then the same below it.
int CompanionMovement::wave() {
    // A phase of 32 is one arc. Parameter 39 means height 8 and 4 phases a pass: the fourth pass
    // gives -8, the top, and the eighth is back at 0. Going on from there leads below the ground.
    constexpr int HALF = 32, WHOLE = 2 * HALF, UNIT = 256;
    const int height = (move_.look_parameter & 15) + 1;
    look_passes_ = (look_passes_ + (1 << ((move_.look_parameter >> 4) & 7))) % UNIT;
    const int angle = (look_passes_ + HALF) % WHOLE;
    const double share = std::sin((angle % HALF) * std::numbers::pi / HALF);
    const int size = (static_cast<int>(std::lround(share * UNIT)) * height) / UNIT;
    return angle >= HALF ? -size : size;
}

} // namespace tavrel
