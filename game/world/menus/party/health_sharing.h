#pragma once

namespace tavrel {

class MenuScreen;
class PartyMenu;

/// A member gives a fifth of its health to another one, whom the player chooses.
void share_health(MenuScreen& menu, PartyMenu& party, int member);

} // namespace tavrel
