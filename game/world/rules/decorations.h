#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/world/rules/decoration_names.h"

namespace tavrel {

class Gen2WorldState;

/// The decorations of the player's room: what can stand where, what the player owns, and the menu
/// of them. Places are those of Decorations::SLOTS.
namespace Gen2WorldDecoration {

/// A decoration belongs to one place. Some rows of the cartridge's list clear a place instead, and
/// row 0 only leaves the menu.
std::string_view slot_of(const GameData& data, int decoration); ///< empty for row 0
bool is_put_away(const GameData& data, int decoration);

/// Ornaments can stand on either side of the console.
bool asks_side(const GameData& data, int decoration);

bool owns(const GameData& data, const Gen2WorldState& state, int decoration);

/// False for what is no decoration.
bool set_owned(const GameData& data, Gen2WorldState& state, int decoration, bool owned = true);

/// By the number under which gifts know it.
bool set_owned_by_flag(const GameData& data, Gen2WorldState& state, int flag_index,
                       bool owned = true);

struct Category {
    std::string_view slot; ///< empty: leaves the menu
    std::string_view name;
};
std::vector<Category> categories(const GameData& data, const Gen2WorldState& state);

struct CategoryRow {
    int decoration = 0;
    std::string name;
};
inline constexpr int CATEGORY_MENU_HEIGHT = 8; ///< from so many rows the list scrolls
std::vector<CategoryRow> category_rows(const GameData& data, const Gen2WorldState& state,
                                       std::string_view slot);

struct Placement {
    std::string_view slot;
    int decoration = 0;
};

/// What a choice does to the room: nothing, or new occupants for one or two places.
struct Plan {
    std::string
        refusal; ///< "unknown_decoration", "decoration_side_required", "decoration_not_owned"
    std::string text;
    std::vector<Placement> placements;
};
Plan plan(const GameData& data, const Gen2WorldState& state, int decoration,
          std::string_view side = {});

inline constexpr std::string_view TEXT_NOTHING_TO_CHOOSE = "There's nothing to\nchoose.";
inline constexpr std::string_view TEXT_WHICH_SIDE_PUT_ON = "Which side do you\nwant to put it on?";
inline constexpr std::string_view TEXT_WHICH_SIDE_PUT_AWAY = "Which side do you\nwant to put away?";

} // namespace Gen2WorldDecoration

} // namespace tavrel
