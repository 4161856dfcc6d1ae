#pragma once

#include <string>
#include <vector>

namespace tavrel {

/// How this process was started.
///
/// A player launch has a display and a person before it. Scripted runs and tools are none: they
/// leave the user's settings, marks and mods alone.
struct Launch {
    std::vector<std::string> arguments;      ///< the program's own
    std::vector<std::string> user_arguments; ///< those behind "--", for mods and tools
    bool headless = true;                    ///< nothing drawn reaches a person

    static Launch from(int argc, const char* const* argv, bool headless);

    /// Whether the program's own arguments hold "-s" or "--script".
    bool scripted() const;

    bool is_player_launch() const { return !headless && !scripted(); }

    /// Why "--home" names no folder; "" if it does, or was not given.
    std::string home_problem() const;

    /// What follows "NAME=" or, as an argument of its own, NAME; "" if it was not given.
    std::string value_of(std::string_view name) const;
};

} // namespace tavrel
