#pragma once

namespace tavrel {

struct BattleCore;
struct BattleEvent;

/// A mod may lead an event to anybody and anything that there is in its battle. Whatever else it
/// has written into the event does not count: that is as it was told.
void keep_within(const BattleCore& core, const BattleEvent& told, BattleEvent& event);

} // namespace tavrel
