/*
 * Gives the shared trade menu the manners of the first generation: sideways moves between the
 * lists, music during the trade, and a save on either side of the movie. The base class calls the
 * overrides in order: consider_offer(), begin_trade() once the player agrees, keep_trade() when
 * the trade is made and complete() after the movie. A failed save is remembered in unsaved_ and
 * asked about just before the lists return.
 */
#include <algorithm>

#include "game/core/log.h"
#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/screens/cinema_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/world/sound_data.h"
#include "game/gen1/layout/cable_club.h"
#include "game/import/text/text_filling.h"
#include "game/save/save_data.h"
#include "game/world/cutscenes/evolution_screen.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/start/save_question.h"
#include "game/world/menus/talks/link_trade.h"
#include "game/world/overworld/maps/map_identity.h"

namespace tavrel {
namespace {

using namespace Gen1Layout;

class Gen1LinkTrade : public LinkTrade {
public:
    Gen1LinkTrade(MenuScreen& menu, const Gen2LinkPage& page, ShowTrade show)
        : LinkTrade(menu, page, std::move(show),
                    {.cursor_goes_round = true,
                     .waiting_stays = true,
                     .refusals_wait = true,
                     .completed = page.cartridge_text("trade_completed"),
                     .canceled = page.cartridge_text("trade_canceled")}) {}

private:
    void press_in_lists(Button button) override;
    void consider_offer() override;
    void begin_trade() override;
    void keep_trade() override;
    void ask_to_keep_trade();
    void complete() override;

    bool unsaved_ = false; ///< the last trade, which a reset would undo
};

void Gen1LinkTrade::press_in_lists(Button button) {
    if (on_cancel_) {
        if (button == Button::A) {
            leave();
        } else if (button == Button::UP) {
            // go_to() clamps MAX_PARTY to the last entry: with three creatures, to row 2.
            go_to(false, Gen2SaveData::MAX_PARTY);
        }
        return;
    }
    const bool sideways = button == Button::RIGHT || button == Button::LEFT;
    // LEFT counts only in the partner's list and RIGHT only in the player's. The row is kept where
    // the other list is long enough: from row 4 to a list of three it becomes row 2.
    if (sideways && in_partners_ == (button == Button::LEFT)) {
        go_to(!in_partners_, row_);
    } else if (button == Button::UP) {
        row_ = std::max(row_ - 1, 0);
    } else if (button == Button::A || button == Button::DOWN) {
        // DOWN on the last row goes to CANCEL from either list. The base class must not see that
        // press, as it would go from the player's list into the partner's.
        const bool last = row_ + 1 == static_cast<int>(list().size());
        on_cancel_ = button == Button::DOWN && last;
        if (!on_cancel_) {
            LinkTrade::press_in_lists(button);
        }
    }
}

void Gen1LinkTrade::consider_offer() {
    // The partner has nobody to give, so no question is put.
    if (view_.partner_choice < 0) {
        back_to_lists();
        return;
    }
    menu().hold(TRADE_CENTER_DELAY_FRAMES, [this] {
        const Offer offer = offered();
        const GameData& data = menu().data();
        // The partner's is known by its place in memory; all others named are the player's.
        const std::string partners =
            format_text("<RAM_%04X", data.cinema().gen1_trade_buffer("name"));
        ask(filled(data.texts().text("trade_center", "will_be_traded"), {offer.given},
                   {{partners, offer.received}}),
            true);
    });
}

void Gen1LinkTrade::begin_trade() {
    // wait() has just taken the box away; it is put back for the pause before trade().
    view_.waiting = true;
    menu().game().services.sound.play(menu().data().sounds().music(EvolutionScreen::MUSIC));
}

/// The cable club can be left by a reset alone.
void Gen1LinkTrade::keep_trade() {
    const MenuWorld& game = menu().game();
    const Result kept = game.write ? game.write() : Result();
    if (!kept) {
        game.services.log.error("world", "Could not save the trade: " + kept.message);
    }
    // Set anew by each attempt, so a save that succeeds after the movie makes up for one that
    // failed before it.
    unsaved_ = !kept;
}

/// The disk was full, or another window has saved meanwhile.
void Gen1LinkTrade::ask_to_keep_trade() {
    // Cleared first, so one failure asks once; either answer leads back to the lists.
    unsaved_ = false;
    menu().open<SaveQuestion>(
        Gen2SavePrompt::Kind::LINK, [this](bool) { back_to_lists(); }, menu().game().write);
}

void Gen1LinkTrade::complete() {
    keep_trade(); // once more: whoever came may have evolved and learnt a move
    menu().game().services.sound.play(map_music(menu().world()));
    wait([this] {
        menu().hold(TRADE_COMPLETED_LEAD_FRAMES, [this] {
            say_completed([this] {
                menu().hold(CABLE_CLUB_EXCHANGE_FRAMES,
                            [this] { unsaved_ ? ask_to_keep_trade() : back_to_lists(); });
            });
        });
    });
}

} // namespace

void open_gen1_trade(MenuScreen& menu, const Gen2LinkPage& page, LinkTrade::ShowTrade show) {
    menu.open<Gen1LinkTrade>(page, std::move(show));
}

} // namespace tavrel
