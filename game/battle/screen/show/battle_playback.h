#pragma once

#include "game/battle/screen/battle_core.h"

namespace tavrel {

/// Plays what happened in a battle, one event after the other: each changes what the screen shows,
/// says its line, or is shown at length.
class BattlePlayback {
public:
    explicit BattlePlayback(BattleCore& core) : core_(core) {}

    /// Goes on until something has to be read or waited for. Events that neither say nor move
    /// anything pass at once. When nothing is left, the battle goes on.
    void show_next();

private:
    bool tell_flight(const BattleEvent& event);    ///< false: it has been told
    bool show_at_length(const BattleEvent& event); ///< false: it is no such event
    void apply(const BattleEvent& event);
    void apply_sent_out(const BattleEvent& event);
    void apply_exp(const BattleEvent& event, int before);
    void apply_level(const BattleEvent& event);
    bool waits_on_bars();
    std::size_t award_end() const; ///< of the pending events, those that belong to this one
    int levels_ahead(int index) const;

    BattleCore& core_;

    enum class Flight : std::uint8_t { BEGINS, ITEM_NAMED, HEARD } flight_ = Flight::BEGINS;
};

} // namespace tavrel
