/*
 * Lets one party member pass a fifth of its full HP to another. The giver is checked first, then a
 * second party page asks for the receiver, and the host moves the HP in the save. The bars that
 * run afterwards only show a change already made, and when both are through, the second page
 * closes and the first is reloaded.
 */
#include "game/world/menus/health_sharing.h"

#include "game/core/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/save/save_data.h"
#include "game/world/hosts/item_use.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/party_menu.h"

namespace tavrel {

namespace {

/// The first generation's cartridges have their own words.
std::string words(const MenuScreen& menu, std::string_view run, std::string_view name,
                  const char* otherwise) {
    return menu.gen1() ? menu.data().texts().special_text(run, name) : std::string(otherwise);
}

/// The bars run one after the other; then the page of the party is seen again.
void show_sharing(MenuScreen& menu, PartyMenu& party, PartyMenu& targets, int from, int to,
                  int received) {
    menu.play(Gen2Sfx::SFX_POTION, true);
    // The receiver's bar is started from the callback of the giver's bar, which keeps the two from
    // running at once.
    targets.run_hp(from, [&menu, &party, &targets, to, received] {
        menu.play(Gen2Sfx::SFX_POTION, true);
        // The save already holds the receiver's new HP, so the last argument works out where its
        // bar starts: with 50 HP now and 20 received, it starts at 30.
        targets.run_hp(
            to,
            [&menu, &party, &targets] {
                menu.close(targets);
                party.reload();
            },
            menu.game().save->party[static_cast<std::size_t>(to)].hp - received);
    });
}

} // namespace

void share_health(MenuScreen& menu, PartyMenu& party, int member) {
    const Gen2SaveMon& mon = menu.game().save->party[static_cast<std::size_t>(member)];
    const int fifth = one_fifth_max_hp(menu.data(), mon);
    // The giver needs more than the fifth, so that at least 1 HP would be left: with a fifth of
    // 20, a member at 20 HP is turned away and one at 21 may give.
    if (fifth == 0 || mon.hp <= fifth) {
        menu.open<MenuMessage>(words(menu, "field_move", "not_healthy_enough", "Not enough HP!"));
        return;
    }
    menu.open<PartyMenu>(
        PartyMenu::Ask{.prompt = words(menu, "party_menu", "item_use", "Use on which <MRLK>?")},
        [&menu, &party, member](PartyMenu& targets, int target) {
            // Picking the giver itself is ignored here in the first generation, and the page goes
            // on waiting.
            if (menu.gen1() && target == member) {
                return;
            }
            const SharedHealth shared = transfer_health(menu.host(), member, target);
            if (!shared) {
                menu.open<MenuMessage>(
                    words(menu, "item_use", "no_effect", "That can't be used\non this #MON."));
                return;
            }
            menu.party_changed();
            show_sharing(menu, party, targets, member, target, shared.restored);
        });
}

} // namespace tavrel
