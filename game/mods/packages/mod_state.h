#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "game/core/files/folders.h"
#include "game/core/record.h"

namespace tavrel {

/// Which mods the user has switched off, and which view draws the game: `mods_disabled.json` in the
/// user's folder. A mod is on unless it is listed there. Another window may decide about other mods
/// meanwhile: what it has written stays.
///
/// A launch that names its mods on the command line neither reads nor writes the file: its list
/// alone decides, and an empty list means all.
///
/// A mod that hangs the program is noted there, too. It stays off from the next start on, until the
/// user switches it on again.
class Gen2ModState {
public:
    static constexpr const char* BUILT_IN_VIEW = "gen2";

    using LaunchMods = std::optional<std::vector<std::string>>;

    explicit Gen2ModState(const Folders& folders, LaunchMods launch_mods = {});

    bool is_enabled(const std::string& id) const;

    /// False, and nothing changed, if it could not be written.
    bool set_enabled(const std::string& id, bool on);
    bool set_all_enabled(const std::vector<std::string>& ids, bool on);

    /// Nobody has agreed to a downloaded mod: it is off, whatever the file says. A list on the
    /// command line alone decides.
    void hold_back(const std::string& id);

    /// For a mod that is no longer installed.
    bool forget(const std::string& id);

    const std::string& selected_view() const { return decided_.view; }
    bool set_selected_view(const std::string& id);

    /// Reads the file again.
    void reload();

    /// Notes that a mod hangs, or no longer does, for the next start; here nothing changes. May be
    /// called from another thread.
    void note_hanging(const std::string& id, bool hangs) const;

    /// Those who hung the program and have not been switched since.
    std::vector<std::string> found_hanging() const {
        return {decided_.hanging.begin(), decided_.hanging.end()};
    }

    const std::filesystem::path& path() const { return path_; }

private:
    struct Decisions {
        std::set<std::string> disabled, hanging;
        std::string view = BUILT_IN_VIEW;

        static Decisions from(const Record& row);
        Record to_record() const;
    };

    bool decide(const std::function<void(Decisions&)>& change);
    bool store(const std::function<void(Decisions&)>& change) const;

    const std::filesystem::path path_;
    const LaunchMods launch_mods_;
    Decisions decided_;
};

} // namespace tavrel
