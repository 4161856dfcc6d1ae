/*
 * Runs the list of the pack: it keeps a cursor and a scroll position for each pocket, moves rows
 * about and hands the chosen item to a callback or to the item menu. `reload` rebuilds the pockets
 * from the world's items and has to follow a change to them. `settle` follows changes of cursor or
 * pocket, brings them into range and stores the place in the world, where the next pack picks it
 * up. While `held_` is not -1 a row is being moved, and A, B and turning behave differently.
 * Drawing is left to `face_`.
 */
#include "game/world/menus/pack/pack_menu.h"

#include <algorithm>

#include "game/core/mod_hooks.h"
#include "game/core/mods/mod_menus.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/input/vell_button.h"
#include "game/world/hosts/bag.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/pack/item_menu.h"
#include "game/world/menus/pack/pack_menu_habits.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/pack/pack_habits.h"
#include "game/world/state/world_state.h"

namespace tavrel {
PackMenu::PackMenu(MenuScreen& menu, Errand errand, Choose choose)
    : MenuPart(menu),
      errand_(errand),
      choose_(std::move(choose)),
      habits_(PackMenuHabits::of(menu.data())),
      face_(PackFace::make(menu)) {
    place_ = menu.world().menus.pack.value_or(PackPlace{});
    if (is_service()) {
        // A service starts in the first pocket; `settle` takes care that the remembered pocket
        // survives this.
        place_.pocket = 0;
    }
    reload();
}

void PackMenu::reload() {
    pockets_ = Gen2WorldPack::build(menu().data(), menu().world().state->values().items,
                                    pockets_of_mods(*menu().world().mods));
    // Pockets may have come or gone since the place was stored. New ones start at 0, and the
    // pocket number is clamped, which needs at least one pocket.
    place_.cursors.resize(pockets_.size());
    place_.scroll.resize(pockets_.size());
    place_.pocket = std::clamp(place_.pocket, 0, static_cast<int>(pockets_.size()) - 1);
    // A held row is an index into the old rows and means nothing in the new ones.
    held_ = -1;
    settle();
    menu().redraw();
}

int& PackMenu::cursor() {
    return place_.cursors[static_cast<std::size_t>(place_.pocket)];
}
int PackMenu::cursor() const {
    return place_.cursors[static_cast<std::size_t>(place_.pocket)];
}
int& PackMenu::scroll() {
    return place_.scroll[static_cast<std::size_t>(place_.pocket)];
}
int PackMenu::scroll() const {
    return place_.scroll[static_cast<std::size_t>(place_.pocket)];
}
const Gen2WorldPack::PocketRows& PackMenu::pocket() const {
    return pockets_[static_cast<std::size_t>(place_.pocket)];
}

// Null on the row after the last item, where the cursor may also stand.
const PackMenu::ItemRow* PackMenu::item() const {
    return cursor() < rows() ? &pocket().items[static_cast<std::size_t>(cursor())] : nullptr;
}

/// Keeps the cursor in the list and the list in the window, and has the world remember both.
void PackMenu::settle() {
    const int window = face_->cursor_rows();
    // The upper limit is `rows()` and not one less, because the cancel row follows the items.
    cursor() = std::clamp(cursor(), 0, rows());
    // Moves the window just far enough to show the cursor, then keeps it from running past the
    // cancel row. With a window of 5, 10 items, cursor 7 and scroll 0, the scroll becomes 3; on
    // the cancel row, 10, it becomes 6, the largest allowed.
    scroll() = std::clamp(scroll(), cursor() - (window - 1), cursor());
    scroll() = std::clamp(scroll(), 0, std::max(rows() + 1 - window, 0));

    std::optional<PackPlace>& memory = menu().world().menus.pack;
    // Read before the memory is overwritten: a service stores its cursors but leaves the
    // remembered pocket alone.
    const int pocket = is_service() && memory ? memory->pocket : place_.pocket;
    memory = place_;
    memory->pocket = pocket;
}

bool PackMenu::select(int item) {
    for (std::size_t pocket = 0; pocket < pockets_.size(); ++pocket) {
        const auto& items = pockets_[pocket].items;
        const auto row = std::ranges::find(items, item, &ItemRow::item);
        if (row != items.end()) {
            // The pocket has to be set first, since `cursor` and `scroll` refer to the current
            // one. If the item is nowhere, nothing changes.
            place_.pocket = static_cast<int>(pocket);
            cursor() = static_cast<int>(row - items.begin());
            scroll() = 0;
            settle();
            return true;
        }
    }
    return false;
}

void PackMenu::read_money() {
    // The amount is a copy, so it has to be read again after the money changes.
    money_ = menu().world().state->values().money.of(WorldValues::YOUR_MONEY);
    menu().redraw();
}

// Buttons

bool PackMenu::press(Button button) {
    const Point step = VellButton::vector(button);
    if (step.y != 0) {
        move(step.y);
    } else if (step.x != 0) {
        turn(step.x);
    } else if (button == Button::SELECT) {
        sort();
    } else if (button == Button::A || button == Button::B) {
        menu().play(Gen2Sfx::SFX_READ_TEXT_2);
        if (button == Button::A) {
            choose();
        } else {
            leave();
        }
    }
    return button != Button::START;
}

void PackMenu::move(int delta) {
    // Taken before `settle`, which may hold the cursor at either end, so both positions can be
    // equal.
    const ListPosition before{cursor(), scroll()};
    cursor() += delta;
    settle();
    if (pocket().pocket != Gen2WorldPack::POCKET_TM_HM) {
        Gen2ScrollingMenu::after_press(menu().game().services.input, menu().data(), before,
                                       {cursor(), scroll()});
    }
}

void PackMenu::turn(int delta) {
    const int count = static_cast<int>(pockets_.size());
    if (count < 2 || held_ >= 0) {
        return; // the first generation has only those of mods beside its own
    }
    // Adding the count keeps the remainder from going negative: from pocket 0 of 3, a step of -1
    // gives 2.
    place_.pocket = (place_.pocket + delta + count) % count;
    menu().play(Gen2Sfx::SFX_SWITCH_POCKETS);
    settle();
}

/// Picks a row up, or puts it down. Machines always lie by number.
void PackMenu::sort() {
    if (errand_ != Errand::NONE || pocket().pocket == Gen2WorldPack::POCKET_TM_HM) {
        return;
    }
    if (Gen2WorldBagHost::sort_rows(menu().host(), pocket().items, cursor(), held_)) {
        reload();
        if (habits_.sorting_is_heard) {
            menu().play(Gen2Sfx::SFX_SWITCH_MIRELK, true);
            MenuScreen& screen = menu();
            // The callback keeps the screen and not this menu, so it does not depend on the pack
            // still being there.
            screen.hold_for_sound([&screen] { screen.play(Gen2Sfx::SFX_SWITCH_MIRELK, true); });
        }
    }
}

void PackMenu::choose() {
    const ItemRow* chosen = item();
    // A held row comes first, so A puts it down even on the cancel row, which otherwise leaves the
    // pack.
    if (held_ >= 0) {
        sort();
    } else if (!chosen) {
        leave();
    } else if (choose_) {
        choose_(*this, *chosen);
    } else {
        open_item_menu(menu(), *this, *chosen);
    }
}

void PackMenu::leave() {
    // The first B merely lets go of the held row; the pack stays open.
    if (held_ >= 0) {
        held_ = -1;
        return;
    }
    MenuScreen& screen = menu();
    // Closing may end the life of this menu, so the callback, the screen and the fade are taken
    // into locals first and no member is touched afterwards.
    const auto closed = std::move(closed_);
    const bool faded = errand_ == Errand::NONE || errand_ == Errand::STORE;
    screen.close(*this);
    if (faded) {
        screen.fade_from_page();
    }
    if (closed) {
        closed();
    }
}

std::vector<Layer> PackMenu::layers(const MenuOver& over) const {
    // The pocket goes in by reference and the view lives for this call, so the face must not keep
    // it.
    return face_->layers({.pocket = pocket(),
                          .pocket_place = place_.pocket,
                          .cursor = cursor(),
                          .scroll = scroll(),
                          .held = held_,
                          .money = money_,
                          .money_beside_texts = money_beside_texts_},
                         over);
}

std::vector<Gen2WorldPack::ModPocket> pockets_of_mods(ModHooks& mods) {
    std::vector<Gen2WorldPack::ModPocket> pockets;
    for (const ModMenus::Pocket& pocket : mods.menus().pack_pockets()) {
        pockets.push_back({pocket.number, pocket.label});
    }
    return pockets;
}

} // namespace tavrel
