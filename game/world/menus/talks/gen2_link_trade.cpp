/*
 * Gives the shared trade menu the manners of the second generation. After a pause the partner's
 * choice is judged, and either refused with a reason or put to the player as a question. On
 * agreement the page goes blank, and after the movie the music changes to track 0 before the
 * completion message leads back to the lists.
 */
#include "game/data/game_data.h"
#include "game/data/world/sound_data.h"
#include "game/gen1/layout/cable_club.h"
#include "game/growth/experience.h"
#include "game/save/save_data.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/talks/link_trade.h"
#include "game/world/rules/filled_text.h"

namespace tavrel {
namespace {

using namespace Gen1Layout;

class Gen2LinkTrade : public LinkTrade {
public:
    Gen2LinkTrade(MenuScreen& menu, const Gen2LinkPage& page, ShowTrade show)
        : LinkTrade(menu, page, std::move(show),
                    {.cursor_goes_round = page.has_screen_tilemap(),
                     .waiting_stays = false,
                     .refusals_wait = false,
                     .completed = std::string(Gen2LinkPage::TRADE_COMPLETED),
                     .canceled = std::string(Gen2LinkPage::TRADE_CANCELED)}) {}

private:
    void consider_offer() override {
        menu().hold(TRADE_CENTER_DELAY_FRAMES, [this] { judge_offer(); });
    }

    void judge_offer() {
        const Offer offer = offered();
        const auto text = [&](std::string_view name) {
            return filled_text(
                menu().data(), "link", name,
                {{MemoryName::STRING_BUFFER, offer.received}, {"trademon_nickname", offer.given}});
        };
        // Order matters: incoming is null when the partner has nobody, and the later tests read
        // through it. An empty party is thus answered with abnormal_mon.
        if (!offer.incoming || offer.incoming->level > Gen2Experience::MAX_LEVEL) {
            refuse(text("abnormal_mon"));
        } else if (offer.incoming->hp <= 0 && menu().game().save->others_all_fainted(row_)) {
            // The creature at row_ is the one given away, so it does not count among those left to
            // fight.
            refuse(text("cant_battle"));
        } else {
            ask(text("ask_trade"));
        }
    }

    // Blank until the movie, or until cancel() clears it when the trade cannot be made.
    void begin_trade() override { view_.blank = true; }

    void complete() override {
        constexpr int SILENCE = 0;
        menu().game().services.sound.play(menu().data().sounds().music(SILENCE));
        menu().hold(TRADE_COMPLETED_LEAD_FRAMES,
                    [this] { say_completed([this] { back_to_lists(); }); });
    }
};

} // namespace

void open_gen2_trade(MenuScreen& menu, const Gen2LinkPage& page, LinkTrade::ShowTrade show) {
    menu.open<Gen2LinkTrade>(page, std::move(show));
}

} // namespace tavrel
