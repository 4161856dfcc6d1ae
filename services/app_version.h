#pragma once

#include <string>

/// Which build this is. Reports and the mark of a running session name it.
namespace tavrel::VellAppVersion {

inline constexpr const char* VERSION = "0.1.87";
inline constexpr const char* CHANNEL = "alpha";

/// "0.1.87 (alpha)"
inline std::string display() {
    return std::string(VERSION) + " (" + CHANNEL + ")";
}

} // namespace tavrel::VellAppVersion
