#pragma once

#include <string>
#include <vector>

#include "game/core/picture.h"

namespace tavrel {

/// Where everything of a cartridge-style menu lies: its frame, its items and the cursor beside
/// them, quantities and title. It draws nothing. All places are cells of 8 x 8 pixels on the screen
/// of 20 x 18.
struct Gen2MenuBox {
    // Flags of the cartridges' menu headers.
    static constexpr int STATICMENU_DISABLE_B = 1;
    static constexpr int STATICMENU_ENABLE_SELECT = 2;
    static constexpr int STATICMENU_ENABLE_LEFT_RIGHT = 4;
    static constexpr int STATICMENU_ENABLE_START = 8;
    static constexpr int STATICMENU_PLACE_TITLE = 16;
    static constexpr int STATICMENU_WRAP = 32;
    static constexpr int STATICMENU_NO_TOP_SPACING = 64; ///< items begin on the first inside row
    static constexpr int STATICMENU_CURSOR = 128;        ///< a column for the cursor

    static constexpr int ROW_STEP = 2;
    static constexpr const char* QUANTITY_FORMAT = "×%2d";

    int left = 0, top = 0, right = 0, bottom = 0; ///< the frame's corners, both included
    int flags = 0;
    int columns = 1;        ///< items in a row of a grid
    int column_spacing = 0; ///< cells from one item to the next in a row
    int row_step = ROW_STEP;
    bool scrolling = false; ///< a list that scrolls places its items closer to the corner

    // What else the menu page draws.
    bool scrolling_arrows = false;
    int scroll = 0;          ///< the first item shown; above 0 the up arrow is drawn
    bool more_below = false; ///< the down arrow is drawn
    bool pick_arrows = false;
    bool over_textbox = false; ///< drawn after the message box
    Rect frame;                ///< drawn instead of the corners' frame, if it has a width

    std::vector<int> quantities; ///< one for each item; those below 0 are not printed
    int quantity_width = 0;
    std::string quantity_format = QUANTITY_FORMAT;

    bool operator==(const Gen2MenuBox&) const = default;

    static Gen2MenuBox from_coords(int x1, int y1, int x2, int y2, int menu_flags);
    static Gen2MenuBox yes_no(); ///< at the right, above the text box

    /// A list whose corners are those of its inside. Without a frame of its own it gets one around.
    static Gen2MenuBox scrolling_menu(int x1, int y1, int x2, int y2, Rect drawn = {});

    /// Makes the frame as high as so many items need.
    Gen2MenuBox& fit_items(int items);
    Gen2MenuBox& show_quantities(int width, std::vector<int> counts,
                                 std::string format = QUANTITY_FORMAT);

    /// Draws scroll arrows for a window on a longer list; `items` is the index of its last row.
    Gen2MenuBox& show_scroll(int at, int items, int window);

    bool has_flag(int flag) const { return (flags & flag) != 0; }
    Size dims() const { return {right - left, bottom - top}; }
    Size interior() const { return {right - left - 1, bottom - top - 1}; }
    Size border_size() const;
    Point border_position() const;

    Point text_start() const;
    Point cursor_start() const;
    Point item_position(int index) const;
    Point cursor_position(int index) const;
    Point quantity_position(int index) const; ///< a row below its item
    Point title_position(int indent) const { return {left + indent, top}; }

    /// Whether rows lie below a window; `items` is the index of the last row.
    static bool window_is_items(int at, int items, int window) { return at + window <= items; }

    /// Where a list opens that was left at some place and may have shrunk since.
    struct Reopened {
        int first_row, cursor;
        bool operator==(const Reopened&) const = default;
    };
    static Reopened reopened_at(int at, int row, int items, int window);

private:
    Point offset(int index) const;
};

} // namespace tavrel
