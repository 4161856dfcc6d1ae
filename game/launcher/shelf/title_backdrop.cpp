/*
 * Plays a game's title as a moving picture without its lettering, along with its music. show()
 * chooses between a Gen2TitlePage and, where the data yields none, a Gen1Opening; advance() turns
 * passing time into frames and returns a new picture; hide() ends the title and the sound. Whether
 * title_ is set decides which of the two the other methods use.
 */
#include "game/launcher/shelf/title_backdrop.h"

#include <algorithm>

#include "game/core/sound/gen2_music.h"
#include "game/data/game_data.h"
#include "game/data/graphics/battle_anim_data.h"
#include "game/data/world/sound_data.h"

namespace tavrel {

namespace {

constexpr double FRAME = 1.0 / 60;
constexpr int MOST_FRAMES = 4; ///< in one picture of the display; more time is lost
constexpr int TITLE_MUSIC = Gen2Music::MUSIC_TITLE;
constexpr double VOLUME = 0.5;
constexpr int SMALL_PRINT_ROW = 136;

/// Paints over what is written.
void clean(Picture& picture, std::span<const Rect> lettering) {
    const auto fill = [&](int y, int left, int width, Pixel color) {
        std::fill_n(picture.pixels.begin() + std::ptrdiff_t{y} * picture.width + left, width,
                    color);
    };
    // The corner's color serves as the background for the lettering, while each row of the small
    // print takes that of its own leftmost pixel.
    const Pixel field = picture.at(0, 0);
    for (const Rect& words : lettering) {
        for (int y = words.y; y < words.y + words.height; ++y) {
            fill(y, words.x, words.width, field);
        }
    }
    for (int y = SMALL_PRINT_ROW; y < picture.height; ++y) {
        fill(y, 0, picture.width, picture.at(0, y));
    }
}

} // namespace

SharedPicture TitleBackdrop::show(std::shared_ptr<const GameData> data) {
    // The same data again leaves a running title alone; null data ends it and gives a null
    // picture.
    if (data && data == data_ && showing()) {
        return picture();
    }
    hide();
    page_.reset(); // which looks at the old data
    data_ = std::move(data);
    page_ = data_ ? Gen2TitlePage::from_data(*data_) : nullptr;
    if (data_) {
        restart();
    }
    if (!showing()) {
        return nullptr;
    }
    if (sound_) {
        player_ = sound_->new_player();
        player_->set_volume_scale(VOLUME);
        play_music();
    }
    return picture();
}

void TitleBackdrop::hide() {
    title_.reset();
    opening_.reset();
    player_.reset();
    owed_ = 0;
}

void TitleBackdrop::restart() {
    if (page_) {
        title_.emplace(data_->id(), Wave(data_->animations().battle_anim_sine()));
    } else {
        begin_opening();
    }
}

/// From where the whole title stands.
void TitleBackdrop::begin_opening() {
    // The opening runs ahead in silence until its title stands; this bound, 10 seconds of frames,
    // ends the wait if it does not.
    constexpr int MOST_FRAMES_BEFORE = 600;
    opening_ = Gen1Opening::create(*data_, random_, true);
    for (int i = 0; opening_ && !opening_->title_stands() && i < MOST_FRAMES_BEFORE; ++i) {
        opening_->advance_frame(silence_);
    }
}

void TitleBackdrop::advance_title() {
    if (title_) {
        title_->advance_frame();
    } else {
        opening_->advance_frame(silence_);
    }
    if (title_ ? title_->finished() : opening_->finished()) {
        restart();
    }
}

SharedPicture TitleBackdrop::advance(double seconds) {
    if (!showing()) {
        return nullptr;
    }
    // Time that fills no frame is kept: 0.04 seconds make 2 frames and leave 0.4 of one. After a
    // halt of a second 4 frames are run, not 60. A null result here means that the last picture
    // still holds.
    owed_ = std::min(owed_ + seconds, MOST_FRAMES * FRAME);
    const int frames = static_cast<int>(owed_ / FRAME);
    if (frames <= 0) {
        return nullptr;
    }
    owed_ -= frames * FRAME;
    for (int i = 0; i < frames; ++i) {
        advance_title();
    }
    if (player_ && !player_->music_playing()) {
        play_music();
    }
    return picture();
}

SharedPicture TitleBackdrop::picture() {
    Picture picture = title_ ? page_->picture(title_->view()) : opening_->picture();
    const std::vector<Rect> lettering = title_ ? std::vector{Gen2TitlePage::lettering(data_->id())}
                                               : Gen1Opening::title_lettering(data_->id());
    clean(picture, lettering);
    return share(std::move(picture));
}

void TitleBackdrop::play_music() {
    const SoundData& sounds = data_->sounds();
    // title_ picks the sound, so show() has to call restart() before this. Data without that sound
    // stays silent.
    if (const Sound music =
            title_ ? sounds.music(TITLE_MUSIC)
                   : sounds.gen1_sound(Gen1Opening::MUSIC_BANK, Gen1Opening::TITLE_MUSIC)) {
        player_->play(music);
    }
}

} // namespace tavrel
