#pragma once

#include <array>

#include "game/battle/rules/side.h"
#include "game/core/picture.h"

namespace tavrel {

class GameData;

/// In what the two generations differ when they show a battle. Their words are in BattleWords.
struct ScreenHabits {
    static const ScreenHabits& of(const GameData& data);

    // Pictures.

    bool large_back;                 ///< seen from behind, a creature is as large as from the front
    int doll_sprite;                 ///< the overworld's, in a substitute's place
    PerSide<Point> doll_at, mini_at; ///< in cells of the battler's box: the doll, and who is tiny
    bool players_look_alike;         ///< from behind; otherwise as he or she
    bool link_opponents_are_players; ///< to look at; otherwise trainers of their class
    PerSide<int> ball_corner, ball_edge; ///< tiles of the frame round the party's balls
    bool own_panel_comes_first;          ///< before the battler itself is out of its ball
    bool experience_has_a_bar;

    // Colours.

    bool colors_lie_in_regions; ///< of the screen, and whatever stands there wears them

    // Sounds.

    int caught_sound, new_page_sound;
    bool catching_has_music;         ///< after the line
    bool victories_have_own_banks;   ///< of songs, and gym leaders one more
    bool own_battler_cries_fainting; ///< the player's
    bool trainers_battlers_thud;     ///< when they fall
    bool running_is_heard_out;       ///< before anything else is said

    // The flow.

    bool lessons_have_their_speed; ///< of texts; otherwise the player's own
    bool several_people_teach;     ///< how to catch, each in his own rhythm
    int link_text_frames;          ///< until a text over the link goes on by itself; 0: never
    bool trainers_go_by_name;      ///< without their class
    int thief_frames;              ///< before a trainer blocks the ball
    bool defeat_is_told_here;      ///< the winner speaks, and the screen goes black
    std::array<int, 4> start_rows; ///< of the world's menu, after each row of the battle's

    // Menus.

    bool refused_moves_click;
    bool moves_can_be_sorted;
    bool cartridge_has_refusals;     ///< and prompts for the party
    bool descriptions_stand_at_once; ///< otherwise they are printed and read
    bool items_are_told_in_the_pack; ///< otherwise over the battle
};

} // namespace tavrel
