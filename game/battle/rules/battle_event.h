#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/battle/rules/field_conditions.h"
#include "game/battle/rules/side.h"
#include "game/core/record.h"
#include "game/gen2/layout/creatures/types.h"
#include "game/growth/battle_mon.h"

namespace tavrel {

/// All that a battle tells, in the order of battle_event.cpp, which lists what each event carries.
enum class BattleEventType : std::uint8_t {
    // A battler uses its move, or cannot.
    USED_MOVE,
    THRASHING_ABOUT,
    ATTACK_CONTINUES,
    CHARGING_UP,
    NO_PP_LEFT,
    CANNOT_MOVE,
    IGNORED_ORDERS,
    WOKE_UP,
    THAWED,
    CONFUSED,
    SNAPPED_OUT,
    HURT_ITSELF,
    IN_LOVE_WITH,
    DISABLE_ENDED,

    // It hits.
    MISSED,
    NO_EFFECT,
    IT_FAILED,
    UNAFFECTED,
    EVADED,
    PROTECTING_ITSELF,
    HIT,
    OHKO,
    CRITICAL_HIT,
    EFFECTIVENESS,
    HIT_TIMES,
    DRAINED,
    RECOIL,
    CRASHED,
    ENDURED_HIT,
    ENDURED,
    SUBSTITUTE_TOOK_DAMAGE,
    SUBSTITUTE_FADED,
    TOOK_DOWN_WITH_IT,
    MAGNITUDE,
    PRESENT_REFUSED,
    BEAT_UP_ATTACK,
    COINS_SCATTERED,
    RAGE_BUILDING,

    // It fails.
    MOVE_FAILED,
    MIRROR_MOVE_FAILED,
    NOTHING_HAPPENED,
    STATUS_DIDNT_AFFECT,
    STATUS_ALREADY,
    SAFEGUARD_PROTECTED,
    MIST_PROTECTED,
    SUBSTITUTE_ALREADY,
    SUBSTITUTE_TOO_WEAK,
    HP_ALREADY_FULL,
    STAT_CHANGE_FAILED,

    // What moves leave behind.
    STATUS_INFLICTED,
    CONFUSE_INFLICTED,
    ATTRACT_INFLICTED,
    DISABLE_INFLICTED,
    ENCORE_INFLICTED,
    TRAPPED,
    CANT_ESCAPE_SET,
    WAS_SEEDED,
    NIGHTMARE_STARTED,
    CURSE_SET,
    SPIKES_SET,
    SHED_LEECH_SEED,
    BLEW_SPIKES,
    RELEASED_BY,
    MIST_SET,
    FOCUS_ENERGY_SET,
    PROTECTED_ITSELF,
    BRACED_ITSELF,
    DESTINY_BOND_SET,
    PERISH_SONG_STARTED,
    IDENTIFIED_SET,
    TOOK_AIM,
    SUBSTITUTE_MADE,
    STAT_CHANGED,
    STAGES_CLEARED,
    STAGES_COPIED,
    ATTACK_MAXIMIZED,
    TRANSFORMED,
    MIMIC_LEARNED,
    SKETCHED_MOVE,
    TYPE_CHANGED,
    TYPE_COPIED,
    PP_REDUCED,
    SHARED_PAIN,
    STOLE_ITEM,
    BIDE_STORING,
    BIDE_UNLEASHED,
    FUTURE_SIGHT_SET,
    BELL_CHIMED,
    HP_RESTORED,
    WENT_TO_SLEEP,
    RESTED,
    WEATHER_STARTED,
    SCREEN_SET,
    FLED_IN_FEAR,
    BLOWN_AWAY,
    FLED_FROM_BATTLE,

    // Items that battlers hold and trainers use.
    RECOVERED_WITH_ITEM,
    RECOVERED_USING_ITEM,
    RESTORED_PP,
    ITEM_HEALED_CONFUSION,
    ITEM_ACTIVATED,
    TRAINER_USED_ITEM,

    // What goes on by itself.
    HURT_BY_STATUS,
    LEECH_SEED_SAPPED,
    HURT_BY_NIGHTMARE,
    HURT_BY_CURSE,
    HURT_BY_SANDSTORM,
    HURT_BY_SPIKES,
    HURT_BY_TRAP,
    RELEASED_FROM_TRAP,
    PERISH_COUNT,
    WEATHER_CONTINUES,
    WEATHER_ENDED,
    SCREEN_FADED,
    ENCORE_ENDED,
    FUTURE_SIGHT_HIT,

    // Who comes and goes.
    SENT_OUT,
    WITHDREW,
    HUD_DRAWN, ///< the side's status box appears
    CRY,
    DRAGGED_OUT, ///< by `side`
    SWITCH_BLOCKED,
    SWITCH_OFFERED,
    WILD_FLED,
    FAINTED,

    // Running, and the end.
    FLED,
    RUN_FAILED,
    RUN_BLOCKED,
    OVER,
    VICTORY_MUSIC,

    // What the player's party learns from it.
    EXP_GAINED,
    STAT_EXP_GAINED,
    GREW_LEVEL,
    MOVE_LEARNED,
    MOVE_OFFERED,
    MOVE_FORGOTTEN,
    MOVE_DECLINED,

    // To be shown; no text of their own.
    HP_BAR,
    DELAY,
    SCREEN_SHAKE,
    ANIMATION,
    APPEAR_USER,
    DISAPPEAR_USER,
    SUBSTITUTE_PIC,
    MINIMIZED,

    // Told by the screen and the world once a battle is done; what they know stands in `outcome`.
    CAUGHT,
    ENDED,

    COUNT
};

/// Why a battler cannot move, or the player cannot run.
enum class BattleReason : std::uint8_t {
    NONE,
    SLEEP,
    FREEZE,
    RECHARGE,
    FLINCH,
    PARALYSIS,
    ATTRACT,
    DISABLED,
    HELD_IN_PLACE,
    SCARED,
    GET_OUT,
    IGNORED_SLEEPING,
    BEGAN_TO_NAP,
    WONT_OBEY,
    LOAFING,
    TURNED_AWAY,
    IGNORED_ORDERS,
    BATTLE_TYPE,
    TRAINER,
    CANT_RUN,
    TRAPPED,
};

/// How the player got away.
enum class RunMeans : std::uint8_t { NONE, GHOST, BATTLE_TYPE, FORFEIT, ITEM, SPEED, ODDS, ROLL };

/// What the player says when sending a battler out, and when calling it back.
enum class SendOutLine : std::uint8_t { GO, DO_IT, GO_FOR_IT, FOES_WEAK };
enum class WithdrawLine : std::uint8_t { ENOUGH, COME_BACK, OK, GOOD };

/// What mods that explain a battle want to know about it.
struct AnnotationState {
    StageValues player_stages, enemy_stages;
    std::array<int, 2> enemy_types{};
    bool enemy_identified = false;
    Weather weather = Weather::NONE;
    int weather_turns = 0;

    Record to_record() const;
};

/// What an item did; only what happened is set.
struct ItemEffect {
    std::optional<int> healed;         ///< HP
    std::optional<int> status_cleared; ///< the bits that are gone
    std::optional<int> pp_restored;    ///< moves
    std::optional<std::uint32_t> substatus;
    std::optional<Stat> stat;   ///< which one was to rise...
    std::optional<bool> raised; ///< ...and whether it did
    std::optional<bool> cured, unconfused, revived, bitter;

    Record to_record() const;
};

/// One thing that happened in a battle. Screens show them in order.
///
/// Only the fields that belong to the type mean something. Emitters name them in this order:
/// `turn.emit({.type = BattleEventType::DRAINED, .amount = healed, .from = turn.target})`.
struct BattleEvent {
    BattleEventType type = BattleEventType::DELAY;
    Side side = Side::NONE; ///< whose event it is
    Side target = Side::NONE;
    bool missed = false; ///< it is the line of a missed move

    // Most events.
    int index = -1; ///< in the party; of ANIMATION what to play
    int species = 0;
    std::string name; ///< of the battler, or of the status
    int move = 0, slot = -1;
    int item = 0;
    int amount = 0; ///< HP that were really taken or healed, experience, PP
    int level = 0;
    int status = -1;
    std::optional<Stat> stat; ///< none: the curse's, "ability"
    int by = 0;               ///< stages

    // Using a move.
    BattleReason reason = BattleReason::NONE;
    bool instead = false;    ///< the battler picked it against its orders
    bool continuous = false; ///< it goes on over turns
    int count = 0;

    // Hits.
    bool critical = false, ohko = false;
    int effectiveness = Gen2Layout::MATCHUP_EFFECTIVE; ///< tenths
    int times = 0, turns = 0;
    Side from = Side::NONE;
    bool dream = false;
    int magnitude = 0;
    int substitute_hp = 0;
    int type_number = 0;
    Side to = Side::NONE;
    int to_amount = 0;
    int screen = 0; ///< Gen2Screens
    Weather weather = Weather::NONE;

    // Entrances.
    int hp = 0, max_hp = 0;
    int glyvane_form = 0;
    bool shiny = false;
    Gender gender = Gender::NONE;
    bool quiet = false; ///< no line is said
    int line = 0;       ///< SendOutLine or WithdrawLine
    int zumbrel_clip = -1;
    bool pursuit = false; ///< fainted while it was being withdrawn

    // Running and the end.
    RunMeans how = RunMeans::NONE;
    int battle_type = -1;
    int attempts = -1, odds = -1, range = -1, roll = -1;
    Side winner = Side::NONE;
    bool fled = false;
    bool silent = false;

    // Growing.
    int exp = 0; ///< the new total
    bool exp_share = false, bystander = false, boosted = false;
    StatExp gains;
    int old_level = 0, new_level = 0;
    StatValues old_stats, new_stats;
    int forgot = 0, learned = 0;

    // Pictures and sounds.
    bool snap = false; ///< the bar does not glide
    int sfx = 0;
    int frames = 0;
    int amplitude = 0;
    int param = 0;
    int after_anim = 0;
    bool enemy_turn = false;
    bool restore_user_pic = false;
    PerSide<bool> off_field; ///< who is in the air or under ground
    bool called = false;
    bool raised = false; ///< the substitute stands in front

    ItemEffect effect;
    SharedRecord outcome;

    // Added to some types when they are told.
    std::optional<AnnotationState> annotation_state;
    std::optional<PerSide<int>> statuses;

    /// As mods see it: "type", "side" and what belongs to the type.
    Record to_record() const;

    /// Takes over what a mod has changed in such a record; what it leaves out stays. Whether there
    /// is such a member, move or sound is for the caller to see.
    void take_changes(const Record& record);
};

using BattleEvents = std::vector<BattleEvent>;

/// "used_move", as mods know it.
std::string_view battle_event_name(BattleEventType type);

} // namespace tavrel
