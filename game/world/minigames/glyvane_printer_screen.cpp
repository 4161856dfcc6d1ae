/*
 * Lets the player leaf through the letter forms and start a print that doesn't end by itself:
 * advance_frame() does nothing, and only B stops it. handle_button() changes look_, show() draws
 * from it, and the two signals tell the owner when printing or the whole screen is given up.
 */
#include "game/world/minigames/glyvane_printer_screen.h"

#include <utility>

#include "game/core/services.h"
#include "game/core/sound/sound_port.h"
#include "game/data/game_data.h"
#include "game/data/screens/link_data.h"
#include "game/data/world/sound_data.h"
#include "game/world/endings/diploma_screen.h"

namespace tavrel {

GlyvanePrinterScreen::GlyvanePrinterScreen(const Services& services, const GameData& data,
                                           std::shared_ptr<const Gen2GlyvanePrinterPage> page)
    : HandheldScreen(services.options),
      services_(services),
      data_(data),
      page_(std::move(page)),
      status_(data.link().printer_status_string(NO_PRINTER)) {}

bool GlyvanePrinterScreen::handle_button(Button button) {
    constexpr int SLOTS = Gen2GlyvanePrinterPage::SLOTS;
    // While printing, the other buttons are taken but ignored, so the slot on the stamp can't
    // change.
    if (look_.printing) {
        if (button == Button::B) {
            // Cleared first, so that listeners of gave_up already find printing() false.
            look_.printing = false;
            gave_up();
        }
        return true;
    }
    switch (button) {
        case Button::LEFT:
            // Adding SLOTS keeps the remainder from going negative: slot 0 leads to SLOTS - 1.
            look_.slot = (look_.slot + SLOTS - 1) % SLOTS;
            break;
        case Button::RIGHT:
            look_.slot = (look_.slot + 1) % SLOTS;
            break;
        case Button::A:
            look_.printing = true;
            services_.sound.play(data_.sounds().music(PRINTER_MUSIC));
            break;
        case Button::B:
            closed();
            break;
        default:
            break;
    }
    return true;
}

void GlyvanePrinterScreen::show(ScreenHost& host) {
    host.display({picture_.of(look_, [this] {
        return look_.printing ? page_->stamp(look_.slot, status_) : page_->menu(look_.slot);
    })});
}

} // namespace tavrel
