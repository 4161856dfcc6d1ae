#pragma once

#include <memory>

#include "game/core/signal.h"
#include "game/render/host/handheld_screen.h"
#include "game/render/picture/kept_picture.h"
#include "game/world/minigames/surfing/surfing_game.h"

namespace tavrel {

struct Services;

/// Plays the surfing game. It takes every press, though it only knows four buttons.
class SurfingScreen : public HandheldScreen {
public:
    SurfingScreen(const Services& services, std::unique_ptr<SurfingGame> game);
    ~SurfingScreen() override; ///< music has its own tempo again

    Signal<int> closed; ///< with the best score

    void advance_frame() override;
    bool handle_button(Button button) override;
    void release_button(Button button) override;
    void show(ScreenHost& host) override;
    std::string_view name() const override { return "surfing"; }

    const SurfingGame& game() const { return *game_; }

private:
    struct Look {
        PixelBuffer shades, slots;
        std::vector<Palette> palettes;
        bool operator==(const Look&) const = default;
    };

    Color deep_water();

    const Services& services_;
    const std::unique_ptr<SurfingGame> game_;
    KeptPicture<Look> picture_;
    Color deep_water_ = WHITE;
};

} // namespace tavrel
