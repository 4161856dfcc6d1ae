#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/input/button.h"
#include "game/world/screen/screen_state.h"

namespace tavrel {

class MenuScreen;
enum class OverlaySlot;
struct MenuExit;
struct MenuWorld;
struct WorldStage;
namespace requests {
struct Mart;
struct PartySelection;
struct Pc;
} // namespace requests

/// START opens its menu, SELECT uses the registered item. Whatever the player chooses there happens
/// once the menu has closed.
void open_player_menu(WorldStage& stage, Button button);

/// Back to the party on one of its members, where something may have to be said. Without a party it
/// is said on the map.
void return_to_party(WorldStage& stage, int member, const std::string& text = {});

/// Whether a direction that is held counts as pressed again: the second generation's menus say so.
bool direction_repeats(const WorldStage& stage, Button direction);

/// What a member that has evolved may learn, one after the other.
void offer_level_moves(WorldStage& stage, int member, std::vector<int> moves, Then after);

// What scripts ask for. False if there is nothing to open; else the script goes on afterwards.

bool open_shop(WorldStage& stage, const requests::Mart& request);
bool open_pc(WorldStage& stage, const requests::Pc& request);
bool choose_member(WorldStage& stage, const requests::PartySelection& why); ///< of the party

// For other screens of menus

MenuWorld menu_world(WorldStage& stage);

/// Opens one. `then` hears how it ended, once the map is seen again.
void open_menu(WorldStage& stage, OverlaySlot slot, std::unique_ptr<MenuScreen> opened,
               std::function<void(const MenuExit&)> then);

/// The same for a script, which goes on with what `answered` makes of it; without that with the
/// screen's own value.
void open_service(WorldStage& stage, std::unique_ptr<MenuScreen> opened,
                  std::function<void()> answered = {});

} // namespace tavrel
