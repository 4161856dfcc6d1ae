/*
 * Tells where a move hides its user, sets up the state that a move's steps share, and stamps and
 * stores the events they add.
 */
#include "game/battle/moves/gen2_turn.h"

#include "game/data/game_data.h"

namespace tavrel {

std::uint32_t hideout_of(const Move& move) {
    using namespace Gen2MoveEffect;
    return move.effect != FLY_OR_DIG ? 0
           : move.number == DIG_MOVE ? Gen2Substatus::UNDERGROUND
                                     : Gen2Substatus::FLYING;
}

Gen2Turn::Gen2Turn(Battle& battle, Side side, int slot, int move_number, BattleEvents& events)
    : battle(battle),
      side(side),
      target(opponent_of(side)),
      slot(slot),
      move_number(move_number),
      move(&battle.data.moves().move(move_number)),
      events(events) {}

BattleEvent& Gen2Turn::emit(BattleEvent event) {
    // An event that names no side goes to whoever acts now, so after "switchturn" that is the
    // other battler.
    if (event.side == Side::NONE) {
        event.side = side;
    }
    return events.emplace_back(battle.stamped(std::move(event)));
}

} // namespace tavrel
