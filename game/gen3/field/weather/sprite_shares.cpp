/*
 * Moves the sprite share on odd steps and the share behind on even ones, so a side that is already
 * there still uses up its turn.
 */
#include "game/gen3/field/weather/sprite_shares.h"

#include <algorithm>

namespace tavrel {

bool Gen3SpriteShares::step() {
    // Nothing is shown anew here, so a hidden word stays hidden once the target is reached.
    if (now_ == target_) {
        return true;
    }
    frames_ = frames_ + 1;
    if (frames_ > delay_) {
        frames_ = 0;
        steps_ = steps_ + 1;
        if (steps_ % 2 != 0) {
            now_.sprite += std::clamp(target_.sprite - now_.sprite, -1, 1);
        } else {
            now_.behind += std::clamp(target_.behind - now_.behind, -1, 1);
        }
    }
    show();
    return now_ == target_;
}

} // namespace tavrel
