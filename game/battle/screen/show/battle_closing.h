#pragma once

#include "game/battle/screen/show/battle_capture.h"

namespace tavrel {

/// The end of a battle, a step at a time: the victory music, the trainer's last word, the prize,
/// and the news for the world.
class BattleClosing {
public:
    BattleClosing(BattleCore& core, const BattleCapture& capture)
        : core_(core), capture_(capture) {}

    /// Does the next step. Call it again once its text has been read; after the last step the world
    /// has been told.
    void go_on();

    bool finished() const { return step_ == Step::FINISHED; }

private:
    enum class Step : std::uint8_t {
        MUSIC,
        PICTURE,
        LAST_WORD,
        BLACKOUT,
        PRIZE,
        PAY_DAY,
        KEEP,
        TELL,
        FINISHED
    };

    bool show_trainer(); ///< each true if there is something to see or to read
    bool last_word();
    bool black_out();
    bool prize();
    bool pay_day();
    void keep();
    void tell();
    bool won() const { return core_.battle.winner() == Side::PLAYER; }
    bool lost_to_first_rival() const;
    bool decided() const { return !capture_.finished() && !core_.battle.is_draw(); }

    BattleCore& core_;
    const BattleCapture& capture_;
    Step step_ = Step::MUSIC;
    BattleEarnings earnings_;
};

} // namespace tavrel
