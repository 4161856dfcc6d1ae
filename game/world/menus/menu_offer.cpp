#include "game/world/menus/menu_offer.h"

#include <algorithm>

#include "game/core/gen2_sfx.h"
#include "game/input/vell_button.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"

namespace tavrel {

MenuOffer::MenuOffer(MenuScreen& menu, const Gen2MenuBox& box, std::vector<std::string> rows,
                     bool wraps)
    : MenuPart(menu),
      box_(menu.game().services, menu.data()),
      list_{box, std::move(rows)},
      wraps_(wraps) {
    drawn_ = box_.redrawn.connect([&menu] { menu.redraw(); });
}

void MenuOffer::offer() {
    silent_ = true;
    menu().redraw();
}

void MenuOffer::ask(const std::string& text, bool instant, int row) {
    list_.cursor = std::clamp(row, 0, static_cast<int>(list_.items.size()) - 1);
    box_.instant = instant;
    box_.visible = true;
    box_.show_text(text, false);
    menu().redraw();
}

bool MenuOffer::press(Button button) {
    const bool answers = button == Button::A || button == Button::B;
    if (box_.has_text_left()) {
        if (answers) {
            box_.advance();
        }
    } else if (answers) {
        if (clicks()) {
            menu().play(Gen2Sfx::SFX_READ_TEXT_2);
        }
        button == Button::A ? chosen(list_.cursor) : refused();
    } else {
        const int count = static_cast<int>(list_.items.size());
        const int next = list_.cursor + list_step(button);
        list_.cursor = wraps_ ? (next + count) % count : std::clamp(next, 0, count - 1);
    }
    return true;
}

std::vector<Layer> MenuOffer::layers(const MenuOver& over) const {
    MenuOver shown = over;
    const bool speaks = !box_.text_lines().empty();
    if (!over.speech && (speaks || silent_)) {
        shown.speech = speaks ? &box_ : nullptr;
        if (!box_.has_text_left() && !over.choice) {
            shown.choice = list_;
        }
    }
    std::vector<Layer> layers;
    add_over(layers, menu(), shown);
    return layers;
}

} // namespace tavrel
