#pragma once

#include <array>
#include <memory>
#include <string_view>

#include "game/gen1/layout/field/hidden_objects.h"
#include "game/world/minigames/gen1_slot_face.h"
#include "game/world/minigames/slot_machine.h"

namespace tavrel {

/// The rules of the first generation's slot machine. At each bet it decides whether anything may be
/// won; the wheels slip on accordingly.
class Gen1SlotMachine : public SlotMachine {
public:
    /// Null where a wheel is not whole.
    static std::unique_ptr<Gen1SlotMachine> create(const GameData& data, int coins, bool lucky,
                                                   Random& random);

    bool advance() override;
    void answer_bet(int row) override;
    void dismiss_text() override;
    void answer_play_again(bool yes) override;
    bool reel_waits() const override { return state_ == State::SPIN; }

    /// Where the cursors of its menus stand. It draws them itself.
    void set_cursors(int bet_row, int yes_no_row);

    bool shows_wins_at_once = false; ///< A or B is held

    const Gen1Lcd& lcd() const { return face_.lcd; }
    Gen1Lcd& lcd() { return face_.lcd; }

private:
    static constexpr int WHEELS = Gen1Layout::SLOTS_WHEELS, NOTHING = -1;
    static constexpr std::size_t WHEEL_BYTES = Gen1Layout::SLOTS_WHEEL_BYTES;

    enum class State {
        WHITE,
        BET,
        NOT_ENOUGH,
        START,
        FREE_SPIN,
        SPIN,
        REROLL,
        YEAH,
        FLASH,
        LINED_UP,
        PAY,
        NOT_THIS_TIME,
        OUT_OF_COINS,
        ONE_MORE_GO,
        YES,
        CLOSING,
        LEFT
    };

    /// Two tiles for each symbol, by which the wheel moves on.
    struct Wheel {
        Bytes table;
        int offset = 28;
        int slips = 0;

        bool centred() const { return offset % 2 != 0; }
        int bottom() const { return row(0); }
        int middle() const { return row(2); }
        int top() const { return row(4); }
        int row(int at) const { return table[static_cast<std::size_t>(offset + at)]; }
    };

    Gen1SlotMachine(const GameData& data, int coins, bool lucky, Random& random);

    void say(std::string_view name, Prompt prompt = Prompt::NONE);
    void wait_for_sound() { waits_ = true; }
    void step();

    void open_round();
    void open_bets();
    void decide_wins();
    void start_spin();
    void move(int wheel);
    void spin_freely();
    void spin();
    bool first_stands() const;
    bool second_stands() const;
    int matched_symbol() const;
    void judge();
    void reroll();
    void accept(int symbol);
    void reward_sevens();
    void flash();
    void begin_payout();
    void pay();
    void end_round();
    void close();

    const GameData& data_;
    Gen1SlotFace face_;
    std::array<Wheel, WHEELS> wheels_;
    const int seven_chance_; ///< what must be rolled above

    State state_ = State::WHITE;
    int wait_ = 0; ///< frames until the next step
    int bet_row_ = 0, yes_no_row_ = 0;
    bool arrow_ = false;
    int arrow_frames_ = 0;

    bool may_win_ = false, may_win_big_ = false;
    int generous_wins_ = 0; ///< small ones for which it stays generous
    int stopped_ = 0;       ///< wheels that were told to stop
    int passes_ = 0, rerolls_ = 0;
    int unwanted_lines_ = 0; ///< that may still be turned away
    int won_ = NOTHING;      ///< the number of the symbol
    int flashes_ = 0, coins_to_flash_ = 0;
};

} // namespace tavrel
