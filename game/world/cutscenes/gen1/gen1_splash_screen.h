#pragma once

#include "game/core/sound/sound_port.h"
#include "game/world/cutscenes/gen1/gen1_opening.h"
#include "game/world/cutscenes/opening_screen.h"

namespace tavrel {

/// The opening of a first-generation cartridge, which begins anew when nobody comes to its title.
class Gen1SplashScreen : public OpeningScreen {
public:
    /// Null for a cartridge without one.
    static std::unique_ptr<Gen1SplashScreen> open(const Services& services, const GameData& data);

    void advance_frame() override;
    bool handle_button(Button button) override;
    void release_button(Button button) override { opening_->release(button); }
    void show(ScreenHost& host) override;

private:
    Gen1SplashScreen(const Services& services, const GameData& data,
                     std::unique_ptr<Gen1Opening> opening);

    const GameData& data_;
    Random& random_;
    std::unique_ptr<SoundPort> sound_; ///< goes silent with the screen
    std::unique_ptr<Gen1Opening> opening_;
    bool over_ = false;
    SharedPicture shown_; ///< null: to be drawn when somebody looks
};

} // namespace tavrel
