#pragma once

#include <array>

#include "game/core/picture.h"
#include "game/gen1/layout/layout_profile.h"

/// Menus of the first generation that explain something, row by row. Map scripts call them as
/// routines; places are in tiles.
namespace tavrel::Gen1Layout {

inline constexpr int HELP_MENU_ROW_STEP = 2;

/// A column of rows: where its text lies, where it and the cursor stand.
struct HelpMenuColumn {
    LayoutNumber Places::*text;
    Point at;
    int cursor;
};

struct HelpMenu {
    LayoutNumber Places::*routine;
    LayoutNumber Places::*first_text;
    LayoutNumber Places::*prompt;
    Rect box;
    std::array<HelpMenuColumn, 2> columns; ///< the second may be missing
    LayoutNumber Places::*
        replies; ///< a text for each row; for species, the instruction that adds the first
    bool species;
    int quit_row; ///< has no reply and closes the menu
};
inline constexpr std::array<HelpMenu, 3> HELP_MENUS = {{
    {&Places::link_cable_help,
     &Places::link_cable_help_text_1,
     &Places::link_cable_help_text_2,
     {0, 0, 13, 8},
     {{{&Places::how_to_link_text, {2, 2}, 1}, {}}},
     &Places::link_cable_info_texts,
     false,
     3},
    {&Places::school_blackboard,
     &Places::school_blackboard_text_1,
     &Places::school_blackboard_text_2,
     {0, 0, 10, 6},
     {{{&Places::status_ailment_text_1, {1, 2}, 1}, {&Places::status_ailment_text_2, {6, 2}, 6}}},
     &Places::blackboard_status_pointers,
     false,
     5},
    {&Places::tobrixs_mirelk_list,
     &Places::tobrixs_list_text_1,
     &Places::tobrixs_list_text_2,
     {0, 0, 9, 10},
     {{{&Places::tobrixs_mon_list_text, {2, 2}, 1}, {}}},
     &Places::tobrixs_species_add,
     true,
     4},
}};

} // namespace tavrel::Gen1Layout
