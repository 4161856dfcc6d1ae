/*
 * Runs the ending credits as a screen. Each frame hands the held buttons to the credits, turns the
 * cue that comes back into music, and then asks whether those buttons end the show. Presses and
 * releases only keep the list of held buttons up to date, and drawing reads the view that the
 * credits have left.
 */
#include "game/world/endings/credits_screen.h"

#include <algorithm>
#include <utility>

#include "game/core/services.h"
#include "game/data/game_data.h"
#include "game/data/world/sound_data.h"

namespace tavrel {

std::unique_ptr<CreditsScreen> CreditsScreen::open(const Services& services, const GameData& data,
                                                   bool skippable) {
    auto credits = Credits::make(data, skippable);
    auto page = CreditsPage::from_data(data);
    return credits && page ? std::unique_ptr<CreditsScreen>(new CreditsScreen(
                                 services, data, std::move(credits), std::move(page)))
                           : nullptr;
}

CreditsScreen::CreditsScreen(const Services& services, const GameData& data,
                             std::unique_ptr<Credits> credits, std::unique_ptr<CreditsPage> page)
    : HandheldScreen(services.options),
      data_(data),
      sound_(services.sound),
      credits_(std::move(credits)),
      page_(std::move(page)) {}

void CreditsScreen::advance_frame() {
    constexpr int FADE_FRAMES = 32;
    // While the credits hold for sound their frame isn't advanced at all, so their own count
    // stands still until the watch is free.
    if (over_ || (credits_->holds_for_sound() && sound_.still_waiting(watch_))) {
        return;
    }
    switch (credits_->advance_frame(held_)) {
        case Credits::Cue::NONE:
            break;
        case Credits::Cue::MUSIC:
            sound_.fade_out();
            sound_.play(data_.sounds().music(Credits::MUSIC));
            break;
        case Credits::Cue::FADE_OVER:
            sound_.fade_to(data_.sounds().music(Credits::CLOSING_MUSIC), FADE_FRAMES);
    }
    close_if_done();
}

bool CreditsScreen::handle_button(Button button) {
    if (over_) {
        return false;
    }
    // A button that repeats while it is down is listed once.
    if (std::ranges::count(held_, button) == 0) {
        held_.push_back(button);
    }
    close_if_done();
    return true;
}

void CreditsScreen::close_if_done() {
    // Both callers return early once over_ is set, so closed is sent a single time. The flag goes
    // up before the signal, so whoever listens already finds the screen over.
    if (credits_->may_finish(held_)) {
        over_ = true;
        closed();
    }
}

void CreditsScreen::show(ScreenHost& host) {
    const CreditsView& view = credits_->view();
    host.display_film(picture_.of(view, [&] { return page_->picture(view); }));
    if (host.expanded()) {
        // The size of the view is part of the key, so a resized window gets new surroundings even
        // while the credits stand still.
        host.display_backdrop(surroundings_.of(std::pair(view, host.view_size()), [&] {
            return page_->surroundings(view, host.view_size(), host.interface_origin());
        }));
    }
}

} // namespace tavrel
