#pragma once

#include <memory>

namespace tavrel {

class GameData;
class MenuScreen;
struct MenuWorld;

/// In what the two generations differ when the player presses buttons on the map and opens menus.
struct PlayerHabits {
    static const PlayerHabits& of(const GameData& data);

    // Buttons

    bool buttons_wait_for_a_pass; ///< A, START and SELECT, even while the player stands
    bool select_uses_an_item;     ///< that was registered; otherwise it does nothing
    int repeat_delay_frames;      ///< until a direction that is held counts as pressed again
    bool all_menus_repeat;        ///< a held direction; otherwise some do

    // Menus

    bool map_returns_with_start; ///< the START menu is seen once more while the map fades in

    /// PCs that the START menu offers.
    std::unique_ptr<MenuScreen> (*open_pc)(const MenuWorld& game);
    std::unique_ptr<MenuScreen> (*open_storage)(const MenuWorld& game);
};

} // namespace tavrel
