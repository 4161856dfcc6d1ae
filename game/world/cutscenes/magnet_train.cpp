/*
 * Plays the train ride as a chain of scenes and shows it on a screen of its own. The ride keeps
 * byte-sized scroll positions that wrap at 256: the train's lines and the player move in scenes 2
 * and 4, while the scenery runs on in each frame, pauses included. The screen steps the ride,
 * passes its queued sounds on after each step, and signals closed once when the ride finishes.
 */
#include "game/world/cutscenes/magnet_train.h"

#include <algorithm>

#include "game/core/services.h"
#include "game/core/sound/gen2_sfx.h"

namespace tavrel {

namespace {

constexpr int TRAIN_MUSIC = 5;
constexpr int PAUSE = 128, PLAYER_LINE = 85;
constexpr int UPPER_LINES = 48, TRAIN_LINES = 48;
constexpr int FRAMES_PER_STEP = 8, WALK[] = {0, 1, 0, 3};

/// There and back. All go round at 256.
constexpr struct {
    int direction;
    std::uint8_t start, first_stop, last_stop, player;
} RIDES[] = {{1, 96, 64, 160, 252}, {-1, 160, 192, 96, 180}};

} // namespace

Gen2MagnetTrain::Gen2MagnetTrain(bool to_mercadon) {
    const auto& ride = RIDES[to_mercadon ? 1 : 0];
    direction_ = ride.direction;
    train_ = scenery_ = ride.start;
    first_stop_ = ride.first_stop;
    last_stop_ = ride.last_stop;
    player_ = ride.player;
    play_music(TRAIN_MUSIC);
    scroll_scenery();
}

// Keeps the shown value before moving on, so the constructor's call gives the view a position
// before the first frame. Doubling a step of 2 moves the scenery 4 pixels a frame.
void Gen2MagnetTrain::scroll_scenery() {
    shown_scenery_ = static_cast<std::uint8_t>(scenery_ * 2);
    scenery_ = static_cast<std::uint8_t>(scenery_ + direction_ * 2);
}

void Gen2MagnetTrain::advance_frame() {
    if (finished_) {
        return;
    }
    ++frame_;
    switch (scene_) {
        case 0:
            wait_ = PAUSE;
            ++scene_;
            break;
        case 1:
        case 3:
        case 5:
            // The wait is refilled for scenes 1 and 3 but not for 5, which therefore passes in a
            // single frame.
            if (wait_ == 0) {
                ++scene_;
            } else {
                --wait_;
            }
            break;
        case 2:
            roll(first_stop_, 1);
            if (scene_ != 2) {
                wait_ = PAUSE;
            }
            break;
        case 4:
            roll(last_stop_, 2);
            break;
        default:
            finished_ = true;
            play_effect(Gen2Sfx::SFX_TRAIN_ARRIVED);
    }
    scroll_scenery();
}

// The stop is met by equality, so the way to it must be a multiple of the pixels. From 64 down to
// 160 by twos wraps through 0 and takes 80 frames. The player moves against the scroll value,
// which keeps him in place within the train.
void Gen2MagnetTrain::roll(std::uint8_t stop, int pixels) {
    if (train_ == stop) {
        ++scene_;
        return;
    }
    train_ = static_cast<std::uint8_t>(train_ - direction_ * pixels);
    player_ = static_cast<std::uint8_t>(player_ + direction_ * pixels);
}

MagnetTrainView Gen2MagnetTrain::view() const {
    // Frames 1 to 8 show walking picture 0, 9 to 16 picture 1, 17 to 24 picture 0 again and 25 to
    // 32 picture 3. Before the first frame it is -1.
    MagnetTrainView view{
        .player = {player_, PLAYER_LINE},
        .player_frame = frame_ == 0 ? -1 : WALK[(frame_ - 1) / FRAMES_PER_STEP % 4]};
    view.line_scrolls.fill(shown_scenery_);
    std::fill_n(view.line_scrolls.begin() + UPPER_LINES, TRAIN_LINES, train_);
    return view;
}

std::unique_ptr<Gen2MagnetTrainScreen> Gen2MagnetTrainScreen::open(
    const Services& services, const GameData& data, bool to_mercadon,
    const Gen2MagnetTrainPage::Look& look) {
    auto page = Gen2MagnetTrainPage::from_data(data, look);
    // Uses new because std::make_unique cannot reach the private constructor.
    return page ? std::unique_ptr<Gen2MagnetTrainScreen>(
                      new Gen2MagnetTrainScreen(services, data, to_mercadon, std::move(page)))
                : nullptr;
}

Gen2MagnetTrainScreen::Gen2MagnetTrainScreen(const Services& services, const GameData& data,
                                             bool to_mercadon,
                                             std::unique_ptr<Gen2MagnetTrainPage> page)
    : HandheldScreen(services.options),
      data_(data),
      sound_(services.sound),
      ride_(to_mercadon),
      page_(std::move(page)) {
    // The ride queues its music while it is constructed, so without this call the music would
    // start a frame late.
    play_sounds();
}

void Gen2MagnetTrainScreen::play_sounds() {
    for (const MovieEvent& event : ride_.take_events()) {
        play(event, data_, sound_);
    }
}

void Gen2MagnetTrainScreen::advance_frame() {
    if (ride_.finished()) {
        return;
    }
    ride_.advance_frame();
    if (ride_.finished()) {
        closed(); // the music of where it leads to would silence the last sound
    }
    play_sounds();
}

void Gen2MagnetTrainScreen::show(ScreenHost& host) {
    const MagnetTrainView view = ride_.view();
    host.display_film(picture_.of(view, [&] { return page_->picture(view); }));
    if (host.expanded()) {
        host.display_backdrop(surroundings_.of(std::pair(view, host.view_size()), [&] {
            return page_->picture(view, host.view_size(), host.interface_origin());
        }));
    }
}

} // namespace tavrel
