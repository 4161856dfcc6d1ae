/*
 * Runs a slot machine of either generation from frames and button presses, and shows what it has
 * to say. A frame or a press steps the machine through step(), after which tell_events() turns its
 * queued events into sounds, music and text. In a frame a given yes or no comes first, then a
 * sound that is waited for, and only then the next step. The shared part reaches the machine
 * through machine() and its sounds through play(), while the subclasses hold the rules and draw
 * them.
 */
#include "game/world/minigames/slot_machine_screen.h"

#include <algorithm>
#include <utility>

#include "game/core/services.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/screens/minigame_data.h"
#include "game/data/world/sound_data.h"
#include "game/import/text/text_filling.h"
#include "game/input/input_gate.h"
#include "game/options/options.h"
#include "game/render/gen1/gen1_colors.h"
#include "game/render/menu/list_cursor.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

using Prompt = SlotMachine::Prompt;

// Anything but GEN1 takes the second branch. A null from the rules of the first generation or the
// page of the second is passed on in place of a screen, so the caller must check for it.
std::unique_ptr<SlotMachineScreen> SlotMachineScreen::open(const Services& services,
                                                           const GameData& data, int coins,
                                                           bool lucky, Random& random) {
    if (data.generation() == RomRegistry::GEN1) {
        auto rules = Gen1SlotMachine::create(data, coins, lucky, random);
        return rules ? std::make_unique<Gen1SlotMachineScreen>(services, data, std::move(rules))
                     : nullptr;
    }
    auto page = Gen2SlotMachinePage::from_data(data, services.options.textbox_frame);
    return page ? std::make_unique<Gen2SlotMachineScreen>(services, data, std::move(page), coins,
                                                          lucky, random)
                : nullptr;
}

SlotMachineScreen::SlotMachineScreen(const Services& services, const GameData& data)
    : HandheldScreen(services.options), services_(services), data_(data) {}

void SlotMachineScreen::advance_frame() {
    ++frame_;
    // While an answer is held the machine stands still. Once it comes out, choice_ is made anew,
    // so that the next question starts fresh and this branch is left.
    if (choice_.holding()) {
        if (const auto yes = choice_.advance_frame()) {
            choice_ = YesNo();
            text_.clear();
            machine().answer_play_again(*yes);
            tell_events();
        }
        return;
    }
    // The machine knows only that it waits; watch_ tells whether the sound still plays. Once it
    // has ended, this same frame goes on to step.
    if (machine().waits_for_sound()) {
        if (services_.sound.still_waiting(watch_)) {
            return;
        }
        watch_ = {};
        machine().sound_ended();
    }
    // If a press has stepped the machine since the last frame, this frame gives up its own step,
    // or the reels would run ahead. Asking clears the flag.
    if (!std::exchange(stepped_by_press_, false)) {
        step();
    }
}

void SlotMachineScreen::step() {
    // A machine that has been left may still wait for a sound. The screen then stays open, and
    // advance() is asked again once that has ended. The events are told before closed goes out
    // with the coins.
    const bool goes_on = machine().advance() || machine().waits_for_sound();
    tell_events();
    if (!goes_on) {
        closed(machine().coins());
    }
}

bool SlotMachineScreen::handle_button(Button button) {
    switch (machine().prompt()) {
        case Prompt::BET:
            press_on_bets(button);
            break;
        case Prompt::PLAY_AGAIN:
            if (choice_.press(button) == YesNo::ANSWERED) {
                answer_begun();
            }
            break;
        case Prompt::TEXT:
        case Prompt::PRESS:
            if (button == Button::A || button == Button::B) {
                machine().dismiss_text();
            }
            break;
        case Prompt::NONE:
            if (button == Button::A) {
                machine().press_a();
            }
            // Every button steps the machine at once, though only A is passed on to it. step() has
            // told the events and may have closed the screen, so nothing more is done here.
            stepped_by_press_ = true;
            step();
            return true;
    }
    tell_events();
    return true;
}

void SlotMachineScreen::press_on_bets(Button button) {
    constexpr int ROWS = 3, LEAVE = -1;
    if (button == Button::UP || button == Button::DOWN) {
        bet_row_ = stepped_row(bet_row_, button, ROWS);
    } else if (button == Button::A || button == Button::B) {
        // The old text goes before handle_button() tells the events, which may bring the next one.
        // B sends -1, which is no row of the menu and so leaves.
        text_.clear();
        machine().answer_bet(button == Button::A ? bet_row_ : LEAVE);
    }
}

void SlotMachineScreen::tell_events() {
    // Taking the events empties the queue, so each is told once.
    for (const MinigameEvent& event : machine().take_events()) {
        switch (event.kind) {
            case MinigameEvent::Kind::SOUND:
                play(event.number);
                break;
            case MinigameEvent::Kind::MUSIC:
                services_.sound.play(data_.sounds().music(event.number));
                break;
            case MinigameEvent::Kind::MUSIC_PAUSED:
                services_.sound.set_gen1_music_paused(event.number != 0);
                break;
            case MinigameEvent::Kind::TEXT:
                // A payout marks the text as one of a win, and show() draws the win box and arrow
                // by that mark. The next text without a payout takes it back.
                tells_win_ = event.payout.has_value();
                text_ = filled(data_.minigames().slots_text(event.text),
                               {std::to_string(event.payout.value_or(0))});
                break;
            case MinigameEvent::Kind::WAIT:
                break;
        }
    }
}

// The second generation

Gen2SlotMachineScreen::Gen2SlotMachineScreen(const Services& services, const GameData& data,
                                             std::shared_ptr<const Gen2SlotMachinePage> page,
                                             int coins, bool lucky, Random& random)
    : SlotMachineScreen(services, data),
      page_(std::move(page)),
      machine_({data.minigames().slots_reel(0), data.minigames().slots_reel(1),
                data.minigames().slots_reel(2)},
               coins, lucky, random) {
    // The base constructor could not do this: machine_ does not exist there yet, and machine() and
    // play() have no body to call.
    tell_events();
}

void Gen2SlotMachineScreen::play(int sound) {
    services_.sound.play(data_.sounds().effect(sound));
}

void Gen2SlotMachineScreen::answer_begun() {
    play(Gen2Sfx::SFX_READ_TEXT_2);
}

void Gen2SlotMachineScreen::show(ScreenHost& host) {
    constexpr int BLINK_FRAMES = 8;
    const Prompt prompt = machine_.prompt();
    SlotMachineView view = machine_.view();
    view.text = text_;
    view.win_box = tells_win_;
    if (tells_win_ && machine_.line() != SlotSymbol::NONE) {
        view.won = machine_.line();
    }
    if (tells_win_) {
        // While a press is awaited the arrow blinks: it shows in frames 0 to 7, is gone in 8 to
        // 15, and so on. With any other prompt it stays.
        view.arrow = prompt != Prompt::PRESS || frame_ / BLINK_FRAMES % 2 == 0;
    }
    // The cursors are -1 unless their question is being asked.
    view.bet_row = prompt == Prompt::BET ? bet_row_ : -1;
    view.yes_no = prompt == Prompt::PLAY_AGAIN ? choice_.cursor() : -1;
    host.display_on(page_->ground(), picture_.of(view, [&] { return page_->picture(view); }));
}

// The first generation

Gen1SlotMachineScreen::Gen1SlotMachineScreen(const Services& services, const GameData& data,
                                             std::unique_ptr<Gen1SlotMachine> rules)
    : SlotMachineScreen(services, data),
      machine_(std::move(rules)),
      regions_(Gen1Colors::regions(data.minigames().slots_blocks())) {
    constexpr int PALETTES = 4;
    for (int i = 0; i < PALETTES; ++i) {
        palettes_.push_back(data.minigames().slots_palette(i));
    }
    Gen1Lcd lcd = machine_->lcd();
    // This is a copy, so the machine's own palette register stays as it is. 0xE4 gives each of the
    // four shades its own number (3, 2, 1, 0 from the high bits down). The colour is taken from
    // the top left pixel, and needs regions_ and palettes_ filled first.
    lcd.bgp = 0xE4; // as it will be seen: now all is white
    ground_ = color_of_pixel(Gen1Colors::picture(lcd.render(), regions_, palettes_).at(0, 0));
}

Gen1SlotMachineScreen::~Gen1SlotMachineScreen() {
    services_.sound.set_gen1_music_paused(false);
}

void Gen1SlotMachineScreen::advance_frame() {
    // Set before the step, which then already goes by it.
    machine_->shows_wins_at_once = services_.input.text_accelerating();
    SlotMachineScreen::advance_frame();
}

void Gen1SlotMachineScreen::play(int sound) {
    services_.sound.play(data_.sounds().gen1_sound(-1, sound));
}

void Gen1SlotMachineScreen::show(ScreenHost& host) {
    // The cursors go in before the picture is rendered, or it would show those of an earlier
    // frame.
    machine_->set_cursors(bet_row_, choice_.cursor());
    const PixelBuffer shades = machine_->lcd().render();
    host.display_on(ground_, picture_.of(shades, [&] {
        return Gen1Colors::picture(shades, regions_, palettes_);
    }));
}

} // namespace tavrel
