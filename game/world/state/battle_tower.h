#pragma once

#include <array>

#include "game/core/bounded.h"
#include "game/core/record.h"

namespace tavrel {

/// What a world remembers of its battle tower: the streak, its trainers and the reward.
struct Gen2BattleTower {
    static constexpr int STREAK_LENGTH = 7, PARTY_LENGTH = 3, LEVEL_GROUPS = 10, NO_TRAINER = 255;
    static constexpr int BC_BALL_AVAILABLE = 11; ///< a value of bc_ball_flag

    enum Challenge {
        NO_CHALLENGE,
        SAVED_AND_LEFT,
        CHALLENGE_IN_PROGRESS,
        WON_CHALLENGE,
        RECEIVED_REWARD,
    };

    Clamped<NO_CHALLENGE, RECEIVED_REWARD> challenge_state;
    Clamped<0, STREAK_LENGTH> beaten;      ///< trainers met in this streak
    Clamped<0, LEVEL_GROUPS> level_group;  ///< the one that was saved
    Clamped<0, LEVEL_GROUPS> chosen_group; ///< group n admits levels up to ten times n
    std::array<Byte, STREAK_LENGTH> trainers = no_trainers();
    Byte save_file_flags, bc_ball_flag;
    Byte reward;                                                ///< an item
    std::array<Byte, PARTY_LENGTH> previous_mons, earlier_mons; ///< species of the last opponents

    /// A reward that was handed over before the game was saved ends the challenge; one that was
    /// never saved can be fetched again.
    void on_save();
    void on_load();

    static void fields(auto& self, auto&& field) {
        field("challenge_state", self.challenge_state);
        field("beaten", self.beaten);
        field("level_group", self.level_group);
        field("chosen_group", self.chosen_group);
        field("trainers", self.trainers);
        field("save_file_flags", self.save_file_flags);
        field("bc_ball_flag", self.bc_ball_flag);
        field("reward", self.reward);
        field("previous_mons", self.previous_mons);
        field("earlier_mons", self.earlier_mons);
    }
    bool operator==(const Gen2BattleTower&) const = default;

private:
    static constexpr std::array<Byte, STREAK_LENGTH> no_trainers() {
        std::array<Byte, STREAK_LENGTH> trainers;
        trainers.fill(Byte{NO_TRAINER});
        return trainers;
    }
};

} // namespace tavrel
