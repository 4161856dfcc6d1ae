#pragma once

#include <filesystem>
#include <fstream>

#include "game/core/clock.h"
#include "game/core/log.h"

namespace tavrel {

/// Keeps what this run logs in a file of its own, each line written through at once, so that the
/// last words before a crash are there.
class LogFile {
public:
    /// A run that raves may not fill the disk.
    static constexpr std::uintmax_t MAX_BYTES = std::uintmax_t{64} << 20;

    /// Makes the folder if need be. A file that cannot be written is no reason not to start: then
    /// path() is empty.
    LogFile(Log& log, const std::filesystem::path& folder, const Clock& clock);
    ~LogFile();
    LogFile(const LogFile&) = delete;
    LogFile& operator=(const LogFile&) = delete;

    const std::filesystem::path& path() const { return path_; }

private:
    void write(LogLevel level, const std::string& line);

    Log& log_;
    const Clock& clock_;
    std::filesystem::path path_;
    std::ofstream file_;
    std::uintmax_t written_ = 0;
    int sink_ = 0;
};

} // namespace tavrel
