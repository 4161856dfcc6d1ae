#pragma once

namespace tavrel {

class MenuScreen;
class PartyMenu;

/// What the player can do with a letter that a member holds: read it, send it to the PC, or take
/// the paper back without its words.
void open_mail_rows(MenuScreen& menu, PartyMenu& party, int member);

} // namespace tavrel
