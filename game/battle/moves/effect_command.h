#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "game/growth/stats.h"

namespace tavrel {

struct Gen2Turn;

/// One step of a move's effect, as a number. Mods know steps by name and may bring their own, which
/// count on from those of the engine.
enum class EffectCommand : std::uint16_t {};

/// The engine's steps, by what they are about. effect_commands.h says what each does.
inline constexpr std::string_view ENGINE_COMMANDS[] = {
    // Walking through a sequence.
    "endmove",
    "endturn",
    "startloop",
    // Showing the move.
    "moveanim",
    "moveanimnosub",
    "lowersub",
    "raisesub",
    "lowersubnoanim",
    "statupanim",
    "statdownanim",
    // Starting it.
    "checkstatus",
    "usedmovetext",
    "doturn",
    // Reckoning damage.
    "critical",
    "damagestats",
    "damagecalc",
    "stab",
    "damagevariation",
    "doubledamage",
    "happinesspower",
    "frustrationpower",
    "getmagnitude",
    "hiddenpower",
    "present",
    "furycutter",
    "triplekick",
    "kickcounter",
    "falseswipe",
    "resettypematchup",
    "ragedamage",
    // Hitting, missing, dealing.
    "checkimmune",
    "checkhit",
    "failuretext",
    "applydamage",
    "counter",
    "mirrorcoat",
    "selfdestruct",
    "recoil",
    "checkfaint",
    // Giving a status.
    "effectchance",
    "sleeptarget",
    "poisontarget",
    "burntarget",
    "freezetarget",
    "paralyzetarget",
    "toxictarget",
    "confusetarget",
    "flinchtarget",
    "regalith",
    "checksafeguard",
    // Calling and copying moves.
    "mirrormove",
    "mimic",
    "metronome",
    "sleeptalk",
    "sketch",
    "conversion",
    "conversion2",
    // Effects of their own.
    "storeenergy",
    "unleashenergy",
    "rage",
    "buildopponentrage",
    "checkfuturesight",
    "futuresight",
    "payday",
    "transform",
    "healbell",
    "snore",
    "tristatuschance",
    "defrost",
    "splash",
    "switchturn",
    // Stages.
    "statupmessage",
    "statdownmessage",
    "statupfailtext",
    "statdownfailtext",
    "allstatsup",
    "psychup",
    "bellydrum",
    "haze",
    "gen1haze",
    "curse",
    // Moves that go on.
    "chargemove",
    "charge",
    "skipsuncharge",
    "recharge",
    "endloop",
    "rolloutcheck",
    "rolloutpower",
    "curl",
    "checkrampage",
    "rampage",
    "traptarget",
    "gen1traptarget",
    "beatup",
    "beatupfailtext",
    // What lies over the field, and protection.
    "screen",
    "safeguard",
    "mist",
    "focusenergy",
    "startrain",
    "startsun",
    "startsandstorm",
    "spikes",
    "clearhazards",
    "protect",
    "endure",
    "destinybond",
    "substitute",
    "perishsong",
    // Marks and locks.
    "leechseed",
    "nightmare",
    "foresight",
    "lockon",
    "attract",
    "disable",
    "encore",
    "arenatrap",
    "spite",
    "gen1conversion",
    // Leaving.
    "forceswitch",
    "gen1forceswitch",
    "batonpass",
    "teleport",
    "pursuit",
    // Healing, and damage that is not reckoned.
    "heal",
    "timedheal",
    "draintarget",
    "painsplit",
    "fixeddamage",
    "ohko",
    "thunderaccuracy",
    "thief",
    // One stat's stage: for each stat up, up by two, down, down by two.
    "attackup",
    "attackup2",
    "attackdown",
    "attackdown2",
    "defenseup",
    "defenseup2",
    "defensedown",
    "defensedown2",
    "speedup",
    "speedup2",
    "speeddown",
    "speeddown2",
    "specialattackup",
    "specialattackup2",
    "specialattackdown",
    "specialattackdown2",
    "specialdefenseup",
    "specialdefenseup2",
    "specialdefensedown",
    "specialdefensedown2",
    "accuracyup",
    "accuracyup2",
    "accuracydown",
    "accuracydown2",
    "evasionup",
    "evasionup2",
    "evasiondown",
    "evasiondown2",
};
inline constexpr int ENGINE_COMMAND_COUNT = std::size(ENGINE_COMMANDS);

constexpr std::optional<EffectCommand> engine_command(std::string_view name) {
    for (int i = 0; i < ENGINE_COMMAND_COUNT; ++i) {
        if (ENGINE_COMMANDS[i] == name) {
            return static_cast<EffectCommand>(i);
        }
    }
    return std::nullopt;
}

/// `"charge"_command`. A name that does not exist does not compile.
consteval EffectCommand operator""_command(const char* name, std::size_t length) {
    return engine_command({name, length}).value();
}

/// What a step that changes one stat does.
struct StageStep {
    Stat stat;
    int by;
    bool on_user;
};
std::optional<StageStep> stage_step(EffectCommand command);

/// Names that mods may not take: the engine's steps, and "failed" and "floor", which tell why a
/// stat did not move.
bool is_reserved_command(std::string_view name);

/// Does one of the engine's steps. False for a step that is not the engine's.
bool run_engine_command(EffectCommand command, Gen2Turn& turn);

/// Whether the step has been built.
bool has_handler(EffectCommand command);

} // namespace tavrel
