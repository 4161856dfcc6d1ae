/*
 * Lets one party member pass health to another. share_health checks the giver, then a Sharing asks
 * for the receiver, makes the transfer, runs both health bars and tells the result. The steps wait
 * for the player or for a bar, so their callbacks carry copies of the Sharing; the screen and the
 * party menu behind its references have to outlive them.
 */
#include "game/world/menus/party/health_sharing.h"

#include "game/battle/screen/menus/item_lines.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/growth/stored_mon.h"
#include "game/save/save_data.h"
#include "game/world/hosts/item_use.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/party/party_menu.h"
#include "game/world/menus/party/party_menu_habits.h"

namespace tavrel {

namespace {

/// Whose health goes to whom.
struct Sharing {
    MenuScreen& menu;
    PartyMenu& party;
    int from;

    const Gen2SaveMon& member(int index) const {
        return menu.game().save->party[static_cast<std::size_t>(index)];
    }

    const PartyMenuHabits& habits() const { return PartyMenuHabits::of(menu.data()); }

    void refuse(const Wording& words) const {
        menu.open<MenuMessage>(words.in(menu.data()), LetterSpeed::OPTION);
    }

    void ask() const {
        // A negative index means that the player backed out; the cursor then returns to the giver.
        party.ask_aside({.prompt = party_prompt(menu, "item_use", PROMPT_USE_ON_WHICH),
                         .chosen = [*this](int to) { to < 0 ? end() : give_to(to); }});
    }

private:
    /// Back to the one who shares.
    void end() const {
        party.end_aside();
        party.set_cursor(from);
        party.shown_member();
    }

    void give_to(int to) const {
        // Where this habit holds, choosing the giver does nothing and the question stays open.
        // Elsewhere transfer_health decides about it.
        if (habits().givers_are_passed_over && to == from) {
            return;
        }
        const SharedHealth shared = transfer_health(menu.host(), from, to);
        // The question is not ended here, so after the message another receiver can be chosen.
        if (!shared) {
            refuse(habits().cannot_take);
            return;
        }
        menu.party_changed();
        // One bar after the other: the giver's runs first, its end starts the receiver's, and the
        // end of that one opens the message. The restored amount is carried through both for the
        // text.
        run_bar(from, [*this, to, restored = shared.restored] {
            run_bar(to, [*this, to, restored] { tell(to, restored); });
        });
    }

    void run_bar(int index, std::function<void()> then) const {
        menu.play(Gen2Sfx::SFX_POTION, true);
        party.run_hp(index, std::move(then));
    }

    void tell(int to, int restored) const {
        const std::string name = display_name(member(to), menu.data());
        party.mark(-1);
        menu.open<MenuMessage>(
                item_line(menu.data(), 0, name, {.healed = restored}),
                [*this] {
                    // Runs when the message is over, so the choice of a receiver ends and the list
                    // is reloaded after the player has read the result.
                    end();
                    party.reload();
                },
                LetterSpeed::INSTANT)
            .end_silently(false);
        // With 0 frames no hold is started.
        if (const int frames = habits().shared_health_frames; frames > 0) {
            menu.hold(frames, {});
        }
    }
};

} // namespace

void share_health(MenuScreen& menu, PartyMenu& party, int member) {
    const Sharing sharing{menu, party, member};
    const Gen2SaveMon& mon = sharing.member(member);
    const int fifth = one_fifth_max_hp(menu.data(), mon);
    // The giver needs more than it gives: with a fifth of 20, a member at 20 is refused and one at
    // 21 may share. A fifth of 0 would give nothing.
    if (fifth == 0 || mon.hp <= fifth) {
        sharing.refuse(sharing.habits().too_weak_to_give);
    } else {
        sharing.ask();
    }
}

} // namespace tavrel
