#pragma once

#include <memory>
#include <utility>

#include "game/gen3/field/video/sequence_place.h"

namespace tavrel {

/// Runs the frame animation of one sprite: which image it shows, for how long, how mirrored.
///
/// start() chooses a sequence; the next animate(), called once a frame, shows its first image.
class Gen3SpriteAnim {
public:
    using Program = std::shared_ptr<const Gen3SpriteProgram>;

    Gen3SpriteAnim() = default;
    explicit Gen3SpriteAnim(Program program) : program_(std::move(program)) {}

    /// Other pictures for the sprite, which goes on where it is in its sequence.
    void use(Program program) { program_ = std::move(program); }

    void start(int sequence);
    void start_if_different(int sequence);

    /// Takes up a command of the running sequence at once, paused or not.
    void seek(int command);
    void set_and_start(int sequence, int command);

    void animate();

    /// The image stays a frame longer.
    void wait_longer() { delay_ = delay_ + 1; }

    int image = 0;  ///< for weather sprites the first tile that they show
    ByteView tiles; ///< of that image; empty if there is none
    Byte anim_num;  ///< the sequence; a new number alone changes nothing until the next command
    bool h_flip = false, v_flip = false;
    bool paused = false;
    bool affine = false; ///< a matrix draws the sprite, so commands do not mirror it

    int cmd_index() const { return place_.command; }
    int delay() const { return delay_; }
    bool ended() const { return place_.ended; }
    bool beginning() const { return beginning_; }

    int sequence_count() const { return program_ ? static_cast<int>(program_->anims.size()) : 0; }
    const std::vector<int>& step_positions() const;

private:
    const Gen3FrameSequence& sequence() const;
    Gen3FrameCommand command() const { return place_.at(sequence(), place_.command); }
    void advance();
    void show();
    void apply_flips();

    Program program_;
    Gen3SequencePlace place_;
    Masked<6> delay_;
    bool beginning_ = true;
};

} // namespace tavrel
