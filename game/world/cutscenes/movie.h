#pragma once

#include <utility>
#include <vector>

namespace tavrel {

class GameData;
class SoundPort;

/// What a movie wants to be heard.
struct MovieEvent {
    enum class Kind { MUSIC, EFFECT };
    Kind kind = Kind::EFFECT;
    int sound = 0;      ///< the cartridge's number
    bool alone = false; ///< effects that still play end before it
    int frame = 0, scene = 0;
    bool operator==(const MovieEvent&) const = default;
};

/// Plays it; music starts from its beginning.
void play(const MovieEvent& event, const GameData& data, SoundPort& sound);

/// A film, stepped once in every handheld frame. It only says what is to be seen and heard: a page
/// draws it while somebody looks, and its host takes the events after each frame.
class Movie {
public:
    virtual ~Movie() = default;

    virtual void advance_frame() = 0;
    virtual bool finished() const = 0;

    /// The player wants to go on. False where that changes nothing.
    virtual bool cancel() { return false; }

    /// Frames that have been stepped, and the scene that runs.
    int frame() const { return frame_; }
    int scene() const { return scene_; }

    std::vector<MovieEvent> take_events() { return std::exchange(events_, {}); }

protected:
    void play_music(int music) {
        events_.push_back({MovieEvent::Kind::MUSIC, music, false, frame_, scene_});
    }
    void play_effect(int effect, bool alone = false) {
        events_.push_back({MovieEvent::Kind::EFFECT, effect, alone, frame_, scene_});
    }

    int frame_ = 0, scene_ = 0;

private:
    std::vector<MovieEvent> events_;
};

} // namespace tavrel
