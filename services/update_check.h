#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/result.h"

namespace tavrel {

/// Reads what the project's release service answers and tells how this build stands to it. It sends
/// nothing itself. Mods compare their versions with it too.
namespace VellUpdateCheck {

/// Characters of an answer that are read at most.
inline constexpr std::size_t MAX_RESPONSE_BYTES = 1048576;

/// The numbers of a version, up to the first part that is none: "v1.2.3-beta" gives 1, 2, 3. One
/// too large to count with becomes the largest.
std::vector<std::int64_t> parse_version(std::string_view text);

/// -1, 0 or 1. Parts that are missing count as 0.
int compare_versions(std::string_view left, std::string_view right);

struct Release {
    Result result;       ///< its reason says what is wrong with the answer
    std::string version; ///< the tag as it stands, "v0.2.0"
    std::string name;
    std::string url; ///< its page; empty if the answer names no safe one
    std::string published;
};
Release parse_release(std::string_view text);

enum class Status { UP_TO_DATE, UPDATE_AVAILABLE, AHEAD, NO_RELEASES, UNREADABLE };

struct Outcome {
    Status status = Status::UNREADABLE;
    std::string current; ///< the running version
    Release release;     ///< empty if none was read
};

/// What an HTTP answer means for a version, by default the running one.
Outcome status_for(int http_status, std::string_view text, std::string_view running = {});

/// One sentence for the user.
std::string describe(const Outcome& outcome);

} // namespace VellUpdateCheck

} // namespace tavrel
