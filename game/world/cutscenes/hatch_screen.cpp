/*
 * Hatches a row of eggs one after the other. advance_frame() counts frames within a phase: talk,
 * dark, a still egg, eight passes of wobbling, the breaking shell, then the creature's animation
 * or its cry, and talk again. From there ask_name() opens the nickname prompt, which takes over
 * frames and buttons until it closes; then the next egg begins or the screen is over. show_egg()
 * and show_hatchling() set the picture, and draw_shell() lays cracks or splinters over it from
 * phase_, frame_, cracks_ and shift_.
 */
#include "game/world/cutscenes/hatch_screen.h"

#include <algorithm>

#include "game/core/deferred_calls.h"
#include "game/core/services.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/battle_anim_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/world/sound_data.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/pic_image.h"
#include "game/world/cutscenes/evolution_screen.h"
#include "game/world/naming/nickname_prompt.h"
#include "game/world/rules/arrival_texts.h"

namespace tavrel {

namespace {

constexpr Point EGG{56, 32}, HATCHLING{48, 24};

// Counted from the start of a phase: the music comes at frame 18 of the dark and the egg at 27,
// which then stands still for 81 frames.
constexpr int MUSIC_FRAME = 18, EGG_FRAME = 27, STILL_FRAMES = 81;
constexpr int PASSES = 8, HALF_FRAMES = 3, PASS_REST = 16, SHIFT = 2;

constexpr Point CRACK{88, 76};
constexpr int CRACK_STEP = 8, CRACK_TILE = 0, SPLINTER_TILE = 1, EARLY_LIFT = 4;

constexpr int HATCHLING_FRAME = 7, FLIGHT_FRAME = 10, FLIGHTS = 16, ALIVE_FRAME = 141;
// The bits by which Game Boy sprites are mirrored.
constexpr int FLIP_X = 32, FLIP_Y = 64;

} // namespace

/// A piece of the shell: where it starts and in which direction it flies, 64 to a turn.
struct HatchScreen::Splinter {
    int x, y, flips, angle;
};

HatchScreen::HatchScreen(const Services& services, const GameData& data,
                         std::vector<Hatched> hatched, Look look)
    : HandheldScreen(services.options),
      services_(services),
      data_(data),
      sound_(services.sound),
      hatched_(std::move(hatched)),
      look_(std::move(look)),
      talk_(services, data),
      wave_(data.animations().battle_anim_sine()) {
    // With no eggs the first advance_frame() closes the screen, since nobody can be listening to
    // closed during construction.
    if (!hatched_.empty()) {
        begin();
    }
}

HatchScreen::~HatchScreen() = default;

void HatchScreen::go_to(Phase phase) {
    phase_ = phase;
    // The frame limits of all phases count from here. advance_frame() adds one before it looks at
    // the phase, so the first frame a phase sees is 1.
    frame_ = 0;
}

void HatchScreen::begin() {
    go_to(Phase::TALK);
    talk_.tell(std::string(HUH_TEXT), [this] {
        talk_.hide();
        opened_ = true;
        picture_ = shell_ = {};
        cracks_ = 0;
        sound_.play(data_.sounds().music(0));
        go_to(Phase::DARK);
    });
}

void HatchScreen::advance_frame() {
    if (over_) {
        return;
    }
    if (hatched_.empty()) {
        over_ = true;
        closed();
        return;
    }
    if (naming_) {
        // Once false, opened_ stays so until the next egg's begin() has had its words and sets it
        // again.
        opened_ = opened_ && !naming_->typing(); // the map lies behind the next egg's first words
        naming_->advance_frame();
        return;
    }
    ++frame_;
    talk_.advance_frame();
    switch (phase_) {
        // Nothing to count here: the callbacks given to talk_ lead on.
        case Phase::TALK:
            break;
        case Phase::DARK:
            if (frame_ == MUSIC_FRAME) {
                sound_.play(data_.sounds().music(EvolutionScreen::MUSIC));
            } else if (frame_ == EGG_FRAME) {
                show_egg(0);
                go_to(Phase::STILL);
            }
            break;
        case Phase::STILL:
            if (frame_ == STILL_FRAMES) {
                pass_ = 0;
                start_pass();
            }
            break;
        case Phase::WOBBLE:
            wobble();
            break;
        case Phase::BREAK:
            fly_apart();
            break;
        case Phase::ALIVE:
            animate();
            break;
        case Phase::CRY:
            if (!sound_.still_waiting(watch_)) {
                say_hatched();
            }
            break;
    }
}

// The egg.

void HatchScreen::start_pass() {
    ++pass_;
    go_to(Phase::WOBBLE);
    show_egg(-SHIFT);
}

void HatchScreen::wobble() {
    // Pass 2 moves for 12 frames: the egg starts at -2 and changes sides at 3, 6 and 9. It then
    // rests at +2 for 16 frames, so the pass ends at frame 28.
    const int moving = 2 * pass_ * HALF_FRAMES;
    if (frame_ < moving) {
        if (frame_ % HALF_FRAMES == 0) {
            show_egg(-shift_);
        }
        return;
    }
    if (frame_ < moving + PASS_REST) {
        return;
    }
    // Three cracks in all. A new one is first seen when start_pass() draws the egg again.
    if (pass_ == 2 || pass_ == 4 || pass_ == 6) {
        ++cracks_;
        play(Gen2Sfx::SFX_EGG_CRACK);
    }
    if (pass_ < PASSES) {
        start_pass();
        return;
    }
    cracks_ = 0;
    show_egg(0);
    play(Gen2Sfx::SFX_EGG_HATCH);
    watch_ = {};
    // The phase changes before the shell is drawn, because draw_shell() shows splinters only in
    // BREAK and takes their flight from frame_, which go_to() has just reset.
    go_to(Phase::BREAK);
    draw_shell();
}

void HatchScreen::fly_apart() {
    if (frame_ == HATCHLING_FRAME) {
        show_hatchling();
    }
    draw_shell();
    // Both must be over, the 141 frames and the hatching sound, so a longer sound holds the
    // creature back.
    if (frame_ >= ALIVE_FRAME && !sound_.still_waiting(watch_)) {
        shell_ = {};
        come_alive();
    }
}

void HatchScreen::stamp(PixelBuffer& into, int tile, int x, int y, int flips) const {
    // Sprite positions count from 8 left of the screen and 16 above it, and wrap at 256. Position
    // {84, 72} lands at {72, 52}; an x of -10 becomes 234, to the right of the 160 pixels.
    constexpr int LEFT = 8, ABOVE = 16, SET_BACK = 4;
    blend_tile(TileStrip(data_.pictures().tile_indices("egg_hatch")), tile, into,
               {((x - SET_BACK) & 0xFF) - LEFT, ((y - SET_BACK) & 0xFF) - ABOVE},
               {(flips & FLIP_X) != 0, (flips & FLIP_Y) != 0});
}

void HatchScreen::draw_shell() {
    static constexpr Splinter SPLINTERS[] = {
        {84, 72, 0, 60},      {92, 72, FLIP_X, 4},           {84, 80, 0, 48}, {92, 80, FLIP_X, 16},
        {84, 88, FLIP_Y, 36}, {92, 88, FLIP_X | FLIP_Y, 28}, {80, 76, 0, 54}, {96, 76, FLIP_X, 10},
        {80, 84, FLIP_Y, 42}, {96, 84, FLIP_X | FLIP_Y, 22},
    };
    shell_ = {};
    // Without exactly four colours the shell stays empty and only the picture is seen.
    if (look_.shell.size() != 4) {
        return;
    }
    PixelBuffer sprites(160, 144);
    // Drawn from the last to the first, so that the first lies on top; the splinters below follow
    // the same order. shift_ keeps the cracks on the wobbling egg.
    for (int i = cracks_; i-- > 0;) {
        stamp(sprites, CRACK_TILE, CRACK.x + shift_,
              CRACK.y + CRACK_STEP * i - (data_.is_quenloe_profile() ? 0 : EARLY_LIFT), 0);
    }
    // The pieces rest at their starting places until frame 10, then fly 8 further out with each
    // frame, up to 120 at frame 25. Frame 26 repeats that last place, and from 27 on none is
    // drawn.
    const int flight = std::max(frame_ - FLIGHT_FRAME, 0);
    if (phase_ == Phase::BREAK && flight <= FLIGHTS) {
        const int way = std::min(flight, FLIGHTS - 1), radius = 8 * way;
        for (auto piece = std::rbegin(SPLINTERS); piece != std::rend(SPLINTERS); ++piece) {
            // On even steps a piece is seen on the opposite side, 60 turning into 28, so that each
            // one flickers between two directions.
            const int angle = way % 2 == 0 ? piece->angle ^ Wave::HALF : piece->angle;
            stamp(sprites, SPLINTER_TILE, piece->x + wave_.cosine(angle, radius),
                  piece->y + wave_.sine(angle, radius), piece->flips);
        }
    }
    shell_ = {share(Gen2PicImage::from_indices(sprites, look_.shell, true))};
}

// The creature.

void HatchScreen::come_alive() {
    const auto animation = data_.pictures().pic_animation(hatched().species);
    // Three ways lead to say_hatched(): after the animation, at once, or after the cry alone.
    // Where there is an animation, its cue gives the cry.
    if (animation) {
        animation_ = Gen2PicAnimation(*animation, Gen2PicAnimation::Kind::MON_HATCH);
        strip_ =
            Gen2PicImage::frontpic_strip(data_, data_.pictures().species_pic(hatched().species),
                                         data_.pictures().species_pic_animation(hatched().species));
        go_to(Phase::ALIVE);
    } else if (data_.is_quenloe_profile()) {
        say_hatched();
    } else {
        sound_.play(data_.sounds().cry(hatched().species));
        watch_ = {};
        go_to(Phase::CRY);
    }
}

void HatchScreen::animate() {
    if (animation_.advance() != Gen2PicAnimation::Cue::NONE) {
        sound_.play(data_.sounds().cry(hatched().species));
    }
    if (const PixelBuffer box = Gen2PicImage::animation_box_indices(animation_.box(), strip_);
        box.width > 0) {
        show_shade(box, data_.creatures().palette(hatched().species, hatched().shiny), HATCHLING);
    }
    if (animation_.finished()) {
        say_hatched();
    }
}

void HatchScreen::say_hatched() {
    go_to(Phase::TALK);
    // The still picture takes the place of the animation's last frame.
    show_hatchling();
    talk_.say(hatch_text(hatched().nickname), [this] { ask_name(); });
}

void HatchScreen::ask_name() {
    talk_.hide();
    naming_ = std::make_unique<NicknamePrompt>(
        services_, data_,
        NicknameRequest{.species = hatched().species,
                        .dvs = hatched().dvs,
                        .question = nickname_question(hatched().nickname),
                        .forced = look_.forced,
                        .comes_back = false},
        look_.transition);
    naming_->closed.listen([this](const std::string& nickname) {
        named(hatched().party_index, nickname);
        // The prompt is still in the middle of its own closed call, so it must not be destroyed
        // here. The move leaves naming_ empty, and advance_frame() turns to the phases again.
        services_.deferred.destroy_later(std::move(naming_));
        if (++index_ < hatched_.size()) {
            begin();
        } else {
            over_ = true;
            closed();
        }
    });
}

// What is seen and heard.

void HatchScreen::play(int effect) {
    sound_.play(data_.sounds().effect(effect));
}

void HatchScreen::show_shade(const PixelBuffer& shades, const Palette& colors, Point at) {
    picture_ = {share(Gen2PicImage::from_indices(shades, colors)), static_cast<double>(at.x),
                static_cast<double>(at.y)};
}

void HatchScreen::show_egg(int shift) {
    // Remembered for draw_shell(), which moves the cracks along, and for wobble(), which turns the
    // sign round.
    shift_ = shift;
    const PixelBuffer egg = data_.pictures().picture_pixels(data_.pictures().egg_pic());
    const Point at = Gen2PicImage::frontpic_origin(data_, egg);
    show_shade(egg, data_.pictures().egg_palette(), {EGG.x + at.x + shift, EGG.y + at.y});
    draw_shell();
}

void HatchScreen::show_hatchling() {
    const PixelBuffer shades =
        data_.pictures().picture_pixels(data_.pictures().species_pic(hatched().species));
    const Point at = Gen2PicImage::frontpic_origin(data_, shades);
    show_shade(shades, data_.creatures().palette(hatched().species, hatched().shiny),
               {HATCHLING.x + at.x, HATCHLING.y + at.y});
}

bool HatchScreen::handle_button(Button button) {
    return naming_ ? naming_->handle_button(button) : talk_.handle_button(button);
}

void HatchScreen::show(ScreenHost& host) {
    // Shown from back to front: the white field, the picture, the shell, then the words and the
    // prompt. While opened_ is false only the last two appear.
    if (opened_) {
        host.display_field(WHITE);
        host.display(picture_);
        host.display(shell_);
    }
    talk_.show(host);
    if (naming_) {
        naming_->show(host);
    }
}

} // namespace tavrel
