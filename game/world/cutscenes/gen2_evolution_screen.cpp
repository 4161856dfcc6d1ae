/*
 * Shows a second-generation evolution, step by step through after() and after_sound(). appear()
 * brings the old species and the music, change_places() swaps the two in passes, and settle()
 * leads over the sparkles to come_alive(), where the new species moves if it can. Both ways meet
 * in congratulate(), which ends in rest(); calm_down() is the ending for an evolution that was
 * stopped.
 */
#include "game/world/cutscenes/gen2_evolution_screen.h"

#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

Gen2EvolutionScreen::Gen2EvolutionScreen(const Services& services, const GameData& data,
                                         std::vector<EvolutionPlan> plans)
    : EvolutionScreen(services, data, std::move(plans), {.count = 7, .frames = 16}) {}

std::string Gen2EvolutionScreen::evolving_text() const {
    return Gen2Evolution::evolving_text(plan().evolving_name);
}

void Gen2EvolutionScreen::appear() {
    hide_text();
    show_stage(false);
    // A creature with a status gives no cry, here as in calm_down(), and the music starts at once.
    if (plan().statused) {
        play_music();
        return;
    }
    cry(plan().old_species);
    after_sound(&Gen2EvolutionScreen::play_music);
}

void Gen2EvolutionScreen::change_places(int since) {
    // Pass 3 changes the stage at 1 to 6 and ends at 6, so the last change still belongs to it.
    // The number of changes is even in each pass.
    if (since > 0) {
        change_stage();
    }
    if (since == 2 * pass()) {
        next_pass();
    }
}

void Gen2EvolutionScreen::settle() {
    after(1, &Gen2EvolutionScreen::sparkle);
}

void Gen2EvolutionScreen::sparkle() {
    constexpr int FRAMES = 64;
    play(Gen2Sfx::SFX_EVOLVED);
    after(FRAMES, &Gen2EvolutionScreen::come_alive);
}

void Gen2EvolutionScreen::come_alive() {
    const int species = plan().new_species;
    const PictureData& pictures = data().pictures();
    const auto animation = pictures.pic_animation(species);
    // Without an animation, or with a status, animation_ and strip_ stay untouched and animate()
    // is never entered.
    if (plan().statused || !animation) {
        congratulate();
        return;
    }
    animation_ = Gen2PicAnimation(*animation, Gen2PicAnimation::Kind::MON_EVOLVE, true);
    strip_ = Gen2PicImage::frontpic_strip(data(), pictures.species_pic(species),
                                          pictures.species_pic_animation(species), true);
    animate();
}

void Gen2EvolutionScreen::animate() {
    if (animation_.advance() != Gen2PicAnimation::Cue::NONE) {
        cry(plan().new_species);
    }
    // A box without width leaves the former picture standing.
    if (const PixelBuffer box = Gen2PicImage::animation_box_indices(animation_.box(), strip_);
        box.width > 0) {
        show_picture(Gen2PicImage::from_indices(box, colors_of(plan().new_species)));
    }
    if (animation_.finished()) {
        congratulate();
    } else {
        // Calls itself anew for each frame until the animation has finished.
        after(1, &Gen2EvolutionScreen::animate);
    }
}

void Gen2EvolutionScreen::congratulate() {
    show_stage(true);
    say(Gen2Evolution::evolved_text(plan().evolving_name,
                                    data().creatures().species(plan().new_species).name));
    // The music stops before the jingle starts, and after_sound() then waits for the jingle.
    stop_music();
    play(Gen2Sfx::SFX_CAUGHT_MON);
    after_sound(&Gen2EvolutionScreen::rest);
}

void Gen2EvolutionScreen::calm_down() {
    if (plan().statused) {
        say_stopped();
        return;
    }
    cry(plan().old_species);
    after_sound(&Gen2EvolutionScreen::say_stopped);
}

std::string Gen2EvolutionScreen::stopped_text() const {
    return Gen2Evolution::stopped_evolving_text(plan().evolving_name);
}

} // namespace tavrel
