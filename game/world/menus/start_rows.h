#pragma once

#include <string>
#include <string_view>
#include <vector>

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
    EXIT,
    LAUNCHER,
};

struct Row {
    Item item;
    std::string label;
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
};
Facts facts_of(const Overworld& world);

std::vector<Row> rows(const Facts& facts);

/// By which the cartridge describes a row.
std::string_view kind_of(Item item);

} // namespace Gen2WorldStartMenu

} // namespace tavrel
