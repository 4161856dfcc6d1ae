#pragma once

#include <string>
#include <string_view>

#include "game/render/world/battle_transition.h"

namespace tavrel {

class GameData;
struct WorldStage;

/// In what the two generations differ on the way into a battle and back to the map. The battle has
/// rules of its own.
struct FightHabits {
    static const FightHabits& of(const GameData& data);

    // The way in

    Gen2BattleTransition (*map_gives_way)(WorldStage& stage);
    bool lessons_begin_at_once; ///< in catching: the map is gone without a sight

    /// Every wild creature in the tower, for whoever lacks the scope.
    bool tower_has_ghosts;
    bool reserves_have_own_battles; ///< for balls and bait, whoever is met there

    int partner_class;             ///< of trainers, over the cable; 0: the usual one
    bool partners_have_last_words; ///< over the cable

    /// A trainer whom a script brings along has won against eggs and the fainted, and the script
    /// goes on. Otherwise it stops, and he stays where he stands.
    bool helpless_lose;

    // The way back

    bool battles_bring_quiet;     ///< wild creatures keep away, also while a script goes on
    bool menus_begin_anew;        ///< and forget where the player left them
    bool partners_are_remembered; ///< with how often each has won

    // Catches that the party has no room for

    int storage_owner_event; ///< the player has met him; -1: there is nothing to learn
    std::string (*sent_to_storage)(const WorldStage& stage, std::string_view nickname);

    // Repels

    bool fainted_lead_repels; ///< the first member's level counts, whatever its health
};

} // namespace tavrel
