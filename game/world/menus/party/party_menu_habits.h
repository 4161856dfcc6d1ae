#pragma once

#include <string_view>

#include "game/world/menus/wording.h"

namespace tavrel {

/// In what the menus of the party differ between editions.
struct PartyMenuHabits {
    static const PartyMenuHabits& of(const GameData& data);

    // The list

    bool pack_can_be_cancelled;  ///< by the last row, when the pack asks for a member
    bool choice_is_heard_out;    ///< before anything happens
    bool prompt_stays;           ///< under the menu of a member
    bool icons_rest;             ///< under that menu
    bool only_pack_sees_who_can; ///< be taught or changed; otherwise whoever asks for a member

    // Stats

    bool stats_only_go_on; ///< with A and B; otherwise to all sides

    // What items do

    int level_sound;
    int evolving_sound; ///< of a stone, heard out before the member changes; 0: none
    int refused_stone_sound;
    bool raised_pp_is_heard;
    std::string_view new_level;            ///< %s: who, %d: the level
    std::string_view raise_pp, restore_pp; ///< the questions for a move

    // Health that one member gives to another

    bool givers_are_passed_over; ///< nothing happens when they choose themselves
    int shared_health_frames;    ///< in which no press takes the line away
    Wording too_weak_to_give, cannot_take;
};

} // namespace tavrel
