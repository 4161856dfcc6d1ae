/*
 * Runs the two menus that the player's PC opens for the decorations of the room and for the
 * mailbox. Decorator and Mailbox are small values that are copied into the callbacks of their
 * menus, so they may be temporaries; what the copies have to share lies behind a shared_ptr.
 * Decorator applies each choice at once but rebuilds the map only on leaving. Mailbox leaves the
 * moving of letters to Gen2WorldPC and then renews its list from the save.
 */
#include "game/world/menus/pc/players_room.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/save/save_data.h"
#include "game/world/hosts/bag.h"
#include "game/world/hosts/shop.h"
#include "game/world/menus/menu_list.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/party/letter_part.h"
#include "game/world/menus/party/party_menu.h"
#include "game/world/menus/pc/pc_rules.h"
#include "game/world/overworld/events/event_selection.h"
#include "game/world/overworld/maps/map_reload.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/overworld/people/object_loading.h"
#include "game/world/rules/decorations.h"
#include "game/world/rules/pack/pack_rules.h"

namespace tavrel {

namespace {

constexpr int LIST = Gen2MenuBox::STATICMENU_CURSOR | Gen2MenuBox::STATICMENU_WRAP;

// Keeps the order, since the menus use the picked row as an index into the same rows.
template <typename Rows>
std::vector<std::string> names_of(const Rows& rows) {
    std::vector<std::string> names;
    for (const auto& row : rows) {
        names.emplace_back(row.name);
    }
    return names;
}

int rows_of(const std::vector<std::string>& names) {
    return static_cast<int>(names.size());
}

// Makes a string of its own from the view, as the message stays open after the caller has
// returned.
void say(MenuScreen& menu, std::string_view text, std::function<void()> then = {}) {
    menu.open<MenuMessage>(std::string(text), std::move(then), LetterSpeed::OPTION);
}

/// The room as its decorations are now: its own scripts set them up.
void furnish(Overworld& world) {
    // The order counts: old changes are dropped before the callbacks set up the room, and the
    // objects and their masks are loaded last, to match what the callbacks have left.
    forget_map_changes(world);
    run_map_callbacks_now(world);
    load_objects(world, true);
    load_object_masks(world);
}

/// The decorations of the room, by the places where they stand.
struct Decorator {
    struct Visit {
        bool changed = false;
        const MenuList* rows = nullptr; ///< of a place, while they are in sight
    };
    MenuScreen& menu;
    // One Visit for all copies of this Decorator. Without it, a change noted by apply() in one
    // callback would be unknown to leave() in another.
    std::shared_ptr<Visit> visit = std::make_shared<Visit>();

    void open() const {
        const auto categories = Gen2WorldDecoration::categories(menu.data(), menu.host().state());
        const auto names = names_of(categories);
        const Gen2MenuBox box =
            Gen2MenuBox::from_coords(5, 0, 19, 17, LIST).fit_items(rows_of(names));
        menu.open<MenuList>(box, names, 0, [*this, categories](int row) {
            // A negative row is a cancel, and a category without a slot is a row that only leads
            // out.
            if (row < 0 || categories[static_cast<std::size_t>(row)].slot.empty()) {
                leave();
            } else {
                open_category(categories[static_cast<std::size_t>(row)].slot);
            }
        });
    }

private:
    /// The map shows what has changed.
    void leave() const {
        // After a change the whole screen is left, so that the player stands in the rebuilt room.
        // Otherwise only the list of places closes, and the PC beneath it comes back.
        if (visit->changed) {
            furnish(menu.world());
            menu.leave();
        } else {
            menu.close_top();
        }
    }

    void open_category(std::string_view slot) const {
        const auto rows =
            Gen2WorldDecoration::category_rows(menu.data(), menu.host().state(), slot);
        // The list of places stays open beneath this message, so the player can pick another.
        if (rows.empty()) {
            say(menu, Gen2WorldDecoration::TEXT_NOTHING_TO_CHOOSE);
            return;
        }
        const auto names = names_of(rows);
        // A list exactly as long as CATEGORY_MENU_HEIGHT scrolls already; only shorter ones get a
        // box fitted to their rows, with 0 passed as the height of the window.
        const bool scrolls = rows_of(names) >= Gen2WorldDecoration::CATEGORY_MENU_HEIGHT;
        const Gen2MenuBox box =
            scrolls ? Gen2MenuBox::scrolling_menu(1, 1, 18, 16)
                    : Gen2MenuBox::from_coords(0, 0, 19, 17, LIST).fit_items(rows_of(names));
        // Kept so that back() can close this very list later, from the callback of a message or a
        // choice that was opened over it.
        visit->rows = &menu.open<MenuList>(
            box, names, scrolls ? Gen2WorldDecoration::CATEGORY_MENU_HEIGHT : 0,
            [*this, rows](int row) {
                // Cancelling counts as decoration 0, so it takes the same way back to the places
                // as a row that has no decoration.
                const int decoration = row < 0 ? 0 : rows[static_cast<std::size_t>(row)].decoration;
                decoration > 0 ? choose(decoration) : back();
            });
    }

    /// To the places.
    void back() const { menu.close(*visit->rows); }

    void choose(int decoration) const {
        if (!Gen2WorldDecoration::asks_side(menu.data(), decoration)) {
            return apply(decoration, {});
        }
        const auto chosen = [*this, decoration](int row) {
            // The order has to match the labels below: row 0 is RIGHT SIDE and row 1 is LEFT SIDE.
            // CANCEL is row 2 and, like a negative row, goes back without applying anything.
            constexpr std::string_view SIDES[] = {"right_ornament", "left_ornament"};
            row == 0 || row == 1 ? apply(decoration, SIDES[row]) : back();
        };
        menu.open<MenuChoice>(Gen2MenuBox::from_coords(0, 0, 13, 7, Gen2MenuBox::STATICMENU_CURSOR),
                              std::vector<std::string>{"RIGHT SIDE", "LEFT SIDE", "CANCEL"}, chosen)
            .stop_at_ends()
            .ask(std::string(Gen2WorldDecoration::is_put_away(menu.data(), decoration)
                                 ? Gen2WorldDecoration::TEXT_WHICH_SIDE_PUT_AWAY
                                 : Gen2WorldDecoration::TEXT_WHICH_SIDE_PUT_ON));
    }

    void apply(int decoration, std::string_view side) const {
        const Decorated done = apply_decoration(menu.host(), decoration, side);
        // Adds to what is known, so that a later choice that changes nothing does not make leave()
        // forget an earlier one that did.
        visit->changed |= done.changed;
        const std::string text =
            done ? done.text : unsaved_or(done.reason, "Refused: " + done.reason);
        // Without a text there is no message to wait for, so the rows close at once. Otherwise
        // they stay in sight until the message has been read.
        if (text.empty()) {
            back();
        } else {
            say(menu, text, [*this] { back(); });
        }
    }
};

/// The letters, one after the other.
struct Mailbox {
    MenuScreen& menu;
    // The callback copies this Mailbox before the list that it belongs to exists. The shared place
    // for the pointer lets that copy find the list once open() has filled it in.
    std::shared_ptr<MenuList*> list = std::make_shared<MenuList*>();

    void open() const {
        // Asked first, as the list would otherwise open with nothing but CANCEL.
        if (letters().empty()) {
            say(menu, "There's no MAIL\nhere.");
            return;
        }
        *list = &menu.open<MenuList>(Gen2MenuBox::scrolling_menu(8, 1, 18, 10), authors(), 4,
                                     [*this](int row) {
                                         // CANCEL follows the last letter. With three letters the
                                         // rows 0 to 2 open one and row 3 closes the list; once a
                                         // letter is gone, row 2 closes it. This holds only while
                                         // the rows are renewed after each removal.
                                         if (row < 0 || row >= std::ssize(letters())) {
                                             menu.close_top();
                                         } else {
                                             open_letter(row);
                                         }
                                     });
    }

private:
    // A reference to the save's own mailbox and not a copy, so authors() and the check of the row
    // go by the letters that are there now.
    std::vector<Gen2SaveMail>& letters() const { return menu.game().save->mailbox; }
    std::vector<std::string> authors() const {
        std::vector<std::string> names;
        for (const Gen2SaveMail& letter : letters()) {
            names.emplace_back(letter.author);
        }
        names.emplace_back("CANCEL");
        return names;
    }

    void open_letter(int index) const {
        menu.open<MenuChoice>(
                Gen2MenuBox::from_coords(0, 0, 13, 9, Gen2MenuBox::STATICMENU_CURSOR),
                std::vector<std::string>{"READ MAIL", "PUT IN PACK", "ATTACH MAIL", "CANCEL"},
                [*this, index](int row) {
                    // CANCEL and a negative row need no branch: nothing is done, and the letter
                    // stays where it is.
                    if (row == 0) {
                        menu.fade_to_page([*this, index] {
                            menu.open<LetterPart>(letters()[static_cast<std::size_t>(index)])
                                .fades();
                        });
                    } else if (row == 1) {
                        ask_to_clear(index);
                    } else if (row == 2) {
                        menu.fade_to_page([*this, index] { attach(index); });
                    }
                })
            .stop_at_ends();
    }

    void ask_to_clear(int index) const {
        menu.open<MenuQuestion>("The MAIL's message\nwill be lost. OK?", [*this, index](bool yes) {
            if (!yes) {
                return;
            }
            // Nothing has been removed when this fails, so the list keeps its rows.
            if (const Result put = Gen2WorldPC::mailbox_to_pack(menu.host(), index); !put) {
                say(menu, unsaved_or(put.reason, "The PACK is full."));
                return;
            }
            // The list gets its new rows after the text, and through the shared pointer, as this
            // copy did not open it.
            say(menu, "The cleared MAIL\nwas put away.", [*this] { (*list)->set_rows(authors()); });
        });
    }

    void attach(int index) const {
        // The party was reached by fade_to_page, so cancelling has to fade back from the page.
        PartyMenu::Ask ask{.prompt = party_prompt(menu, "normal", PROMPT_CHOOSE),
                           .cancelled = [&screen = menu] { screen.fade_from_page(); }};
        menu.open<PartyMenu>(std::move(ask), [*this, index](PartyMenu& party, int to) {
            const Result moved = Gen2WorldPC::mailbox_attach(menu.host(), index, to);
            // These two refusals leave the party open, so that the player can try another member
            // for the same letter.
            if (moved.reason == refusals::EGG || moved.reason == refusals::ALREADY_HOLDING) {
                say(menu, moved.reason == refusals::EGG ? "An EGG can't hold\nany MAIL."
                                                        : "It's already hold-\ning an item.");
                return;
            }
            menu.party_changed();
            say(menu, moved ? "The MAIL was moved\nfrom the MAILBOX." : SAVE_FAILED,
                [*this, &party] {
                    // Any other outcome ends the choice of a member. The party is closed and the
                    // rows are renewed before the fade, so the list of letters is up to date when
                    // it comes back into sight.
                    menu.close(party);
                    (*list)->set_rows(authors());
                    menu.fade_from_page();
                });
        });
    }
};

} // namespace

void open_decorations(MenuScreen& menu) {
    Decorator{menu}.open();
}

void open_mailbox(MenuScreen& menu) {
    Mailbox{menu}.open();
}

} // namespace tavrel
