#include "game/launcher/shelf/title_backdrop.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/graphics/battle_anim_data.h"
#include "game/data/world/sound_data.h"

namespace tavrel {

namespace {

constexpr double FRAME = 1.0 / 60;
constexpr int MOST_FRAMES = 4; ///< in one picture of the display; the rest is caught up later
constexpr int TITLE_MUSIC = 1;
constexpr double VOLUME = 0.5;
constexpr int SMALL_PRINT_ROW = 136;

/// Paints over what is written.
void clean(Picture& picture, Rect lettering) {
    const auto fill = [&](int y, int left, int width, Pixel color) {
        std::fill_n(picture.pixels.begin() + std::ptrdiff_t{y} * picture.width + left, width,
                    color);
    };
    const Pixel field = picture.at(0, 0);
    for (int y = lettering.y; y < lettering.y + lettering.height; ++y) {
        fill(y, lettering.x, lettering.width, field);
    }
    for (int y = SMALL_PRINT_ROW; y < picture.height; ++y) {
        fill(y, 0, picture.width, picture.at(0, y));
    }
}

} // namespace

SharedPicture TitleBackdrop::show(std::shared_ptr<const GameData> data) {
    hide();
    page_.reset(); // which looks at the old data
    data_ = std::move(data);
    page_ = data_ ? Gen2TitlePage::from_data(*data_) : nullptr;
    if (!page_) {
        return nullptr;
    }
    restart();
    if (sound_) {
        player_ = sound_->new_player();
        player_->set_volume_scale(VOLUME);
        play_music();
    }
    return picture();
}

void TitleBackdrop::hide() {
    title_.reset();
    player_.reset();
    owed_ = 0;
}

void TitleBackdrop::restart() {
    title_.emplace(data_->id(), Wave(data_->animations().battle_anim_sine()));
}

SharedPicture TitleBackdrop::advance(double seconds) {
    if (!title_) {
        return nullptr;
    }
    owed_ += seconds;
    const int frames = std::min(static_cast<int>(owed_ / FRAME), MOST_FRAMES);
    if (frames <= 0) {
        return nullptr;
    }
    owed_ -= frames * FRAME;
    for (int i = 0; i < frames; ++i) {
        title_->advance_frame();
        if (title_->finished()) {
            restart();
        }
    }
    if (player_ && !player_->music_playing()) {
        play_music();
    }
    return picture();
}

SharedPicture TitleBackdrop::picture() {
    Picture picture = page_->picture(title_->view());
    clean(picture, Gen2TitlePage::lettering(data_->id()));
    return share(std::move(picture));
}

void TitleBackdrop::play_music() {
    if (const Sound music = data_->sounds().music(TITLE_MUSIC)) {
        player_->play(music);
    }
}

} // namespace tavrel
