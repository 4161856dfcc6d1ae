#pragma once

#include <optional>
#include <span>

#include "game/growth/party.h"

namespace tavrel {

struct SpecialMove;

/// What decides the moves of some first-generation trainers.
struct TrainerPartyContext {
    int lone_attack = 0;   ///< the gym leader's number
    int rival_starter = 0; ///< species that the rival began with
};

/// A trainer's party, made harder where the challenge says so. Nothing for a trainer that the
/// cartridge does not have.
std::optional<Party> build_trainer_party(const GameData& data, int trainer_class, int index,
                                         const Gen2Rules& rules,
                                         const TrainerPartyContext& context = {});

void apply_special_moves(std::span<BattleMon> members, std::span<const SpecialMove> rows,
                         const TrainerPartyContext& context);

} // namespace tavrel
