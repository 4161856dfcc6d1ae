#pragma once

#include <functional>
#include <string>
#include <vector>

namespace tavrel {

class MenuScreen;
class PackMenu;

/// The talk in which a creature learns a move and, if it knows four, may forget one.

/// A TM or HM from the pack.
void teach_from_machine(MenuScreen& menu, PackMenu& pack, int item);

/// Somebody teaches a move. `done` hears what is to be said of it; nothing if nobody learns.
void teach_from_tutor(MenuScreen& menu, int move, std::function<void(const std::string&)> done);

/// Moves that a member of the party may learn now, one after the other.
void offer_moves(MenuScreen& menu, int member, std::vector<int> moves, std::function<void()> then);

/// The same on a screen of their own, which closes afterwards.
void teach_level_moves(MenuScreen& menu, int member, std::vector<int> moves);

} // namespace tavrel
