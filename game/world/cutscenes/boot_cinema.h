#pragma once

#include <optional>
#include <span>
#include <vector>

#include "game/input/button.h"
#include "game/render/picture/wave.h"
#include "game/world/cutscenes/boot_films.h"
#include "game/world/cutscenes/title_scene.h"

namespace tavrel {

/// What a cartridge shows when it is switched on, step by step and without a screen: its notice,
/// its movies and its title. What it lacks is skipped.
class Gen2BootCinema {
public:
    enum class Phase { COPYRIGHT, PRESENTS, INTRO_MOVIE, TITLE, NEW_GAME, FINISHED };

    /// Without a title it finishes after the last movie.
    Gen2BootCinema(const GameData& data, bool has_title);

    /// `held` are the buttons that count on the title. When nobody comes there, all begins again.
    void advance_frame(std::span<const Button> held = {});

    /// The player wants to go on: the movie ends.
    bool skip_movie() { return film_.movie && film_.movie->cancel(); }

    Phase phase() const { return phase_; }
    bool finished() const { return phase_ == Phase::FINISHED; }
    bool notice_shown() const;
    const BootFilm& film() const { return film_; }                              ///< that runs
    const Gen2TitleScene* title() const { return title_ ? &*title_ : nullptr; } ///< null before it

    /// What is to be heard; to be taken after each frame.
    std::vector<MovieEvent> take_events() { return std::exchange(events_, {}); }

private:
    void start();
    void go_on(); ///< to the next phase that the cartridge has
    void step_title(std::span<const Button> held);
    void make_title();
    void play_music(int music);

    const GameData& data_;
    const bool has_title_;
    Phase phase_ = Phase::COPYRIGHT;
    int phase_frame_ = 0;
    BootFilm film_;
    std::optional<Gen2TitleScene> title_;
    std::vector<MovieEvent> events_;
};

} // namespace tavrel
