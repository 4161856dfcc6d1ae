#pragma once

#include <optional>

#include "game/save/world_transaction.h"

namespace tavrel {

namespace refusals {
inline constexpr char BOX_FULL[] = "box_full", PARTY_FULL[] = "party_full",
                      LAST_PARTY_MEMBER[] = "last_party_member";
} // namespace refusals

/// Moves creatures between the party and the boxes, and releases them.
///
/// Each of these works on a copy of the save, looks the copy through, writes it if asked and only
/// then puts it in the save's place: a refusal leaves everything as it was. Its reason says why.
namespace Gen2SaveStorage {

struct Context {
    Gen2SaveData& save;
    const GameData& data;
    Gen2SaveStore* store = nullptr; ///< null: nothing is written

    /// The world that is being played. With it only a run with one catch per area is written at
    /// once, or with what a script has given before; without it, as from the save-slot screen,
    /// every change is.
    std::optional<SavedWorld> world;

    bool at_once = false; ///< in any run, since the player reads that it is saved
};

struct Transfer : Result {
    bool persisted = false;
    int party_index = -1;    ///< where it was, or is now
    int box = -1, slot = -1; ///< likewise
};

/// Into the current box, and behind its last creature, unless told otherwise.
Transfer deposit_party_to_box(const Context& context, int party_index, int box = -1, int slot = -1);

/// To the end of the party.
Transfer withdraw_box_to_party(const Context& context, int box, int slot);

/// For good.
Transfer release_party_member(const Context& context, int party_index);
Transfer release_box_slot(const Context& context, int box, int slot);

/// Moves between any two lists or within one: list 0 is the party, 1 to 14 are the boxes.
inline constexpr int LOADED_PARTY = 0;
Transfer move_mon(const Context& context, int from_list, int from_index, int to_list, int to_index);

} // namespace Gen2SaveStorage

} // namespace tavrel
