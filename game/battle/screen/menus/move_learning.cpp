/*
 * Leads the player from an offered move to a decision: a first question, then either the list of
 * moves to forget or a second question about giving up. begin() opens the talk, handle_button()
 * takes the presses, and advance_frame() delivers each answer, which changes the stage or ends the
 * talk in finish(). The offer is looked up in the battle again at every stage, so it has to stay
 * pending until it is learned or declined.
 */
#include "game/battle/screen/menus/move_learning.h"

#include "game/battle/rules/questions.h"
#include "game/data/game_data.h"
#include "game/input/vell_button.h"
#include "game/render/battle/battle_boxes.h"

namespace tavrel {

// A talk that is already open is left as it is and also gives true.
bool MoveLearning::begin() {
    const MoveOffer* offer = pending_learn(core_.battle);
    if (open() || offer == nullptr) {
        return open();
    }
    const auto known = core_.battle.party(Side::PLAYER)[offer->index].persistent_moves();
    moves_ = Gen2MoveForget::options(&core_.data, {known.data(), known.size()});
    if (moves_.empty()) {
        core_.play(decline_move(core_.battle)); // or it would be asked for ever
        // True although nothing has opened: the offer was dealt with, and its outcome is playing.
        return true;
    }
    cursor_ = 0;
    enter(Stage::ASK);
    return true;
}

// Needs a pending offer, which is not checked. The fresh YesNo drops the last question's cursor
// and answer, while cursor_ is kept, so a way back from STOP finds the list on the same row.
void MoveLearning::enter(Stage stage) {
    const MoveOffer& offer = *pending_learn(core_.battle);
    const std::string creature = core_.battle.party(Side::PLAYER)[offer.index].display_name();
    const std::string move = core_.texts.move_name(offer.move);
    stage_ = stage;
    choice_ = YesNo();
    core_.say(stage == Stage::ASK    ? talk_.ask_text(creature, move)
              : stage == Stage::STOP ? talk_.stop_text(move)
                                     : talk_.which_text());
}

void MoveLearning::handle_button(Button button) {
    // A press that turns the text is used up here, so it can't also answer or choose.
    if (VellButton::reads_on(button) && core_.box.has_text_left()) {
        core_.box.advance();
        return;
    }
    if (stage_ != Stage::LIST) {
        // The press only clicks; the stage changes when advance_frame() gets the answer out of
        // choice_.
        if (question_read() && choice_.press(button) == YesNo::ANSWERED) {
            core_.click();
        }
        return;
    }
    if (button == Button::A) {
        forget();
    } else if (button == Button::B) {
        enter(Stage::STOP);
    } else if (button == Button::UP || button == Button::DOWN) {
        cursor_ = talk_.step_cursor(cursor_, button == Button::UP ? -1 : 1,
                                    static_cast<int>(moves_.size()));
    }
}

void MoveLearning::advance_frame() {
    const bool asks = open() && stage_ != Stage::LIST;
    if (const auto yes = asks ? choice_.advance_frame() : std::nullopt) {
        answer(*yes);
    }
}

void MoveLearning::answer(bool yes) {
    if (stage_ == Stage::ASK) {
        // In ASK, yes means to learn the move; in STOP, it means to give it up, and no goes back
        // to the first question.
        enter(yes ? Stage::LIST : Stage::STOP);
    } else if (yes) {
        finish(decline_move(core_.battle));
    } else {
        enter(Stage::ASK);
    }
}

void MoveLearning::forget() {
    core_.click();
    const ForgetOption& move = moves_[static_cast<std::size_t>(cursor_)];
    // The stage stays LIST, so the prompt is said again after the refusal.
    if (!move.forgettable) {
        core_.say(talk_.cant_forget_hm_text() + "\uE000" + talk_.which_text());
        return;
    }
    // Without events nothing was learned, and the list stays open.
    if (BattleEvents events = learn_move(core_.battle, move.slot); !events.empty()) {
        finish(std::move(events));
    }
}

void MoveLearning::finish(BattleEvents outcome) {
    stage_ = Stage::NONE;
    core_.awaits_press = false; // the choice was the press
    core_.play(std::move(outcome));
}

void MoveLearning::draw(ScreenHost& host) const {
    if (!open() || !core_.menus) {
        return;
    }
    if (stage_ == Stage::LIST) {
        MenuContent content{.cursor = cursor_};
        for (const ForgetOption& move : moves_) {
            content.items.push_back(move.name);
        }
        host.display(core_.menus->layer(Gen2BattleBoxes::forget(core_.data), content, core_.ink));
    } else if (question_read()) {
        host.display(core_.menus->layer(Gen2BattleBoxes::yes_no(),
                                        {.items = YesNo::options(), .cursor = choice_.cursor()},
                                        core_.ink));
    }
}

} // namespace tavrel
