/*
 * Steps an opening movie once a frame and hands its picture to the host. Buttons go straight to
 * the movie; once it has finished, it is either built afresh, when it asks to begin anew, or the
 * screen closes for good. The music starts before the first frame.
 */
#include "game/world/cutscenes/gen1/gen1_splash_screen.h"

#include "game/core/services.h"
#include "game/data/game_data.h"
#include "game/data/world/sound_data.h"

namespace tavrel {

std::unique_ptr<Gen1SplashScreen> Gen1SplashScreen::open(const Services& services,
                                                         const GameData& data) {
    auto opening = Gen1Opening::create(data, services.random);
    return opening ? std::unique_ptr<Gen1SplashScreen>(
                         new Gen1SplashScreen(services, data, std::move(opening)))
                   : nullptr;
}

Gen1SplashScreen::Gen1SplashScreen(const Services& services, const GameData& data,
                                   std::unique_ptr<Gen1Opening> opening)
    : OpeningScreen(services.options),
      data_(data),
      random_(services.random),
      sound_(services.sound.new_player()),
      opening_(std::move(opening)) {
    sound_->play(data.sounds().music(0));
}

void Gen1SplashScreen::advance_frame() {
    if (over_) {
        return;
    }
    // Dropping the shared picture makes the next show() draw a fresh one, so several calls within
    // a frame draw just once.
    shown_ = nullptr;
    if (!opening_->finished()) {
        opening_->advance_frame(*sound_);
    } else if (opening_->begins_anew()) {
        opening_ = Gen1Opening::create(data_, random_);
    } else {
        over_ = true;
        closed();
    }
}

bool Gen1SplashScreen::handle_button(Button button) {
    opening_->press(button);
    return true;
}

void Gen1SplashScreen::show(ScreenHost& host) {
    if (!shown_) {
        shown_ = share(opening_->picture());
    }
    host.display_film(shown_);
}

} // namespace tavrel
