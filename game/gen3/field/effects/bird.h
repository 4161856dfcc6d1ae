#pragma once

#include <memory>

#include "game/gen3/field/objects/object_events.h"

namespace tavrel {

/// The bird that carries the player. It is on the screen, wherever the camera is, as long as this
/// object lives.
class Gen3Bird {
public:
    /// For a player of this gender, whose picture it carries in Hadrune and Wenthal.
    Gen3Bird(Gen3ObjectEvents& objects, int gender);
    ~Gen3Bird();
    Gen3Bird(const Gen3Bird&) = delete;

    // What it does next; each ends with has_arrived().

    void leave_ball();
    void swoop(); ///< across the screen, again and again
    void return_to_ball();

    /// Takes up the player on its way, going `off` or coming from afar.
    void carry(Gen3Object& player, bool off);

    /// In Hadrune and Wenthal it has been drawn with the player, until it is near enough.
    void come_near();
    void let_go() { passenger_ = -1; }

    bool has_arrived() const { return arrived_; }

    /// One frame.
    void step();

private:
    enum class Way { LEAVE_BALL, SWOOP, RETURN_TO_BALL, WITH_PLAYER };

    void go(Way way, Point base);
    void zoom(Gen3AffineAnim::Program program, int sequence);
    void move_on_circle(int angle, int width, int height);
    void step_from_ball();
    void step_to_ball();
    void step_swoop(int width, int speed);

    Gen3ObjectEvents& objects_;
    const bool hawe_;
    const int gender_;
    std::shared_ptr<Gen3PictureSprite> sprite_;
    Gen3SpriteAnim anim_;
    Gen3AffineAnim affine_;
    Way way_ = Way::LEAVE_BALL;
    Point base_, offset_;
    int angle_ = 0, speed_ = 0, distance_ = 0, braking_ = 0;
    bool arrived_ = false;
    int passenger_ = -1; ///< a slot
};

} // namespace tavrel
