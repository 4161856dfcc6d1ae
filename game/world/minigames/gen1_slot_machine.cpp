/*
 * Runs the slot machine as a chain of states, from the bet through the spin to the payout and the
 * next question. advance() is called once a frame and takes a step when no sound, prompt or wait
 * holds it back; the answer functions move the chain on from a prompt. decide_wins() settles at
 * the bet what may be won, and the wheels' slips and judge() then make the result fit. The face is
 * told of each change as it happens, and sounds and texts go out as events.
 */
#include "game/world/minigames/gen1_slot_machine.h"

#include <algorithm>
#include <utility>

#include "game/core/sound/gen1_sfx.h"
#include "game/data/game_data.h"
#include "game/data/screens/minigame_data.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/import/text/text_filling.h"

namespace tavrel {
namespace {

constexpr int MAX_BET = 3;
// Rows until a wheel repeats, which makes 15 symbols of two rows. Offsets reach 29 and six rows
// are drawn from there, so the table must go on to index 34.
constexpr int WHEEL_TURN = 30;

/// Symbols are called by their upper tiles.
constexpr int CHERRY = 10, FIRST_SMALL = 7, SYMBOL_TILES = 4, FIRST_SYMBOL = 2;
constexpr int SEVEN = 0, BAR = 1;

/// By symbol.
struct Reward {
    int coins, flashes;
};
// The numbers of flashes are even on purpose of the palette: each flash flips it, and nothing else
// restores it before the next round.
constexpr Reward REWARDS[] = {{300, 20}, {100, 8}, {8, 2}, {15, 4}, {15, 4}, {15, 4}};

constexpr int LUCKY_CHANCE = 250, CHANCE = 253, SMALL_CHANCE = 210, GENEROUS_WINS = 60;
constexpr int SLIPS = 4, REROLLS = 4, REROLL_PASSES = 3;
constexpr int FREE_PASSES = 20, PASS_FRAMES = 2;
constexpr int WHITE_FRAMES = 3, YES_FRAMES = 15, OUT_OF_COINS_FRAMES = 60, FLASH_FRAMES = 5;
constexpr int PAY_FRAMES = 8, FAST_PAY_FRAMES = 4, COINS_TO_FLASH = 5;
constexpr int ARROW_FRAMES = 16;

constexpr bool is_big(int symbol) {
    return symbol < FIRST_SMALL;
}

} // namespace

std::unique_ptr<Gen1SlotMachine> Gen1SlotMachine::create(const GameData& data, int coins,
                                                         bool lucky, Random& random) {
    // Each wheel is checked before anything is built, because move() and Wheel::row() read the
    // table without checking bounds.
    for (int wheel = 0; wheel < WHEELS; ++wheel) {
        if (!data.minigames().has_slots() ||
            data.minigames().slots_reel(wheel).size() < WHEEL_BYTES) {
            return nullptr;
        }
    }
    return std::unique_ptr<Gen1SlotMachine>(new Gen1SlotMachine(data, coins, lucky, random));
}

Gen1SlotMachine::Gen1SlotMachine(const GameData& data, int coins, bool lucky, Random& random)
    : SlotMachine(coins, random),
      data_(data),
      face_(data),
      seven_chance_(lucky ? LUCKY_CHANCE : CHANCE),
      wait_(WHITE_FRAMES) {
    for (int wheel = 0; wheel < WHEELS; ++wheel) {
        wheels_[static_cast<std::size_t>(wheel)].table = data.minigames().slots_reel(wheel);
        // Draws from offset 28 and leaves the offset at 29, so the wheels start out centred.
        move(wheel);
    }
}

bool Gen1SlotMachine::advance() {
    if (state_ == State::LEFT) {
        return false;
    }
    // Set by wait_for_sound(). Until it is cleared, neither the arrow nor the countdown goes on.
    if (waits_) {
        return true;
    }
    if (arrow_) {
        face_.show_arrow(++arrow_frames_ / ARROW_FRAMES % 2 == 0);
    }
    // A wait of 3 gives a step on the third call from now, and a wait of 0 gives one on the next.
    // A prompt stops the countdown altogether.
    if (prompt_ == Prompt::NONE && (wait_ == 0 || --wait_ == 0)) {
        step();
    }
    return state_ != State::LEFT;
}

void Gen1SlotMachine::step() {
    switch (state_) {
        case State::WHITE:
            face_.appear();
            open_round();
            break;
        case State::START:
            start_spin();
            break;
        case State::FREE_SPIN:
            spin_freely();
            break;
        case State::SPIN:
            spin();
            break;
        case State::REROLL:
            reroll();
            break;
        case State::YEAH:
            reward_sevens();
            break;
        case State::FLASH:
            flash();
            break;
        case State::PAY:
            pay();
            break;
        case State::OUT_OF_COINS:
        case State::CLOSING:
            close();
            break;
        case State::YES:
            face_.light_balls(MAX_BET, false);
            open_round();
            break;
        default:
            break; // an answer is awaited
    }
}

// The prompt is replaced even by NONE, so a caller that asks a question must set prompt_ after
// this call, as open_bets() and end_round() do. The arrow is left alone here when there is no
// prompt; dismiss_text() takes it away.
void Gen1SlotMachine::say(std::string_view name, Prompt prompt) {
    const std::string text = filled(data_.minigames().slots_text(name), {std::to_string(payout_)});
    events_.push_back({.kind = MinigameEvent::Kind::TEXT, .text = name});
    face_.print(text);
    prompt_ = prompt;
    if (prompt != Prompt::NONE) {
        arrow_ = true;
        arrow_frames_ = 0;
        face_.show_arrow(true);
    }
}

// The bet

void Gen1SlotMachine::open_round() {
    payout_ = 0;
    face_.write_counters(coins_, payout_);
    say("bet");
    open_bets();
}

void Gen1SlotMachine::open_bets() {
    state_ = State::BET;
    prompt_ = Prompt::BET;
    bet_row_ = 0;
    face_.open_bets(bet_row_);
}

// Each cursor counts just while its own question is open, and the menu is redrawn only when the
// row has changed.
void Gen1SlotMachine::set_cursors(int bet_row, int yes_no_row) {
    if (prompt_ == Prompt::BET && std::exchange(bet_row_, bet_row) != bet_row) {
        face_.open_bets(bet_row);
    } else if (prompt_ == Prompt::PLAY_AGAIN &&
               std::exchange(yes_no_row_, yes_no_row) != yes_no_row) {
        face_.open_question(yes_no_row);
    }
}

void Gen1SlotMachine::answer_bet(int row) {
    if (!answered(Prompt::BET)) {
        return;
    }
    play(Gen1Sfx::SFX_PRESS_AB);
    // Printing covers the menu except for its upper edge, which close_bets() then restores.
    say("bet"); // over the menu
    face_.close_bets();
    // A row outside the menu means that no bet was chosen, and the machine is left.
    if (row < 0 || row >= MAX_BET) {
        close();
        return;
    }
    // The menu lists the highest bet first: row 0 is 3 coins, row 2 is 1.
    bet_ = MAX_BET - row;
    if (coins_ < bet_) {
        say("not_enough_coins", Prompt::TEXT);
        state_ = State::NOT_ENOUGH;
        return;
    }
    coins_ -= bet_;
    face_.write_counters(coins_, payout_);
    face_.light_balls(bet_, true);
    decide_wins();
    // Slips and rerolls are used up during a spin, so each bet has to fill them again.
    for (Wheel& wheel : wheels_) {
        wheel.slips = SLIPS;
    }
    rerolls_ = REROLLS;
    unwanted_lines_ = WHEEL_TURN;
    state_ = State::START;
    wait_for_sound();
}

// A big win once granted stays due over later bets until accept() or reward_sevens() ends it.
// During the generous spell nothing is rolled, so no big win can be granted then.
void Gen1SlotMachine::decide_wins() {
    if (may_win_big_) {
        return;
    }
    if (generous_wins_ > 0) {
        may_win_ = true;
        return;
    }
    // 0 starts the generous spell, which takes effect from the next bet; 1 to 210 wins nothing;
    // 211 to 253 allows a small win, and anything higher a big one. On a lucky machine the big
    // ones begin at 251.
    const int rolled = roll();
    if (rolled == 0) {
        generous_wins_ = GENEROUS_WINS;
    } else if (rolled > seven_chance_) {
        may_win_big_ = true;
    } else {
        may_win_ = rolled > SMALL_CHANCE;
    }
}

// The wheels

/// A row further.
void Gen1SlotMachine::move(int number) {
    Wheel& wheel = wheels_[static_cast<std::size_t>(number)];
    // The picture is drawn from the offset before it advances, so bottom(), middle() and top()
    // read one row above the lowest one drawn. With an odd offset these are the upper tiles of
    // three whole symbols.
    face_.place_wheel(number,
                      ByteView(wheel.table).subspan(static_cast<std::size_t>(wheel.offset)));
    wheel.offset = (wheel.offset + 1) % WHEEL_TURN;
}

void Gen1SlotMachine::start_spin() {
    play(Gen1Sfx::SFX_SLOTS_NEW_SPIN);
    say("start");
    passes_ = 0;
    state_ = State::FREE_SPIN;
    spin_freely();
}

void Gen1SlotMachine::spin_freely() {
    // Twenty passes of two frames each move the wheels; the next call goes straight to the first
    // pass that heeds the button.
    if (passes_++ == FREE_PASSES) {
        stopped_ = 0;
        state_ = State::SPIN;
        spin();
        return;
    }
    for (int wheel = 0; wheel < WHEELS; ++wheel) {
        move(wheel);
    }
    wait_ = PASS_FRAMES;
}

void Gen1SlotMachine::spin() {
    // The press is consumed even when it is refused, so the player has to press again once the
    // earlier wheel has finished slipping.
    if (std::exchange(pressed_a_, false)) {
        // The next wheel hears of it only when the one before it stands.
        const bool slipping = stopped_ > 0 && stopped_ < WHEELS &&
                              wheels_[static_cast<std::size_t>(stopped_ - 1)].slips > 0;
        if (!slipping) {
            ++stopped_;
            play(Gen1Sfx::SFX_SLOTS_STOP_WHEEL);
        }
    }
    for (int number = 0; number < WHEELS; ++number) {
        Wheel& wheel = wheels_[static_cast<std::size_t>(number)];
        // A wheel told to stop still runs on to the next whole symbol. A slip below moves it one
        // row off centre, and this branch brings it to the next symbol in the following pass, so
        // four slips are at most four symbols.
        if (stopped_ <= number || !wheel.centred()) {
            move(number);
            continue;
        }
        // The third wheel has no slips of its own; judge() decides whether it stays or goes on.
        if (number == WHEELS - 1) {
            judge();
            return;
        }
        if (wheel.slips > 0) {
            --wheel.slips;
            if (number == 0 ? first_stands() : second_stands()) {
                wheel.slips = 0;
            } else {
                move(number);
            }
        }
    }
    wait_ = PASS_FRAMES;
}

// When a big win is due the first wheel uses up its slips. Otherwise it slips on just to keep a
// cherry out of the middle.
bool Gen1SlotMachine::first_stands() const {
    return !may_win_big_ && wheels_[0].middle() != CHERRY;
}

bool Gen1SlotMachine::second_stands() const {
    const Wheel &first = wheels_[0], &second = wheels_[1];
    // These are the five ways in which two wheels can begin a line, whatever the bet. The first
    // match in this order counts.
    const std::pair<int, int> pairs[] = {{first.bottom(), second.bottom()},
                                         {first.bottom(), second.middle()},
                                         {first.middle(), second.middle()},
                                         {first.top(), second.middle()},
                                         {first.top(), second.top()}};
    const auto* const pair =
        std::ranges::find_if(pairs, [](const auto& row) { return row.first == row.second; });
    const bool paired = pair != std::end(pairs);
    // With a big win due, the pair must be of sevens or bars; without a pair, a big symbol at the
    // bottom is enough to stop.
    return may_win_big_ ? is_big(paired ? pair->second : second.bottom()) : paired;
}

int Gen1SlotMachine::matched_symbol() const {
    const auto& [first, second, third] = wheels_;
    struct Line {
        int bet, first, second, third;
    };
    // One coin plays the middle line, two add the top and bottom, three add the diagonals. If
    // several lines match, the first listed is the one that pays.
    const Line lines[] = {{3, first.bottom(), second.middle(), third.top()},
                          {3, first.top(), second.middle(), third.bottom()},
                          {2, first.top(), second.top(), third.top()},
                          {2, first.bottom(), second.bottom(), third.bottom()},
                          {1, first.middle(), second.middle(), third.middle()}};
    const auto* const made = std::ranges::find_if(lines, [this](const Line& line) {
        return bet_ >= line.bet && line.first == line.second && line.second == line.third;
    });
    return made == std::end(lines) ? NOTHING : made->first;
}

void Gen1SlotMachine::judge() {
    const int symbol = matched_symbol();
    const bool may_win = may_win_ || may_win_big_;
    // A small permission does not cover sevens or bars, while a big one accepts any line.
    if (symbol != NOTHING && may_win && (may_win_big_ || !is_big(symbol))) {
        accept(symbol);
        return;
    }
    // A miss goes on only if a win is allowed, and the fourth miss ends it, so the third wheel
    // gets up to three more symbols. A line that may not be won is moved away without costing a
    // reroll; the limit of 30 keeps this from going on forever if every symbol makes a line.
    const bool gives_up = symbol == NOTHING ? !(may_win && --rerolls_ > 0)
                                            : --unwanted_lines_ < 0; // on a damaged wheel
    if (gives_up) {
        say("not_this_time", Prompt::TEXT);
        state_ = State::NOT_THIS_TIME;
        return;
    }
    state_ = State::REROLL;
    passes_ = 0;
}

/// The third wheel goes on by a symbol.
void Gen1SlotMachine::reroll() {
    // Two passes move the wheel by two rows, which is one symbol, and the third judges. The wheel
    // is therefore centred again when it is read.
    if (++passes_ == REROLL_PASSES) {
        judge();
    } else {
        move(WHEELS - 1);
    }
}

// What is won

void Gen1SlotMachine::accept(int symbol) {
    // The upper tile 6 gives won_ = 4 and place 4 / 4 = 1, the bar: 100 coins and 8 flashes. The
    // clamp keeps an odd tile from a wheel's table within the rewards.
    won_ = symbol - FIRST_SYMBOL;
    const int place = std::clamp(won_ / SYMBOL_TILES, 0, static_cast<int>(std::size(REWARDS)) - 1);
    payout_ = REWARDS[place].coins;
    flashes_ = REWARDS[place].flashes;
    if (place == SEVEN) {
        say("yeah");
        state_ = State::YEAH;
        wait_ = shows_wins_at_once ? 0 : Gen2TextStream::PAUSE_FRAMES;
        return;
    }
    if (place == BAR) {
        play(Gen1Sfx::SFX_GET_KEY_ITEM);
        may_win_ = may_win_big_ = false;
    } else {
        // Small wins, not bets, use up the generous spell. The count may be 0 already when the win
        // came from a roll.
        generous_wins_ = std::max(generous_wins_ - 1, 0);
    }
    state_ = State::FLASH;
    flash();
}

void Gen1SlotMachine::reward_sevens() {
    constexpr int STAYS_BELOW = 128;
    play(Gen1Sfx::SFX_GET_ITEM_2);
    // A roll below 128 leaves the big win due, so the next bet may bring sevens again.
    if (roll() >= STAYS_BELOW) {
        may_win_ = may_win_big_ = false;
    }
    generous_wins_ = 0;
    state_ = State::FLASH;
    flash();
}

// Comes back every five frames until the flashes are used up, so 20 flashes last 100 frames. The
// symbol is drawn after the text, whose box would erase it.
void Gen1SlotMachine::flash() {
    if (flashes_ > 0) {
        --flashes_;
        face_.flash();
        wait_ = FLASH_FRAMES;
        return;
    }
    face_.write_counters(coins_, payout_);
    say("lined_up", Prompt::TEXT);
    face_.show_won(won_);
    state_ = State::LINED_UP;
}

void Gen1SlotMachine::dismiss_text() {
    if (!answered(Prompt::TEXT)) {
        return;
    }
    arrow_ = false;
    face_.show_arrow(false);
    play(Gen1Sfx::SFX_PRESS_AB);
    // The state tells which text was read. Too few coins leads back to the bets with nothing
    // taken, and a lost spin ends the round.
    switch (state_) {
        case State::NOT_ENOUGH:
            open_bets();
            break;
        case State::LINED_UP:
            begin_payout();
            break;
        default:
            end_round();
            break;
    }
}

// The pause of the music is lifted by pay() when the last coin is out, so the two events must stay
// paired.
void Gen1SlotMachine::begin_payout() {
    events_.push_back({MinigameEvent::Kind::MUSIC_PAUSED, 1});
    coins_to_flash_ = COINS_TO_FLASH;
    state_ = State::PAY;
    wait_for_sound();
}

void Gen1SlotMachine::pay() {
    // Reached one wait after the last coin. A payout of 8 flips the wheels' palette once, after
    // the fifth coin, so it has to be set back here.
    if (payout_ == 0) {
        face_.write_counters(coins_, payout_);
        face_.calm_wheels();
        events_.push_back({MinigameEvent::Kind::MUSIC_PAUSED, 0});
        end_round();
        return;
    }
    --payout_;
    count_coin();
    face_.write_counters(coins_, payout_);
    play(Gen1Sfx::SFX_SLOTS_REWARD);
    if (--coins_to_flash_ == 0) {
        face_.flash_wheels();
        coins_to_flash_ = COINS_TO_FLASH;
    }
    // won_ counts from 0, not from 2, so the seven is 0 and the bar 4; both are still below the
    // limit and are paid at double speed.
    wait_ = is_big(won_) ? FAST_PAY_FRAMES : PAY_FRAMES;
}

// The end

void Gen1SlotMachine::end_round() {
    // No prompt is set on this way, so the wait runs out by itself and the machine closes.
    if (coins_ == 0) {
        say("out_of_coins");
        state_ = State::OUT_OF_COINS;
        wait_ = OUT_OF_COINS_FRAMES;
        return;
    }
    say("one_more_go");
    state_ = State::ONE_MORE_GO;
    prompt_ = Prompt::PLAY_AGAIN;
    yes_no_row_ = 0;
    face_.open_question(yes_no_row_);
}

void Gen1SlotMachine::answer_play_again(bool yes) {
    if (!answered(Prompt::PLAY_AGAIN)) {
        return;
    }
    play(Gen1Sfx::SFX_PRESS_AB);
    if (yes) {
        // The lit balls stay on during this wait; the step after it puts out those of every bet
        // before the next round opens.
        state_ = State::YES;
        wait_ = YES_FRAMES;
    } else {
        close();
    }
}

// Called twice: the first call blanks the picture and waits, and the step after the wait calls
// again and reaches LEFT, on which advance() returns false.
void Gen1SlotMachine::close() {
    if (state_ == State::CLOSING) {
        state_ = State::LEFT;
        return;
    }
    face_.white_out();
    state_ = State::CLOSING;
    wait_ = WHITE_FRAMES;
}

} // namespace tavrel
