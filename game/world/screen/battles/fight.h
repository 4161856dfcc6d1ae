#pragma once

#include <optional>
#include <string>

#include "game/core/random.h"
#include "game/render/world/battle_transition.h"
#include "game/world/hosts/battle_wish.h"
#include "game/world/script/battle_request.h"

namespace tavrel {

/// A battle that somebody on the map asked for.
struct FightOrder {
    BattleWish wish;
    int opponent = -1;          ///< his object
    std::string trainer_name{}; ///< the rival's; else the cartridge's
    std::string win_text{}, loss_text{};
    std::string defeated_text{}; ///< first generation
    bool can_lose = false;       ///< a loss does not black out
};

/// What the world screen remembers of its battles. battle_door.h begins them, battle_end.h ends
/// them.
struct Fight {
    std::optional<Gen2BattleTransition> transition; ///< the map gives way
    FightOrder order;                               ///< of the battle that begins or runs

    Random random; ///< the battle's own
    int last_enemy_level = 0;
    int last_wild_level = 0; ///< first generation: stands for the level of trainers too
    BattleOutcome last_outcome = BattleOutcome::NONE;
    std::optional<int> helpless_at; ///< the step at which the player last lost with nobody to fight
    std::optional<std::uint32_t> moms_choice; ///< after a trainer, until nobody speaks
};

} // namespace tavrel
