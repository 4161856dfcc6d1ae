/*
 * Shows the moves of one party member and lets the player reorder them, or pick one when the
 * opener passed a callback. Without a callback the first A picks a move up, the second swaps it
 * with the row under the cursor, and B puts it back or closes. member_ refers to the opener's own
 * number, so paging to a neighbour moves that too. layers() reads the save anew on each call, so a
 * swap needs no copy to be kept in step.
 */
#include "game/world/menus/party/move_menu.h"

#include <algorithm>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_data.h"
#include "game/growth/stored_mon.h"
#include "game/input/vell_button.h"
#include "game/save/save_data.h"
#include "game/world/menus/menu_screen.h"

namespace tavrel {

MoveMenu::MoveMenu(MenuScreen& menu, int& member)
    : MenuPart(menu),
      member_(member),
      page_(Gen2MoveScreenPage::from_data(menu.data(), menu.frame_style())) {}

MoveMenu::MoveMenu(MenuScreen& menu, int& member, std::function<void(int)> chosen)
    : MoveMenu(menu, member) {
    chosen_ = std::move(chosen);
}

Gen2SaveMon& MoveMenu::mon() const {
    return menu().game().save->party[static_cast<std::size_t>(member_)];
}

// Counts up to the first 0, which stands for an empty slot: {33, 45, 0, 0} gives 2. A list without
// a 0 counts in full.
int MoveMenu::move_count() const {
    const auto& moves = mon().moves;
    return static_cast<int>(std::ranges::find(moves, 0) - moves.begin());
}

// way must be -1 or 1, as it is also the loop's step. With an egg at index 1, going right from 0
// gives 2. While a move is to be picked, -1 keeps the page on its member.
int MoveMenu::neighbour(int way) const {
    if (chosen_) {
        return -1;
    }
    const auto& party = menu().game().save->party;
    for (int index = member_ + way; index >= 0 && index < std::ssize(party); index += way) {
        if (!party[static_cast<std::size_t>(index)].is_egg) {
            return index;
        }
    }
    return -1;
}

bool MoveMenu::press(Button button) {
    if (chosen_ && (button == Button::A || button == Button::B)) {
        close_with(button == Button::A ? row_ : -1);
        return true;
    }
    if (button == Button::A || button == Button::B) {
        menu().play(Gen2Sfx::SFX_READ_TEXT_2, true);
        menu().hold_for_sound([this, button] { button == Button::A ? choose() : go_back(); });
        return true;
    }
    const Point way = VellButton::vector(button);
    if (way.y != 0) {
        // max() keeps the upper bound at 0 for a member without moves, since clamp() must not get
        // an upper bound below the lower one.
        row_ = std::clamp(row_ + way.y, 0, std::max(move_count() - 1, 0));
        return true;
    }
    // held_ is a slot of this member, so paging waits until the move is put down.
    const int next = way.x != 0 && held_ < 0 ? neighbour(way.x) : -1;
    if (next < 0) {
        return false;
    }
    member_ = next;
    row_ = 0;
    return true;
}

void MoveMenu::close_with(int slot) {
    // close() may end this part's life, so the callback is moved to a local before it.
    const auto chosen = std::move(chosen_);
    menu().close(*this);
    chosen(slot);
}

void MoveMenu::choose() {
    if (held_ < 0) {
        held_ = row_;
        return;
    }
    if (held_ != row_) {
        mon().swap_move_slots(held_, row_);
        menu().party_changed();
    }
    held_ = -1;
    MenuScreen& screen = menu();
    screen.play(Gen2Sfx::SFX_SWITCH_MIRELK, true);
    screen.hold_for_sound([&screen] {
        screen.play(Gen2Sfx::SFX_SWITCH_MIRELK, true);
        screen.hold_for_sound({});
    });
}

void MoveMenu::go_back() {
    if (held_ >= 0) {
        row_ = held_;
        held_ = -1;
        return;
    }
    menu().close(*this);
}

void MoveMenu::move_icon() {
    const int before = Gen2MoveScreenPage::icon_after(frames_++);
    if (Gen2MoveScreenPage::icon_after(frames_) != before) {
        menu().redraw();
    }
}

std::vector<Layer> MoveMenu::layers(const MenuOver& /*over*/) const {
    if (!page_) {
        return {};
    }
    const GameData& data = menu().data();
    const Gen2SaveMon& shown = mon();
    Gen2MoveScreenPage::View view;
    view.species = shown.species;
    view.level = shown.level;
    view.hp = shown.hp;
    view.max_hp = max_hp(shown, data);
    view.nickname = display_name(shown, data);
    view.previous = neighbour(-1) >= 0;
    view.next = neighbour(1) >= 0;
    for (int slot = 0; slot < move_count(); ++slot) {
        const auto place = static_cast<std::size_t>(slot);
        view.moves.push_back({data.moves().move(shown.moves[place]).name, shown.pp[place],
                              max_pp(shown, data, slot)});
    }
    view.cursor = row_;
    view.held = held_;
    if (move_count() > 0) {
        const Move& move = data.moves().move(shown.moves[static_cast<std::size_t>(row_)]);
        view.type = data.types().type(move.type).name;
        view.description = move.description;
        view.power = move.power;
    }
    view.icon = Gen2MoveScreenPage::icon_after(frames_);
    return {{share(page_->picture(view))}};
}

} // namespace tavrel
