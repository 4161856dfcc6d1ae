#include "game/world/cutscenes/splash_screen.h"

#include <algorithm>
#include <utility>

#include "game/core/services.h"
#include "game/data/game_data.h"
#include "game/data/graphics/battle_anim_data.h"
#include "game/data/world/sound_data.h"
#include "game/render/page/copyright_page.h"

namespace tavrel {

namespace {

constexpr int NOTICE_FIRST = 10, NOTICE_END = 110; ///< frames in which the notice is seen
constexpr int SILENCE = 0, TITLE_MUSIC = 1;

} // namespace

std::unique_ptr<Gen2SplashScreen> Gen2SplashScreen::open(const Services& services,
                                                         const GameData& data) {
    std::optional<Picture> notice = copyright_picture(data);
    return notice ? std::unique_ptr<Gen2SplashScreen>(
                        new Gen2SplashScreen(services, data, *std::move(notice)))
                  : nullptr;
}

Gen2SplashScreen::Gen2SplashScreen(const Services& services, const GameData& data, Picture notice)
    : HandheldScreen(services.options),
      data_(data),
      sound_(services.sound.new_player()),
      blank_(share(Picture(notice.width, notice.height, notice.at(0, 0)))),
      title_page_(Gen2TitlePage::from_data(data)) {
    notice_ = share(std::move(notice));
    start();
}

void Gen2SplashScreen::start() {
    phase_ = Phase::NOTICE;
    frame_ = 0;
    next_movie_ = 0;
    movie_.reset();
    title_.reset();
    sound_->play(data_.sounds().music(SILENCE));
}

void Gen2SplashScreen::advance_frame() {
    if (closed_) {
        return;
    }
    ++frame_;
    shown_ = nullptr;
    switch (phase_) {
        case Phase::NOTICE:
            if (frame_ >= NOTICE_END) {
                go_on();
            }
            break;
        case Phase::MOVIE:
            movie_->advance_frame(*sound_);
            if (movie_->finished()) {
                go_on();
            }
            break;
        case Phase::TITLE:
            step_title();
            break;
        case Phase::LEAVING:
            close();
    }
}

void Gen2SplashScreen::go_on() {
    frame_ = 0;
    movie_.reset();
    while (!movie_ && next_movie_ < boot_movies().size()) {
        movie_ = boot_movies()[next_movie_++](data_);
    }
    if (movie_) {
        phase_ = Phase::MOVIE;
    } else if (title_page_) {
        begin_title();
    } else {
        close();
    }
}

void Gen2SplashScreen::begin_title() {
    phase_ = Phase::TITLE;
    held_.clear();
    title_.emplace(data_.id(), Wave(data_.animations().battle_anim_sine()));
    if (!title_->entering()) {
        sound_->play(data_.sounds().music(TITLE_MUSIC));
    }
}

void Gen2SplashScreen::step_title() {
    const bool entering = title_->entering();
    title_->advance_frame(held_);
    for (const Button button : std::exchange(released_, {})) {
        std::erase(held_, button);
    }
    if (entering && !title_->entering()) {
        sound_->play(data_.sounds().music(TITLE_MUSIC));
    }
    switch (title_->answer()) {
        case Gen2TitleScene::Answer::NONE:
            break;
        case Gen2TitleScene::Answer::MAIN_MENU:
            phase_ = Phase::LEAVING;
            break;
        case Gen2TitleScene::Answer::RESTART:
            start();
            break;
        case Gen2TitleScene::Answer::DELETE_SAVE_DATA:
        case Gen2TitleScene::Answer::RESET_CLOCK: // both are the save-slot screen's business
            title_.emplace(data_.id(), Wave(data_.animations().battle_anim_sine()));
    }
}

void Gen2SplashScreen::close() {
    closed_ = true;
    closed();
}

bool Gen2SplashScreen::handle_button(Button button) {
    if (phase_ == Phase::TITLE) {
        if (std::ranges::count(held_, button) == 0) {
            held_.push_back(button);
        }
    } else if (movie_ && (button == Button::A || button == Button::B || button == Button::START ||
                          button == Button::SELECT)) {
        movie_->cancel();
    }
    return true;
}

void Gen2SplashScreen::release_button(Button button) {
    released_.push_back(button);
}

void Gen2SplashScreen::show(ScreenHost& host) {
    if (!shown_) {
        shown_ = phase_ == Phase::NOTICE ? frame_ >= NOTICE_FIRST ? notice_ : blank_
                 : movie_                ? share(movie_->picture())
                 : title_                ? share(title_page_->picture(title_->view()))
                                         : blank_;
    }
    host.display({shown_});
    if (title_ && host.expanded()) {
        if (!backdrop_ || backdrop_->size() != host.view_size()) {
            backdrop_ = share(title_page_->backdrop(host.view_size(), host.interface_origin()));
        }
        host.display_backdrop(backdrop_);
    }
}

} // namespace tavrel
