#pragma once

#include <memory>

#include "game/core/signal.h"
#include "game/render/host/handheld_screen.h"

namespace tavrel {

class GameData;
struct Services;

/// What a cartridge shows when it is switched on, up to its title. It closes when the player leaves
/// that for the game.
class OpeningScreen : public HandheldScreen {
public:
    using HandheldScreen::HandheldScreen;

    /// In its generation's manner. Null for a cartridge that shows nothing.
    static std::unique_ptr<OpeningScreen> open(const Services& services, const GameData& data);

    std::string_view name() const override { return "opening"; }

    Signal<> closed;
};

} // namespace tavrel
