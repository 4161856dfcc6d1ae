/*
 * Builds the layout of menus and works out where items, cursor and quantities go. The static
 * makers fill a box, the chained setters change it in place, and the const methods derive each
 * place from the current fields when asked, so setters may be called in any order before that.
 * Items and cursor add the same grid offset to their own starting points.
 */
#include "game/data/records/menu_box.h"

#include <algorithm>

namespace tavrel {

namespace {

Point sum(Point a, Point b) {
    return {a.x + b.x, a.y + b.y};
}

} // namespace

Gen2MenuBox Gen2MenuBox::from_coords(int x1, int y1, int x2, int y2, int menu_flags) {
    Gen2MenuBox box;
    box.left = x1;
    box.top = y1;
    box.right = x2;
    box.bottom = y2;
    box.flags = menu_flags;
    return box;
}

Gen2MenuBox Gen2MenuBox::yes_no() {
    // The items land at (16, 8) and (16, 10), the cursor in column 15.
    return from_coords(14, 7, 19, 11, STATICMENU_CURSOR | STATICMENU_NO_TOP_SPACING);
}

Gen2MenuBox Gen2MenuBox::scrolling_menu(int x1, int y1, int x2, int y2, Rect drawn) {
    Gen2MenuBox box = from_coords(x1, y1, x2, y2, STATICMENU_CURSOR | STATICMENU_NO_TOP_SPACING);
    box.scrolling = true;
    // The inside counts both corners, and a border cell is added on each side: x from 2 to 10
    // gives a frame at 1 that is 11 wide.
    box.frame = drawn.width > 0 ? drawn : Rect{x1 - 1, y1 - 1, x2 - x1 + 3, y2 - y1 + 3};
    return box;
}

Gen2MenuBox& Gen2MenuBox::fit_items(int items) {
    // Two rows an item plus the border: with top 0, three items give bottom 7.
    bottom = top + ROW_STEP * items + 1;
    over_textbox = true;
    return *this;
}

Gen2MenuBox& Gen2MenuBox::show_quantities(int width, std::vector<int> counts, std::string format) {
    quantity_width = width;
    quantities = std::move(counts);
    quantity_format = std::move(format);
    return *this;
}

Gen2MenuBox& Gen2MenuBox::show_scroll(int at, int items, int window) {
    scrolling_arrows = true;
    scroll = at;
    // At 2 with a window of 4 and a last index of 6, row 6 is still below.
    more_below = window_is_items(at, items, window);
    return *this;
}

Size Gen2MenuBox::border_size() const {
    return frame.width > 0 ? Size{frame.width, frame.height}
                           : Size{right - left + 1, bottom - top + 1};
}

Point Gen2MenuBox::border_position() const {
    return frame.width > 0 ? Point{frame.x, frame.y} : Point{left, top};
}

Point Gen2MenuBox::text_start() const {
    const Point inside{left + 1, top + 1};
    if (scrolling) {
        return inside;
    }
    return {inside.x + (has_flag(STATICMENU_CURSOR) ? 1 : 0),
            inside.y + (has_flag(STATICMENU_NO_TOP_SPACING) ? 0 : 1)};
}

Point Gen2MenuBox::cursor_start() const {
    return {scrolling ? left : left + 1, text_start().y};
}

Point Gen2MenuBox::offset(int index) const {
    const int across = std::max(columns, 1);
    // With 2 columns, a spacing of 6 and a row step of 2, index 3 lies at (6, 2). The clamp above
    // prevents a division by zero.
    return {index % across * column_spacing, index / across * row_step};
}

Point Gen2MenuBox::item_position(int index) const {
    return sum(text_start(), offset(index));
}

Point Gen2MenuBox::cursor_position(int index) const {
    return sum(cursor_start(), offset(index));
}

Point Gen2MenuBox::quantity_position(int index) const {
    return sum(item_position(index), {quantity_width + 1, 1});
}

// Here `items` is a count. Left at 5 and row 3 with a window of 4, a list of 6 opens at 2 with the
// cursor on 5, an index into the whole list.
Gen2MenuBox::Reopened Gen2MenuBox::reopened_at(int at, int row, int items, int window) {
    if (at + window > items) {
        at = std::max(0, items - window);
    }
    if (at + row >= items) {
        return {0, 0};
    }
    if (row < 0 || row >= std::min(window, items)) {
        row = 0;
    }
    return {at, at + row};
}

} // namespace tavrel
