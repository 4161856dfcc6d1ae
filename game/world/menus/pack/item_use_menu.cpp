/*
 * Carries out the USE of one pack item and decides where the player goes next. `use_item_from`
 * asks in turn for a field move, a taught move and the item's field-use kind; the first that
 * applies hands over to the map, the teaching talk, the choice of a member or an effect that needs
 * nobody. The helpers share an `ItemInUse`, which holds references to the screen and the pack, so
 * both must outlive it. `open_registered_item` builds a screen with a pack on it, puts the cursor
 * on the item and goes through the same function.
 */
#include "game/world/menus/pack/item_use_menu.h"

#include "game/battle/screen/battle_words.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/text/number_text.h"
#include "game/gen1/layout/items.h"
#include "game/import/text/text_filling.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_data.h"
#include "game/world/hosts/bag.h"
#include "game/world/hosts/item_use.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/pack/item_menu.h"
#include "game/world/menus/pack/item_on_member.h"
#include "game/world/menus/pack/move_teaching.h"
#include "game/world/menus/pack/pack_texts.h"
#include "game/world/menus/start/start_menu.h"
#include "game/world/menus/start/start_rows.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/decorations.h"
#include "game/world/rules/pack/inventory.h"
#include "game/world/rules/pack/machines.h"
#include "game/world/rules/pack/pack_actions.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

/// From the pack the map comes back first, below the START menu.
void leave_for_map(const ItemInUse& use, const MenuExit& exit) {
    MenuScreen& menu = use.menu;
    if (!menu.below(use.pack)) { // the SELECT button has opened it
        menu.leave(exit);
        return;
    }
    // The callback may run after this function has returned, so the exit is copied into it.
    menu.close(use.pack);
    menu.fade_from_page([&menu, exit] { menu.leave(exit); });
}

void use_on_map(const ItemInUse& use) {
    MenuScreen& menu = use.menu;
    // The use is worked out while the pack is still open, so that a refusal can be read there and
    // the menus stay. It is held by a shared pointer because the exit that carries it is copied
    // into the fade's callback.
    auto done = std::make_shared<FieldItemUse>(use_field_item(menu.host(), menu.world(), use.item));
    if (!*done) {
        use.say_and_end(use.refusal_text(done->reason));
        return;
    }
    // This has to come before the move below, which leaves `done` null.
    done->registered = use.registered;
    leave_for_map(use, {.kind = MenuExit::FIELD_ITEM, .used = std::move(done)});
}

/// A number as texts have it, with blanks before it.
std::string coins(const ItemInUse& use) {
    return filled(pack_text(use.menu, &PackWords::coins),
                  {Filling::digits(padded_number(use.menu.world().state->values().coins, 4))});
}

std::string somebody_elses(const ItemInUse& use) {
    return use.menu.data().texts().text("item_use", "not_yours");
}

std::string points(const ItemInUse& use) {
    const std::string& text = use.menu.data().texts().menu_text("blue_card");
    const int points = use.menu.world().state->values().miravo_card_balance;
    // Without a text in the game data a built-in one is filled with the same number.
    return filled(text.empty() ? "You now have\n<NUM_> points." : text,
                  {Filling::digits(padded_number(points, 2))});
}

/// It stands in the player's room from now on.
std::string trophy(const ItemInUse& use) {
    const int trophy = Gen2WorldPack::trophy_in(use.item);
    // A negative number means that the item holds no trophy. The empty text tells `use_alone` to
    // go on to the general effect, and nothing has been changed by then.
    if (trophy < 0) {
        return {};
    }
    MenuScreen& menu = use.menu;
    Gen2WorldState& state = *menu.world().state;
    // Ownership is set and one item is taken in the same step, before the text is chosen, so a
    // missing text changes nothing of the effect.
    Gen2WorldDecoration::set_owned_by_flag(menu.data(), state, trophy);
    Gen2WorldInventory(menu.data(), state).change_item_quantity(use.item, -1);
    const std::string& player = menu.world().player.name;
    const std::string& text = menu.data().texts().menu_text("sent_trophy_home");
    return text.empty() ? "There was a trophy\ninside!"
                        : filled(text, {player}, {{"<PLAYER>", player}});
}

/// An item that only says something, or opens a page.
struct LoneItem {
    // `use_alone` tries a row with this number for whatever item reaches it, and goes on when its
    // words are empty.
    static constexpr int ANY = 0; ///< `words` says nothing of most

    int item;
    std::string (*words)(const ItemInUse&);
    // Read where `words` is null: the menus are then left for this page.
    MenuExit::Kind page = MenuExit::CLOSED;
};

constexpr LoneItem FIRST_GENERATION[] = {
    {Gen1Layout::ITEM_COIN_CASE, coins},
    {Gen1Layout::ITEM_HOLLICKS_PARCEL, somebody_elses},
    {Gen1Layout::ITEM_TOWN_MAP, nullptr, MenuExit::TOWN_MAP},
    {Gen1Layout::ITEM_VELLDEX, nullptr, MenuExit::VELLDEX},
};

constexpr int BLUE_CARD = 116;
// The row for any item stands last. Item 116 gets its answer from `points`, which is never empty
// thanks to its fallback, and so `trophy` is not asked.
constexpr LoneItem SECOND_GENERATION[] = {
    {Gen2WorldPack::ITEM_COIN_CASE, coins},
    {BLUE_CARD, points},
    {LoneItem::ANY, trophy},
};

std::span<const LoneItem> lone_items(const GameData& data) {
    // The two tables are arrays of different length, so one branch is made a span by hand to give
    // both a common type.
    return data.generation() == RomRegistry::GEN1 ? std::span<const LoneItem>(FIRST_GENERATION)
                                                  : SECOND_GENERATION;
}

/// Items that need nobody: they say something, or keep the weak away.
void use_alone(const ItemInUse& use) {
    MenuScreen& menu = use.menu;
    for (const LoneItem& lone : lone_items(menu.data())) {
        if (lone.item != use.item && lone.item != LoneItem::ANY) {
            continue;
        }
        if (!lone.words) {
            return menu.leave({lone.page});
        }
        // Words end the use here; without them the search goes on and finally falls through to
        // `use_item`.
        if (const std::string words = lone.words(use); !words.empty()) {
            return use.say_and_end(words);
        }
    }
    const ItemUse effect = use_item(menu.host(), use.item);
    if (!effect) {
        use.say_and_end(use.refusal_text(effect.reason));
        return;
    }
    menu.play(Gen2Sfx::SFX_FULL_HEAL);
    const std::string item = menu.data().items().item(use.item).name;
    use.say_and_end(
        filled(BattleWords::of(menu.data()).used_item, {menu.world().player.name, item}));
}

} // namespace

void use_item_from(MenuScreen& menu, PackMenu& pack, int item, bool registered) {
    // This lives no longer than the call, so whatever waits for a later button press needs a copy
    // of it and not a reference.
    const ItemInUse use{menu, pack, item, registered};
    const GameData& data = menu.data();
    // The order of the tests matters: an item with a field move leaves for the map even if it
    // would also teach a move or has a field-use kind.
    if (const int move = data.items().item(item).field_move; move > 0) {
        leave_for_map(use, {MenuExit::FIELD_MOVE, move});
        return;
    }
    if (Gen2WorldTMHM::move_for_item(data, item) > 0) {
        teach_from_machine(menu, pack, item);
        return;
    }
    switch (Gen2WorldPack::field_use_kind(data, item)) {
        case Gen2WorldPack::FIELD_PARTY:
            return use_on_member(use);
        case Gen2WorldPack::FIELD_CURRENT:
            return use_alone(use);
        case Gen2WorldPack::FIELD_CLOSE:
            return use_on_map(use);
        default:
            return use.say_and_end(pack_text(menu, &PackWords::not_now));
    }
}

std::unique_ptr<MenuScreen> open_registered_item(const MenuWorld& game) {
    auto screen = std::make_unique<MenuScreen>(game);
    const int item = Gen2WorldBagHost::registered_item(screen->data(), *screen->world().state);
    // With the START menu below the pack, `leave` leads back there. With a registered item the
    // pack is the first menu of the screen, which `leave_for_map` recognises by finding nothing
    // below it.
    if (item <= 0) {
        screen->open<StartMenu>(); // there the player comes from a pack that stays open
    }
    PackMenu& pack = screen->open<PackMenu>();
    // `select` fails when the registered item is in none of the pockets; the player then reads the
    // same message as with nothing registered.
    if (item > 0 && pack.select(item)) {
        use_item_from(*screen, pack, item, true);
    } else {
        // Where the START menu does not list the pack, the player must not be left standing in it,
        // so the whole screen closes after the message.
        const bool pack_is_shut =
            !Gen2WorldStartMenu::is_listed(Gen2WorldStartMenu::Item::PACK, screen->world());
        // The callback keeps the plain pointer because the owning one is returned to the caller;
        // the screen itself stays at the same address.
        screen->open<MenuMessage>(std::string(Gen2WorldPack::MAY_REGISTER_TEXT),
                                  [menu = screen.get(), pack_is_shut] {
                                      if (pack_is_shut) {
                                          menu->leave();
                                      }
                                  });
    }
    return screen;
}

} // namespace tavrel
