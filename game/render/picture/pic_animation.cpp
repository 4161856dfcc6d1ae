/*
 * Plays a fixed list of steps for each occasion, one call of advance() to a frame, and keeps a box
 * of 49 tile numbers for whoever draws the picture. A loading step points the script state at one
 * of two scripts, and the playing step after it runs that script until it ends. Frame commands go
 * to show_frame(), which starts from the still picture and exchanges single tiles. A count of
 * extra frames holds everything up after each load and after the last step.
 */
#include "game/render/picture/pic_animation.h"

#include <algorithm>

#include "game/gen2/layout/format_rules.h"

namespace tavrel {

namespace {

constexpr int BOX = 7; // tiles a side
constexpr int SLOW_SPEED = 4;
constexpr int DOREPEAT = 253, SETREPEAT = 254, ENDANIM = 255;

} // namespace

enum class Gen2PicAnimation::Step : std::uint8_t {
    FINISH,
    SET_WAIT,
    WAIT,
    SETUP,  // load the script
    SETUP2, // load it to run slowly
    IDLE,   // load the idle script
    PLAY,
    PLAY2, // leaves the last frame standing
    CRY,
    CRY_NO_WAIT,
    STEREO_CRY,
};

// Each list ends in FINISH, which advance() relies on when it reads steps_[step_] without a bounds
// check. A playing step needs a loading step before it, and SET_WAIT needs WAIT right after it.
std::span<const Gen2PicAnimation::Step> Gen2PicAnimation::steps_of(Kind kind) {
    using enum Step;
    static constexpr Step MON_SLOW[] = {STEREO_CRY, SETUP2, PLAY, FINISH};
    static constexpr Step MON_NORMAL[] = {STEREO_CRY, SETUP, PLAY, FINISH};
    static constexpr Step MON_MENU[] = {CRY_NO_WAIT, SETUP, PLAY, SET_WAIT,
                                        WAIT,        IDLE,  PLAY, FINISH};
    static constexpr Step MON_TRADE[] = {IDLE, PLAY2, IDLE,  PLAY, SET_WAIT,
                                         WAIT, CRY,   SETUP, PLAY, FINISH};
    static constexpr Step MON_EVOLVE[] = {IDLE,        PLAY,  SET_WAIT, WAIT,
                                          CRY_NO_WAIT, SETUP, PLAY,     FINISH};
    static constexpr Step MON_HATCH[] = {IDLE,     PLAY, CRY_NO_WAIT, SETUP, PLAY,
                                         SET_WAIT, WAIT, IDLE,        PLAY,  FINISH};
    static constexpr Step EGG1[] = {SETUP, PLAY, FINISH};
    static constexpr Step EGG2[] = {IDLE, PLAY, FINISH};
    switch (kind) {
        case Kind::MON_SLOW:
            return MON_SLOW;
        case Kind::MON_NORMAL:
            return MON_NORMAL;
        case Kind::MON_MENU:
        case Kind::MON_HOF:
            return MON_MENU;
        case Kind::MON_TRADE:
            return MON_TRADE;
        case Kind::MON_EVOLVE:
            return MON_EVOLVE;
        case Kind::MON_HATCH:
            return MON_HATCH;
        case Kind::EGG1:
            return EGG1;
        case Kind::EGG2:
            return EGG2;
    }
    return {};
}

Gen2PicAnimation::Gen2PicAnimation(PictureAnimation animation, Kind kind, bool mirrored)
    : animation_(std::move(animation)), steps_(steps_of(kind)), mirrored_(mirrored) {
    // Without a height, a script or steps the flags keep their defaults: finished, and with an
    // empty box. An empty idle script is no obstacle, as its playing step ends in the first call.
    if (animation_.height > 0 && !animation_.script.empty() && !steps_.empty()) {
        finished_ = false;
        started_ = true;
        show_still();
    }
}

Gen2PicAnimation::Cue Gen2PicAnimation::advance() {
    if (finished_) {
        return Cue::NONE;
    }
    if (extra_frames_ > 0) {
        --extra_frames_;
        // The frame after a load brings the count to 0 as well, but steps remain then, so both
        // conditions are needed.
        finished_ = extra_frames_ == 0 && step_ == steps_.size();
        return Cue::NONE;
    }
    switch (steps_[step_]) {
        case Step::FINISH:
            show_still();
            extra_frames_ = 2; // and only then it is finished
            next();
            break;
        case Step::SET_WAIT:
            // This call is already the first of the 18 frames: the fall through makes it 17, and
            // WAIT takes the other 17.
            set_wait_ = WAIT_FRAMES;
            next();
            [[fallthrough]];
        case Step::WAIT:
            if (--set_wait_ <= 0) {
                next();
            }
            break;
        case Step::SETUP:
            load(animation_.script, 0);
            break;
        case Step::SETUP2:
            load(animation_.script, SLOW_SPEED);
            break;
        case Step::IDLE:
            load(animation_.idle, 0);
            break;
        case Step::PLAY:
        case Step::PLAY2: {
            const bool leaves_frame = steps_[step_] == Step::PLAY2;
            run_script();
            if (ended_) {
                next();
                if (!leaves_frame) {
                    show_still();
                }
            }
            break;
        }
        case Step::CRY:
            next();
            return Cue::WAIT;
        case Step::CRY_NO_WAIT:
            next();
            return Cue::NO_WAIT;
        case Step::STEREO_CRY:
            next();
            return Cue::STEREO;
    }
    return Cue::NONE;
}

void Gen2PicAnimation::load(ByteView script, int speed) {
    script_ = script;
    speed_ = speed;
    pair_ = 0;
    repeat_ = wait_ = 0;
    ended_ = script.empty();
    // One more frame passes after the load before the first command runs.
    extra_frames_ = 1;
    next();
}

void Gen2PicAnimation::run_script() {
    if (ended_) {
        return;
    }
    if (wait_ > 0) {
        --wait_;
        return;
    }
    // A script that only jumps about would never show a frame.
    for (std::size_t read = 0; read < script_.size(); ++read) {
        // Running past the script's end, by reading on or by a jump, ends it just as ENDANIM does.
        if (pair_ * 2 + 1 >= script_.size()) {
            break;
        }
        const int command = script_[pair_ * 2], parameter = script_[pair_ * 2 + 1];
        ++pair_;
        if (command == ENDANIM) {
            break;
        }
        if (command == SETREPEAT) {
            repeat_ = parameter;
        } else if (command == DOREPEAT) {
            // After SETREPEAT 3 a passage runs three times in all: the count falls to 2 and to 1,
            // each time with a jump back, then to 0. That call ends without a new frame, and the
            // next one reads on behind the loop.
            if (repeat_ == 0 || --repeat_ == 0) {
                return;
            }
            pair_ = static_cast<std::size_t>(parameter);
        } else {
            show_frame(command);
            // The call that shows the frame counts too, hence the 1 taken off. A parameter of 8 at
            // speed 4 gives 8 + 32 / 16 - 1 = 9 further calls, ten in all; at speed 0 it is eight.
            wait_ = std::max(parameter + parameter * speed_ / 16 - 1, 0);
            return;
        }
    }
    ended_ = true;
}

void Gen2PicAnimation::show_still() {
    for (int cell = 0; cell < BOX * BOX; ++cell) {
        const int column = cell / BOX, row = cell % BOX;
        // Mirroring swaps columns and keeps rows: cell 8, in column 1 and row 1, then gets tile 5
        // * 7 + 1 = 36.
        box_[static_cast<std::size_t>(cell)] =
            static_cast<std::uint8_t>((mirrored_ ? BOX - 1 - column : column) * BOX + row);
    }
}

void Gen2PicAnimation::show_frame(int frame) {
    show_still(); // frames never build on one another
    if (frame < 1 || static_cast<std::size_t>(frame) > animation_.frames.size()) {
        return;
    }
    const int side = animation_.height;
    const ByteView bytes = animation_.frames[static_cast<std::size_t>(frame) - 1];
    const auto mask_size = static_cast<std::size_t>(Gen2Layout::pic_anim_bitmask_bytes(side));
    if (mask_size == 0 || bytes.size() < mask_size) {
        return;
    }
    const int left = side == BOX ? 0 : 1, top = BOX - side;
    std::size_t tile = mask_size;
    for (int place = 0; place < side * side && tile < bytes.size(); ++place) {
        // The mask runs column by column, lowest bit first, and the list behind it has entries for
        // set bits only. At side 5, place 7 is column 1, row 2 of the picture, which is column 2,
        // row 4 of the box: cell 18, or 32 when mirrored.
        if ((bytes[static_cast<std::size_t>(place) / 8] >> place % 8 & 1) == 0) {
            continue;
        }
        const int column = left + place / side;
        const int cell = (mirrored_ ? BOX - 1 - column : column) * BOX + top + place % side;
        box_[static_cast<std::size_t>(cell)] =
            static_cast<std::uint8_t>(Gen2Layout::pic_anim_box_tile(bytes[tile++], side));
    }
}

} // namespace tavrel
