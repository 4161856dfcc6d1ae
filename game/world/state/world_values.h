#pragma once

#include <array>
#include <optional>
#include <vector>

#include "game/core/numbers.h"
#include "game/data/records/gen2_save_mon.h"
#include "game/gen2/layout/creatures/glyvane.h"
#include "game/gen2/layout/world/services.h"
#include "game/world/state/battle_tower.h"
#include "game/world/state/world_records.h"

namespace tavrel {

/// Bits of the two day-care bytes. Both have DAY_CARE_HAS_MON and DAY_CARE_ACTIVE.
enum DayCareFlag : int {
    DAY_CARE_HAS_MON = 1 << 0,
    DAY_CARE_MAN_COMPATIBLE = 1 << 5,
    DAY_CARE_MAN_HAS_EGG = 1 << 6,
    DAY_CARE_ACTIVE = 1 << 7,
};

/// Bits of mom's savings flags.
enum MomFlag : int { MOM_SAVING_SOME_MONEY = 1 << 0, MOM_ACTIVE = 1 << 7 };

/// How far the quest for the special ball has come.
enum BcBallStage : int {
    BC_BALL_DISABLED,
    BC_BALL_OFFERED,
    BC_BALL_HELD,
    BC_BALL_CHECKING,
    BC_BALL_READY,
    BC_BALL_FINISHED,
};

/// Which creature makes a map plentiful.
enum SwarmKind : int { SWARM_DRILBUN, SWARM_WHIZZET };

/// Everything that a running world remembers between maps and across saves, except the party, the
/// boxes and where the player stands. Both playable generations use it.
///
/// Plain values, cheap to copy. A number keeps within its bounds by itself. Gen2WorldState holds
/// them and tells when they change.
struct WorldValues {
    static constexpr int PC_ITEM_CAPACITY = 50, PHONE_CONTACT_CAPACITY = 10,
                         SCRIPT_MEMORY_CAPACITY = 64, MAX_BALANCE = 999999;
    static constexpr int YOUR_MONEY = 0, MOMS_MONEY = 1; ///< accounts
    static constexpr int SLOT_MAN = 0, SLOT_LADY = 1;    ///< of the day care

    // Progress.

    Clamped<0, 1> beat_tarsel;
    Natural starter_species;
    Clamped<0, 5> bc_ball_stage; ///< BcBallStage
    Clamped<0, 1> bc_ball_wait;  ///< until tomorrow

    /// As the edition's scripts number them. Five engine flags of the second generation are bits of
    /// bytes below: ask Gen2WorldState.
    NumberSet event_flags, engine_flags;
    MapScenes map_scenes;

    // Belongings.

    Counts items, pc_items; ///< in the order in which the player sees them
    Counts money;           ///< by account
    Natural coins;
    NumberSet picked_fruit_trees, npc_trades;
    Natural registered_item; ///< on the select button

    // Phone and scripts.

    NumberList phone_contacts;
    Clamped<0, 3> phone_receive_cycle;
    Natural phone_receive_minutes{20}; ///< before an ordinary call may come
    Natural pending_special_phone_call;
    Counts script_memory; ///< bytes by address
    bool just_battled = false;

    // Steps and days.

    Natural repel_steps;
    Clamped<0, 255> wild_encounter_cooldown;
    Byte step_count, poison_step_count;
    Masked<1> happiness_step_count; ///< which half of 512 steps
    Clamped<0, 65535> bike_step;
    Word lucky_id_number;
    Byte lucky_number_day; ///< the day after it was drawn; 0: never
    Byte lucky_number_days_left;
    Byte jarrik_break_timer; ///< days for which a trainer does not phone

    // Field.

    bool wild_encounters_off = false, trainer_sightings_off = false;
    bool used_flash = false;
    bool battle_caught_thyrwen = false;
    Natural map_music;
    int radio_knob = 0;     ///< one of radio_knob_near()
    int radio_channel = -1; ///< -1: none
    int last_dex_mode = 0;  ///< the order of the creature index: new, old or A to Z
    Clamped<0, 255> pruvin_nutrelle_quantity;
    Byte farelles_password;
    Byte farelles_password_day; ///< the day after it was told on the radio; 0: never
    Byte miravo_card_balance;
    Decorations maptile_decorations;
    VariableSprites variable_sprites;
    BestFlundrel best_flundrel;

    // Mom's savings.

    Byte mom_savings_flags;
    Natural mom_item_index, mom_item_set;
    Clamped<0, MAX_BALANCE> mom_item_trigger_balance{Gen2Layout::MOM_MONEY};

    // Creatures outside the party.

    NumberSet seen_species, caught_species;
    NumberList glyvane_dex; ///< letters of the letter species, in the order of the catches
    Clamped<0, Gen2Layout::GLYVANE_FORMS> first_glyvane_seen;
    Byte day_care_man, day_care_lady; ///< DayCareFlag
    std::array<std::optional<Gen2SaveMon>, 2> day_care_mons;
    Byte steps_to_egg;
    std::optional<Gen2SaveMon> day_care_egg;

    // Bug-catching contest.

    Clamped<0, 255> park_balls;
    std::optional<ContestStart> bug_contest_started;
    ContestMon contest_mon;
    Clamped<0, 255> contest_second_party_species;

    // Roamers and swarms.

    std::vector<Roamer> roaming_mons;
    MapId roam_cur_map, roam_last_map; ///< where the player was when the roamers last moved
    std::array<MapId, 2> swarm_maps;   ///< by SwarmKind
    int fishing_swarm_species = 0;

    // First generation.

    NumberSet toggled_objects; ///< shown or hidden other than at the start
    Counts gen1_map_scripts;   ///< progress of each map's script
    Gen1Starters gen1_starters;
    Natural safari_balls, safari_steps;
    Cell card_key_door; ///< (0, 0): none is unlocked
    Gen1Bytes gen1_bytes;

    Gen2BattleTower battle_tower;

    /// The position of the radio's knob nearest below: even, from 0 to 80.
    static int radio_knob_near(int position);
    static bool is_dex_mode(int mode);

    /// Those that swarm where people fish, in the order of their waters.
    static constexpr std::array FISHING_SWARM_SPECIES{211, 223};
    static bool is_fishing_swarm(int species) {
        return species == 0 || is_one_of(species, FISHING_SWARM_SPECIES);
    }

    /// Takes over what has changed from one moment to another.
    void take_changes(const WorldValues& from, const WorldValues& to);

    /// The stored form. Reading mends or drops what does not fit, and never fails.
    Record to_record() const;
    static WorldValues from_record(const Value& stored);
    bool operator==(const WorldValues&) const = default;
};

} // namespace tavrel
