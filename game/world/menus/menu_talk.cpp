/*
 * Implements the small menus that print a text in a box of their own, take an answer, close and
 * then report it through a callback. For drawing, each one describes its text, list or dial in a
 * MenuOver and hands that to the part below, so that both come out as one picture. Where nothing
 * lies below, add_over() turns the description into layers directly. Presses first serve the text
 * that is still to be read, and only afterwards the answer.
 */
#include "game/world/menus/menu_talk.h"

#include <algorithm>
#include <utility>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/input/vell_button.h"
#include "game/render/menu/menu_page.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/pack/pack_menu_habits.h"

namespace tavrel {
namespace {

constexpr int MOST_ROWS = 8; ///< of a list on the screen

// Starts the text and has every redraw of the box mark the screen as changed, since the layers are
// cached there.
Connection begin(Gen2TextBox& box, MenuScreen& menu, const std::string& text, LetterSpeed speed,
                 bool arrow) {
    set_speed(box, menu, speed);
    box.visible = true;
    box.show_text(text, arrow);
    return box.redrawn.connect([&menu] { menu.redraw(); });
}

/// A part closes first and tells then: that may open the next one.
template <typename... Args>
void close_and_tell(MenuScreen& menu, const MenuPart& part, std::function<void(Args...)>& told,
                    std::type_identity_t<Args>... args) {
    // The callback is moved out of the part before closing, so it no longer depends on the part
    // while it runs. Closing first also means that a part opened by the callback lands on the
    // stack after this one has gone.
    const auto call = std::move(told);
    menu.close(part);
    if (call) {
        call(args...);
    }
}

} // namespace

bool is_unsaved(std::string_view reason) {
    return reason == refusals::SAVE_FAILED || reason == refusals::INVALID_SAVE;
}

std::string unsaved_or(std::string_view reason, std::string otherwise) {
    return is_unsaved(reason) ? SAVE_FAILED : std::move(otherwise);
}

std::vector<Layer> MenuGround::layers(const MenuOver& over) const {
    std::vector<Layer> layers;
    add_over(layers, menu(), over);
    return layers;
}

MenuMessage::MenuMessage(MenuScreen& menu, const std::string& text, std::function<void()> read,
                         LetterSpeed speed)
    : MenuPart(menu), box_(menu.game().services, menu.data()), read_(std::move(read)) {
    // A silent end mutes only the last press; turning to further pages still clicks.
    clicked_ = box_.prompt_answered.connect([this, &menu](int effect) {
        if (!silent_end_ || box_.has_pages_left()) {
            menu.play(effect);
        }
    });
    drawn_ = begin(box_, menu, text, speed, true);
}

void MenuMessage::end_with(int effect) {
    // A press during the jingle is remembered by the hold and comes back as A afterwards, which
    // then closes the message.
    when_printed([this, effect] {
        menu().play(effect);
        menu().hold_for_jingle();
    });
}

void MenuMessage::wait_for_nobody() {
    waits_ = false;
    box_.set_blink_cursor(false);
}

void MenuMessage::end_silently(bool arrow) {
    silent_end_ = true;
    box_.set_blink_cursor(arrow);
}

MenuMessage& MenuMessage::show_arrow(bool shown) {
    box_.set_blink_cursor(shown);
    return *this;
}

bool MenuMessage::press(Button button) {
    // The text is out but the call for that moment is still due. Closing now would lose it.
    if (printed_ && !box_.has_text_left()) {
        return true; // it happens in the next frame
    }
    // The order matters, as advance() moves the text on and may be asked only for a press that
    // counts. When it returns false nothing is left to read, and the message closes. One that
    // waits for nobody is closed by advance_frame() instead.
    if (VellButton::reads_on(button) && (waits_ || box_.has_text_left()) && !box_.advance()) {
        close_and_tell(menu(), *this, read_);
    }
    return true;
}

void MenuMessage::advance_frame() {
    box_.advance_frame();
    if (box_.has_text_left()) {
        return;
    }
    // Taken out before it is called, so it happens once and may set another call for the next
    // frame.
    if (const auto call = std::exchange(printed_, nullptr)) {
        call();
    }
    if (!waits_) {
        close_and_tell(menu(), *this, read_);
    }
}

std::vector<Layer> MenuMessage::layers(const MenuOver& /*over*/) const {
    return over_menu(menu(), *this, {.speech = &box_});
}

MenuQuestion::MenuQuestion(MenuScreen& menu, const std::string& text,
                           std::function<void(bool)> answered, LetterSpeed speed)
    : MenuPart(menu), box_(menu.game().services, menu.data()), answered_(std::move(answered)) {
    click_on_pages(box_, menu);
    drawn_ = begin(box_, menu, text, speed, false);
}

void MenuQuestion::wait_for_press(bool arrow) {
    owes_press_ = true;
    box_.set_blink_cursor(arrow);
    arrow_ = arrow;
}

bool MenuQuestion::press(Button button) {
    if (!open()) {
        if (VellButton::reads_on(button) && box_.has_text_left()) {
            box_.advance();
        } else if (VellButton::reads_on(button)) {
            // This press only brings up YES and NO; it does not answer, even if it was B.
            owes_press_ = false;
            box_.set_blink_cursor(false);
            if (arrow_) {
                menu().play(Gen2Sfx::SFX_READ_TEXT_2);
            }
        }
    } else if (choice_.press(button) == YesNo::ANSWERED) {
        // Noted here because the answer itself arrives from advance_frame() some frames later,
        // when the button is no longer known.
        by_b_ = button == Button::B;
        menu().play(Gen2Sfx::SFX_READ_TEXT_2);
    }
    return true;
}

void MenuQuestion::advance_frame() {
    box_.advance_frame();
    const std::optional<bool> yes = choice_.advance_frame();
    if (!yes) {
        return;
    }
    // B goes to its own call if there is one, and answered_ is then not called at all.
    if (by_b_ && cancelled_) {
        close_and_tell(menu(), *this, cancelled_);
    } else {
        close_and_tell(menu(), *this, answered_, *yes);
    }
}

std::vector<Layer> MenuQuestion::layers(const MenuOver& /*over*/) const {
    MenuOver over{.speech = &box_, .question = true};
    if (open()) {
        over.choice = {Gen2MenuBox::yes_no(), YesNo::options(), choice_.cursor()};
    }
    return over_menu(menu(), *this, over);
}

MenuChoice::MenuChoice(MenuScreen& menu, const Gen2MenuBox& box, std::vector<std::string> items,
                       std::function<void(int)> chosen)
    : MenuPart(menu),
      choice_{box, std::move(items)},
      chosen_(std::move(chosen)),
      question_(menu.game().services, menu.data()) {
    click_on_pages(question_, menu);
}

MenuChoice& MenuChoice::ask(const std::string& text) {
    drawn_ = begin(question_, menu(), text, LetterSpeed::OPTION, false);
    return *this;
}

MenuChoice& MenuChoice::stop_at_ends() {
    goes_round_ = false;
    return *this;
}

bool MenuChoice::press(Button button) {
    if (question_.has_text_left()) {
        if (VellButton::reads_on(button)) {
            question_.advance();
        }
        return true;
    }
    const int count = static_cast<int>(choice_.items.size());
    // The callback gets the row in the whole list, not the one on the screen.
    if (VellButton::reads_on(button)) {
        menu().play(Gen2Sfx::SFX_READ_TEXT_2);
        close_and_tell(menu(), *this, chosen_, button == Button::A ? choice_.cursor : -1);
        return true;
    }
    const int row = choice_.cursor + VellButton::vector(button).y;
    choice_.cursor = goes_round_ ? (row + count) % count : std::clamp(row, 0, count - 1);
    // Scrolls just as far as the cursor needs. Of ten rows, going round from row 0 to row 9 gives
    // a lower bound of 9 - 8 + 1 = 2, so rows 2 to 9 are seen. Back at row 5 the first row stays
    // 2, and at row 1 it becomes 1.
    first_row_ =
        std::clamp(first_row_, std::max(choice_.cursor - MOST_ROWS + 1, 0), choice_.cursor);
    return VellButton::is_direction(button);
}

std::vector<Layer> MenuChoice::layers(const MenuOver& /*over*/) const {
    // Without a question the speech is null, so no empty text box is drawn.
    MenuOver over{.speech = question_.text_lines().empty() ? nullptr : &question_,
                  .question = true};
    if (!question_.has_text_left()) {
        const int count = static_cast<int>(choice_.items.size());
        const auto from = choice_.items.begin() + first_row_;
        // The cursor is made relative to the rows in sight: row 9 with first row 2 is drawn at
        // place 7.
        over.choice = {choice_.box,
                       {from, from + std::min(count - first_row_, MOST_ROWS)},
                       choice_.cursor - first_row_};
    }
    return over_menu(menu(), *this, over);
}

MenuQuantity::MenuQuantity(MenuScreen& menu, const std::string& text, const Gen2MenuBox& box,
                           int available, std::function<void(int)> chosen, Price price,
                           LetterSpeed speed)
    : MenuPart(menu),
      box_(menu.game().services, menu.data()),
      dial_(box),
      quantity_(available, PackMenuHabits::of(menu.data()).quantities_go_in_tens),
      chosen_(std::move(chosen)),
      price_(std::move(price)) {
    click_on_pages(box_, menu);
    drawn_ = begin(box_, menu, text, speed, false);
    // Has to follow begin(), which makes the box visible whatever the text is.
    box_.visible = !text.empty();
}

bool MenuQuantity::press(Button button) {
    using Answer = Gen2WorldQuantityPrompt::Answer;
    if (box_.has_text_left()) {
        if (VellButton::reads_on(button)) {
            box_.advance();
        }
        return true;
    }
    const Answer answer = quantity_.press(button);
    // A dial that stays calls chosen_ in place, without moving it out, because it can be confirmed
    // again. Cancelling closes even such a dial and reports 0.
    if (answer == Answer::CONFIRMED && stays_) {
        chosen_(quantity_.value());
    } else if (answer != Answer::PENDING) {
        close_and_tell(menu(), *this, chosen_, answer == Answer::CONFIRMED ? quantity_.value() : 0);
    }
    return true;
}

void MenuQuantity::advance_frame() {
    box_.advance_frame();
}

std::vector<Layer> MenuQuantity::layers(const MenuOver& /*over*/) const {
    MenuOver over{.speech = box_.visible ? &box_ : nullptr, .question = true};
    // The subtotal is worked out anew for each picture, so it follows the number on the dial.
    if (at_once_ || !box_.has_text_left()) {
        over.dial = MenuOver::Dial{dial_, quantity_.value()};
        if (price_) {
            over.dial->subtotal = price_(quantity_.value());
        }
    }
    return over_menu(menu(), *this, over);
}

int list_step(Button button) {
    const Point way = VellButton::vector(button);
    // A sideways direction wins; otherwise the vertical one counts.
    return way.x != 0 ? way.x : way.y;
}

std::vector<Layer> over_menu(const MenuScreen& menu, const MenuPart& part, const MenuOver& over) {
    // The lowest part has nothing below it and is drawn straight over the map.
    if (const MenuPart* below = menu.below(part)) {
        return below->layers(over);
    }
    std::vector<Layer> layers;
    add_over(layers, menu, over);
    return layers;
}

void add_over(std::vector<Layer>& layers, const MenuScreen& menu, const MenuOver& over) {
    if (over.speech) {
        // The text goes in first, so that lists and dials are drawn on top of it.
        layers.push_back(over.speech->layer(menu.palette()));
    }
    if (!over.choice && !over.dial) {
        return;
    }
    // Without a page only the text is shown.
    const auto page = Gen2MenuPage::from_data(menu.data(), menu.frame_style());
    if (page && over.choice) {
        layers.push_back(page->layer(over.choice->box,
                                     {.items = over.choice->items, .cursor = over.choice->cursor},
                                     menu.palette()));
    }
    if (page && over.dial) {
        const Gen2MenuBox& box = over.dial->box;
        // Numbers below ten get a leading zero: 5 becomes ×05, and 12 becomes ×12. They stand one
        // cell inside the frame of the box.
        const std::string digits = std::to_string(over.dial->quantity);
        layers.push_back(page->layer(
            box,
            {.extras = {{(digits.size() < 2 ? "×0" : "×") + digits, {box.left + 1, box.top + 1}}}},
            menu.palette()));
    }
}

} // namespace tavrel
