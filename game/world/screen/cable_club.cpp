/*
 * Plays the movie of a trade and then goes on to the evolution that the trade may bring. The
 * caller's continuation is not run here but handed on to show_trade_evolution(), on both ways. If
 * no movie can be opened, that happens at once; otherwise it waits until the movie's screen has
 * closed.
 */
#include "game/world/screen/cable_club.h"

#include "game/options/options.h"
#include "game/world/cutscenes/trade_screen.h"
#include "game/world/hosts/trades.h"
#include "game/world/screen/creature_events.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {

void show_trade(WorldStage& stage, const TradeScene& trade, Then after) {
    stage.text_box.visible = false;
    auto movie = open_trade_movie(stage.services, stage.data, trade);
    if (!movie) {
        show_trade_evolution(stage, trade, std::move(after));
        return;
    }
    auto& screen = stage.overlays.open(
        HostSlot::TRADE_ANIMATION,
        std::make_unique<TradeAnimationScreen>(stage.services.options, std::move(movie)));
    stage.overlays.listen(HostSlot::TRADE_ANIMATION, screen.closed,
                          [&stage, trade, after = std::move(after)] {
                              // Copied out first, because closing the screen may destroy this
                              // listener and its captures.
                              const TradeScene done = trade;
                              const Then next = after;
                              stage.overlays.close(HostSlot::TRADE_ANIMATION);
                              stage.redraw = true;
                              show_trade_evolution(stage, done, next);
                          });
}

} // namespace tavrel
