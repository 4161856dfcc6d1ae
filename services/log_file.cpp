/*
 * Opens a file named after the start time, adds a sink to the log and appends the lines that
 * arrive there until the size limit is passed. The sink is added once the file is open and not
 * before, so a run without a file logs nothing here. The destructor takes the sink away first,
 * since it calls into this object.
 */
#include "services/log_file.h"

#include "game/core/files/files.h"
#include "game/core/text.h"
#include "services/log_text.h"

namespace tavrel {

namespace {

/// A name that sorts by time and that no earlier run has taken.
std::filesystem::path free_path(const std::filesystem::path& folder, const LocalTime& time) {
    const std::string stem = file_stamp(time);
    std::filesystem::path path = folder / (stem + ".log");
    std::error_code error;
    for (int i = 2; std::filesystem::exists(path, error); ++i) {
        path = folder / format_text("%s-%d.log", stem.c_str(), i);
    }
    return path;
}

} // namespace

LogFile::LogFile(Log& log, const std::filesystem::path& folder, const Clock& clock)
    : log_(log), clock_(clock) {
    if (!make_folder(folder)) {
        return;
    }
    const std::filesystem::path path = free_path(folder, clock.local_time());
    file_.open(path, std::ios::binary);
    if (file_) {
        path_ = path;
        sink_ =
            log_.add_sink([this](LogLevel level, const std::string& line) { write(level, line); });
    }
}

LogFile::~LogFile() {
    if (sink_ != 0) {
        log_.remove_sink(sink_);
    }
}

void LogFile::write(LogLevel level, const std::string& line) {
    if (written_ > MAX_BYTES) {
        return;
    }
    const std::string text = log_line(clock_.local_time(), level, line) + "\n";
    written_ += text.size();
    file_ << text;
    // The line that crosses the limit is still written whole, and this notice follows it once:
    // from then on the check at the top returns first.
    if (written_ > MAX_BYTES) {
        file_ << "This log is full.\n";
    }
    file_.flush();
}

} // namespace tavrel
