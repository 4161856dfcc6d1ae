#pragma once

namespace tavrel {

class MenuScreen;

/// Two rows of the player's own PC.

/// What stands in the player's room. A change ends the whole PC, so that the room is seen.
void open_decorations(MenuScreen& menu);

/// The letters that were sent to the PC.
void open_mailbox(MenuScreen& menu);

} // namespace tavrel
