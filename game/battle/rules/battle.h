#pragma once

#include <bitset>
#include <memory>
#include <vector>

#include "game/battle/rules/battle_action.h"
#include "game/battle/rules/battle_event.h"
#include "game/battle/rules/battle_hooks.h"
#include "game/battle/rules/battle_type.h"
#include "game/battle/rules/participants.h"
#include "game/growth/party.h"
#include "game/options/rules.h"

namespace tavrel {

class GameData;
class Random;
struct BattleHabits;
struct GrowthHabits;
struct MoveHabits;

/// What a battle is made from. The parties are the battle's own from then on; read them back from
/// it when it has ended.
struct BattleStart {
    Party player, enemy;
    Gen2Rules rules;
    bool is_trainer_battle = false;
    int player_badges = 0;        ///< a bit each: the second region's eight, then the first's
    BattleHooks* hooks = nullptr; ///< none: no mods
};

/// The damage that a side took in this turn.
struct DamageTaken {
    int damage = 0; ///< of all hits together; 0: none
    Side source = Side::NONE;
    int move = 0, effect = 0; ///< of the last hit
};

struct FutureSight {
    int count = 0; ///< ends of turns until it strikes, and one more; 0: nothing is foreseen
    int damage = 0, move = 0;
};

/// One side of the field with all that belongs to it rather than to a battler.
struct BattleSide {
    explicit BattleSide(Party members) : party(std::move(members)) {}

    Party party;
    int screens = Gen2Screens::NONE;
    int light_screen_turns = 0, reflect_turns = 0, safeguard_turns = 0;

    int selected_move = 0; ///< for the turn; a switch or an item leaves the last one
    DamageTaken damage_taken;
    bool just_got_frozen = false; ///< does not thaw at the end of the same turn
    FutureSight future_sight;
};

/// A turn under way. When a question stops it, the answer goes on from here.
struct PendingTurn {
    std::array<Side, 2> acting{}; ///< who goes first
    PerSide<BattleAction> actions;
    PerSide<int> chosen; ///< moves, as decided when the turn began
    int index = 0;       ///< in `acting`
    bool acted = false;  ///< the current side has begun its action
};

struct MoveOffer {
    int index = 0, move = 0, level = 0; ///< who may learn what, and at which level
};

/// What happened to the player's party, for the world.
struct PartyLog {
    struct Faint {
        int index = 0, level = 0, foe_level = 0;
    };
    struct Learned {
        int index = 0, move = 0;
    };
    std::vector<int> grew; ///< party indexes; one for each award that raised a level
    std::vector<Faint> faints;
    std::vector<int> x_items;
    std::vector<Learned> learned;
};

/// A battle by the rules of either playable generation, without a picture.
///
/// create() it, set what the world knows, then let turn_flow.h play it: each call takes actions or
/// the answer to a question and gives back what happened, in order. This struct is the state that
/// all rules share; each topic is a file of functions over it. It changes nothing outside itself.
struct Battle {
    /// Nothing when a side has nobody who can fight. `data` and `random` outlive the battle.
    static std::unique_ptr<Battle> create(const GameData& data, Random& random, BattleStart setup);

    Battle(const Battle&) = delete;
    Battle& operator=(const Battle&) = delete;

    const GameData& data;
    Random& random; ///< every roll of the battle; order and number of draws are part of the rules
    const Gen2Rules rules;
    BattleHooks& hooks;
    const GrowthHabits& growth; ///< of the cartridge's generation, like the next two
    const BattleHabits& habits;
    const MoveHabits& move_habits;
    const bool quenloe; ///< all editions but the first two of the second generation

    // What kind of battle it is. The creator sets it.

    bool is_trainer_battle = false; ///< also in the tower and over the link
    bool in_battle_tower = false;
    bool is_link_battle = false;
    bool losses_last = false; ///< whoever of the player's party faints is gone for good
    bool gen1_corvallo_cup = false;
    bool gen1_ghost = false; ///< nobody knows yet what the enemy is
    int battle_type = BattleType::NORMAL;
    int player_id = -1; ///< -1: not known
    int time_of_day = 1;
    int landmark = -1;
    bool exp_all_in_bag = false;
    int first_slot_speed = -1; ///< of an egg in the party's first place

    // The player's settings. The screen sets them.

    bool battle_style_set = false; ///< no switch is offered
    bool battle_scene_on = true;   ///< animations play

    // The enemy trainer.

    /// Takes the trainer's items and prize from its class; fighting a gym leader pleases the party.
    void init_enemy_trainer(int trainer_class, bool rewarded = true);

    int enemy_trainer_class = 0; ///< 0: wild
    std::vector<int> enemy_items;
    int battle_reward = 0;  ///< all of the prize or, where a mother saves, a quarter
    int gen1_ai_count = -1; ///< uses that the trainer has left since somebody was sent out; -1: all

    // Who fights.

    BattleSide& side(Side which) { return sides_[which == Side::ENEMY ? 1 : 0]; }
    const BattleSide& side(Side which) const { return sides_[which == Side::ENEMY ? 1 : 0]; }
    Party& party(Side which) { return side(which).party; }
    const Party& party(Side which) const { return side(which).party; }
    BattleMon& mon(Side which) { return party(which).active_mon(); }
    const BattleMon& mon(Side which) const { return party(which).active_mon(); }
    BattleMon& player() { return mon(Side::PLAYER); }
    BattleMon& enemy() { return mon(Side::ENEMY); }

    int player_badges() const { return player_badges_; }
    int helpful_badges() const; ///< those that boost the player's battler and make it obey
    void set_player_badges(int badges);
    void apply_badge_boosts(); ///< to the player's battler

    // How it ends.

    bool is_over() const;
    bool has_fled() const { return fled; }
    bool was_forced_out() const { return forced_out_side != Side::NONE; }
    bool is_draw() const;
    Side winner() const; ///< NONE while it goes on, and after a draw

    /// 0 won, 1 lost, 2 fled; nothing where nobody counts them.
    std::optional<int> gen1_battle_result() const;

    /// Ends the battle because a side has left the field. The first to leave stays recorded.
    void force_out(Side which);

    bool fled = false; ///< the player
    Side forced_out_side = Side::NONE;
    int gen1_result = 0; ///< of the last faint

    // What lies over the whole field.

    Weather weather = Weather::NONE;
    int weather_turns = 0;

    // The turn.

    bool turn_begun = false; ///< its opening has run
    std::optional<PendingTurn> pending_turn;
    bool enemy_goes_first = false;
    Side pursuit_spent = Side::NONE; ///< struck its withdrawing foe and does not move again
    Side pursued = Side::NONE;       ///< is being called back, and struck on its way
    int gen1_enemy_moves = 0;        ///< since the enemy's battler came in
    int flee_attempts = 0;           ///< since the player last chose to fight

    /// True when the other side acted first.
    bool opponent_went_first(Side which) const {
        return which == Side::PLAYER ? enemy_goes_first : !enemy_goes_first;
    }
    bool is_switching(Side which) const {
        return pending_turn && pending_turn->actions[which].is_switch();
    }

    /// The binding move with which a first-generation battler holds its foe, or 0.
    int gen1_trapping_move(Side which) const;
    void let_go(Side which); ///< it no longer holds its foe with that

    // What one move leaves for the next.

    void reset_damage_taken();
    void record_damage_taken(Side target, Side source, int move, int effect, int amount);

    /// False when one is pending.
    bool schedule_future_sight(Side which, int damage, int move);
    int take_future_sight_damage(Side which);

    /// Keeps the last four different moves that the player's battler used.
    void record_used_move(Side which, int move);

    std::vector<int> player_used_moves;
    int last_damage_dealt = 0;
    bool stale_critical = false; ///< of the last roll; confusion reads it
    int battle_anim_param = 0;   ///< of the move in use: animations read it, and it counts kicks
    int pay_day_money = 0;
    bool amulet_coin = false;
    int enemy_hp_at_switch = 0; ///< when the player's battler came in

    // Questions that stop the battle; questions.h answers them.

    Side pending_baton_pass = Side::NONE;
    struct MimicQuestion {
        Side side = Side::NONE;
        int slot = 0;
    };
    std::optional<MimicQuestion> pending_mimic;
    int pending_switch_offer = -1; ///< whom the trainer is about to send
    bool use_next_answered = false;
    std::vector<MoveOffer> move_offers; ///< for the player's party, oldest first

    // What the player's party gets out of it.

    Participants participants;
    std::vector<int> evolvable; ///< who has grown a level
    PartyLog party_log;
    std::bitset<Party::MAX_SIZE> faint_charged; ///< whose faint has cost happiness

    // The safari zone.

    int safari_bait_factor = 0, safari_escape_factor = 0, safari_catch_rate = 0;

    // Telling what happens.

    AnnotationState annotation_state() const;

    /// Adds what some types carry about both battlers.
    BattleEvent stamped(BattleEvent event) const;

    BattleEvent hp_bar(Side which, bool snap = false) const;
    PerSide<bool> off_field() const;

private:
    Battle(const GameData& data, Random& random, BattleStart setup);

    std::array<BattleSide, 2> sides_;
    int player_badges_ = 0;
};

/// The letter that a battler of the letter species really has; 0 for all others.
int glyvane_form_of(const BattleMon& mon);

/// Classes of gym leaders in the first and in the second region.
bool is_durnholt_gym_leader(int trainer_class);
bool is_quessaly_gym_leader(int trainer_class);

} // namespace tavrel
