/*
 * Steps a trade movie frame by frame and shows its picture, which is drawn only when a host asks
 * and none is kept since the last step. It also chooses the movie by the cartridge's generation.
 */
#include "game/world/cutscenes/trade_screen.h"

#include "game/data/game_data.h"
#include "game/rom/rom_registry.h"
#include "game/world/cutscenes/gen1/gen1_trade_movie.h"
#include "game/world/cutscenes/trade_animation.h"

namespace tavrel {

void TradeAnimationScreen::advance_frame() {
    if (movie_->finished()) {
        return;
    }
    movie_->advance_frame();
    picture_.reset();
    // Sent once, in the frame that ends the movie, as later calls return at the top. Nothing here
    // is touched afterwards.
    if (movie_->finished()) {
        closed();
    }
}

void TradeAnimationScreen::show(ScreenHost& host) {
    if (!picture_) {
        picture_ = share(movie_->picture());
    }
    host.display_on(color_of_pixel(ScreenHost::shaded(pixel_of(WHITE))), picture_);
}

std::unique_ptr<TradeMovie> open_trade_movie(const Services& services, const GameData& data,
                                             const TradeScene& scene, TradeMovie::Side side) {
    if (data.generation() == RomRegistry::GEN1) {
        return Gen1TradeMovie::open(services, data, scene, side);
    }
    return Gen2TradeAnimation::open(services, data, scene, side);
}

} // namespace tavrel
