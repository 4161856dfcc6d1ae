/*
 * Flies the bird out of its ball, past the player or with them, and back. The public calls choose
 * a way and its starting values; step() then advances one frame, moving offset_ along an ellipse
 * round base_, running both animations and copying the outcome to the sprite that the picture list
 * shares. arrived_ marks the end of a way. carry() has to follow swoop(), which forgets the
 * passenger and sets the path that carry() continues.
 */
#include "game/gen3/field/effects/bird.h"

#include <algorithm>

#include "game/gen3/world/effects.h"
#include "game/gen3/world/wrapping.h"

namespace tavrel {

namespace {

using Program = Gen3AffineAnim::Program;
using Sequences = std::vector<Gen3AffineSequence>;

constexpr int JUMP = Gen3SpriteFormat::AFFINE_JUMP;

/// Out of its ball and back.
const Program& ball_zoom() {
    static const Program ZOOM = std::make_shared<const Sequences>(Sequences{
        {{8, 8, -30, 0}, {28, 28, 0, 30}, {}},
        {{256, 256, 64, 0}, {-10, -10, 0, 22}, {}},
    });
    return ZOOM;
}

/// Off with the player, and back from afar.
const Program& player_zoom() {
    // Both sequences jump back and so have no end of their own; step_swoop() or come_near()
    // switches them off.
    static const Program ZOOM = std::make_shared<const Sequences>(Sequences{
        {{24, 24, 0, 1}, {JUMP, 0}},
        {{512, 512, 0, 1}, {-16, -16, 0, 1}, {JUMP, 1}},
    });
    return ZOOM;
}

constexpr Point FIRST_PLACE{255, 180}, SWOOP_PLACE{120, 0};
constexpr int HALF_TURN = 128, FULL_TURN = 256;
constexpr int SLOWEST = 256, FASTEST = 2048; ///< angles a frame, in 1/256

} // namespace

Gen3Bird::Gen3Bird(Gen3ObjectEvents& objects, int gender)
    : objects_(objects),
      hawe_(objects.group() == Gen3Group::HAWE),
      gender_(gender),
      sprite_(std::make_shared<Gen3PictureSprite>()),
      base_(FIRST_PLACE) {
    const Gen3EffectGraphics* const graphics =
        objects_.stage().data.effect_graphics(Gen3Effect::BIRD_TEMPLATE);
    anim_ = Gen3SpriteAnim(graphics ? graphics->program : nullptr);
    affine_.enabled = false;
    sprite_->sprite_slot = objects_.sprites().effect_slot(false);
    sprite_->position = base_;
    sprite_->size = graphics ? graphics->size : Size{32, 32};
    sprite_->priority = sprite_->subpriority = 1;
    objects_.sprites().pics.push_back(sprite_);
}

Gen3Bird::~Gen3Bird() {
    // The list shares ownership, so without this the sprite would stay in it after the bird is
    // gone.
    std::erase(objects_.sprites().pics, sprite_);
}

void Gen3Bird::go(Way way, Point base) {
    way_ = way;
    base_ = base;
    offset_ = {};
    arrived_ = false;
    angle_ = 0;
}

void Gen3Bird::zoom(Program program, int sequence) {
    affine_.use(std::move(program));
    affine_.start(sequence);
    affine_.enabled = true;
}

void Gen3Bird::leave_ball() {
    go(Way::LEAVE_BALL, {hawe_ && gender_ == 0 ? 128 : 118, -48});
    zoom(ball_zoom(), 0);
    // Has to come after go(), which sets the angle to 0.
    angle_ = 64;
    speed_ = SLOWEST;
}

void Gen3Bird::swoop() {
    go(Way::SWOOP, SWOOP_PLACE);
    passenger_ = -1;
}

void Gen3Bird::return_to_ball() {
    go(Way::RETURN_TO_BALL, {!hawe_ ? 94 : gender_ == 0 ? 112 : 100, -32});
    zoom(ball_zoom(), 1);
    angle_ = 240;
    speed_ = FASTEST;
    distance_ = 0;
    braking_ = HALF_TURN;
}

void Gen3Bird::carry(Gen3Object& player, bool off) {
    passenger_ = objects_.stage().slot_of(player);
    if (hawe_) {
        // The way is set without go(), so base and angle stay and the bird flies on from where it
        // is. Gender 0 uses sequences 1 and 2, gender 1 uses 3 and 4.
        way_ = Way::WITH_PLAYER;
        anim_.start(2 * gender_ + (off ? 1 : 2));
        zoom(player_zoom(), off ? 0 : 1);
    }
}

void Gen3Bird::come_near() {
    const Gen3SpriteMatrix matrix = affine_.matrix();
    // At 256, a scale of 1, the zoom ends and the way becomes a plain swoop from the angle
    // reached; the passenger is kept.
    if (hawe_ && affine_.enabled && (matrix.a == 256 || matrix.d == 256)) {
        affine_.enabled = false;
        anim_.start(0);
        way_ = Way::SWOOP;
    }
}

// A frame.

void Gen3Bird::step() {
    switch (way_) {
        case Way::LEAVE_BALL:
            step_from_ball();
            break;
        case Way::RETURN_TO_BALL:
            step_to_ball();
            break;
        case Way::SWOOP:
            step_swoop(140, 4);
            break;
        case Way::WITH_PLAYER:
            step_swoop(180, 2);
            break;
    }
    anim_.animate();
    affine_.animate();
    sprite_->tiles = anim_.tiles;
    sprite_->position = signed16(base_ + offset_);
    // The doubled box leaves room for a picture that is scaled up; it and the matrix go when the
    // zoom is off.
    sprite_->double_size = affine_.enabled;
    sprite_->matrix = affine_.enabled ? std::optional(affine_.matrix()) : std::nullopt;
}

void Gen3Bird::move_on_circle(int angle, int width, int height) {
    // Angle 0 is the right end of the ellipse and 64, a quarter turn, its lowest point, as y grows
    // downwards.
    offset_ = signed16(Point{width * cosine256(angle) >> 8, height * sine256(angle) >> 8});
}

void Gen3Bird::step_from_ball() {
    constexpr int RADIUS = 120, LAST_ANGLE = 129, FASTER = 96;
    if (arrived_) {
        return;
    }
    angle_ += speed_ >> 8;
    move_on_circle(angle_, RADIUS, RADIUS);
    // Starting from 256 and growing by 96, the speed gives first steps of 1, 1, 1 and 2 angles.
    speed_ += speed_ < FASTEST ? FASTER : 0;
    if (angle_ > LAST_ANGLE) {
        arrived_ = true;
        affine_.enabled = false;
    }
}

void Gen3Bird::step_to_ball() {
    constexpr int WIDTH = 32, HEIGHT = 120, DISTANCE = 60, HARDER = 24, HARDEST = 256;
    if (arrived_) {
        return;
    }
    angle_ = (angle_ + (speed_ >> 8)) % FULL_TURN;
    // Counted apart from the angle, which wraps: 60 on from 240 is 300 % 256 = 44.
    distance_ += speed_ >> 8;
    move_on_circle(angle_, WIDTH, HEIGHT);
    speed_ = std::max(speed_ - (speed_ > SLOWEST ? braking_ : 0), SLOWEST);
    braking_ += braking_ < HARDEST ? HARDER : 0;
    if (distance_ >= DISTANCE) {
        arrived_ = sprite_->invisible = true;
        affine_.enabled = false;
    }
}

void Gen3Bird::step_swoop(int width, int speed) {
    constexpr int HEIGHT = 72, BELOW = 8;
    // Placed before the angle grows, so that a swoop begins at angle 0. Half a turn takes 128 / 4
    // = 32 frames, or 64 at speed 2.
    move_on_circle(angle_, width, HEIGHT);
    angle_ = (angle_ + speed) % FULL_TURN;
    if (passenger_ >= 0) {
        Gen3Object& player = objects_.object(passenger_);
        player.screen_position = base_ + offset_ - Point{0, BELOW};
        player.x2 = player.jump_y = 0;
    }
    if (angle_ >= HALF_TURN) {
        arrived_ = true;
        affine_.enabled = affine_.enabled && way_ != Way::WITH_PLAYER;
    }
}

} // namespace tavrel
