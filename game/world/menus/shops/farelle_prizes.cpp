#include <algorithm>

#include "game/core/sound/gen2_sfx.h"
#include "game/core/text.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/data/text/number_text.h"
#include "game/input/vell_button.h"
#include "game/render/page/services/service_page.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/talks/script_talk.h"
#include "game/world/menus/talks/service_talks.h"
#include "game/world/rules/pack/pack_rules.h"

namespace tavrel {
namespace {

/// For points that listeners of a radio show have earned.
struct Prize {
    int item, points;
};
constexpr Prize PRIZES[] = {{2, 2},  {14, 2}, {36, 3}, {32, 3}, {27, 5},
                            {28, 5}, {29, 5}, {31, 5}, {26, 5}};
constexpr int PRIZE_COUNT = std::size(PRIZES);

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

/// The prizes with what they cost, and the points that the player has. Each visit may bring
/// several.
class PrizeCounter : public SpeakingPart {
public:
    explicit PrizeCounter(MenuScreen& menu)
        : SpeakingPart(menu),
          page_(Gen2WorldServicePage::from_data(menu.data(), menu.frame_style())) {
        ask();
    }

    bool repeats(Button /*direction*/) const override { return chooses(); }

    void advance_frame() override {
        SpeakingPart::advance_frame();
        if (stage_ == Stage::ASKING && !is_speaking()) {
            stage_ = Stage::LIST;
            listed_ = true;
            menu().redraw();
        }
    }

    std::vector<Layer> layers(const MenuOver& over) const override {
        if (!page_) {
            return {};
        }
        Gen2WorldServicePage::View view;
        view.box = over.speech ? over.speech : words();
        if (listed_) {
            view.behind.push_back(list(over));
            const std::string points =
                padded_number(menu().host().state().values().miravo_card_balance, 2);
            view.note = {{0, 11, 12, 3}, {{"Points", {1, 1}}, {points, {8, 1}}}};
        }
        std::vector<Layer> layers = page_->layers(view);
        add_over(layers, menu(), {.choice = over.choice});
        return layers;
    }

private:
    static constexpr int ROWS = 4;
    enum class Stage { ASKING, LIST, LEAVING };

    bool chooses() const { return stage_ == Stage::LIST; }
    std::string text(std::string_view name) const {
        return ScriptTalk{menu(), "farelle_prize"}.text(name);
    }

    void ask() {
        stage_ = Stage::ASKING;
        say(text("ask_which_prize"));
    }

    bool act(Button button) override {
        if (button != Button::A && button != Button::B) {
            move(VellButton::vector(button).y);
            return true;
        }
        menu().play(Gen2Sfx::SFX_READ_TEXT_2);
        if (stage_ == Stage::LEAVING) {
            menu().leave({.script_value = 1});
        } else if (button == Button::A && cursor_ < PRIZE_COUNT) {
            choose(PRIZES[cursor_]);
        } else {
            listed_ = false;
            stage_ = Stage::LEAVING;
            say(text("come_again"));
        }
        return true;
    }

    void move(int step) {
        if (!chooses()) {
            return;
        }
        const ListPosition before{cursor_, scroll_};
        cursor_ = std::clamp(cursor_ + step, 0, PRIZE_COUNT);
        scroll_ = std::clamp(scroll_, std::max(cursor_ - ROWS + 1, 0), cursor_);
        Gen2ScrollingMenu::after_press(menu().game().services.input, menu().data(), before,
                                       {cursor_, scroll_});
    }

    void choose(const Prize& prize) {
        const ScriptTalk talk{menu(), "farelle_prize"};
        const auto answered = [this, &prize](bool yes) { yes ? sell(prize) : ask(); };
        talk.ask("is_that_right", answered, menu().data().items().item(prize.item).name);
    }

    void sell(const Prize& prize) {
        const std::string_view result = buy(menu().host(), prize);
        if (result == "here_you_go") {
            menu().play(Gen2Sfx::SFX_TRANSACTION, true); // over the click of the answer
        }
        auto& words = menu().open<MenuMessage>(text(result), LetterSpeed::OPTION).show_arrow(false);
        words.when_printed([this, &words] { // the till may be slower than the letters
            menu().close_when_silent(words, [this] { ask(); });
        });
    }

    Gen2WorldServicePage::Menu list(const MenuOver& over) const {
        constexpr std::size_t COST_COLUMN = 13;
        Gen2WorldServicePage::Menu list;
        list.box = Gen2MenuBox::scrolling_menu(1, 1, 16, 9);
        list.box.show_scroll(scroll_, PRIZE_COUNT, ROWS);
        for (int row = scroll_; row <= PRIZE_COUNT && row < scroll_ + ROWS; ++row) {
            std::string label = "CANCEL";
            if (row < PRIZE_COUNT) {
                label = menu().data().items().item(PRIZES[row].item).name;
                label.append(COST_COLUMN - std::min(character_count(label), COST_COLUMN), ' ');
                label += std::to_string(PRIZES[row].points);
            }
            list.content.items.push_back(std::move(label));
        }
        list.content.cursor = cursor_ - scroll_;
        list.content.hollow = over.speech || !chooses();
        return list;
    }

    std::unique_ptr<Gen2WorldServicePage> page_; ///< null without a font
    Stage stage_ = Stage::ASKING;
    bool listed_ = false; ///< from the first question to the last word
    int cursor_ = 0, scroll_ = 0;
};

} // namespace

void talk_at_prize_counter(MenuScreen& menu) {
    menu.open<PrizeCounter>();
}

} // namespace tavrel
