#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "game/growth/happiness.h"
#include "game/growth/stats.h"

namespace tavrel {

/// What an item does to a creature or a battle that its own record does not tell.
struct ItemRole {
    enum class Kind : std::uint8_t {
        NONE,
        REPEL,      ///< `amount` steps
        REVIVE,     ///< to half its HP or, with `whole`, to all
        VITAMIN,    ///< trains `stat`; both specials are one
        RESTORE_PP, ///< `amount` PP, or all of them for 0; of one move or, with `whole`, of all
        PP_UP,
        RARE_CANDY,
        SACRED_ASH,
        X_STAT,      ///< raises `stat` in battle
        X_SUBSTATUS, ///< gives the battler a flag
        CURE_CONFUSION,
        DOLL,  ///< lets the player leave a wild battle
        FLUTE, ///< wakes everybody
    };

    int item = 0;
    Kind kind = Kind::NONE;
    int amount = 0;
    bool whole = false;
    Stat stat = Stat::HP;
    std::uint32_t substatus = 0;
};

/// NONE for items that only heal, and for all others.
const ItemRole& item_role(const GameData& data, int item);

/// PP of a move after a RESTORE_PP item; nothing if it does not help.
std::optional<int> pp_after_item(const GameData& data, int item, int move, int pp, int pp_ups);

/// Some medicine is bitter: what it does to whoever must take it.
std::optional<HappinessChange> bitter_taste(int item);

/// What the player reads of it in a bag or a shop: of a machine, what its move does.
std::string row_description(const GameData& data, int item);

/// Whether it is thrown to catch somebody.
bool is_ball(const GameData& data, int item);

/// Items that the cartridge's facts name.
bool shares_experience(const GameData& data, int item);
bool stops_evolution(const GameData& data, int item);

} // namespace tavrel
