/*
 * Keeps a stack of menus of which the uppermost gets the buttons, its turn in each frame and the
 * say over the picture. A hold suspends those turns and swallows presses until its sound and
 * frames have run out, then calls what was to follow. Pictures are cached in layers_ and made
 * again in show() after redraw() has marked them stale. An exit is recorded once and kept until
 * somebody listens for it.
 */
#include "game/world/menus/menu_screen.h"

#include <algorithm>

#include "game/core/deferred_calls.h"
#include "game/data/game_data.h"
#include "game/data/graphics/palettes.h"
#include "game/data/world/sound_data.h"
#include "game/input/vell_button.h"
#include "game/options/options.h"
#include "game/render/menu/menu_transition.h"
#include "game/world/hosts/save_summary.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/overworld/world_api.h"

namespace tavrel {

MenuScreen::MenuScreen(const MenuWorld& game)
    : HandheldScreen(game.services.options), game_(game) {}

MenuScreen::~MenuScreen() = default;

Overworld& MenuScreen::world() const {
    return game_.api.world();
}
const GameData& MenuScreen::data() const {
    return world().data;
}
HostWorld MenuScreen::host() const {
    return host_of(game_.api, game_.save, game_.store, game_.random);
}
int MenuScreen::frame_style() const {
    return game_.services.options.textbox_frame;
}

void MenuScreen::close(const MenuPart& part) {
    const auto found =
        std::ranges::find_if(parts_, [&](const auto& open) { return open.get() == &part; });
    // Parts are handed over for later destruction because one may be closing itself, with its own
    // method still running. With A, B and C open, closing B takes B and C, and A hears
    // uncovered().
    for (auto gone = found; gone != parts_.end(); ++gone) {
        game_.services.deferred.destroy_later(std::move(*gone));
    }
    parts_.erase(found, parts_.end());
    redraw();
    if (parts_.empty()) {
        leave();
    } else {
        parts_.back()->uncovered();
    }
}

void MenuScreen::leave(const MenuExit& exit) {
    // The first exit counts; a later one is ignored, even if it has another reason.
    if (!exit_) {
        exit_ = exit;
        tell_exit();
    }
}

void MenuScreen::tell_exit() {
    // A screen can end before its opener has connected to the signal. The exit then waits, and
    // advance_frame() tries again. The flag is set before the call, so that it cannot be told
    // twice.
    if (!exit_told_ && closed.has_listeners()) {
        exit_told_ = true;
        closed(*exit_);
    }
}

const MenuPart* MenuScreen::below(const MenuPart& part) const {
    for (std::size_t place = 1; place < parts_.size(); ++place) {
        if (parts_[place].get() == &part) {
            return parts_[place - 1].get();
        }
    }
    return nullptr;
}

void MenuScreen::party_changed() {
    if (game_.save) {
        set_party_summary(world(), summary_of(data(), *game_.save));
    }
}

// Time and buttons

/// Menus in sight go on moving while they have no turn.
void MenuScreen::advance_waiting() {
    // Goes down from the uppermost part and stops after the first that hides what is below it. The
    // uppermost itself is included only during a hold, since otherwise it gets its real turn in
    // advance_frame().
    for (std::size_t above = parts_.size(); above > 0; --above) {
        const bool covered = above < parts_.size();
        MenuPart& part = *parts_[above - 1];
        if (covered || hold_) {
            part.advance_waiting(covered);
        }
        if (!part.lies_over()) {
            return;
        }
    }
}

void MenuScreen::advance_frame() {
    if (exit_) {
        tell_exit();
        return;
    }
    // A hold of mere frames freezes the picture, while one that waits for a sound lets the parts
    // in sight go on moving.
    if (!hold_ || hold_->sound) {
        advance_waiting();
    }
    if (hold_) {
        if (hold_is_over()) {
            // The hold is taken out before its call is made, so that the call can begin a new one
            // without destroying itself.
            const auto ended = std::move(hold_);
            redraw();
            if (ended->then) {
                ended->then();
            }
            // The remembered press reaches whichever part is uppermost after the call. If the call
            // has begun another hold, the press is swallowed like any other.
            if (ended->read) {
                handle_button(Button::A);
            }
        }
    } else if (!parts_.empty()) {
        parts_.back()->advance_frame();
    }
}

bool MenuScreen::hold_is_over() {
    if (hold_->sound && game_.services.sound.still_waiting(*hold_->sound)) {
        return false;
    }
    hold_->sound.reset();
    // Frames count only after the sound. A hold of 3 is over at the third count, and one of 0 in
    // the very frame in which the sound is found to have ended.
    return --hold_->frames <= 0;
}

bool MenuScreen::handle_button(Button button) {
    if (hold_ && hold_->reads_on) {
        hold_->read |= VellButton::reads_on(button);
    }
    if (hold_ || exit_ || parts_.empty()) {
        return true;
    }
    redraw();
    return parts_.back()->press(button);
}

bool MenuScreen::repeats(Button direction) const {
    return !hold_ && !parts_.empty() && parts_.back()->repeats(direction);
}

void MenuScreen::play(int effect, bool waited) {
    game_.services.sound.play(data().sounds().effect(effect, waited));
}

void MenuScreen::play_own(int effect) {
    game_.services.sound.play(data().sounds().own_effect(effect, true));
}

void MenuScreen::hold(int frames, Then then) {
    // A hold that is still running is replaced, and what was to follow it is dropped.
    hold_ = std::make_unique<Hold>(Hold{frames, std::move(then), {}});
}

void MenuScreen::hold_for_sound(Then then, int frames_more) {
    hold_ = std::make_unique<Hold>(Hold{frames_more, std::move(then), SoundWatch()});
}

void MenuScreen::close_when_silent(const MenuPart& part, Then then) {
    // The part is captured by reference, so it must still be open when the sound ends. The call is
    // made unchecked and must not be empty.
    hold_for_sound([this, &part, then = std::move(then)] {
        close(part);
        then();
    });
}

void MenuScreen::hold_for_jingle(Then then) {
    hold_for_sound(std::move(then));
    hold_->reads_on = true;
}

/// A fade may outlive the screen.
MenuScreen::Then MenuScreen::unless_closed(Then then) const {
    return [alive = std::weak_ptr(alive_), then = std::move(then)] {
        if (!alive.expired()) {
            then();
        }
    };
}

void MenuScreen::fade_to_page(Then open) {
    if (game_.transition) {
        game_.transition->fade_to_menu(unless_closed(std::move(open)));
    } else {
        open();
    }
}

void MenuScreen::clear_to_page(Then open) {
    if (game_.transition) {
        game_.transition->clear_screen(unless_closed(std::move(open)), FadedMenu::PC_ITEM_SCREEN);
    } else {
        open();
    }
}

void MenuScreen::fade_from_page(Then done) {
    if (game_.transition) {
        // An empty call is passed on as empty: wrapped, it would look like a real one and throw
        // when called.
        game_.transition->close_submenu(done ? unless_closed(std::move(done)) : Then());
    } else if (done) {
        done();
    }
}

// Pictures

void MenuScreen::follow_fade() {
    const int order =
        game_.transition ? game_.transition->order() : Gen2WorldPalette::FADE_IDENTITY;
    if (order != fade_order_) {
        fade_order_ = order;
        palette_ = Gen2WorldPalette::text_palette(order);
        redraw();
    }
}

void MenuScreen::show(ScreenHost& host) {
    // Comes before the check of changed_, because a new fade order makes a new palette and the
    // layers have to be built again with it.
    follow_fade();
    if (std::exchange(changed_, false) && !parts_.empty()) {
        layers_ = parts_.back()->layers({});
    }
    if (game_.resumed) { // no map lies behind
        host.display(Layer::solid(WHITE, {0, 0, ScreenHost::WIDTH, ScreenHost::HEIGHT}));
    }
    for (const Layer& layer : layers_) {
        host.display(layer);
    }
}

} // namespace tavrel
