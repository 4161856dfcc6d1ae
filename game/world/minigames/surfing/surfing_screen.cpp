#include "game/world/minigames/surfing/surfing_screen.h"

#include <utility>

#include "game/core/services.h"
#include "game/core/sound/sound_port.h"
#include "game/render/gen1/gen1_colors.h"

namespace tavrel {

SurfingScreen::SurfingScreen(const Services& services, std::unique_ptr<SurfingGame> game)
    : HandheldScreen(services.options), services_(services), game_(std::move(game)) {}

SurfingScreen::~SurfingScreen() {
    services_.sound.set_gen1_music_tempo_request(-1);
}

void SurfingScreen::advance_frame() {
    if (game_->finished()) {
        return;
    }
    game_->advance_frame(services_.sound);
    services_.sound.set_gen1_music_tempo_request(game_->tempo());
    if (game_->finished()) {
        closed(game_->best_score());
    }
}

bool SurfingScreen::handle_button(Button button) {
    game_->press(button);
    return true;
}

void SurfingScreen::release_button(Button button) {
    game_->release(button);
}

void SurfingScreen::show(ScreenHost& host) {
    Look look{.shades = game_->lcd.render(), .palettes = game_->palettes()};
    look.slots = game_->lcd.slots;
    host.display_film(picture_.of(
        look, [&] { return Gen1Colors::picture(look.shades, look.slots, look.palettes); }));
}

} // namespace tavrel
