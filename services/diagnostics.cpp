/*
 * Tells by a small JSON mark in the log folder whether the last run ended well, keeps the latest
 * log lines in memory, and packs a report with the log files into an archive. The constructor
 * judges the old mark, then writes one that is not clean; shut_down() rewrites it as clean, so a
 * run that never gets there leaves the other behind. Log lines come in through a sink and reach
 * the tail and the counters under one lock, which their readers take too.
 */
#include "services/diagnostics.h"

#include "game/core/files/archive.h"
#include "game/core/files/files.h"
#include "game/core/text.h"
#include "services/log_text.h"

namespace tavrel {

namespace fs = std::filesystem;

namespace {

fs::path marker_path(const LogFolder& logs) {
    return logs.path() / "session.json";
}

} // namespace

Gen2Diagnostics::Gen2Diagnostics(const Launch& launch, const Folders& folders, const Clock& clock,
                                 Log& log, const std::string& version, const fs::path& live_log)
    : launch_(launch),
      folders_(folders),
      clock_(clock),
      log_(log),
      version_(version),
      logs_(folders.user / "logs", live_log),
      started_(clock.unix_seconds()) {
    logs_.prune(started_);
    if (launch_.is_player_launch() && make_folder(logs_.path())) {
        mark_ = std::make_unique<FolderLock>(logs_.path());
    }
    // This must come before write_marker(false), which replaces the text read here. While another
    // run holds the lock, the mark is that run's and is not judged. A launch without a lock object
    // reads the mark but never writes it.
    crashed_ = (!mark_ || mark_->held()) &&
               unclean_marker(read_text_file(marker_path(logs_)).value_or(""));
    crash_untold_ = crashed_;
    write_marker(false);
    log_.tracing = launch_.is_player_launch();
    sink_ = log_.add_sink([this](LogLevel level, const std::string& line) { record(level, line); });
}

Gen2Diagnostics::~Gen2Diagnostics() {
    // The sink holds `this`, so it has to go before the members do.
    log_.remove_sink(sink_);
}

void Gen2Diagnostics::start(const Sources& sources, App& app) {
    sources_ = sources;
    // The video adapter is not known before something was drawn.
    app.after_frame([this, &app] {
        log_.trace("diagnostics", summary());
        const auto name_screen = [this, &app] {
            if (app.screen() != nullptr && !app.screen()->name().empty()) {
                log_.trace("screen", app.screen()->name());
            }
        };
        // The screen that is open by now announced itself before the connection below existed, so
        // it is named by hand; later ones come through the signal.
        name_screen();
        screens_ = app.screen_changed.connect(name_screen);
    });
}

void Gen2Diagnostics::shut_down() {
    screens_.end();
    write_marker(true);
}

void Gen2Diagnostics::write_marker(bool clean) const {
    // Scripted runs and tools leave the mark of the last player's run alone.
    if (mark_ && mark_->held()) {
        const Record mark{{"clean", clean}, {"started", started_}, {"version", version_}};
        write_file(marker_path(logs_),
                   write_json(Value(mark), JsonKeys::SORT, JsonShape::ONE_LINE));
    }
}

bool Gen2Diagnostics::unclean_marker(std::string_view text) {
    const Value mark = parse_json(text).value_or(Value());
    // The default is true, so a mark without the flag counts as clean and a first run reports no
    // crash.
    return !flag_of(as_record(mark), "clean", true);
}

void Gen2Diagnostics::record(LogLevel level, std::string_view message) {
    // The limit counts characters, not bytes, so the cut cannot fall inside one of several bytes.
    // Of 1200 characters the first 1000 stay.
    std::u32string characters =
        characters_of(level == LogLevel::INFO ? trimmed(message) : std::string(message));
    if (characters.size() > LINE_LIMIT) {
        characters.resize(LINE_LIMIT);
    }
    std::string line = log_line(clock_.local_time(), level, text_of_characters(characters));
    // The line is finished before the lock is taken, so that other threads wait only for the
    // counting and the push.
    const std::lock_guard guard(lock_);
    errors_ += level == LogLevel::ERROR;
    warnings_ += level == LogLevel::WARNING;
    tail_.push_back(std::move(line));
    // Each call adds one line, so dropping one is enough: the 201st pushes out the first.
    if (tail_.size() > RECENT_LINES) {
        tail_.pop_front();
    }
}

int Gen2Diagnostics::error_count() const {
    const std::lock_guard guard(lock_);
    return errors_;
}

int Gen2Diagnostics::warning_count() const {
    const std::lock_guard guard(lock_);
    return warnings_;
}

std::vector<std::string> Gen2Diagnostics::tail() const {
    const std::lock_guard guard(lock_);
    return {tail_.begin(), tail_.end()};
}

std::string Gen2Diagnostics::report() const {
    // lock_ must not be held here: summary() and tail() take it themselves, and a std::mutex
    // cannot be taken twice by one thread.
    std::string text = summary() + "\nRecent log\n";
    const std::vector<std::string> lines = tail();
    for (const std::string& line : lines) {
        text += "  " + line + "\n";
    }
    if (lines.empty()) {
        text += "  nothing was logged this session\n";
    }
    return text;
}

Gen2Diagnostics::Bundle Gen2Diagnostics::write_bundle(const fs::path& folder) const {
    fs::path wanted = folder;
    if (wanted.empty() && sources_.desktop != nullptr) {
        std::error_code error;
        const auto downloads = sources_.desktop->downloads_folder();
        if (downloads && fs::is_directory(*downloads, error)) {
            wanted = *downloads;
        }
    }
    // The user's folder is skipped here because it is tried last anyway. A failure in the wanted
    // folder is not passed on: the caller gets the outcome of the second try.
    if (!wanted.empty() && wanted != folders_.user) {
        if (Bundle bundle = pack(wanted); bundle.result) {
            return bundle;
        }
    }
    return pack(folders_.user);
}

Gen2Diagnostics::Bundle Gen2Diagnostics::pack(const fs::path& folder) const {
    std::error_code error;
    // Only the last level of the path is created. If its parent is missing too, the folder is
    // refused.
    if (!fs::is_directory(folder, error) &&
        !(fs::is_directory(folder.parent_path(), error) && fs::create_directory(folder, error))) {
        return {Result::refusal("That folder could not be opened."), {}, 0};
    }
    const std::string prefix = "tavrel-report-";
    for (const fs::path& entry : entries_of(folder)) { // of a program that was killed meanwhile
        const std::string name = text_of_path(entry.filename());
        // Both parts of the name must match, so finished reports, which end in .zip, stay.
        if (name.starts_with(prefix) && name.find(".zip.part") != std::string::npos) {
            fs::remove(entry, error);
        }
    }
    const fs::path path = folder / (prefix + file_stamp(clock_.local_time()) + ".zip");
    ArchiveWriter archive(path);
    const std::string text = report();
    bool whole = archive.add("report.txt", Bytes(text.begin(), text.end()));
    // Counts the report's text, then each log that went in. A log that cannot be read or added is
    // left out without spoiling the bundle.
    int files = 1;
    for (const fs::path& log : logs_.log_files()) {
        std::optional<Bytes> bytes = read_file(log);
        if (bytes && archive.add("logs/" + text_of_path(log.filename()), std::move(*bytes))) {
            ++files;
        }
    }
    // A report without its text helps nobody, nor does an archive that was not finished.
    whole = whole && archive.finish();
    if (!whole) {
        return {Result::refusal("The report file could not be created."), {}, 0};
    }
    return {Result::success(), path, files};
}

} // namespace tavrel
