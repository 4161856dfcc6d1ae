#pragma once

#include <memory>
#include <vector>

#include "game/core/signal.h"
#include "game/core/sound/sound_port.h"
#include "game/render/host/handheld_screen.h"
#include "game/render/picture/kept_picture.h"
#include "game/world/endings/credits.h"

namespace tavrel {

struct Services;

/// The ending credits over the whole screen. They take every button.
class CreditsScreen : public HandheldScreen {
public:
    /// Null where the cartridge lacks them.
    static std::unique_ptr<CreditsScreen> open(const Services& services, const GameData& data,
                                               bool skippable);

    /// Whether their music plays on when they are over.
    bool music_outlasts() const { return credits_->music_outlasts(); }

    void advance_frame() override;
    bool handle_button(Button button) override;
    void release_button(Button button) override { std::erase(held_, button); }
    void show(ScreenHost& host) override;
    std::string_view name() const override { return "credits"; }

    Signal<> closed;

private:
    CreditsScreen(const Services& services, const GameData& data, std::unique_ptr<Credits> credits,
                  std::unique_ptr<CreditsPage> page);

    void close_if_done();

    const GameData& data_;
    SoundPort& sound_;
    std::unique_ptr<Credits> credits_;
    std::unique_ptr<CreditsPage> page_;
    std::vector<Button> held_;
    SoundWatch watch_;
    bool over_ = false;
    KeptPicture<CreditsView> picture_;
    KeptPicture<std::pair<CreditsView, Size>> surroundings_;
};

} // namespace tavrel
