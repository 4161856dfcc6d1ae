#pragma once

#include <string_view>

namespace tavrel {

/// Versions of mods ("1.2.3", without suffixes) and the ranges that dependencies ask for.
///
/// A range is a list of conditions that must all hold: ">=1.0.0 <2.0.0", "^1.2.3" (up to the next
/// major version, or below 1.0.0 the next minor one), "~1.2.3" (up to the next minor one), "1.x".
/// An empty range and "*" take every version.
class VellModVersion {
public:
    static bool valid_version(std::string_view text);
    static bool valid_range(std::string_view text);

    /// False whenever one of the two is invalid.
    static bool matches(std::string_view version, std::string_view range);

    /// Whether the first is older than the second; false if one is invalid.
    static bool is_older(std::string_view version, std::string_view other);
};

} // namespace tavrel
