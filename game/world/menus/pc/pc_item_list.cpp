/*
 * Runs the list of items stored in the PC, for withdrawing or tossing them. A chosen item goes
 * through choose(), which may ask for a quantity, then for tossing through a confirmation, and
 * ends in finish(), which changes the stored items, reads the list again and reports. The row at
 * index count() is CANCEL, so the cursor may stand one past the last item. Rows are copies of the
 * state, and reload() must follow each change to it.
 */
#include "game/world/menus/pc/pc_item_list.h"

#include <algorithm>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/screens/household_data.h"
#include "game/import/text/text_filling.h"
#include "game/input/vell_button.h"
#include "game/world/hosts/bag.h"
#include "game/world/hosts/shop.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/pc/pc_rules.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/pack/pack_actions.h"

namespace tavrel {
namespace {

std::string called(const MenuScreen& menu) {
    const std::string& player = menu.world().player.name;
    return player.empty() ? "PLAYER" : player;
}

/// What the PC of a centre calls the player's own.
std::string players_pc_title(const MenuScreen& menu) {
    return filled(menu.data().household().vellcenter_pc_row("players_pc"), {},
                  {{"<PLAYER>", called(menu)}});
}

} // namespace

std::string pc_text(const MenuScreen& menu, std::string_view name, std::string_view item,
                    int quantity) {
    // Without an item the text is filled with the player's name alone, and the quantity is
    // ignored.
    const std::vector<Filling> values =
        item.empty() ? std::vector<Filling>() : std::vector<Filling>{item, quantity};
    return filled(menu.data().household().vellcenter_pc_text(name), values,
                  {{"<PLAYER>", called(menu)}});
}

PcItemList::PcItemList(MenuScreen& menu, Purpose purpose, Place& place)
    : MenuPart(menu),
      purpose_(purpose),
      place_(place),
      page_(Gen2WorldServicePage::from_data(menu.data(), menu.frame_style())) {
    reload();
    open_at_place();
}

// The caller's place keeps the scroll and the row within the window, not the index. One is added
// to the count for CANCEL.
void PcItemList::open_at_place() {
    const auto [scroll, cursor] =
        Gen2MenuBox::reopened_at(place_.scroll, place_.row, count() + 1, WINDOW);
    scroll_ = scroll;
    cursor_ = cursor;
    menu().redraw();
}

// Indexes may be stale after a change, so a held row is let go, and move(0) brings cursor and
// scroll back into a list that may have become shorter.
void PcItemList::reload() {
    items_ = Gen2WorldPC::item_rows(menu().data(), menu().host().state().values().pc_items);
    held_ = -1;
    move(0);
    menu().redraw();
}

const PcItemList::ItemRow* PcItemList::item() const {
    return cursor_ < count() ? &items_[static_cast<std::size_t>(cursor_)] : nullptr;
}

void PcItemList::move(int delta) {
    const ListPosition before{cursor_, scroll_};
    cursor_ = std::clamp(cursor_ + delta, 0, count());
    // The first clamp keeps the cursor inside the window, the second keeps the window inside the
    // list with CANCEL. Were WINDOW 4, with ten items, moving from row 3 to row 4 would turn
    // scroll 0 into 1, and the scroll could reach 10 + 1 - 4 = 7 at most.
    scroll_ = std::clamp(scroll_, cursor_ - WINDOW + 1, cursor_);
    scroll_ = std::clamp(scroll_, 0, std::max(count() + 1 - WINDOW, 0));
    // A move of 0 comes from reload() and not from a button, so it is not reported as a press.
    if (delta != 0) {
        Gen2ScrollingMenu::after_press(menu().game().services.input, menu().data(), before,
                                       {cursor_, scroll_});
    }
}

bool PcItemList::press(Button button) {
    if (const int step = list_step(button); step != 0) {
        move(step);
    } else if (button == Button::SELECT) {
        sort();
    } else if (button == Button::A || button == Button::B) {
        menu().play(Gen2Sfx::SFX_READ_TEXT_2);
        // While a row is held, A puts it down through sort() as SELECT does, and B lets go of it
        // without leaving the list.
        if (held_ < 0) {
            leave_for(button == Button::A ? item() : nullptr);
        } else if (button == Button::A) {
            sort();
        } else {
            held_ = -1;
        }
    }
    return true;
}

void PcItemList::leave_for(const ItemRow* chosen) {
    // The place is noted before the list is left or a dialog opens, with the row counted from the
    // top of the window: scroll 3 and cursor 5 are kept as 3 and 2.
    place_ = {scroll_, cursor_ - scroll_};
    if (chosen) {
        // Passes a copy, because the pointer leads into items_, which reload() fills anew.
        choose(ItemRow(*chosen));
    } else {
        close();
    }
}

void PcItemList::sort() {
    if (Gen2WorldBagHost::sort_rows(menu().host(), items_, cursor_, held_, true)) {
        // The new order is read back from the state, which also clears the held row.
        reload();
        MenuScreen& screen = menu();
        screen.play(Gen2Sfx::SFX_SWITCH_MIRELK, true);
        // The second sound waits for the first. It captures the menu and not this part, so it does
        // not depend on the list still being open.
        screen.hold_for_sound([&screen] { screen.play(Gen2Sfx::SFX_SWITCH_MIRELK, true); });
    }
}

void PcItemList::choose(const ItemRow& row) {
    const bool tossing = purpose_ == Purpose::TOSS;
    // Items that cannot be tossed skip the question of quantity: tossing is refused with a
    // message, withdrawing takes one.
    if (!Gen2WorldPack::can_toss(menu().data(), row.item)) {
        if (tossing) {
            menu().open<MenuMessage>("That's too impor-\ntant to toss out!", LetterSpeed::OPTION);
        } else {
            finish(row, 1); // there is only one
        }
        return;
    }
    menu().open<MenuQuantity>(
        tossing ? filled("Toss out how many\n%s(S)?", {row.name})
                : pc_text(menu(), "how_many_withdraw", row.name),
        Gen2MenuBox::from_coords(15, 9, 19, 11, Gen2MenuBox::STATICMENU_NO_TOP_SPACING),
        row.quantity,
        [this, row, tossing](int quantity) {
            if (quantity > 0) {
                tossing ? ask_to_toss(row, quantity) : finish(row, quantity);
            }
        },
        MenuQuantity::Price{}, LetterSpeed::OPTION);
}

void PcItemList::ask_to_toss(const ItemRow& row, int quantity) {
    menu().open<MenuQuestion>(filled("Throw away %d\n%s(S)?", {quantity, row.name}),
                              [this, row, quantity](bool yes) {
                                  if (yes) {
                                      finish(row, quantity);
                                  }
                              });
}

// Carries out the change and picks the message from its result: lack of room first, then other
// refusals, then success by purpose. The list is read again before the message opens, so what lies
// beneath it is already up to date, even after a refusal.
void PcItemList::finish(const ItemRow& row, int quantity) {
    const bool tossing = purpose_ == Purpose::TOSS;
    const Result done = tossing ? Gen2WorldPC::toss(menu().host(), row.item, quantity)
                                : Gen2WorldPC::withdraw(menu().host(), row.item, quantity);
    const bool no_room = done.reason == refusals::PACK_FULL ||
                         done.reason == refusals::POCKET_FULL ||
                         done.reason == refusals::ITEM_STACK_FULL;
    const std::string text = no_room   ? pc_text(menu(), "no_room_withdraw")
                             : !done   ? unsaved_or(done.reason, "Refused: " + done.reason)
                             : tossing ? filled("Discarded\n%s(S).", {row.name})
                                       : pc_text(menu(), "withdrew", row.name, quantity);
    reload();
    menu().open<MenuMessage>(text, LetterSpeed::OPTION);
}

void PcItemList::close() {
    // The menu is fetched before closing, since this part may not be there afterwards for the
    // fade.
    MenuScreen& screen = menu();
    screen.close(*this);
    screen.fade_from_page();
}

std::vector<Layer> PcItemList::layers(const MenuOver& over) const {
    if (!page_) {
        return {};
    }
    Gen2WorldServicePage::Menu list;
    list.content.cursor = cursor_ - scroll_;
    list.content.hollow = over.speech;
    std::vector<int> quantities;
    // Runs up to and including count(), which gives the CANCEL row: two items fill the indexes 0
    // and 1, and CANCEL stands at 2. It and items that cannot be tossed get -1 in place of a
    // quantity.
    for (int index = scroll_; index <= count() && index < scroll_ + WINDOW; ++index) {
        const ItemRow* row = index < count() ? &items_[static_cast<std::size_t>(index)] : nullptr;
        list.content.items.push_back(row ? row->name : "CANCEL");
        quantities.push_back(
            row && Gen2WorldPack::can_toss(menu().data(), row->item) ? row->quantity : -1);
    }
    list.box = Gen2MenuBox::scrolling_menu(4, 1, 18, 10, {0, 0, 20, 12});
    list.box.show_scroll(scroll_, count(), WINDOW).show_quantities(8, std::move(quantities));
    // The hollow arrow marks the held row as long as it is scrolled into the window.
    if (held_ >= scroll_ && held_ < scroll_ + WINDOW) {
        list.content.extras.push_back({"▷", list.box.cursor_position(held_ - scroll_)});
    }

    Gen2WorldServicePage::View view;
    view.clear = true;
    view.menu = std::move(list);
    view.box = over.speech;
    // On CANCEL there is no item to describe, so the title of the player's PC stands there.
    const ItemRow* chosen = item();
    view.message = chosen ? Gen2WorldPack::row_description(menu().data(), chosen->item)
                          : players_pc_title(menu());
    std::vector<Layer> layers = page_->layers(view);

    MenuOver menus = over;
    // The page already has the speech through view.box, so it is taken out here to keep add_over()
    // from getting it a second time.
    menus.speech = nullptr;
    add_over(layers, menu(), menus);
    return layers;
}

} // namespace tavrel
