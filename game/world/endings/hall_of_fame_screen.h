#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "game/core/signal.h"
#include "game/core/sound/sound_port.h"
#include "game/render/host/handheld_screen.h"
#include "game/render/text/text_box.h"
#include "game/world/endings/hall_of_fame.h"

namespace tavrel {

class GameData;
struct FameHabits;
struct Services;

/// Shows pages of the hall of fame one after the other.
///
/// The show for a new champion goes on by itself, except for what the professor says. In the
/// machine on a PC each page waits: A turns it, START goes on to the next team, B leaves.
class HallOfFameScreen : public HandheldScreen {
public:
    static constexpr int MUSIC = 20;

    enum class Mode { SHOW, MACHINE };

    /// Null without pages or letters.
    static std::unique_ptr<HallOfFameScreen> open(const Services& services, const GameData& data,
                                                  std::vector<FameStep> steps, Mode mode);

    void advance_frame() override;
    bool handle_button(Button button) override;
    void show(ScreenHost& host) override;
    std::vector<Layer> layers() const; ///< the same for a menu
    std::string_view name() const override { return "hall of fame"; }

    Signal<bool> closed; ///< whether the player has left the machine

private:
    HallOfFameScreen(const Services& services, const GameData& data, std::vector<FameStep> steps,
                     Mode mode, std::unique_ptr<HallOfFamePage> page);

    const FameStep& step() const { return steps_[at_]; }
    void begin_step();
    void go_on();
    void close(bool left);

    /// The pictures of a step, made when somebody looks.
    struct Art {
        std::size_t step;
        SharedPicture page, back; ///< the latter slides past where pages unfold
        Layer front;              ///< where it rests
    };
    const Art& art() const;
    Art make_art() const;
    PixelBuffer back_shades() const;
    Layer sliding_picture() const;
    Palette page_colors() const;

    const GameData& data_;
    const FameHabits& habits_;
    const bool machine_;
    SoundPort& sound_;
    std::unique_ptr<HallOfFamePage> page_;
    std::vector<FameStep> steps_;
    std::size_t at_ = 0;

    /// What the page waits for.
    enum class Wait { BUTTON, CRY, TEXT, HOLD, RATING_SOUND, OVER } wait_ = Wait::BUTTON;
    int hold_ = 0; ///< frames left
    SoundWatch watch_;
    Gen2TextBox box_;

    SharedPicture field_;
    mutable std::optional<Art> art_;
};

} // namespace tavrel
