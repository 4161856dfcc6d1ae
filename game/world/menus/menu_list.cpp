/*
 * Shows rows of text with a cursor and reports the row chosen, or -1 when B is pressed. A window
 * above 0 makes the list scroll and stop at its ends; a window of 0 shows all rows and lets the
 * cursor wrap. The cursor counts from the first of all rows and the scroll is the first row seen,
 * so their difference is the place within the window.
 */
#include "game/world/menus/menu_list.h"

#include <algorithm>

#include "game/core/sound/gen2_sfx.h"
#include "game/input/vell_button.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"

namespace tavrel {

MenuList::MenuList(MenuScreen& menu, const Gen2MenuBox& box, std::vector<std::string> rows,
                   int window, Chosen chosen)
    : MenuPart(menu),
      box_(box),
      rows_(std::move(rows)),
      window_(window),
      chosen_(std::move(chosen)),
      page_(Gen2MenuPage::from_data(menu.data(), menu.frame_style())) {}

void MenuList::set_rows(std::vector<std::string> rows) {
    rows_ = std::move(rows);
    // Keeps the cursor near its old place when the number of rows has changed. It is handed over
    // as a place within the window and comes back counted from the first row.
    const auto [scroll, cursor] = Gen2MenuBox::reopened_at(scroll_, cursor_ - scroll_, count(),
                                                           window_ > 0 ? window_ : count());
    scroll_ = scroll;
    cursor_ = cursor;
    menu().redraw();
}

bool MenuList::press(Button button) {
    if (button == Button::A || button == Button::B) {
        menu().play(Gen2Sfx::SFX_READ_TEXT_2);
        const Chosen chosen = chosen_; // it may close this list
        chosen(button == Button::A ? cursor_ : -1);
        return true;
    }
    const int next = cursor_ + list_step(button);
    if (window_ > 0) {
        const ListPosition before{cursor_, scroll_};
        cursor_ = std::clamp(next, 0, count() - 1);
        // Scrolls just far enough to keep the cursor in sight: with a window of 4 and a scroll of
        // 0, moving from row 3 to row 4 makes the scroll 1.
        scroll_ = std::clamp(scroll_, cursor_ - window_ + 1, cursor_);
        Gen2ScrollingMenu::after_press(menu().game().services.input, menu().data(), before,
                                       {cursor_, scroll_});
    } else {
        // Adding the count keeps the remainder from going negative: in a list of 5, a step of -1
        // from row 0 gives 4. There must be at least one row.
        cursor_ = (next + count()) % count();
    }
    return true;
}

std::vector<Layer> MenuList::layers(const MenuOver& over) const {
    const MenuPart* below = menu().below(*this);
    std::vector<Layer> layers = below ? below->layers({}) : std::vector<Layer>{};
    if (page_) {
        // A window may be larger than what is left to show, so 3 rows in a window of 4 give 3 and
        // the range stays within the rows.
        const int seen = window_ > 0 ? std::min(window_, count() - scroll_) : count();
        const auto first = rows_.begin() + scroll_;
        Gen2MenuBox box = box_;
        if (window_ > 0) {
            box.show_scroll(scroll_, count() - 1, window_);
        }
        // The cursor is drawn hollow only in a scrolling list, while speech or a choice stands
        // over it.
        layers.push_back(page_->layer(box,
                                      {.items = {first, first + seen},
                                       .cursor = cursor_ - scroll_,
                                       .hollow = window_ > 0 && (over.speech || over.choice)},
                                      menu().palette()));
    }
    add_over(layers, menu(), over);
    return layers;
}

} // namespace tavrel
