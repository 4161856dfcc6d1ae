#pragma once

#include <string_view>

#include "game/battle/rules/battle.h"

namespace tavrel {

namespace refusals {
inline constexpr char ITEM_HAS_NO_EFFECT[] = "item_has_no_effect",
                      ITEM_NOT_USABLE_HERE[] = "item_not_usable_here",
                      PARTY_MEMBER_REQUIRED[] = "party_member_required";
} // namespace refusals

/// What came of using an item from the bag.
struct BagItemResult {
    enum class Kind : std::uint8_t {
        FAILED,
        FLED,        ///< the battle is over
        FLUTE,       ///< `woken` members; it stays in the bag
        ACTIVE_ITEM, ///< on the battler on the field
        PARTY_ITEM,  ///< on the member `target`
    };

    Kind kind = Kind::FAILED;
    std::string_view reason; ///< "item_has_no_effect" and the like
    int target = -1;
    int woken = 0;
    bool spent = true;
    ItemEffect effect;
    BattleEvents events; ///< to show before the turn

    explicit operator bool() const { return kind != Kind::FAILED; }
};

/// Neither the tower nor the link lets anybody open the bag.
bool allows_bag_items(const Battle& battle);

/// Uses an item on the player's side. The caller takes it from the bag and plays a turn with it.
BagItemResult use_bag_item(Battle& battle, int item, int target_index = -1, int move_slot = -1);

/// The screen must ask which move of the target.
bool asks_for_move_slot(const Battle& battle, int item, int target_index);

/// Raises a stat or sets a flag, as X items do. Nothing if that helps nobody.
std::optional<ItemEffect> apply_x_item(Battle& battle, Side side, int item);

/// After a stage has moved in the first generation: reckons the stat anew, and with it repeats what
/// badges do to the player and ailments to the opponent of `user`.
void gen1_stat_moved(Battle& battle, Side side, Stat stat, Side user);

/// The enemy trainer's turn with an item.
void use_trainer_item(Battle& battle, Side side, int item, BattleEvents& events);

} // namespace tavrel
