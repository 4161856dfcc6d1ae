#pragma once

namespace tavrel {

class MenuScreen;
class PackMenu;

/// Gives an item of the pack to a member of the party to hold, who first gives back what it holds.
/// A letter is written before.
void give_item_from(MenuScreen& menu, PackMenu& pack, int item);

/// The same for a member that was chosen before the pack was opened; the pack closes afterwards.
void give_item_to(MenuScreen& menu, PackMenu& pack, int item, int member);

} // namespace tavrel
