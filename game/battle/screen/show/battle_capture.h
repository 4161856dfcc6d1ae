#pragma once

#include "game/battle/screen/menus/battle_switching.h"

namespace tavrel {

/// A ball that is thrown, from the throw to whatever follows a catch. What comes of it the world
/// decides.
class BattleCapture {
public:
    BattleCapture(BattleCore& core, BattleSwitching& switching)
        : core_(core), switching_(switching) {}

    /// Answers why the ball stays in the bag; empty once it flies. In a trainer's battle it is
    /// blocked, and lost.
    std::string throw_ball(int ball);

    /// Goes on after the lines of a throw. False if no throw is under way.
    bool go_on();

    /// A line after the ball's flight begins to appear; the last one has its music.
    void line_shown();

    /// In the contest, while the player chooses between two catches.
    void draw(ScreenHost& host) const;

    /// Somebody was caught: the battle is over, and this is what to tell.
    bool finished() const { return finished_; }
    bool asks_for_name() const { return step_ == Step::NAMING; }
    const std::string& nickname() const { return nickname_; }
    std::optional<bool> replaces() const { return replaces_; }

private:
    enum class Step : std::uint8_t {
        NONE,
        TURN, ///< it broke free: the turn is spent
        INDEX,
        ENTRY, ///< is due
        PAGE,  ///< of the index; the world shows it
        CONTEST,
        EXPERIENCE, ///< of a catch, which mods may give
        GROWTH,     ///< is being told
        NICKNAME,
        NAMING,
        DONE
    };

    void settle(const BattleHost::Throw& result, int ball);
    void block(int ball);
    void answered(Step next);

    BattleCore& core_;
    BattleSwitching& switching_;
    Step step_ = Step::NONE;
    BattleHost::Throw throw_;
    std::shared_ptr<const Gen2BattleHud> hud_; ///< for the choice between two catches
    int ball_ = 0;
    bool finished_ = false;
    std::string nickname_;
    std::optional<bool> replaces_;
};

} // namespace tavrel
