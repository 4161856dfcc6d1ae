#pragma once

#include "game/world/hosts/stored_evolution.h"

namespace tavrel {

namespace refusals {
inline constexpr char STARTER_REFUSES[] = "starter_refuses",
                      MOVE_SLOT_REQUIRED[] = "move_slot_required", PP_MAXED_OUT[] = "pp_maxed_out",
                      REPEL_STILL_IN_EFFECT[] = "repel_still_in_effect",
                      USED_ON_EGG[] = "used_on_egg";
} // namespace refusals

struct Evolution;

/// What an item did outside battle. The reason of a refusal says why it was not used:
/// "item_has_no_effect", "used_on_egg", "move_slot_required", "pp_maxed_out"...
struct ItemUse : Result {
    enum class Kind {
        NONE,
        REPEL,
        SACRED_ASH,
        RARE_CANDY,
        RESTORE_PP,
        PP_UP,
        EVOLUTION,
        VITAMIN,
        REVIVE,
        PARTY_ITEM,
    };

    Kind kind = Kind::NONE;
    std::optional<int> repel_steps;
    int healed = 0, status_cleared = 0;
    bool bitter = false;
    int level = 0;                        ///< after a candy
    std::vector<int> move_offers;         ///< moves that it may learn now
    const Evolution* evolution = nullptr; ///< that a candy made due
    int restored = 0;                     ///< moves with more PP
    int move = 0;
    Stat stat = Stat::HP; ///< of a vitamin
    std::optional<EvolutionDone> evolved;

    static ItemUse refusal(const char* reason) { return {Result::failure(reason)}; }
};

struct ItemTarget {
    int party_index = -1, move_slot = -1;
};

/// Uses an item on the save that is handed over; spending it is the caller's business.
ItemUse apply_item_effect(const HostWorld& host, Gen2SaveData& save, int item, ItemTarget target);

} // namespace tavrel
