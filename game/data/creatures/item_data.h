#pragma once

#include <string>
#include <vector>

#include "game/core/record.h"
#include "game/data/game_topic.h"

namespace tavrel {

/// Moves, machines, items and what is traded for them. Moves, machines and items count from 1;
/// those that mods define from 256.
class ItemData : GameTopic {
public:
    int move_count() const;
    SharedRecord move(int number) const;
    int move_max_pp(int number, int pp_ups) const;

    /// The moves that machines teach: first the TMs, then the HMs, then the tutors' moves.
    const std::vector<int>& tmhm_moves() const;
    int tmhm_move(int machine) const;

    /// The first machine that teaches the move, or 0.
    int tmhm_number_for_move(int move) const;

    int item_count() const;
    SharedRecord item(int number) const;
    std::string item_name(int number) const;

    /// While the event of the first two second-generation editions runs, its ball is a key item.
    bool bc_ball_event_enabled = false;

    /// Trades with people; they count from 0.
    int world_trade_count() const;
    const Record& world_trade(int index) const;

    /// How an event changes the happiness of a creature that is wary, friendly or devoted. Kinds
    /// count from 1.
    std::vector<int> happiness_changes(int kind) const;

protected:
    explicit ItemData(const GameData& data) : GameTopic(data) {}
    ~ItemData() = default;

private:
    mutable std::vector<int> machine_moves_;
};

} // namespace tavrel
