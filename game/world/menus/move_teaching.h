#pragma once

#include <functional>
#include <vector>

namespace tavrel {

class MenuScreen;
class PackMenu;

/// The talk in which a creature learns a move and, if it knows four, may forget one.

/// A TM or HM from the pack.
void teach_from_machine(MenuScreen& menu, PackMenu& pack, int item);

/// Somebody teaches a move. `done` hears whether anybody has learned it.
void teach_from_tutor(MenuScreen& menu, int move, std::function<void(bool)> done);

/// Moves that a member of the party may learn now, one after the other.
void offer_moves(MenuScreen& menu, int member, std::vector<int> moves, std::function<void()> then);

} // namespace tavrel
