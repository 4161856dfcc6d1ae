/*
 * Lists the logs of a folder and removes those beyond the limits. Pruning walks the listing in its
 * order, so the sort decides which logs survive. A file whose time or size cannot be read counts
 * with 0 and does not stop the walk.
 */
#include "services/log_folder.h"

#include <algorithm>
#include <chrono>
#include <system_error>

#include "game/core/files/files.h"
#include "game/core/text.h"

namespace tavrel {

namespace fs = std::filesystem;

namespace {

constexpr std::int64_t DAY = 24 * 60 * 60;

/// In seconds of the user's calendar; 0 if it is not known.
std::int64_t modified(const fs::path& path) {
    std::error_code error;
    const fs::file_time_type time = fs::last_write_time(path, error);
    if (error) {
        return 0;
    }
    const auto since = std::chrono::file_clock::to_sys(time).time_since_epoch();
    return std::chrono::duration_cast<std::chrono::seconds>(since).count();
}

std::int64_t size_of(const fs::path& path) {
    std::error_code error;
    const std::uintmax_t size = fs::file_size(path, error);
    return error ? 0 : static_cast<std::int64_t>(size);
}

} // namespace

std::vector<fs::path> LogFolder::log_files() const {
    struct Entry {
        bool live;
        std::int64_t time;
        fs::path path;
    };
    std::vector<Entry> entries;
    for (const fs::path& path : entries_of(folder_)) {
        std::error_code error;
        if (lower_case(text_of_path(path.extension())) == ".log" &&
            fs::is_regular_file(path, error)) {
            entries.push_back({path.filename() == live_log_.filename(), modified(path), path});
        }
    }
    // Comparing with > sorts downwards: live before not live, then the later time. The path
    // settles equal times, so the order does not depend on how the folder was read.
    std::ranges::sort(entries, [](const Entry& a, const Entry& b) {
        return std::tie(a.live, a.time, a.path) > std::tie(b.live, b.time, b.path);
    });
    std::vector<fs::path> paths;
    for (Entry& entry : entries) {
        paths.push_back(std::move(entry.path));
    }
    return paths;
}

int LogFolder::prune(std::int64_t now) const {
    int removed = 0;
    int place = 0;
    std::int64_t budget = KEEP_BYTES;
    for (const fs::path& path : log_files()) {
        // The budget pays for the files before this one too, the live log included: of logs with
        // 5, 2 and 2 MiB it leaves 3, 1 and -1, so the third is stale.
        budget -= size_of(path);
        const bool stale =
            place >= KEEP_FILES || budget < 0 || modified(path) < now - KEEP_DAYS * DAY;
        std::error_code error;
        if (stale && place > 0 && fs::remove(path, error)) {
            ++removed;
        }
        ++place;
    }
    return removed;
}

} // namespace tavrel
