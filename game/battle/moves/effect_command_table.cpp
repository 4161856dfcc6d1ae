/*
 * Binds the number of a step to the function that does it, and runs steps by number. HANDLERS is
 * written by name and turned at compile time into BY_COMMAND, an array indexed by step number, so
 * that running a step needs no search. Steps that change one stat have no rows: stage_step works
 * out stat and amount from their place at the end of ENGINE_COMMANDS, and run_engine_command
 * passes the result to change_stat. The order of that last block of names therefore carries
 * meaning.
 */
#include <array>

#include "game/battle/moves/effect_commands.h"

namespace tavrel {

namespace {

using namespace EffectCommands;

/// A function over the turn, or one that several steps share with a number that tells them apart.
struct Handler {
    // Neither constructor is explicit, so a row can name a bare function, or a function and its
    // number in braces.
    constexpr Handler(void (*plain)(Gen2Turn&)) : plain(plain) {}
    constexpr Handler(void (*bound)(Gen2Turn&, int), int argument)
        : bound(bound), argument(argument) {}

    // Exactly one of the two pointers is set, by whichever constructor ran. run_engine_command
    // tests this one and otherwise calls the other without a further check.
    void (*plain)(Gen2Turn&) = nullptr;
    void (*bound)(Gen2Turn&, int) = nullptr;
    // Passed to bound alone: a status, a weather, or false and true as 0 and 1.
    int argument = 0;
};

// Rows may stand in any order, since the command and not the position decides where a handler
// goes.
struct CommandRow {
    EffectCommand command;
    Handler handler;
};

void end_move(Gen2Turn& turn) {
    turn.end();
}

void start_loop(Gen2Turn& turn) {
    // The count lies on the battler and not on the turn, so a value from an earlier move would
    // otherwise carry over into this loop.
    turn.attacker().rollout_count = 0;
}

// BY_COMMAND points into this table, so it has to stay at namespace scope. A misspelt name does
// not compile, but a step without a row merely gets a null handler, and of two rows for one step
// the later wins silently.
constexpr CommandRow HANDLERS[] = {
    {"endmove"_command, end_move},
    {"endturn"_command, end_move}, // closes what a later part is reached by skipping
    {"startloop"_command, start_loop},

    {"moveanim"_command, move_anim},
    {"moveanimnosub"_command, move_anim_no_sub},
    {"lowersub"_command, lower_sub},
    {"raisesub"_command, raise_sub},
    {"lowersubnoanim"_command, lower_sub_no_anim},
    {"statupanim"_command, stat_up_anim},
    {"statdownanim"_command, stat_down_anim},

    {"checkstatus"_command, check_status},
    {"usedmovetext"_command, used_move_text},
    {"doturn"_command, do_turn},

    {"critical"_command, critical},
    {"damagestats"_command, damage_stats},
    {"damagecalc"_command, damage_calc},
    {"stab"_command, stab},
    {"damagevariation"_command, damage_variation},
    {"doubledamage"_command, double_damage},
    {"happinesspower"_command, {happiness_power, false}},
    {"frustrationpower"_command, {happiness_power, true}},
    {"getmagnitude"_command, get_magnitude},
    {"hiddenpower"_command, hidden_power},
    {"present"_command, present},
    {"furycutter"_command, fury_cutter},
    {"triplekick"_command, triple_kick},
    {"kickcounter"_command, kick_counter},
    {"falseswipe"_command, false_swipe},
    {"resettypematchup"_command, reset_type_matchup},
    {"ragedamage"_command, rage_damage},

    {"checkimmune"_command, check_immune},
    {"checkhit"_command, check_hit},
    {"failuretext"_command, failure_text},
    {"applydamage"_command, apply_damage},
    {"counter"_command, {counter, false}},
    {"mirrorcoat"_command, {counter, true}},
    {"selfdestruct"_command, self_destruct},
    {"recoil"_command, recoil},
    {"checkfaint"_command, check_faint},

    {"effectchance"_command, effect_chance},
    {"sleeptarget"_command, {status_target, Gen2Status::SLEEP_MASK}},
    {"poisontarget"_command, {status_target, Gen2Status::POISON}},
    {"burntarget"_command, {status_target, Gen2Status::BURN}},
    {"freezetarget"_command, {status_target, Gen2Status::FREEZE}},
    {"paralyzetarget"_command, {status_target, Gen2Status::PARALYSIS}},
    {"toxictarget"_command, toxic_target},
    {"confusetarget"_command, confuse_target},
    {"flinchtarget"_command, flinch_target},
    {"regalith"_command, regalith},
    {"checksafeguard"_command, check_safeguard},

    {"mirrormove"_command, mirror_move},
    {"mimic"_command, mimic},
    {"metronome"_command, metronome},
    {"sleeptalk"_command, sleep_talk},
    {"sketch"_command, sketch},
    {"conversion"_command, conversion},
    {"conversion2"_command, conversion_2},
    {"gen1conversion"_command, gen1_conversion},
    {"transform"_command, transform},

    {"storeenergy"_command, store_energy},
    {"unleashenergy"_command, unleash_energy},
    {"rage"_command, rage},
    {"buildopponentrage"_command, build_opponent_rage},
    {"checkfuturesight"_command, check_future_sight},
    {"futuresight"_command, future_sight},
    {"payday"_command, pay_day},
    {"healbell"_command, heal_bell},
    {"snore"_command, snore},
    {"tristatuschance"_command, tri_status_chance},
    {"defrost"_command, defrost},
    {"splash"_command, splash},
    {"switchturn"_command, switch_turn},

    {"statupmessage"_command, stat_message},
    {"statdownmessage"_command, stat_message},
    {"statupfailtext"_command, stat_fail_text},
    {"statdownfailtext"_command, stat_fail_text},
    {"allstatsup"_command, all_stats_up},
    {"psychup"_command, psych_up},
    {"bellydrum"_command, belly_drum},
    {"haze"_command, haze},
    {"gen1haze"_command, gen1_haze},
    {"curse"_command, curse},

    {"chargemove"_command, charge_move},
    {"charge"_command, charge},
    {"skipsuncharge"_command, skip_sun_charge},
    {"recharge"_command, recharge},
    {"endloop"_command, end_loop},
    {"rolloutcheck"_command, rollout_check},
    {"rolloutpower"_command, rollout_power},
    {"curl"_command, curl},
    {"checkrampage"_command, check_rampage},
    {"rampage"_command, rampage},
    {"traptarget"_command, trap_target},
    {"gen1traptarget"_command, gen1_trap_target},
    {"beatup"_command, beat_up},
    {"beatupfailtext"_command, beat_up_fail_text},

    {"screen"_command, screen},
    {"safeguard"_command, safeguard},
    {"mist"_command, mist},
    {"focusenergy"_command, focus_energy},
    {"startrain"_command, {start_weather, static_cast<int>(Weather::RAIN)}},
    {"startsun"_command, {start_weather, static_cast<int>(Weather::SUN)}},
    {"startsandstorm"_command, {start_weather, static_cast<int>(Weather::SANDSTORM)}},
    {"spikes"_command, spikes},
    {"clearhazards"_command, clear_hazards},
    {"protect"_command, protect},
    {"endure"_command, endure},
    {"destinybond"_command, destiny_bond},
    {"substitute"_command, substitute},
    {"perishsong"_command, perish_song},

    {"leechseed"_command, leech_seed},
    {"nightmare"_command, nightmare},
    {"foresight"_command, foresight},
    {"lockon"_command, lock_on},
    {"attract"_command, attract},
    {"disable"_command, disable},
    {"encore"_command, encore},
    {"arenatrap"_command, arena_trap},
    {"spite"_command, spite},

    {"forceswitch"_command, force_switch},
    {"gen1forceswitch"_command, gen1_force_switch},
    {"batonpass"_command, baton_pass},
    {"teleport"_command, teleport},
    {"pursuit"_command, pursuit},

    {"heal"_command, heal},
    {"timedheal"_command, timed_heal},
    {"draintarget"_command, drain_target},
    {"painsplit"_command, pain_split},
    {"fixeddamage"_command, fixed_damage},
    {"ohko"_command, ohko},
    {"thunderaccuracy"_command, thunder_accuracy},
    {"thief"_command, thief},
};

// Seven stats with four amounts each.
constexpr int STAGE_STEPS = 28;
constexpr int FIRST_STAGE_STEP = ENGINE_COMMAND_COUNT - STAGE_STEPS;
// Guards the layout that stage_step reckons with. New names may go in before the stage steps; one
// added behind them shifts the start to "attackup2" and fails here.
static_assert(ENGINE_COMMANDS[FIRST_STAGE_STEP] == "attackup");

/// Each command's handler by its number; null for one that is not built.
constexpr auto BY_COMMAND = [] {
    std::array<const Handler*, ENGINE_COMMAND_COUNT> handlers{};
    for (const CommandRow& row : HANDLERS) {
        // A number outside the array makes at() throw, which stops compilation.
        handlers.at(static_cast<std::size_t>(row.command)) = &row.handler;
    }
    return handlers;
}();

} // namespace

std::optional<StageStep> stage_step(EffectCommand command) {
    // For "speeddown" the place is 10: 10 % 4 is 2, which gives -1, and 10 / 4 is 2, the second
    // stat after ATTACK. Stat must therefore list its stats in the same order as the names.
    const int place = static_cast<int>(command) - FIRST_STAGE_STEP;
    if (place < 0 || place >= STAGE_STEPS) {
        return std::nullopt;
    }
    constexpr int AMOUNTS[] = {1, 2, -1, -2};
    const int by = AMOUNTS[place % 4];
    // A rise goes to the user and a drop to its target. To raise the foe's stat, a sequence has to
    // put switchturn around the step, as SWAGGER does.
    return StageStep{static_cast<Stat>(static_cast<int>(Stat::ATTACK) + place / 4), by, by > 0};
}

bool is_reserved_command(std::string_view name) {
    return engine_command(name) || name == "failed" || name == "floor";
}

bool has_handler(EffectCommand command) {
    const auto place = static_cast<std::size_t>(command);
    // Stage steps have a null entry but count as built, because change_stat does them. The size is
    // compared first, so a mod's number is not used as an index.
    return place < BY_COMMAND.size() && (BY_COMMAND[place] != nullptr || stage_step(command));
}

bool run_engine_command(EffectCommand command, Gen2Turn& turn) {
    const auto place = static_cast<std::size_t>(command);
    if (place >= BY_COMMAND.size()) {
        return false;
    }
    // Asked before the array, where a stage step would look as if it had not been built.
    if (const auto step = stage_step(command)) {
        change_stat(turn, *step);
    } else if (const Handler* handler = BY_COMMAND[place]) {
        if (handler->plain != nullptr) {
            handler->plain(turn);
        } else {
            handler->bound(turn, handler->argument);
        }
    }
    // True means that the number is the engine's, even if its handler is null and nothing was
    // done. has_handler tells the two apart.
    return true;
}

} // namespace tavrel
