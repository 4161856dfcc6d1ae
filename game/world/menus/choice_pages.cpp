/*
 * Runs three pages that a script opens to get a choice back: a floor of a lift, an amount for the
 * bank, and an item with its quantity. Each open function builds a screen, puts one part on it and
 * hands over the shared answer; the part writes its result there and then leaves the screen, so
 * the answer must be read after the visit. A lift without a usable panel and a bag without fitting
 * items give null instead of a screen. The pages draw nothing when their page data could not be
 * made, but still take buttons.
 */
#include "game/world/menus/choice_pages.h"

#include <algorithm>
#include <array>

#include "game/core/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/input/vell_button.h"
#include "game/render/page/mart_page.h"
#include "game/render/page/service_page.h"
#include "game/world/hosts/requests_host.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/rules/money_dial.h"
#include "game/world/rules/nutrelle_selection.h"

namespace tavrel {

namespace {

// How many rows of the lift's list are in view, CANCEL among them.
constexpr int WINDOW = 4;

// Floors count up from the lowest: 0 is B4F, 4 is 1F and 15 is ROOF. A number outside 0 to 15
// gives a question mark instead of reading past the table.
std::string floor_name(int floor) {
    constexpr std::array NAMES{"B4F", "B3F", "B2F", "B1F", "1F", "2F",  "3F",  "4F",
                               "5F",  "6F",  "7F",  "8F",  "9F", "10F", "11F", "ROOF"};
    return floor >= 0 && floor < std::ssize(NAMES) ? NAMES[static_cast<std::size_t>(floor)] : "?";
}

// The cursor runs from 0 to count(), one past the last floor, and that extra row is CANCEL. A row
// must be checked against count() before it is used to look up a floor.
class Elevator : public MenuPart {
public:
    Elevator(MenuScreen& menu, ElevatorPanel panel, SharedAnswer answer)
        : MenuPart(menu),
          panel_(std::move(panel)),
          answer_(std::move(answer)),
          page_(Gen2WorldServicePage::from_data(menu.data(), menu.frame_style())) {}

    bool repeats(Button /*direction*/) const override { return true; }

    bool press(Button button) override {
        if (button == Button::A || button == Button::B) {
            menu().play(Gen2Sfx::SFX_READ_TEXT_2);
            // B, CANCEL and the floor where the lift already stands leave the floor in the answer
            // as it was, so no journey is reported.
            if (button == Button::A && cursor_ < count() && cursor_ != panel_.current) {
                const ElevatorFloor& floor = panel_.floors[static_cast<std::size_t>(cursor_)];
                answer_->floor =
                    ElevatorStop{floor.floor, floor.warp, {floor.map_group, floor.map_number}};
            }
            menu().leave();
            return true;
        }
        cursor_ = std::clamp(cursor_ + VellButton::vector(button).y, 0, count());
        // Keeps the cursor among the four rows in view: from scroll_ 0, a step to row 4 gives the
        // bounds 1 and 4 and scrolls to 1. Near the top the lower bound is negative, but scroll_
        // starts at 0 and the clamp never takes it below that.
        scroll_ = std::clamp(scroll_, cursor_ - WINDOW + 1, cursor_);
        return true;
    }

    std::vector<Layer> layers(const MenuOver& /*over*/) const override {
        if (!page_) {
            return {};
        }
        Gen2WorldServicePage::Menu list;
        list.box = Gen2MenuBox::scrolling_menu(12, 1, 18, 9);
        list.box.show_scroll(scroll_, count(), WINDOW);
        list.content.cursor = cursor_ - scroll_;
        for (int row = scroll_; row <= count() && row < scroll_ + WINDOW; ++row) {
            list.content.items.push_back(row < count() ? name_at(row) : "CANCEL");
        }
        Gen2WorldServicePage::View view;
        view.menu = std::move(list);
        const std::string asked = menu().data().texts().special_text("elevator", "which_floor");
        view.message = asked.empty() ? "Which floor?" : asked;
        // The current floor is looked up without a check, which is why open_elevator refuses a
        // panel where it is negative.
        view.note = {{0, 0, 10, 6}, {{"Now on:", {1, 2}}, {name_at(panel_.current), {4, 4}}}};
        return page_->layers(view);
    }

private:
    int count() const { return static_cast<int>(panel_.floors.size()); }
    std::string name_at(int row) const {
        return floor_name(panel_.floors[static_cast<std::size_t>(row)].floor);
    }

    ElevatorPanel panel_;
    SharedAnswer answer_;
    int cursor_ = 0, scroll_ = 0;
    std::unique_ptr<Gen2WorldServicePage> page_;
};

// A dial for one amount of money, used for paying in and for taking out; the mode changes only the
// word in the window. Nothing is moved between the accounts here, the amount just goes into the
// answer.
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
        // Down is positive, as in the lists, so the sign is turned round for the digit.
        dial_.turn(-way.y);
        dial_.move(way.x);
        if (button == Button::A) {
            answer_->amount = dial_.value();
        }
        if (button == Button::A || button == Button::B) {
            menu().leave();
        }
        return true;
    }

    void advance_frame() override {
        // frame_ runs from 0 to 31, and a redraw is asked for at 16 and at 0, the two frames at
        // which the blink in layers() changes.
        constexpr int HALF = 16;
        frame_ = (frame_ + 1) % (2 * HALF);
        if (frame_ % HALF == 0) {
            menu().redraw();
        }
    }

    std::vector<Layer> layers(const MenuOver& /*over*/) const override {
        // Has to equal HALF in advance_frame, or the blink would change at frames that ask for no
        // redraw.
        constexpr int HALF = 16;
        if (!page_) {
            return {};
        }
        const bool deposit = request_.mode == requests::MomBankDial::Mode::DEPOSIT;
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

// The rules live in selection_, which keeps the cursor, the scroll and the phase; this part passes
// buttons on to it and then lets follow() act on the phase that came out.
class Nutrelles : public MenuPart {
public:
    Nutrelles(MenuScreen& menu, SharedAnswer answer)
        : MenuPart(menu),
          selection_(menu.data(), menu.host().state()),
          answer_(std::move(answer)),
          page_(Gen2WorldServicePage::from_data(menu.data(), menu.frame_style())) {}

    bool press(Button button) override {
        if (button == Button::A || button == Button::B) {
            menu().play(Gen2Sfx::SFX_READ_TEXT_2);
            button == Button::A ? selection_.choose() : selection_.leave();
        } else {
            selection_.move(VellButton::vector(button).y);
        }
        follow();
        return true;
    }

    std::vector<Layer> layers(const MenuOver& over) const override {
        if (!page_) {
            return {};
        }
        const auto& nuts = selection_.entries();
        const int count = static_cast<int>(nuts.size()), window = selection_.visible_rows();
        Gen2WorldServicePage::Menu list;
        list.box = Gen2MenuBox::from_coords(5, 1, 18, 10, Gen2MenuBox::STATICMENU_CURSOR);
        list.content.cursor = selection_.cursor();
        // The row equal to count is CANCEL, so the loop may reach it but must not read an entry
        // for it.
        for (int row = selection_.scroll(); row <= count && row < selection_.scroll() + window;
             ++row) {
            list.content.items.push_back(row < count ? nuts[static_cast<std::size_t>(row)].name
                                                     : "CANCEL");
        }
        Gen2WorldServicePage::View view;
        view.menu = std::move(list);
        std::vector<Layer> layers = page_->layers(view);
        add_over(layers, menu(), over);
        return layers;
    }

private:
    // Acts on the phase after each change. Choosing an item opens the quantity dial, whose
    // callback hands the number to selection_ and calls this again, so the same method also ends
    // the visit once the phase is DONE. In other phases it does nothing and the list stays.
    void follow() {
        if (selection_.phase() == Gen2WorldNutrelle::Phase::SELECT_QUANTITY) {
            menu().open<MenuQuantity>("How many?", Gen2MenuBox::from_coords(15, 9, 19, 11, 0),
                                      selection_.selected_entry()->quantity, [this](int quantity) {
                                          selection_.choose_quantity(quantity);
                                          follow();
                                      });
        } else if (selection_.phase() == Gen2WorldNutrelle::Phase::DONE) {
            answer_->item = selection_.item();
            answer_->quantity = selection_.quantity();
            menu().leave();
        }
    }

    Gen2WorldNutrelle selection_;
    SharedAnswer answer_;
    std::unique_ptr<Gen2WorldServicePage> page_;
};

} // namespace

std::unique_ptr<MenuScreen> open_elevator(const MenuWorld& game, const requests::Elevator& request,
                                          SharedAnswer answer) {
    auto opened = std::make_unique<MenuScreen>(game);
    // The panel is read through the new screen's host, so the screen is built first and dropped
    // again if there is nothing to show.
    ElevatorPanel panel = elevator_of(opened->host(), request);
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
    // Set before the page opens and overwritten only by A, so -1 afterwards means that the player
    // backed out, while 0 is an amount chosen with A.
    answer->amount = -1;
    opened->open<BankDial>(request, std::move(answer));
    return opened;
}

std::unique_ptr<MenuScreen> open_nutrelles(const MenuWorld& game, SharedAnswer answer) {
    auto opened = std::make_unique<MenuScreen>(game);
    // Refused before the list opens, so it never starts with CANCEL alone.
    if (Gen2WorldNutrelle::find_in_bag(opened->data(), opened->host().state()).empty()) {
        return nullptr;
    }
    opened->open<Nutrelles>(std::move(answer));
    return opened;
}

} // namespace tavrel
