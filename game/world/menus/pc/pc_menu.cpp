/*
 * Runs the PC as a chain of menus and messages on one talk screen. open_pc speaks first and then
 * opens either PlayersPc, for the house, or CentrePc, whose rows lead to PlayersPc, the storage,
 * the rating or the hall of fame. Each step is handed on as a callback that follows the message
 * before it, so nearly everything here outlives the call that started it. Deposits go through
 * Gen2WorldPC, and turning off ends in shut_down.
 */
#include "game/world/menus/pc/pc_menu.h"

#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/screens/household_data.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/save/save_data.h"
#include "game/world/menus/boxes/storage_menu.h"
#include "game/world/menus/menu_offer.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/pack/pack_menu.h"
#include "game/world/menus/pc/fame_part.h"
#include "game/world/menus/pc/pc_item_list.h"
#include "game/world/menus/pc/pc_rules.h"
#include "game/world/menus/pc/players_room.h"
#include "game/world/menus/talks/script_talk.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/index_rating.h"
#include "game/world/rules/pack/pack_actions.h"

namespace tavrel {
namespace {

using Gen2WorldPC::PlayersRow;
using Gen2WorldPC::TopRow;

// Without a name the word PLAYER goes into the row labels, where the name takes the place of the
// <PLAYER> mark.
std::string player_of(const MenuScreen& menu) {
    const std::string& name = menu.world().player.name;
    return name.empty() ? "PLAYER" : name;
}

/// Both generations' lists are as high as they need to be.
Gen2MenuBox box_for(std::size_t rows) {
    constexpr int FLAGS = Gen2MenuBox::STATICMENU_CURSOR | Gen2MenuBox::STATICMENU_WRAP;
    return Gen2MenuBox::from_coords(0, 0, 15, 12, FLAGS).fit_items(static_cast<int>(rows));
}

// Keeps the order of the rows, because chosen() uses the number of the picked label as an index
// into rows_.
template <typename Kind>
std::vector<std::string> labels_of(const std::vector<Gen2WorldPC::Row<Kind>>& rows) {
    std::vector<std::string> labels;
    for (const auto& row : rows) {
        labels.push_back(row.label);
    }
    return labels;
}

/// Some texts end without a sound and an arrow.
enum class TextEnd { PROMPT, WAIT };

// An empty text opens no message and runs `then` at once, so that a chain of steps goes on even
// where a text is absent. `then` may be empty, and a negative effect stands for no sound.
void tell(MenuScreen& menu, const std::string& text, std::function<void()> then,
          TextEnd end = TextEnd::PROMPT, int effect = -1) {
    if (!text.empty()) {
        MenuMessage& message = menu.open<MenuMessage>(text, std::move(then), LetterSpeed::OPTION);
        if (end == TextEnd::WAIT) {
            message.end_silently(false);
        }
        if (effect >= 0) {
            message.end_with(effect);
        }
    } else if (then) {
        then();
    }
}

/// Pages of the professor, one after the other; his opinion ends with a jingle.
void tell_rating(MenuScreen& menu, IndexRating rating, std::function<void()> then,
                 TextEnd end = TextEnd::PROMPT) {
    // The recursion ends here, after the last page or at once for a rating without pages. `then`
    // is called without a check, so it has to hold a function.
    if (rating.pages.empty()) {
        then();
        return;
    }
    // Copied before the erase, which destroys the string at the front.
    const std::string first = rating.pages.front();
    rating.pages.erase(rating.pages.begin());
    // The jingle goes with the last page only. With three pages, two, one and none are left after
    // the erase, so the calls pass -1, -1 and then rating.sfx.
    const int effect = rating.pages.empty() ? rating.sfx : -1;
    // The callback owns the remaining pages and `then`, since this function has returned by the
    // time the page has been read. Only the first page ends as the caller asked; those after it
    // use WAIT.
    tell(
        menu, first,
        [&menu, rating = std::move(rating), then = std::move(then)] {
            tell_rating(menu, rating, then, TextEnd::WAIT);
        },
        end, effect);
}

/// The professor rates the creature index, if the player wants it.
void ask_for_rating(MenuScreen& menu) {
    // Both answers end with this text: a no at once, a yes after the last page. The callbacks take
    // a copy, as this local is gone when the question is answered.
    const auto close = [&menu] {
        tell(menu, menu.data().household().hollick_pc_text("closed"), {}, TextEnd::WAIT);
    };
    menu.open<MenuQuestion>(
        menu.data().household().hollick_pc_text("ask"), [&menu, close](bool yes) {
            if (yes) {
                tell_rating(menu, rate_index(menu.data(), menu.host().state(), true), close);
            } else {
                close();
            }
        });
}

void shut_down(MenuScreen& menu) {
    // The sound has to start before hold_for_sound is called, as the leaving is put off for its
    // sake.
    menu.play(Gen2Sfx::SFX_SHUT_DOWN_PC, true);
    menu.hold_for_sound([&menu] { menu.leave(); });
}

std::vector<Gen2WorldPC::Row<PlayersRow>> players_rows(const MenuScreen& menu, bool house) {
    return Gen2WorldPC::players_menu(menu.host(), house);
}

/// The player's own PC, with the items that lie there.
class PlayersPc : public MenuOffer {
public:
    // The base is built before the members, so box_for and labels_of still see the full list, and
    // only then is it moved into rows_.
    PlayersPc(MenuScreen& menu, std::vector<Gen2WorldPC::Row<PlayersRow>> rows, bool house)
        : MenuOffer(menu, box_for(rows.size()), labels_of(rows), true),
          rows_(std::move(rows)),
          house_(house) {
        ask(pc_text(menu, "ask_what_do"), true);
    }

    /// It begins anew whenever the player comes back to it.
    void uncovered() override { go_to(0); }

    /// In sight while it says that the pack is empty.
    std::vector<Layer> layers(const MenuOver& over) const override {
        // The base gets an empty `over`, and add_over puts what lies over this PC on top of its
        // own layers afterwards.
        std::vector<Layer> layers = MenuOffer::layers({});
        add_over(layers, menu(), over);
        return layers;
    }

private:
    // LOG_OFF and TURN_OFF both reach the default and end as if the player had backed out.
    void chosen(int row) override {
        switch (rows_[static_cast<std::size_t>(row)].kind) {
            case PlayersRow::WITHDRAW:
                return open_list(PcItemList::Purpose::WITHDRAW);
            case PlayersRow::TOSS:
                return open_list(PcItemList::Purpose::TOSS);
            case PlayersRow::DEPOSIT:
                return open_pack();
            case PlayersRow::MAIL_BOX:
                return open_mailbox(menu());
            case PlayersRow::DECORATION:
                return open_decorations(menu());
            default:
                return refused();
        }
    }

    void refused() override {
        MenuScreen& screen = menu();
        screen.close(*this);
        if (house_) {
            shut_down(screen);
        }
    }

    // The list works on a reference to place_, so this PC has to stay open beneath it. In return
    // the next list opened from here, for either purpose, starts where the last one was left.
    void open_list(PcItemList::Purpose purpose) {
        MenuScreen& screen = menu();
        screen.clear_to_page(
            [&screen, this, purpose] { screen.open<PcItemList>(purpose, place_); });
    }

    void open_pack() {
        MenuScreen& screen = menu();
        // item_rows leaves out unknown items and those with no quantity, so the pack counts as
        // empty when it has nothing to show.
        if (Gen2WorldPC::item_rows(screen.data(), screen.host().state().values().items).empty()) {
            tell(screen, pc_text(screen, "no_items"), {});
            return;
        }
        screen.open<PackMenu>(
            PackMenu::Errand::STORE, [&screen](PackMenu& pack, const PackMenu::ItemRow& row) {
                // Takes `row` by copy, since the quantity may be chosen after the pack's callback
                // has returned. The pack is held by reference and has to stay open until then. A
                // quantity of 0 or less stores nothing and says nothing.
                const auto deposit = [&screen, &pack, row](int quantity) {
                    if (quantity <= 0) {
                        return;
                    }
                    const Result stored = Gen2WorldPC::deposit(screen.host(), row.item, quantity);
                    // Renewed before the message opens, so that the pack beneath it has the new
                    // quantities already.
                    pack.reload();
                    screen.open<MenuMessage>(
                        stored ? pc_text(screen, "deposited", row.name, quantity)
                               : unsaved_or(stored.reason, pc_text(screen, "no_room_deposit")),
                        LetterSpeed::OPTION);
                };
                if (!Gen2WorldPack::can_toss(screen.data(), row.item)) {
                    deposit(1); // there is only one
                    return;
                }
                screen.open<MenuQuantity>(pc_text(screen, "how_many_deposit"),
                                          Gen2MenuBox::from_coords(15, 9, 19, 11, 0), row.quantity,
                                          deposit, MenuQuantity::Price{}, LetterSpeed::OPTION);
            });
    }

    std::vector<Gen2WorldPC::Row<PlayersRow>> rows_;
    // In the house no other PC lies beneath this one, so closing it also turns the machine off. In
    // a centre the player returns to CentrePc.
    bool house_;
    PcItemList::Place place_; ///< of the stored items, while this PC is open
};

/// The PC of a centre, from which the others are reached.
class CentrePc : public MenuOffer {
public:
    CentrePc(MenuScreen& menu, std::vector<Gen2WorldPC::Row<TopRow>> rows)
        : MenuOffer(menu, box_for(rows.size()), labels_of(rows), true), rows_(std::move(rows)) {
        ask(pc_text(menu, "whose"), true);
    }

    void uncovered() override { go_to(0); }

private:
    // chosen() plays a sound of its own for the rows, or leaves it to shut_down.
    bool clicks() const override { return false; }
    void chosen(int row) override {
        MenuScreen& screen = menu();
        const TopRow kind = rows_[static_cast<std::size_t>(row)].kind;
        // TURN_OFF is left out because shut_down brings another sound.
        if (kind != TopRow::TURN_OFF) {
            screen.play(Gen2Sfx::SFX_CHOOSE_PC_OPTION, true);
        }
        switch (kind) {
            case TopRow::PLAYERS_PC:
                return tell(screen, pc_text(screen, "players_pc"), [&screen] {
                    screen.open<PlayersPc>(players_rows(screen, false), false);
                });
            case TopRow::TOBRIXS_PC:
                return tell(screen, pc_text(screen, "tobrixs_pc"),
                            [&screen] { open_storage(screen); });
            case TopRow::HOLLICKS_PC:
                return tell(screen, pc_text(screen, "hollicks_pc"),
                            [&screen] { ask_for_rating(screen); });
            case TopRow::TURN_OFF:
                // Turns off as soon as the text is printed, without waiting for a button, which is
                // why no arrow is shown.
                return screen.open<MenuMessage>(pc_text(screen, "closed"), LetterSpeed::OPTION)
                    .show_arrow(false)
                    .when_printed([&screen] { shut_down(screen); });
            case TopRow::HALL_OF_FAME:
                return screen.fade_to_page([&screen] { screen.open<FamePart>(); });
        }
    }
    // Backing out skips the farewell text of TURN_OFF but ends in the same way.
    void refused() override { shut_down(menu()); }

    std::vector<Gen2WorldPC::Row<TopRow>> rows_;
};

} // namespace

// Returns while the first message is still open. The callbacks refer to the screen itself, which
// stays where it is when its unique_ptr passes to the caller.
std::unique_ptr<MenuScreen> open_pc(const MenuWorld& game, requests::Pc::Mode mode) {
    auto opened = open_talk(game);
    MenuScreen& screen = *opened;
    // The house is looked at first, so its PC starts even with an empty party. In a centre, a
    // missing save or an empty party ends with a refusal and leaves the screen.
    if (mode == requests::Pc::Mode::PLAYERS_HOUSE) {
        screen.play(Gen2Sfx::SFX_BOOT_PC, true);
        tell(screen, pc_text(screen, "players_turn_on"),
             [&screen] { screen.open<PlayersPc>(players_rows(screen, true), true); });
    } else if (!game.save || game.save->party.empty()) {
        screen.play(Gen2Sfx::SFX_CHOOSE_PC_OPTION);
        tell(screen, pc_text(screen, "cant_use"), [&screen] { screen.leave(); });
    } else {
        screen.play(Gen2Sfx::SFX_BOOT_PC, true);
        tell(screen, pc_text(screen, "turn_on"), [&screen] {
            screen.open<CentrePc>(Gen2WorldPC::top_menu(screen.host(), player_of(screen)));
        });
    }
    return opened;
}

} // namespace tavrel
