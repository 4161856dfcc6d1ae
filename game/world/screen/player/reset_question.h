#pragma once

namespace tavrel {

class HandheldScreen;
struct WorldStage;

/// Asks before the first soft reset by hand, over whatever lies on the map: menus and their pages
/// too. False if it was asked before, and in a battle, a text or a script: there the reset comes at
/// once, unless one of its own buttons has brought up the text.
bool ask_before_reset(WorldStage& stage);

/// The question while it is asked, else null. Nothing else gets a frame or a press meanwhile.
HandheldScreen* reset_question(const WorldStage& stage);

} // namespace tavrel
