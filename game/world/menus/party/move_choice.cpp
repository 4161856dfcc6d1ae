/*
 * Lets the player pick one of a creature's moves, or none, beneath a question. The question and
 * the refusal share one speech box, and moving the cursor brings the question back. The result
 * goes to the callback once, after the part has closed.
 */
#include "game/world/menus/party/move_choice.h"

#include <optional>

#include "game/data/game_data.h"
#include "game/input/vell_button.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"

namespace tavrel {

MoveChoice::MoveChoice(MenuScreen& menu, const Gen2MenuBox& box, std::vector<ForgetOption> moves,
                       std::string question, Chosen chosen)
    : MenuPart(menu),
      box_(box),
      moves_(std::move(moves)),
      question_(std::move(question)),
      chosen_(std::move(chosen)),
      speech_(menu.game().services, menu.data()) {
    speech_.instant = true;
    speech_.visible = true;
    say(question_);
}

void MoveChoice::say(const std::string& text) {
    speech_.show_text(text, false);
    menu().redraw();
}

bool MoveChoice::press(Button button) {
    if (button == Button::B) {
        close_with(nullptr);
    } else if (button == Button::A) {
        const ForgetOption& move = moves_[static_cast<std::size_t>(cursor_)];
        // Without a refusal text even a move that is not forgettable is handed over, and the
        // receiver of the choice has to deal with it. With one, the menu stays open. The list must
        // not be empty here.
        if (move.forgettable || refusal_.empty()) {
            close_with(&move);
        } else {
            say(refusal_);
        }
    } else if (const int step = VellButton::vector(button).y; step != 0) {
        cursor_ = Gen2MoveForget::of(menu().data())
                      .step_cursor(cursor_, step, static_cast<int>(moves_.size()));
        say(question_);
    }
    return true;
}

// The callback and the move are taken out first, since closing may destroy this part and the list
// that the pointer leads into. The callback gets null after B; otherwise its pointer is good for
// the length of the call, so it has to copy what it keeps.
void MoveChoice::close_with(const ForgetOption* move) {
    const auto chosen = std::move(chosen_);
    const auto copy = move ? std::optional(*move) : std::nullopt;
    menu().close(*this);
    chosen(copy ? &*copy : nullptr);
}

std::vector<Layer> MoveChoice::layers(const MenuOver& /*over*/) const {
    std::vector<std::string> names;
    for (const ForgetOption& move : moves_) {
        names.push_back(move.name);
    }
    return over_menu(menu(), *this,
                     {.speech = &speech_, .choice = {{box_, std::move(names), cursor_}}});
}

} // namespace tavrel
