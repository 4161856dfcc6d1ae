/*
 * Lists the field moves that items lend and leaves the menu with the chosen one. The offers are
 * read once, when the part is built, and both the cursor and the drawn labels follow their order.
 * The cursor is the caller's own variable, so the row outlives this part.
 */
#include "game/world/menus/party/field_move_menu.h"

#include <algorithm>

#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/input/vell_button.h"
#include "game/world/menus/menu_screen.h"

namespace tavrel {

// Without offers the upper bound would be -1, so it is raised to 0 and the cursor rests there;
// press then reacts to B alone.
FieldMoveMenu::FieldMoveMenu(MenuScreen& menu, const StartMenu& start, int& row)
    : MenuPart(menu), start_(start), offers_(item_field_move_offers(menu.world())), cursor_(row) {
    // A member may have learned some since the last visit.
    cursor_ = std::clamp(cursor_, 0, std::max(static_cast<int>(offers_.size()) - 1, 0));
}

bool FieldMoveMenu::press(Button button) {
    const int count = static_cast<int>(offers_.size());
    if (button == Button::B) {
        menu().close(*this);
    } else if (count > 0 && button == Button::A) {
        const FieldMoveOffer& chosen = offers_[static_cast<std::size_t>(cursor_)];
        menu().leave({MenuExit::FIELD_MOVE, chosen.move});
    } else if (count > 0) {
        // Adding count keeps the sum from going negative: with 3 offers, a step of -1 from row 0
        // gives (0 - 1 + 3) % 3 = 2, the last row.
        cursor_ = (cursor_ + VellButton::vector(button).y + count) % count;
    }
    return button != Button::START && button != Button::SELECT;
}

std::vector<Layer> FieldMoveMenu::layers(const MenuOver& /*over*/) const {
    constexpr int LEFT = 6, RIGHT = 19, BOTTOM = 17;
    const int count = static_cast<int>(offers_.size());
    Gen2StartMenuPage::List list;
    list.cursor = cursor_;
    // Two rows for an offer and two for the frame, counted up from the bottom: 3 offers give a top
    // of 18 - 8 = 10, thus rows 10 to 17.
    list.box = Gen2MenuBox::from_coords(LEFT, BOTTOM + 1 - 2 * (count + 1), RIGHT, BOTTOM,
                                        Gen2MenuBox::STATICMENU_CURSOR);
    for (const FieldMoveOffer& offer : offers_) {
        list.labels.push_back(menu().data().moves().move(offer.move).name);
    }
    return start_.page().list(list);
}

} // namespace tavrel
