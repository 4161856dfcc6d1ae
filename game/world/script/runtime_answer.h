#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "game/core/result.h"
#include "game/data/records/map_place.h"
#include "game/rom/rom_file.h"
#include "game/world/script/battle_request.h"
#include "game/world/script/script_request.h"
#include "game/world/state/change_set.h"

namespace tavrel {

/// The member of the party that the player chose; an index below 0 if none.
struct PartyChoice {
    int party_index = -1;
    int species = 0; ///< PartySummary::SPECIES_EGG for an egg
    std::string species_name, nickname;
    int dvs = 0;
    int ot_id = 0;
    std::string original_trainer;
    int happiness = 0, item = 0, level = 0;
    int caught_level = 0, caught_time = 0, caught_gender = 0, caught_location = 0;
    bool fainted = false;
    std::vector<std::uint8_t> mail_message;
    std::vector<bool> party_fainted; ///< by slot

    /// Somebody is left who can fight if the chosen one goes.
    bool others_can_fight() const {
        for (std::size_t slot = 0; slot < party_fainted.size(); ++slot) {
            if (static_cast<int>(slot) != party_index && !party_fainted[slot]) {
                return true;
            }
        }
        return false;
    }

    static void fields(auto& self, auto&& field) {
        field("party_index", self.party_index), field("species", self.species);
        field("species_name", self.species_name), field("nickname", self.nickname);
        field("dvs", self.dvs), field("ot_id", self.ot_id);
        field("original_trainer", self.original_trainer), field("happiness", self.happiness);
        field("item", self.item), field("level", self.level);
        field("caught_level", self.caught_level), field("caught_time", self.caught_time);
        field("caught_gender", self.caught_gender), field("caught_location", self.caught_location);
        field("fainted", self.fainted), field("mail_message", self.mail_message);
    }
};

struct ElevatorStop {
    int floor = 0, warp = 0;
    MapId map;

    static void fields(auto& self, auto&& field) {
        field("floor", self.floor), field("warp", self.warp);
        field("map_group", self.map.group), field("map_number", self.map.number);
    }
};

/// The answer to a request. A failed one ends the script; request_forms() tells which of the other
/// fields each request reads.
struct RuntimeAnswer : Result {
    std::optional<int> script_value; ///< what the script tests afterwards; 1 if nothing is said
    std::optional<bool> accepted;
    BattleOutcome outcome = BattleOutcome::NONE;
    std::optional<int> battle_result; ///< first generation; none: the one that goes with `outcome`
    std::optional<BattleRecovery> recovery;
    std::optional<PartyChoice> choice;
    std::optional<int> party_slot; ///< that a gift took; none for one that went to a box
    int species = 0;               ///< who moved in or out of the day care
    bool companion = false;        ///< it walks behind the player
    std::optional<int> amount, coins, hi_score, item, quantity;
    std::optional<int> row; ///< -1 for none
    std::optional<std::string> name;
    std::optional<ElevatorStop> floor;
    std::optional<SwarmChange> swarm;
    bool audio_played = false;

    static RuntimeAnswer of(int script_value) {
        RuntimeAnswer answer;
        answer.script_value = script_value;
        return answer;
    }
    static RuntimeAnswer failure(std::string reason, std::string detail = {}) {
        return {Result::failure(std::move(reason), std::move(detail))};
    }

    /// The fields that say something.
    Record to_record() const;
};

} // namespace tavrel
