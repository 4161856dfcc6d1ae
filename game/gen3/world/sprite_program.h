#pragma once

#include <cstdint>
#include <vector>

#include "game/core/bytes.h"
#include "game/gen3/world/sprite_format.h"

/// What moves the field's sprites: sequences of commands for the image that a sprite shows, and
/// others that turn and scale it.
namespace tavrel {

/// What a command does. A loop repeats all since the loop before it.
enum class Gen3Control { SHOW, LOOP, JUMP, END };

/// A word of a frame animation.
struct Gen3FrameCommand {
    std::uint32_t word = Gen3SpriteFormat::END;

    int code() const { return static_cast<int>(word & 0xFFFF); } ///< the image, or what it does
    Gen3Control control() const {
        return code() < Gen3SpriteFormat::LOOP    ? Gen3Control::SHOW
               : code() == Gen3SpriteFormat::LOOP ? Gen3Control::LOOP
               : code() == Gen3SpriteFormat::JUMP ? Gen3Control::JUMP
                                                  : Gen3Control::END;
    }

    /// For how many frames the image stays, how often the loop repeats, where the jump leads.
    int value() const { return static_cast<int>(word >> 16 & 63); }
    bool h_flip() const { return (word >> 22 & 1) != 0; }
    bool v_flip() const { return (word >> 23 & 1) != 0; }

    bool operator==(const Gen3FrameCommand&) const = default;
};

/// A row of an animation that turns and scales: what is added in each of `duration` frames or, for
/// no duration, what is set at once. A control row has its kind in x and its value in y.
struct Gen3AffineCommand {
    int x = Gen3SpriteFormat::AFFINE_END, y = 0; ///< scales, 256 for the true size
    int rotation = 0;                            ///< 256 make a turn
    int duration = 0;

    Gen3Control control() const {
        return x == Gen3SpriteFormat::AFFINE_LOOP   ? Gen3Control::LOOP
               : x == Gen3SpriteFormat::AFFINE_JUMP ? Gen3Control::JUMP
               : x == Gen3SpriteFormat::AFFINE_END  ? Gen3Control::END
                                                    : Gen3Control::SHOW;
    }
    int value() const { return y; }

    bool operator==(const Gen3AffineCommand&) const = default;
};

using Gen3FrameSequence = std::vector<Gen3FrameCommand>;
using Gen3AffineSequence = std::vector<Gen3AffineCommand>;

/// The images of a sprite and the sequences that choose among them.
struct Gen3SpriteProgram {
    std::vector<Gen3FrameSequence> anims;
    std::vector<ByteView> images;    ///< tiles of four bits a pixel
    std::vector<int> step_positions; ///< the commands at which a foot comes down: four, or none
};

} // namespace tavrel
