#pragma once

#include "game/world/menus/start/start_rows.h"

namespace tavrel {
class StagedGame;
}

/// What situations of several topics begin with.
namespace tavrel::staging {

/// The badge that allows a move on the map.
void give_badge_for(StagedGame& game, int move);

/// One of the flags that editions number each in their own way.
void give_flag(StagedGame& game, int flag);

/// Opens the START menu unless it is open, and chooses a row. False, with a note, if it lacks it.
bool open_start_row(StagedGame& game, Gen2WorldStartMenu::Item item);

/// A member is what it would be if it had been caught as that species.
void make_member(StagedGame& game, int species, int least_level = 1);

} // namespace tavrel::staging
