/*
 * Keeps the living players in the order in which they were made; each enters the list in its
 * constructor and leaves it in its destructor. Requests go to the back of the list, while the
 * per-frame calls reach every player in it.
 */
#include "game/audio/sound_desk.h"

#include <utility>

namespace tavrel {

/// Leaves the desk when its screen goes.
class SoundDesk::ScreenPlayer : public Gen2AudioPlayer {
public:
    explicit ScreenPlayer(SoundDesk& desk)
        : Gen2AudioPlayer(desk.options_, desk.log_,
                          desk.open_stream_ ? desk.open_stream_() : nullptr),
          desk_(desk) {
        desk_.players_.push_back(this);
    }
    // The list holds bare pointers, so a player has to take itself out. If it was the latest, the
    // one made before it answers again.
    ~ScreenPlayer() override { std::erase(desk_.players_, this); }
    ScreenPlayer(const ScreenPlayer&) = delete;
    ScreenPlayer& operator=(const ScreenPlayer&) = delete;

    std::unique_ptr<SoundPort> new_player() override { return desk_.new_player(); }

private:
    SoundDesk& desk_;
};

SoundDesk::SoundDesk(const Gen2Options& options, Log& log, OpenStream open_stream)
    : options_(options), log_(log), open_stream_(std::move(open_stream)) {
    // Made in the body, when the list and the stream opener already exist: the player's
    // constructor uses both.
    first_ = std::make_unique<ScreenPlayer>(*this);
}

SoundDesk::~SoundDesk() = default;

std::unique_ptr<SoundPort> SoundDesk::new_player() {
    return std::make_unique<ScreenPlayer>(*this);
}

void SoundDesk::tick(double seconds) {
    for (Gen2AudioPlayer* player : players_) {
        player->service(seconds);
    }
}

void SoundDesk::advance_driver_frame() {
    for (Gen2AudioPlayer* player : players_) {
        player->advance_driver_frame();
    }
}

void SoundDesk::resumed() {
    for (Gen2AudioPlayer* player : players_) {
        player->resumed();
    }
}

} // namespace tavrel
