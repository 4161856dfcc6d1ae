#pragma once

#include <deque>
#include <string_view>

#include "game/world/minigames/slot_machine.h"
#include "game/world/minigames/slot_reels.h"

namespace tavrel {

/// The rules of the second generation's slot machine.
class Gen2SlotMachine : public SlotMachine {
public:
    /// A lucky machine chooses symbols more often.
    Gen2SlotMachine(const std::array<Bytes, SlotReels::REELS>& strips, int coins, bool lucky,
                    Random& random);

    bool advance() override;
    void answer_bet(int row) override;
    void dismiss_text() override;
    void answer_play_again(bool yes) override;
    bool reel_waits() const override { return state_ == State::WAIT_FOR_A; }

    int chosen_symbol() const { return reels_.chosen; }
    int line() const { return reels_.line(); } ///< the symbol of the line that was made

    /// The machine as it looks now. Texts and menus are the screen's.
    SlotMachineView view() const;

private:
    enum class State {
        NEW_ROUND,
        ASK_BET,
        START,
        WAIT_FOR_A, ///< for the next reel
        WAIT_FOR_REEL,
        AFTER_REELS,
        BEGIN_FLASH,
        FLASH,
        SET_PAYOUT,
        TELL_PAYOUT,
        PAY,
        ROUND_OVER,
        QUIT,
        LEFT
    };
    enum class After { NOTHING, ASK_BET, ASK_AGAIN }; ///< a text that was read

    static MinigameEvent text(std::string_view name) {
        return {.kind = MinigameEvent::Kind::TEXT, .text = name};
    }
    void ask(Prompt prompt, std::string_view text, After after = After::NOTHING);
    void after_sound(std::initializer_list<MinigameEvent> events);
    bool take_queued();

    void step();
    void start_round();
    void choose_symbol();
    void flash();
    void tell_payout();
    void pay();
    void ask_again();

    SlotReels reels_;
    const bool lucky_;
    const bool keeps_sevens_; ///< longer than others
    State state_ = State::NEW_ROUND;
    After after_ = After::NOTHING;
    int reel_ = 0; ///< that is to be stopped
    int delay_ = 0;
    int pause_ = 0; ///< frames in which nothing moves
    bool objects_inverted_ = false;
    std::deque<MinigameEvent> queued_; ///< for later frames, with waits between them
};

} // namespace tavrel
