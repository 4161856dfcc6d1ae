/*
 * Opens the menus that the player or a script asks for and carries out what was chosen in them
 * after they have closed. A menu reports its end as a MenuExit, which listeners copy before they
 * close the slot, because the exit goes with the menu. From the START menu, the exits listed in
 * FADED_PAGES lead through a fade to another page, and the rest go to go_on_after once the map is
 * back. Scripts are served through open_service and choose_member, which pass the outcome on to
 * the waiting script.
 */
#include "game/world/screen/player/player_menus.h"

#include <algorithm>
#include <iterator>

#include "game/battle/screen/battle_screen.h"
#include "game/options/options.h"
#include "game/save/save_data.h"
#include "game/world/gear/trainer_card_screen.h"
#include "game/world/hosts/bag.h"
#include "game/world/hosts/requests_host.h"
#include "game/world/hosts/save_summary.h"
#include "game/world/menus/gen1/pc.h"
#include "game/world/menus/pack/item_use_menu.h"
#include "game/world/menus/pack/move_teaching.h"
#include "game/world/menus/party/party_screen.h"
#include "game/world/menus/pc/pc_menu.h"
#include "game/world/menus/shops/mart_menu.h"
#include "game/world/menus/start/mod_page.h"
#include "game/world/menus/start/start_menu.h"
#include "game/world/overworld/encounters/bug_contest.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/rules/pack/machines.h"
#include "game/world/rules/pack/pack_actions.h"
#include "game/world/screen/map/gates.h"
#include "game/world/screen/map/map_fades.h"
#include "game/world/screen/map/map_messages.h"
#include "game/world/screen/map/map_windows.h"
#include "game/world/screen/player/field_item_scene.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/player/player_gear.h"
#include "game/world/screen/player/player_habits.h"
#include "game/world/screen/player/used_field_moves.h"
#include "game/world/screen/scripts/script_menu.h"
#include "game/world/screen/scripts/script_requests.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_saving.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/script_result.h"

namespace tavrel {
namespace {

// Declared ahead: FADED_PAGES needs the address of the first, and go_on_after calls the second,
// which in turn leads back to the START menu.
void open_party_page(WorldStage& stage);
void open_over_start(WorldStage& stage, std::unique_ptr<MenuScreen> opened);

void open_trainer_card(WorldStage& stage) {
    // Serves both as the listener for the card's end and as the way out when there is no card to
    // open.
    const auto back = [&stage] {
        stage.overlays.close(OverlaySlot::TRAINER_CARD);
        close_faded_menu(stage);
        open_player_menu(stage, Button::START); // fades in with the map
    };
    // The card is drawn from the save, so a stage without one is treated like a card that failed
    // to open.
    auto opened = stage.save() ? TrainerCardScreen::open(stage.services, stage.data, *stage.save(),
                                                         stage.world)
                               : nullptr;
    if (!opened) {
        back();
        return;
    }
    TrainerCardScreen& card = stage.overlays.open(OverlaySlot::TRAINER_CARD, std::move(opened));
    stage.overlays.listen(OverlaySlot::TRAINER_CARD, card.closed, back);
}

/// To these the map fades together with the menu that lies over it.
struct FadedPage {
    // What the START menu reports when the player picks the page; open_start searches the table by
    // it.
    MenuExit::Kind exit;
    FadedMenu menu;
    void (*open)(WorldStage& stage);
};

// A kind listed here never gets from the START menu to go_on_after, which is why the same kinds
// just return there. A new page needs its entry in both places.
constexpr FadedPage FADED_PAGES[] = {
    {MenuExit::PARTY, FadedMenu::PARTY, open_party_page},
    {MenuExit::TRAINER_CARD, FadedMenu::TRAINER_CARD, open_trainer_card},
    {MenuExit::VELLDEX, FadedMenu::VELLDEX, open_index},
    {MenuExit::VELLGEAR, FadedMenu::VELLGEAR, open_gear},
    {MenuExit::TOWN_MAP, FadedMenu::TOWN_MAP_ITEM, open_town_map},
};

void go_on_after(WorldStage& stage, const MenuExit& exit) {
    switch (exit.kind) {
        case MenuExit::CLOSED:
        case MenuExit::PARTY:
        case MenuExit::TRAINER_CARD:
        case MenuExit::VELLDEX:
        case MenuExit::VELLGEAR:
        case MenuExit::TOWN_MAP:
            return; // FADED_PAGES
        case MenuExit::QUIT_CONTEST:
            return show_script_results(stage, run_bug_contest_results(stage.world));
        case MenuExit::LAUNCHER:
            // `leave` may be empty, and then nothing happens. The void() gives both branches the
            // same type.
            return stage.leave ? stage.leave() : void();
        case MenuExit::SOFT_RESET:
            return restart(stage);
        case MenuExit::STORAGE:
            return fade_to_menu(
                stage, FadedMenu::PC_ITEM_SCREEN,
                [&stage] {
                    // The storage menu is made only when the fade calls back, so it gets a
                    // MenuWorld of that moment and not of the time when the exit was handled.
                    open_over_start(stage,
                                    PlayerHabits::of(stage.data).open_storage(menu_world(stage)));
                },
                true);
        case MenuExit::PC:
            return open_over_start(stage, PlayerHabits::of(stage.data).open_pc(menu_world(stage)));
        case MenuExit::MOD_PAGE:
            return open_over_start(stage, open_mod_page(menu_world(stage), exit.page));
        case MenuExit::FIELD_ITEM:
            // An exit of this kind has to carry `used`, which is dereferenced here.
            return show_used_item(stage, *exit.used);
        case MenuExit::FIELD_MOVE:
            return use_field_move(stage, exit.move, exit.member);
    }
}

/// The START menu comes back afterwards.
void open_over_start(WorldStage& stage, std::unique_ptr<MenuScreen> opened) {
    // Takes the exit only to fit open_menu and ignores it: however the menu ended, the START menu
    // follows. When nothing could be opened it is called by hand with an empty exit, so both ways
    // end alike.
    const auto back = [&stage](const MenuExit&) {
        close_faded_menu(stage);
        open_player_menu(stage, Button::START);
    };
    if (opened) {
        open_menu(stage, OverlaySlot::SERVICE, std::move(opened), back);
    } else {
        back({});
    }
}

void close_menu(WorldStage& stage, OverlaySlot slot) {
    stage.overlays.close(slot);
    // Done for every menu that closes through here, so callers need neither refresh the party nor
    // ask for a redraw themselves.
    refresh_party(stage);
    stage.redraw = true;
}

void open_start(WorldStage& stage, std::unique_ptr<MenuScreen> opened) {
    MenuScreen& menu = stage.overlays.open(OverlaySlot::START_MENU, std::move(opened));
    stage.overlays.listen(OverlaySlot::START_MENU, menu.closed, [&stage](const MenuExit& exit) {
        const auto* page = std::ranges::find(FADED_PAGES, exit.kind, &FadedPage::exit);
        if (page != std::end(FADED_PAGES)) {
            // The START menu stays open until the fade calls back and is closed only then, right
            // before the page opens. `page` points into a constant table, so it is still valid by
            // that time.
            fade_to_menu(stage, page->menu, [&stage, page] {
                close_menu(stage, OverlaySlot::START_MENU);
                page->open(stage);
            });
            return;
        }
        const MenuExit last = exit; // it goes with the menu
        close_menu(stage, OverlaySlot::START_MENU);
        // What was chosen waits as the continuation of the fade, so it does not begin while the
        // map is still covered.
        close_faded_menu(stage, [&stage, last] { go_on_after(stage, last); });
    });
}

/// The map fades in under the START menu, which goes before anything else happens.
void leave_all_menus(WorldStage& stage, Then done) {
    // Without such a return, or with nothing faded, `done` runs at once. The mark is cleared
    // first, so that nothing later takes the map for faded.
    if (!PlayerHabits::of(stage.data).map_returns_with_start ||
        stage.faded_menu == FadedMenu::NONE) {
        stage.faded_menu = FadedMenu::NONE;
        done();
        return;
    }
    open_player_menu(stage, Button::START);
    close_faded_menu(stage, [&stage, done = std::move(done)] {
        stage.overlays.close(OverlaySlot::START_MENU);
        done();
    });
}

void show_party(WorldStage& stage, std::unique_ptr<MenuScreen> party) {
    open_menu(stage, OverlaySlot::PARTY, std::move(party), [&stage](const MenuExit& exit) {
        if (exit.kind == MenuExit::CLOSED) {
            close_faded_menu(stage);
            open_player_menu(stage, Button::START); // fades in with the map
        } else {
            // Any end but a plain close, such as a field move, happens on the map, so all menus
            // have to go first. The exit is captured by value because the fade may call back after
            // this listener has returned.
            leave_all_menus(stage, [&stage, exit] { go_on_after(stage, exit); });
        }
    });
}

void open_party_page(WorldStage& stage) {
    show_party(stage, open_party(menu_world(stage)));
}

/// The map fades to it for an item that is used on a member.
bool select_opens_party(const WorldStage& stage) {
    const int item = Gen2WorldBagHost::registered_item(stage.data, *stage.world.state);
    // 0 or less means that no item is registered. An item that teaches a move has a move other
    // than 0 and is left out here, even if it is used on the party; open_player_menu then opens it
    // without this fade.
    return item > 0 && Gen2WorldTMHM::move_for_item(stage.data, item) == 0 &&
           Gen2WorldPack::field_use_kind(stage.data, item) == Gen2WorldPack::FIELD_PARTY;
}

} // namespace

MenuWorld menu_world(WorldStage& stage) {
    // Made afresh for each menu, so it carries the save as it is now, which may be null. The two
    // lambdas refer to the stage, so a MenuWorld must not outlive it.
    return {.services = stage.services,
            .api = *stage.api,
            .save = stage.save(),
            .store = stage.game.store,
            .random = stage.encounter_random,
            .write = [&stage] { return save_world(stage); },
            .unsaved = [&stage] { return play_is_unsaved(stage); },
            .transition = &stage.transition};
}

void open_menu(WorldStage& stage, OverlaySlot slot, std::unique_ptr<MenuScreen> opened,
               std::function<void(const MenuExit&)> then) {
    MenuScreen& menu = stage.overlays.open(slot, std::move(opened));
    stage.overlays.listen(slot, menu.closed,
                          [&stage, slot, then = std::move(then)](const MenuExit& exit) {
                              const MenuExit last = exit; // it goes with the menu
                              const auto call = then;
                              // The slot is free before `call` runs, so that it may open the next
                              // menu in it. Both `last` and `call` are locals here and outlive the
                              // closing.
                              close_menu(stage, slot);
                              call(last);
                          });
}

void open_service(WorldStage& stage, std::unique_ptr<MenuScreen> opened,
                  std::function<void()> answered) {
    open_menu(stage, OverlaySlot::SERVICE, std::move(opened),
              [&stage, answered = std::move(answered)](const MenuExit& exit) {
                  // Holds copies of all it needs, since it may run long after this listener: after
                  // a fade, or after the player has read a text. With `answered` given, that alone
                  // is responsible for letting the script go on.
                  const Then go_on = [&stage, answered, value = exit.script_value] {
                      if (answered) {
                          answered();
                      } else {
                          show_script_results(stage, complete_runtime_request(
                                                         stage.world, RuntimeAnswer::of(value)));
                      }
                  };
                  // Three ways to end: without a last text the script goes on after the fade; with
                  // `read_first` the player reads the text on the map before that; otherwise the
                  // text is put into the box at once and stays there while the script goes on.
                  if (exit.last_text.empty()) {
                      close_faded_menu(stage, go_on);
                  } else if (exit.read_first) {
                      close_faded_menu(stage, [&stage, go_on, text = exit.last_text] {
                          show_map_texts(stage, {text}, [&stage, go_on] {
                              stage.text_box.visible = true; // until the script has more to say
                              go_on();
                          });
                      });
                  } else {
                      stage.text_box.take_settings(stage.services.options);
                      stage.text_box.show_text(exit.last_text, false);
                      stage.text_box.visible = true;
                      close_faded_menu(stage, go_on);
                  }
              });
}

void open_player_menu(WorldStage& stage, Button button) {
    // The registered item shares the slot and the listener of the START menu, so its exits are
    // dealt with in the same way.
    const auto use_registered = [&stage] {
        open_start(stage, open_registered_item(menu_world(stage)));
    };
    // Returns before the place sign is hidden, so a SELECT that does nothing leaves the sign
    // alone.
    if (button != Button::START && !PlayerHabits::of(stage.data).select_uses_an_item) {
        return;
    }
    hide_place_sign(stage); // it would look out from under the menu
    if (button == Button::START) {
        open_start(stage, open_start_menu(menu_world(stage)));
    } else if (select_opens_party(stage)) {
        fade_to_menu(stage, FadedMenu::SELECT_PARTY, use_registered);
    } else {
        use_registered();
    }
}

void return_to_party(WorldStage& stage, int member, const std::string& text) {
    // With a party of three, members 0 to 2 open the party screen. For -1 or 3 the text is shown
    // on the map instead, and an empty text shows nothing.
    if (stage.save() && member >= 0 && member < std::ssize(stage.save()->party)) {
        show_party(stage, open_party(menu_world(stage), member, text));
    } else if (!text.empty()) {
        show_map_texts(stage, {text});
    }
}

bool direction_repeats(const WorldStage& stage, Button direction) {
    if (PlayerHabits::of(stage.data).all_menus_repeat ||
        stage.overlays.first_that(OverlayTrait::REPEATS)) {
        return true;
    }
    // A battle in its slot decides by itself; the menus below are not asked any more.
    if (const auto* battle =
            dynamic_cast<const Gen2BattleScreen*>(stage.overlays.host(OverlaySlot::BATTLE))) {
        return battle->repeats_directions();
    }
    // The order counts: the first slot that holds a menu gives the answer, and the later ones are
    // not asked. An empty slot yields null from the cast and is passed over.
    for (const OverlaySlot slot : {OverlaySlot::SERVICE, OverlaySlot::LEVEL_MOVES,
                                   OverlaySlot::START_MENU, OverlaySlot::PARTY}) {
        if (const auto* menu = dynamic_cast<const MenuScreen*>(stage.overlays.host(slot))) {
            return menu->repeats(direction);
        }
    }
    // With no menu open at all a held direction repeats; an open script menu answers for itself.
    return !script_menu_open(stage) || script_menu_repeats(stage);
}

bool open_shop(WorldStage& stage, const requests::Mart& request) {
    auto mart = open_mart(menu_world(stage), request);
    // Noted before the move, after which `mart` is null.
    const bool opened = mart != nullptr;
    if (opened) {
        open_service(stage, std::move(mart));
    }
    return opened;
}

bool open_pc(WorldStage& stage, const requests::Pc& request) {
    const MenuWorld game = menu_world(stage);
    // The comparison relies on the order of the enum: GEN1_MIRELK_CENTER and every mode after it
    // go to the first generation's PC. A mode for the other one must stand before it.
    open_service(stage, request.mode >= requests::Pc::Mode::GEN1_MIRELK_CENTER
                            ? open_gen1_pc(game, request.mode)
                            : open_pc(game, request.mode));
    return true;
}

bool choose_member(WorldStage& stage, const requests::PartySelection& why) {
    // With nobody to choose from, no screen opens and no answer is sent, so the caller has to deal
    // with the false.
    if (!stage.save() || stage.save()->party.empty()) {
        return false;
    }
    const bool given_away = why.routine == requests::Selection::NPC_TRADE;
    // Shared because the selection writes it and the answer reads it, both after this function has
    // returned. It stays -1 if the menu closes without a choice, and that is what choice_of then
    // gets.
    const auto chosen = std::make_shared<int>(-1);
    const auto answer = [&stage, chosen] {
        RuntimeAnswer answer;
        answer.choice = choice_of(stage.data, *stage.save(), *chosen);
        show_answer(stage, complete_request(host_of(stage), answer));
    };
    open_menu(stage, OverlaySlot::PARTY,
              open_party_selection(menu_world(stage), given_away,
                                   [chosen](int member) { *chosen = member; }),
              [&stage, answer](const MenuExit&) { close_faded_menu(stage, answer, false); });
    return true;
}

void offer_level_moves(WorldStage& stage, int member, std::vector<int> moves, Then after) {
    auto menu = std::make_unique<MenuScreen>(menu_world(stage));
    // The menu is opened empty and filled afterwards. The reference is taken before the move and
    // stays good, because only the ownership passes to the overlay, not the object.
    MenuScreen& opened = *menu;
    open_menu(stage, OverlaySlot::LEVEL_MOVES, std::move(menu),
              [after = std::move(after)](const MenuExit&) { after(); });
    // Comes after open_menu, so that the listener is in place before the first move is offered.
    teach_level_moves(opened, member, std::move(moves));
}

} // namespace tavrel
