#include "game/world/menus/party/health_sharing.h"

#include "game/battle/screen/menus/item_lines.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/growth/stored_mon.h"
#include "game/save/save_data.h"
#include "game/world/hosts/item_use.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/party/party_menu.h"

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

    /// The first generation's cartridges have their own words.
    void refuse(std::string_view run, std::string_view name, const char* otherwise) const {
        menu.open<MenuMessage>(
            menu.gen1() ? menu.data().texts().special_text(run, name) : std::string(otherwise),
            LetterSpeed::OPTION);
    }

    void ask() const {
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
        if (menu.gen1() && to == from) {
            return;
        }
        const SharedHealth shared = transfer_health(menu.host(), from, to);
        if (!shared) {
            refuse("item_use", "no_effect", "That can't be used\non this #MON.");
            return;
        }
        menu.party_changed();
        run_bar(from, [*this, to, restored = shared.restored] {
            run_bar(to, [*this, to, restored] { tell(to, restored); });
        });
    }

    void run_bar(int index, std::function<void()> then) const {
        menu.play(Gen2Sfx::SFX_POTION, true);
        party.run_hp(index, std::move(then));
    }

    void tell(int to, int restored) const {
        constexpr int READING_FRAMES = 50;
        const std::string name = display_name(member(to), menu.data());
        party.mark(-1);
        menu.open<MenuMessage>(
                item_line(menu.data(), 0, name, {.healed = restored}),
                [*this] {
                    end();
                    party.reload();
                },
                LetterSpeed::INSTANT)
            .end_silently(false);
        if (menu.gen1()) {
            menu.hold(READING_FRAMES, {});
        }
    }
};

} // namespace

void share_health(MenuScreen& menu, PartyMenu& party, int member) {
    const Sharing sharing{menu, party, member};
    const Gen2SaveMon& mon = sharing.member(member);
    const int fifth = one_fifth_max_hp(menu.data(), mon);
    if (fifth == 0 || mon.hp <= fifth) {
        sharing.refuse("field_move", "not_healthy_enough", "Not enough HP!");
    } else {
        sharing.ask();
    }
}

} // namespace tavrel
