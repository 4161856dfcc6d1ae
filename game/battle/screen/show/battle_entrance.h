#pragma once

#include "game/battle/screen/battle_core.h"

namespace tavrel {

/// The beginning of a battle, stage by stage: the slide, the challenge, both sides' balls, trainers
/// who make room, and whoever comes out.
class BattleEntrance {
public:
    explicit BattleEntrance(BattleCore& core) : core_(core) {}

    /// Sets the stage; the slide begins.
    void begin();

    bool running() const { return !steps_.empty(); }

    /// Does what comes next. True if it has begun something that takes time or wants reading.
    bool advance();

    /// The balls of a trainer who has to send somebody else.
    void show_enemy_balls();

private:
    struct Step {
        enum Kind : std::uint8_t {
            SHOW_BALLS,
            CLEAR_BALLS,
            SHINE,
            SAY,
            SLIDE,  ///< a trainer makes room
            ENTER,  ///< a battler takes its place, and what shows it
            LIVELY, ///< its picture moves and cries, or it only cries
            LIVELY_SLOW,
            SHOW_PANEL,
            WAIT,
            UNVEIL
        } kind;
        Side side = Side::NONE;
        std::string text{};
        bool prompt = true;
        BattleEvent cry{};
    };

    void add_balls(Side side);
    void enter(Side side);
    void plan();

    BattleCore& core_;
    std::deque<Step> steps_;
};

} // namespace tavrel
