#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/battle/rules/battle_type.h"
#include "game/core/record.h"
#include "game/data/records/gen2_save_mon.h"
#include "game/rom/rom_file.h"

namespace tavrel {

/// How a battle that the world asked for ended.
enum class BattleOutcome { NONE, WON, LOST, CAUGHT, RAN, CANCELLED };
std::span<const std::string_view> enum_names(BattleOutcome);

/// The first generation's number for it: 0 won, 1 lost, 2 caught or escaped. Who drives a creature
/// off, or leaves it a doll, has not run away: there the battle itself knows better.
int gen1_result_of(BattleOutcome outcome);

/// The battle that a script prepares.
struct BattleSetup {
    enum class Kind { NONE, WILD, TRAINER, TOWER };

    Kind kind = Kind::NONE;
    int mirelk = 0, level = 0;             ///< wild
    int trainer_group = 0, trainer_id = 0; ///< the party's place in its class, from 0
    int trainer_flag = -1;
    std::string trainer_name; ///< the rival's
    std::optional<BankedAddress> win_text, loss_text;
    std::optional<int> battle_type;
    bool can_lose = false; ///< a loss does not black out
    bool tutorial = false;

    int gen1_type = 0; ///< first generation: its own battle type, which tells the lessons apart

    // First generation: what decides some trainers' moves.
    int lone_attack = 0;       ///< the gym leader's number
    int rival_starter = 0;     ///< as the cartridge numbers species
    std::string defeated_line; ///< before the trainer's own words

    // In the battle tower and the first generation.
    std::string win_line, loss_line;
    std::vector<Gen2SaveMon> enemy_party;

    void set_type(int type) {
        battle_type = type;
        can_lose = type == BattleType::CANLOSE;
    }

    /// The values that the kind has.
    Record to_record() const;
};

/// Where the player woke up after a battle that was lost.
struct BattleRecovery {
    bool ok = true;
    int slot = -1; ///< of the save; -1 in a world without one

    static void fields(auto& self, auto&& field) { field("ok", self.ok), field("slot", self.slot); }
};

} // namespace tavrel
