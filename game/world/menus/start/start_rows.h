#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/core/mods/mod_menus.h"

namespace tavrel {

struct Overworld;

/// What the START menu lists.
namespace Gen2WorldStartMenu {

enum class Item {
    VELLDEX,
    MIRELK, ///< the party
    PACK,
    VELLGEAR,
    PLAYER,
    SAVE,
    QUIT,  ///< ends the bug contest
    RESET, ///< with the first generation's cable plugged in
    OPTION,
    FIELD_MOVES, ///< that items in the pack lend
    MODS,        ///< their settings
    OF_A_MOD,
    EXIT,
    LAUNCHER,
};

struct Row {
    Item item;
    std::string label;
    int mod_row = -1; ///< OF_A_MOD: which of the facts' rows
};

struct Facts {
    bool gen1 = false;
    int party_count = 0;
    bool velldex = false, vellgear = false; ///< whether the player has them
    std::string player_name{};
    bool field_moves = false; ///< some item lends one
    bool bug_contest = false;
    bool cable = false;     ///< first generation: the cable is plugged in
    bool link_room = false; ///< the player is in a room of the cable club
    bool mods = false;      ///< they have settings, or a renderer
    std::vector<ModMenus::StartRow> mod_rows{};
};
Facts facts_of(const Overworld& world);

std::vector<Row> rows(const Facts& facts);

/// By which the cartridge describes a row.
std::string_view kind_of(Item item);

} // namespace Gen2WorldStartMenu

} // namespace tavrel
