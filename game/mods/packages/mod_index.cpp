/*
 * Keeps the list of followed sources in one JSON file and the last good text of each feed in a
 * cache folder. What the user types goes through resolve_source() to an https address, which
 * follow() stores. Text fetched elsewhere enters through receive_feed(), which parses it, caches
 * it if it is good and otherwise answers with the cached copy. Cached text passes through
 * parse_feed() again, so both ways obey the same limits. The static helpers compare versions and
 * put ages into words.
 */
#include "game/mods/packages/mod_index.h"

#include <algorithm>
#include <span>

#include "game/core/files/digest.h"
#include "game/core/files/files.h"
#include "game/core/files/shared_file.h"
#include "game/core/text.h"
#include "game/mods/packages/mod_manifest.h"
#include "game/mods/packages/mod_refusal.h"
#include "game/mods/packages/mod_version.h"

namespace tavrel {

namespace {

constexpr std::string_view SECURE = "https://", PLAIN = "http://", FILE = "index.json";
constexpr std::string_view REPOSITORY_PAGES[] = {"https://github.com/", "http://github.com/"};

bool is_name(std::string_view text) {
    // The parameter is unsigned because isalnum() is undefined for negative values, which bytes
    // above 7F would be where char is signed.
    return !text.empty() && std::ranges::all_of(text, [](unsigned char c) {
        return std::isalnum(c) || c == '.' || c == '_' || c == '-';
    });
}

/// "owner/repo" publishes its list on its own pages.
std::optional<VellModIndex::Source> of_repository(std::string text) {
    for (const std::string_view page : REPOSITORY_PAGES) {
        if (text.starts_with(page)) {
            text.erase(0, page.size());
            break;
        }
    }
    // An address that still has a scheme is no GitHub page; resolve_source() goes on to treat it
    // as an ordinary one.
    if (text.find("://") != std::string::npos) {
        return std::nullopt;
    }
    std::vector<std::string> parts = split_text(text, '/');
    // Empty parts come from doubled or trailing slashes: "owner/repo/" splits into three and is
    // left with two.
    std::erase(parts, "");
    if (parts.size() != 2) {
        return std::nullopt;
    }
    // A second part that is just ".git" becomes empty here, and is_name() then refuses it.
    if (parts[1].ends_with(".git")) {
        parts[1].resize(parts[1].size() - 4);
    }
    if (!is_name(parts[0]) || !is_name(parts[1])) {
        return std::nullopt;
    }
    return VellModIndex::Source{
        std::string(SECURE) + parts[0] + ".github.io/" + parts[1] + "/" + std::string(FILE),
        parts[0] + "/" + parts[1]};
}

std::string without_scheme(std::string text) {
    for (const std::string_view scheme : {SECURE, PLAIN}) {
        if (text.starts_with(scheme)) {
            text.erase(0, scheme.size());
            break;
        }
    }
    if (text.ends_with('/')) {
        text.pop_back();
    }
    return text;
}

// An address that is not https becomes empty. For an icon that means no picture, but for the
// download listing_of() drops the whole mod.
std::string address_of(const Record& row, std::string_view key) {
    const std::string address = trimmed(text_of(row, key));
    return VellModIndex::is_downloadable(address) ? address : std::string();
}

std::optional<ModListing> listing_of(const Record& row) {
    ModListing mod{.id = trimmed(text_of(row, "id")),
                   .version = text_of(row, "version"),
                   .description = text_of(row, "description"),
                   .download = address_of(row, "download"),
                   .icon = address_of(row, "icon"),
                   .thumbnail = address_of(row, "thumbnail")};
    mod.name = VellModManifest::name_in(row);
    if (!VellModManifest::is_id(mod.id) || mod.download.empty()) {
        return std::nullopt;
    }
    for (const Value& value : list_of(row, "games")) {
        const std::string game = trimmed(as_text(value));
        // Invalid and repeated games are left out one by one; they do not cost the mod its
        // listing.
        if (VellModManifest::is_id(game) && std::ranges::find(mod.games, game) == mod.games.end()) {
            mod.games.push_back(game);
        }
    }
    return mod;
}

std::string counted(std::int64_t count, const char* unit) {
    return std::to_string(count) + " " + unit + (count == 1 ? "" : "s");
}

} // namespace

VellModIndex::VellModIndex(const Folders& folders, const Clock& clock, Source built_in)
    : list_(folders.user / "mod_indexes.json"),
      cache_(folders.user / "mod_index_cache"),
      clock_(clock),
      built_in_(std::move(built_in)) {}

bool VellModIndex::is_downloadable(std::string_view address) {
    return address.starts_with(SECURE) && address.size() > SECURE.size();
}

VellModIndex::Resolved VellModIndex::resolve_source(std::string_view typed) {
    const std::string text = trimmed(typed);
    if (text.empty()) {
        return {Result::failure("empty_index_url")};
    }
    // This comes before the https test, because "owner/repo" has no scheme and a GitHub page typed
    // with http is still accepted: the address built from it is https. A GitHub address with more
    // than two parts falls through and is taken as a file or folder.
    if (const auto repository = of_repository(text)) {
        return {{}, *repository};
    }
    if (!is_downloadable(text)) {
        return {Result::failure("index_url_not_https", text)};
    }
    if (text.ends_with(".json")) {
        return {{}, {text, without_scheme(text)}};
    }
    // The slash is added before the file name is joined on, so a folder typed with or without it
    // gives the same feed. That matters because sources are told apart by the exact feed text.
    const std::string folder = text.ends_with('/') ? text : text + "/";
    return {{}, {folder + std::string(FILE), without_scheme(folder)}};
}

std::vector<VellModIndex::Source> VellModIndex::stored_in(const Value& file) const {
    std::vector<Source> sources;
    for (const Value& value : as_list(file)) {
        const Record& row = as_record(value);
        const std::string feed = text_of(row, "feed");
        // A stored source that is also the built-in one is skipped, or followed() would name it
        // twice.
        if (is_downloadable(feed) && !is_built_in_source(feed)) {
            sources.push_back({feed, text_of(row, "label", feed)});
        }
    }
    return sources;
}

std::vector<VellModIndex::Source> VellModIndex::stored() const {
    // A list that cannot be read counts as empty.
    return stored_in(read_json_file(list_).value_or(List()));
}

/// Changes the list as it stands in the file: another window may have changed it.
Result VellModIndex::change(const std::function<void(std::vector<Source>&)>& change) const {
    const auto store = [&](Value& file) {
        std::vector<Source> sources = stored_in(file);
        change(sources);
        List rows;
        for (const Source& source : sources) {
            rows.push_back(Record{{"feed", source.feed}, {"label", source.label}});
        }
        // The whole file is rewritten from the rows that stored_in() accepted, so those it skipped
        // vanish with the next change.
        file = std::move(rows);
    };
    return change_json_file(list_, List(), store)
               ? Result()
               : Result::failure("option_not_written", text_of_path(list_));
}

std::vector<VellModIndex::Source> VellModIndex::followed() const {
    std::vector<Source> sources = stored();
    if (!built_in_.feed.empty()) {
        sources.insert(sources.begin(), built_in_);
    }
    return sources;
}

VellModIndex::Resolved VellModIndex::follow(std::string_view typed) {
    Resolved wanted = resolve_source(typed);
    if (!wanted) {
        return wanted;
    }
    const std::vector<Source> known = followed();
    const auto same = std::ranges::find(known, wanted.source.feed, &Source::feed);
    if (same != known.end()) {
        // A source that is already followed is a success too: it comes back with the label it has
        // in the list, and `added` stays false.
        return {{}, *same};
    }
    const auto add = [&](std::vector<Source>& sources) { sources.push_back(wanted.source); };
    if (Result written = change(add); !written) {
        return {std::move(written)};
    }
    wanted.added = true;
    return wanted;
}

Result VellModIndex::unfollow(const std::string& feed) {
    const auto is_it = [&](const Source& source) { return source.feed == feed; };
    // stored() leaves out the built-in source, so asking to unfollow that one changes nothing and
    // still succeeds.
    if (std::ranges::none_of(stored(), is_it)) {
        return {};
    }
    const auto drop = [&](std::vector<Source>& sources) { std::erase_if(sources, is_it); };
    if (Result written = change(drop); !written) {
        return written;
    }
    std::error_code error;
    // The cached copy goes only after the list has been written. A failure to delete it is
    // ignored, since the source is no longer followed by then.
    std::filesystem::remove(cache_path(feed), error);
    return {};
}

VellModIndex::Feed VellModIndex::parse_feed(std::string_view text) {
    // The size is checked before parsing, so an oversized text costs no parsing work.
    if (text.size() > MAX_FEED_BYTES) {
        return {Result::failure("index_too_large")};
    }
    const std::optional<Value> file = parse_json(text);
    if (!file || !file->is_object()) {
        return {Result::failure("index_not_json")};
    }
    const Record& row = file->get_object();
    const Value& schema = value_of(row, "schema_version");
    // The version may be written as a number or as text, 1 or "1". The refusal below quotes what
    // was found, or "missing".
    const std::int64_t version =
        schema.is_string() ? number_of_text(trimmed(as_text(schema))) : as_int(schema);
    if (version != SCHEMA_VERSION) {
        return {Result::failure("unsupported_index_schema", schema.is_null() ? "missing"
                                                            : schema.is_string()
                                                                ? as_text(schema)
                                                                : boost::json::serialize(schema))};
    }
    // A feed without "mods" is valid and empty; only a value of another type is refused.
    if (has(row, "mods") && !value_of(row, "mods").is_array()) {
        return {Result::failure("index_has_no_mods")};
    }
    Feed feed{{}, text_of(row, "name")};
    for (const Value& value : list_of(row, "mods")) {
        auto mod = listing_of(as_record(value));
        // The first entry with an id wins, and faulty ones are skipped without failing the feed.
        // Only accepted entries count towards MAX_ENTRIES; once it is reached, the rest is
        // ignored.
        if (mod &&
            std::ranges::find(feed.entries, mod->id, &ModListing::id) == feed.entries.end()) {
            feed.entries.push_back(*std::move(mod));
        }
        if (feed.entries.size() >= MAX_ENTRIES) {
            break;
        }
    }
    return feed;
}

std::filesystem::path VellModIndex::cache_path(const std::string& feed) const {
    const auto* const bytes = reinterpret_cast<const std::uint8_t*>(feed.data());
    // A digest serves as the file name because an address contains characters such as "/" and may
    // be long. The same feed text leads to the same file, which is how unfollow() finds it.
    return cache_ / (sha256_of({bytes, feed.size()}).substr(0, 32) + ".json");
}

VellModIndex::Feed VellModIndex::cached_feed(const std::string& feed) const {
    const std::optional<Value> file = read_json_file(cache_path(feed));
    if (!file || !file->is_object()) {
        return {Result::failure("index_not_cached", feed)};
    }
    Feed copy = parse_feed(text_of(file->get_object(), "text"));
    // If the clock was set back since the fetch, the difference is negative and the age becomes 0.
    // Fetched at 1000 and read at 4600, a copy is 3600 seconds old.
    copy.age =
        std::max<std::int64_t>(clock_.unix_seconds() - int_of(file->get_object(), "fetched_at"), 0);
    return copy;
}

VellModIndex::Feed VellModIndex::receive_feed(const std::string& feed, std::string_view text,
                                              const std::string& problem) {
    std::string why = problem;
    if (why.empty()) {
        Feed fresh = parse_feed(text);
        // Only text that parses replaces the cached copy, so a broken answer cannot push out the
        // last good one. The results of writing are ignored: without a cache the fresh feed is
        // still usable.
        if (fresh) {
            make_folder(cache_);
            write_json_file(
                cache_path(feed),
                Record{{"feed", feed}, {"fetched_at", clock_.unix_seconds()}, {"text", text}});
            return fresh;
        }
        why = VellModRefusal::text(fresh);
    }
    Feed copy = cached_feed(feed);
    if (!copy) {
        // With no usable copy, the caller learns why the fetch failed, not that the cache was
        // empty.
        return {Result::failure("index_request_failed", why)};
    }
    copy.stale = true;
    copy.problem = why;
    return copy;
}

ModUpdate VellModIndex::update_state(std::string_view listed, std::string_view installed) {
    // Callers pass an empty version for a mod without a manifest, so this test must come before
    // the one for validity, which would answer UNKNOWN.
    if (trimmed(installed).empty()) {
        return ModUpdate::NOT_INSTALLED;
    }
    if (!VellModVersion::valid_version(listed) || !VellModVersion::valid_version(installed)) {
        return ModUpdate::UNKNOWN;
    }
    // Neither being older than the other counts as up to date.
    return VellModVersion::is_older(installed, listed)   ? ModUpdate::UPDATE_AVAILABLE
           : VellModVersion::is_older(listed, installed) ? ModUpdate::INSTALLED_IS_NEWER
                                                         : ModUpdate::UP_TO_DATE;
}

int VellModIndex::update_count(const std::vector<ModListing>& entries,
                               const std::map<std::string, std::string>& installed) {
    return static_cast<int>(std::ranges::count_if(entries, [&](const ModListing& mod) {
        const auto own = installed.find(mod.id);
        return own != installed.end() &&
               update_state(mod.version, own->second) == ModUpdate::UPDATE_AVAILABLE;
    }));
}

std::string VellModIndex::age_text(std::int64_t seconds) {
    constexpr std::int64_t MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
    // Units are rounded down, but never below one minute: 20 seconds give "1 minute", 7199 seconds
    // "1 hour" and 86400 seconds "1 day".
    return seconds < HOUR  ? counted(std::max<std::int64_t>(seconds / MINUTE, 1), "minute")
           : seconds < DAY ? counted(seconds / HOUR, "hour")
                           : counted(seconds / DAY, "day");
}

} // namespace tavrel
