#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/core/files/folders.h"
#include "game/core/record.h"

namespace tavrel {

class Gen2SaveData;

/// The values of the mods' settings: `mod_options.json` in the user's folder for the launcher and
/// for new games, and while a save is played that save's own. What another window has written into
/// the file meanwhile stays.
class VellModOptions {
public:
    /// Whether the launch leaves the file alone: it names its mods on the command line.
    enum class File { USED, LEFT_ALONE };

    explicit VellModOptions(const Folders& folders, File file = File::USED);

    /// Null for a value that was never stored.
    Value value(const std::string& mod, const std::string& key) const;
    const Record& values_for(const std::string& mod) const;

    /// The values of those of the mods that have any, by id.
    Record snapshot(const std::vector<std::string>& mods) const;

    /// False, and nothing changed, if it could not be written. A save that is played takes the
    /// value in memory and reaches the disk when the player saves.
    bool store(const std::string& mod, const std::string& key, const Value& value);
    bool forget(const std::string& mod);

    /// The save that is played; null for none.
    void bind_run(std::shared_ptr<Gen2SaveData> save) { run_ = std::move(save); }

    /// Reads the file again and lets the save go.
    void reload();

    const std::filesystem::path& path() const { return path_; }

private:
    bool change(const std::function<void(Record& values)>& change);

    const std::filesystem::path path_;
    const File file_;
    Record stored_;
    std::shared_ptr<Gen2SaveData> run_;
};

} // namespace tavrel
