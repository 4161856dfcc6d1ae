#pragma once

#include <array>
#include <vector>

#include "game/data/records/coin_case.h"
#include "game/input/button.h"
#include "game/world/minigames/card_flip_table.h"
#include "game/world/minigames/minigame_event.h"

namespace tavrel {

class Random;

/// The rules of the card game in the game corner: for three coins two cards are dealt, the player
/// picks one and bets on what it is.
///
/// Step it once a frame, except while it waits for an answer, and tell it when the sound it waits
/// for has ended.
class Gen2CardFlip {
public:
    enum class Prompt {
        NONE,
        YES_NO,
        CHOOSE, ///< A picks one of the two cards
        BET,    ///< the cursor moves, and A bets
        PRESS   ///< A or B reads on
    };

    Gen2CardFlip(ByteView board, int coins, Random& random);

    /// False once the game is over.
    bool advance();
    std::vector<MinigameEvent> take_events() { return std::exchange(events_, {}); }

    bool waits_for_sound() const { return waits_; }
    void sound_ended();

    // What the player does. Only the answer that is asked for counts.

    Prompt prompt() const { return prompt_; }
    void answer_yes_no(bool yes);
    void dismiss_text();
    void press_a();
    void move_cursor(Button direction);

    int coins() const { return coins_; }
    const std::array<int, 24>& deck() const { return deck_; }
    int deals() const { return deals_; } ///< since the cards were shuffled

    /// The table as it looks now. Text, arrow and question are the screen's.
    CardFlipView view() const;
    bool text_blinks() const { return text_blinks_; } ///< while it waits for a press

private:
    enum class State { ASK, DEDUCT, CHOOSE, BET, CHECK, TABULATE, AGAIN, QUIT };

    void shuffle();
    void say(std::string_view text, Prompt prompt = Prompt::NONE);
    void play(int sound, bool wait = false);
    void play_between_waits(int sound);

    void begin_deal();
    void advance_deal();
    void highlight();
    void begin_bet();
    void turn_card();
    void pay_coin();
    void ask_again();
    void go_on_dealing();
    void quit();

    Random& random_;
    CardFlipTable table_;
    int coins_;
    std::array<int, 24> deck_{};       ///< the cards in the order in which they are dealt
    std::array<bool, 24> turned_up_{}; ///< by card
    int deals_ = 0;
    int chosen_ = 0; ///< the upper or the lower card
    int face_up_ = -1;
    Point bet_ = CardFlipBets::START;

    State state_ = State::ASK;
    Prompt prompt_ = Prompt::NONE;
    bool over_ = false;
    int delay_ = 0;     ///< frames
    int deal_step_ = 0; ///< of State::CHOOSE
    int flashes_ = 0;
    int to_pay_ = 0;
    bool card_framed_ = false, cursor_visible_ = false, text_blinks_ = false;

    bool waits_ = false;
    int next_sound_ = -1; ///< after the one that plays
    std::vector<MinigameEvent> events_;
};

} // namespace tavrel
