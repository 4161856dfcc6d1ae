#pragma once

#include "game/core/record.h"
#include "game/data/records/menu_box.h"
#include "game/input/button.h"

namespace tavrel {

/// The state of a menu: its options, the cursor and how it moves. Screens draw it in its box().
class Gen2WorldMenu {
public:
    static constexpr const char* YES_NO_KEYS[] = {"yes", "no"}; ///< as scripts name the answers

    enum class Kind {
        LIST,
        GRID,
        DIAL, ///< one option at a time: the day of the week
        ROOM  ///< likewise, as in a lift: up goes on to the next, and both ways wrap
    };

    Kind kind = Kind::LIST;
    List options; ///< texts or values
    int flags = 0;
    int rows = 0, columns = 1;
    int column_spacing = 0;
    int cursor = 0;
    int box_left = 14, box_top = 7, box_right = 19, box_bottom = 11;
    bool scrolling_arrows = false;

    /// A menu as a script asks for it: "menu_kind", "options" or "choices", and "header", an
    /// imported menu header or one of the same form.
    static Gen2WorldMenu from_input(const Record& request);

    Gen2MenuBox box() const;

    /// Moves the cursor by a direction button; false if it cannot go there.
    bool move(Button direction);

    int selected_index() const { return cursor; }
    Value selected_value() const; ///< null if the cursor stands on no option
    int row() const { return columns > 0 ? cursor / columns : 0; }
    int column() const { return columns > 0 ? cursor % columns : 0; }

    bool takes_b() const { return (flags & Gen2MenuBox::STATICMENU_DISABLE_B) == 0; }
    bool horizontal_enabled() const {
        return kind == Kind::GRID || (flags & Gen2MenuBox::STATICMENU_ENABLE_LEFT_RIGHT) != 0;
    }

    bool is_yes_no() const; ///< then a YesNo holds the answer

private:
    bool move_in_grid(int across, int down);
};

} // namespace tavrel
