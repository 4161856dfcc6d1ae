/*
 * Runs a slot machine as a set of states, with at most one step() per frame. advance() first hands
 * out queued events, then holds still for an open prompt or a pause, and only then steps and moves
 * the reels. Events that are due at once go to events_, those that must follow a sound go to
 * queued_ with WAIT between them. ask() stops the machine until the matching answer method clears
 * prompt_ and, where needed, sets state_ for the next step. delay_ serves the start, the last
 * reel, the flashing and the paying in turn, so it is set anew before each of them.
 */
#include "game/world/minigames/gen2_slot_machine.h"

#include <algorithm>

#include "game/core/sound/gen2_music.h"
#include "game/core/sound/gen2_sfx.h"

namespace tavrel {
namespace {

using Gen2Music::MUSIC_GAME_CORNER;
constexpr int START_FRAMES = 32, FLASH_FRAMES = 16, RAN_OUT_FRAMES = 60, FRAMES_AFTER_REELS = 3;
constexpr int MAX_BET = 3;
constexpr int PAYOUTS[] = {300, 50, 6, 8, 10, 15}; ///< by a quarter of the symbol
int payout_for(int symbol) {
    // Symbols count in fours: 8 gives place 2 and 6 coins, while 24 gives place 6, which is past
    // the table, and 0 coins.
    const int place = symbol / 4; // a damaged reel may show anything
    return symbol == SlotSymbol::NONE || place >= std::ssize(PAYOUTS) ? 0 : PAYOUTS[place];
}
constexpr MinigameEvent WAIT{.kind = MinigameEvent::Kind::WAIT};

/// Chances to choose a symbol: the first row counts whose number is as large as the one rolled.
struct Chance {
    // The rows must rise in up_to and end at the largest roll, because the row found is used
    // without a test for none. In NORMAL a roll of 5 passes 1 and 3 and stops at 10, which is
    // ASTROPE.
    int up_to, symbol;
};
constexpr Chance NORMAL[] = {{1, SlotSymbol::SEVEN},    {3, SlotSymbol::BALL},
                             {10, SlotSymbol::ASTROPE}, {20, SlotSymbol::TURPLASH},
                             {40, SlotSymbol::ZUMBREL}, {48, SlotSymbol::CHERRY},
                             {255, SlotSymbol::NONE}};
// Cherries take 50 numbers here, 31 to 80, against 8 in NORMAL, so NONE shrinks from 207 numbers
// to 175.
constexpr Chance LUCKY[] = {{2, SlotSymbol::SEVEN},    {3, SlotSymbol::BALL},
                            {8, SlotSymbol::ASTROPE},  {16, SlotSymbol::TURPLASH},
                            {30, SlotSymbol::ZUMBREL}, {80, SlotSymbol::CHERRY},
                            {255, SlotSymbol::NONE}};

} // namespace

Gen2SlotMachine::Gen2SlotMachine(const std::array<Bytes, SlotReels::REELS>& strips, int coins,
                                 bool lucky, Random& random)
    : SlotMachine(coins, random),
      reels_(strips, random),
      lucky_(lucky),
      keeps_sevens_((roll() & 42) == 0) {
    events_.push_back({MinigameEvent::Kind::MUSIC, MUSIC_GAME_CORNER});
}

bool Gen2SlotMachine::advance() {
    if (waits_ || take_queued()) {
        return true;
    }
    // Asked only after the queue, so that the sound of leaving and the wait behind it still get
    // through before the result turns false.
    if (state_ == State::LEFT) {
        return false;
    }
    if (prompt_ != Prompt::NONE) {
        return true;
    }
    if (pause_ > 0) {
        --pause_;
        return true;
    }
    step();
    // A step that asked something or began a pause keeps the reels still in this very frame.
    if (prompt_ != Prompt::NONE || pause_ > 0 || waits_) {
        return true;
    }
    reels_.advance();
    std::ranges::move(reels_.take_events(), std::back_inserter(events_));
    pause_ = reels_.take_pause();
    waits_ = reels_.take_wait();
    return true;
}

/// False if there is nothing.
bool Gen2SlotMachine::take_queued() {
    const bool any = !queued_.empty();
    while (!queued_.empty() && !waits_) {
        const MinigameEvent next = queued_.front();
        queued_.pop_front();
        if (next == WAIT) {
            waits_ = true;
        } else {
            events_.push_back(next);
        }
    }
    return any;
}

void Gen2SlotMachine::after_sound(std::initializer_list<MinigameEvent> events) {
    queued_.push_back(WAIT);
    queued_.insert(queued_.end(), events);
}

// An empty name opens the prompt without a text. `after` is kept for dismiss_text(), which decides
// by it what follows.
void Gen2SlotMachine::ask(Prompt prompt, std::string_view name, After after) {
    if (!name.empty()) {
        events_.push_back(text(name));
    }
    prompt_ = prompt;
    after_ = after;
}

void Gen2SlotMachine::step() {
    switch (state_) {
        case State::NEW_ROUND:
            reels_.forget_lines();
            state_ = State::ASK_BET;
            break;
        case State::ASK_BET:
            ask(Prompt::BET, "bet_how_many");
            break;
        case State::START:
            // Counts only once the queue is empty, so these frames begin after the start sound has
            // been handed out.
            if (delay_ > 0) {
                --delay_;
                break;
            }
            reel_ = 0;
            // Drops a press made before a reel could be stopped; otherwise it would stop this one
            // in the next step.
            pressed_a_ = false;
            state_ = State::WAIT_FOR_A;
            break;
        case State::WAIT_FOR_A:
            if (pressed_a_) {
                reels_.stop(reel_);
                state_ = State::WAIT_FOR_REEL;
            }
            break;
        case State::WAIT_FOR_REEL:
            if (!reels_.rests(reel_)) {
                break;
            }
            play(Gen2Sfx::SFX_STOP_SLOT);
            reels_.keep_window(reel_);
            pressed_a_ = false;
            delay_ = FRAMES_AFTER_REELS;
            state_ = ++reel_ < SlotReels::REELS ? State::WAIT_FOR_A : State::AFTER_REELS;
            break;
        case State::AFTER_REELS:
            if (--delay_ == 0) {
                state_ = State::BEGIN_FLASH;
            }
            break;
        case State::BEGIN_FLASH:
            // Without a line the flashing is left out, but the payout is still set, to 0, so that
            // pay() can end the round.
            if (reels_.line() == SlotSymbol::NONE) {
                state_ = State::SET_PAYOUT;
                break;
            }
            delay_ = FLASH_FRAMES;
            state_ = State::FLASH;
            flash();
            break;
        case State::FLASH:
            flash();
            break;
        case State::SET_PAYOUT:
            payout_ = payout_for(reels_.line());
            delay_ = 0;
            state_ = State::TELL_PAYOUT;
            break;
        case State::TELL_PAYOUT:
            tell_payout();
            // The first pay() finds delay_ at 0, an even frame, so no coin moves yet; the text of
            // a win comes first through the queue.
            state_ = State::PAY;
            pay();
            break;
        case State::PAY:
            pay();
            break;
        case State::ROUND_OVER:
            bet_ = 0;
            ask(Prompt::PRESS, "", After::ASK_AGAIN);
            break;
        case State::QUIT:
            state_ = State::LEFT;
            after_sound({{MinigameEvent::Kind::SOUND, Gen2Sfx::SFX_QUIT_SLOTS}, WAIT});
            break;
        case State::LEFT:
            break;
    }
}

void Gen2SlotMachine::answer_bet(int row) {
    if (!answered(Prompt::BET)) {
        return;
    }
    // Row 0 bets three coins, row 1 two and row 2 one; any other row leaves the machine.
    if (row < 0 || row >= MAX_BET) {
        state_ = State::QUIT;
        return;
    }
    bet_ = MAX_BET - row;
    if (coins_ < bet_) {
        ask(Prompt::TEXT, "not_enough_coins", After::ASK_BET);
    } else {
        start_round();
    }
}

void Gen2SlotMachine::start_round() {
    coins_ -= bet_;
    after_sound({{MinigameEvent::Kind::SOUND, Gen2Sfx::SFX_PAY_DAY}, text("start")});
    state_ = State::START;
    choose_symbol();
    delay_ = START_FRAMES;
    reels_.bet = bet_;
    reels_.start();
    after_sound({{MinigameEvent::Kind::SOUND, Gen2Sfx::SFX_SLOT_MACHINE_START}});
}

/// Sevens stay until they have been paid.
void Gen2SlotMachine::choose_symbol() {
    if (reels_.chosen == SlotSymbol::SEVEN) {
        return;
    }
    const std::span<const Chance> chances = lucky_ ? std::span<const Chance>(LUCKY) : NORMAL;
    const int rolled = roll();
    reels_.chosen = std::ranges::find_if(chances, [rolled](const Chance& chance) {
                        return rolled <= chance.up_to;
                    })->symbol;
}

void Gen2SlotMachine::dismiss_text() {
    if (!answered(Prompt::TEXT) && !answered(Prompt::PRESS)) {
        return;
    }
    // Taken out before anything new is asked, because ask() writes after_ again.
    const After after = std::exchange(after_, After::NOTHING);
    if (after == After::ASK_BET) {
        ask(Prompt::BET, "bet_how_many");
    } else if (after == After::ASK_AGAIN) {
        ask_again();
    }
}

void Gen2SlotMachine::ask_again() {
    if (coins_ > 0) {
        ask(Prompt::PLAY_AGAIN, "play_again");
        return;
    }
    events_.push_back(text("ran_out_of_coins"));
    // The pause holds back the step into QUIT, so the text stands for 60 frames before the leaving
    // sound is queued.
    pause_ = RAN_OUT_FRAMES;
    state_ = State::QUIT;
}

void Gen2SlotMachine::answer_play_again(bool yes) {
    if (answered(Prompt::PLAY_AGAIN)) {
        state_ = yes ? State::NEW_ROUND : State::QUIT;
    }
}

// delay_ starts at 16: fifteen calls toggle the inversion, the sixteenth lets it stand, and the
// next one finds 0 and moves on. It has to be cleared there, because an odd number of toggles
// leaves it on.
void Gen2SlotMachine::flash() {
    if (delay_ == 0) {
        objects_inverted_ = false;
        state_ = State::SET_PAYOUT;
        return;
    }
    objects_inverted_ ^= --delay_ > 0;
}

void Gen2SlotMachine::tell_payout() {
    const int symbol = reels_.line();
    if (symbol == SlotSymbol::NONE) {
        events_.push_back(text("darn"));
        return;
    }
    play(symbol == SlotSymbol::SEVEN  ? Gen2Sfx::SFX_2ND_PLACE
         : symbol == SlotSymbol::BALL ? Gen2Sfx::SFX_3RD_PLACE
                                      : Gen2Sfx::SFX_PRESENT);
    if (symbol == SlotSymbol::SEVEN) {
        const bool again = (roll() & (keeps_sevens_ ? 28 : 20)) == 0;
        // NONE lets choose_symbol() draw again in the next round, while SEVEN makes it return
        // early and keep the sevens.
        reels_.chosen = again ? SlotSymbol::SEVEN : SlotSymbol::NONE;
    }
    MinigameEvent won = text("lined_up");
    // Copied now, because pay() counts payout_ down to 0.
    won.payout = payout_;
    after_sound({won});
}

/// A coin every other frame; every fourth one makes no sound.
void Gen2SlotMachine::pay() {
    // delay_ counts frames upwards here. Coins move in frames 1, 3, 5 and 7, and the one in frame
    // 7 is silent because delay_ is 8 by then. A payout of 6 ends in frame 11, and frame 13 finds
    // nothing left and closes the round. The wrap at 256 keeps the rhythm, since 256 is a multiple
    // of 8.
    constexpr int SILENT = 8;
    const int frame = delay_;
    delay_ = (delay_ + 1) & 0xFF;
    if (frame % 2 == 0) {
        return;
    }
    if (payout_ == 0) {
        state_ = State::ROUND_OVER;
        return;
    }
    --payout_;
    count_coin();
    if (delay_ % SILENT != 0) {
        play(Gen2Sfx::SFX_GET_COIN_FROM_SLOTS);
    }
}

SlotMachineView Gen2SlotMachine::view() const {
    SlotMachineView view{.bet = bet_, .coins = coins_, .payout = payout_};
    reels_.show(view);
    view.objects_inverted = objects_inverted_;
    return view;
}

} // namespace tavrel
