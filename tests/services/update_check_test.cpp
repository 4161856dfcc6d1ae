/*
 * Follows a release answer to the words shown for it: a version text becomes numbers, two versions
 * are compared, an HTTP code and a body become an outcome, and the outcome becomes a sentence. The
 * answers are literal texts, so no request is made. The last test covers the addresses derived
 * from a repository's address.
 */
#include "services/update_check.h"

#include <gtest/gtest.h>

#include "services/app_version.h"

namespace tavrel {
namespace {

using VellUpdateCheck::Status;

TEST(UpdateCheck, ReadsVersions) {
    // A part too large for 64 bits is capped at this value, so it still counts as newer than a 5
    // in the same place.
    constexpr std::int64_t LARGEST = INT64_MAX;
    // A leading v and outer spaces do not count, and empty parts are skipped: 1..4 gives 1 and 4.
    // Reading stops at the first part without a leading digit, so 1.2.x.4 gives 1 and 2 and loses
    // the 4. A suffix such as -beta ends the reading but keeps the number before it.
    const std::vector<std::pair<const char*, std::vector<std::int64_t>>> cases = {
        {"v1.2.3-beta", {1, 2, 3}},
        {" 2.0 ", {2, 0}},
        {"1..4", {1, 4}},
        {"1.2.x.4", {1, 2}},
        {"beta", {}},
        {"vV", {}},
        {"1.0.0+5", {1, 0, 0}},
        {"1.-2", {1}},
        {"", {}},
        {"1.99999999999999999999.3", {1, LARGEST, 3}},
    };
    for (const auto& [text, numbers] : cases) {
        EXPECT_EQ(VellUpdateCheck::parse_version(text), numbers) << text;
    }
}

TEST(UpdateCheck, ComparesNumbersInTurn) {
    struct Case {
        const char *left, *right;
        int order;
    };
    // Missing parts count as 0, so 1.2 equals 1.2.0, and 1.10 beats 1.9 because 10 is more than 9.
    // Texts without numbers are equal to each other.
    for (const Case& c : {Case{"1.2", "1.2.0", 0}, Case{"1.10", "1.9", 1},
                          Case{"0.1.87", "v0.1.100", -1}, Case{"1.0.0-rc1", "1.0.0", 0},
                          Case{"beta", "nightly", 0}, Case{"1.99999999999999999999", "1.5", 1}}) {
        EXPECT_EQ(VellUpdateCheck::compare_versions(c.left, c.right), c.order)
            << c.left << " " << c.right;
        EXPECT_EQ(VellUpdateCheck::compare_versions(c.right, c.left), -c.order);
    }
}

TEST(UpdateCheck, SaysHowThisBuildStands) {
    struct Case {
        int http;
        const char* answer;
        Status status;
        const char* words;
    };
    // The code is judged along with the body: a 500 stays unreadable although its tag v9 is fine.
    // The release 0.1.9 is older than build 0.1.87, since 9 is less than 87.
    for (const Case& c : {
             Case{200, R"({"tag_name": "v0.1.87"})", Status::UP_TO_DATE,
                  "tavrel 0.1.87 is the latest release."},
             Case{200, R"({"tag_name": " v0.2.0 "})", Status::UPDATE_AVAILABLE,
                  "Version v0.2.0 is available. This build is 0.1.87."},
             Case{200, R"({"tag_name": "0.1.9"})", Status::AHEAD,
                  "This build, 0.1.87, is newer than the latest release 0.1.9."},
             Case{404, "", Status::NO_RELEASES,
                  "No release has been published yet. This build is 0.1.87."},
             Case{200, R"({"tag_name": "nightly"})", Status::UNREADABLE,
                  "The release list could not be read."},
             Case{200, "[1]", Status::UNREADABLE, "The release list could not be read."},
             Case{500, R"({"tag_name": "v9"})", Status::UNREADABLE,
                  "The release list could not be read."},
         }) {
        const VellUpdateCheck::Outcome outcome =
            VellUpdateCheck::status_for(c.http, c.answer, "0.1.87");
        EXPECT_EQ(outcome.status, c.status) << c.answer;
        EXPECT_EQ(VellUpdateCheck::describe(outcome), c.words);
    }
}

TEST(UpdateCheck, TakesNothingUnsafeFromAnAnswer) {
    using VellUpdateCheck::parse_release;
    EXPECT_EQ(parse_release(R"({"tag_name": "1", "html_url": "https://a.example/1"})").url,
              "https://a.example/1");
    EXPECT_EQ(parse_release(R"({"tag_name": "1", "html_url": "http://a.example/1"})").url, "");
    // The tag begins with a readable 1, so it is its length of 302 characters that costs it the
    // version.
    EXPECT_EQ(parse_release("{\"tag_name\": \"1-" + std::string(300, 'x') + "\"}").result.reason,
              "release_has_no_version");
    const std::string padding(VellUpdateCheck::MAX_RESPONSE_BYTES, ' ');
    // The padding alone fills the limit and the braces exceed it by two bytes. Spaces are valid
    // JSON, so only the size can be the reason.
    EXPECT_EQ(parse_release("{}" + padding).result.reason, "release_too_large");
}

TEST(ProjectAddresses, FollowFromTheRepository) {
    const ProjectAddresses project{.repository = "https://code.example/owner/name", .chat = {}};
    EXPECT_EQ(project.releases_api(), "https://api.code.example/repos/owner/name/releases/latest");
    EXPECT_EQ(project.releases_page(), "https://code.example/owner/name/releases");
    EXPECT_EQ(project.issues(), "https://code.example/owner/name/issues/new");
    EXPECT_EQ(ProjectAddresses{}.releases_api(), "");
    EXPECT_EQ(ProjectAddresses{}.issues(), "");
}

} // namespace
} // namespace tavrel
