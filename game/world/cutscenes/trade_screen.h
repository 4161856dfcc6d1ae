#pragma once

#include <memory>

#include "game/core/signal.h"
#include "game/render/host/handheld_screen.h"
#include "game/world/cutscenes/trade_movie.h"

namespace tavrel {

/// Plays the movie of a trade. Nobody can skip it.
class TradeAnimationScreen : public HandheldScreen {
public:
    TradeAnimationScreen(const Gen2Options& options, std::unique_ptr<TradeMovie> movie)
        : HandheldScreen(options), movie_(std::move(movie)) {}

    void advance_frame() override;
    bool handle_button(Button) override { return true; }
    void show(ScreenHost& host) override;
    std::string_view name() const override { return "trade"; }

    Signal<> closed;

private:
    std::unique_ptr<TradeMovie> movie_;
    SharedPicture picture_; ///< null: to be drawn when somebody looks
};

} // namespace tavrel
