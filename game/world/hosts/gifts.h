#pragma once

#include <array>
#include <optional>
#include <string>

#include "game/world/hosts/host_world.h"

namespace tavrel {

namespace requests {
struct Gift;
}

/// What a request did to the party: the script branches on the value, screens tell the rest.
struct PartyChange {
    bool accepted = false;
    std::string reason; ///< why not, and why the whole request fails if `failed` is set
    bool failed = false;
    std::optional<int> script_value;

    int species = 0, level = 0, item = 0;
    Gen2SaveData::Place place; ///< where the creature went
    std::string nickname;
    int caught_species = 0; ///< for the creature index; 0 for an egg
    int dvs = 0;

    static PartyChange failure(std::string reason) { return {false, std::move(reason), true}; }
    static PartyChange refusal(std::string reason, std::optional<int> script_value = {}) {
        return {false, std::move(reason), false, script_value};
    }
};

/// What the player said in the naming prompt before the gift was handed over.
struct GiftAnswer {
    std::string nickname;   ///< empty: the species' name
    std::optional<int> dvs; ///< those of the creature that the prompt showed
};

/// Creatures that people give to the player. All of these change only the save that they are
/// handed; party_requests.h keeps the change.
namespace Gifts {

/// A creature as the player's own, without its place in the save.
std::optional<Gen2SaveMon> new_mon(const HostWorld& host, const Gen2SaveData& save, int species,
                                   int level, int item = 0, std::optional<int> dvs = {},
                                   bool is_egg = false);

PartyChange give(const HostWorld& host, Gen2SaveData& save, const requests::Gift& gift,
                 const GiftAnswer& answer = {});

/// The creature caught in the contest.
PartyChange deliver_contest_mon(const HostWorld& host, Gen2SaveData& save,
                                const GiftAnswer& answer = {});

/// Special moves for the young dragon that the player was given.
PartyChange teach_serpelt(const HostWorld& host, Gen2SaveData& save, int moveset);

} // namespace Gifts

} // namespace tavrel
