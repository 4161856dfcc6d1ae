#pragma once

namespace tavrel {

class GameData;
class InputGate;

/// Where a scrolling list stands.
struct ListPosition {
    int cursor = 0;
    int first_row = 0; ///< the first one shown
    bool operator==(const ListPosition&) const = default;
};

/// The rhythm of scrolling lists: after each move the cartridges read no buttons for a while.
namespace Gen2ScrollingMenu {

inline constexpr ListPosition NOT_A_LIST = {-1, -1};

/// Call it after every press, with the place before and after it.
void after_press(InputGate& input, const GameData& data, ListPosition before, ListPosition now);

} // namespace Gen2ScrollingMenu

} // namespace tavrel
