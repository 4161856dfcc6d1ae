#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace tavrel::Gen1Translator {

/// What the translator could not read, and what it left out on purpose. Whoever wants to know hands
/// one to the translator.
struct WalkLog {
    /// A place in the dump at which a script was refused.
    struct Refusal {
        int map;
        std::string row; ///< which of the map's scripts
        int at;
        int code; ///< the byte there; EMPTY when a whole script gave nothing
        bool operator==(const Refusal&) const = default;
    };
    static constexpr int EMPTY = 256;

    /// A routine that left no trace, or one that became a wait.
    struct Passed {
        int map;
        std::string row;
        std::string_view routine;
        std::string_view how; ///< it was reached
        int at;
        bool operator==(const Passed&) const = default;
    };

    std::vector<Refusal> refusals;
    std::vector<Passed> skipped, waited;
};

} // namespace tavrel::Gen1Translator
