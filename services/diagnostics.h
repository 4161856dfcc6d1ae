#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/core/clock.h"
#include "game/core/files/folder_lock.h"
#include "game/core/files/launch.h"
#include "game/core/log.h"
#include "game/core/mod_hooks.h"
#include "game/core/ports/desktop.h"
#include "game/core/result.h"
#include "game/options/options_store.h"
#include "services/app.h"
#include "services/log_folder.h"

namespace tavrel {

class GameLibrary;
class Gen2GameRuntime;

/// Can tell what went wrong: whether the last run ended badly, what was logged in this one, and
/// what machine, cartridges, mods and settings it runs with.
///
/// Made first, before the other services. The log may call from any thread; all else belongs to the
/// main thread.
class Gen2Diagnostics {
public:
    static constexpr std::size_t RECENT_LINES = 200;
    static constexpr std::size_t LINE_LIMIT = 1000; ///< characters kept of a message

    /// Tidies the log folder, reads the mark that the last run left and, on player launches, sets
    /// one for this run. The mark of a run that still goes on says nothing, and stays.
    /// The version is the bare one: "0.1.87".
    Gen2Diagnostics(const Launch& launch, const Folders& folders, const Clock& clock, Log& log,
                    const std::string& version, const std::filesystem::path& live_log = {});
    ~Gen2Diagnostics();
    Gen2Diagnostics(const Gen2Diagnostics&) = delete;
    Gen2Diagnostics& operator=(const Gen2Diagnostics&) = delete;

    /// What the report tells about; parts that are not there are left out.
    struct Sources {
        const Desktop* desktop = nullptr;
        GameLibrary* library = nullptr;
        const Gen2GameRuntime* session = nullptr;
        const ModHooks* mods = nullptr;
        Gen2OptionsStore* settings = nullptr;
        const ActiveRules* rules = nullptr;
        std::function<std::string()> file_picker; ///< says how the user chooses files
    };

    /// Called once all services stand. On player launches the log begins with the summary when the
    /// first frame has ended, and then names every screen that opens.
    void start(const Sources& sources, App& app);

    /// Notes that this run ends well. A run that does not come to it counts as crashed.
    void shut_down();

    bool previous_session_crashed() const { return crashed_; }

    /// The same, once: for whoever tells the user.
    bool take_crash_notice() { return std::exchange(crash_untold_, false); }

    /// Whether the text of a mark says that its run has not ended.
    static bool unclean_marker(std::string_view text);

    void record(LogLevel level, std::string_view message);
    int error_count() const;
    int warning_count() const;
    std::vector<std::string> tail() const; ///< the last lines, oldest first

    std::string summary() const;
    std::string report() const; ///< the summary and the tail

    struct Bundle {
        Result result; ///< its message says why there is none
        std::filesystem::path path;
        int files = 0;
    };

    /// Packs the report and the logs into an archive: in the given folder, or else where the user's
    /// downloads go; if that fails, in the user's data folder.
    Bundle write_bundle(const std::filesystem::path& folder = {}) const;

    const LogFolder& logs() const { return logs_; }

private:
    void write_marker(bool clean) const;
    Bundle pack(const std::filesystem::path& folder) const;
    void add_machine(std::string& text) const;
    void add_cartridges(std::string& text) const;
    void add_mods(std::string& text) const;
    void add_settings(std::string& text) const;

    const Launch& launch_;
    const Folders& folders_;
    const Clock& clock_;
    Log& log_;
    std::string version_;
    LogFolder logs_;
    Sources sources_;
    std::int64_t started_;
    std::unique_ptr<FolderLock> mark_; ///< on player launches; only who holds it reads and writes
    bool crashed_ = false, crash_untold_ = false;
    int sink_ = 0;
    Connection screens_;

    mutable std::mutex lock_; ///< never held while something is logged
    std::deque<std::string> tail_;
    int errors_ = 0;
    int warnings_ = 0;
};

} // namespace tavrel
