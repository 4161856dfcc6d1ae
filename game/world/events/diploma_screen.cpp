#include "game/world/events/diploma_screen.h"

#include "game/core/services.h"
#include "game/core/sound_port.h"
#include "game/data/game_data.h"
#include "game/data/screens/link_data.h"
#include "game/data/world/sound_data.h"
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

DiplomaScreen::DiplomaScreen(const Services& services, SharedPicture picture, bool printing)
    : HandheldScreen(services.options), picture_(std::move(picture)), printing_(printing) {}

bool DiplomaScreen::handle_button(Button button) {
    if (button == Button::B || (button == Button::A && !printing_)) {
        closed();
    }
    return true;
}

} // namespace tavrel
