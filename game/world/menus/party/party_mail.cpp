/*
 * Runs the small menu for the mail a member holds. TAKE first offers the PC's mailbox; after a no,
 * a second question warns that the message will be lost, and a yes there detaches the mail. Both
 * ways end in say(), which refreshes the party page before the result is shown.
 */
#include "game/world/menus/party/party_mail.h"

#include "game/data/game_data.h"
#include "game/growth/stored_mon.h"
#include "game/save/save_data.h"
#include "game/world/hosts/bag.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/party/letter_part.h"
#include "game/world/menus/party/party_menu.h"
#include "game/world/menus/pc/pc_rules.h"

namespace tavrel {

namespace {

// The order matters: the rows are rebuilt first, so the page under the message already shows what
// the member holds now. It also runs after a refusal.
void say(MenuScreen& menu, PartyMenu& party, const std::string& text) {
    menu.party_changed();
    party.reload();
    menu.open<MenuMessage>(text, LetterSpeed::OPTION);
}

void detach(MenuScreen& menu, PartyMenu& party, int member) {
    const std::string name =
        display_name(menu.game().save->party[static_cast<std::size_t>(member)], menu.data());
    const auto taken = Gen2WorldBagHost::take_from_party(menu.host(), member);
    say(menu, party,
        taken ? "MAIL detached from\n" + name + "."
              : unsaved_or(taken.reason, "There's no space\nfor removing MAIL."));
}

void take(MenuScreen& menu, PartyMenu& party, int member) {
    // The callback runs after this function has returned, so member is copied, while menu and
    // party are held by reference and must still exist.
    menu.open<MenuQuestion>(
        "Send the removed\nMAIL to your PC?", [&menu, &party, member](bool yes) {
            if (yes) {
                const Result sent = Gen2WorldPC::mailbox_send(menu.host(), member);
                say(menu, party,
                    sent ? "The MAIL was sent\nto your PC."
                         : unsaved_or(sent.reason, "Your PC's MAILBOX\nis full."));
                return;
            }
            menu.open<MenuQuestion>("The MAIL will lose\nits message. OK?",
                                    [&menu, &party, member](bool lose) {
                                        if (lose) {
                                            detach(menu, party, member);
                                        }
                                    });
        });
}

} // namespace

void open_mail_rows(MenuScreen& menu, PartyMenu& party, int member) {
    const int left = menu.data().is_quenloe_profile() ? 12 : 9;
    party.hold_still(true);
    menu.open<MenuChoice>(
        Gen2MenuBox::from_coords(left, 10, 19, 17, Gen2MenuBox::STATICMENU_CURSOR),
        std::vector<std::string>{"READ", "TAKE", "QUIT"}, [&menu, &party, member](int row) {
            // Comes before the rows are told apart, so the icons move again after any answer. QUIT
            // is row 2 and, like a negative row, does nothing more.
            party.hold_still(false);
            if (row == 0) {
                menu.open<LetterPart>(
                    menu.game().save->party[static_cast<std::size_t>(member)].mail);
            } else if (row == 1) {
                take(menu, party, member);
            }
        });
}

} // namespace tavrel
