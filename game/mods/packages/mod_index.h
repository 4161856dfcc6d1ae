#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/clock.h"
#include "game/core/files/folders.h"
#include "game/core/result.h"

namespace tavrel {

/// A mod that a source offers.
struct ModListing {
    std::string id, name, version, description;
    std::string download;        ///< the address of its archive
    std::string icon, thumbnail; ///< addresses; may be empty
    std::vector<std::string> games;
};

/// How an installed mod stands to a source.
enum class ModUpdate { NOT_INSTALLED, UP_TO_DATE, UPDATE_AVAILABLE, INSTALLED_IS_NEWER, UNKNOWN };

/// Lists of mods that others publish: which the user follows, and the last good copy of each. It
/// fetches nothing itself; every address is https.
class VellModIndex {
public:
    static constexpr int SCHEMA_VERSION = 1;
    static constexpr std::size_t MAX_FEED_BYTES = 4194304;
    static constexpr int MAX_ENTRIES = 500;

    struct Source {
        std::string feed, label;
        bool operator==(const Source&) const = default;
    };

    /// `built_in` is followed always; without an address there is none.
    VellModIndex(const Folders& folders, const Clock& clock, Source built_in = {});

    /// What a user types: "owner/repo", a folder or a file.
    struct Resolved : Result {
        Source source{};
        bool added = false; ///< it was not followed before
    };
    static Resolved resolve_source(std::string_view typed);
    Resolved follow(std::string_view typed);
    Result unfollow(const std::string& feed);
    std::vector<Source> followed() const; ///< the built-in one first
    bool is_built_in_source(const std::string& feed) const {
        return !built_in_.feed.empty() && feed == built_in_.feed;
    }

    struct Feed : Result {
        std::string name{};
        std::vector<ModListing> entries{};
        std::int64_t age = 0;  ///< seconds, of a copy
        bool stale = false;    ///< a copy, because of `problem`
        std::string problem{}; ///< in words
    };
    static Feed parse_feed(std::string_view text);

    /// Keeps what was fetched, or falls back to the last copy. `problem` says why nothing was.
    Feed receive_feed(const std::string& feed, std::string_view text,
                      const std::string& problem = {});
    Feed cached_feed(const std::string& feed) const;

    static bool is_downloadable(std::string_view address);
    static ModUpdate update_state(std::string_view listed, std::string_view installed);

    /// How many of them are newer than what is installed, by id.
    static int update_count(const std::vector<ModListing>& entries,
                            const std::map<std::string, std::string>& installed);

    /// "1 minute", "3 hours".
    static std::string age_text(std::int64_t seconds);

private:
    std::vector<Source> stored_in(const Value& file) const;
    std::vector<Source> stored() const;
    Result change(const std::function<void(std::vector<Source>&)>& change) const;
    std::filesystem::path cache_path(const std::string& feed) const;

    const std::filesystem::path list_, cache_;
    const Clock& clock_;
    const Source built_in_;
};

} // namespace tavrel
