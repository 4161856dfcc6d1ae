/*
 * Puts the boot cinema on the screen and feeds it the player's buttons. Each frame steps the
 * cinema with the buttons held, drops the picture drawn before and plays the queued sounds; show()
 * then draws a new one when asked. During the title, buttons are collected for the scene to judge,
 * while in other phases a press of A, B, START or SELECT skips.
 */
#include "game/world/cutscenes/splash_screen.h"

#include <algorithm>
#include <utility>

#include "game/core/services.h"
#include "game/render/page/films/copyright_page.h"

namespace tavrel {

using Phase = Gen2BootCinema::Phase;

std::unique_ptr<Gen2SplashScreen> Gen2SplashScreen::open(const Services& services,
                                                         const GameData& data) {
    std::optional<Picture> notice = copyright_picture(data);
    return notice ? std::unique_ptr<Gen2SplashScreen>(
                        new Gen2SplashScreen(services, data, *std::move(notice)))
                  : nullptr;
}

Gen2SplashScreen::Gen2SplashScreen(const Services& services, const GameData& data, Picture notice)
    : OpeningScreen(services.options),
      data_(data),
      sound_(services.sound.new_player()),
      blank_(share(Picture(notice.width, notice.height, notice.at(0, 0)))),
      title_page_(Gen2TitlePage::from_data(data)),
      cinema_(data, title_page_ != nullptr) {
    // Comes after the initialisers because blank_ takes its size and its colour from the notice's
    // first pixel, and the move gives that picture away.
    notice_ = share(std::move(notice));
    play_sounds();
}

void Gen2SplashScreen::play_sounds() {
    for (const MovieEvent& event : cinema_.take_events()) {
        play(event, data_, *sound_);
    }
}

void Gen2SplashScreen::advance_frame() {
    if (cinema_.finished()) {
        return;
    }
    cinema_.advance_frame(held_);
    // Releases are applied after the step, so a button pressed and let go between two frames still
    // counts as held for one.
    for (const Button button : std::exchange(released_, {})) {
        std::erase(held_, button);
    }
    shown_ = nullptr;
    play_sounds();
    if (cinema_.finished()) {
        closed();
    }
}

bool Gen2SplashScreen::handle_button(Button button) {
    if (cinema_.phase() == Phase::TITLE) {
        // A new press cancels a release from the same frame, or the button would be dropped while
        // it is still down.
        std::erase(released_, button);
        if (std::ranges::count(held_, button) == 0) {
            held_.push_back(button);
        }
    } else if (button == Button::A || button == Button::B || button == Button::START ||
               button == Button::SELECT) {
        cinema_.skip_movie();
    }
    return true;
}

void Gen2SplashScreen::release_button(Button button) {
    released_.push_back(button);
}

SharedPicture Gen2SplashScreen::picture() const {
    switch (cinema_.phase()) {
        case Phase::COPYRIGHT:
            return cinema_.notice_shown() ? notice_ : blank_;
        case Phase::PRESENTS:
        case Phase::INTRO_MOVIE:
            return share(cinema_.film().picture());
        case Phase::TITLE:
        case Phase::NEW_GAME:
            return share(title_page_->picture(cinema_.title()->view()));
        case Phase::FINISHED:
            break;
    }
    return blank_;
}

void Gen2SplashScreen::show(ScreenHost& host) {
    // Drawn at most once for each step, however often the host asks.
    if (!shown_) {
        shown_ = picture();
    }
    host.display_film(shown_);
    if (cinema_.title() && host.expanded()) {
        TitleView view = cinema_.title()->view();
        // Cleared before the view becomes part of the key, so its animation alone does not change
        // the key.
        view.haldrith.clear(); // it stays within the picture
        host.display_backdrop(backdrop_.of(std::pair(view, host.view_size()), [&] {
            return title_page_->backdrop(host.view_size(), host.interface_origin(), view);
        }));
    }
}

} // namespace tavrel
