#pragma once

#include <boost/container/static_vector.hpp>
#include <functional>
#include <optional>
#include <string>

#include "game/growth/stats.h"
#include "game/growth/status.h"

namespace tavrel {

class GameData;
class Gen2Rules;
class Random;
struct GrowthHabits;

struct MoveSlot {
    int move = 0, pp = 0, pp_ups = 0;
    bool operator==(const MoveSlot&) const = default;
};
using MoveSlots = boost::container::static_vector<MoveSlot, Gen2SaveMon::MAX_MOVES>;

/// The stats that a first-generation battle works on. Both special stats are one, and what stages,
/// burns and badges do to them stays until they are reckoned anew.
struct Gen1Stats {
    int attack = 0, defense = 0, speed = 0, special = 0;

    int& operator[](Stat stat);
    bool operator==(const Gen1Stats&) const = default;
};

/// What a creature is while nobody transforms it, or what it has borrowed from its target.
struct BattleForm {
    int species = 0;
    int dvs = Gen2Stats::PERFECT_DVS;
    MoveSlots moves;
    StatValues stats;                               ///< without stages, badges and penalties
    StageValues stages;                             ///< -6 to 6
    std::optional<std::array<int, 2>> battle_types; ///< set in battle; none: those of the species
    std::optional<Gen1Stats> gen1_stats; ///< first generation, once the battle needs them

    int mimicked_slot = -1;  ///< holds a mimicked move; -1: none does
    MoveSlot mimic_original; ///< what that slot held before

    /// What the slot holds for good, whatever is being mimicked.
    MoveSlot lasting_slot(int slot, const GrowthHabits& habits) const;
};

/// What goes when a creature leaves the field, unless it passes a baton.
struct PassedState {
    std::uint32_t substatus = 0; ///< Gen2Substatus
    int confusion_turns = 0;
    int charged_move = 0;
    int rollout_count = 0, rollout_move = 0;
    int rampage_turns = 0, rampage_move = 0;
    int toxic_counter = 0;
    int disabled_slot = -1, disable_turns = 0;
    int encored_slot = -1, encore_turns = 0;
    int trapped_turns = 0, trapping_move = 0;
    int perish_count = 0;
    int substitute_hp = 0;
    int turns_taken = 0; ///< with a move of its own; counts modulo 256
    int last_move_used = 0;
    int fury_cutter_count = 0;
    int protect_count = 0;
    bool minimized = false;
};

/// The same, but no baton hands it on.
struct FieldState {
    int last_counter_move = 0; ///< last_move_used as Counter sees it; cleared at every entrance
    int bide_turns = 0, bide_damage = 0, bide_move = 0;
    int rage_count = 0, rage_move = 0;
};

struct Baton {
    StageValues stages;
    PassedState state;
};

enum class Gender { MALE, FEMALE, NONE };

/// How a battle fixes the effective stats of a second-generation battler for a while.
enum class HeldStats {
    ENTRANCE, ///< stages do not count
    LEVEL_UP,
    STAGED, ///< nothing but stages counts
};

/// One creature as battles, pages and the rules of growth see it, in the first two generations.
///
/// create() makes one; the save's side then fills in what its record knows, and reads back the
/// lasting_... view, which no mimic or transformation reaches. The battle and its effects read and
/// write the fields themselves.
struct BattleMon : BattleForm, PassedState, FieldState {
    static constexpr int MAX_MOVES = Gen2SaveMon::MAX_MOVES;
    static constexpr int BASE_HAPPINESS = 70;
    static constexpr int CAUGHT_LOCATION_MASK = 127;

    /// In full health, with all PP and the experience of its level. Nothing for a species that the
    /// cartridge does not have. `data` outlives the battler.
    static std::optional<BattleMon> create(const GameData& data, const Gen2Rules& rules,
                                           int species, int level, std::span<const int> moves = {},
                                           int dvs = Gen2Stats::PERFECT_DVS,
                                           const StatExp& stat_exp = {}, int item = 0);
    static int random_dvs(Random& random);

    const GameData* data = nullptr;
    int level = 1;
    int ot_id = -1;               ///< who first owned it; -1: not known
    bool starter_zumbrel = false; ///< the companion that walks along and has a voice
    int catch_rate = 0;           ///< first generation
    StatExp stat_exp;
    int exp = 0;
    std::string nickname; ///< empty: the name of its species
    int hp = 0;
    int status = 0; ///< Gen2Status
    int item = 0;
    int happiness = BASE_HAPPINESS;
    int caught_location = 0;
    int vellrus = 0; ///< doubles what battles train

    const GrowthHabits& habits() const;

    bool has(std::uint32_t flags) const { return Gen2Substatus::has(substatus, flags); }
    void set(std::uint32_t flags) { substatus |= flags; }
    void clear(std::uint32_t flags) { substatus &= ~flags; }
    void cure_confusion();

    /// In the air or under ground.
    bool is_hidden() const { return has(Gen2Substatus::FLYING | Gen2Substatus::UNDERGROUND); }

    // Health.

    int max_hp() const { return std::max(stats[Stat::HP], 1); }
    bool is_fainted() const { return hp <= 0; }
    int take_damage(int amount); ///< what was taken
    int heal(int amount);        ///< what was added
    void restore_health();

    // Growth.

    void recalculate(); ///< from species, DVs and training
    void level_up();    ///< keeps the HP that are missing
    void gain_exp(int amount);
    void gain_stat_exp(const StatExp& gains);
    int level_for_exp() const;
    int growth_rate() const;
    int base_exp() const;
    StatExp base_stat_exp_shape() const; ///< what defeating it trains

    // Who it is. A transformed creature keeps its name and gender.

    Gender gender() const;
    static Gender gender_for(const GameData& data, int species, int dvs);
    static std::string_view gender_glyph(Gender gender);
    static std::string_view gender_name(Gender gender); ///< for files and mods
    std::array<int, 2> types() const;
    bool has_type(int type) const;
    void set_battle_type(int type) { battle_types = {type, type}; }
    std::string name_text() const; ///< of the species that it looks like
    std::string display_name() const;

    // Stats in battle: raw stat, stage, badge, then burn or paralysis.

    int stat(Stat stat);
    bool stage_has_room(Stat stat, int by) const;
    bool can_change_stage(Stat stat, int by);

    /// False when it changed nothing, or the stat itself could not go further.
    bool change_stage(Stat stat, int by);
    void reset_stages();

    void hold_stats(HeldStats order); ///< where changed ones are not kept
    void release_stats() { held_stats.reset(); }
    void penalize_held(int new_status);

    /// The badges of its trainer, a bit each, as the generation's cartridges order them.
    void set_badge_boosts(int badges);
    void clear_badge_boosts();

    std::optional<StatValues> held_stats;    ///< HP does not count
    std::uint32_t badge_type_boost_mask = 0; ///< a bit for each type whose moves a badge helps

    // The first generation's stats, which repeated calls change again.

    void gen1_load_stats(int badges);
    void gen1_reset_stats();
    void gen1_recalculate_stats();
    void gen1_recalculate_stat(Stat stat);
    void gen1_renew_stats(); ///< all of it, once; nothing where no battle has loaded them
    void gen1_apply_penalties();
    void gen1_apply_badge_boosts();

    // Moves. A slot beyond the known moves answers 0 and refuses.

    bool has_slot(int slot) const { return slot >= 0 && slot < static_cast<int>(moves.size()); }
    int move_at(int slot) const { return has_slot(slot) ? moves[slot].move : 0; }
    int max_pp(int slot) const;
    int pp_left(int slot) const { return has_slot(slot) ? moves[slot].pp : 0; }
    void spend_pp(int slot);
    void restore_pp();
    bool can_use(int slot) const;
    bool is_out_of_pp() const; ///< nothing is left but to struggle
    bool learn_move(int move); ///< false with four moves
    bool replace_move(int slot, int move);
    void swap_moves(int first, int second);

    /// Puts a move into the slot until the creature leaves the field.
    bool mimic_move(int slot, int move);
    void restore_mimic();

    // Transformations.

    bool is_transformed() const { return own_form.has_value(); }
    bool transform_into(BattleMon& target);
    void restore_transform();

    /// Does some work on what the creature really is, as growing a level or learning a move.
    void with_own_record(const std::function<void()>& work);

    std::optional<BattleForm> own_form; ///< while it is transformed

    // What the creature keeps after the battle.

    const BattleForm& lasting_form() const { return own_form ? *own_form : *this; }
    int persistent_species() const { return lasting_form().species; }
    int persistent_dvs() const { return lasting_form().dvs; }
    const StatValues& persistent_stats() const { return lasting_form().stats; }
    MoveSlot persistent_slot(int slot) const { return lasting_form().lasting_slot(slot, habits()); }
    int persistent_move(int slot) const { return persistent_slot(slot).move; }
    int persistent_pp(int slot) const { return persistent_slot(slot).pp; }
    boost::container::static_vector<int, MAX_MOVES> persistent_moves() const;
    void set_persistent_pp(int slot, int pp);

    /// Gives the battler on the field the moves that it keeps.
    void adopt_persistent_moves();

    // Leaving the field.

    /// Undoes all that lasts only on the field, except stages, badges and what the save keeps.
    void reset_volatile();
    Baton capture_passed_state() const { return {stages, *this}; }
    void apply_passed_state(const Baton& baton);

private:
    bool is_at_limit(Stat stat, int by);
    int staged_stat(Stat stat) const { return Gen2Stats::apply_stage(stats[stat], stages[stat]); }
    int with_badge_boost(Stat stat, int value) const;
    int with_penalty(Stat stat, int value) const;

    unsigned badge_stat_boosts_ = 0; ///< a bit for each Stat
    int gen1_badges_ = 0;
};

} // namespace tavrel
