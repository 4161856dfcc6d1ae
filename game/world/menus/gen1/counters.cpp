/*
 * Runs two counters that share one list: a machine that sells for money and a counter that trades
 * coins for items or creatures. Greeting words come first, and only then is the list shown and do
 * buttons count. The shared base moves the cursor and sends a row to choose() or refuse(), which
 * the two counters fill in. Their closing words lead to end(), which leaves the screen, so a visit
 * brings one purchase at most.
 */
#include "game/world/menus/gen1/counters.h"

#include <algorithm>

#include "game/core/sound/gen1_sfx.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/gen1/layout/items.h"
#include "game/import/text/text_filling.h"
#include "game/input/vell_button.h"
#include "game/render/page/services/mart_page.h"
#include "game/world/hosts/shop.h"
#include "game/world/menus/menu_talk.h"

namespace tavrel {
namespace {

/// A window with what is offered, and the last row for those who want nothing.
class Counter : public SpeakingPart {
public:
    using Offers = std::vector<Gen2MartPage::Offer>;

    // The rows are fixed for the whole visit; the derived counters use the same row number to
    // index their own request data.
    Counter(MenuScreen& menu, Offers offers)
        : SpeakingPart(menu),
          offers_(std::move(offers)),
          page_(Gen2MartPage::from_data(menu.data(), menu.frame_style())) {}

    std::vector<Layer> layers(const MenuOver& over) const override {
        std::vector<Layer> layers;
        MenuOver said = over;
        // The choice is held back here and added last, since the windows of the list would
        // otherwise cover it.
        said.choice.reset();
        if (!over.speech) {
            // The words of this part fill the speech box only while nothing on top of it speaks.
            said.speech = words();
        }
        add_over(layers, menu(), said);
        if (page_ && listed_) {
            for (const PagePanel& panel : windows(*page_, offers_, cursor_)) {
                layers.push_back(panel.layer());
            }
        }
        add_over(layers, menu(), {.choice = over.choice});
        return layers;
    }

protected:
    virtual void choose(int row) = 0;
    virtual void refuse() = 0; ///< the last row, or B
    // While this is true, buttons are swallowed and the cursor stands still.
    virtual bool is_busy() const { return false; }
    virtual std::vector<PagePanel> windows(const Gen2MartPage& page, const Offers& offers,
                                           int cursor) const = 0;

    // Until this is called the list is neither drawn nor open to buttons.
    void show_list() {
        listed_ = true;
        menu().redraw();
    }
    // The row must be that of an offer; the last row, for wanting nothing, has no name here.
    const std::string& name_of(int row) const {
        return offers_[static_cast<std::size_t>(row)].name;
    }

    void end() { menu().leave({.script_value = 0}); }

private:
    bool act(Button button) override {
        if (!listed_ || is_busy()) {
            return true;
        }
        if (button == Button::A || button == Button::B) {
            // The cursor can stand one past the last offer, and there A counts as a refusal just
            // as B does.
            button == Button::A&& cursor_ < std::ssize(offers_) ? choose(cursor_) : refuse();
        } else {
            cursor_ = std::clamp(cursor_ + VellButton::vector(button).y, 0,
                                 static_cast<int>(offers_.size()));
        }
        return true;
    }

    Offers offers_;
    int cursor_ = 0;
    bool listed_ = false;
    std::unique_ptr<Gen2MartPage> page_; ///< null without a font
};

/// A machine that sells drinks.
class VendingMachine : public Counter {
public:
    // The offers carry only names and prices for the window, so the drinks are kept beside them,
    // in the same order, for their item numbers.
    VendingMachine(MenuScreen& menu, const std::vector<requests::Vending::Drink>& drinks)
        : Counter(menu, offers(menu, drinks)), drinks_(drinks) {}

    // With a greeting, the list waits until the message is done; without one it comes up at once.
    // Either way the greeting stays as the words under the list.
    void greet() {
        const std::string greeting = text("greeting");
        const auto list = [this, greeting] {
            say(greeting, LetterSpeed::INSTANT);
            show_list();
        };
        if (greeting.empty()) {
            list();
        } else {
            menu().open<MenuMessage>(greeting, list, LetterSpeed::OPTION);
        }
    }

    // Counts the delivery down from 120. The sound is played whenever the count becomes even, so
    // at 118, 116 and on to 0, 60 times in all, and at 0 the words about the drink end the visit.
    void advance_frame() override {
        constexpr int STEP = 2;
        if (delivery_ == 0) {
            Counter::advance_frame();
            return;
        }
        if (--delivery_ % STEP == 0) {
            menu().play_own(Gen1Sfx::SFX_PUSH_BOULDER);
        }
        if (delivery_ == 0) {
            // The name is looked up only now, two seconds' worth of frames after the choice at 60
            // a second, which is why bought_ keeps the row.
            tell(filled(text("here_you_go"), {name_of(bought_)}));
        }
    }

private:
    static constexpr int DELIVERY_FRAMES = 120;

    // Static, because it is called for the argument of the base class, before this object's own
    // fields exist.
    static Offers offers(const MenuScreen& menu,
                         const std::vector<requests::Vending::Drink>& drinks) {
        Offers offers;
        for (const auto& drink : drinks) {
            offers.push_back({menu.data().items().item(drink.item).name, drink.price});
        }
        return offers;
    }
    std::string text(std::string_view name) const {
        return menu().data().texts().special_text("vending", name);
    }
    /// The last words of the visit.
    void tell(const std::string& text) {
        menu()
            .open<MenuMessage>(
                text, [this] { end(); }, LetterSpeed::OPTION)
            .end_silently();
    }

    bool is_busy() const override { return delivery_ > 0; }
    void refuse() override { tell(text("not_thirsty")); }
    void choose(int row) override {
        const auto& drink = drinks_[static_cast<std::size_t>(row)];
        // The sale is settled here, before the delivery starts; the countdown that follows is only
        // for show.
        const Result paid = Shop::vend(menu().host(), drink.item, drink.price);
        if (paid) {
            // From here is_busy() holds off buttons, so a second drink cannot be chosen during the
            // delivery.
            bought_ = row;
            delivery_ = DELIVERY_FRAMES;
        } else {
            tell(unsaved_or(
                paid.reason,
                text(paid.reason == refusals::INSUFFICIENT_MONEY ? "no_money" : "bag_full")));
        }
    }
    std::vector<PagePanel> windows(const Gen2MartPage& page, const Offers& offers,
                                   int cursor) const override {
        return page.gen1_vending(menu().host().state().money(), offers, cursor);
    }

    std::vector<requests::Vending::Drink> drinks_;
    int bought_ = 0, delivery_ = 0;
};

/// Machines or creatures for the coins of the slot machines.
class PrizeCounter : public Counter {
public:
    PrizeCounter(MenuScreen& menu, const requests::Prize& request)
        : Counter(menu, offers(menu, request)), request_(request) {}

    // Without a coin case the counter says so and ends, and the list is never shown.
    void greet() {
        if (menu().host().state().item_quantity(Gen1Layout::ITEM_COIN_CASE) <= 0) {
            menu().open<MenuMessage>(
                text("prizes", "require_coin_case"), [this] { end(); }, LetterSpeed::OPTION);
            return;
        }
        menu().open<MenuMessage>(
            text("prizes", "exchange"),
            [this] {
                say(text("prizes", "which_prize"), LetterSpeed::INSTANT);
                show_list();
            },
            LetterSpeed::INSTANT);
    }

private:
    static Offers offers(const MenuScreen& menu, const requests::Prize& request) {
        Offers offers;
        for (const auto& prize : request.rows) {
            const GameData& data = menu.data();
            // The same field holds an item number or a species number; the request's flag for
            // machines tells which table the name comes from.
            offers.push_back({request.tms ? data.items().item(prize.item).name
                                          : data.creatures().species(prize.item).name,
                              prize.cost});
        }
        return offers;
    }
    std::string text(std::string_view run, std::string_view name) const {
        return menu().data().texts().special_text(run, name);
    }
    void tell(std::string_view name) {
        menu().open<MenuMessage>(
            text("prizes_2", name), [this] { end(); }, LetterSpeed::INSTANT);
    }

    void refuse() override { end(); }
    // Nothing is paid before the question is answered with yes. A no ends the visit with its own
    // words instead of going back to the list.
    void choose(int row) override {
        menu().open<MenuQuestion>(
            filled(text("prizes_2", "so_you_want"), {name_of(row)}),
            [this, row](bool yes) { yes ? buy(row) : tell("oh_fine_then"); }, LetterSpeed::INSTANT);
    }
    void buy(int row) {
        // The offers were made from the rows one by one, so the row of the list fits the request
        // as it stands.
        const Result bought = Shop::buy_prize(
            menu().host(), request_.rows[static_cast<std::size_t>(row)], request_.tms);
        if (bought.reason == refusals::INSUFFICIENT_COINS) {
            tell("need_more_coins");
        } else if (bought.reason == refusals::PACK_FULL) {
            tell("bag_full");
        } else {
            menu().party_changed();
            end();
        }
    }
    std::vector<PagePanel> windows(const Gen2MartPage& page, const Offers& offers,
                                   int cursor) const override {
        return page.gen1_prizes(menu().host().state().values().coins, offers, cursor);
    }

    requests::Prize request_;
};

} // namespace

std::unique_ptr<MenuScreen> open_vending(const MenuWorld& game, const requests::Vending& request) {
    auto opened = std::make_unique<MenuScreen>(game);
    // The greeting is a separate call after open, so the part is already on the screen when it
    // opens its first message.
    opened->open<VendingMachine>(request.rows).greet();
    return opened;
}

std::unique_ptr<MenuScreen> open_prizes(const MenuWorld& game, const requests::Prize& request) {
    auto opened = std::make_unique<MenuScreen>(game);
    opened->open<PrizeCounter>(request).greet();
    return opened;
}

} // namespace tavrel
