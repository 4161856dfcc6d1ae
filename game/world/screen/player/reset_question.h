#pragma once

#include "game/world/screen/screen_state.h"

namespace tavrel {

class HandheldScreen;
struct WorldStage;

/// Asks before the first soft reset by hand, over whatever lies on the map: menus and their pages
/// too. False if it was asked before, and in a battle, a text or a script: there the reset comes at
/// once, unless one of its own buttons has brought up the text.
bool ask_before_reset(WorldStage& stage);

/// Asks before the program closes, over whatever is there; `close` follows if the player wants it
/// all the same. False if nothing would be lost.
bool ask_before_closing(WorldStage& stage, const Then& close);

/// Either question while it is asked, else null. Nothing else gets a frame or a press meanwhile.
HandheldScreen* reset_question(const WorldStage& stage);

} // namespace tavrel
