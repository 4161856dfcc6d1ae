/*
 * Moves the rider as a state machine, one step for each call of advance: he gathers speed on the
 * water, is thrown up by a crest, turns in the air, then lands or crashes. Water line and tile
 * come from the course, which the game in turn moves by his speed. Sounds, new objects and the
 * sine go through play, spawn and swing, which the owner must set before the first step. One of
 * the object's values serves as a fraction of height and later as a clock, so it is set to 0
 * before each new use.
 */
#include "game/world/minigames/surfing/surfing_rider.h"

#include <algorithm>
#include <utility>

#include "game/core/sound/gen1_sfx.h"

namespace tavrel {
namespace {

// At 2 for each frame of riding, it takes 128 frames to get from 64 to the 320 that a jump needs.
constexpr int FIRST_SPEED = 64, SPEED_GAIN = 2, TOP_SPEED = 512;
constexpr int ROUGH_LOSS = 64, HARD_LOSS = 128;
constexpr int JUMP_SPEED = 320, SPEED_PER_RISE = 32;
constexpr int LEFT_SAMPLES = 11, RIGHT_SAMPLES = 13, MOST_TURNS = 3;
constexpr int CRASH_FRAMES = 96, LANDING_END = 32, LANDING_STEP = 4, LANDING_DIP = 4;
constexpr int SPRAY_EVERY = 4, ROCK_EVERY = 8, FLATTEST_ANGLE = 2;
constexpr int FLOOR = 144; ///< nobody lands below the picture

/// Framesets: 1 to 14 are a whole turn of the board.
constexpr int BOARD_DOWNHILL = 1, BOARD_LEVEL = 4, BOARD_UPHILL = 5, BOARD_TURN = 14, AT_HOME = 15,
              IN_THE_WATER = 16;

constexpr int SPRAY = 10;

/// What turns of a jump earn: in one direction, or in both.
struct Award {
    int points, object;
};
// The place is the number of turns less one. Turning both ways takes at least two turns, so the
// first entry of BOTH_WAYS is never reached.
constexpr Award ONE_WAY[] = {{50, 4}, {150, 5}, {350, 6}},
                BOTH_WAYS[] = {{0, 0}, {180, 8}, {500, 9}};

// The owner's values of the object
enum { FRACTION = 1, LEFTS, RIGHTS }; ///< places among an object's values

} // namespace

void SurfingRider::begin() {
    state_ = State::RIDING;
    exhausted = false;
    speed_ = FIRST_SPEED;
    radness_ = crash_frames_ = sprays_ = angle_ = rocks_ = rise_ = turns_ = 0;
    angle_falls_ = falling_ = turned_left_ = turned_right_ = false;
}

void SurfingRider::come_home() {
    speed_ = 0;
    state_ = State::HOME;
}

void SurfingRider::advance(Object& rider, bool left, bool right) {
    constexpr int HOP = 16, HOP_STEP = 2, TURN = 64;
    switch (state_) {
        case State::RIDING:
            ride(rider);
            break;
        case State::JUMPING:
            fly(rider, left, right);
            break;
        case State::LANDING:
            land(rider);
            break;
        case State::CRASHED:
            // 96 calls count down while he follows the water; one more puts him back on a level
            // board.
            if (crash_frames_ == 0) {
                state_ = State::RIDING;
                rider.show(BOARD_LEVEL);
            } else {
                --crash_frames_;
                rider.y = byte(course_.rider_line());
            }
            break;
        case State::CARRIED:
            rider.y = byte(course_.rider_line());
            tilt_board(rider);
            break;
        case State::HOME:
            rider.show(AT_HOME);
            // Cleared in each call at home, so that cheering can start its hop from angle 0.
            rider.values[FRACTION] = 0;
            break;
        case State::CHEERING: {
            const int angle = rider.values[FRACTION] % TURN;
            rider.values[FRACTION] = byte(rider.values[FRACTION] + HOP_STEP);
            // The angle grows by 2 a call: 16 calls without offset, then 16 calls through the
            // second half of the swing.
            rider.y_offset = byte(angle < TURN / 2 ? 0 : swing(angle, HOP));
            break;
        }
    }
}

// On the water

void SurfingRider::ride(Object& rider) {
    // Asked only while riding, so whoever is in the air or in the water finishes that first.
    if (exhausted) {
        speed_ = 0;
        state_ = State::CARRIED;
        tilt_board(rider);
        return;
    }
    spray(rider);
    rider.y = byte(course_.rider_line());
    // Comes after the water line is set, so a jump starts from the surface.
    if (is_thrown_up()) {
        start_jump(rider);
        return;
    }
    tilt_board(rider);
    if (speed_ < TOP_SPEED) {
        speed_ += SPEED_GAIN;
    }
}

void SurfingRider::spray(const Object& rider) {
    // The old count is tested, so the first call sprays, and then every fourth.
    if (sprays_++ % SPRAY_EVERY == 0) {
        spawn(SPRAY, {rider.x, course_.spray_line()});
    }
}

bool SurfingRider::is_thrown_up() const {
    return on_beat() && course_.tile_under_rider() == SurfingCourse::CREST && speed_ >= JUMP_SPEED;
}

void SurfingRider::start_jump(Object& rider) {
    // The division comes first, so the result is always even: speeds from 320 to 351 give 20, and
    // 512 gives 32. come_down takes it as both the number of rising steps and the measure of their
    // size.
    rise_ = speed_ / SPEED_PER_RISE * 2;
    falling_ = false;
    tilt_board(rider);
    state_ = State::JUMPING;
    rider.values[FRACTION] = rider.values[LEFTS] = rider.values[RIGHTS] = 0;
    turns_ = 0;
    turned_left_ = turned_right_ = false;
    play(Gen1Sfx::SFX_SURFING_JUMP);
}

void SurfingRider::tilt_board(Object& rider) {
    if (!on_beat()) {
        return;
    }
    switch (course_.tile_under_rider()) {
        case SurfingCourse::RISING:
        case SurfingCourse::CREST:
            // Uphill shows framesets 5 to 7, downhill 1 to 3. An angle above 2 would run from
            // downhill into the level board, 4.
            rider.show(BOARD_UPHILL + angle_);
            break;
        case SurfingCourse::FALLING:
            rider.show(BOARD_DOWNHILL + angle_);
            break;
        default:
            // The angle changes here, where the board is shown level; the next slope shows what
            // has become of it.
            rock_board();
            rider.show(BOARD_LEVEL);
            break;
    }
}

void SurfingRider::rock_board() {
    if (rocks_++ % ROCK_EVERY != 0) {
        return;
    }
    const int end = angle_falls_ ? 0 : FLATTEST_ANGLE;
    // Turning round takes a step of its own, so the angle runs 0, 1, 2, 2, 1, 0, 0, with eight
    // calls to a step.
    if (angle_ == end) {
        angle_falls_ = !angle_falls_;
    } else {
        angle_ += angle_falls_ ? -1 : 1;
    }
}

// In the air

void SurfingRider::fly(Object& rider, bool left, bool right) {
    turn_board(rider, left, right);
    if (!come_down(rider)) {
        return;
    }
    // Has to be judged before IN_THE_WATER replaces the frameset.
    const Landing landing = landing_of(rider.frameset);
    if (landing == Landing::WIPEOUT) {
        speed_ = FIRST_SPEED;
        state_ = State::CRASHED;
        crash_frames_ = CRASH_FRAMES;
        rider.show(IN_THE_WATER);
        play(Gen1Sfx::SFX_SURFING_CRASH);
        return;
    }
    const int loss = landing == Landing::HARD    ? HARD_LOSS
                     : landing == Landing::ROUGH ? ROUGH_LOSS
                                                 : 0;
    // A hard landing at 400 leaves 272, so 24 frames of riding pass before he can jump again.
    speed_ = std::max(speed_ - loss, 0);
    play(Gen1Sfx::SFX_SURFING_LAND);
    // A wipeout has returned by now, so its turns earn nothing.
    award(rider);
    rider.values[FRACTION] = 0;
    state_ = State::LANDING;
}

void SurfingRider::turn_board(Object& rider, bool left, bool right) {
    if (left) {
        rider.values[RIGHTS] = 0;
        // The old count is compared, so the 12th sample to the left completes a turn, and the 14th
        // to the right. A sample the other way clears the count; one without a button leaves it.
        if (rider.values[LEFTS]++ >= LEFT_SAMPLES) {
            turned_left_ = true;
            finish_turn();
            rider.values[LEFTS] = 0;
        }
        rider.show(rider.frameset >= BOARD_TURN ? 1 : rider.frameset + 1);
    } else if (right) {
        rider.values[LEFTS] = 0;
        if (rider.values[RIGHTS]++ >= RIGHT_SAMPLES) {
            turned_right_ = true;
            finish_turn();
            rider.values[RIGHTS] = 0;
        }
        rider.show(rider.frameset == 1 ? BOARD_TURN : rider.frameset - 1);
    }
}

void SurfingRider::finish_turn() {
    // Further turns are still heard but earn no more.
    turns_ = std::min(turns_ + 1, MOST_TURNS);
    play(Gen1Sfx::SFX_SURFING_FLIP);
}

/// A step of the jump, which goes up and down by the square of its strength.
bool SurfingRider::come_down(Object& rider) {
    // Height and fraction form one number in 256ths of a pixel.
    int place = rider.y << 8 | rider.values[FRACTION];
    if (falling_) {
        // Tested before the next step, so he may have sunk below the line in the last call; he is
        // then set onto it.
        if (rider.y < FLOOR && rider.y >= course_.rider_line()) {
            rider.y = byte(course_.rider_line());
            rider.values[FRACTION] = 0;
            return true;
        }
        ++rise_;
        place += 4 * (rise_ / 2) * (rise_ / 2);
    } else if (rise_ == 0) {
        // The peak takes one call without movement.
        falling_ = true;
        return false;
    } else {
        --rise_;
        // The cartridge takes the two bytes away one by one and forgets to carry.
        const int step = 4 * (rise_ / 2) * (rise_ / 2);
        // A step of 324 gives 0xFEBC, the true -324. The result differs only when the low byte is
        // 0: a step of 256 lifts him by 2 pixels instead of 1, and a step of 0 still lifts him by
        // 1.
        place += (~step & 0xFF00) | (-step & 0xFF);
    }
    rider.y = byte(place >> 8);
    rider.values[FRACTION] = byte(place);
    return false;
}

// Down again

/// By how the board stands and what the water does there.
SurfingRider::Landing SurfingRider::landing_of(int frameset) const {
    using enum Landing;
    struct Row {
        Landing flat, rising, falling, crest;
    };
    constexpr Row ROWS[] = {{WIPEOUT, WIPEOUT, ROUGH, WIPEOUT}, {HARD, WIPEOUT, CLEAN, HARD},
                            {ROUGH, WIPEOUT, ROUGH, ROUGH},     {CLEAN, HARD, HARD, CLEAN},
                            {ROUGH, ROUGH, WIPEOUT, CLEAN},     {HARD, CLEAN, WIPEOUT, ROUGH},
                            {WIPEOUT, ROUGH, WIPEOUT, HARD}};
    // Only framesets 1 to 7 have a row; with the board in the other half of its turn, he crashes
    // on any water.
    if (frameset < 1 || frameset > std::ssize(ROWS)) {
        return WIPEOUT;
    }
    // The level board, frameset 4, lands clean on flat water or a crest, but hard on either slope.
    const Row& row = ROWS[frameset - 1];
    switch (course_.tile_under_rider()) {
        case SurfingCourse::RISING:
            return row.rising;
        case SurfingCourse::FALLING:
            return row.falling;
        case SurfingCourse::FACE:
        case SurfingCourse::CREST:
            return row.crest;
        default:
            return row.flat;
    }
}

void SurfingRider::award(const Object& rider) {
    constexpr int ABOVE = 16;
    if (turns_ == 0) {
        return;
    }
    // Three turns in one direction earn 350; one turn each way earns 180.
    const auto& awards = turned_left_ && turned_right_ ? BOTH_WAYS : ONE_WAY;
    const Award& award = awards[turns_ - 1];
    radness_ = std::min(radness_ + award.points, MOST_POINTS);
    spawn(award.object, {rider.x, rider.y - ABOVE});
}

void SurfingRider::land(Object& rider) {
    const int time = rider.values[FRACTION];
    // Eight calls, at times 0 to 28, dip the board; the ninth takes the offset away and lets him
    // ride on.
    if (time >= LANDING_END) {
        rider.y_offset = 0;
        state_ = State::RIDING;
        return;
    }
    rider.values[FRACTION] = byte(time + LANDING_STEP);
    rider.y_offset = byte(swing(time, LANDING_DIP));
    spray(rider);
    rider.y = byte(course_.rider_line());
}

} // namespace tavrel
