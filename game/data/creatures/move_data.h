#pragma once

#include <string>
#include <vector>

#include "game/core/record.h"
#include "game/data/game_topic.h"
#include "game/data/row_table.h"

namespace tavrel {

/// What the cartridge or a mod knows of a move.
struct Move {
    int number = 0; ///< 0: there is no such move
    std::string name, description;
    int effect = 0; ///< in the numbering that both playable generations share
    int power = 0, type = 0;
    int accuracy = 0; ///< of 255
    int pp = 0;
    int effect_chance = 0; ///< of 256

    int gen1_effect = 0; ///< first generation: as the cartridge numbers it

    // Third generation.
    int target = 0, priority = 0, flags = 0;
};

/// The moves and the machines that teach them, both counted from 1; moves that mods define from
/// 256.
class MoveData : GameTopic {
public:
    static constexpr int MAX_PP_UPS = 3; ///< on one move

    explicit MoveData(const GameData& data);

    const Move& move(int number) const { return moves_[number]; }
    SharedRecord move_record(int number) const; ///< as mods and files see it
    int move_count() const;                     ///< without those of mods
    int move_max_pp(int number, int pp_ups) const;

    /// What machines teach: first the TMs, then the HMs, then the tutors' moves.
    const std::vector<int>& tmhm_moves() const;
    int tmhm_move(int machine) const;

    // The items that these machines are; 0 for none.
    int machine_of_item(int item) const;
    int item_of_machine(int machine) const;

    /// The first machine that teaches the move, or 0.
    int tmhm_number_for_move(int move) const;

private:
    RowTable<Move> moves_;
    mutable std::vector<int> machine_moves_;
};

} // namespace tavrel
