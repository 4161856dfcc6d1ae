#pragma once

#include <functional>
#include <map>
#include <span>
#include <string>
#include <vector>

#include "game/battle/moves/effect_command.h"
#include "game/core/result.h"

namespace tavrel {

struct Move;

/// Which steps a move takes: the engine's, unless a mod has registered others.
///
/// A mod registers its own steps first, then sequences that use them. It may replace what it
/// registered itself, never what another mod did. A refusal changes nothing.
class MoveEffects {
public:
    using Command = std::function<void(Gen2Turn&)>;

    /// Never empty: a number without a sequence is a plain hit.
    std::span<const EffectCommand> sequence_for(int effect, bool old_steps) const;

    /// What of a move's type matchup, in tenths, reaches the target.
    int applied_effectiveness(int matchup, const Move& move, bool old_steps) const;

    bool is_written(int effect) const; ///< it has a sequence of its own

    /// The mod whose sequence it is; empty for the engine's.
    std::string owner_of(int effect) const;

    Result register_effect(const std::string& mod, int effect,
                           std::span<const std::string> commands);
    Result register_command(const std::string& mod, const std::string& name, Command handler);

    /// Does a mod's step. False if there is none.
    bool run_registered_command(EffectCommand command, Gen2Turn& turn) const;

    /// Forgets what one mod has registered, or all mods. Steps of it do nothing any more.
    void forget(const std::string& mod);
    void reset_registry();

private:
    struct Registered {
        std::string mod;
        std::vector<EffectCommand> commands;
    };
    struct OwnCommand {
        std::string mod, name;
        Command handler;
    };

    std::optional<EffectCommand> find_command(std::string_view name) const;

    std::map<int, Registered> effects_;
    std::vector<OwnCommand> commands_;
};

} // namespace tavrel
