/*
 * Runs a counter where points are traded for items. A question opens the list, a chosen prize
 * opens a yes or no, and a yes goes to the purchase, which names the text to be said. The list is
 * not closed after a purchase, so the player can take several prizes in a visit; B or CANCEL in
 * the list leads to the farewell and the end of the talk. Points and bag are read afresh from the
 * host state for each purchase.
 */
#include <algorithm>

#include "game/core/gen2_sfx.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/input/vell_button.h"
#include "game/render/page/service_page.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/script_talk.h"
#include "game/world/menus/service_talks.h"
#include "game/world/rules/pack_rules.h"

namespace tavrel {
namespace {

/// For points that listeners of a radio show have earned.
struct Prize {
    int item, points;
};
// The list shows the prizes in this order. The table lives as long as the program, so the
// callbacks can keep pointers into it.
constexpr Prize PRIZES[] = {{2, 2},  {14, 2}, {36, 3}, {32, 3}, {27, 5},
                            {28, 5}, {29, 5}, {31, 5}, {26, 5}};
constexpr int PRIZE_COUNT = std::size(PRIZES);

/// The prizes with what they cost, and the points that the player has.
class PrizeList : public MenuPart {
public:
    // The callback gets the prize, or null for B and CANCEL. It runs while the list is still open.
    PrizeList(MenuScreen& menu, std::function<void(const Prize*)> chosen)
        : MenuPart(menu),
          chosen_(std::move(chosen)),
          page_(Gen2WorldServicePage::from_data(menu.data(), menu.frame_style())) {}

    bool press(Button button) override {
        if (button == Button::A || button == Button::B) {
            menu().play(Gen2Sfx::SFX_READ_TEXT_2);
            chosen_(button == Button::A && cursor_ < PRIZE_COUNT ? &PRIZES[cursor_] : nullptr);
            return true;
        }
        const ListPosition before{cursor_, scroll_};
        cursor_ = std::clamp(cursor_ + VellButton::vector(button).y, 0, PRIZE_COUNT);
        // With four rows in view, a step from row 3 to row 4 moves scroll_ from 0 to 1. The cursor
        // may stand on PRIZE_COUNT, which is CANCEL.
        scroll_ = std::clamp(scroll_, std::max(cursor_ - ROWS + 1, 0), cursor_);
        Gen2ScrollingMenu::after_press(menu().game().services.input, false, before,
                                       {cursor_, scroll_});
        return true;
    }
    bool repeats(Button /*direction*/) const override { return true; }

    std::vector<Layer> layers(const MenuOver& over) const override {
        constexpr std::size_t COST_COLUMN = 13;
        if (!page_) {
            return {};
        }
        Gen2WorldServicePage::Menu list;
        list.box = Gen2MenuBox::scrolling_menu(1, 1, 16, 9);
        list.box.show_scroll(scroll_, PRIZE_COUNT, ROWS);
        for (int row = scroll_; row <= PRIZE_COUNT && row < scroll_ + ROWS; ++row) {
            std::string label = "CANCEL";
            if (row < PRIZE_COUNT) {
                label = menu().data().items().item(PRIZES[row].item).name;
                // Pads short names so that the costs line up: a name of 8 letters gets 5 spaces
                // and its cost starts at column 13. A longer name is not cut, its cost just
                // follows it.
                label.resize(std::max(label.size(), COST_COLUMN), ' ');
                label += std::to_string(PRIZES[row].points);
            }
            list.content.items.push_back(std::move(label));
        }
        list.content.cursor = cursor_ - scroll_;
        list.content.hollow = over.speech;

        Gen2WorldServicePage::View view;
        view.behind.push_back(std::move(list));
        view.box = over.speech;
        std::string points = std::to_string(menu().host().state().values().miravo_card_balance);
        // Fills up to two places so that single digits stand to the right: 7 becomes a space and
        // 7, while 12 stays.
        points.insert(0, points.size() < 2 ? 1 : 0, ' ');
        view.note = {{0, 11, 12, 3}, {{"Points", {1, 1}}, {points, {8, 1}}}};
        std::vector<Layer> layers = page_->layers(view);
        MenuOver menus = over;
        // The page has already drawn the speech as its box, so it is taken out before the rest is
        // added on top.
        menus.speech = nullptr;
        add_over(layers, menu(), menus);
        return layers;
    }

private:
    static constexpr int ROWS = 4;

    std::function<void(const Prize*)> chosen_;
    std::unique_ptr<Gen2WorldServicePage> page_; ///< null without a font
    int cursor_ = 0, scroll_ = 0;
};

/// The text that tells how it went.
std::string_view buy(const HostWorld& host, const Prize& prize) {
    const WorldValues& values = host.state().values();
    if (values.miravo_card_balance < prize.points) {
        return "not_enough_points";
    }
    const auto receipt = Gen2WorldPack::receive_check(host.data(), values.items, prize.item, 1);
    if (!receipt) {
        return "no_room";
    }
    ChangeSet changes;
    changes.items.set(prize.item, receipt.quantity);
    changes.miravo_card_balance = values.miravo_card_balance - prize.points;
    return commit_changes(host, changes) ? "here_you_go" : "no_room";
}

} // namespace

void talk_at_prize_counter(MenuScreen& menu) {
    const ScriptTalk talk{menu, "farelle_prize"};
    talk.say("ask_which_prize", [talk] {
        talk.menu.open<PrizeList>([talk](const Prize* prize) {
            if (!prize) {
                talk.say("come_again", [talk] { talk.end(); });
                return;
            }
            // A no does nothing at all, which leaves the player at the list.
            const auto answer = [talk, prize](bool yes) {
                if (yes) {
                    const std::string_view text = buy(talk.menu.host(), *prize);
                    // The sound goes with a finished purchase only, so it hangs on the text that
                    // buy() returned.
                    if (text == "here_you_go") {
                        talk.menu.play(Gen2Sfx::SFX_TRANSACTION);
                    }
                    // Nothing follows the words, so the list underneath is in use again.
                    talk.say(text, {});
                }
            };
            talk.ask("is_that_right", answer, talk.menu.data().items().item(prize->item).name);
        });
    });
}

} // namespace tavrel
