/*
 * Offers the actions for one item of the pack and carries out tossing and registering, while using
 * and giving are passed on. Tossing is a chain of callbacks: a quantity, a question, then the
 * change in the bag and a message with its outcome. The pack page stays open below throughout, so
 * it is reloaded after a toss. Wordings and box positions depend on the edition's data.
 */
#include "game/world/menus/pack/item_menu.h"

#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/import/text/text_filling.h"
#include "game/world/hosts/bag.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/pack/item_use_menu.h"
#include "game/world/menus/pack/pack_texts.h"
#include "game/world/menus/party/giving.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/pack/pack_actions.h"

namespace tavrel {
namespace {

using Gen2WorldPack::Action;

// Grows upwards from a fixed bottom edge, two tiles to a row. Three rows start 6 above `bottom`,
// while the full five start 10 above `full_bottom`.
Gen2MenuBox box_of(const PackMenuHabits::ItemMenu& place, int rows) {
    constexpr int ALL_ROWS = 5;
    const int bottom = rows == ALL_ROWS ? place.full_bottom : place.bottom;
    return Gen2MenuBox::from_coords(
        place.left, bottom - 2 * rows, place.right, bottom,
        Gen2MenuBox::STATICMENU_CURSOR | Gen2MenuBox::STATICMENU_NO_TOP_SPACING);
}

} // namespace

// The quantity goes in ahead of the item's name, so a wording that has both must expect them in
// that order. A negative quantity is left out, but 0 is filled in.
std::string pack_text(const MenuScreen& menu, Wording PackWords::*which, std::string_view item,
                      int quantity) {
    std::vector<Filling> values;
    if (quantity >= 0) {
        values.emplace_back(quantity);
    }
    if (!item.empty()) {
        values.emplace_back(item);
    }
    return filled((PackWords::of(menu.data()).*which).in(menu.data()), values,
                  {{"<PLAYER>", menu.world().player.name}});
}

bool has_no_menu(const GameData& data, int item) {
    return PackMenuHabits::of(data).bicycle_has_no_menu &&
           Gen2WorldPack::field_effect(data, item) == Gen2WorldPack::FieldEffect::BICYCLE;
}

void open_item_menu(MenuScreen& menu, PackMenu& pack, const PackMenu::ItemRow& item) {
    const PackMenuHabits& habits = PackMenuHabits::of(menu.data());
    // Tested before the box is built, so such an item never shows a list.
    if (has_no_menu(menu.data(), item.item)) {
        use_item_from(menu, pack, item.item);
        return;
    }
    const std::vector<Action> actions = Gen2WorldPack::item_submenu(menu.data(), item.item);
    std::vector<std::string> labels;
    for (const Action action : actions) {
        labels.emplace_back(Gen2WorldPack::label_of(action));
    }
    const Gen2MenuBox box = box_of(habits.item_menu, static_cast<int>(actions.size()));
    // The labels were made from `actions` in order, so the chosen row indexes it directly. The row
    // of the pack is copied, as the callback runs after this function has returned.
    menu.open<MenuChoice>(box, labels, [&menu, &pack, actions, item](int chosen) {
        // Backing out gives a negative row and is treated like QUIT, which keeps it from being
        // used as an index.
        const Action action = chosen < 0 ? Action::QUIT : actions[static_cast<std::size_t>(chosen)];
        switch (action) {
            case Action::USE:
                return use_item_from(menu, pack, item.item);
            case Action::GIVE:
                return give_item_from(menu, pack, item.item);
            case Action::TOSS:
                return ask_how_many_to_toss(menu, pack, item);
            case Action::SELECT:
                return register_item_from(menu, item.item);
            case Action::QUIT:
                return;
        }
    });
}

void ask_how_many_to_toss(MenuScreen& menu, PackMenu& pack, const PackMenu::ItemRow& item) {
    // Refused before a quantity is asked for, so the player does not go through the questions in
    // vain.
    if (!Gen2WorldPack::can_toss(menu.data(), item.item)) {
        menu.open<MenuMessage>(pack_text(menu, &PackWords::too_important));
        return;
    }
    const auto toss = [&menu, &pack, item](int quantity) {
        const Result tossed = Gen2WorldBagHost::toss(menu.host(), item.item, quantity);
        // Reloaded before the message opens, so the pack below it already shows the new quantity.
        // This happens after a failure too.
        pack.reload();
        menu.open<MenuMessage>(tossed ? pack_text(menu, &PackWords::tossed, item.name)
                                      : unsaved_or(tossed.reason, "Could not throw that away (" +
                                                                      tossed.reason + ")."));
    };
    // Takes a copy of `toss`, and the quantity box takes a copy of this in turn, so the chain does
    // not depend on the locals of this function.
    const auto ask = [&menu, item, toss](int quantity) {
        const PackMenuHabits& habits = PackMenuHabits::of(menu.data());
        MenuQuestion& question = menu.open<MenuQuestion>(
            pack_text(menu, &PackWords::toss_them, item.name, quantity),
            [toss, quantity](bool yes) {
                if (yes) {
                    toss(quantity);
                }
            },
            habits.tossing_speed);
        if (habits.tossing_waits_for_press) {
            question.wait_for_press();
        }
    };
    menu.open<MenuQuantity>(pack_text(menu, &PackWords::how_many_to_toss),
                            Gen2MenuBox::from_coords(15, 9, 19, 11, 0), item.quantity,
                            [ask](int quantity) {
                                // Zero or less ends the talk without a question, and nothing is
                                // tossed.
                                if (quantity > 0) {
                                    ask(quantity);
                                }
                            });
}

void register_item_from(MenuScreen& menu, int item) {
    const Result registered = Gen2WorldBagHost::register_item(menu.host(), item);
    if (registered) {
        // Only success is heard. An item that cannot be registered has its own text, and other
        // failures show their reason unless unsaved_or() has words for it.
        menu.play(Gen2Sfx::SFX_FULL_HEAL, true);
        menu.open<MenuMessage>(Gen2WorldPack::registered_text(menu.data().items().item(item).name));
    } else if (registered.reason == refusals::ITEM_CANNOT_BE_REGISTERED) {
        menu.open<MenuMessage>(std::string(Gen2WorldPack::CANT_REGISTER_TEXT));
    } else {
        menu.open<MenuMessage>(
            unsaved_or(registered.reason, "Could not register that (" + registered.reason + ")."));
    }
}

} // namespace tavrel
