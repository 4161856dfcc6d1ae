/*
 * Splits the command line into the program's own arguments and those for users, and answers
 * questions about the first group by searching it anew each time. Nothing is checked while
 * splitting; home_problem() has to be asked for.
 */
#include "game/core/files/launch.h"

#include <algorithm>

namespace tavrel {

Launch Launch::from(int argc, const char* const* argv, bool headless) {
    Launch launch;
    launch.headless = headless;
    bool for_users = false;
    for (int i = 1; i < argc; ++i) {
        const std::string argument = argv[i];
        // Only the first "--" divides and is dropped. From "-s a -- b -- c" come "-s", "a" and
        // then "b", "--", "c".
        if (!for_users && argument == "--") {
            for_users = true;
        } else {
            (for_users ? launch.user_arguments : launch.arguments).push_back(argument);
        }
    }
    return launch;
}

bool Launch::scripted() const {
    return std::any_of(arguments.begin(), arguments.end(), [](const std::string& argument) {
        return argument == "-s" || argument == "--script";
    });
}

std::string Launch::home_problem() const {
    const std::string home = value_of("--home");
    if (home.starts_with('~')) {
        return "No shell has filled in the \"~\" of \"" + home + "\". Say --home " + home +
               " with a blank and without quotes.";
    }
    // value_of() gives "" both for an absent option and for an empty one, so these two spellings
    // tell them apart.
    const bool given = std::any_of(arguments.begin(), arguments.end(), [](const auto& argument) {
        return argument == "--home" || argument == "--home=";
    });
    // A script whose variable is empty must not end up in the user's own folder.
    return home.empty() && given ? "Say which folder: --home FOLDER." : "";
}

std::string Launch::value_of(std::string_view name) const {
    const std::string with_sign = std::string(name) + "=";
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        if (arguments[i].starts_with(with_sign)) {
            return arguments[i].substr(with_sign.size());
        }
        // The first match with a value wins; a name in last place has none.
        if (arguments[i] == name && i + 1 < arguments.size()) {
            return arguments[i + 1];
        }
    }
    return {};
}

} // namespace tavrel
