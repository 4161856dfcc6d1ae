#pragma once

#include <cstdint>
#include <filesystem>
#include <vector>

namespace tavrel {

/// The folder with one log for each run. Logs end in ".log"; the live one is being written now.
class LogFolder {
public:
    static constexpr int KEEP_FILES = 10;
    static constexpr int KEEP_DAYS = 30;
    static constexpr std::int64_t KEEP_BYTES = 8 << 20;

    LogFolder(std::filesystem::path folder, std::filesystem::path live_log)
        : folder_(std::move(folder)), live_log_(std::move(live_log)) {}

    const std::filesystem::path& path() const { return folder_; }

    /// The live log first, then the others, the newest first.
    std::vector<std::filesystem::path> log_files() const;

    /// Removes logs that are too many, too old or too much; how many are gone. The first of
    /// log_files() always stays.
    int prune(std::int64_t now) const;

private:
    std::filesystem::path folder_;
    std::filesystem::path live_log_;
};

} // namespace tavrel
