/*
 * Turns the HTTP status and the JSON text of an answer into an Outcome, and that into a sentence.
 * status_for() parses the text for status 200 alone, compares its tag with the running version and
 * keeps the release if parse_release() took it. An Outcome starts as UNREADABLE, so a path that
 * sets no other status ends in the last sentence of describe().
 */
#include "services/update_check.h"

#include <algorithm>
#include <limits>

#include "game/core/json.h"
#include "game/core/text.h"
#include "services/app_version.h"

namespace tavrel::VellUpdateCheck {

namespace {

constexpr int HTTP_OK = 200, HTTP_NOT_FOUND = 404;

// Longer ones are none that a page could show.
constexpr std::size_t LONGEST_TAG = 250, LONGEST_ADDRESS = 2000;

// True for an empty text as well, so parse_version() skips an empty part, as in "1..2", where it
// would stop at a word.
bool is_number(std::string_view text) {
    return std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; });
}

std::int64_t saturated_number(std::string_view digits) {
    return number_of_text(digits, std::numeric_limits<std::int64_t>::max());
}

Release refused(const char* reason) {
    return {.result = Result::failure(reason)};
}

} // namespace

std::vector<std::int64_t> parse_version(std::string_view text) {
    std::string version = trimmed(text);
    version.erase(0, std::min(version.find_first_not_of("vV"), version.size()));
    // Without std::min a version with no suffix would hand npos to erase(), which throws for a
    // position past the end. The cut comes before the split: "1.2.3-beta.4" gives 1, 2, 3, while
    // uncut the part "3-beta" would end the loop after 2.
    version.erase(std::min(version.find_first_of("-+ "), version.size()));
    std::vector<std::int64_t> numbers;
    for (const std::string& part : split_text(version, '.')) {
        if (!is_number(part)) {
            break;
        }
        if (!part.empty()) {
            numbers.push_back(saturated_number(part));
        }
    }
    return numbers;
}

int compare_versions(std::string_view left, std::string_view right) {
    std::vector<std::int64_t> a = parse_version(left), b = parse_version(right);
    // With zeros added to the shorter one, "1.2" equals "1.2.0". The vectors then compare number
    // by number, so 1.10 is above 1.9, which it would not be as text.
    a.resize(std::max(a.size(), b.size()));
    b.resize(a.size());
    return a < b ? -1 : a > b ? 1 : 0;
}

Release parse_release(std::string_view text) {
    // No text has more characters than bytes, so the slower count is needed just for those over
    // the limit in bytes.
    if (text.size() > MAX_RESPONSE_BYTES && character_count(text) > MAX_RESPONSE_BYTES) {
        return refused("release_too_large");
    }
    const std::optional<Value> answer = parse_json(text);
    if (!answer || !answer->is_object()) {
        return refused("release_not_readable");
    }
    const Record& row = answer->get_object();
    const std::string tag = trimmed(text_of(row, "tag_name"));
    if (tag.size() > LONGEST_TAG || parse_version(tag).empty()) {
        return refused("release_has_no_version");
    }
    const std::string url = trimmed(text_of(row, "html_url"));
    // An address that fails here is left out, but the release still counts and can be compared.
    const bool safe = url.starts_with("https://") && url.size() <= LONGEST_ADDRESS;
    return {.version = tag,
            .name = trimmed(text_of(row, "name", tag)),
            .url = safe ? url : std::string(),
            .published = trimmed(text_of(row, "published_at"))};
}

Outcome status_for(int http_status, std::string_view text, std::string_view running) {
    Outcome outcome{.current = std::string(running.empty() ? VellAppVersion::VERSION : running)};
    if (http_status == HTTP_NOT_FOUND) {
        outcome.status = Status::NO_RELEASES;
        return outcome;
    }
    if (http_status != HTTP_OK) {
        return outcome;
    }
    Release release = parse_release(text);
    if (release.result) {
        // The running version is on the left, so a negative order means that the release is newer:
        // "0.1.9" against "v0.2.0" gives -1.
        const int order = compare_versions(outcome.current, release.version);
        outcome.status = order < 0   ? Status::UPDATE_AVAILABLE
                         : order > 0 ? Status::AHEAD
                                     : Status::UP_TO_DATE;
        outcome.release = std::move(release);
    }
    return outcome;
}

std::string describe(const Outcome& outcome) {
    const char* const current = outcome.current.c_str();
    const std::string& tag = outcome.release.version;
    const char* const release = tag.empty() ? "?" : tag.c_str();
    switch (outcome.status) {
        case Status::UP_TO_DATE:
            return format_text("tavrel %s is the latest release.", current);
        case Status::UPDATE_AVAILABLE:
            return format_text("Version %s is available. This build is %s.", release, current);
        case Status::AHEAD:
            return format_text("This build, %s, is newer than the latest release %s.", current,
                               release);
        case Status::NO_RELEASES:
            return format_text("No release has been published yet. This build is %s.", current);
        case Status::UNREADABLE:
            break;
    }
    return "The release list could not be read.";
}

} // namespace tavrel::VellUpdateCheck
