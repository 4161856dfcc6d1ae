#pragma once

#include <utility>
#include <vector>

#include "game/core/random.h"
#include "game/data/records/coin_case.h"
#include "game/world/minigames/minigame_event.h"

namespace tavrel {

/// The rules of a slot machine, of either generation: coins, bets and questions. Step it once a
/// frame and tell it when the sound it waits for has ended.
class SlotMachine {
public:
    enum class Prompt {
        NONE,
        BET,       ///< three, two or one coin
        TEXT,      ///< A or B reads on
        PRESS,     ///< the same after a round
        PLAY_AGAIN ///< yes or no
    };

    virtual ~SlotMachine() = default;

    /// False once the machine has been left.
    virtual bool advance() = 0;
    std::vector<MinigameEvent> take_events() { return std::exchange(events_, {}); }

    bool waits_for_sound() const { return waits_; }
    void sound_ended() { waits_ = false; }

    // What the player does. Only the answer that is asked for counts.

    Prompt prompt() const { return prompt_; }

    /// The row of the bet menu, from 0; any other leaves the machine.
    virtual void answer_bet(int row) = 0;
    virtual void dismiss_text() = 0;
    virtual void answer_play_again(bool yes) = 0;
    void press_a() { pressed_a_ = true; }
    virtual bool reel_waits() const = 0; ///< for A, which stops it

    int coins() const { return coins_; }

protected:
    SlotMachine(int coins, Random& random);

    int roll() { return random_.byte(); }
    void play(int sound) { events_.push_back({MinigameEvent::Kind::SOUND, sound}); }
    void count_coin() { coins_ += coins_ < MAX_COINS ? 1 : 0; }

    /// The question is over; false if it was not asked.
    bool answered(Prompt prompt);

    Random& random_;
    int coins_;
    int bet_ = 0, payout_ = 0;
    Prompt prompt_ = Prompt::NONE;
    bool pressed_a_ = false;
    bool waits_ = false;
    std::vector<MinigameEvent> events_;
};

} // namespace tavrel
