/*
 * Plays the professor's speech at the start of a game as a table of beats, each with a text, a
 * picture and a way for it to come in. Button A leads from one beat to the next; some first ask
 * for a name, through a list of choices or a keyboard laid over the screen. Fades, slides and
 * waits are queued in steps_, and the function given to its start() carries on when they are done.
 * After the last beat the player shrinks to a map sprite, and `finished` is sent.
 */
#include "game/world/events/professor_speech.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/core/services.h"
#include "game/core/sound/gen1_sfx.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/world/sound_data.h"
#include "game/gen1/layout/cutscenes.h"
#include "game/import/codecs/vell_palette.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/render/menu/menu_page.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/pic_image.h"
#include "game/render/picture/player_portrait.h"
#include "game/render/world/palettes.h"
#include "game/render/world/sprite_image.h"
#include "game/rom/rom_registry.h"
#include "game/world/events/name_choices.h"
#include "game/world/events/naming_screen.h"

namespace tavrel {

namespace {

constexpr int FLOOR = 88; ///< on which pictures stand
constexpr Point SPRITE{64, 60};

constexpr int PROFESSOR = 10, MUSIC = 43;
constexpr int BUBBRON = 183, BLUPWEN = 194; ///< whom the professor shows
constexpr int GEN1_PROFESSOR = 26, GEN1_RIVAL = 25;

// Frames between the stages in which the player shrinks.
constexpr int SHRINK_WAITS[] = {8, 8, 8, 3, 50}, GEN1_SHRINK_WAITS[] = {4, 4, 20, 50};

int shown_species(const GameData& data) {
    if (data.generation() == RomRegistry::GEN1) {
        return data.id() == RomRegistry::OSTRIN ? Gen1Layout::INTRO_SPECIES_OSTRIN
                                                : Gen1Layout::INTRO_SPECIES_DURNHOLT;
    }
    return data.is_quenloe_profile() ? BLUPWEN : BUBBRON;
}

// For one species of the first generation the cry is taken from another number than the picture.
int heard_species(const GameData& data) {
    const int shown = shown_species(data);
    return shown == Gen1Layout::INTRO_SPECIES_DURNHOLT ? Gen1Layout::INTRO_CRY_DURNHOLT : shown;
}

} // namespace

// One stretch of the speech: who is seen, how the picture comes in, what is said, and what happens
// once A has led through the text.
struct ProfessorSpeech::Beat {
    enum Who { PROFESSOR, CREATURE, PLAYER, RIVAL };
    // With STAYS the text is printed at once; with the others the box is hidden until the picture
    // is in place.
    enum Entrance { STAYS, FADES_IN, WIPES_IN, FROM_THE_RIGHT, FROM_WHITE };
    enum Asks { NOTHING, PLAYER_NAME, RIVAL_NAME };

    // The key of the text in the game's data. open() refuses the speech if the text is empty.
    std::string_view text;
    Who who;
    Entrance entrance;
    bool clears = false; ///< the screen turns white before the next
    Asks asks = NOTHING;
    // The creature is heard once in this beat, when the box is not revealing text.
    bool cries = false;
};

// The tables are static, so the spans and the references to beats taken from them stay valid. The
// last beat of each neither clears nor asks, so it leads straight into the shrinking.
std::span<const ProfessorSpeech::Beat> ProfessorSpeech::beats_of(bool gen1) {
    using enum Beat::Who;
    using enum Beat::Entrance;
    using enum Beat::Asks;
    static constexpr Beat SECOND[] = {
        {"hollick_1", PROFESSOR, FADES_IN, true},
        {"hollick_2", CREATURE, WIPES_IN, false, NOTHING, true},
        {"hollick_4", CREATURE, STAYS, true},
        {"hollick_5", PROFESSOR, FADES_IN, true},
        {"hollick_6", PLAYER, FADES_IN, false, PLAYER_NAME},
        {"hollick_7", PLAYER, STAYS},
    };
    static constexpr Beat FIRST[] = {
        {"hollick_speech_1", PROFESSOR, FADES_IN, true},
        {"hollick_speech_2", CREATURE, FROM_THE_RIGHT, true, NOTHING, true},
        {"introduce_player", PLAYER, FROM_THE_RIGHT, false, PLAYER_NAME},
        {"your_name_is", PLAYER, STAYS, true},
        {"introduce_rival", RIVAL, FADES_IN, false, RIVAL_NAME},
        {"his_name_is", RIVAL, STAYS, true},
        {"hollick_speech_3", PLAYER, FROM_WHITE},
    };
    return gen1 ? std::span<const Beat>(FIRST) : std::span<const Beat>(SECOND);
}

// Returns null unless each beat of this generation has its text, so the caller must be ready to go
// on without the speech.
std::unique_ptr<ProfessorSpeech> ProfessorSpeech::open(const Services& services,
                                                       const GameData& data, bool female) {
    const bool whole = std::ranges::none_of(
        beats_of(data.generation() == RomRegistry::GEN1),
        [&](const Beat& beat) { return data.texts().intro_text(beat.text).empty(); });
    return whole ? std::unique_ptr<ProfessorSpeech>(new ProfessorSpeech(services, data, female))
                 : nullptr;
}

ProfessorSpeech::ProfessorSpeech(const Services& services, const GameData& data, bool female)
    : HandheldScreen(services.options),
      services_(services),
      data_(data),
      gen1_(data.generation() == RomRegistry::GEN1),
      female_(female),
      beats_(beats_of(gen1_)),
      text_colors_(gen1_ ? VellPalette::monochrome() : data.palettes().text_bg_palette()),
      box_(services, data),
      sound_(services.sound.new_player()),
      overlays_(services.deferred) {
    // show() takes the first of these colors for the field, so a palette of the wrong size is
    // replaced before anything is drawn.
    if (text_colors_.size() != 4) {
        text_colors_ = Gen2MenuPage::ink();
    }
    box_.prompt_answered.listen(
        [this](int effect) { sound_->play(data_.sounds().effect(effect)); });
    if (gen1_) {
        start_music();
        show_beat();
        return;
    }
    // The second generation goes to black before the music starts, then through to white, and only
    // then shows the first beat. The first generation begins at once.
    steps_.fade_to_black();
    steps_.start([this] {
        start_music();
        steps_.fade_from_black();
        steps_.fade_to_white();
        steps_.start([this] { show_beat(); });
    });
}

void ProfessorSpeech::start_music() {
    constexpr int GEN1_BANK = 2;
    sound_->play(gen1_ ? data_.sounds().gen1_sound(GEN1_BANK, Gen1Layout::MUSIC_ROUTES2)
                       : data_.sounds().music(MUSIC));
}

// What is shown and said.

void ProfessorSpeech::show_beat() {
    const Beat& beat = beats_[beat_];
    cried_ = false;
    show_picture(beat);
    switch (beat.entrance) {
        case Beat::FADES_IN:
            steps_.fade_in_picture();
            break;
        case Beat::WIPES_IN:
            steps_.wipe_in_picture();
            break;
        case Beat::FROM_THE_RIGHT:
            steps_.bring_in_picture();
            break;
        case Beat::FROM_WHITE:
            steps_.fade_from_white();
            break;
        case Beat::STAYS:
            // The picture is already there, so there are no steps to wait for.
            print();
            return;
    }
    box_.visible = false;
    steps_.start([this] { print(); });
}

void ProfessorSpeech::print() {
    box_.visible = true;
    // Names are filled in when the text is printed, so a name chosen in one beat appears in the
    // next.
    box_.show_text(Gen2TextStream::fill_names(data_.texts().intro_text(beats_[beat_].text),
                                              {{"player", player_name_}, {"rival", rival_name_}}));
}

// The first generation draws everyone in the colors of the text; the second gives each figure its
// own palette.
void ProfessorSpeech::show_picture(const Beat& beat) {
    const PictureData& pictures = data_.pictures();
    switch (beat.who) {
        case Beat::PROFESSOR:
            show_figure(
                pictures.picture_pixels(pictures.trainer_pic(gen1_ ? GEN1_PROFESSOR : PROFESSOR)),
                gen1_ ? text_colors_ : data_.trainers().trainer_class(PROFESSOR).palette);
            break;
        case Beat::RIVAL:
            show_figure(pictures.picture_pixels(pictures.trainer_pic(GEN1_RIVAL)), text_colors_);
            break;
        case Beat::CREATURE:
            show_figure(Gen2PicImage::x_flipped_indices(
                            pictures.picture_pixels(pictures.species_pic(shown_species(data_)))),
                        gen1_ ? text_colors_ : data_.creatures().palette(shown_species(data_)),
                        true);
            break;
        case Beat::PLAYER:
            show_player();
            break;
    }
}

void ProfessorSpeech::show_player() {
    PlayerPortrait portrait = player_portrait(data_, female_);
    show_figure(std::move(portrait.shades), gen1_ ? text_colors_ : std::move(portrait.colors));
}

// The pad centers narrower pictures by whole columns, and depends on whether the picture is
// mirrored. It has to be worked out before `shades` is moved away. Both arguments come by value,
// so a caller may pass picture_.colors even though picture_ is replaced here.
void ProfessorSpeech::show_figure(PixelBuffer shades, Palette colors, bool mirrored) {
    pad_ = Gen2PicImage::frontpic_pad_columns(shades.width / TILE, mirrored, data_.generation());
    picture_ = {std::move(shades), std::move(colors)};
}

// Keeps the picture it made last and makes a new one only when the fade order changes, since
// show() asks on each call. A figure without pixels is never drawn.
const SharedPicture& ProfessorSpeech::Figure::faded(int now) {
    if (now != order && shades.width > 0) {
        order = now;
        picture = share(Gen2PicImage::from_indices(
            shades, Gen2WorldPalette::fade_palette(colors, order), sprite));
    }
    return picture;
}

// When the beats run out, beat_ equals their number. cry_is_due() and handle_button() test for
// that before they read a beat.
void ProfessorSpeech::next_beat() {
    if (++beat_ < beats_.size()) {
        show_beat();
    } else {
        shrink(0);
    }
}

// Frames and buttons.

bool ProfessorSpeech::cry_is_due() const {
    return beat_ < beats_.size() && beats_[beat_].cries && !cried_ && !box_.is_revealing();
}

void ProfessorSpeech::advance_frame() {
    box_.advance_frame();
    // Asks about the sound only while a cry is on, and stays false once it has ended.
    crying_ = crying_ && sound_->still_waiting(cry_);
    if (steps_.running()) {
        steps_.advance_frame();
    } else if (cry_is_due()) {
        cried_ = crying_ = true;
        cry_ = {};
        sound_->play(data_.sounds().cry(heard_species(data_)));
    }
    overlays_.advance_frame();
}

bool ProfessorSpeech::handle_button(Button button) {
    // Buttons are swallowed during steps and cries, so a second press cannot start another change
    // while one is under way, or confirm the keyboard twice as it fades.
    if (steps_.running() || crying_) {
        return true;
    }
    if (!overlays_.empty()) {
        return overlays_.handle_button(button);
    }
    if (button != Button::A) {
        return false;
    }
    // The box takes the press as long as it has more to show; after that the press ends the beat.
    if (beat_ < beats_.size() && !box_.advance()) {
        advance();
    }
    return true;
}

// A beat that asks for a name slides its picture aside first to make room for the choices. It does
// not come to next_beat() until a name is settled or no keyboard can be opened.
void ProfessorSpeech::advance() {
    const Beat& beat = beats_[beat_];
    if (beat.asks != Beat::NOTHING) {
        gen1_ ? steps_.gen1_slide_picture(true) : steps_.slide_picture(true);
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
    return beats_[beat_].asks == Beat::RIVAL_NAME ? rival_name_ : player_name_;
}

// If no list of choices can be opened, the keyboard comes at once.
void ProfessorSpeech::propose_names() {
    auto choices =
        NameChoiceScreen::open(services_, data_, female_, beats_[beat_].asks == Beat::RIVAL_NAME);
    if (!choices) {
        ask_name();
        return;
    }
    // The first generation leaves its text on the screen beside the choices.
    box_.visible = gen1_;
    choices_ = &overlays_.open(std::move(choices));
    overlays_.listen(*choices_, choices_->closed, [this](const std::string& name) {
        constexpr int GEN1_BOX_FRAMES = 13;
        // choices_ is cleared as the list is closed, so show() does not reach for a screen that is
        // gone.
        overlays_.close(*std::exchange(choices_, nullptr));
        // An empty name means that the player wants to type one.
        if (name.empty()) {
            ask_name();
            return;
        }
        asked_name() = name;
        box_.visible = true;
        if (gen1_) {
            // In the first generation the picture waits a little before it slides back to its
            // place.
            steps_.wait(GEN1_BOX_FRAMES);
            steps_.gen1_slide_picture(false);
        } else {
            steps_.slide_picture(false);
        }
        steps_.start([this] { next_beat(); });
    });
}

void ProfessorSpeech::ask_name() {
    const bool rival = beats_[beat_].asks == Beat::RIVAL_NAME;
    auto keyboard =
        NamingScreen::open(services_, data_,
                           {.prompt = rival ? "RIVAL's NAME?" : "YOUR NAME?",
                            .sprite = gen1_ ? 0 : Gen2WorldSprite::player_normal_sprite(female_)});
    // Without a keyboard the speech goes on with the name as it stands.
    if (!keyboard) {
        next_beat();
        return;
    }
    // Keeps the picture and the text from being drawn under the keyboard; the field is still
    // filled.
    hidden_ = true;
    keyboard_ = &overlays_.open(std::move(keyboard));
    overlays_.listen(*keyboard_, keyboard_->closed,
                     [this](const std::string& entered) { take_name(entered); });
}

// The generations differ on an empty entry: the second puts in a name of its own, by the player's
// sex, while the first opens the keyboard again until something is entered.
void ProfessorSpeech::take_name(const std::string& entered) {
    constexpr std::string_view BOY = "TOVAN", GIRL = "NERRA";
    if (!gen1_) {
        asked_name() = name_or(entered, female_ ? GIRL : BOY, data_.generation());
        // The keyboard stays open during the fade, since show() passes it the fading colors;
        // leave_keyboard() closes it once all is white.
        steps_.fade_to_white();
        steps_.start([this] { leave_keyboard(); });
        return;
    }
    if (!entered.empty()) {
        asked_name() = entered;
    }
    // The first generation has no fade, so the keyboard goes right away, before it may be opened
    // anew.
    overlays_.close(*std::exchange(keyboard_, nullptr));
    if (entered.empty()) {
        ask_name();
        return;
    }
    steps_.push(IntroSteps::KEEP, IntroSteps::PICTURE_COLUMN, 3);
    steps_.start([this] { leave_keyboard(); });
}

// Brings the picture back after the keyboard. The first generation cuts straight to the next beat,
// while the second closes the keyboard under the white and fades the player in. It can show the
// player without a test, because its table asks for no other name.
void ProfessorSpeech::leave_keyboard() {
    hidden_ = false;
    if (gen1_) {
        show_picture(beats_[beat_]);
        next_beat();
        return;
    }
    overlays_.close(*std::exchange(keyboard_, nullptr));
    box_.visible = false;
    show_player();
    steps_.push(IntroSteps::KEEP, IntroSteps::PICTURE_COLUMN, 4);
    steps_.fade_from_white();
    steps_.start([this] { next_beat(); });
}

// The player shrinks to walk into the game.

void ProfessorSpeech::shrink(int stage) {
    const std::span<const int> waits =
        gen1_ ? std::span<const int>(GEN1_SHRINK_WAITS) : std::span<const int>(SHRINK_WAITS);
    const auto small = [this](int size) {
        if (gen1_) {
            show_figure(data_.pictures().picture_pixels(data_.pictures().player_frontpic(size)),
                        picture_.colors);
        } else {
            const std::string sheet = "shrink_" + std::to_string(size);
            const Record& row = data_.pictures().tile_sheet(sheet);
            PixelBuffer shades(small_int_of(row, "width"), small_int_of(row, "height"));
            const ByteView pixels = data_.pictures().tile_indices(sheet);
            // If the sheet does not fit its stated size, the larger picture simply stays for this
            // stage.
            if (pixels.size() == shades.pixels.size()) {
                std::ranges::copy(pixels, shades.pixels.begin());
                show_figure(std::move(shades), picture_.colors);
            }
        }
        // Must come after show_figure(), which sets a pad of its own.
        pad_ = 0;
    };
    if (stage == 0) {
        sound_->play(gen1_ ? data_.sounds().gen1_sound(-1, Gen1Sfx::SFX_SHRINK)
                           : data_.sounds().effect(Gen2Sfx::SFX_ESCAPE_ROPE));
    } else if (stage <= 2) {
        small(stage);
    }
    constexpr int MUSIC_FRAMES = 32, GEN1_MUSIC_FRAMES = 10;
    // The music fades from stage 2 in the first generation, but from the very start in the second.
    if (stage == (gen1_ ? 2 : 0)) {
        sound_->fade_out(gen1_ ? GEN1_MUSIC_FRAMES : MUSIC_FRAMES);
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
    // hidden_ is set before the owner is told, so neither picture nor sprite is drawn again on the
    // white screen.
    steps_.start([this] {
        hidden_ = true;
        finished();
    });
}

// The first generation has one player sprite, whatever female_ says, and draws it in the colors of
// the text. If the data has no such sprite, the place stays empty.
void ProfessorSpeech::stand_on_the_map() {
    const int number = Gen2WorldSprite::player_normal_sprite(female_ && !gen1_);
    if (const auto sprite = data_.sprites().overworld_sprite(number)) {
        sprite_ = {SpriteImage::frame(*sprite,
                                      TileStrip(data_.sprites().overworld_sprite_indices(number))),
                   gen1_
                       ? text_colors_
                       : data_.sprites().overworld_sprite_palette(
                             Gen2WorldSprite::player_palette(female_), Gen2WorldPalette::TIME_DAY),
                   true};
    }
}

void ProfessorSpeech::show(ScreenHost& host) {
    // One fade order colors the field, the text, the figures and the screens on top, so they all
    // darken or whiten together.
    const int order = steps_.order();
    const Palette colors = Gen2WorldPalette::fade_palette(text_colors_, order);
    host.display_field(colors.front());
    if (!hidden_) {
        if (const SharedPicture& picture = picture_.faded(order)) {
            // The bottom edge is kept on FLOOR, so pictures of unlike height stand on one line:
            // one 56 high is drawn at 88 - 56 = 32.
            host.display_passing({picture, static_cast<double>((steps_.column() + pad_) * TILE),
                                  static_cast<double>(FLOOR - picture->height)});
        }
        box_.set_palette(colors);
        host.display(box_.layer());
        if (const SharedPicture& sprite = sprite_.faded(order)) {
            host.display({sprite, static_cast<double>(SPRITE.x), static_cast<double>(SPRITE.y)});
        }
    }
    // The overlays need their colors before overlays_.show() draws them, or they would be a frame
    // behind the fade.
    if (choices_) {
        choices_->set_colors(colors);
    }
    if (keyboard_) {
        keyboard_->set_colors(colors);
    }
    overlays_.show(host);
}

} // namespace tavrel
