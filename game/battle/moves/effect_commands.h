#pragma once

#include "game/battle/moves/gen2_turn.h"

namespace tavrel::EffectCommands {

// What each step of a move does, a file for each family. effect_command_table.cpp binds the names
// to these functions: a step's header line belongs here, its row there.

// Showing the move: move_pictures.cpp. The battle only says what to play, and in which order.

/// What an animation ends with.
namespace AfterAnim {
inline constexpr int NONE = 0;
inline constexpr int ENEMY_DAMAGE = 1;
inline constexpr int ENEMY_STAT_DOWN = 2;
inline constexpr int PLAYER_DAMAGE = 4;
inline constexpr int WOBBLE = 5;
} // namespace AfterAnim

struct FxAnim {
    int index = 0; ///< a move number, or one of the special animations
    int after = AfterAnim::NONE;
    bool restore_user_pic = false;
    bool on_opponent = false; ///< drawn over the target
};
void play_fx_anim(Gen2Turn& turn, FxAnim anim);

/// The move itself, with the user's substitute out of the way meanwhile. Nearly all that is no hit
/// shows itself so.
void animate_current_move(Gen2Turn& turn);

void move_anim(Gen2Turn& turn);
void move_anim_no_sub(Gen2Turn& turn);
void lower_sub(Gen2Turn& turn);
void raise_sub(Gen2Turn& turn);
void lower_sub_no_anim(Gen2Turn& turn);
void stat_up_anim(Gen2Turn& turn);
void stat_down_anim(Gen2Turn& turn);

// Starting it: move_start.cpp.

void check_status(Gen2Turn& turn); ///< asks whether the battler can move at all
void used_move_text(Gen2Turn& turn);
void do_turn(Gen2Turn& turn);

/// Ends what a battler was about over several turns.
void cancel_long_move(Gen2Turn& turn, Side side);
void appear_user(Gen2Turn& turn, Side side); ///< back from the air or the ground

// Doing something else: obedience.cpp.

/// A battler of another trainer may not do as it is told: it then ends the turn.
void check_obedience(Gen2Turn& turn);
void hurt_itself(Gen2Turn& turn); ///< in its confusion

/// Takes HP from the user: tells the line, plays the strike, then moves the bar.
void hurt_user(Gen2Turn& turn, BattleEventType line, int amount, void (*strike)(Gen2Turn&));

// Reckoning damage: damage_commands.cpp.

void critical(Gen2Turn& turn);
void damage_stats(Gen2Turn& turn);
void damage_calc(Gen2Turn& turn);
void stab(Gen2Turn& turn);
void damage_variation(Gen2Turn& turn);
void double_damage(Gen2Turn& turn);
void happiness_power(Gen2Turn& turn, int inverted);
void get_magnitude(Gen2Turn& turn);
void hidden_power(Gen2Turn& turn);
void present(Gen2Turn& turn);
void fury_cutter(Gen2Turn& turn);
void triple_kick(Gen2Turn& turn);
void kick_counter(Gen2Turn& turn);
void false_swipe(Gen2Turn& turn);
void rage_damage(Gen2Turn& turn);
void reset_type_matchup(Gen2Turn& turn);

// Hitting: hit_checks.cpp.

void check_immune(Gen2Turn& turn);
void check_hit(Gen2Turn& turn);
void failure_text(Gen2Turn& turn);

/// Marks the move as missed and says so, unless a later step does. MISSED picks the line that fits.
void miss(Gen2Turn& turn, BattleEventType line = BattleEventType::MISSED);
BattleEventType failure_line(const Gen2Turn& turn);
void end_failed_move(Gen2Turn& turn); ///< with what failing does to the user

// Dealing damage: damage_dealing.cpp.

void apply_damage(Gen2Turn& turn);
void hit_substitute(Gen2Turn& turn); ///< with the turn's damage
void counter(Gen2Turn& turn, int mirror_coat);
void self_destruct(Gen2Turn& turn);
void recoil(Gen2Turn& turn);
void check_faint(Gen2Turn& turn);

// Status, confusion, flinching: status_targets.cpp.

void effect_chance(Gen2Turn& turn);
void status_target(Gen2Turn& turn, int status);
void tri_status_chance(Gen2Turn& turn);
void toxic_target(Gen2Turn& turn);
void confuse_target(Gen2Turn& turn);
void flinch_target(Gen2Turn& turn);
void regalith(Gen2Turn& turn);
void check_safeguard(Gen2Turn& turn);

bool has_safeguard(const Gen2Turn& turn, Side side);

/// What the enemy does to status and stats fails once in four times. Draws where that can be.
bool computer_misses(Gen2Turn& turn);

// Stages: stat_stages.cpp.

void change_stat(Gen2Turn& turn, const StageStep& step);
void stat_message(Gen2Turn& turn);
void stat_fail_text(Gen2Turn& turn);
void all_stats_up(Gen2Turn& turn);
void psych_up(Gen2Turn& turn);
void belly_drum(Gen2Turn& turn);
void haze(Gen2Turn& turn);
void gen1_haze(Gen2Turn& turn);
void curse(Gen2Turn& turn);
void build_opponent_rage(Gen2Turn& turn);

/// Whether a move must not lower stats at all, where that is decided first: once for each move.
bool drop_is_blocked(Gen2Turn& turn);

// Calling and copying: called_moves.cpp.

void mirror_move(Gen2Turn& turn);
void mimic(Gen2Turn& turn);
void metronome(Gen2Turn& turn);
void sleep_talk(Gen2Turn& turn);
void sketch(Gen2Turn& turn);
void conversion(Gen2Turn& turn);
void conversion_2(Gen2Turn& turn);
void gen1_conversion(Gen2Turn& turn);
void transform(Gen2Turn& turn);

/// Ends a first-generation Mimic, once the move to copy has been chosen.
void gen1_mimic_learn(Gen2Turn& turn, int slot, int move);

// Moves that go on: long_moves.cpp.

void charge_move(Gen2Turn& turn);
void charge(Gen2Turn& turn);
void skip_sun_charge(Gen2Turn& turn);
void recharge(Gen2Turn& turn);
void end_loop(Gen2Turn& turn);
void rollout_check(Gen2Turn& turn);
void rollout_power(Gen2Turn& turn);
void curl(Gen2Turn& turn);
void check_rampage(Gen2Turn& turn);
void rampage(Gen2Turn& turn);
void trap_target(Gen2Turn& turn);
void gen1_trap_target(Gen2Turn& turn);
void beat_up(Gen2Turn& turn);
void beat_up_fail_text(Gen2Turn& turn);

// The field, and protection: side_conditions.cpp.

void screen(Gen2Turn& turn);
void safeguard(Gen2Turn& turn);
void mist(Gen2Turn& turn);
void focus_energy(Gen2Turn& turn);
void start_weather(Gen2Turn& turn, int weather);
void spikes(Gen2Turn& turn);
void clear_hazards(Gen2Turn& turn);
void protect(Gen2Turn& turn);
void endure(Gen2Turn& turn);
void destiny_bond(Gen2Turn& turn);
void substitute(Gen2Turn& turn);
void perish_song(Gen2Turn& turn);

// Marks and locks: marks.cpp.

void leech_seed(Gen2Turn& turn);
void nightmare(Gen2Turn& turn);
void foresight(Gen2Turn& turn);
void lock_on(Gen2Turn& turn);
void attract(Gen2Turn& turn);
void arena_trap(Gen2Turn& turn);
void disable(Gen2Turn& turn);
void encore(Gen2Turn& turn);
void spite(Gen2Turn& turn);

// Leaving: leaving.cpp.

void force_switch(Gen2Turn& turn);
void gen1_force_switch(Gen2Turn& turn);
void baton_pass(Gen2Turn& turn);
void teleport(Gen2Turn& turn);
void pursuit(Gen2Turn& turn);

// Healing, and damage without a formula: healing.cpp.

void heal(Gen2Turn& turn);
void timed_heal(Gen2Turn& turn);
void drain_target(Gen2Turn& turn);
void pain_split(Gen2Turn& turn);
void fixed_damage(Gen2Turn& turn);
void ohko(Gen2Turn& turn);
void thunder_accuracy(Gen2Turn& turn);
void thief(Gen2Turn& turn);

// Rules of their own: single_effects.cpp.

void store_energy(Gen2Turn& turn);
void unleash_energy(Gen2Turn& turn);
void rage(Gen2Turn& turn);
void check_future_sight(Gen2Turn& turn);
void future_sight(Gen2Turn& turn);
void pay_day(Gen2Turn& turn);
void heal_bell(Gen2Turn& turn);
void snore(Gen2Turn& turn);
void defrost(Gen2Turn& turn);
void splash(Gen2Turn& turn);
void switch_turn(Gen2Turn& turn);

} // namespace tavrel::EffectCommands
