/*
 * Decides which steps a move effect runs, letting mods add effects and commands to the engine's
 * own. An effect is stored as a list of command numbers, so a mod has to register its commands
 * before any effect that names them. Lookups for effects prefer a mod's entry to the engine's,
 * whereas command names resolve to the engine first. Mod commands are numbered by their place in
 * commands_, which must therefore never shift while effects refer to them.
 */
#include "game/battle/moves/move_effects.h"

#include "game/battle/moves/effect_sequences.h"
#include "game/battle/moves/move_effect.h"
#include "game/core/text.h"
#include "game/data/creatures/move_data.h"
#include "game/gen2/layout/creatures/types.h"

namespace tavrel {

namespace {

using namespace Gen2MoveEffect;

// Inclusive, so 0 to 255 can be registered, as fits a one-byte number.
constexpr int MAX_EFFECT = 255;

/// Steps that several effects share ask for these by number.
constexpr int RESERVED_EFFECTS[] = {
    MULTI_HIT,    DOUBLE_HIT, DUOSPIKE,     SUPER_FANG,  STATIC_DAMAGE, LEVEL_DAMAGE,
    CEREBRANT,    ROLLOUT,    SELFDESTRUCT, MORNING_SUN, SYNTHESIS,     MOONLIGHT,
    LIGHT_SCREEN, REFLECT,    REVERSAL,     ALWAYS_HIT,  JUMP_KICK,
};

Result taken(const std::string& kind_and_key, const std::string& owner, const std::string& mod) {
    return Result::failure("duplicate_move_effect", kind_and_key + ": " + owner + " and " + mod);
}

} // namespace

std::span<const EffectCommand> MoveEffects::sequence_for(int effect, bool old_steps) const {
    if (const auto own = effects_.find(effect); own != effects_.end()) {
        // The result is a view into the stored vector, not a copy. Registering the same effect
        // again or forgetting its mod ends the life of what it points to.
        return own->second.commands;
    }
    const auto sequence = engine_sequence(effect, old_steps);
    // An effect that nobody has written still works, as an ordinary damaging hit.
    return sequence.empty() ? plain_hit() : sequence;
}

int MoveEffects::applied_effectiveness(int matchup, const Move& move, bool old_steps) const {
    constexpr int NEUTRAL = Gen2Layout::MATCHUP_EFFECTIVE;
    const auto sequence = sequence_for(move.effect, old_steps);
    const auto has = [&](EffectCommand step) {
        return std::ranges::find(sequence, step) != sequence.end();
    };
    const bool reads_chart = has("stab"_command);
    // Such moves keep only immunity from the chart. A move without power against a matchup of 0
    // stays at 0, while any other matchup counts as neutral. A sequence with neither step is
    // neutral even against an immune type.
    if (has("resettypematchup"_command) || (reads_chart && move.power <= 0)) {
        return matchup == 0 ? 0 : NEUTRAL;
    }
    return reads_chart ? matchup : NEUTRAL;
}

bool MoveEffects::is_written(int effect) const {
    return effects_.contains(effect) || !engine_sequence(effect, false).empty();
}

std::string MoveEffects::owner_of(int effect) const {
    const auto own = effects_.find(effect);
    return own == effects_.end() ? "" : own->second.mod;
}

std::optional<EffectCommand> MoveEffects::find_command(std::string_view name) const {
    if (const auto engine = engine_command(name)) {
        return engine;
    }
    const auto own = std::ranges::find(commands_, name, &OwnCommand::name);
    if (own == commands_.end()) {
        return std::nullopt;
    }
    // The third registered command, at place 2, gets ENGINE_COMMAND_COUNT + 2.
    // run_registered_command undoes this sum.
    return static_cast<EffectCommand>(ENGINE_COMMAND_COUNT + (own - commands_.begin()));
}

Result MoveEffects::register_effect(const std::string& mod, int effect,
                                    std::span<const std::string> commands) {
    const std::string number = std::to_string(effect);
    if (effect < 0 || effect > MAX_EFFECT) {
        return Result::failure("invalid_effect", number);
    }
    if (std::ranges::find(RESERVED_EFFECTS, effect) != std::end(RESERVED_EFFECTS)) {
        return Result::failure("reserved_effect", number);
    }
    if (commands.empty()) {
        return Result::failure("empty_effect", number);
    }
    std::vector<EffectCommand> steps;
    // All unknown names are gathered so that one failure lists them together. Nothing is stored
    // until every check has passed.
    std::vector<std::string> unknown;
    for (const std::string& name : commands) {
        if (const auto command = find_command(name)) {
            steps.push_back(*command);
        } else {
            unknown.push_back(name);
        }
    }
    if (!unknown.empty()) {
        return Result::failure("unknown_effect_command", number + ": " + join_texts(unknown, ", "));
    }
    // A mod may replace its own effect, but the first mod to claim a number keeps it from the
    // others.
    if (const auto own = effects_.find(effect); own != effects_.end() && own->second.mod != mod) {
        return taken("effect " + number, own->second.mod, mod);
    }
    effects_[effect] = {mod, std::move(steps)};
    return Result::success();
}

Result MoveEffects::register_command(const std::string& mod, const std::string& name,
                                     Command handler) {
    if (name.empty()) {
        return Result::failure("invalid_effect_command");
    }
    if (!handler) {
        return Result::failure("invalid_effect_handler", name);
    }
    if (is_reserved_command(name)) {
        return Result::failure("reserved_effect_command", name);
    }
    const auto own = std::ranges::find(commands_, name, &OwnCommand::name);
    if (own == commands_.end()) {
        commands_.push_back({mod, name, std::move(handler)});
    } else if (own->mod != mod) {
        return taken("command " + name, own->mod, mod);
    } else {
        // Replaced in place, so the number stays the same and effects already built on it run the
        // new handler.
        own->handler = std::move(handler);
    }
    return Result::success();
}

bool MoveEffects::run_registered_command(EffectCommand command, Gen2Turn& turn) const {
    // For an engine command the unsigned subtraction wraps to a huge value, so the one comparison
    // below turns away both engine commands and numbers past the end.
    const std::size_t place = static_cast<std::size_t>(command) - ENGINE_COMMAND_COUNT;
    if (place >= commands_.size()) {
        return false;
    }
    // Copied because a registration from inside the handler could make commands_ reallocate and
    // destroy the function while it runs.
    const Command handler = commands_[place].handler; // it may register others
    handler(turn);
    return true;
}

void MoveEffects::forget(const std::string& mod) {
    std::erase_if(effects_, [&](const auto& entry) { return entry.second.mod == mod; });
    for (OwnCommand& command : commands_) { // the numbers of the others must stay
        if (command.mod == mod) {
            // The entry becomes a step that does nothing, so another mod's effect that used this
            // command still runs its remaining steps.
            command = {mod, "", [](Gen2Turn&) {}};
        }
    }
}

void MoveEffects::reset_registry() {
    // Both go together, since stored effects hold numbers that point into commands_ and would
    // otherwise run whatever is registered there next.
    effects_.clear();
    commands_.clear();
}

} // namespace tavrel
