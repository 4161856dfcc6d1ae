/*
 * Plays a list of FameStep as a small state machine. begin_step() starts a step's sounds and text
 * and sets wait_; advance_frame() and handle_button() end that wait, and go_on() moves to the next
 * step or closes the screen. Drawing is kept apart: art() makes the pictures of the current step
 * when they are first wanted, and layers() puts them in order with the text box. Both sides share
 * at_ and hold_, the latter also giving the position of a sliding picture.
 */
#include "game/world/endings/hall_of_fame_screen.h"

#include <algorithm>
#include <utility>

#include "game/core/services.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/palettes.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/world/sound_data.h"
#include "game/gen1/layout/palettes.h"
#include "game/options/options.h"
#include "game/render/menu/menu_page.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/pic_image.h"
#include "game/render/picture/player_portrait.h"
#include "game/world/endings/fame_habits.h"

namespace tavrel {

namespace {

/// The back picture passes from right to left, then the front picture comes from the left.
constexpr int BACK_FRAMES = 56, FRONT_FRAMES = 40, SLIDE_STEP = 4, BACK_ROW = 88;
constexpr int MUSIC_FADE_FRAMES = 10;

} // namespace

std::unique_ptr<HallOfFameScreen> HallOfFameScreen::open(const Services& services,
                                                         const GameData& data,
                                                         std::vector<FameStep> steps, Mode mode) {
    auto page = HallOfFamePage::from_data(data, services.options.textbox_frame);
    // An empty list is refused here because step() and close() count on at least one step.
    if (!page || steps.empty()) {
        return nullptr;
    }
    return std::unique_ptr<HallOfFameScreen>(
        new HallOfFameScreen(services, data, std::move(steps), mode, std::move(page)));
}

HallOfFameScreen::HallOfFameScreen(const Services& services, const GameData& data,
                                   std::vector<FameStep> steps, Mode mode,
                                   std::unique_ptr<HallOfFamePage> page)
    : HandheldScreen(services.options),
      data_(data),
      habits_(FameHabits::of(data)),
      machine_(mode == Mode::MACHINE),
      sound_(services.sound),
      page_(std::move(page)),
      steps_(std::move(steps)),
      box_(services, data),
      field_(share(Picture(1, 1, pixel_of(WHITE)))) {
    // The box has to be set up before begin_step(), which may start printing at once.
    if (habits_.text_is_plain) {
        box_.set_frame_style(0);
        box_.accelerated = true;
    }
    begin_step();
}

// Later choices overrule earlier ones: hold or button, then the cry, then the text. hold_ is set
// at the start but counts down only once a cry or text is over.
void HallOfFameScreen::begin_step() {
    hold_ = step().hold;
    wait_ = hold_ > 0 ? Wait::HOLD : Wait::BUTTON;
    watch_ = {};
    if (step().cries) {
        if (step().clip >= 0) {
            sound_.play_zumbrel_clip(data_.sounds().gen1_zumbrel_cry(step().clip));
        } else {
            sound_.play(data_.sounds().cry(step().page.species));
        }
        // In the machine a page does not wait for its cry, so it can be turned while the cry still
        // sounds.
        if (habits_.cries_are_heard_out && !machine_) {
            wait_ = Wait::CRY;
        }
    }
    if (step().music) {
        sound_.play(data_.sounds().music(MUSIC));
    }
    if (step().music_fades) {
        sound_.fade_out(MUSIC_FADE_FRAMES);
    }
    // A fading step still has its text, so the box stays in sight although prints() is false and
    // nothing is printed.
    box_.visible = !step().text.empty();
    // Set anew at each step, so that the box fades along with the page.
    if (habits_.page_wears_creature) {
        box_.set_palette(page_colors());
    }
    if (step().prints()) {
        box_.show_text(step().text, false);
        wait_ = Wait::TEXT;
    }
}

void HallOfFameScreen::go_on() {
    if (++at_ < steps_.size()) {
        begin_step();
    } else {
        close(false);
    }
}

void HallOfFameScreen::close(bool left) {
    // After the last step go_on() arrives with at_ one past the end: with 5 steps, 5 becomes 4 and
    // step() can still be read. OVER stops the frame counting and makes handle_button() refuse
    // further buttons.
    at_ = std::min(at_, steps_.size() - 1); // it stays in sight until its owner takes it away
    wait_ = Wait::OVER;
    closed(left);
}

void HallOfFameScreen::advance_frame() {
    switch (wait_) {
        case Wait::CRY:
            if (!sound_.still_waiting(watch_)) {
                // This leads to HOLD even without a look at hold_; fame_show() gives its crying
                // steps a hold to count.
                wait_ = Wait::HOLD;
            }
            break;
        case Wait::TEXT:
            box_.advance_frame();
            if (!box_.has_text_left()) {
                wait_ = hold_ > 0 ? Wait::HOLD : Wait::BUTTON;
                // wait_ has just left TEXT, so this happens once per step. The music is told to
                // fade before the rating sound starts.
                if (step().rating_sound >= 0) {
                    sound_.fade_out();
                    sound_.play(data_.sounds().effect(step().rating_sound));
                }
            }
            break;
        case Wait::HOLD:
            // A hold of 100 goes on in the hundredth frame spent here.
            if (--hold_ <= 0) {
                go_on();
            }
            break;
        case Wait::RATING_SOUND:
            if (!sound_.still_waiting(watch_)) {
                go_on();
            }
            break;
        case Wait::BUTTON:
        case Wait::OVER:
            break;
    }
}

// Returns whether the button was taken. While a page is busy each button is swallowed, even those
// that do nothing.
bool HallOfFameScreen::handle_button(Button button) {
    const bool reads = button == Button::A || button == Button::B;
    if (wait_ == Wait::TEXT && reads) {
        box_.advance();
    }
    if (wait_ != Wait::BUTTON) {
        return wait_ != Wait::OVER;
    }
    // B turns a page as well where there is text. Pages from team_pages() have none, so there B
    // falls through to leaving the machine.
    if (button == Button::A || (reads && !step().text.empty())) {
        watch_ = {};
        // The rating sound may outlast the reading. The step then stays until advance_frame()
        // finds it over, and further buttons have no effect.
        if (step().rating_sound >= 0 && sound_.still_waiting(watch_)) {
            wait_ = Wait::RATING_SOUND;
        } else {
            go_on();
        }
        return true;
    }
    if (!machine_ || (button != Button::B && button != Button::START)) {
        return false;
    }
    // START reports false, just as turning the last page does; B reports true, which tells the
    // owner that the player has left.
    close(button == Button::B);
    return true;
}

// What is seen.

Palette HallOfFameScreen::page_colors() const {
    if (!habits_.page_wears_creature) {
        return Gen2MenuPage::ink();
    }
    Palette colors = data_.tilesets().world_palette(Gen1Layout::PAL_QUIBBMON);
    if (step().page.kind == FamePage::Kind::MON) {
        colors = Gen2PicImage::on_page(data_.creatures().palette(step().page.species), colors);
    }
    // With fewer than four colors the ink palette takes over. The fade order is applied only on
    // this path, so pages that do not wear the creature's colors ignore it.
    return Gen2WorldPalette::fade_palette(colors.size() < 4 ? Gen2MenuPage::ink() : colors,
                                          step().fade_order);
}

// The pictures are kept until at_ changes, so the reference holds only as long as the step does.
const HallOfFameScreen::Art& HallOfFameScreen::art() const {
    if (!art_ || art_->step != at_) {
        art_ = make_art();
    }
    return *art_;
}

PixelBuffer HallOfFameScreen::back_shades() const {
    const PictureData& pictures = data_.pictures();
    return Gen2PicImage::gen1_doubled(
        pictures.picture_pixels(step().page.kind == FamePage::Kind::PLAYER
                                    ? pictures.player_backpic("player")
                                    : pictures.species_pic(step().page.species, true)));
}

HallOfFameScreen::Art HallOfFameScreen::make_art() const {
    const FamePage& page = step().page;
    const PictureData& pictures = data_.pictures();
    Palette colors = page_colors();
    Art art{.step = at_};
    // During a slide an empty page is drawn, so name and details do not show before the picture
    // has arrived. This and the back picture have to be made before colors is replaced by the
    // portrait's own.
    art.page = share(Gen2PicImage::from_indices(page_->draw(step().slides ? FamePage() : page),
                                                colors, !habits_.picture_lies_on_page));
    if (step().slides) {
        art.back = share(Gen2PicImage::from_indices(back_shades(), colors));
    }
    PixelBuffer shades;
    if (page.kind == FamePage::Kind::PLAYER) {
        PlayerPortrait portrait = player_portrait(data_, page.female);
        shades = std::move(portrait.shades);
        if (!habits_.page_wears_creature) {
            colors = std::move(portrait.colors);
        }
    } else if (page.kind == FamePage::Kind::MON) {
        shades = pictures.picture_pixels(pictures.creature_pic(page.species, page.glyvane_form));
        if (!habits_.page_wears_creature) {
            colors = data_.creatures().palette(page.species, page.shiny);
        }
    }
    // An opening page has neither portrait nor creature, so front stays empty and layers() leaves
    // it out.
    if (!shades.pixels.empty()) {
        const Point box = page_->picture_corner(page.kind);
        const Point at = Gen2PicImage::frontpic_origin(data_, shades);
        art.front = {share(Gen2PicImage::from_indices(shades, colors)),
                     static_cast<double>(box.x + at.x), static_cast<double>(box.y + at.y)};
    }
    return art;
}

// Frames 0 to 55 move the back picture left by 4 pixels each. From frame 56 the front picture
// starts 4 * 40 = 160 pixels left of its place; at frame 95 it is 4 short, and the next step shows
// it at rest.
Layer HallOfFameScreen::sliding_picture() const {
    const int slid = step().hold - hold_;
    if (slid < BACK_FRAMES) {
        return {art().back, static_cast<double>(ScreenHost::WIDTH - SLIDE_STEP * slid), BACK_ROW};
    }
    Layer front = art().front;
    front.x -= SLIDE_STEP * (BACK_FRAMES + FRONT_FRAMES - slid);
    return front;
}

std::vector<Layer> HallOfFameScreen::layers() const {
    const Layer page{art().page}, picture = step().slides ? sliding_picture() : art().front;
    std::vector<Layer> layers = {
        Layer::solid(field_, {0, 0, ScreenHost::WIDTH, ScreenHost::HEIGHT})};
    const bool above = habits_.picture_lies_on_page;
    // Later layers cover earlier ones, so the white field comes first and the text box last; the
    // habit decides between page and picture.
    for (const Layer& layer : {above ? page : picture, above ? picture : page, box_.layer()}) {
        if (layer.picture) {
            layers.push_back(layer);
        }
    }
    return layers;
}

void HallOfFameScreen::show(ScreenHost& host) {
    host.display_field(WHITE);
    for (Layer& layer : layers()) {
        // The moving layer is known by its shared picture. That works because art() hands out the
        // same one throughout a step.
        if (step().slides && layer.picture == sliding_picture().picture) {
            host.display_passing(std::move(layer));
        } else {
            host.display(std::move(layer));
        }
    }
}

} // namespace tavrel
