/*
 * Puts the card game on the screen and joins it to buttons, sound and picture. A frame either runs
 * the box for yes and no, waits for a sound or steps the game, and a button goes to the call that
 * fits the open prompt. The events that the game has queued are then fetched and become sounds,
 * music or the text on show. When the game is over, the screen reports the coins that are left.
 */
#include "game/world/minigames/card_flip_screen.h"

#include <utility>

#include "game/core/services.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/screens/minigame_data.h"
#include "game/data/world/sound_data.h"

namespace tavrel {

using Prompt = Gen2CardFlip::Prompt;

CardFlipScreen::CardFlipScreen(const Services& services, const GameData& data,
                               std::shared_ptr<const Gen2CardFlipPage> page, Palette objects,
                               int coins, Random& random)
    : HandheldScreen(services.options),
      services_(services),
      data_(data),
      page_(std::move(page)),
      objects_(std::move(objects)),
      game_(page_->board(), coins, random) {
    // The game queues its music and first question while it is constructed, so they are fetched
    // before the first frame.
    tell_events();
}

void CardFlipScreen::advance_frame() {
    // While the answered box is held, the game stands still and hears nothing until the answer
    // comes out.
    if (choice_.holding()) {
        if (const auto yes = choice_.advance_frame()) {
            // Box and text are cleared before the game hears the answer, because the answer can
            // bring a new text, which must not be wiped.
            choice_ = YesNo();
            text_.clear();
            game_.answer_yes_no(*yes);
            tell_events();
        }
        return;
    }
    if (game_.waits_for_sound()) {
        if (services_.sound.still_waiting(watch_)) {
            return;
        }
        // The watch starts afresh, since sound_ended() may leave the game waiting for a second
        // sound.
        watch_ = {};
        game_.sound_ended();
    }
    ++frame_;
    const bool goes_on = game_.advance() || game_.waits_for_sound();
    tell_events();
    if (!goes_on) {
        closed(game_.coins());
    }
}

bool CardFlipScreen::handle_button(Button button) {
    switch (game_.prompt()) {
        case Prompt::YES_NO:
            answer_question(button);
            break;
        case Prompt::PRESS:
            if (button == Button::A || button == Button::B) {
                game_.dismiss_text();
            }
            break;
        // Both prompts can share this, because move_cursor() does nothing unless a bet is being
        // placed.
        case Prompt::CHOOSE:
        case Prompt::BET:
            if (button == Button::A) {
                game_.press_a();
            } else {
                game_.move_cursor(button);
            }
            break;
        case Prompt::NONE:
            break;
    }
    tell_events();
    return true;
}

void CardFlipScreen::answer_question(Button button) {
    if (choice_.press(button) == YesNo::ANSWERED) {
        // Only the click is played here. The game gets the answer later, from advance_frame().
        services_.sound.play(data_.sounds().effect(Gen2Sfx::SFX_READ_TEXT_2));
    }
}

void CardFlipScreen::tell_events() {
    for (const MinigameEvent& event : game_.take_events()) {
        switch (event.kind) {
            case MinigameEvent::Kind::SOUND: // the answer's click would keep one away
                services_.sound.play(data_.sounds().effect(event.number, game_.waits_for_sound()));
                break;
            case MinigameEvent::Kind::MUSIC:
                services_.sound.play(data_.sounds().music(event.number));
                break;
            case MinigameEvent::Kind::TEXT:
                text_ = data_.minigames().card_flip_text(event.text);
                break;
            default:
                break;
        }
    }
}

void CardFlipScreen::show(ScreenHost& host) {
    constexpr int BLINK_FRAMES = 8;
    CardFlipView view = game_.view();
    view.text = text_;
    // The arrow is on for frames 0 to 7, off for 8 to 15, and so on. frame_ does not count while a
    // sound is awaited or an answer is held.
    view.arrow =
        game_.prompt() == Prompt::PRESS && game_.text_blinks() && frame_ / BLINK_FRAMES % 2 == 0;
    view.yes_no = game_.prompt() == Prompt::YES_NO ? choice_.cursor() : -1;
    const SharedPicture table = picture_.of(view, [&] { return page_->picture(view, objects_); });
    // The top left pixel of the table gives the colour for the display around it.
    host.display_on(color_of_pixel(table->at(0, 0)), table); // its felt goes on
}

} // namespace tavrel
