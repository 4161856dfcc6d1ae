/*
 * Plays the flight out and the flight in as two chains of steps. task_ points to the step that
 * run_task() calls; each step waits for a movement, the bird, the fade or a timer and then points
 * task_ to the next, until end() clears it. animate() only moves the bird. The steps share timer_,
 * so one leaves it at the value from which a later one counts. before_ keeps how the player
 * travelled, and end_in() gives it back.
 */
#include "game/gen3/field/effects/flight.h"

#include <iterator>

#include "game/gen3/world/effects.h"

namespace tavrel {

namespace {

using State = Gen3PlayerState;

constexpr int RIDING_ANIM = 22; ///< on its back, looking west

/// How high the player is in each frame of the jump off the bird.
constexpr int HEIGHTS[] = {-2, -4, -5, -6, -7, -8, -8, -8, -7, -7, -6, -5, -3, -2, 0, 2, 4, 8};

} // namespace

bool Gen3Flight::start(const Start& start, Gen3Requests&) {
    if (start.effect != Gen3Effect::FLY_OUT && start.effect != Gen3Effect::FLY_IN) {
        return false;
    }
    if (start.effect == Gen3Effect::FLY_OUT) {
        player_.stand_still();
    }
    effect_ = start.effect;
    helper_ = start.helper;
    task_ = effect_ == Gen3Effect::FLY_OUT ? &Gen3Flight::pose : &Gen3Flight::come_in;
    // The entry stays until end() erases it by effect_, which therefore must not change in
    // between.
    objects_.stage().task_effects.insert(effect_);
    player_.body().prevent_step = true; // who stands there would face about in every frame
    return true;
}

void Gen3Flight::run_task(Gen3Requests& requests) {
    // Null once end() has run, so later calls do nothing.
    if (task_) {
        (this->*task_)(requests);
    }
}

void Gen3Flight::animate(Gen3Requests&) {
    if (bird_) {
        bird_->step();
    }
}

void Gen3Flight::end() {
    objects_.stage().task_effects.erase(effect_);
    task_ = nullptr;
}

void Gen3Flight::take_over() {
    // Has to be saved before `by` is overwritten: later steps ask before_.by whether the player
    // was surfing.
    before_ = player_.body().travel;
    player_.body().travel.by = State::ON_FOOT;
}

void Gen3Flight::mount() {
    player_.body().look_like(State::SURFING);
    Gen3ObjectEvents::turn(rider(), WEST);
    rider().anim.start(RIDING_ANIM);
    rider().inanimate = true;
}

// The way out.

void Gen3Flight::pose(Gen3Requests&) {
    if (!is_moving()) {
        take_over();
        player_.pose();
        task_ = &Gen3Flight::show_helper;
    }
}

void Gen3Flight::show_helper(Gen3Requests& requests) {
    if (is_moving()) {
        return;
    }
    player_.body().show_helper(helper_, false, requests);
    task_ = &Gen3Flight::call_bird;
}

void Gen3Flight::call_bird(Gen3Requests&) {
    if (player_.body().is_helper_shown()) {
        return;
    }
    if (before_.by == State::SURFING) {
        player_.body().bob(Gen3Bob::JUST_MON);
    }
    bird_.emplace(objects_, player_.gender());
    bird_->leave_ball();
    task_ = &Gen3Flight::face_bird;
}

void Gen3Flight::face_bird(Gen3Requests&) {
    if (bird_->has_arrived()) {
        timer_ = 16;
        player_.change_to(State::ON_FOOT);
        player_.body().act_alone(Gen3Action::FACE, WEST);
        task_ = &Gen3Flight::wait_for_bird;
    }
}

void Gen3Flight::wait_for_bird(Gen3Requests& requests) {
    // Stops at 0 however long the turn takes, because jump_on() counts up from there to 8.
    timer_ -= timer_ > 0 ? 1 : 0;
    if (timer_ == 0 && !is_moving()) {
        requests.push_back(Gen3Request::sound("m_fly"));
        bird_->swoop();
        task_ = &Gen3Flight::jump_on;
    }
}

void Gen3Flight::jump_on(Gen3Requests&) {
    if (++timer_ < 8) {
        return;
    }
    mount();
    player_.body().act_alone(Gen3Action::JUMP_IN_PLACE, WEST);
    if (is_tolquay(objects_.group()) && before_.by == State::SURFING) {
        // The pointer is cleared together with the sprite, so that it is not left pointing to what
        // is gone.
        objects_.destroy_effect_sprite(rider().field_effect_sprite);
        rider().field_effect_sprite = nullptr;
    }
    timer_ = 0;
    task_ = &Gen3Flight::take_off;
}

void Gen3Flight::take_off(Gen3Requests&) {
    if (++timer_ < 10) {
        return;
    }
    // Whatever is left of the jump is dropped in the 10th frame, as the bird moves the player from
    // here on.
    Gen3ObjectEvents::clear_held(rider());
    rider().inanimate = rider().has_shadow = false;
    bird_->carry(rider(), true);
    task_ = &Gen3Flight::fade_out;
}

void Gen3Flight::fade_out(Gen3Requests&) {
    if (!bird_->has_arrived()) {
        return;
    }
    if (const auto& weather = objects_.sprites().weather) {
        weather->fade_screen(fade);
    } else {
        // Without weather the palette itself fades, to white (0x7FFF, all 15 colour bits set) or
        // to black.
        const int color = fade == Gen3ScreenFade::TO_WHITE ? 0x7FFF : 0;
        objects_.stage().palette->begin_fade(Gen3Palette::ALL, 0, 0, 16, color);
    }
    task_ = &Gen3Flight::end_out;
}

void Gen3Flight::end_out(Gen3Requests&) {
    // The way out leaves bird_ and prevent_step as they are. come_in() puts a new bird in place,
    // and end_in() lets the player step again.
    if (!objects_.stage().palette->fade_active()) {
        end();
    }
}

// The way in.

void Gen3Flight::come_in(Gen3Requests&) {
    if (is_moving()) {
        return;
    }
    // hang_on() counts this down and lets go in the 17th or the 33rd frame.
    timer_ = is_tolquay(objects_.group()) ? 17 : 33;
    take_over();
    if (before_.by == State::SURFING) {
        player_.body().bob(Gen3Bob::NONE);
    }
    mount();
    rider().invisible = false;
    bird_.emplace(objects_, player_.gender());
    bird_->swoop();
    bird_->carry(rider(), false);
    task_ = &Gen3Flight::hang_on;
}

void Gen3Flight::hang_on(Gen3Requests&) {
    bird_->come_near();
    if (--timer_ > 0) {
        return;
    }
    bird_->let_go();
    // The offsets gathered on the bird become part of the position, so the player stays where he
    // is drawn when they are zeroed for the jump.
    if (rider().screen_position) {
        rider().screen_position = *rider().screen_position + Point{rider().x2, rider().jump_y};
    }
    rider().x2 = rider().jump_y = 0;
    timer_ = 0;
    task_ = &Gen3Flight::jump_off;
}

void Gen3Flight::jump_off(Gen3Requests&) {
    // Negative is up: he rises to 8 pixels above the place where he let go and lands 8 below it,
    // in 18 frames. timer_ is the index, so hang_on() has to leave it at 0.
    rider().jump_y = HEIGHTS[timer_];
    if (++timer_ == std::ssize(HEIGHTS)) {
        task_ = &Gen3Flight::thank_bird;
    }
}

void Gen3Flight::thank_bird(Gen3Requests&) {
    if (bird_->has_arrived()) {
        rider().inanimate = false;
        // Until now he was placed on the screen. From here his map cell decides, so the offsets
        // and screen_position have to go as well.
        Gen3ObjectEvents::move_to_map_coords(rider(), rider().current);
        rider().x2 = rider().jump_y = 0;
        rider().screen_position.reset();
        player_.pose();
        task_ = &Gen3Flight::send_home;
    }
}

void Gen3Flight::send_home(Gen3Requests&) {
    if (!is_moving()) {
        bird_->return_to_ball();
        task_ = &Gen3Flight::wait_for_ball;
    }
}

void Gen3Flight::wait_for_ball(Gen3Requests&) {
    if (bird_->has_arrived()) {
        // Takes the bird off the screen; the player gets his old look back 16 frames later.
        bird_.reset();
        timer_ = 16;
        task_ = &Gen3Flight::end_in;
    }
}

void Gen3Flight::end_in(Gen3Requests&) {
    if (--timer_ > 0) {
        return;
    }
    const bool surfs = before_.by == State::SURFING;
    player_.body().look_like(surfs ? State::SURFING : State::ON_FOOT);
    if (surfs) {
        player_.body().bob(Gen3Bob::PLAYER_AND_MON);
    }
    Gen3ObjectEvents::turn(rider(), SOUTH);
    // Undoes take_over(), and the next line undoes the hold that start() put on stepping.
    player_.body().travel = before_;
    player_.body().prevent_step = false;
    end();
}

} // namespace tavrel
