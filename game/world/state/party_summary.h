#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "game/core/record.h"

namespace tavrel {

/// What the overworld and its scripts know of the party: the save itself belongs to the screen,
/// which hands over a new summary whenever the party may have changed.
struct PartySummary {
    static constexpr int SPECIES_EGG = 253; ///< how scripts number an egg

    struct Member {
        int species = 0; ///< of an egg, what will hatch
        std::string name;
        int level = 0;
        std::vector<int> moves; ///< without empty places
        int held_item = 0;
        int happiness = 0;
        int id_number = 0; ///< of its original trainer
        bool own_ot = false;
        bool egg = false, fainted = false;

        bool knows(int move) const {
            return !egg && std::find(moves.begin(), moves.end(), move) != moves.end();
        }
    };

    /// A creature in the boxes that the lucky number is compared with.
    struct Stored {
        int id_number = 0;
        int species = 0; ///< SPECIES_EGG for an egg
    };

    /// The creature that walks behind the player in the third first-generation edition.
    struct Companion {
        bool alive = false, surfing = false, asleep = false, ailing = false;
        int slot = -1;
    };

    std::vector<Member> members;
    bool vellrus = false; ///< a member carries it
    bool storage_full = false;
    int box_free_space = 0;
    std::vector<int> owned_species; ///< caught by the player, in the party and the boxes
    std::vector<Stored> stored;
    Companion companion;

    /// Whether a member can fight; nobody challenges a player who has none.
    bool anybody_fit() const {
        return std::ranges::any_of(
            members, [](const Member& member) { return !member.egg && !member.fainted; });
    }
    int count() const { return static_cast<int>(members.size()); }
    bool lead_fainted() const { return members.empty() || members.front().fainted; }
    int second_species() const { return count() > 1 ? members[1].species : 0; }

    /// The first member that knows a move, or -1. Fainted ones count, eggs do not.
    int slot_with_move(int move) const;

    /// For mods: one list for each column of the members.
    Record to_record() const;
};

/// Shared, because every script that starts keeps the summary of its moment. Null without a save.
using SharedPartySummary = std::shared_ptr<const PartySummary>;

} // namespace tavrel
