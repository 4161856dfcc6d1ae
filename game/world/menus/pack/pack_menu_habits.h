#pragma once

#include "game/world/menus/speaking_part.h"
#include "game/world/menus/wording.h"

namespace tavrel {

/// In what the menus of the pack differ between editions. Its looks are a PackFace.
struct PackMenuHabits {
    static const PackMenuHabits& of(const GameData& data);

    bool sorting_is_heard;      ///< twice
    bool texts_stand_at_once;   ///< those with LetterSpeed::PACK
    bool quantities_go_in_tens; ///< with left and right, wherever the player says how many

    bool bicycle_has_no_menu; ///< it is used at once

    /// The box of an item's menu. It grows upwards.
    struct ItemMenu {
        int left, right, bottom;
        int full_bottom; ///< with all five rows
    } item_menu;

    bool machines_seek_pupils; ///< they ask for another one where somebody cannot learn the move

    LetterSpeed tossing_speed;    ///< of the question whether to throw something away
    bool tossing_waits_for_press; ///< before it can be answered
};

/// What is said over the pack. Texts have markers for the player, an item and a number.
struct PackWords {
    static const PackWords& of(const GameData& data);

    Wording not_now, no_effect, no_creatures;
    Wording cannot_get_off, no_cycling; ///< the bicycle
    Wording not_in_cable_club;
    Wording how_many_to_toss, toss_them, tossed, too_important;
    Wording coins;
};

} // namespace tavrel
