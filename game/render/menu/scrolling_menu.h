#pragma once

namespace tavrel {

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
inline constexpr int ZERO_FRAMES = 5, POLL_FRAMES = 4;
inline constexpr int GEN1_SCROLL_FRAMES = 6; ///< there, only if the rows have moved

/// Call it after every press, with the place before and after it.
void after_press(InputGate& input, bool gen1, ListPosition before, ListPosition now);

} // namespace Gen2ScrollingMenu

} // namespace tavrel
