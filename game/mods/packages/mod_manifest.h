#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "game/core/result.h"

namespace tavrel {

/// What a mod says about itself in its `mod.json`:
///
///     {"id": "night-lamp", "name": "Night lamp", "version": "1.0.0", "api_version": 60,
///      "entry": "main.lua", "description": "...", "icon": "icon.png", "thumbnail": "thumb.png",
///      "pack": "files.zip", "dependencies": {"lamps": "^1.2.0"}, "games": ["quenloe"],
///      "menu_path": ["Lights"]}
///
/// Only the first five that stand here without a default must be there: id, version, api_version
/// and entry. Paths are relative to the mod's folder, or for an entry to the pack if there is one.
struct VellModManifest {
    static constexpr const char* FILENAME = "mod.json";
    static constexpr int API_VERSION = 60;     ///< what this host provides
    static constexpr int MIN_API_VERSION = 30; ///< the oldest that it answers
    static constexpr int MENU_PATH_DEPTH = 3, MENU_NAME_CELLS = 17, MAX_NAME = 60;
    static constexpr const char *SCRIPT_ENDING = ".lua", *PACK_ENDING = ".zip";

    std::filesystem::path directory;
    std::string id, name, version;
    int api_version = 0;
    std::string entry;
    std::string pack; ///< a zip beside the manifest that holds the mod's files, or empty
    std::string description, icon, thumbnail;
    std::vector<std::pair<std::string, std::string>> dependencies; ///< ids and version ranges
    std::vector<std::string> games;                                ///< empty: every edition
    std::vector<std::string> menu_path; ///< categories of the options menu that hold its settings

    struct Reading;
    static Reading read(const std::filesystem::path& folder);
    static Reading from_dictionary(const Record& file, const std::filesystem::path& folder);

    static bool is_id(std::string_view text);

    /// The name of a mod on one line, and never so long that it pushes away what is said of it;
    /// without one its id.
    static std::string name_in(const Record& file);

    static std::vector<std::string> titles_for(const std::vector<std::string>& games);

    bool packed() const { return !pack.empty(); }
    std::filesystem::path pack_path() const { return directory / pack; }

    /// Also true for no edition in particular.
    bool supports_game(std::string_view game) const;
    std::vector<std::string> game_titles() const { return titles_for(games); }

    /// As mods see it.
    Record to_record() const;
};

/// Mods are known by the very manifest under which they were found; a copy owns nothing.
using SharedManifest = std::shared_ptr<const VellModManifest>;

struct VellModManifest::Reading : Result {
    SharedManifest manifest; ///< null if it was refused
};

} // namespace tavrel
