/*
 * Walks through the notice, up to two films and the title, one advance_frame() at a time. The
 * notice ends by a frame count, a film once it is finished; go_on() then picks the next phase and
 * passes over a film that is null. Music and the films' own sounds gather in events_ until the
 * caller takes them. The title leads on to the new game or starts the whole run again.
 */
#include "game/world/cutscenes/boot_cinema.h"

#include "game/core/sound/gen2_music.h"
#include "game/data/game_data.h"
#include "game/data/graphics/battle_anim_data.h"

namespace tavrel {

namespace {

constexpr int NOTICE_FIRST = 10, NOTICE_END = 110; ///< frames in which the notice is seen
constexpr int SILENCE = 0, TITLE_MUSIC = Gen2Music::MUSIC_TITLE;

} // namespace

Gen2BootCinema::Gen2BootCinema(const GameData& data, bool has_title)
    : data_(data), has_title_(has_title) {
    start();
}

void Gen2BootCinema::start() {
    phase_ = Phase::COPYRIGHT;
    phase_frame_ = 0;
    title_.reset();
    // Sounds not yet taken are dropped before the silence is queued, so that it is the first event
    // of the new run.
    events_.clear();
    play_music(SILENCE);
}

bool Gen2BootCinema::notice_shown() const {
    return phase_ == Phase::COPYRIGHT && phase_frame_ >= NOTICE_FIRST;
}

void Gen2BootCinema::play_music(int music) {
    events_.push_back({.kind = MovieEvent::Kind::MUSIC, .sound = music});
}

void Gen2BootCinema::advance_frame(std::span<const Button> held) {
    ++phase_frame_;
    switch (phase_) {
        case Phase::COPYRIGHT:
            if (phase_frame_ >= NOTICE_END) {
                go_on();
            }
            break;
        case Phase::PRESENTS:
        case Phase::INTRO_MOVIE:
            film_.movie->advance_frame();
            // Taken before finished() is asked: go_on() destroys the film, and the sounds of its
            // last frame would go with it.
            std::ranges::move(film_.movie->take_events(), std::back_inserter(events_));
            if (film_.movie->finished()) {
                go_on();
            }
            break;
        case Phase::TITLE:
            step_title(held);
            break;
        case Phase::NEW_GAME:
            phase_ = Phase::FINISHED;
            break;
        case Phase::FINISHED:
            break;
    }
}

void Gen2BootCinema::go_on() {
    phase_frame_ = 0;
    film_ = {};
    if (phase_ == Phase::COPYRIGHT) {
        phase_ = Phase::PRESENTS;
        film_ = studio_film(data_);
    }
    // Holds when there is no studio film and also when it has just ended, since film_ was emptied
    // above. After the opening film phase_ is INTRO_MOVIE, so the way leads straight to the title.
    if (!film_.movie && phase_ == Phase::PRESENTS) {
        phase_ = Phase::INTRO_MOVIE;
        film_ = opening_film(data_);
    }
    if (film_.movie) {
        return;
    }
    phase_ = has_title_ ? Phase::TITLE : Phase::FINISHED;
    if (has_title_) {
        make_title();
        // A title without an entrance never gives step_title() the change from entering to
        // entered, so its music has to start here.
        if (!title_->entering()) {
            play_music(TITLE_MUSIC);
        }
    }
}

void Gen2BootCinema::make_title() {
    title_.emplace(data_.id(), Wave(data_.animations().battle_anim_sine()));
}

void Gen2BootCinema::step_title(std::span<const Button> held) {
    const bool entering = title_->entering();
    title_->advance_frame(held);
    if (entering && !title_->entering()) {
        play_music(TITLE_MUSIC);
    }
    switch (title_->answer()) {
        case Gen2TitleScene::Answer::NONE:
            break;
        case Gen2TitleScene::Answer::MAIN_MENU:
            phase_ = Phase::NEW_GAME;
            break;
        case Gen2TitleScene::Answer::RESTART:
            start();
            break;
        case Gen2TitleScene::Answer::DELETE_SAVE_DATA:
        case Gen2TitleScene::Answer::RESET_CLOCK: // both are the save-slot screen's business
            make_title();
    }
}

} // namespace tavrel
