#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "game/gen3/field/video/sequence_place.h"

namespace tavrel {

/// Leads from a place on the screen, counted from a sprite's centre, to the place in its image; 256
/// for one.
struct Gen3SpriteMatrix {
    int a = 256, b = 0, c = 0, d = 256;
    bool operator==(const Gen3SpriteMatrix&) const = default;
};

/// Turns and scales one sprite by the sequences of its graphics.
class Gen3AffineAnim {
public:
    using Program = std::shared_ptr<const std::vector<Gen3AffineSequence>>;

    Gen3AffineAnim() = default;
    explicit Gen3AffineAnim(Program program) : program_(std::move(program)) {}

    void use(Program program) { program_ = std::move(program); }

    void start(int sequence);  ///< from the true size, upright
    void change(int sequence); ///< from how it is now

    void animate();
    Gen3SpriteMatrix matrix() const;

    bool paused = false, enabled = true;

    int cmd_index() const { return place_.command; }
    bool ended() const { return place_.ended; }

private:
    static constexpr int TRUE_SIZE = 256;

    const Gen3AffineSequence& sequence(int number) const;
    Gen3AffineCommand command() const { return place_.at(sequence(anim_num_), place_.command); }
    void show();
    void add(const Gen3AffineCommand& row);

    Program program_;
    Gen3SequencePlace place_;
    Byte anim_num_, delay_;
    bool beginning_ = true;
    int x_scale_ = TRUE_SIZE, y_scale_ = TRUE_SIZE;
    Word rotation_; ///< the angle in the high byte
};

} // namespace tavrel
