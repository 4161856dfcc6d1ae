/*
 * Turns a sequence of frame commands into the image, tiles and mirroring that a sprite shows now.
 * Each animate() shows the first command after a start(), counts the delay down or goes on to the
 * next command. New commands, also those that seek() takes up, pass through show(), which sets the
 * delay that later calls use up.
 */
#include "game/gen3/field/video/sprite_anim.h"

#include <algorithm>

namespace tavrel {

void Gen3SpriteAnim::start(int sequence) {
    anim_num = sequence;
    beginning_ = true;
    place_.ended = false;
}

void Gen3SpriteAnim::start_if_different(int sequence) {
    if (Byte(sequence) != anim_num) {
        start(sequence);
    }
}

void Gen3SpriteAnim::seek(int command) {
    place_.command = command - 1;
    place_.ended = false;
    beginning_ = false;
    delay_ = 0;
    advance();
    // show() counts its own frame as the first; here that frame is given back, so a command of 8
    // leaves a delay of 8, not 7. A delay of 0 stays 0.
    if (delay_ != 0) {
        delay_ = delay_ + 1;
    }
}

void Gen3SpriteAnim::set_and_start(int sequence, int command) {
    anim_num = sequence;
    paused = false;
    seek(command);
}

void Gen3SpriteAnim::animate() {
    if (beginning_) {
        place_ = {};
        // A sequence that starts with END stays in its beginning and is tried again at each call.
        if (command().control() != Gen3Control::END) {
            beginning_ = false;
            show();
        }
    } else if (delay_ != 0) {
        delay_ = delay_ - (paused ? 0 : 1);
        apply_flips();
    } else if (!paused) {
        advance();
    }
}

void Gen3SpriteAnim::advance() {
    if (place_.advance(sequence())) {
        show();
    }
}

void Gen3SpriteAnim::show() {
    const Gen3FrameCommand shown = command();
    // The frame that shows it counts: a value of 8 leaves 7 to wait, and the ninth call goes on.
    // Values 0 and 1 both last one frame.
    delay_ = std::max(shown.value() - 1, 0);
    apply_flips();
    image = static_cast<std::int16_t>(shown.code());
    tiles = program_ && image >= 0 && image < static_cast<int>(program_->images.size())
                ? program_->images[static_cast<std::size_t>(image)]
                : ByteView();
}

void Gen3SpriteAnim::apply_flips() {
    if (!affine) {
        h_flip = command().h_flip();
        v_flip = command().v_flip();
    }
}

const std::vector<int>& Gen3SpriteAnim::step_positions() const {
    static const std::vector<int> NONE;
    return program_ ? program_->step_positions : NONE;
}

const Gen3FrameSequence& Gen3SpriteAnim::sequence() const {
    static const Gen3FrameSequence NONE;
    return anim_num < sequence_count() ? program_->anims[static_cast<std::size_t>(anim_num)] : NONE;
}

} // namespace tavrel
