/*
 * Shows a picture while its own music plays; B brings back the map's music, closes the part and
 * then calls the callback, while other buttons are swallowed.
 */
#include "game/world/menus/box_print.h"

#include "game/world/menus/menu_screen.h"
#include "game/world/overworld/map_identity.h"

namespace tavrel {

BoxPrint::BoxPrint(MenuScreen& menu, Picture picture, const Sound& music,
                   std::function<void()> closed)
    : MenuPart(menu), picture_(share(std::move(picture))), closed_(std::move(closed)) {
    menu.game().services.sound.play(music);
}

bool BoxPrint::press(Button button) {
    if (button == Button::B) {
        MenuScreen& screen = menu();
        // Taken out of the member first, so that the call after close() needs nothing of this
        // part.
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
