/*
 * Runs an evolution screen inside a menu. Frames and buttons pass to the screen, whose signals do
 * no more than set flags; the frame that finds the closing flag set brings back the map's music,
 * closes the part and reports whether the evolution was stopped.
 */
#include "game/world/menus/talks/evolution_part.h"

#include <utility>

#include "game/world/menus/menu_screen.h"
#include "game/world/overworld/maps/map_identity.h"

namespace tavrel {

EvolutionPart::EvolutionPart(MenuScreen& menu, const EvolutionPlan& plan,
                             std::function<void(bool)> ended)
    : MenuPart(menu),
      screen_(EvolutionScreen::open(menu.game().services, menu.data(), {plan})),
      ended_(std::move(ended)) {
    screen_->resolved.listen([this](const EvolutionPlan&, bool stopped) { stopped_ = stopped; });
    screen_->closed.listen([this] { over_ = true; });
}

void EvolutionPart::advance_frame() {
    screen_->advance_frame();
    menu().redraw();
    if (over_) {
        // Taken out first: after close() no member of this part is touched.
        const auto ended = std::move(ended_);
        const bool stopped = stopped_;
        menu().game().services.sound.play(map_music(menu().world()));
        menu().close(*this);
        ended(stopped);
    }
}

std::vector<Layer> EvolutionPart::layers(const MenuOver& /*over*/) const {
    return screen_->layers();
}

} // namespace tavrel
