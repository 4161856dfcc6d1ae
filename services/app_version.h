#pragma once

#include <string>

namespace tavrel {

/// Which build this is. Reports and the mark of a running session name it.
namespace VellAppVersion {

inline constexpr const char* VERSION = "0.1.87";
inline constexpr const char* CHANNEL = "alpha";

/// "0.1.87 (alpha)"
inline std::string display() {
    return std::string(VERSION) + " (" + CHANNEL + ")";
}

} // namespace VellAppVersion

/// Where the project is found on the web. An address that is empty is not known, and what needs it
/// is not offered.
struct ProjectAddresses {
    std::string repository; ///< its page at the code host, "https://HOST/OWNER/NAME"
    std::string chat;       ///< an invitation
    std::string mods = {};  ///< the project's own list of mods, "https://.../index.json"

    std::string issues() const;        ///< where a new report is written
    std::string releases_page() const; ///< for readers
    std::string releases_api() const;  ///< the latest release, for programs

    /// Those that this build was configured with: TAVREL_REPOSITORY, TAVREL_CHAT and TAVREL_MODS.
    static ProjectAddresses of_build();
};

} // namespace tavrel
