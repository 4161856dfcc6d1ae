#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "game/gen3/field/trainers/trainer_approach.h"

namespace tavrel {

/// Trainers who look out for the player.
///
///     if (sight.check()) {             // after a step of the player
///         requests = sight.start_approach();
///     }
///     requests = sight.step();         // in every frame
///
/// At the end of an approach the waiting script may go on: it runs what `approaching` names.
/// Whoever asks locks the controls for as long, and sets a trainer's flag once it is beaten: others
/// come again at the next step.
class Gen3TrainerSight {
public:
    static constexpr int BEATEN_FLAGS = 1280; ///< the flag of trainer 0

    Gen3TrainerSight(Gen3ObjectEvents& objects, Gen3Avatar& player)
        : objects_(objects), player_(player) {}

    struct Trainer {
        int slot = -1;
        int script = -1;  ///< a place in the cartridge; -1 where nobody has one of its own
        int distance = 0; ///< in cells
        int flag = -1;    ///< set once beaten; -1 on floors that keep flags of their own
    };

    /// Whether the trainer in a slot has been beaten, on floors that keep flags of their own.
    using Beaten = std::function<bool(int)>;

    /// Whether anybody has seen the player. With two creatures able to fight, the player can take
    /// on pairs and, in Thessol, two trainers at once.
    bool check(bool two_usable = true, const Beaten& beaten = {});

    /// Who has, in order.
    const std::vector<Trainer>& approaching() const { return approaching_; }

    Gen3Requests start_approach();
    bool somebody_comes() const; ///< but is not there yet

    /// After the first of two trainers: whether start_approach() has another one to bring.
    bool prepare_second();

    Gen3Requests step();

private:
    using Approach = std::shared_ptr<Gen3TrainerApproach>;

    /// What a trainer is about.
    enum class Sees { NOTHING, PLAYER, PLAYER_AS_A_PAIR };

    Sees look(Gen3Object& trainer, bool two_usable, const Beaten& beaten);
    int distance(Gen3Object& trainer) const;
    int distance(Gen3Object& trainer, Gen3Direction direction) const;
    bool is_way_clear(Gen3Object& trainer, Gen3Direction direction, int cells) const;

    Gen3ObjectEvents& objects_;
    Gen3Avatar& player_;
    std::vector<Trainer> approaching_;
    std::vector<Approach> called_; ///< by whom, in the order of `approaching_`
    std::size_t next_ = 0;         ///< in both
    std::vector<Approach> tasks_;  ///< those that come out of the ash first
};

} // namespace tavrel
