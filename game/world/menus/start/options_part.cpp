/*
 * Puts the option rows on the screen: up and down move the cursor, left and right change the
 * setting under it. A change is written straight into the game's options, then saved, and the
 * START menu takes the frame anew. Leaving the page keeps what was changed.
 */
#include "game/world/menus/start/options_part.h"

#include "game/core/sound/gen2_sfx.h"
#include "game/input/vell_button.h"
#include "game/options/options_store.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/start/start_menu.h"
#include "game/world/overworld/overworld.h"

namespace tavrel {

OptionsPart::OptionsPart(MenuScreen& menu, StartMenu& start)
    : MenuPart(menu),
      start_(start),
      rows_(menu.game().services.options, Gen2WorldOptionsMenu::layout_for(menu.data())) {}

bool OptionsPart::press(Button button) {
    const Point step = VellButton::vector(button);
    if (step.y != 0) {
        rows_.move(step.y);
    } else if (step.x != 0) {
        // A step that changes nothing, as on CANCEL, does not save.
        if (rows_.adjust(step.x)) {
            menu().game().services.settings.save();
            start_.take_frame();
        }
    } else if (button == Button::B || button == Button::START ||
               (button == Button::A && rows_.on_cancel())) {
        close();
    }
    return button != Button::SELECT;
}

/// Each edition leaves it with a sound of its own, or none.
void OptionsPart::close() {
    MenuScreen& screen = menu();
    // The screen is captured by itself, so the fade does not go through a part that has just been
    // closed.
    const auto back = [&screen, this] {
        screen.close(*this);
        screen.fade_from_page();
    };
    // The layout alone does not decide, since all cartridges after the first generation share it.
    // Here closing waits for the sound.
    if (rows_.layout() == Gen2WorldOptionsMenu::Layout::QUENLOE && screen.world().quenloe) {
        screen.play(Gen2Sfx::SFX_TRANSACTION, true);
        screen.hold_for_sound(back);
        return;
    }
    if (rows_.layout() == Gen2WorldOptionsMenu::Layout::GEN1) {
        screen.play(Gen2Sfx::SFX_READ_TEXT_2);
    }
    back();
}

std::vector<Layer> OptionsPart::layers(const MenuOver& /*over*/) const {
    return {rows_.layer(start_.page())};
}

} // namespace tavrel
