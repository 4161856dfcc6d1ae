#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "cartridge_kit/kit_cartridge.h"

namespace tavrel {

/// Tries out what an import makes of wrong facts: it imports our cartridge with one of them moved,
/// and compares what came of it with a sound import.
class MovedFacts {
public:
    explicit MovedFacts(std::string_view id);

    /// How composing the cartridge ended: nothing can be tried out without one.
    const Result& composed() const { return cartridge_; }

    /// All numbers that the edition's facts say, by path: "layout.velldex.gfx".
    const std::vector<std::string>& paths() const { return paths_; }

    enum class Outcome {
        REFUSED,  ///< the import said what is wrong
        REMARKED, ///< it went on, and names something odd
        THE_SAME, ///< nothing has changed
        SILENT    ///< other data, and not a word
    };
    struct Trial {
        Outcome outcome = Outcome::REFUSED;
        std::string says;                 ///< the refusal, or what is odd
        std::vector<std::string> changed; ///< files of the cache
    };
    Trial move(const std::string& path, int bytes = 1) const;

private:
    struct Import {
        Record result;
        std::map<std::string, std::string> digests; ///< of each file
    };
    Import import(const Record& facts) const;

    ComposedCartridge cartridge_;
    std::vector<std::string> paths_;
    Import sound_;
};

} // namespace tavrel
