/*
 * Runs a list of evolutions as a chain of steps: a step shows something and names its successor
 * with after() or after_sound(), and advance_frame() calls that successor when the text stands and
 * the wait is over. While old and new change places, flash() takes the place of this chain. The
 * class of each generation fills in the virtual steps and must lead back to play_music(),
 * next_pass(), rest() or say_stopped(), or the screen stands still. Each creature ends in
 * finish(), which reports it and goes on to the next one or waits for the owner.
 */
#include "game/world/cutscenes/evolution_screen.h"

#include "game/core/services.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/world/sound_data.h"
#include "game/input/input_gate.h"
#include "game/input/vell_button.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/pic_image.h"
#include "game/rom/rom_registry.h"
#include "game/world/cutscenes/gen1_evolution_screen.h"
#include "game/world/cutscenes/gen2_evolution_screen.h"

namespace tavrel {

namespace {

constexpr Point PICTURE{56, 16};
constexpr int EVOLVING_FRAMES = 50, MUSIC_FRAMES = 80, REST_FRAMES = 40;
constexpr std::size_t COLORS = 4;

} // namespace

std::unique_ptr<EvolutionScreen> EvolutionScreen::open(const Services& services,
                                                       const GameData& data,
                                                       std::vector<EvolutionPlan> plans) {
    std::unique_ptr<EvolutionScreen> screen;
    if (data.generation() == RomRegistry::GEN1) {
        screen = std::make_unique<Gen1EvolutionScreen>(services, data, std::move(plans));
    } else {
        screen = std::make_unique<Gen2EvolutionScreen>(services, data, std::move(plans));
    }
    // begin() calls the virtual evolving_text(), so it has to wait until the derived object is
    // complete and cannot stand in the constructor. With no plans, the first advance_frame()
    // closes the screen.
    if (!screen->plans_.empty()) {
        screen->begin();
    }
    return screen;
}

EvolutionScreen::EvolutionScreen(const Services& services, const GameData& data,
                                 std::vector<EvolutionPlan> plans, Passes passes)
    : HandheldScreen(services.options),
      data_(data),
      sound_(services.sound),
      input_(services.input),
      plans_(std::move(plans)),
      box_(services, data),
      passes_(passes) {
    box_.prompt_answered.listen([this](int effect) { sound_.play(data_.sounds().effect(effect)); });
}

void EvolutionScreen::resume() {
    // If the owner calls hold() and resume() both within resolved, waiting_ is not yet set and
    // nothing happens here; finish() then finds held_ false and goes on itself. Either way go_on()
    // runs once.
    if (std::exchange(held_, false) && std::exchange(waiting_, false)) {
        go_on();
    }
}

void EvolutionScreen::advance_frame() {
    if (over_ || waiting_) {
        return;
    }
    if (plans_.empty()) {
        over_ = true;
        closed();
        return;
    }
    box_.advance_frame();
    // Waits do not count down while text is left, and a B pressed meanwhile is kept for the first
    // frame after it.
    if (box_.visible && box_.has_text_left()) {
        return;
    }
    const bool b = std::exchange(b_pressed_, false);
    if (pass_ > 0) {
        flash(b);
        return;
    }
    // A sound that is waited for comes before the frame count. after(50, ...) runs its step in the
    // fiftieth frame that gets this far.
    if (waits_for_sound_) {
        waits_for_sound_ = sound_.still_waiting(watch_);
    } else if (frames_ > 0) {
        --frames_;
    }
    if (!waits_for_sound_ && frames_ == 0 && next_ != nullptr) {
        (this->*std::exchange(next_, nullptr))();
    }
}

bool EvolutionScreen::handle_button(Button button) {
    // Remembered until the next frame that reads it, so a press too short for input_.held() to see
    // still stops the evolution.
    b_pressed_ |= button == Button::B;
    if (!VellButton::reads_on(button) || !box_.visible || (!box_.has_text_left() && !stopped_)) {
        return button == Button::B;
    }
    // Once the stopped text is through, this press is what ends the creature's turn. Clearing
    // stopped_ keeps a second press from finishing it twice.
    if (!box_.advance() && std::exchange(stopped_, false)) {
        finish();
    }
    return true;
}

void EvolutionScreen::begin() {
    canceled_ = b_pressed_ = new_shown_ = opened_ = false;
    picture_ = {};
    say(evolving_text());
    after(EVOLVING_FRAMES, &EvolutionScreen::leave_map);
}

void EvolutionScreen::leave_map() {
    opened_ = true;
    stop_music();
    appear();
}

void EvolutionScreen::play_music() {
    sound_.play(data_.sounds().music(MUSIC));
    after(MUSIC_FRAMES, &EvolutionScreen::start_flashing);
}

void EvolutionScreen::start_flashing() {
    darken();
    pass_ = 1;
    pass_frame_ = 0;
}

void EvolutionScreen::flash(bool b) {
    ++pass_frame_;
    if ((b || input_.held(Button::B)) && plan().can_cancel) {
        cancel();
    } else {
        // Negative while the old species stands, 0 when the changing begins. Each pass shortens
        // the stand by two frames: if passes_.frames were 16, the changes would begin at frame 14
        // in pass 1 and at frame 10 in pass 3.
        change_places(pass_frame_ - (passes_.frames - 2 * pass_));
    }
}

void EvolutionScreen::next_pass() {
    pass_frame_ = 0;
    if (++pass_ > passes_.count) {
        // Pass 0 hands control back to the chain of steps, so the wait that settle() sets up can
        // run.
        pass_ = 0;
        show_stage(true);
        settle();
    }
}

void EvolutionScreen::cancel() {
    canceled_ = true;
    pass_ = 0;
    show_stage(false);
    calm_down();
}

void EvolutionScreen::say_stopped() {
    // Lets handle_button() take a press even when no text is left. No after() follows, so the
    // player's button alone leads on from here.
    stopped_ = true;
    say(stopped_text(), true);
}

void EvolutionScreen::rest() {
    after(REST_FRAMES, &EvolutionScreen::finish);
}

void EvolutionScreen::finish() {
    // Sent before held_ is read, because a listener may call hold() from it.
    resolved(plan(), canceled_);
    if (held_) {
        waiting_ = true;
        box_.visible = false;
        picture_ = {};
    } else {
        go_on();
    }
}

void EvolutionScreen::go_on() {
    box_.visible = false;
    if (++plan_ < plans_.size()) {
        begin();
    } else {
        over_ = true;
        closed();
    }
}

// What is seen and heard.

void EvolutionScreen::say(const std::string& text, bool waits) {
    box_.visible = true;
    box_.show_text(text, waits);
}

void EvolutionScreen::play(int effect) {
    sound_.play(data_.sounds().own_effect(effect));
}

void EvolutionScreen::stop_music() {
    sound_.play(data_.sounds().music(0));
}

void EvolutionScreen::cry(int species) {
    sound_.play(data_.sounds().cry(species));
}

Palette EvolutionScreen::colors_of(int species) const {
    return data_.creatures().palette(species, plan().shiny);
}

void EvolutionScreen::color_screen(const Palette& colors) {
    if (colors.size() >= COLORS) {
        colors_ = colors;
        box_.set_palette(colors);
        // The colors are baked into the picture, so one already on show has to be made again.
        if (picture_.picture) {
            show_stage(new_shown_);
        }
    }
}

void EvolutionScreen::show_stage(bool is_new) {
    // Set first, because shown_species() reads it. If the species has no picture, the stage stays
    // empty.
    new_shown_ = is_new;
    picture_ = {};
    const PictureRef picture = data_.pictures().species_pic(shown_species());
    if (!picture) {
        return;
    }
    const PixelBuffer shades =
        Gen2PicImage::x_flipped_indices(data_.pictures().picture_pixels(picture));
    const Point at = Gen2PicImage::frontpic_origin(data_, shades, true);
    picture_ = {share(Gen2PicImage::from_indices(
                    shades, colors_.empty() ? colors_of(shown_species()) : colors_)),
                static_cast<double>(PICTURE.x + at.x), static_cast<double>(PICTURE.y + at.y)};
}

void EvolutionScreen::show_picture(Picture picture) {
    picture_ = {share(std::move(picture)), PICTURE.x, PICTURE.y};
}

std::vector<Layer> EvolutionScreen::layers() const {
    std::vector<Layer> layers;
    if (opened_) {
        layers.push_back(Layer::solid(colors_.empty() ? WHITE : colors_.front(),
                                      {0, 0, ScreenHost::WIDTH, ScreenHost::HEIGHT}));
        layers.push_back(picture_);
    }
    layers.push_back(box_.layer());
    return layers;
}

void EvolutionScreen::show(ScreenHost& host) {
    if (opened_) {
        host.display_field(colors_.empty() ? WHITE : colors_.front());
        host.display(picture_);
    }
    host.display(box_.layer());
}

} // namespace tavrel
