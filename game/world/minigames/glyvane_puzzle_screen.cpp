/*
 * Feeds buttons and frames to the board and plays the sounds that each step returns. A press steps
 * the board at once, and otherwise advance_frame() does; while waits_ is set neither does, until
 * the sounds have played one after the other.
 */
#include "game/world/minigames/glyvane_puzzle_screen.h"

#include <algorithm>
#include <utility>

#include "game/core/services.h"
#include "game/data/game_data.h"
#include "game/data/world/sound_data.h"

namespace tavrel {

// ground_ is read through page_, which is declared before it and so is already set; the parameter
// has been moved from by then.
GlyvanePuzzleScreen::GlyvanePuzzleScreen(const Services& services, const GameData& data,
                                         std::shared_ptr<const Gen2GlyvanePuzzlePage> page,
                                         Random& random)
    : HandheldScreen(services.options),
      services_(services),
      data_(data),
      page_(std::move(page)),
      ground_(page_->ground()),
      board_(random) {}

void GlyvanePuzzleScreen::advance_frame() {
    ++frame_;
    if (waits_) {
        if (services_.sound.still_waiting(watch_)) {
            return;
        }
        watch_ = {};
        if (play_next_sound()) {
            return;
        }
        waits_ = false;
    }
    // After a press has stepped the board, the frame leaves out its own step, so the repeat delay
    // isn't counted down twice.
    if (!std::exchange(stepped_by_press_, false)) {
        step(Button::NONE);
    }
}

bool GlyvanePuzzleScreen::handle_button(Button button) {
    // Noted even while a sound holds up the board, so a direction still held moves the cursor
    // afterwards.
    if (std::ranges::count(held_, button) == 0) {
        held_.push_back(button);
    }
    if (!waits_) {
        stepped_by_press_ = true;
        step(button);
    }
    return true;
}

void GlyvanePuzzleScreen::release_button(Button button) {
    std::erase(held_, button);
}

void GlyvanePuzzleScreen::step(Button pressed) {
    const Gen2GlyvanePuzzle::Step done = board_.advance(pressed, held_);
    sounds_.assign(done.sounds.begin(), done.sounds.end());
    waits_ = done.waits;
    play_next_sound();
    if (board_.finished()) {
        closed(board_.solved());
    }
}

bool GlyvanePuzzleScreen::play_next_sound() {
    if (sounds_.empty()) {
        return false;
    }
    services_.sound.play(data_.sounds().effect(sounds_.front()));
    sounds_.pop_front();
    return true;
}

void GlyvanePuzzleScreen::show(ScreenHost& host) {
    const GlyvanePuzzleView view = board_.view(frame_);
    host.display_on(ground_, picture_.of(view, [&] { return page_->picture(view); }));
}

} // namespace tavrel
