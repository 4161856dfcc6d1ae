#pragma once

#include <array>
#include <cstdint>
#include <memory>

#include "game/core/signal.h"
#include "game/render/host/handheld_screen.h"
#include "game/render/page/films/magnet_train_page.h"
#include "game/render/picture/kept_picture.h"
#include "game/world/cutscenes/movie.h"

namespace tavrel {

struct Services;

/// The ride between the two stations of the magnet train. It takes 375 frames.
class Gen2MagnetTrain : public Movie {
public:
    explicit Gen2MagnetTrain(bool to_mercadon);

    void advance_frame() override;
    bool finished() const override { return finished_; }

    MagnetTrainView view() const;

private:
    void roll(std::uint8_t stop, int pixels); ///< up to a stop, where the next step begins
    void scroll_scenery();

    bool finished_ = false;
    int direction_ = 1;
    std::uint8_t first_stop_, last_stop_;
    std::uint8_t train_;   ///< how far the train's lines are moved
    std::uint8_t scenery_; ///< half as far as those above and below it
    std::uint8_t shown_scenery_ = 0;
    std::uint8_t player_;
    int wait_ = 0;
};

/// Shows the ride over the map. No button ends it.
class Gen2MagnetTrainScreen : public HandheldScreen {
public:
    /// Null where it cannot be drawn.
    static std::unique_ptr<Gen2MagnetTrainScreen> open(const Services& services,
                                                       const GameData& data, bool to_mercadon,
                                                       const Gen2MagnetTrainPage::Look& look);

    void advance_frame() override;
    bool handle_button(Button) override { return true; }
    void show(ScreenHost& host) override;
    std::string_view name() const override { return "magnet train"; }

    Signal<> closed;

private:
    Gen2MagnetTrainScreen(const Services& services, const GameData& data, bool to_mercadon,
                          std::unique_ptr<Gen2MagnetTrainPage> page);

    void play_sounds();

    const GameData& data_;
    SoundPort& sound_;
    Gen2MagnetTrain ride_;
    std::unique_ptr<Gen2MagnetTrainPage> page_;
    KeptPicture<MagnetTrainView> picture_;
    KeptPicture<std::pair<MagnetTrainView, Size>> surroundings_;
};

} // namespace tavrel
