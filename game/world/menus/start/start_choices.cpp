/*
 * Carries out what the rows of the START menu stand for. Each function takes the menu's screen and
 * either opens another part on it or leaves it with an exit that tells the caller what comes next.
 * Choices that would end something ask first and leave on YES.
 */
#include "game/world/menus/start/start_choices.h"

#include "game/data/game_data.h"
#include "game/gen1/layout/cable_club.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/pack/item_menu.h"
#include "game/world/menus/party/field_move_menu.h"
#include "game/world/menus/start/options_part.h"
#include "game/world/menus/start/save_menu.h"
#include "game/world/overworld/overworld.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

// NO has no action of its own. The answer is heard later, so the callback holds the screen, which
// outlives this call, and not `start`.
void ask(const StartMenu& start, const std::string& text, MenuExit::Kind if_yes) {
    MenuScreen& screen = start.menu();
    screen.open<MenuQuestion>(text, [&screen, if_yes](bool yes) {
        if (yes) {
            screen.leave({if_yes});
        }
    });
}

} // namespace

void open_party(StartMenu& start) {
    MenuScreen& screen = start.menu();
    // A missing party and an empty one get the same message.
    if (const auto& party = screen.world().party; party && party->count() > 0) {
        screen.leave({MenuExit::PARTY});
    } else {
        screen.open<MenuMessage>(pack_text(screen, &PackWords::no_creatures), LetterSpeed::OPTION);
    }
}

void open_pack(StartMenu& start) {
    MenuScreen& screen = start.menu();
    // In the cable club the pack stays shut and a message says so.
    if (screen.world().state->link_session.gen1_link_state ==
        Gen1Layout::LINK_STATE_IN_CABLE_CLUB) {
        screen.open<MenuMessage>(pack_text(screen, &PackWords::not_in_cable_club),
                                 LetterSpeed::OPTION);
    } else {
        screen.fade_to_page([&screen] { screen.open<PackMenu>(); });
    }
}

void open_saving(StartMenu& start) {
    start.menu().open<SaveMenu>(start);
}

void open_options(StartMenu& start) {
    MenuScreen& screen = start.menu();
    // `start` is held by reference too, so the menu has to be there still when the callback runs.
    screen.fade_to_page([&screen, &start] { screen.open<OptionsPart>(start); });
}

void open_field_moves(StartMenu& start) {
    start.menu().open<FieldMoveMenu>(start, start.field_move_row);
}

void open_mods(StartMenu& start) {
    // The place is kept in the START menu and handed to each ModsPart opened from here.
    start.menu().open<ModsPart>(start.page(), start.mods_place);
}

void ask_about_contest(StartMenu& start) {
    ask(start, "Would you like to\nend the Contest?", MenuExit::QUIT_CONTEST);
}

void ask_to_quit(StartMenu& start) {
    const MenuWorld& game = start.menu().game();
    // `unsaved` may be unset, which counts as nothing to lose. On NO nothing is left to do, as the
    // START menu is still open below.
    if (game.unsaved && game.unsaved()) {
        ask_about_loss(start.menu(), [] {});
    } else {
        ask(start, "Would you like to\nquit this game?", MenuExit::LAUNCHER);
    }
}

// `stay` has to hold a function, even an empty lambda: it is called unchecked on NO, and an empty
// std::function would throw.
void ask_about_loss(MenuScreen& screen, std::function<void()> stay) {
    const std::string text = "What you did since\nthe last save will" +
                             std::string(Gen2TextStream::SCROLL_BREAK) + "be lost. Quit?";
    screen
        .open<MenuQuestion>(text,
                            [&screen, stay = std::move(stay)](bool yes) {
                                yes ? screen.leave({MenuExit::LAUNCHER}) : stay();
                            })
        .start_on_no(); // a second press in a hurry loses nothing
}

} // namespace tavrel
