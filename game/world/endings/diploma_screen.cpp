/*
 * Makes finished sheets (diploma, party photo, high score) and shows one until a button closes it.
 * The diploma and the photo are drawn through a table of functions chosen by generation, while the
 * high score goes straight to the first generation's forms. All of them end in show_sheet, which
 * turns a missing sheet into a null screen and starts the printer's music if the sheet is to be
 * printed. The screen itself keeps only the picture and whether it is being printed.
 */
#include "game/world/endings/diploma_screen.h"

#include "game/core/services.h"
#include "game/core/sound/sound_port.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/link_data.h"
#include "game/data/world/sound_data.h"
#include "game/growth/battle_mon.h"
#include "game/growth/stats.h"
#include "game/growth/stored_mon.h"
#include "game/import/text/gen2_text.h"
#include "game/options/options.h"
#include "game/render/page/films/diploma_page.h"
#include "game/render/page/films/gen1_forms.h"
#include "game/rom/rom_registry.h"
#include "game/save/game_time.h"
#include "game/world/rules/creatures/caught_data.h"

namespace tavrel {

namespace {

// Empty when the sheet is only looked at. When printing, an empty text means that the cartridge
// lacks the printer's word, and filled_in and the second generation's photo then give no sheet.
Gen1Forms::Status status_of(const GameData& data, bool printing) {
    return printing ? Gen1Forms::Status{data.link().printer_status_string(NO_PRINTER),
                                        data.link().printer_status_string("press_b")}
                    : Gen1Forms::Status();
}

// Fills the first generation's form from a creature in the second generation's save format. The
// form takes four stats besides HP, so special attack stands for the special and special defense
// is left out.
Gen1Forms::Portrait portrait_of(const GameData& data, const Gen2SaveMon& mon) {
    const StatValues stats = stats_in_battle(mon, data);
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

PartyPhoto photo_of(const GameData& data, const Gen2SaveMon& mon) {
    using Gen2Text::MALE_CODE, Gen2Text::FEMALE_CODE;
    // Gender, letter and shininess aren't read from fields of their own but worked out from the
    // DVs, the first two together with the species.
    const Gender gender = BattleMon::gender_for(data, mon.species, mon.dvs);
    const int letter = glyvane_form(mon.species, mon.dvs);
    // A creature that is neither male nor female gets gender code 0. Only form 0 is mirrored; with
    // any other value from glyvane_form the picture keeps its direction.
    return {.dex_number = mon.species,
            .level = mon.level,
            .max_hp = max_hp(mon, data),
            .gender_code = gender == Gender::MALE     ? MALE_CODE
                           : gender == Gender::FEMALE ? FEMALE_CODE
                                                      : 0,
            .nickname = display_name(mon, data),
            .picture = data.pictures().creature_pic(mon.species, letter),
            .mirrored = letter == 0,
            .colors = data.creatures().palette(mon.species, Gen2Stats::is_shiny(mon.dvs))};
}

/// A form of the first generation, or null.
template <typename Draw>
SharedPicture filled_in(const GameData& data, bool printing, const Draw& draw) {
    // Draw runs only after both checks, so it can rely on the forms being there and, when
    // printing, on a status text. A sheet that is only looked at passes with an empty status.
    const auto forms = Gen1Forms::from_data(data);
    const Gen1Forms::Status status = status_of(data, printing);
    return !forms || (printing && status.text.empty()) ? nullptr : share(draw(*forms, status));
}

/// How a generation prints. Pictures are null where the cartridge lacks their pieces.
struct Printer {
    // The one place where the generation is asked; the callers then use the music and the two
    // functions without caring which it is.
    static const Printer& of(const GameData& data);

    int music, music_bank;
    // Both generations share these signatures, so the first one's functions take a frame style too
    // and ignore it.
    SharedPicture (*diploma)(const GameData& data, int frame_style, std::string_view player,
                             bool printing);
    SharedPicture (*photo)(const GameData& data, int frame_style, const Gen2SaveMon& mon);
};

// The lambdas capture nothing, which lets them become plain function pointers in a constant table.
// A capture would break that.
constexpr Printer FIRST_GENERATION = {
    .music = 163,
    .music_bank = 32,
    .diploma =
        [](const GameData& data, int /*frame_style*/, std::string_view player, bool printing) {
            return filled_in(data, printing, [&](const Gen1Forms& forms, const auto& status) {
                return forms.diploma(player, status);
            });
        },
    .photo =
        [](const GameData& data, int /*frame_style*/, const Gen2SaveMon& mon) {
            // A photo is always printed, hence the fixed true: without the printer's word there is
            // no portrait.
            return filled_in(data, true, [&](const Gen1Forms& forms, const auto& status) {
                return forms.portrait(portrait_of(data, mon), status);
            });
        },
};

constexpr Printer SECOND_GENERATION = {
    .music = PRINTER_MUSIC,
    .music_bank = 0,
    .diploma =
        [](const GameData& data, int frame_style, std::string_view player, bool printing) {
            const auto page = Gen2DiplomaPage::from_data(data, frame_style);
            return page ? share(page->certificate(player, status_of(data, printing).text))
                        : nullptr;
        },
    .photo =
        [](const GameData& data, int frame_style, const Gen2SaveMon& mon) {
            // The word is fetched first, so that without it neither the stats nor the picture of
            // the creature are looked up.
            const std::string status = status_of(data, true).text;
            return status.empty()
                       ? nullptr
                       : share(party_photo(data, photo_of(data, mon), frame_style, status));
        },
};

const Printer& Printer::of(const GameData& data) {
    // Whatever isn't the first generation prints like the second.
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace

void play_printer_music(const Services& services, const GameData& data) {
    const Printer& printer = Printer::of(data);
    services.sound.play(data.sounds().own_music(printer.music, printer.music_bank));
}

std::unique_ptr<DiplomaScreen> DiplomaScreen::show_sheet(const Services& services,
                                                         const GameData& data, SharedPicture sheet,
                                                         bool printing) {
    // This comes before the music, so a sheet that can't be made leaves the sound as it was.
    if (!sheet) {
        return nullptr;
    }
    if (printing) {
        play_printer_music(services, data);
    }
    return std::unique_ptr<DiplomaScreen>(new DiplomaScreen(services, std::move(sheet), printing));
}

std::unique_ptr<DiplomaScreen> DiplomaScreen::open(const Services& services, const GameData& data,
                                                   std::string_view player, bool printing) {
    const int frame = services.options.textbox_frame;
    return show_sheet(services, data, Printer::of(data).diploma(data, frame, player, printing),
                      printing);
}

std::unique_ptr<DiplomaScreen> DiplomaScreen::open_photo(const Services& services,
                                                         const GameData& data,
                                                         const Gen2SaveMon& mon) {
    const int frame = services.options.textbox_frame;
    // The fixed true starts the music and also keeps A from closing the screen.
    return show_sheet(services, data, Printer::of(data).photo(data, frame, mon), true);
}

std::unique_ptr<DiplomaScreen> DiplomaScreen::open_high_score(const Services& services,
                                                              const GameData& data,
                                                              std::string_view player, int digits,
                                                              bool printing) {
    // Doesn't go through the table, since only Gen1Forms has such a sheet. Where from_data gives
    // no forms, filled_in returns null and no screen opens.
    const auto score = [&](const Gen1Forms& forms, const auto& status) {
        return forms.high_score(player, digits, status);
    };
    return show_sheet(services, data, filled_in(data, printing, score), printing);
}

DiplomaScreen::DiplomaScreen(const Services& services, SharedPicture picture, bool printing)
    : HandheldScreen(services.options), picture_(std::move(picture)), printing_(printing) {}

void DiplomaScreen::turn_page(const Services& services, const GameData& data,
                              const VellGameTime& played) {
    // Replaces the picture of the screen that is already open, so its closed signal and its
    // buttons stay as they were. Without a page the first one remains.
    if (const auto page = Gen2DiplomaPage::from_data(data, services.options.textbox_frame)) {
        picture_ = share(page->time_played(played.hours, played.minutes));
    }
}

bool DiplomaScreen::handle_button(Button button) {
    // B closes every sheet, but A only one that isn't being printed. Either way the press counts
    // as handled, so nothing beneath the screen gets it.
    if (button == Button::B || (button == Button::A && !printing_)) {
        closed();
    }
    return true;
}

} // namespace tavrel
