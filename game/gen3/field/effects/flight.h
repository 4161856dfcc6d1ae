#pragma once

#include <optional>

#include "game/gen3/field/effects/bird.h"
#include "game/gen3/field/player/avatar.h"

namespace tavrel {

/// A bird carries the player off, and sets it down on another map.
///
/// Effect FLY_OUT ends when the screen has gone dark; then the owner of the field changes the map,
/// and the new map's flight begins with FLY_IN. Until then the player hangs under the bird.
class Gen3Flight : public Gen3FieldRunner {
public:
    /// Both have to live on.
    Gen3Flight(Gen3ObjectEvents& objects, Gen3Avatar& player)
        : objects_(objects), player_(player) {}

    Gen3ScreenFade fade = Gen3ScreenFade::TO_BLACK; ///< at the end of the way out

    /// Only for the two effects.
    bool start(const Start& start, Gen3Requests& requests) override;
    bool active() const override { return task_ != nullptr; }
    int effect() const override { return effect_; }
    void run_task(Gen3Requests& requests) override;
    void animate(Gen3Requests& requests) override;

private:
    using Task = void (Gen3Flight::*)(Gen3Requests&);

    void pose(Gen3Requests& requests);
    void show_helper(Gen3Requests& requests);
    void call_bird(Gen3Requests& requests);
    void face_bird(Gen3Requests& requests);
    void wait_for_bird(Gen3Requests& requests);
    void jump_on(Gen3Requests& requests);
    void take_off(Gen3Requests& requests);
    void fade_out(Gen3Requests& requests);
    void end_out(Gen3Requests& requests);

    void come_in(Gen3Requests& requests);
    void hang_on(Gen3Requests& requests);
    void jump_off(Gen3Requests& requests);
    void thank_bird(Gen3Requests& requests);
    void send_home(Gen3Requests& requests);
    void wait_for_ball(Gen3Requests& requests);
    void end_in(Gen3Requests& requests);

    Gen3Object& rider() const { return player_.object(); }
    bool is_moving() const { return Gen3ObjectEvents::held_status(rider()) == Gen3Held::RUNNING; }
    void take_over();
    void mount();
    void end();

    Gen3ObjectEvents& objects_;
    Gen3Avatar& player_;
    int effect_ = -1;
    Task task_ = nullptr;
    Gen3Helper helper_;
    Gen3Travel before_; ///< how the player travelled
    int timer_ = 0;
    std::optional<Gen3Bird> bird_;
};

} // namespace tavrel
