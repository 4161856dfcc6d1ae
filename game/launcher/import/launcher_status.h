#pragma once

#include <string>

namespace tavrel {

/// One message of the launcher to its user. INFO and SUCCESS leave by themselves, the others stay
/// until something else is said.
struct LauncherStatus {
    enum class Kind { INFO, SUCCESS, ERROR, BUSY };

    Kind kind = Kind::INFO;
    std::string title; ///< empty: nothing to say
    std::string detail;
    bool operator==(const LauncherStatus&) const = default;
};

} // namespace tavrel
