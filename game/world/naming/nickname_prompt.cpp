/*
 * Talks the player through naming a creature, in steps that call each other back: opening words, a
 * question, the keyboard, last words, then the closed signal. The name travels in name_, which
 * starts as the species' name and is replaced only by what the keyboard yields. Talk and keyboard
 * take turns: while an overlay is open it gets the buttons, otherwise the conversation does.
 */
#include "game/world/naming/nickname_prompt.h"

#include "game/core/services.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/render/menu/menu_transition.h"
#include "game/world/naming/naming_screen.h"
#include "game/world/rules/arrival_texts.h"

namespace tavrel {

// name_ is looked up through request_, so request_ has to stay declared before it in the class.
NicknamePrompt::NicknamePrompt(const Services& services, const GameData& data,
                               NicknameRequest request, Gen2MenuTransition* transition)
    : HandheldScreen(services.options),
      services_(services),
      data_(data),
      request_(std::move(request)),
      transition_(transition),
      name_(data.creatures().species(request_.species).name),
      talk_(services, data),
      overlays_(services.deferred) {}

void NicknamePrompt::begin() {
    const auto ask = [this] {
        if (request_.forced) {
            answer(true);
        } else {
            talk_.ask(
                request_.question.empty() ? caught_nickname_question(name_) : request_.question,
                [this](bool yes) { answer(yes); });
        }
    };
    // A refusal empties the name, so that closed reports nothing named, and goes straight to the
    // end: neither the question nor `after` is reached.
    if (request_.refused) {
        name_.clear();
        talk_.say(request_.before, [this] { finish(); });
    } else if (!request_.before.empty()) {
        talk_.tell(request_.before, ask);
    } else {
        ask();
    }
}

// On NO the species' name is still in name_, and the last words are made with it.
void NicknamePrompt::answer(bool yes) {
    if (!yes) {
        say_after();
    } else if (transition_) {
        transition_->clear_screen([this] { open_keyboard(); }, FadedMenu::NAMING_SCREEN);
    } else {
        open_keyboard();
    }
}

void NicknamePrompt::open_keyboard() {
    auto screen = NamingScreen::open(services_, data_,
                                     {.kind = NamingKeyboard::Kind::CREATURE,
                                      .prompt = nickname_prompt(data_, name_),
                                      .species = request_.species,
                                      .dvs = request_.dvs});
    // Without a keyboard the prompt goes on as if the answer had been NO, so its owner still hears
    // closed.
    if (!screen) {
        say_after();
        return;
    }
    talk_.hide();
    NamingScreen& keyboard = overlays_.open(std::move(screen));
    overlays_.listen(keyboard, keyboard.closed, [this, &keyboard](const std::string& entered) {
        name_ = name_or(data_, entered, name_);
        overlays_.close(keyboard);
        // The fade back is wanted only where a transition led here and the request returns to what
        // lay behind.
        if (transition_ && request_.comes_back) {
            transition_->close_submenu([this] { say_after(); }, FadedMenu::NAMING_SCREEN);
        } else {
            say_after();
        }
    });
}

void NicknamePrompt::say_after() {
    if (request_.after) {
        talk_.say(request_.after(name_), [this] { finish(); });
    } else {
        finish();
    }
}

void NicknamePrompt::finish() {
    talk_.hide();
    closed(name_);
}

void NicknamePrompt::advance_frame() {
    // Starting here and not in the constructor gives the owner time to listen to closed. With
    // nothing to say or ask, closed may sound within this very call, and talk_ and overlays_ are
    // used afterwards, so a listener must not destroy the prompt on the spot.
    if (!started_) {
        started_ = true;
        begin();
    }
    talk_.advance_frame();
    overlays_.advance_frame();
}

bool NicknamePrompt::handle_button(Button button) {
    return overlays_.empty() ? talk_.handle_button(button) : overlays_.handle_button(button);
}

void NicknamePrompt::show(ScreenHost& host) {
    talk_.show(host);
    overlays_.show(host);
}

} // namespace tavrel
