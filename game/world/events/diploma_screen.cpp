#include "game/world/events/diploma_screen.h"

#include "game/core/services.h"
#include "game/core/sound_port.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/link_data.h"
#include "game/data/world/sound_data.h"
#include "game/growth/battle_mon.h"
#include "game/growth/stats.h"
#include "game/growth/stored_mon.h"
#include "game/options/options.h"
#include "game/render/page/diploma_page.h"

namespace tavrel {

std::unique_ptr<DiplomaScreen> DiplomaScreen::open(const Services& services, const GameData& data,
                                                   std::string_view player, bool printing) {
    const auto page = Gen2DiplomaPage::from_data(data, services.options.textbox_frame);
    if (!page) {
        return nullptr;
    }
    const std::string status = printing ? data.link().printer_status_string(NO_PRINTER) : "";
    if (printing) {
        services.sound.play(data.sounds().music(PRINTER_MUSIC));
    }
    return std::unique_ptr<DiplomaScreen>(
        new DiplomaScreen(services, share(page->certificate(player, status)), printing));
}

std::unique_ptr<DiplomaScreen> DiplomaScreen::open_photo(const Services& services,
                                                         const GameData& data,
                                                         const Gen2SaveMon& mon) {
    constexpr int MALE = 239, FEMALE = 245;
    const std::string status = data.link().printer_status_string(NO_PRINTER);
    if (status.empty()) {
        return nullptr;
    }
    const Gender gender = BattleMon::gender_for(data, mon.species, mon.dvs);
    PartyPhoto photo{.dex_number = mon.species,
                     .level = mon.level,
                     .max_hp = max_hp(mon, data),
                     .gender_code = gender == Gender::MALE     ? MALE
                                    : gender == Gender::FEMALE ? FEMALE
                                                               : 0,
                     .nickname = display_name(mon, data)};
    photo.picture = data.pictures().species_pic(mon.species);
    photo.colors = data.creatures().palette(mon.species, Gen2Stats::is_shiny(mon.dvs));
    services.sound.play(data.sounds().music(PRINTER_MUSIC));
    return std::unique_ptr<DiplomaScreen>(new DiplomaScreen(
        services, share(party_photo(data, photo, services.options.textbox_frame, status)), true));
}

DiplomaScreen::DiplomaScreen(const Services& services, SharedPicture picture, bool printing)
    : HandheldScreen(services.options), picture_(std::move(picture)), printing_(printing) {}

bool DiplomaScreen::handle_button(Button button) {
    if (button == Button::B || (button == Button::A && !printing_)) {
        closed();
    }
    return true;
}

} // namespace tavrel
