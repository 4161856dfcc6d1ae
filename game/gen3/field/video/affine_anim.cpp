/*
 * Plays the scaling and turning sequences of one sprite and gives the outcome as a matrix. start()
 * and change() only choose a sequence; the next animate() begins it and then adds the current
 * command's values frame by frame until its duration is over. matrix() reads the sums and alters
 * nothing.
 */
#include "game/gen3/field/video/affine_anim.h"

#include "game/gen3/world/wrapping.h"

namespace tavrel {

void Gen3AffineAnim::start(int sequence) {
    x_scale_ = y_scale_ = TRUE_SIZE;
    rotation_ = 0;
    change(sequence);
}

void Gen3AffineAnim::change(int sequence) {
    anim_num_ = sequence;
    beginning_ = true;
    place_.ended = false;
}

void Gen3AffineAnim::animate() {
    if (!enabled) {
        return;
    }
    // A pause does not hold back the first row.
    if (beginning_) {
        // The first sequence says for all of them whether there is anything to do.
        if (place_.at(sequence(0), 0).control() != Gen3Control::END) {
            place_ = {};
            beginning_ = false;
            show();
        }
    } else if (!paused) {
        if (delay_ != 0) {
            delay_ = delay_ - 1;
            add(command());
        } else if (place_.advance(sequence(anim_num_))) {
            show();
        }
    }
}

void Gen3AffineAnim::show() {
    const Gen3AffineCommand row = command();
    // A row of duration 3 is added here and in the next two frames. One of duration 0 sets the
    // values instead: they are cleared before it is added.
    delay_ = row.duration;
    if (delay_ != 0) {
        delay_ = delay_ - 1;
        add(row);
    } else {
        x_scale_ = y_scale_ = 0;
        rotation_ = 0;
        add(row);
    }
}

void Gen3AffineAnim::add(const Gen3AffineCommand& row) {
    x_scale_ = signed16(x_scale_ + row.x);
    y_scale_ = signed16(y_scale_ + row.y);
    rotation_ = rotation_ + row.rotation * 256;
}

Gen3SpriteMatrix Gen3AffineAnim::matrix() const {
    const auto inverse = [](int scale) {
        // The matrix leads from the screen to the image, so the scale is inverted: twice the size,
        // 512, gives 65536 / 512 = 128.
        return scale == 0 ? 0 : signed16(TRUE_SIZE * TRUE_SIZE / scale);
    };
    const int x = inverse(x_scale_), y = inverse(y_scale_);
    const int sine = sine16384(rotation_ >> 8), cosine = cosine16384(rotation_ >> 8);
    return {signed16(x * cosine >> 14), signed16(-(x * sine >> 14)), signed16(y * sine >> 14),
            signed16(y * cosine >> 14)};
}

const Gen3AffineSequence& Gen3AffineAnim::sequence(int number) const {
    static const Gen3AffineSequence NONE;
    return program_ && number < static_cast<int>(program_->size())
               ? (*program_)[static_cast<std::size_t>(number)]
               : NONE;
}

} // namespace tavrel
