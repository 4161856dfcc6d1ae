#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "game/core/sound/sound_port.h"
#include "game/render/page/films/title_page.h"
#include "game/render/picture/kept_picture.h"
#include "game/world/cutscenes/boot_cinema.h"
#include "game/world/cutscenes/opening_screen.h"

namespace tavrel {

/// The second generation's notice, movies and title.
class Gen2SplashScreen : public OpeningScreen {
public:
    /// Null for a cartridge that has no notice.
    static std::unique_ptr<Gen2SplashScreen> open(const Services& services, const GameData& data);

    void advance_frame() override;
    bool handle_button(Button button) override;
    void release_button(Button button) override;
    void show(ScreenHost& host) override;

    const Gen2BootCinema& cinema() const { return cinema_; }

private:
    Gen2SplashScreen(const Services& services, const GameData& data, Picture notice);

    void play_sounds();
    SharedPicture picture() const;

    const GameData& data_;
    std::unique_ptr<SoundPort> sound_; ///< goes silent with the screen
    SharedPicture notice_, blank_;
    std::unique_ptr<Gen2TitlePage> title_page_;
    Gen2BootCinema cinema_;
    std::vector<Button> held_;     ///< pressed since the title has begun
    std::vector<Button> released_; ///< since the last frame: a short tap counts too

    SharedPicture shown_; ///< null: to be drawn when somebody looks
    KeptPicture<std::pair<TitleView, Size>> backdrop_;
};

} // namespace tavrel
