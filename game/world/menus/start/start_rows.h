#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/mods/mod_menus.h"

namespace tavrel {

struct Overworld;
class StartMenu;

/// What the second display can show.
enum class SecondPage { VELLDEX, PARTY, PACK, VELLGEAR, TOWN_MAP, PLAYER };

/// The START menu's rows. All that is known of one stands in its line of the table; a line that
/// leaves a column out does not compile.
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
    EXIT,
    LAUNCHER,
    COUNT
};

struct Facts;

/// There is no column without a value: the compiler "could not convert" nothing into one.
template <typename Value>
struct Column {
    template <std::convertible_to<Value> Given>
    constexpr Column(const Given& given) : value(given) {}

    Value value;
};

struct StartRow {
    Column<Item> item;

    /// By which the cartridge describes it, and mods rewrite that.
    Column<std::string_view> name;

    // Its word in either generation; empty where there is no such row.
    Column<std::string_view> first_word, second_word;

    Column<bool (*)(const Facts&)> listed;
    Column<void (*)(StartMenu&)> open;
    Column<std::optional<SecondPage>> page; ///< with a tab on the second display
};

/// What the player has and does, by which rows are listed.
struct Facts {
    Column<std::string_view> StartRow::*word = &StartRow::second_word;
    bool lists_empty_party = false;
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

/// A row as it is listed now: one of the table, or a mod's.
struct Listed {
    const StartRow* row;
    std::string label;
    int mod_row = -1; ///< which of the facts' rows
};
std::vector<Listed> rows(const Facts& facts);
bool is_listed(Item item, const Overworld& world);

std::string_view name_of(Item item);

} // namespace Gen2WorldStartMenu

} // namespace tavrel
