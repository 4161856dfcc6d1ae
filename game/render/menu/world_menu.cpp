/*
 * Builds a menu's state from a script's request, moves its cursor and describes the box to draw it
 * in. from_input fills in the state, move changes the cursor alone, and box and selected_value
 * read the result. The cursor is one index into the options even in a grid, where row and column
 * are worked out from it by the number of columns.
 */
#include "game/render/menu/world_menu.h"

#include <algorithm>
#include <optional>

#include "game/core/wrapped.h"
#include "game/render/menu/yes_no.h"

namespace tavrel {

namespace {

/// How scripts name the answers when somebody offers a phone number.
constexpr const char* PHONE_KEYS[] = {"accept", "refuse"};

constexpr int YES_NO_FLAGS =
    Gen2MenuBox::STATICMENU_CURSOR | Gen2MenuBox::STATICMENU_NO_TOP_SPACING;

// Reads just the first two entries, and makes a List so that they can be compared with the options
// or take their place.
List list_of_texts(const auto& texts) {
    return {texts[0], texts[1]};
}

/// One step along a row or column of the menu; nothing beyond its end unless it wraps.
std::optional<int> stepped(int from, int step, int count, bool wraps) {
    // With four places, a step on from 3 gives 0 if the menu wraps and nothing if not. A count of
    // 0 gives nothing either way, so wrapped is not asked to wrap around zero.
    const int next = from + step;
    if (next >= 0 && next < count) {
        return next;
    }
    return wraps && count > 0 ? std::optional(wrapped(next, count)) : std::nullopt;
}

} // namespace

Gen2WorldMenu Gen2WorldMenu::from_input(const Record& request) {
    const Record& header = record_of(request, "header");
    Gen2WorldMenu menu;

    // The request's own kind goes before the header's, and a word not known here makes a plain
    // list.
    const std::string kind = text_of(request, "menu_kind", text_of(header, "kind"));
    menu.kind = kind == "2d"        ? Kind::GRID
                : kind == "spinner" ? Kind::DIAL
                : kind == "room"    ? Kind::ROOM
                                    : Kind::LIST;

    menu.options = has(request, "options")   ? list_of(request, "options")
                   : has(request, "choices") ? list_of(request, "choices")
                                             : list_of(header, "options");
    // Both pairs of script keys, in just this order, become the words that YesNo shows. is_yes_no
    // looks for those words, so this has to come before it is asked.
    if (menu.options == list_of_texts(YES_NO_KEYS) || menu.options == list_of_texts(PHONE_KEYS)) {
        menu.options = list_of_texts(YesNo::options());
    }
    const int count = static_cast<int>(menu.options.size());

    menu.flags = small_int_of(header, "data_flags", YES_NO_FLAGS);
    // A header without rows gets one per option. At least one row and column keeps the division in
    // row() and column() sound.
    menu.rows = std::max(1, small_int_of(header, "rows", count));
    menu.columns = std::max(1, small_int_of(header, "columns", 1));
    if (menu.kind == Kind::GRID) {
        menu.column_spacing = small_int_of(header, "spacing");
    }
    // The header counts from 1: with four options a default of 3 gives cursor 2, 0 gives the first
    // and 9 the last. With no options the cursor is 0.
    const int chosen = std::max(small_int_of(header, "default", 1), 1) - 1;
    menu.cursor = std::clamp(chosen, 0, std::max(count - 1, 0));

    menu.box_left = small_int_of(header, "left", menu.box_left);
    menu.box_top = small_int_of(header, "top", menu.box_top);
    menu.box_right = small_int_of(header, "right", menu.box_right);
    menu.box_bottom = small_int_of(header, "bottom", menu.box_bottom);
    menu.scrolling_arrows = flag_of(header, "arrows");
    return menu;
}

Gen2MenuBox Gen2WorldMenu::box() const {
    Gen2MenuBox box =
        scrolling_arrows
            ? Gen2MenuBox::scrolling_menu(box_left, box_top, box_right, box_bottom)
            : Gen2MenuBox::from_coords(box_left, box_top, box_right, box_bottom, flags);
    box.scrolling_arrows = scrolling_arrows;
    box.pick_arrows = kind == Kind::ROOM;
    // Other kinds leave the box's own columns alone, whatever the header said.
    if (kind == Kind::GRID) {
        box.columns = std::max(columns, 1);
        box.column_spacing = column_spacing;
    }
    return box;
}

// Left and right count only in a grid. Where a menu wraps, a lone option steps onto itself, and
// that is still true although the cursor stays.
bool Gen2WorldMenu::move(Button direction) {
    const int across = direction == Button::LEFT ? -1 : direction == Button::RIGHT ? 1 : 0;
    const int down = direction == Button::UP ? -1 : direction == Button::DOWN ? 1 : 0;
    const int count = static_cast<int>(options.size());
    if (count == 0 || (across == 0 && down == 0)) {
        return false;
    }
    if (kind == Kind::GRID) {
        return move_in_grid(across, down);
    }
    if (down == 0) {
        return false;
    }
    const bool room = kind == Kind::ROOM;
    // In a room up counts forwards and both ends wrap whatever the flags say: with five options,
    // up from 4 gives 0.
    const std::optional<int> next = stepped(cursor, room ? -down : down, count,
                                            room || (flags & Gen2MenuBox::STATICMENU_WRAP) != 0);
    if (next) {
        cursor = *next;
    }
    return next.has_value();
}

bool Gen2WorldMenu::move_in_grid(int across, int down) {
    const bool wraps = (flags & Gen2MenuBox::STATICMENU_WRAP) != 0;
    const std::optional<int> next_row = stepped(row(), down, rows, wraps);
    const std::optional<int> next_column = stepped(column(), across, columns, wraps);
    if (!next_row || !next_column) {
        return false;
    }
    // Rows and columns come from the script, so their product is taken in 64 bits. Five options in
    // three rows of two: down from 3 would give 2 * 2 + 1 = 5, which is no option, and the cursor
    // stays.
    const std::int64_t next = std::int64_t{*next_row} * columns + *next_column;
    if (next >= static_cast<std::int64_t>(options.size())) {
        return false; // an empty place in the last row
    }
    cursor = static_cast<int>(next);
    return true;
}

Value Gen2WorldMenu::selected_value() const {
    return value_at(options, cursor);
}

// A grid or dial with the same two words does not count.
bool Gen2WorldMenu::is_yes_no() const {
    return kind == Kind::LIST && options == list_of_texts(YesNo::options());
}

} // namespace tavrel
