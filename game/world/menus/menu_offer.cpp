/*
 * Puts a text and a list of rows over the map, leaving what a choice means to derived classes.
 * Words go out through say(), act() moves the cursor or passes A and B on as chosen() and
 * refused(), and layers() adds the list once nothing is being spoken. The cursor lives in list_,
 * so it survives whatever opens over the offer.
 */
#include "game/world/menus/menu_offer.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/text/lettering.h"
#include "game/render/host/screen_host.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"

namespace tavrel {
namespace {

/// A long name in a row widens the box to the right.
Gen2MenuBox wide_enough(Gen2MenuBox box, const std::vector<std::string>& rows,
                        const Lettering& lettering) {
    for (const std::string& row : rows) {
        const int cells = lettering.cells_of(row);
        // The old right edge is the lower bound, so short rows do not narrow the box, and the last
        // column of the screen is the upper one.
        box.right =
            std::clamp(box.item_position(0).x + cells, box.right, ScreenHost::WIDTH / TILE - 1);
    }
    return box;
}

} // namespace

// The rows are measured before they are moved: the braces initialize from left to right.
MenuOffer::MenuOffer(MenuScreen& menu, const Gen2MenuBox& box, std::vector<std::string> rows,
                     bool wraps)
    : SpeakingPart(menu),
      list_{wide_enough(box, rows, Lettering::of(menu.data())), std::move(rows)},
      wraps_(wraps) {}

void MenuOffer::offer() {
    silent_ = true;
    menu().redraw();
}

void MenuOffer::ask(const std::string& text, bool instant, int row) {
    list_.cursor = std::clamp(row, 0, static_cast<int>(list_.items.size()) - 1);
    say(text, instant ? LetterSpeed::INSTANT : LetterSpeed::OPTION);
}

void MenuOffer::leave_standing(const std::string& text) {
    bare_ = true;
    say(text, LetterSpeed::INSTANT);
}

int MenuOffer::step(Button button) const {
    return list_step(button);
}

bool MenuOffer::act(Button button) {
    if (button == Button::A || button == Button::B) {
        if (clicks()) {
            menu().play(Gen2Sfx::SFX_READ_TEXT_2);
        }
        button == Button::A ? chosen(list_.cursor) : refused();
    } else {
        const int count = static_cast<int>(list_.items.size());
        const int next = list_.cursor + step(button);
        // With four rows, one step back from row 0 gives (-1 + 4) % 4 = 3 when the list wraps, and
        // 0 when it does not.
        list_.cursor = wraps_ ? (next + count) % count : std::clamp(next, 0, count - 1);
    }
    return true;
}

std::vector<Layer> MenuOffer::layers(const MenuOver& over) const {
    MenuOver shown = over;
    // Speech from above replaces both the words and the list of this part.
    if (!over.speech && (words() || silent_)) {
        shown.speech = words();
        if (!is_speaking() && !over.choice && !bare_) {
            shown.choice = list_;
        }
    }
    std::vector<Layer> layers;
    add_over(layers, menu(), shown);
    return layers;
}

} // namespace tavrel
