#pragma once

#include <string>
#include <string_view>

#include "game/world/menus/pack/pack_menu.h"
#include "game/world/menus/pack/pack_menu_habits.h"

namespace tavrel {

/// Choosing it in the pack uses it at once: the bicycle in some editions.
bool has_no_menu(const GameData& data, int item);

/// What the player can do with an item of the pack: USE, GIVE, TOSS, SEL, QUIT. The pack stays open
/// below.
void open_item_menu(MenuScreen& menu, PackMenu& pack, const PackMenu::ItemRow& item);

void ask_how_many_to_toss(MenuScreen& menu, PackMenu& pack, const PackMenu::ItemRow& item);
void register_item_from(MenuScreen& menu, int item); ///< on the SELECT button

/// A text of the pack with the item's name and a quantity filled in.
std::string pack_text(const MenuScreen& menu, Wording PackWords::*which, std::string_view item = {},
                      int quantity = -1);

} // namespace tavrel
