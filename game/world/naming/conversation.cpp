/*
 * Leads a talk through one text box, where each step is said, told or asked and a callback carries
 * on from there. Frames print the text and collect the answer to a question, while buttons read on
 * or move the choice. A callback is taken out of its member before it runs, so it may itself start
 * the next step.
 */
#include "game/world/naming/conversation.h"

#include <utility>

#include "game/core/services.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/world/sound_data.h"
#include "game/input/vell_button.h"
#include "game/options/options.h"
#include "game/render/host/screen_host.h"

namespace tavrel {

Conversation::Conversation(const Services& services, const GameData& data)
    : data_(data),
      sound_(services.sound),
      box_(services, data),
      page_(Gen2MenuPage::from_data(data, services.options.textbox_frame)) {
    box_.prompt_answered.listen([this](int effect) { sound_.play(data_.sounds().effect(effect)); });
}

void Conversation::start(Mode mode, const std::string& text) {
    mode_ = mode;
    box_.visible = true;
    box_.show_text(text, mode == Mode::SAYS);
}

void Conversation::say(const std::string& text, std::function<void()> read) {
    next_ = std::move(read);
    start(Mode::SAYS, text);
}

void Conversation::tell(const std::string& text, std::function<void()> printed) {
    next_ = std::move(printed);
    start(Mode::TELLS, text);
}

void Conversation::ask(const std::string& question, std::function<void(bool)> answered) {
    answered_ = std::move(answered);
    choice_ = YesNo();
    // Drawn ahead of time; show leaves this layer out until the question has been printed.
    draw_choice();
    start(Mode::ASKS, question);
}

// In SILENT neither frames nor buttons reach go_on, so a callback still waiting is not called.
void Conversation::hide() {
    mode_ = Mode::SILENT;
    box_.visible = false;
}

void Conversation::draw_choice() {
    if (page_) {
        choice_layer_ = page_->layer(Gen2MenuBox::yes_no(),
                                     {.items = YesNo::options(), .cursor = choice_.cursor()});
    }
}

void Conversation::go_on() {
    // Set before the callback runs, because that may start a new step whose mode has to stand.
    mode_ = Mode::SILENT;
    if (const auto next = std::exchange(next_, nullptr)) {
        next();
    }
}

void Conversation::advance_frame() {
    if (choosing()) {
        if (const auto yes = choice_.advance_frame()) {
            mode_ = Mode::SILENT;
            std::exchange(answered_, nullptr)(*yes);
        }
        return;
    }
    box_.advance_frame();
    // Told text goes on by itself here, whereas said text waits for a press in handle_button.
    if (mode_ == Mode::TELLS && !box_.has_text_left()) {
        go_on();
    }
}

bool Conversation::handle_button(Button button) {
    if (mode_ == Mode::SILENT) {
        return false;
    }
    if (choosing()) {
        if (choice_.press(button) == YesNo::ANSWERED) {
            sound_.play(data_.sounds().effect(Gen2Sfx::SFX_READ_TEXT_2));
        }
        draw_choice();
        return true;
    }
    if (!VellButton::reads_on(button)) {
        return false;
    }
    // While a question is still printing, a press only moves the text along.
    if (!box_.advance() && mode_ == Mode::SAYS) {
        go_on();
    }
    return true;
}

void Conversation::show(ScreenHost& host) const {
    host.display(box_.layer());
    if (choosing()) {
        host.display(choice_layer_);
    }
}

} // namespace tavrel
