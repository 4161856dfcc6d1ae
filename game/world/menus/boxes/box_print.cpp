/*
 * Shows one fixed picture while the printer's music plays; B brings back the music of the map and
 * closes the part, and other buttons are swallowed.
 */
#include "game/world/menus/boxes/box_print.h"

#include "game/world/endings/diploma_screen.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/overworld/maps/map_identity.h"

namespace tavrel {

BoxPrint::BoxPrint(MenuScreen& menu, Picture picture, std::function<void()> closed)
    : MenuPart(menu), picture_(share(std::move(picture))), closed_(std::move(closed)) {
    play_printer_music(menu.game().services, menu.data());
}

bool BoxPrint::press(Button button) {
    if (button == Button::B) {
        MenuScreen& screen = menu();
        // Taken out before close, so that the handler can still run once this part is gone.
        const auto closed = std::move(closed_);
        screen.game().services.sound.play(map_music(screen.world()));
        screen.close(*this);
        if (closed) {
            closed();
        }
    }
    return true;
}

} // namespace tavrel
