/*
 * Runs a surfing game as a screen: frames and buttons go into the game, and its LCD state comes
 * back as a coloured picture. After each step the music tempo follows the game, until the game
 * finishes and closed carries the best score out.
 */
#include "game/world/minigames/surfing/surfing_screen.h"

#include <utility>

#include "game/core/services.h"
#include "game/core/sound/sound_port.h"
#include "game/render/gen1/gen1_colors.h"

namespace tavrel {

SurfingScreen::SurfingScreen(const Services& services, std::unique_ptr<SurfingGame> game)
    : HandheldScreen(services.options), services_(services), game_(std::move(game)) {}

SurfingScreen::~SurfingScreen() {
    // -1 withdraws the request, or the game's last tempo would outlive the screen.
    services_.sound.set_gen1_music_tempo_request(-1);
}

void SurfingScreen::advance_frame() {
    // Without this stop, closed would fire again on each frame after the end.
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

/// The waves' darker blue, as far as the scene has faded in. It stays while the picture is off.
Color SurfingScreen::deep_water() {
    constexpr int LINE = 80, SHADE = 2;
    const Gen1Lcd& lcd = game_->lcd;
    if ((lcd.lcdc & Gen1Lcd::LCDC_ON) == 0) {
        return deep_water_;
    }
    const std::size_t slot = lcd.slots.pixels.empty() ? 0 : lcd.slots.at(0, LINE);
    const std::vector<Palette>& palettes = game_->palettes();
    // Each shade has two bits in bgp. For shade 2 the shift is 4, so a bgp of 0x90 gives 1, the
    // second colour of the palette.
    const auto shown = static_cast<std::size_t>(lcd.bgp >> 2 * SHADE & 3);
    deep_water_ =
        slot < palettes.size() && shown < palettes[slot].size() ? palettes[slot][shown] : WHITE;
    return deep_water_;
}

void SurfingScreen::show(ScreenHost& host) {
    Look look{.shades = game_->lcd.render(), .palettes = game_->palettes()};
    look.slots = game_->lcd.slots;
    const SharedPicture picture = picture_.of(
        look, [&] { return Gen1Colors::picture(look.shades, look.slots, look.palettes); });
    host.display_on(deep_water(), picture); // waves and score end with the picture
}

} // namespace tavrel
