/*
 * Plays the welcome as a list of beats, each a picture, an entrance and a text, then shrinks the
 * player and emits finished. Frames drive queued steps, and the callbacks given to steps_.start()
 * carry control on: a beat enters, prints, is read to its end by button presses, and leads to the
 * next beat, or first to a name menu or keyboard. Buttons are swallowed while steps run or a cry
 * sounds, so a press cannot overtake a callback. What differs between the generations is read from
 * habits_.
 */
#include "game/world/beginnings/professor_speech.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/core/services.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/palettes.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/world/sound_data.h"
#include "game/import/codecs/vell_palette.h"
#include "game/import/text/text_filling.h"
#include "game/input/vell_button.h"
#include "game/render/menu/menu_page.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/pic_image.h"
#include "game/render/picture/player_portrait.h"
#include "game/render/world/sprite_image.h"
#include "game/rom/cartridge_words.h"
#include "game/world/naming/name_choices.h"
#include "game/world/naming/naming_screen.h"

namespace tavrel {

namespace {

// Pictures are placed by their lower edge: one 56 pixels high starts at y = 88 - 56 = 32, one 40
// high at 48, so shrinking does not lift the player.
constexpr int FLOOR = 88; ///< on which pictures stand
constexpr Point SPRITE{64, 60};

} // namespace

std::unique_ptr<ProfessorSpeech> ProfessorSpeech::open(const Services& services,
                                                       const GameData& data, bool female) {
    // Looks up the text of each beat before anything is built, so a speech that has begun does not
    // meet an empty text halfway. The constructor is private, hence new instead of make_unique.
    const bool whole = std::ranges::none_of(
        SpeechHabits::of(data).beats,
        [&](const SpeechBeat& beat) { return data.texts().intro_text(beat.text).empty(); });
    return whole ? std::unique_ptr<ProfessorSpeech>(new ProfessorSpeech(services, data, female))
                 : nullptr;
}

ProfessorSpeech::ProfessorSpeech(const Services& services, const GameData& data, bool female)
    : HandheldScreen(services.options),
      services_(services),
      data_(data),
      habits_(SpeechHabits::of(data)),
      female_(female),
      text_colors_(habits_.in_color ? data.palettes().text_bg_palette()
                                    : VellPalette::monochrome()),
      box_(services, data),
      sound_(services.sound.new_player()),
      overlays_(services.deferred) {
    // show() takes the front colour of what is faded from these, so an empty palette must not
    // remain.
    if (text_colors_.size() != 4) {
        text_colors_ = Gen2MenuPage::ink();
    }
    box_.prompt_answered.listen(
        [this](int effect) { sound_->play(data_.sounds().effect(effect)); });
    if (!habits_.comes_out_of_black) {
        start_music();
        show_beat();
        return;
    }
    steps_.fade_to_black();
    // Music begins once the screen is black. The callback queues two more fades with a callback of
    // its own, which brings the first beat.
    steps_.start([this] {
        start_music();
        steps_.fade_from_black();
        steps_.fade_to_white();
        steps_.start([this] { show_beat(); });
    });
}

void ProfessorSpeech::start_music() {
    sound_->play(data_.sounds().own_music(habits_.music, habits_.music_bank));
}

// What is shown and said.

void ProfessorSpeech::show_beat() {
    const SpeechBeat& beat = this->beat();
    cried_ = false;
    show_picture(beat);
    switch (beat.entrance) {
        case SpeechBeat::FADES_IN:
            steps_.fade_in_picture();
            break;
        case SpeechBeat::WIPES_IN:
            steps_.wipe_in_picture();
            break;
        case SpeechBeat::FROM_THE_RIGHT:
            steps_.bring_in_picture();
            break;
        case SpeechBeat::FROM_WHITE:
            steps_.fade_from_white();
            break;
        case SpeechBeat::STAYS:
            print();
            return;
    }
    box_.visible = false;
    steps_.start([this] { print(); });
}

void ProfessorSpeech::print() {
    // Placeholders are filled at the moment of printing, which is why a name taken in one beat can
    // be spoken in the next.
    box_.visible = true;
    box_.show_text(filled(data_.texts().intro_text(beat().text), {},
                          {{"<PLAYER>", player_name_}, {"<RIVAL>", rival_name_}}));
}

void ProfessorSpeech::show_picture(const SpeechBeat& beat) {
    const PictureData& pictures = data_.pictures();
    switch (beat.who) {
        case SpeechBeat::PROFESSOR:
            show_trainer(habits_.professor);
            break;
        case SpeechBeat::RIVAL:
            show_trainer(habits_.rival);
            break;
        case SpeechBeat::CREATURE: {
            const int species = habits_.guest_of(data_).species;
            show_figure(Gen2PicImage::x_flipped_indices(
                            pictures.picture_pixels(pictures.species_pic(species))),
                        data_.creatures().palette(species), true);
            break;
        }
        case SpeechBeat::PLAYER:
            show_player();
            break;
    }
}

void ProfessorSpeech::show_trainer(int trainer_class) {
    const PictureData& pictures = data_.pictures();
    show_figure(pictures.picture_pixels(pictures.trainer_pic(trainer_class)),
                data_.trainers().trainer_class(trainer_class).palette);
}

void ProfessorSpeech::show_player() {
    PlayerPortrait portrait = player_portrait(data_, female_);
    show_figure(std::move(portrait.shades), std::move(portrait.colors));
}

void ProfessorSpeech::show_figure(PixelBuffer shades, Palette colors, bool mirrored) {
    // The width is read before the buffer is moved from. Assigning a whole new Figure puts order
    // back to -1 and drops the finished picture, which makes faded() build another.
    pad_ = Gen2PicImage::frontpic_pad_columns(shades.width / TILE, Gen2PicImage::stance_of(data_),
                                              mirrored);
    picture_ = {std::move(shades), habits_.in_color ? std::move(colors) : text_colors_};
}

const SharedPicture& ProfessorSpeech::Figure::faded(int now) {
    // Converts shades to colours again when the fade order has changed, and otherwise hands out
    // the stored picture. An empty figure keeps its null picture, which show() passes over.
    if (now != order && shades.width > 0) {
        order = now;
        picture = share(Gen2PicImage::from_indices(
            shades, Gen2WorldPalette::fade_palette(colors, order), sprite));
    }
    return picture;
}

void ProfessorSpeech::next_beat() {
    // With seven beats, leaving index 6 makes beat_ 7: speaking() turns false and beat() may no
    // longer be called. The shrinking therefore uses nothing from a beat.
    if (++beat_ < habits_.beats.size()) {
        show_beat();
    } else {
        shrink(0);
    }
}

// Frames and buttons.

bool ProfessorSpeech::cry_is_due() const {
    // speaking() has to be asked first, as beat() would index past the end during the shrinking.
    return speaking() && beat().cries && !cried_ && !box_.has_text_left();
}

void ProfessorSpeech::advance_frame() {
    box_.advance_frame();
    crying_ = crying_ && sound_->still_waiting(cry_);
    if (steps_.running()) {
        steps_.advance_frame();
    } else if (cry_is_due()) {
        cried_ = crying_ = true;
        cry_ = {};
        sound_->play(data_.sounds().cry(habits_.guest_of(data_).cry));
    }
    overlays_.advance_frame();
}

bool ProfessorSpeech::handle_button(Button button) {
    // Has to precede the overlays: a keyboard that fades to white is still open during the steps,
    // and another press in it could end the naming twice.
    if (steps_.running() || crying_) {
        return true;
    }
    if (!overlays_.empty()) {
        return overlays_.handle_button(button);
    }
    if (!VellButton::reads_on(button)) {
        return false;
    }
    // box_.advance() turns the text on while there is more of it; false means that it has been
    // read and the beat is over.
    if (speaking() && !box_.advance()) {
        advance();
    }
    return true;
}

void ProfessorSpeech::advance() {
    const SpeechBeat& beat = this->beat();
    // asks outranks clears. A beat with neither goes straight on, as from hollick_2 to hollick_4,
    // where the creature stays in view.
    if (beat.asks != SpeechBeat::NOTHING) {
        steps_.slide_aside(habits_.slide);
        steps_.start([this] { propose_names(); });
    } else if (beat.clears) {
        steps_.fade_to_white();
        steps_.start([this] { next_beat(); });
    } else {
        next_beat();
    }
}

// Names.

std::string& ProfessorSpeech::asked_name() {
    // Depends on the current beat, so the name must be stored before next_beat() moves on.
    return beat().asks == SpeechBeat::RIVAL_NAME ? rival_name_ : player_name_;
}

void ProfessorSpeech::propose_names() {
    auto choices =
        NameChoiceScreen::open(services_, data_, female_, beat().asks == SpeechBeat::RIVAL_NAME);
    if (!choices) {
        ask_name();
        return;
    }
    box_.visible = habits_.words_stay_with_names;
    choices_ = &overlays_.open(std::move(choices));
    overlays_.listen(*choices_, choices_->closed, [this](const std::string& name) {
        // The pointer is cleared as the menu is closed, so show() no longer sets colours on it.
        overlays_.close(*std::exchange(choices_, nullptr));
        if (name.empty()) {
            ask_name();
            return;
        }
        asked_name() = name;
        box_.visible = true;
        steps_.wait(habits_.chosen_frames);
        steps_.slide_back(habits_.slide);
        steps_.start([this] { next_beat(); });
    });
}

void ProfessorSpeech::ask_name() {
    const bool rival = beat().asks == SpeechBeat::RIVAL_NAME;
    const int sprite =
        habits_.keyboard_shows_player ? Gen2WorldSprite::player_normal_sprite(female_) : 0;
    auto keyboard = NamingScreen::open(
        services_, data_, {.prompt = rival ? "RIVAL's NAME?" : "YOUR NAME?", .sprite = sprite});
    if (!keyboard) {
        next_beat();
        return;
    }
    hidden_ = true;
    keyboard_ = &overlays_.open(std::move(keyboard));
    overlays_.listen(*keyboard_, keyboard_->closed,
                     [this](const std::string& entered) { take_name(entered); });
}

void ProfessorSpeech::take_name(const std::string& entered) {
    // An empty entry is refused by opening a fresh keyboard; the old one must go first, since
    // keyboard_ holds a single pointer.
    if (entered.empty() && habits_.names_are_needed) {
        close_keyboard();
        ask_name();
        return;
    }
    asked_name() = name_or(data_, entered, female_ ? data_.words().girl : data_.words().boy);
    if (habits_.keyboard_fades) {
        steps_.fade_to_white();
        steps_.start([this] { come_back_from_white(); });
    } else {
        close_keyboard();
        // hidden_ stays set until these steps have run, so the bare field is seen between the
        // keyboard and the picture.
        steps_.push(IntroSteps::KEEP, IntroSteps::PICTURE_COLUMN, 3);
        steps_.start([this] {
            hidden_ = false;
            show_picture(beat());
            next_beat();
        });
    }
}

void ProfessorSpeech::close_keyboard() {
    overlays_.close(*std::exchange(keyboard_, nullptr));
}

void ProfessorSpeech::come_back_from_white() {
    close_keyboard();
    hidden_ = false;
    box_.visible = false;
    // In the table whose keyboard fades, the player's name is the one that is asked for, so the
    // player is the right picture here.
    show_player();
    steps_.push(IntroSteps::KEEP, IntroSteps::PICTURE_COLUMN, 4);
    steps_.fade_from_white();
    steps_.start([this] { next_beat(); });
}

// The player shrinks to walk into the game.

void ProfessorSpeech::shrink(int stage) {
    // Each stage does its work, waits its own number of frames and starts the next from a
    // callback. Stages 1 and 2 put up smaller pictures, stage 3 removes the picture, and the last
    // adds the sprite. With the first generation's four waits stage 3 is also the last; with the
    // second's five no figure is seen for 3 frames before the sprite appears at stage 4.
    const std::span<const int> waits = habits_.shrink_waits;
    if (stage == 0) {
        sound_->play(data_.sounds().own_effect(habits_.shrink_sound));
    } else if (stage <= 2) {
        // An empty buffer leaves the larger picture standing. The colours are passed by value, so
        // they survive the replacement of picture_.
        if (PixelBuffer small = habits_.small_player(data_, stage); !small.pixels.empty()) {
            show_figure(std::move(small), picture_.colors);
        }
        pad_ = 0;
    }
    if (stage == habits_.silence_stage) {
        sound_->fade_out(habits_.silence_frames);
    }
    if (stage == 3) {
        picture_ = {};
    }
    if (stage == std::ssize(waits) - 1) {
        stand_on_the_map();
    }
    steps_.wait(waits[static_cast<std::size_t>(stage)]);
    if (stage + 1 < std::ssize(waits)) {
        steps_.start([this, stage] { shrink(stage + 1); });
        return;
    }
    steps_.fade_to_white();
    steps_.start([this] {
        hidden_ = true;
        finished();
    });
}

void ProfessorSpeech::stand_on_the_map() {
    const int number = Gen2WorldSprite::player_normal_sprite(female_);
    if (const auto sprite = data_.sprites().overworld_sprite(number)) {
        sprite_ = {SpriteImage::frame(*sprite,
                                      TileStrip(data_.sprites().overworld_sprite_indices(number))),
                   habits_.in_color
                       ? data_.sprites().overworld_sprite_palette(
                             Gen2WorldSprite::player_palette(female_), Gen2WorldPalette::TIME_DAY)
                       : text_colors_,
                   true};
    }
}

void ProfessorSpeech::show(ScreenHost& host) {
    // One order and one set of colours serve the field, box, name menu and keyboard, so that they
    // fade in step; the figures fade their own colours by the same order.
    const int order = steps_.order();
    const Palette colors = Gen2WorldPalette::fade_palette(text_colors_, order);
    host.display_field(colors.front());
    if (!hidden_) {
        if (const SharedPicture& picture = picture_.faded(order)) {
            host.display_passing({picture, static_cast<double>((steps_.column() + pad_) * TILE),
                                  static_cast<double>(FLOOR - picture->height)});
        }
        box_.set_palette(colors);
        host.display(box_.layer());
        if (const SharedPicture& sprite = sprite_.faded(order)) {
            host.display({sprite, static_cast<double>(SPRITE.x), static_cast<double>(SPRITE.y)});
        }
    }
    if (choices_) {
        choices_->set_colors(colors);
    }
    if (keyboard_) {
        keyboard_->set_colors(colors);
    }
    overlays_.show(host);
}

} // namespace tavrel
