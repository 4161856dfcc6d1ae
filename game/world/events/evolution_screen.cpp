/*
 * Plays a queue of evolutions, one creature at a time, as a chain of small steps in which each
 * names the one to follow. advance_frame() drives it: once the text is out, it either runs the
 * flashing of the two pictures or waits for a count of frames or a sound, and then calls the
 * pending step. The generations share the opening, the flashing, the cancel and the end, but part
 * in between. The owner hears `resolved` as a turn ends and may hold the screen there until
 * resume(); `closed` follows the last turn.
 */
#include "game/world/events/evolution_screen.h"

#include "game/core/services.h"
#include "game/core/sound/gen1_sfx.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/world/sound_data.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/palettes.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/pic_image.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr Point PICTURE{56, 16};
// In frames: the wait after the opening text, the music before the flashing, the wait after the
// second generation's sound, and the pause before a turn ends.
constexpr int EVOLVING_FRAMES = 50, MUSIC_FRAMES = 80, SPARKLE_FRAMES = 64, REST_FRAMES = 40;
constexpr int GEN1_DELAY = 3;
constexpr std::size_t COLORS = 4;

/// In each pass the old species stands for a while, and then both change places ever more often.
constexpr int PASSES = 7, GEN1_PASSES = 8, PASS_FRAMES = 16, GEN1_PASS_FRAMES = 18;

} // namespace

// With plans at hand the first text is set here already. An empty list cannot be reported yet,
// since nobody can listen to `closed` before the constructor returns; the first advance_frame()
// does it.
EvolutionScreen::EvolutionScreen(const Services& services, const GameData& data,
                                 std::vector<EvolutionPlan> plans)
    : HandheldScreen(services.options),
      data_(data),
      gen1_(data.generation() == RomRegistry::GEN1),
      sound_(services.sound),
      plans_(std::move(plans)),
      box_(services, data) {
    box_.prompt_answered.listen([this](int effect) { sound_.play(data_.sounds().effect(effect)); });
    if (!plans_.empty()) {
        begin();
    }
}

// Goes on at most once per hold. Called from within `resolved`, it finds waiting_ still unset and
// just drops held_; finish() then goes on by itself.
void EvolutionScreen::resume() {
    if (std::exchange(held_, false) && std::exchange(waiting_, false)) {
        go_on();
    }
}

// The count starts once the text is out. Called from a step, after(1, ...) runs the next step on
// the following frame. There is room for one pending step, so a new one replaces the old.
void EvolutionScreen::after(int frames, Next next) {
    frames_ = frames;
    next_ = next;
}

// The count of frames has run out whenever a step gets here, so the sound alone decides when to go
// on.
void EvolutionScreen::after_sound(Next next) {
    waits_for_sound_ = true;
    watch_ = {};
    next_ = next;
}

void EvolutionScreen::advance_frame() {
    // Once over_ is set, plan_ is past the end of plans_, so no step that reads plan() may run
    // again.
    if (over_ || waiting_) {
        return;
    }
    if (plans_.empty()) {
        over_ = true;
        closed();
        return;
    }
    box_.advance_frame();
    if (box_.visible && box_.has_text_left()) {
        return;
    }
    // Cleared on each frame that gets this far, so a B pressed before the flashing or in its fast
    // part is not saved up for later.
    const bool b = std::exchange(b_pressed_, false);
    if (pass_ > 0) {
        flash(b);
        return;
    }
    if (waits_for_sound_) {
        waits_for_sound_ = sound_.still_waiting(watch_);
    } else if (frames_ > 0) {
        --frames_;
    }
    // next_ is emptied before the call, because the step may set its own successor; emptying it
    // afterwards would lose that one.
    if (!waits_for_sound_ && frames_ == 0 && next_ != nullptr) {
        (this->*std::exchange(next_, nullptr))();
    }
}

bool EvolutionScreen::handle_button(Button button) {
    if (button == Button::B) {
        b_pressed_ = true;
        return true;
    }
    if (button != Button::A || !box_.visible || (!box_.has_text_left() && !stopped_)) {
        return false;
    }
    // No step is pending after the stop text, so this press is what ends the turn once the box has
    // nothing more to show.
    if (!box_.advance() && std::exchange(stopped_, false)) {
        finish();
    }
    return true;
}

// The way of both generations.

void EvolutionScreen::begin() {
    // stopped_ is not reset here, since handle_button() clears it before the turn ends. With
    // opened_ false the field and picture are left out, and only the text is drawn.
    canceled_ = b_pressed_ = new_shown_ = opened_ = false;
    picture_ = {};
    say(gen1_ ? cartridge_text("is_evolving", plan().evolving_name)
              : Gen2Evolution::evolving_text(plan().evolving_name));
    after(EVOLVING_FRAMES, &EvolutionScreen::open);
}

void EvolutionScreen::open() {
    opened_ = true;
    sound_.play(data_.sounds().music(0));
    if (gen1_) {
        play(Gen1Sfx::SFX_TINK);
        after(GEN1_DELAY, &EvolutionScreen::gen1_load);
        return;
    }
    box_.visible = false;
    show_stage(false);
    // In the second generation a creature with `statused` set does not cry, so there is no sound
    // to wait for.
    if (plan().statused) {
        play_music();
        return;
    }
    cry(plan().old_species);
    after_sound(&EvolutionScreen::play_music);
}

void EvolutionScreen::play_music() {
    sound_.play(data_.sounds().music(MUSIC));
    after(MUSIC_FRAMES, &EvolutionScreen::start_flashing);
}

void EvolutionScreen::start_flashing() {
    if (gen1_) {
        // The first generation flashes both species in this palette. It stays until
        // gen1_congratulate() or cancel() puts a species' colors back.
        put_in_force(data_.tilesets().world_palette(Gen1Layout::PAL_BLACK));
    }
    pass_ = 1;
    pass_frame_ = 0;
}

// A pass holds the old species for `still` frames and then swaps 2 * pass_ times. B is heeded in
// the still part alone, and only if the plan allows it.
void EvolutionScreen::flash(bool b) {
    const int still = (gen1_ ? GEN1_PASS_FRAMES : PASS_FRAMES) - 2 * pass_;
    ++pass_frame_;
    if (b && pass_frame_ <= still && plan().can_cancel) {
        cancel();
        return;
    }
    if (!gen1_) {
        // Swaps on every frame after the still part: pass 1 holds for 14 frames and swaps on 15
        // and 16, pass 7 holds for 2 and swaps 14 times. A pass is thus 16 frames long.
        if (pass_frame_ > still) {
            show_stage(!new_shown_);
        }
        if (pass_frame_ == PASS_FRAMES) {
            next_pass();
        }
        return;
    }
    // Swaps every third frame, so passes grow longer. Pass 1 swaps on frames 16 and 19 and ends on
    // 22; pass 8 swaps 16 times from frame 2 and ends on 50. Before the still part is over `since`
    // is negative, and without the test for it -3 would swap too.
    const int since = pass_frame_ - still;
    if (since == 2 * pass_ * GEN1_DELAY) {
        next_pass();
    } else if (since >= 0 && since % GEN1_DELAY == 0) {
        show_stage(!new_shown_);
    }
}

void EvolutionScreen::next_pass() {
    pass_frame_ = 0;
    if (++pass_ <= (gen1_ ? GEN1_PASSES : PASSES)) {
        return;
    }
    pass_ = 0;
    // The swaps of a pass are even in number, so it ends on the old species and the new one has to
    // be set here.
    show_stage(true);
    gen1_ ? after(GEN1_DELAY, &EvolutionScreen::gen1_settle) : after(1, &EvolutionScreen::sparkle);
}

// Setting pass_ to 0 ends the flashing, and the old species is shown again whichever one was up.
// The first generation speaks at once over the cry; the second lets the cry end first.
void EvolutionScreen::cancel() {
    canceled_ = true;
    pass_ = 0;
    show_stage(false);
    if (gen1_) {
        sound_.play(data_.sounds().music(0));
        put_in_force(colors_of(plan().old_species));
    }
    if (gen1_ || !plan().statused) {
        cry(plan().old_species);
    }
    if (gen1_ || plan().statused) {
        say_stopped();
    } else {
        after_sound(&EvolutionScreen::say_stopped);
    }
}

void EvolutionScreen::say_stopped() {
    stopped_ = true;
    say(gen1_ ? cartridge_text("stopped_evolving", plan().evolving_name)
              : Gen2Evolution::stopped_evolving_text(plan().evolving_name),
        true);
}

void EvolutionScreen::rest() {
    after(REST_FRAMES, &EvolutionScreen::finish);
}

void EvolutionScreen::finish() {
    // held_ is read after the signal because the owner may call hold() while it is being told.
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

// The second generation.

void EvolutionScreen::sparkle() {
    play(Gen2Sfx::SFX_EVOLVED);
    after(SPARKLE_FRAMES, &EvolutionScreen::come_alive);
}

void EvolutionScreen::come_alive() {
    const int species = plan().new_species;
    const auto animation = data_.pictures().pic_animation(species);
    // Without an animation to play the still picture stays, and the text comes at once.
    if (plan().statused || !animation) {
        congratulate();
        return;
    }
    animation_ = Gen2PicAnimation(*animation, Gen2PicAnimation::Kind::MON_EVOLVE, true);
    strip_ = Gen2PicImage::frontpic_strip(data_, data_.pictures().species_pic(species),
                                          data_.pictures().species_pic_animation(species), true);
    animate();
}

void EvolutionScreen::animate() {
    // The cry is tied to a cue of the animation, not to its start.
    if (animation_.advance() != Gen2PicAnimation::Cue::NONE) {
        cry(plan().new_species);
    }
    // An empty box leaves the picture of the frame before in place.
    if (const PixelBuffer box = Gen2PicImage::animation_box_indices(animation_.box(), strip_);
        box.width > 0) {
        picture_ = {share(Gen2PicImage::from_indices(box, colors_of(plan().new_species))),
                    PICTURE.x, PICTURE.y};
    }
    if (animation_.finished()) {
        congratulate();
    } else {
        after(1, &EvolutionScreen::animate);
    }
}

void EvolutionScreen::congratulate() {
    // Puts the still picture back in place of the last frame of the animation.
    show_stage(true);
    say(Gen2Evolution::evolved_text(plan().evolving_name,
                                    data_.creatures().species(plan().new_species).name));
    sound_.play(data_.sounds().music(0));
    play(Gen2Sfx::SFX_CAUGHT_MON);
    // The sound starts together with the text, but the wait for it is not checked until the text
    // is out.
    after_sound(&EvolutionScreen::rest);
}

// The first generation.

void EvolutionScreen::gen1_load() {
    put_in_force(colors_of(plan().old_species));
    // The screen stays without a picture for as long as loading both species takes, plus the copy
    // of the back picture.
    after(data_.creatures().gen1_pic_load_frames(plan().new_species) +
              Gen1Layout::PIC_BACK_COPY_FRAMES +
              data_.creatures().gen1_pic_load_frames(plan().old_species),
          &EvolutionScreen::gen1_appear);
}

void EvolutionScreen::gen1_appear() {
    show_stage(false);
    cry(plan().old_species);
    after_sound(&EvolutionScreen::play_music);
}

void EvolutionScreen::gen1_settle() {
    sound_.play(data_.sounds().music(0));
    cry(plan().new_species);
    after_sound(&EvolutionScreen::gen1_congratulate);
}

void EvolutionScreen::gen1_congratulate() {
    put_in_force(colors_of(plan().new_species));
    say(cartridge_text("evolved", plan().evolving_name) +
        cartridge_text("into", data_.creatures().species(plan().new_species).name));
    // Since steps wait for the text, the jingle cannot start before it is out.
    after_sound(&EvolutionScreen::gen1_jingle);
}

void EvolutionScreen::gen1_jingle() {
    play(Gen1Sfx::SFX_GET_ITEM_2);
    after_sound(&EvolutionScreen::rest);
}

// A palette that is too short is ignored and the former one stays. The second generation never
// calls this, so there colors_ stays empty and each picture takes its species' own colors.
void EvolutionScreen::put_in_force(const Palette& colors) {
    if (colors.size() >= COLORS) {
        colors_ = colors;
        box_.set_palette(colors);
        // Colors are fixed into a picture when it is made, so it has to be made anew.
        if (picture_.picture) {
            show_stage(new_shown_);
        }
    }
}

// What is seen and heard.

std::string EvolutionScreen::cartridge_text(std::string_view name,
                                            std::string_view creature) const {
    return Gen2TextStream::fill_marker(data_.texts().special_text("evolution", name),
                                       Gen2TextStream::RAM_MARKER, creature);
}

void EvolutionScreen::say(const std::string& text, bool waits) {
    box_.visible = true;
    box_.show_text(text, waits);
}

void EvolutionScreen::play(int effect) {
    sound_.play(gen1_ ? data_.sounds().gen1_sound(-1, effect) : data_.sounds().effect(effect));
}

void EvolutionScreen::cry(int species) {
    sound_.play(data_.sounds().cry(species));
}

Palette EvolutionScreen::colors_of(int species) const {
    return data_.creatures().palette(species, plan().shiny);
}

// new_shown_ must be set first, as shown_species() reads it. A species without a picture leaves
// the place empty instead of keeping the last one.
void EvolutionScreen::show_stage(bool is_new) {
    new_shown_ = is_new;
    picture_ = {};
    const PictureRef picture = data_.pictures().species_pic(shown_species());
    if (!picture) {
        return;
    }
    const PixelBuffer shades =
        Gen2PicImage::x_flipped_indices(data_.pictures().picture_pixels(picture));
    const Point at =
        Gen2PicImage::frontpic_origin({shades.width, shades.height}, true, data_.generation());
    picture_ = {share(Gen2PicImage::from_indices(
                    shades, colors_.empty() ? colors_of(shown_species()) : colors_)),
                static_cast<double>(PICTURE.x + at.x), static_cast<double>(PICTURE.y + at.y)};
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
