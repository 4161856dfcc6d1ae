#pragma once

#include "game/battle/moves/effect_command.h"
#include "game/battle/moves/move_effect.h"
#include "game/battle/moves/move_habits.h"
#include "game/battle/rules/battle.h"
#include "game/battle/rules/damage.h"
#include "game/data/creatures/move_data.h"
#include "game/gen2/layout/creatures/types.h"

namespace tavrel {

/// Where a move takes its user for a turn: Gen2Substatus::FLYING or UNDERGROUND, or 0 for most. A
/// mod's own goes up into the air.
std::uint32_t hideout_of(const Move& move);

/// One move being carried out: who uses which move on whom, what its steps reckon and hand to each
/// other, and how they steer the way through the sequence.
///
/// Steps are functions over it. A step that must stop the move ends it; every refusal is an event
/// or silence.
struct Gen2Turn {
    /// The move's data must exist for it to do anything.
    Gen2Turn(Battle& battle, Side side, int slot, int move_number, BattleEvents& events);

    Battle& battle;
    Side side; ///< who acts; "switchturn" swaps it with the target
    Side target;
    int slot; ///< -1: another move or an earlier turn called it, and it costs no PP
    int move_number;
    const Move* move;
    BattleEvents& events; ///< the caller's

    BattleMon& attacker() const { return battle.mon(side); }
    BattleMon& defender() const { return battle.mon(target); }
    const GameData& data() const { return battle.data; }
    Random& random() const { return battle.random; }
    const MoveHabits& habits() const { return battle.move_habits; }

    // The move as it stands, with what earlier steps have put in its place.

    int effect() const { return effect_override >= 0 ? effect_override : move->effect; }
    int gen1_effect() const { return bide_release ? 0 : move->gen1_effect; }
    int power() const { return power_override >= 0 ? power_override : move->power; }
    int type() const { return type_override >= 0 ? type_override : move->type; }
    AttackMove as_attack() const { return {move->number, effect(), power(), type()}; }
    int power_override = -1, type_override = -1, level_override = -1, effect_override = -1;
    int accuracy = -1; ///< in place of the move's

    // Damage and hit.

    int damage = 0;
    int attack_stat = 0, defense_stat = 0;
    int effectiveness = Gen2Layout::MATCHUP_EFFECTIVE; ///< tenths
    bool critical = false;
    bool immune = false;
    bool missed = false;
    bool one_hit_ko = false;
    bool ohko_level_failed = false;
    int dealt = 0; ///< HP that the last hit took

    void multiply_damage(int factor) { damage = std::min(damage * factor, Gen2Damage::MAX_DAMAGE); }

    /// What the damage formula must know about the target's side.
    DamageField field() const {
        return {battle.rules, battle.side(target).screens, battle.is_link_battle, battle.weather,
                defender().has(Gen2Substatus::IDENTIFIED)};
    }

    // How the move came about, and what it goes on with.

    bool locked = false; ///< the battler has no choice but to go on with it
    bool called = false; ///< by another move
    bool disobeyed = false;
    bool bide_release = false;
    bool rampage_continued = false;
    bool someone_is_rampaging = false;
    bool beat_up_hit = false;
    int loop_hits = 0; ///< to be told at the end

    // What it does besides.

    bool failed_chance = false;
    struct StageChange {
        enum class Failure : std::uint8_t { NONE, FAILED, FLOOR, MIST };
        std::optional<Stat> stat; ///< none: the curse's
        int by = 0;
        Side target = Side::PLAYER;
        bool moved = false;
        Failure failure = Failure::NONE;
    };
    StageChange stage;
    std::optional<bool> drop_gate_blocked; ///< first generation: asked once, then remembered

    // Steering.

    /// No further step runs.
    void end() { ended = true; }
    bool ended = false;

    /// Passes over all steps up to and including this one.
    void skip_through(EffectCommand command) { skip_to = command; }
    std::optional<EffectCommand> skip_to;

    bool loop_back = false;     ///< to the start of the next hit
    int called_move_number = 0; ///< runs in place of the rest

    // Telling.

    /// Adds an event, of the acting side unless it names another.
    BattleEvent& emit(BattleEvent event);
    BattleEvent& emit(BattleEventType type) { return emit(BattleEvent{.type = type}); }
    void hp_bar(Side which, bool snap = false) { events.push_back(battle.hp_bar(which, snap)); }
    void delay(int frames) { emit({.type = BattleEventType::DELAY, .frames = frames}); }

    /// "move_failed", or another line, and the end.
    void fail(BattleEventType line = BattleEventType::MOVE_FAILED) {
        emit(line);
        end();
    }
};

} // namespace tavrel
