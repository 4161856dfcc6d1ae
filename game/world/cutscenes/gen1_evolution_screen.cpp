/*
 * Shows a first-generation evolution as a chain of small steps, where a method does its part and
 * names the next through after() or after_sound(). appear() leads over load() and stand() to the
 * music, change_places() swaps the two species in passes, and settle() leads over the new cry and
 * the congratulation to the jingle and rest(). calm_down() is the other ending, in which the
 * creature keeps its old species.
 */
#include "game/world/cutscenes/gen1_evolution_screen.h"

#include "game/core/sound/gen1_sfx.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/screens/text_data.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/palettes.h"
#include "game/import/text/text_filling.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

namespace {

constexpr int DELAY = 3; ///< frames in which the screen takes up what is new

const Palette& silhouette(const GameData& data) {
    return data.tilesets().world_palette(Gen1Layout::PAL_BLACK);
}

} // namespace

Gen1EvolutionScreen::Gen1EvolutionScreen(const Services& services, const GameData& data,
                                         std::vector<EvolutionPlan> plans)
    : EvolutionScreen(services, data, std::move(plans), {.count = 8, .frames = 18}) {}

std::string Gen1EvolutionScreen::text(std::string_view name, std::string_view creature) const {
    return filled(data().texts().special_text("evolution", name), {creature});
}

std::string Gen1EvolutionScreen::evolving_text() const {
    return text("is_evolving", plan().evolving_name);
}

void Gen1EvolutionScreen::appear() {
    play(Gen1Sfx::SFX_TINK);
    after(DELAY, &Gen1EvolutionScreen::load);
}

void Gen1EvolutionScreen::load() {
    const CreatureData& creatures = data().creatures();
    wear_colors_of(plan().old_species);
    // The wait adds up the loading of both pictures and one copy between them, with the old
    // colours already worn.
    after(creatures.gen1_pic_load_frames(plan().new_species) + Gen1Layout::PIC_BACK_COPY_FRAMES +
              creatures.gen1_pic_load_frames(plan().old_species),
          &Gen1EvolutionScreen::stand);
}

void Gen1EvolutionScreen::stand() {
    show_stage(false);
    cry(plan().old_species);
    after_sound(&Gen1EvolutionScreen::play_music);
}

void Gen1EvolutionScreen::wear_colors_of(int species) {
    color_screen(Gen2PicImage::on_page(colors_of(species), silhouette(data())));
}

void Gen1EvolutionScreen::darken() {
    color_screen(silhouette(data()));
}

void Gen1EvolutionScreen::change_places(int since) {
    // In pass 2 the stage changes at 0, 3, 6 and 9, and 12 begins the next pass. The end is tested
    // first because it is a multiple of DELAY too. A negative count does nothing.
    if (since == 2 * pass() * DELAY) {
        next_pass();
    } else if (since >= 0 && since % DELAY == 0) {
        change_stage();
    }
}

void Gen1EvolutionScreen::settle() {
    after(DELAY, &Gen1EvolutionScreen::cry_anew);
}

void Gen1EvolutionScreen::cry_anew() {
    stop_music();
    cry(plan().new_species);
    after_sound(&Gen1EvolutionScreen::congratulate);
}

void Gen1EvolutionScreen::congratulate() {
    // The silhouette's colours end here, after the new cry, and not yet in settle().
    wear_colors_of(plan().new_species);
    say(text("evolved", plan().evolving_name) +
        text("into", data().creatures().species(plan().new_species).name));
    after_sound(&Gen1EvolutionScreen::play_jingle);
}

void Gen1EvolutionScreen::play_jingle() {
    play(Gen1Sfx::SFX_GET_ITEM_2);
    after_sound(&Gen1EvolutionScreen::rest);
}

void Gen1EvolutionScreen::calm_down() {
    stop_music();
    wear_colors_of(plan().old_species);
    cry(plan().old_species);
    // The text does not wait for the cry to end.
    say_stopped();
}

std::string Gen1EvolutionScreen::stopped_text() const {
    return text("stopped_evolving", plan().evolving_name);
}

} // namespace tavrel
