#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "game/core/signal.h"
#include "game/core/sound_port.h"
#include "game/render/host/handheld_screen.h"
#include "game/render/page/title_page.h"
#include "game/world/cutscenes/boot_movie.h"
#include "game/world/cutscenes/title_scene.h"

namespace tavrel {

class GameData;
struct Services;

/// What a cartridge shows when it is switched on: its notice, its films, its title. It closes when
/// the player leaves the title for the game. Films and titles that a cartridge lacks are skipped.
class Gen2SplashScreen : public HandheldScreen {
public:
    /// Null for a cartridge that has no notice.
    static std::unique_ptr<Gen2SplashScreen> open(const Services& services, const GameData& data);

    void advance_frame() override;
    bool handle_button(Button button) override;
    void release_button(Button button) override;
    void show(ScreenHost& host) override;
    std::string_view name() const override { return "opening"; }

    Signal<> closed;

    enum class Phase { NOTICE, MOVIE, TITLE, LEAVING };
    Phase phase() const { return phase_; }

private:
    Gen2SplashScreen(const Services& services, const GameData& data, Picture notice);

    void start();
    void go_on(); ///< to the next film, the title or the end
    void begin_title();
    void step_title();
    void close();

    const GameData& data_;
    std::unique_ptr<SoundPort> sound_; ///< goes silent with the screen
    SharedPicture notice_, blank_;
    std::unique_ptr<Gen2TitlePage> title_page_;

    Phase phase_ = Phase::NOTICE;
    int frame_ = 0; ///< of the phase
    bool closed_ = false;
    std::size_t next_movie_ = 0;
    std::unique_ptr<BootMovie> movie_;
    std::optional<Gen2TitleScene> title_;
    std::vector<Button> held_;     ///< pressed since the title has begun
    std::vector<Button> released_; ///< since the last frame: a short tap counts too

    SharedPicture shown_; ///< null: to be drawn when somebody looks
    SharedPicture backdrop_;
};

} // namespace tavrel
