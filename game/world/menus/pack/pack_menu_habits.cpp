/*
 * Keeps in constants what differs between editions in how the pack behaves and in what is said
 * over it, and picks the set that fits the loaded data. Both lookups return references to
 * constants that last as long as the program, so a menu may hold on to one, as PackMenu does with
 * its habits. Habits come in three sets but words in two, so QUENLOE is spoken with SECOND_WORDS.
 */
#include "game/world/menus/pack/pack_menu_habits.h"

#include "game/data/game_data.h"
#include "game/rom/rom_registry.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

constexpr PackMenuHabits FIRST_GENERATION = {
    .sorting_is_heard = false,
    .texts_stand_at_once = false,
    .quantities_go_in_tens = false,
    .bicycle_has_no_menu = true,
    .item_menu = {.left = 13, .right = 19, .bottom = 14, .full_bottom = 14},
    .machines_seek_pupils = true,
    .tossing_speed = LetterSpeed::OPTION,
    .tossing_waits_for_press = true,
};

// A full item menu ends one row lower here, on 12 instead of 11; in the other two sets both
// bottoms are the same.
constexpr PackMenuHabits SECOND_GENERATION = {
    .sorting_is_heard = true,
    .texts_stand_at_once = true,
    .quantities_go_in_tens = true,
    .bicycle_has_no_menu = false,
    .item_menu = {.left = 0, .right = 6, .bottom = 11, .full_bottom = 12},
    .machines_seek_pupils = false,
    .tossing_speed = LetterSpeed::INSTANT,
    .tossing_waits_for_press = false,
};

// Starts from a copy, so a habit changed in SECOND_GENERATION changes here too, except item_menu.
// That box moves from columns 0 to 6 over to 13 to 19 and keeps its width.
constexpr PackMenuHabits QUENLOE = [] {
    PackMenuHabits habits = SECOND_GENERATION;
    habits.item_menu = {.left = 13, .right = 19, .bottom = 11, .full_bottom = 11};
    return habits;
}();

constexpr PackWords FIRST_WORDS = {
    .not_now = {"item_use", "not_time"},
    .no_effect = {"item_use", "no_effect"},
    .no_creatures = {.ours = "You don't have\nany #MON!"},
    .cannot_get_off = {"start_menu", "cannot_get_off"},
    .no_cycling = {"item_use", "no_cycling"},
    .not_in_cable_club = {"start_menu", "cannot_use_items"},
    .how_many_to_toss = {},
    .toss_them = {"toss", "ok_to_toss"},
    .tossed = {"toss", "threw_away"},
    .too_important = {"toss", "too_important"},
    .coins = {"coin_case", "coins"},
};

// Stands for three entries of SECOND_WORDS, so a change here is read in three situations.
constexpr Wording HOLLICKS_NOT_NOW = {
    "menu", "hollick_no_time", "<PROFESSOR>: <PLAYER>!\nThis isn't the\uE001time to use that!"};

constexpr PackWords SECOND_WORDS = {
    .not_now = HOLLICKS_NOT_NOW,
    .no_effect = {.ours = "It won't have any effect."},
    .no_creatures = {"menu", "no_mon", "You don't have a\n#MON!"},
    .cannot_get_off = HOLLICKS_NOT_NOW,
    .no_cycling = HOLLICKS_NOT_NOW,
    .not_in_cable_club = {},
    .how_many_to_toss = {"menu", "toss_ask", "Throw away how\nmany?"},
    .toss_them = {"menu", "toss_ask_quantity", "Throw away <NUM_>\n<RAM_>(S)?"},
    .tossed = {"menu", "toss_threw", "Threw away\n<RAM_>(S)."},
    .too_important = {"menu", "too_important"},
    .coins = {"menu", "coin_case", "Coins:\n<NUM_>"},
};

} // namespace

// The generation is asked first: with GEN1 data the profile makes no difference.
const PackMenuHabits& PackMenuHabits::of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION
           : data.is_quenloe_profile()            ? QUENLOE
                                                  : SECOND_GENERATION;
}

const PackWords& PackWords::of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_WORDS : SECOND_WORDS;
}

} // namespace tavrel
