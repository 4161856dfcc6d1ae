/*
 * Keeps the cursor and scroll of a list whose entries a subclass supplies, and turns them into
 * layers. Presses arrive in act, which hands the cursor to choose or leave, or moves it through
 * go_to; layers then asks row for the visible stretch. Index count() stands for CANCEL, so the
 * cursor has one more place than there are entries.
 */
#include "game/world/menus/gen1/list_menu.h"

#include <algorithm>

#include "game/core/sound/gen2_sfx.h"
#include "game/input/vell_button.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"

namespace tavrel {

Gen1ListMenu::Gen1ListMenu(MenuScreen& menu)
    : SpeakingPart(menu), page_(Gen2MartPage::from_data(menu.data(), menu.frame_style())) {}

void Gen1ListMenu::go_to(int index) {
    constexpr int ROWS = Gen2MartPage::GEN1_CURSOR_ROWS;
    cursor_ = std::clamp(index, 0, count());
    // Scrolls just far enough to keep the cursor in view: with three cursor rows, moving from 2 to
    // 3 at scroll 0 gives scroll 1. The next clamp brings back a remembered scroll that lies too
    // far down for a list grown shorter.
    scroll_ = std::clamp(scroll_, cursor_ - ROWS + 1, cursor_);
    scroll_ = std::clamp(scroll_, 0, std::max(count() + 1 - ROWS, 0));
    menu().redraw();
}

void Gen1ListMenu::return_to(ListPosition position) {
    scroll_ = position.first_row;
    go_to(position.cursor);
}

bool Gen1ListMenu::act(Button button) {
    if (button == Button::A || button == Button::B) {
        if (clicks()) {
            menu().play(Gen2Sfx::SFX_READ_TEXT_2);
        }
        // While a row is held, choose also receives count(), which is no valid index for row.
        button == Button::A && (cursor_ < count() || held() >= 0) ? choose(cursor_) : leave();
    } else if (button == Button::SELECT) {
        select();
    } else if (const int step = VellButton::vector(button).y; step != 0) {
        const ListPosition before{cursor_, scroll_};
        go_to(cursor_ + step);
        Gen2ScrollingMenu::after_press(menu().game().services.input, menu().data(), before,
                                       {cursor_, scroll_});
    }
    return true;
}

std::vector<Layer> Gen1ListMenu::layers(const MenuOver& over) const {
    std::vector<Layer> layers;
    if (!page_) {
        return layers;
    }
    const bool asked = over.speech && !over.dial;
    Gen2MartPage::Gen1List list;
    list.cursor = asked ? -1 : cursor_ - scroll_;
    list.held = held() < 0 ? -1 : held() - scroll_;
    const int end =
        is_filled() ? std::min(scroll_ + Gen2MartPage::GEN1_LIST_HEIGHT, count() + 1) : scroll_;
    for (int index = scroll_; index < end; ++index) {
        list.rows.push_back(index < count() ? row(index) : ListRow{.cancel = true});
    }
    if (over.dial) {
        list.quantity = Gen2MartPage::Quantity{over.dial->quantity};
    }
    for (const PagePanel& panel : page_->gen1_pack(list)) {
        layers.push_back(panel.layer());
    }
    MenuOver menus = over;
    menus.dial.reset(); // the list has it
    if (!over.speech) {
        menus.speech = words();
    }
    add_over(layers, menu(), menus);
    return layers;
}

} // namespace tavrel
