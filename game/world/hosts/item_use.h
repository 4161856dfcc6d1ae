#pragma once

#include "game/world/hosts/item_effects.h"

namespace tavrel {

namespace refusals {
inline constexpr char CANNOT_TEACH_EGG[] = "cannot_teach_egg", MOVESET_FULL[] = "moveset_full",
                      NOT_COMPATIBLE[] = "not_compatible",
                      ALREADY_KNOWS_MOVE[] = "already_knows_move",
                      NOT_ENOUGH_HEALTH[] = "not_enough_health";
} // namespace refusals

/// Uses one of an item from the pack, outside battle. It is only spent if it did something.
ItemUse use_item(const HostWorld& host, int item, ItemTarget target = {});

/// A move that a creature has learned, or why not. With four moves known and none to forget the
/// reason is "moveset_full": ask which, and teach again.
struct Taught : Result {
    int move = 0, slot = -1;
    int forgot = 0;        ///< the move that gave way
    bool consumed = false; ///< the machine is used up
};

Taught teach_tm_hm(const HostWorld& host, int item, int party_index, int forget_slot = -1);

/// A move that a new level offers.
Taught learn_move(const HostWorld& host, int party_index, int move, int forget_slot = -1);

/// A tutor teaches only what machines could, and it pleases the creature.
Taught teach_tutor_move(const HostWorld& host, int party_index, int move, int forget_slot = -1);

/// A member gives a fifth of its health to another.
struct SharedHealth : Result {
    int amount = 0, restored = 0; ///< taken from the one, given to the other
};
SharedHealth transfer_health(const HostWorld& host, int from_index, int to_index);
int one_fifth_max_hp(const GameData& data, const Gen2SaveMon& mon);

} // namespace tavrel
