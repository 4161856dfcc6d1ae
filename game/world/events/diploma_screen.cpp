/*
 * Opens a screen with one finished picture: a diploma, a high score or a creature's photo. The
 * open functions gather the data, draw the picture and hand it to the private constructor, so the
 * screen itself only shows it and waits to be closed. When printing, the picture also carries a
 * printer status and the printer music plays. The first generation's forms all go through
 * open_form(); the second has its own page and photo.
 */
#include "game/world/events/diploma_screen.h"

#include "game/core/services.h"
#include "game/core/sound/sound_port.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/link_data.h"
#include "game/data/world/sound_data.h"
#include "game/growth/battle_mon.h"
#include "game/growth/stats.h"
#include "game/growth/stored_mon.h"
#include "game/options/options.h"
#include "game/render/page/films/diploma_page.h"
#include "game/render/page/films/gen1_forms.h"
#include "game/rom/rom_registry.h"
#include "game/world/rules/creatures/caught_data.h"

namespace tavrel {

// The first generation names a sound by bank and number, the others a piece of music by one
// number, so the two cannot share a constant.
void play_printer_music(const Services& services, const GameData& data) {
    constexpr int GEN1_BANK = 32, GEN1_MUSIC = 163;
    services.sound.play(data.generation() == RomRegistry::GEN1
                            ? data.sounds().gen1_sound(GEN1_BANK, GEN1_MUSIC)
                            : data.sounds().music(PRINTER_MUSIC));
}

namespace {

// Without printing the status is empty on purpose. While printing, open_form() takes an empty text
// as a reason to open nothing.
Gen1Forms::Status gen1_status(const GameData& data, bool printing) {
    return printing ? Gen1Forms::Status{data.link().printer_status_string(NO_PRINTER),
                                        data.link().printer_status_string("press_b")}
                    : Gen1Forms::Status();
}

// The creature is taken by value because calc_stats() works on it, and the caller's record has to
// stay as it was.
Gen1Forms::Portrait portrait_of(const GameData& data, Gen2SaveMon mon) {
    calc_stats(mon, data);
    // If there are still no stats, default values are used instead of reading an empty optional.
    const StatValues stats = mon.stats.value_or(StatValues());
    return {.species = mon.species,
            .species_name = data.creatures().species(mon.species).name,
            .nickname = display_name(mon, data),
            .level = mon.level,
            .max_hp = stats[Stat::HP],
            .stats = {stats[Stat::ATTACK], stats[Stat::DEFENSE], stats[Stat::SPEED],
                      stats[Stat::SP_ATTACK]},
            .moves = mon.moves,
            .ot_name = mon.original_trainer,
            .ot_id = mon.ot_id};
}

} // namespace

// Calls draw before it returns, so the callers' lambdas may capture their arguments by reference.
// The finished picture is shared with the screen, which therefore does not need forms any more.
template <typename Draw>
std::unique_ptr<DiplomaScreen> DiplomaScreen::open_form(const Services& services,
                                                        const GameData& data, bool printing,
                                                        Draw draw) {
    const auto forms = Gen1Forms::from_data(data);
    const Gen1Forms::Status status = gen1_status(data, printing);
    // Checked before the music starts, so that a form which cannot open leaves the sound as it
    // was.
    if (!forms || (printing && status.text.empty())) {
        return nullptr;
    }
    if (printing) {
        play_printer_music(services, data);
    }
    return std::unique_ptr<DiplomaScreen>(
        new DiplomaScreen(services, share(draw(*forms, status)), printing));
}

std::unique_ptr<DiplomaScreen> DiplomaScreen::open_high_score(const Services& services,
                                                              const GameData& data,
                                                              std::string_view player, int digits,
                                                              bool printing) {
    return open_form(services, data, printing, [&](const Gen1Forms& forms, const auto& status) {
        return forms.high_score(player, digits, status);
    });
}

std::unique_ptr<DiplomaScreen> DiplomaScreen::open(const Services& services, const GameData& data,
                                                   std::string_view player, bool printing) {
    if (data.generation() == RomRegistry::GEN1) {
        return open_form(services, data, printing, [&](const Gen1Forms& forms, const auto& status) {
            return forms.diploma(player, status);
        });
    }
    const auto page = Gen2DiplomaPage::from_data(data, services.options.textbox_frame);
    // As in open_form(), a missing page ends this before any music is heard.
    if (!page) {
        return nullptr;
    }
    // Without printing the certificate gets an empty status.
    const std::string status = printing ? data.link().printer_status_string(NO_PRINTER) : "";
    if (printing) {
        play_printer_music(services, data);
    }
    return std::unique_ptr<DiplomaScreen>(
        new DiplomaScreen(services, share(page->certificate(player, status)), printing));
}

std::unique_ptr<DiplomaScreen> DiplomaScreen::open_photo(const Services& services,
                                                         const GameData& data,
                                                         const Gen2SaveMon& mon) {
    if (data.generation() == RomRegistry::GEN1) {
        // A photo exists only as a print, so printing is always true here and A will not close the
        // screen.
        return open_form(services, data, true, [&](const Gen1Forms& forms, const auto& status) {
            return forms.portrait(portrait_of(data, mon), status);
        });
    }
    constexpr int MALE = 239, FEMALE = 245;
    const std::string status = data.link().printer_status_string(NO_PRINTER);
    // Without the status text no photo opens. The test stands ahead of the drawing and the music.
    if (status.empty()) {
        return nullptr;
    }
    // Gender comes from the species and the DVs. A creature that is neither male nor female gets
    // code 0 in the photo.
    const Gender gender = BattleMon::gender_for(data, mon.species, mon.dvs);
    PartyPhoto photo{.dex_number = mon.species,
                     .level = mon.level,
                     .max_hp = max_hp(mon, data),
                     .gender_code = gender == Gender::MALE     ? MALE
                                    : gender == Gender::FEMALE ? FEMALE
                                                               : 0,
                     .nickname = display_name(mon, data)};
    // Forms count from 1 and their pictures from 0, so form 3 takes picture 2. A result of 0 means
    // that the species picture is used, and only that one is mirrored.
    const int letter = glyvane_form(mon.species, mon.dvs);
    photo.picture = letter > 0 ? data.pictures().glyvane_pic(letter - 1)
                               : data.pictures().species_pic(mon.species);
    photo.mirrored = letter == 0;
    photo.colors = data.creatures().palette(mon.species, Gen2Stats::is_shiny(mon.dvs));
    // Started only after the last test that could return null.
    play_printer_music(services, data);
    return std::unique_ptr<DiplomaScreen>(new DiplomaScreen(
        services, share(party_photo(data, photo, services.options.textbox_frame, status)), true));
}

DiplomaScreen::DiplomaScreen(const Services& services, SharedPicture picture, bool printing)
    : HandheldScreen(services.options), picture_(std::move(picture)), printing_(printing) {}

// A closes a diploma that is just looked at, but while printing B is the only way out. Every
// button counts as taken, so none reaches what lies behind the screen.
bool DiplomaScreen::handle_button(Button button) {
    if (button == Button::B || (button == Button::A && !printing_)) {
        closed();
    }
    return true;
}

} // namespace tavrel
