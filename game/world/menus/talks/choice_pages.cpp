/*
 * Lets the player choose a floor, an amount of money or a nut on behalf of a script. Each opening
 * function builds a screen and puts one part on it; the lift and the nuts give null instead when
 * there is nothing to choose from. The part shares the answer object with its caller and writes
 * its choice there before it leaves the screen, so the answer is complete once the screen closes.
 * Without its page a part draws nothing but still takes buttons.
 */
#include "game/world/menus/talks/choice_pages.h"

#include <algorithm>
#include <array>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/input/vell_button.h"
#include "game/render/page/services/mart_page.h"
#include "game/render/page/services/service_page.h"
#include "game/world/hosts/requests_host.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/talks/money_dial.h"
#include "game/world/menus/talks/nutrelle_selection.h"
#include "game/world/overworld/overworld.h"

namespace tavrel {

namespace {

// How many rows a scrolling list shows at once. CANCEL takes up one of them when it is in view.
constexpr int WINDOW = 4;

// Floors count from the lowest: 0 is "B4F", 4 is "1F" and 15 is "ROOF". Numbers outside the table
// give "?".
std::string floor_name(int floor) {
    constexpr std::array NAMES{"B4F", "B3F", "B2F", "B1F", "1F", "2F",  "3F",  "4F",
                               "5F",  "6F",  "7F",  "8F",  "9F", "10F", "11F", "ROOF"};
    return floor >= 0 && floor < std::ssize(NAMES) ? NAMES[static_cast<std::size_t>(floor)] : "?";
}

// The list has one row more than the lift has floors: row `count()` is CANCEL and has no entry in
// `panel_.floors`. A row must be checked against `count()` before it is used as an index.
// `cursor_` counts from the top of the whole list, and `scroll_` is the first row in view.
class Elevator : public SpeakingPart {
public:
    Elevator(MenuScreen& menu, ElevatorPanel panel, SharedAnswer answer)
        : SpeakingPart(menu),
          panel_(std::move(panel)),
          answer_(std::move(answer)),
          page_(Gen2WorldServicePage::from_data(menu.data(), menu.frame_style())) {
        const std::string asked = menu.data().texts().special_text("elevator", "which_floor");
        // If the game data have no such text, the question is still asked in built-in words.
        say(asked.empty() ? "Which floor?" : asked);
    }

    bool repeats(Button /*direction*/) const override { return true; }

    std::vector<Layer> layers(const MenuOver& /*over*/) const override {
        if (!page_) {
            return {};
        }
        Gen2WorldServicePage::View view;
        view.box = words();
        // The floors appear only when the question has been spoken; until then the text box stands
        // alone.
        if (!is_speaking()) {
            Gen2WorldServicePage::Menu list;
            list.box = Gen2MenuBox::scrolling_menu(12, 1, 18, 9);
            list.box.show_scroll(scroll_, count(), WINDOW);
            // The box wants the cursor counted from its own top: cursor 5 with scroll 3 is its row
            // 2.
            list.content.cursor = cursor_ - scroll_;
            // `<=` lets the row after the last floor through. With six floors and scroll 3 the
            // rows are 3, 4, 5 and 6, and 6 is CANCEL.
            for (int row = scroll_; row <= count() && row < scroll_ + WINDOW; ++row) {
                list.content.items.push_back(row < count() ? name_at(row) : "CANCEL");
            }
            view.menu = std::move(list);
            view.note = {{0, 0, 10, 6}, {{"Now on:", {1, 2}}, {name_at(panel_.current), {4, 4}}}};
        }
        return page_->layers(view);
    }

private:
    bool act(Button button) override {
        if (button == Button::A || button == Button::B) {
            menu().play(Gen2Sfx::SFX_READ_TEXT_2);
            // CANCEL and the floor the player is already on leave the answer untouched, just as B
            // does.
            if (button == Button::A && cursor_ < count() && cursor_ != panel_.current) {
                const ElevatorFloor& floor = panel_.floors[static_cast<std::size_t>(cursor_)];
                answer_->floor =
                    ElevatorStop{floor.floor, floor.warp, {floor.map_group, floor.map_number}};
            }
            menu().leave();
            return true;
        }
        // Has to be taken before the cursor moves, because the call below is given both the old
        // and the new position.
        const ListPosition before{cursor_, scroll_};
        cursor_ = std::clamp(cursor_ + VellButton::vector(button).y, 0, count());
        // Moves the window no further than it takes to keep the cursor in view: cursor 5 with
        // scroll 1 gives clamp(1, 2, 5) = 2. Near the top the lower bound is negative, but the
        // scroll starts at 0 and does not fall below the cursor.
        scroll_ = std::clamp(scroll_, cursor_ - WINDOW + 1, cursor_);
        Gen2ScrollingMenu::after_press(menu().game().services.input, menu().data(), before,
                                       {cursor_, scroll_});
        return true;
    }

    int count() const { return static_cast<int>(panel_.floors.size()); }
    std::string name_at(int row) const {
        return floor_name(panel_.floors[static_cast<std::size_t>(row)].floor);
    }

    ElevatorPanel panel_;
    SharedAnswer answer_;
    int cursor_ = 0, scroll_ = 0;
    std::unique_ptr<Gen2WorldServicePage> page_;
};

// Dials an amount digit by digit. It is a plain `MenuPart`, so there is no speech to wait for and
// the dial takes buttons at once.
class BankDial : public MenuPart {
public:
    BankDial(MenuScreen& menu, const requests::MomBankDial& request, SharedAnswer answer)
        : MenuPart(menu),
          request_(request),
          answer_(std::move(answer)),
          page_(Gen2MartPage::from_data(menu.data(), menu.frame_style())) {}

    bool repeats(Button /*direction*/) const override { return true; }

    bool press(Button button) override {
        const Point way = VellButton::vector(button);
        // Steps in y count downwards, as for the cursor of a list, so the sign is turned to make
        // Up a positive turn.
        dial_.turn(-way.y);
        dial_.move(way.x);
        // B writes nothing, which leaves the -1 that `open_bank_dial` put there.
        if (button == Button::A) {
            answer_->amount = dial_.value();
        }
        if (button == Button::A || button == Button::B) {
            menu().leave();
        }
        return true;
    }

    void advance_frame() override {
        constexpr int HALF = 16;
        frame_ = (frame_ + 1) % (2 * HALF);
        // The picture changes only when the blink does, at frames 0 and 16 of 32, so the frames
        // between need no redraw.
        if (frame_ % HALF == 0) {
            menu().redraw();
        }
    }

    std::vector<Layer> layers(const MenuOver& /*over*/) const override {
        // Must equal the `HALF` in `advance_frame`, or the blink would turn at a frame that asks
        // for no redraw.
        constexpr int HALF = 16;
        if (!page_) {
            return {};
        }
        const bool deposit = request_.mode == requests::MomBankDial::Mode::DEPOSIT;
        // Sums below zero are shown as 0; the request itself keeps them.
        return {page_
                    ->bank_window({.word = deposit ? "DEPOSIT" : "WITHDRAW",
                                   .saved = std::max(request_.saved, 0),
                                   .held = std::max(request_.held, 0),
                                   .amount = dial_.value(),
                                   .digit = dial_.cursor(),
                                   .blink = frame_ >= HALF})
                    .layer(menu().palette())};
    }

private:
    requests::MomBankDial request_;
    SharedAnswer answer_;
    Gen2WorldMoneyDial dial_;
    int frame_ = 0;
    std::unique_ptr<Gen2MartPage> page_;
};

// `selection_` holds the phase of the choice, and `quantity_` exists just while the player is
// setting a number. That one optional decides both which box is drawn and who gets the buttons, so
// it has to be filled and emptied together with the phase.
class Nutrelles : public SpeakingPart {
public:
    Nutrelles(MenuScreen& menu, const std::string& text, SharedAnswer answer)
        : SpeakingPart(menu),
          selection_(menu.data(), menu.host().state()),
          answer_(std::move(answer)),
          page_(Gen2WorldServicePage::from_data(menu.data(), menu.frame_style())) {
        // With one nut at a time the script's own text stands in the box, printed at once.
        // Otherwise the part asks its own question.
        if (one_at_a_time()) {
            say(text, LetterSpeed::INSTANT); // it stands there already
        } else {
            ask_which();
        }
    }

    bool repeats(Button /*direction*/) const override { return !one_at_a_time(); }

    std::vector<Layer> layers(const MenuOver& /*over*/) const override {
        if (!page_) {
            return {};
        }
        Gen2WorldServicePage::View view;
        view.box = words();
        if (!is_speaking()) {
            view.menu = quantity_ ? dial() : list();
        }
        return page_->layers(view);
    }

private:
    /// The first two editions make one ball a visit.
    bool one_at_a_time() const { return !menu().world().quenloe; }

    void ask_which() { say("Which " + menu().data().words().ball_nuts + " should I use?"); }
    void click() { menu().play(Gen2Sfx::SFX_READ_TEXT_2); }

    bool act(Button button) override {
        if (quantity_) {
            turn(button);
        } else if (button == Button::A || button == Button::B) {
            click();
            button == Button::A ? selection_.choose() : selection_.leave();
            // Choosing may lead on to the number or finish at once, so the phase is looked at
            // afterwards. The prompt is given the quantity of the chosen entry.
            if (selection_.phase() == Gen2WorldNutrelle::Phase::SELECT_QUANTITY) {
                quantity_.emplace(selection_.selected_entry()->quantity);
                say("How many should I make?");
            }
        } else {
            const ListPosition before{selection_.cursor(), selection_.scroll()};
            selection_.move(VellButton::vector(button).y);
            if (!one_at_a_time()) {
                Gen2ScrollingMenu::after_press(menu().game().services.input, menu().data(), before,
                                               {selection_.cursor(), selection_.scroll()});
            }
        }
        // The one way out, tested after each button whichever branch took it. Choosing, leaving
        // and confirming a number all pass here, so the answer is written before the screen goes.
        if (selection_.phase() == Gen2WorldNutrelle::Phase::DONE) {
            answer_->item = selection_.item();
            answer_->quantity = selection_.quantity();
            menu().leave();
        }
        return true;
    }

    // While the prompt is pending it stays open. Any other answer ends it, and one that is not a
    // confirmation reaches the selection as 0.
    void turn(Button button) {
        using Answer = Gen2WorldQuantityPrompt::Answer;
        const Answer answer = quantity_->press(button);
        if (answer == Answer::PENDING) {
            return;
        }
        click();
        selection_.choose_quantity(answer == Answer::CONFIRMED ? quantity_->value() : 0);
        // The value has to be read before this, since it goes with the prompt.
        quantity_.reset();
        // If the selection is not done, the list is back and its question is asked again. If it
        // is, `act` writes the answer right after.
        if (selection_.phase() != Gen2WorldNutrelle::Phase::DONE) {
            ask_which();
        }
    }

    Gen2WorldServicePage::Menu list() const {
        constexpr int LIST = Gen2MenuBox::STATICMENU_CURSOR | Gen2MenuBox::STATICMENU_WRAP;
        const auto& nuts = selection_.entries();
        const int count = static_cast<int>(nuts.size()), window = selection_.visible_rows();
        Gen2WorldServicePage::Menu list;
        list.content.cursor = selection_.cursor();
        std::vector<int> quantities;
        // As with the lift, the row after the last nut is CANCEL.
        for (int row = selection_.scroll(); row <= count && row < selection_.scroll() + window;
             ++row) {
            const auto* nut = row < count ? &nuts[static_cast<std::size_t>(row)] : nullptr;
            list.content.items.push_back(nut ? nut->name : "CANCEL");
            // Goes in step with `items`, one number for each row, and CANCEL gets -1 as it has no
            // quantity.
            quantities.push_back(nut ? nut->quantity : -1);
        }
        if (one_at_a_time()) {
            list.box = Gen2MenuBox::from_coords(0, 0, 14, 17, LIST).fit_items(window);
        } else {
            list.box = Gen2MenuBox::scrolling_menu(1, 1, 13, 10);
            list.box.show_scroll(selection_.scroll(), count, WINDOW)
                .show_quantities(7, std::move(quantities));
        }
        return list;
    }

    // May be called only while `quantity_` is set, as `layers` sees to: it follows both the prompt
    // and the selected entry without a check.
    Gen2WorldServicePage::Menu dial() const {
        Gen2WorldServicePage::Menu dial;
        dial.box = Gen2MenuBox::from_coords(6, 9, 19, 12, Gen2MenuBox::STATICMENU_NO_TOP_SPACING);
        dial.box.show_quantities(8, {quantity_->value()}, "×%02d");
        dial.content.items = {selection_.selected_entry()->name};
        return dial;
    }

    Gen2WorldNutrelle selection_;
    std::optional<Gen2WorldQuantityPrompt> quantity_; ///< while the player says how many
    SharedAnswer answer_;
    std::unique_ptr<Gen2WorldServicePage> page_;
};

} // namespace

std::unique_ptr<MenuScreen> open_elevator(const MenuWorld& game, const requests::Elevator& request,
                                          SharedAnswer answer) {
    auto opened = std::make_unique<MenuScreen>(game);
    ElevatorPanel panel = elevator_of(opened->host(), request);
    // A current floor below 0 is refused as well, because the page names that floor by using it as
    // an index.
    if (!panel || panel.current < 0) {
        return nullptr;
    }
    opened->open<Elevator>(std::move(panel), std::move(answer));
    return opened;
}

std::unique_ptr<MenuScreen> open_bank_dial(const MenuWorld& game,
                                           const requests::MomBankDial& request,
                                           SharedAnswer answer) {
    auto opened = std::make_unique<MenuScreen>(game);
    // Set before the page opens, so that it is what the script finds unless A confirms an amount.
    answer->amount = -1;
    opened->open<BankDial>(request, std::move(answer));
    return opened;
}

std::unique_ptr<MenuScreen> open_nutrelles(const MenuWorld& game,
                                           const requests::NutrelleSelection& request,
                                           SharedAnswer answer) {
    auto opened = std::make_unique<MenuScreen>(game);
    // The bag is searched before the part is made. With nothing in it the new screen is dropped
    // and the answer stays as it came.
    if (Gen2WorldNutrelle::find_in_bag(opened->data(), opened->host().state()).empty()) {
        return nullptr;
    }
    opened->open<Nutrelles>(request.text, std::move(answer));
    return opened;
}

} // namespace tavrel
